#pragma once

#include <string_view>

namespace Pellix::inline Platform {

/// Shows a web page in the player's browser and returns at once; the window may lose its focus.
///
/// Addresses come from servers, and the desktop would start any program or file for them. So all
/// addresses but "http://" and "https://" are only logged to the console, as are all without a
/// window. Returns whether a browser has been started.
bool OpenUrl(std::string_view address);

}  // namespace Pellix::inline Platform
