#pragma once

namespace Pellix::inline Platform {

/// Lets this process go on when nobody reads its output: whoever did may end, and the streams may
/// be closed from the start. Call it before anything opens a file or a connection, since one with
/// the number of a closed stream would get its output.
void OutliveReaders();

}  // namespace Pellix::inline Platform
