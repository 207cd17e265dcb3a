#pragma once

#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// Where the program finds and keeps its files. Put a "/" between a folder and a file's name.
class Folders {
 public:
  /// For what the program writes and keeps between runs: logs, preferences, caches.
  static const std::string& GetData();
  /// Read-only, part of the installation.
  static const std::string& GetShipped();
  /// The path of a file below `GetShipped()`; empty if `path` leads outside. Content may be
  /// untrusted, so use only this to find the files that it names.
  static std::string FindShipped(std::string_view path);
  /// Whether a path may lead out of its folder: absolute, or with a ".." part or zero character.
  static bool LeadsOutside(std::string_view path);

 private:
  friend class Application;

  static void Start(std::string data, std::string shipped);
};

}  // namespace Pellix::inline Platform
