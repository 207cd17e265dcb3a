/*
 * Drives a child process out of memory under a lowered data limit and checks that it dies by
 * SIGABRT, though a single oversized request before that only throws.
 */
#include "platform/system/memory.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>

#include <iostream>
#include <memory>
#include <new>
#include <vector>

namespace Pellix::inline Platform {
namespace {

#ifndef __SANITIZE_ADDRESS__  // The sanitizer has its own allocator.
TEST(Memory, ExhaustionAbortsTheProcessButOneHugeRequestDoesNot) {
  const auto use_up = [] {
    rlimit limit;
    getrlimit(RLIMIT_DATA, &limit);
    limit.rlim_cur = size_t{1} << 28;
    if (setrlimit(RLIMIT_DATA, &limit) != 0) return;
    Memory::AbortWhenUsedUp();
    try {
      // 2^32 bytes cannot fit under the limit of 2^28, so this throws; "Refused. " in the output
      // proves that the process went on.
      std::vector<char>(size_t{1} << 32);
    } catch (const std::bad_alloc&) {
      std::cerr << "Refused. ";
    }
    std::vector<std::unique_ptr<char[]>> blocks;
    while (true) blocks.push_back(std::make_unique<char[]>(10'000));
  };
  EXPECT_EXIT(use_up(), testing::KilledBySignal(SIGABRT), "Refused. The memory is used up");
}
#endif

}  // namespace
}  // namespace Pellix::inline Platform
