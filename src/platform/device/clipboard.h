#pragma once

#include <string>

namespace Pellix::inline Platform {

/// The text that was copied last: the desktop's or, without a window, that of this process.
class Clipboard {
 public:
  /// Other programs may have copied any text.
  static std::string GetText();
  static void SetText(const std::string& text);
};

}  // namespace Pellix::inline Platform
