#pragma once

#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// Where the program finds and keeps its files; paths without a final "/".
class Folders {
 public:
  /// Writable and kept between runs: logs, preferences, caches.
  static const std::string& GetData();
  /// Read-only, part of the installation.
  static const std::string& GetShipped();
  /// The path of a file below that folder. The one way to a file that content names, as that may
  /// come from a stranger: empty if `path` leads outside.
  static std::string FindShipped(std::string_view path);
  /// Whether a relative path would leave its folder, or means less than it says.
  static bool LeadsOutside(std::string_view path);

 private:
  friend class Application;

  static void Start(std::string data, std::string shipped);
};

}  // namespace Pellix::inline Platform
