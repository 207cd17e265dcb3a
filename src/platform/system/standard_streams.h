#pragma once

namespace Pellix::inline Platform {

/// Keeps this process running when nobody reads its output: the reader may exit, and the streams
/// may be closed from the start. Call it before opening any file or connection, which could get the
/// number of a closed stream and thereby the output.
void OutliveReaders();

}  // namespace Pellix::inline Platform
