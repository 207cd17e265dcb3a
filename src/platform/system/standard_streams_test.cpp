/*
 * Checks in a child process that a file opened after `OutliveReaders` gets a number above the
 * standard streams, even if two of them were closed.
 */
#include "platform/system/standard_streams.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>

namespace Pellix {
namespace {

TEST(StandardStreams, NoFileGetsTheDescriptorOfAClosedStream) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto open_file = [] {
    close(STDOUT_FILENO);
    close(STDERR_FILENO);
    OutliveReaders();
    // The exit code carries the result, as the output streams are closed.
    std::_Exit(open("/dev/null", O_RDONLY) > STDERR_FILENO ? 0 : 1);
  };
  EXPECT_EXIT(open_file(), testing::ExitedWithCode(0), "");
}

}  // namespace
}  // namespace Pellix
