#include "platform/system/memory.h"

#include <malloc.h>

#include <algorithm>
#include <fstream>
#include <limits>
#include <string>

namespace Pellix::inline Platform {

int32_t Memory::GetPssSlow() {
  std::ifstream rollup("/proc/self/smaps_rollup");
  std::string word;
  int64_t kilobytes = 0;
  while (rollup >> word) {
    if (word == "Pss:") {
      rollup >> kilobytes;
      break;
    }
  }
  return static_cast<int32_t>(
      std::min<int64_t>(kilobytes * 1024, std::numeric_limits<int32_t>::max()));
}

int64_t Memory::GetHeapBytes() {
  const struct mallinfo2 info = mallinfo2();
  return static_cast<int64_t>(info.uordblks + info.hblkhd);
}

}  // namespace Pellix::inline Platform
