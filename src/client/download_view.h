#pragma once

namespace quest {

/// Lets `openDownLoadView` of the login controller show what players see while a missing file is fetched: a
/// dimmed screen with a turning wheel and how much of the game's content is there.
void installDownloadView();

}
