/*
 * Tests reading, damage, requests and cache eviction with real files and a local test server.
 * Pending work finishes in later frames, so the tests step the application until it is done before
 * they use a result. Fetch turns a whole request into one string: the text of "first", or the
 * error.
 */
#include "platform/bundle.h"

#include <gtest/gtest.h>

#include <limits>
#include <random>
#include <thread>

#include "platform/bundle_cache.h"
#include "platform/bundle_request.h"
#include "platform/bundle_writer.h"
#include "platform/files.h"
#include "platform/rendering/texture.h"
#include "testing/test_application.h"
#include "testing/test_server.h"

namespace Pellix {
namespace {

// The names are added out of order, so the tests also show that the writer sorts them: "empty",
// "first", "second".
Bytes WriteSample() {
  BundleWriter writer;
  writer.Add("second", ToBytes("two"));
  writer.Add("first", ToBytes("one"));
  writer.Add("empty", {});
  return writer.Write();
}

// A missing object gives "none" and an empty one "", so the two can be told apart.
std::string TextOf(const Ref<EngineObject>& asset) {
  const auto* text = dynamic_cast<TextAsset*>(asset.Get());
  return text ? std::string(text->GetText()) : "none";
}

TEST(Bundle, ReadsWhatWasWritten) {
  TestApplication application;
  const TemporaryFolder folder;
  Files::WriteAll(folder.GetPath() + "/sample", WriteSample());
  const auto opening = Bundle::OpenFile(folder.GetPath() + "/sample");
  EXPECT_FALSE(opening.IsDone());
  ASSERT_TRUE(application.StepUntil([&] { return opening.IsDone(); }));
  const Ref<Bundle> bundle = opening.GetResult();
  EXPECT_EQ(TextOf(bundle->ReadNow("first")), "one");
  EXPECT_EQ(TextOf(bundle->ReadNow("empty")), "");
  EXPECT_EQ(bundle->ReadNow("third"), nullptr);
  EXPECT_EQ(bundle->GetMainName(), "empty");

  const auto reading = bundle->Read("second");
  const auto too_late = bundle->Read("second");
  ASSERT_TRUE(application.StepUntil([&] { return reading.IsDone(); }));
  const Ref<EngineObject> asset = reading.GetResult();
  EXPECT_EQ(TextOf(asset), "two");
  EXPECT_EQ(bundle->ReadNow("second"), asset);
  // "first" has been read before, yet Read finishes in a later frame, so Destroy comes in between
  // and the result must be null.
  const auto last = bundle->Read("first");
  bundle->Destroy();
  EXPECT_EQ(asset, nullptr) << "its objects go with it";
  ASSERT_TRUE(application.StepUntil([&] { return last.IsDone(); }));
  EXPECT_EQ(last.GetResult(), nullptr);
}

TEST(Bundle, MakesTexturesOfPicturesAndAStandInOfDamagedOnes) {
  TestApplication application;
  BundleWriter writer;
  writer.Add("sound", Picture{1, 2, {{1, 2, 3}, {4, 5, 6}}}.ToPng(), AssetKind::Texture);
  // The bundle itself is intact, hashes included; only decoding these bytes as a picture fails,
  // and a magenta texture stands in.
  writer.Add("damaged", ToBytes("no picture"), AssetKind::Texture);
  const Ref<Bundle> bundle = Bundle::OpenBytes(writer.Write(), "test");
  for (const std::string name : {"sound", "damaged"}) {
    const auto reading = bundle->Read(name);
    ASSERT_TRUE(application.StepUntil([&] { return reading.IsDone(); }));
    const auto* texture = dynamic_cast<Texture2D*>(reading.GetResult().Get());
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->GetPixel(0, 0), name == "sound" ? Color32(1, 2, 3) : Color32(255, 0, 255));
  }
}

TEST(Bundle, RefusesEveryDamage) {
  TestApplication application;
  const Bytes sound = WriteSample();
  for (size_t size = 0; size < sound.size(); size++) {
    EXPECT_FALSE(Bundle::IsSound(ByteView(sound).first(size))) << size;
  }
  std::mt19937 random(1);
  for (int i = 0; i < 2000; i++) {
    Bytes damaged = sound;
    const size_t place = random() % damaged.size();
    // The mask lies between 1 and 255, so the byte is sure to change.
    damaged[place] ^= static_cast<uint8_t>(1 + random() % 255);
    const Ref<Bundle> bundle = Bundle::OpenBytes(damaged, "test");
    if (!bundle) continue;
    // The index is whole, so the damage lies in the data of one object or between them.
    const std::string all = TextOf(bundle->ReadNow("first")) + TextOf(bundle->ReadNow("second"));
    // One byte can spoil one text at most, so "nonenone" would be a failure. "onetwo" remains if
    // the byte is padding, such as the 13 bytes between "one" at 176 and "two" at 192.
    EXPECT_TRUE(all == "onetwo" || all == "nonetwo" || all == "onenone") << all;
    bundle->Destroy();
  }
}

/// What a request for the bundle ends with.
std::string Fetch(TestApplication& application, const std::string& address, int version) {
  BundleRequest request(address, version);
  request.Send();
  EXPECT_TRUE(application.StepUntil(
      [&] { return !request.GetError().empty() || request.GetBundle().IsSet(); }));
  return request.GetBundle() ? TextOf(request.GetBundle()->ReadNow("first")) : request.GetError();
}

TEST(BundleRequest, AsksTheServerOnceForEachVersion) {
  TestApplication application;
  std::string answer(AsText(WriteSample()));
  // Captured by reference, so assigning to answer below changes what the server sends.
  TestServer server([&](TestServer::Connection& connection) { connection.Answer(200, answer); });
  const std::string first_address = server.GetAddress("/content/17/art/hero.assetbundle?token=a");
  const std::string second_address = server.GetAddress("/other/18/art/Hero.assetbundle?token=b");
  EXPECT_EQ(Fetch(application, first_address, 5), "one");
  // Both addresses reduce to "art/hero.assetbundle", as 17 and 18 are numeric folders, and case
  // and query don't count.
  EXPECT_EQ(Fetch(application, second_address, 5), "one");
  EXPECT_TRUE(BundleCache::Has("art/hero.assetbundle", 5)) << "by its relative path as well";
  EXPECT_EQ(server.GetRequestCount(), 1);

  EXPECT_EQ(Fetch(application, first_address, 6), "one");
  EXPECT_FALSE(BundleCache::Has(first_address, 5)) << "a new version replaces the old";
  EXPECT_EQ(BundleCache::GetSizeBytes(), static_cast<int64_t>(answer.size()));

  // The file exists, so Has says yes; opening it fails, and the request removes it and asks the
  // server for the third time.
  Files::WriteAll(BundleCache::GetPath(first_address, 6), ToBytes("damaged"));
  EXPECT_EQ(Fetch(application, first_address, 6), "one") << "damage costs another download";
  EXPECT_EQ(server.GetRequestCount(), 3);

  answer = "<html>an error page</html>";
  EXPECT_EQ(Fetch(application, first_address, 7), "The answer is no bundle");
  EXPECT_FALSE(BundleCache::Has(first_address, 7));
  EXPECT_EQ(Fetch(application, "/no/such/file", 0), "The file holds no bundle");
}

TEST(BundleCache, DropsWhatHasNotBeenUsedForTheLongestTime) {
  TestApplication application;
  const Bytes content(100);
  for (const char* name : {"a", "b", "c"}) {
    BundleCache::Write(name, 1, content);
    // The pause gives the files different change times, on which the order of eviction rests.
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  BundleCache::Touch("a", 1);
  BundleCache::SetMaxBytes(350);
  // By last change the others now stand a, c, b. With d they add up to 200, 300 and 400, so b
  // alone passes 350.
  BundleCache::Write("d", 1, content);
  EXPECT_TRUE(BundleCache::Has("a", 1));
  EXPECT_FALSE(BundleCache::Has("b", 1));
  EXPECT_EQ(BundleCache::GetSizeBytes(), 300);
  // The limit is static and would carry over into later tests.
  BundleCache::SetMaxBytes(std::numeric_limits<int64_t>::max());
}

}  // namespace
}  // namespace Pellix
