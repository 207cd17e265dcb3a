#pragma once

#include <string_view>

namespace Pellix::inline Platform {

/// Shows a web page in the player's browser and returns at once; the window may lose its focus.
///
/// Addresses may come from servers, and the desktop would start any program or file for them. So
/// only "http://" and "https://" addresses are opened, and only while there is a window; others are
/// logged to the console. Returns whether a browser has been started.
bool OpenUrl(std::string_view address);

}  // namespace Pellix::inline Platform
