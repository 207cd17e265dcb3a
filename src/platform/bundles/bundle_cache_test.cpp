/*
 * Runs bundle requests against a test server and compares the text they deliver, what the cache
 * then holds and how many requests reached the server. `Fetch` drives one request from sending to
 * opening, so a test can tell a cache hit from a download by the request count alone. Other tests
 * call `BundleCache` directly to plant damaged files or to set a size limit. Limits are given in
 * multiples of the sample's size, so they hold whatever size the writer produces.
 */
#include "platform/bundles/bundle_cache.h"

#include <gtest/gtest.h>

#include <thread>

#include "platform/bundles/bundle_request.h"
#include "platform/bundles/bundle_writer.h"
#include "platform/system/crypto.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"
#include "testing/test_application.h"
#include "testing/test_server.h"

namespace Pellix {
namespace {

class BundleCacheTest : public testing::Test {
 protected:
  static Bytes WriteSample() {
    BundleWriter writer;
    writer.Add("text", ToBytes("sound"));
    return writer.Write();
  }

  /// The text in the requested bundle, or the request's error.
  std::string Fetch(const std::string& address, int version, bool is_cache_only = false,
                    uint32_t crc = 0) {
    // A cache-only request delivers no bundle, so its success shows as the empty error text.
    BundleRequest request(address, version, crc);
    if (is_cache_only) request.SetCacheOnly();
    const Operation sent = request.Send();
    EXPECT_TRUE(application_.StepUntil([&] { return sent.IsDone(); }));
    const Ref<Bundle> bundle = request.OpenBundle();
    return bundle ? std::string(As<TextAsset>(bundle->ReadNow("text"))->GetText())
                  : request.GetError();
  }

  TestApplication application_;
  const Bytes sample_ = WriteSample();
  // The server's handler reads this string at each request, so a test changes later answers by
  // assigning to it. It must be declared before the server and after the sample from which it is
  // made.
  std::string answer_{AsText(sample_)};
  TestServer server_{[this](TestServer::Connection& client) { client.Answer(200, answer_); }};
  const std::string address_ = server_.GetAddress("/content/17/art/hero.assetbundle?token=a/b");
};

TEST_F(BundleCacheTest, DownloadsEachVersionOnce) {
  EXPECT_EQ(Fetch(address_, 5, /*is_cache_only=*/true), "");
  // Folder, number, letter case and query all differ from `address_`, yet this must find the
  // bundle stored by the line before: only one request is counted.
  EXPECT_EQ(Fetch(server_.GetAddress("/other/18/art/Hero.assetbundle?token=c"), 5), "sound");
  EXPECT_TRUE(BundleCache::Has("art/hero.assetbundle", 5)) << "by its relative path as well";
  EXPECT_FALSE(BundleCache::Has("maps/hero.assetbundle", 5)) << "another file of that name";
  EXPECT_EQ(server_.GetRequestCount(), 1);

  EXPECT_EQ(Fetch(address_, 6), "sound");
  EXPECT_FALSE(BundleCache::Has(address_, 5)) << "a new version replaces the old";
  // Version 0 neither asks the cache nor writes to it, so the one sample counted below is version
  // 6.
  EXPECT_EQ(Fetch(address_, 0), "sound");
  EXPECT_EQ(BundleCache::GetSizeBytes(), std::ssize(sample_)) << "version 0 is not kept";
}

TEST_F(BundleCacheTest, ReplacesDamagedCachedFilesAndStoresNoDamagedDownloads) {
  Bytes changed = sample_;
  changed.back() ^= 1;
  int requests = 0;
  // One flipped bit, one missing byte and no bytes at all.
  for (const Bytes& damaged : {changed, Bytes(sample_.begin(), sample_.end() - 1), Bytes()}) {
    answer_ = AsText(sample_);
    BundleCache::Write(address_, 5, damaged);
    EXPECT_EQ(Fetch(address_, 5), "sound");
    // The damaged file was refused and the bundle downloaded instead, which must also overwrite
    // the file in the cache.
    EXPECT_EQ(Files::ReadAll(BundleCache::GetPath(address_, 5)), sample_);

    answer_ = AsText(damaged);
    EXPECT_EQ(Fetch(address_, 6), "The answer is no bundle");
    EXPECT_FALSE(BundleCache::Has(address_, 6));
    // Each round downloads twice: version 5 because its cached file is damaged, version 6 because
    // it is not cached. The three rounds make 6 requests.
    EXPECT_EQ(server_.GetRequestCount(), requests += 2);
  }
  EXPECT_EQ(Fetch("/no/such/file", 0), "The file holds no bundle");
}

TEST_F(BundleCacheTest, DeliversButDoesNotStoreABundleWithTheWrongChecksum) {
  const uint32_t crc = Crypto::Crc32(sample_);
  EXPECT_EQ(Fetch(address_, 5, /*is_cache_only=*/false, crc + 1), "sound");
  // Since nothing was stored, the next fetch downloads the same version again, this time with the
  // matching checksum.
  EXPECT_FALSE(BundleCache::Has(address_, 5));
  EXPECT_EQ(Fetch(address_, 5, /*is_cache_only=*/false, crc), "sound");
  EXPECT_TRUE(BundleCache::Has(address_, 5));
}

TEST_F(BundleCacheTest, DeliversBundlesThatItCannotStore) {
  // One byte too little for the sample.
  BundleCache::SetMaxBytes(std::ssize(sample_) - 1);
  EXPECT_EQ(Fetch(address_, 5), "sound");
  EXPECT_EQ(BundleCache::GetSizeBytes(), 0);
  BundleCache::SetMaxBytes(1000);
  Files::WriteAll(Folders::GetData() + "/bundles", AsBytes("a file in the folder's place"));
  EXPECT_EQ(Fetch(address_, 5), "sound");
}

TEST_F(BundleCacheTest, RemovesTheLeastRecentlyUsedBundles) {
  // Puts clearly different times between the uses, as their order decides which bundle goes first.
  const auto after_a_while = [] { std::this_thread::sleep_for(std::chrono::milliseconds(15)); };
  const auto get_kept = [] {
    std::string kept;
    for (const char* name : {"a", "b", "c", "d"}) kept += BundleCache::Has(name, 1) ? name : "";
    return kept;
  };
  BundleCache::SetMaxBytes(3 * std::ssize(sample_));
  for (const char* name : {"a", "b", "c"}) {
    BundleCache::Write(name, 1, sample_);
    after_a_while();
  }
  // Opening counts as a use, so "b" is now the oldest. Writing "d" into the full cache removes
  // "b", and the limit of two samples below then removes "c".
  BundleCache::Open("a", 1);
  after_a_while();
  BundleCache::Write("d", 1, sample_);
  EXPECT_EQ(get_kept(), "acd");

  // An unfinished file beside the real ones must not remain in the size, which is exactly two
  // samples at the end.
  Files::WriteAll(BundleCache::GetPath("b", 1) + ".x7Gq2a", AsBytes("left by a kill"));
  BundleCache::SetMaxBytes(2 * std::ssize(sample_));
  EXPECT_EQ(get_kept(), "ad");
  EXPECT_EQ(BundleCache::GetSizeBytes(), 2 * std::ssize(sample_));
  EXPECT_FALSE(BundleCache::HasRoomFor(1));
}

TEST_F(BundleCacheTest, WritesOnlyIntoItsFolder) {
  for (const char* address : {"../../outside", "/etc/passwd", "http://server/1/..", ""}) {
    BundleCache::Write(address, -1, sample_);
  }
  // Four samples' worth shows that each address, even the empty one, got a file of its own within
  // the cache.
  EXPECT_EQ(BundleCache::GetSizeBytes(), 4 * std::ssize(sample_));
}

}  // namespace
}  // namespace Pellix
