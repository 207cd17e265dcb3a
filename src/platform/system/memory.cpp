#include "platform/system/memory.h"

#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <limits>
#include <new>
#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// The size of the failed request is unknown, so this tests whether a little memory is left.
static void OnRequestFailed() {
  constexpr size_t kLittle = 1 << 20;
  if (void* rest = std::malloc(kLittle)) {
    std::free(rest);
    throw std::bad_alloc();
  }
  constexpr std::string_view kMessage = "The memory is used up.\n";
  [[maybe_unused]] const ssize_t written = write(STDERR_FILENO, kMessage.data(), kMessage.size());
  std::abort();
}

void Memory::AbortWhenUsedUp() { std::set_new_handler(OnRequestFailed); }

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
