#pragma once

#include "value/value.h"

namespace quest {

/// A text between quotes as the reader of literals takes it back. A line end in it stays one, behind a
/// backslash.
std::string quoted(std::string_view text, char quote = '"');

/// Raises an error when a text has grown past what any data needs: a table that holds others many times over
/// would fill the memory.
void limitWritten(std::string_view text);

/// A value as a data literal that reads back as the same value. Functions and objects read back as nothing,
/// and so do tables that are nested deeper than a reader goes.
std::string toLiteral(const Value& value);

}
