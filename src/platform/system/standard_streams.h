#pragma once

namespace Pellix::inline Platform {

/// Keeps this process running when nobody reads its output: the reader may exit, and the streams
/// may be closed from the start. Call it before opening any file or connection, since one with the
/// number of a closed stream would receive the output.
void OutliveReaders();

}  // namespace Pellix::inline Platform
