#pragma once

#include <string>
#include <utility>

namespace Pellix::inline Platform {

/// The application's settings for the other classes of this folder.
struct Device {
  /// False on servers.
  bool HasPlayer;
  std::string AppName;
  std::string Model;

  static const Device& Get() { return current_; }

 private:
  friend class Application;

  static void Start(Device device) { current_ = std::move(device); }

  static Device current_;
};

inline Device Device::current_;

}  // namespace Pellix::inline Platform
