#pragma once

#include <string>

#include "platform/text/enum_table.h"

namespace Pellix::inline Platform {

PELLIX_ENUM(Reachability, NotReachable, ReachableViaCarrierDataNetwork,
            ReachableViaLocalAreaNetwork);

/// Facts about the machine; unlike those of `PluginActivity`, also available on servers.
class SystemInfo {
 public:
  /// As set at the application's start, so that any phone's settings can be tried on a desktop.
  static const std::string& GetDeviceModel();
  /// Such as "Linux 6.1.0".
  static std::string GetOperatingSystem();
  /// All that the machine has; at least 1.
  static int GetSystemMemoryMb();
  /// The local network while any interface is up, since all servers may run on this very machine.
  static Reachability GetReachability();
};

}  // namespace Pellix::inline Platform
