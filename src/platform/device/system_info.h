#pragma once

#include <string>

#include "platform/text/enum_table.h"

namespace Pellix::inline Platform {

PELLIX_ENUM(Reachability, NotReachable, ReachableViaCarrierDataNetwork,
            ReachableViaLocalAreaNetwork);

/// Facts about the machine, also available on servers.
class SystemInfo {
 public:
  /// Set at the application's start, so that a desktop can try the settings for any phone.
  static const std::string& GetDeviceModel();
  /// Such as "Linux 6.1.0".
  static std::string GetOperatingSystem();
  /// All that the machine has; at least 1.
  static int GetSystemMemoryMb();
  /// The local network while any interface is up, since all servers may run on this very machine.
  static Reachability GetReachability();
};

}  // namespace Pellix::inline Platform
