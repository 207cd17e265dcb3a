#pragma once

#include <string>

namespace Pellix::inline Platform {

/// The text that the player has copied last: that of the desktop or, without a window, one of the
/// process's own.
class Clipboard {
 public:
  /// Other programs may have put anything there.
  static std::string GetText();
  static void SetText(const std::string& text);
};

}  // namespace Pellix::inline Platform
