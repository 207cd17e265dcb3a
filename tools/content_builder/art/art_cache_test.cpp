/*
 * Checks, by counting how often a result is made, that the cache drops a file left unused for 31
 * days but keeps one of the same age that was read again.
 */
#include "art/art_cache.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>

#include "testing/test_application.h"

namespace Vantor {
namespace {

TEST(ArtCache, RemovesFilesThatWereNotUsedForAMonth) {
  const Pellix::TemporaryFolder folder;
  setenv("XDG_CACHE_HOME", folder.GetPath().c_str(), /*replace=*/1);
  int drawn = 0;
  const auto get = [&](const char* recipe) {
    return ArtCache::Get(recipe, [&] {
      drawn++;
      return Pellix::Bytes{1, 2, 3};
    });
  };
  for (const char* recipe : {"old", "old but loved"}) get(recipe);
  for (const auto& file :
       std::filesystem::directory_iterator(folder.GetPath() + "/vantor-pictures")) {
    last_write_time(file, file.last_write_time() - std::chrono::days(31));
  }
  get("old but loved");
  ArtCache::DropUnused();
  EXPECT_EQ(get("old but loved"), (Pellix::Bytes{1, 2, 3}));
  // Only the first two calls drew something; the later reads of the loved recipe came from its
  // file.
  EXPECT_EQ(drawn, 2);
  get("old");
  EXPECT_EQ(drawn, 3);
  unsetenv("XDG_CACHE_HOME");
}

}  // namespace
}  // namespace Vantor
