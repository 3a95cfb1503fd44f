#pragma once

#include "core/hook.h"
