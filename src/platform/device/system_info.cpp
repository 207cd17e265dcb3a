#include "platform/device/system_info.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <cstdint>
#include <string_view>

#include "platform/device/device.h"

namespace Pellix::inline Platform {

const std::string& SystemInfo::GetDeviceModel() { return Device::Get().Model; }

std::string SystemInfo::GetOperatingSystem() {
  utsname names{};
  uname(&names);
  // The game extracts all digits from this text, but those of "-18-amd64" aren't part of the
  // version.
  const std::string_view release = names.release;
  return std::string(names.sysname) + " " +
         std::string(release.substr(0, release.find_first_not_of("0123456789.")));
}

int SystemInfo::GetSystemMemoryMb() {
  const int64_t bytes = int64_t{sysconf(_SC_PHYS_PAGES)} * sysconf(_SC_PAGESIZE);
  return std::max(static_cast<int>(bytes >> 20), 1);
}

Reachability SystemInfo::GetReachability() {
  ifaddrs* interfaces = nullptr;
  // A sandbox may hide the interfaces but still allow connections.
  if (getifaddrs(&interfaces) != 0) return Reachability::ReachableViaLocalAreaNetwork;
  const ifaddrs* up = interfaces;
  while (up && (up->ifa_flags & IFF_UP) == 0) up = up->ifa_next;
  const bool is_any_up = up != nullptr;
  freeifaddrs(interfaces);
  return is_any_up ? Reachability::ReachableViaLocalAreaNetwork : Reachability::NotReachable;
}

}  // namespace Pellix::inline Platform
