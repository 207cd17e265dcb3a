#pragma once

#include <string>

namespace Pellix::inline Platform {

/// Where the program finds and keeps its files; paths without a final "/".
class Folders {
 public:
  /// Writable and kept between runs: logs, preferences, caches.
  static const std::string& GetData();
  /// Read-only, part of the installation.
  static const std::string& GetShipped();

 private:
  friend class Application;

  static void Start(std::string data, std::string shipped);
};

}  // namespace Pellix::inline Platform
