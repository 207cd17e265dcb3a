/*
 * Covers bundles from their bytes up to the objects read from them. Some tests open bundles in a
 * test application and step it until background reads are done. Others work on `BundleFile` and
 * `BundleFormat` directly, damaging bytes or index fields to see which files are refused. The
 * manifest's text form is tested at the end. Several expectations rest on the order in which
 * `BundleWriter` arranges the sample's names.
 */
#include "platform/bundles/bundle.h"

#include <gtest/gtest.h>

#include <cstring>

#include "platform/blueprints/blueprint.h"
#include "platform/blueprints/record_bytes.h"
#include "platform/bundles/bundle_cache.h"
#include "platform/bundles/bundle_file.h"
#include "platform/bundles/bundle_format.h"
#include "platform/bundles/bundle_manifest.h"
#include "platform/bundles/bundle_writer.h"
#include "platform/rendering/texture.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

// Entries and dependencies are added out of order on purpose. The file lists the entries as
// "empty", "first", "second" and the dependencies as "bones", "colors", and the tests below rely
// on that.
Bytes WriteSample() {
  BundleWriter writer;
  writer.Add("second", ToBytes("two"));
  writer.Add("first", ToBytes("one"));
  writer.Add("empty", {});
  writer.AddDependency("colors");
  writer.AddDependency("bones");
  return writer.Write();
}

std::string TextOf(const Ref<EngineObject>& asset) {
  // Null and objects of other types both give "none", which differs from the empty text of an
  // empty entry.
  const auto* text = dynamic_cast<TextAsset*>(asset.Get());
  return text ? std::string(text->GetText()) : "none";
}

TEST(Bundle, ReadsItsObjectsByNameUntilItIsDestroyed) {
  TestApplication application;
  const Ref<Bundle> bundle = Bundle::OpenBytes(WriteSample(), "test");
  EXPECT_EQ(TextOf(bundle->ReadNow("first")), "one");
  EXPECT_EQ(TextOf(bundle->ReadNow("empty")), "");
  EXPECT_EQ(bundle->ReadNow("third"), nullptr);
  // The first name in the file's order, although it was added last.
  EXPECT_EQ(bundle->GetMainName(), "empty");
  EXPECT_EQ(bundle->ReadAll(AssetKind::Bytes).size(), 3U);
  EXPECT_EQ(bundle->ReadAll(AssetKind::Mesh).size(), 0U);

  const auto reading = bundle->Read("second");
  EXPECT_FALSE(reading.IsDone());
  ASSERT_TRUE(application.StepUntil([&] { return reading.IsDone(); }));
  const Ref<EngineObject> asset = reading.GetResult();
  EXPECT_EQ(TextOf(asset), "two");
  // The same object, not a second copy, whether it was read in the background or at once.
  EXPECT_EQ(bundle->ReadNow("second"), asset);
  // Still being read when the bundle is destroyed. The operation must complete nevertheless, with
  // null, or whoever waits for it would wait forever.
  const auto last = bundle->Read("first");
  bundle->Destroy();
  EXPECT_EQ(asset, nullptr) << "its objects go with it";
  ASSERT_TRUE(application.StepUntil([&] { return last.IsDone(); }));
  EXPECT_EQ(last.GetResult(), nullptr);
}

TEST(Bundle, DecodesTexturesAndReplacesDamagedOnes) {
  TestApplication application;
  BundleWriter writer;
  writer.Add("sound", Picture{1, 2, {{1, 2, 3}, {4, 5, 6}}}.ToPng(), AssetKind::Texture);
  writer.Add("damaged", ToBytes("no picture"), AssetKind::Texture);
  const Ref<Bundle> bundle = Bundle::OpenBytes(writer.Write(), "test");
  for (const std::string name : {"sound", "damaged"}) {
    const auto reading = bundle->Read(name);
    ASSERT_TRUE(application.StepUntil([&] { return reading.IsDone(); }));
    const auto* texture = dynamic_cast<Texture2D*>(reading.GetResult().Get());
    ASSERT_TRUE(texture);
    // The first pixel of the sound picture is the first of its two colors. The damaged one still
    // yields a texture, in magenta, so that users of it need no null check.
    EXPECT_EQ(texture->GetPixel(0, 0), name == "sound" ? Color32(1, 2, 3) : Color32(255, 0, 255));
  }
}

TEST(BundleFile, LimitsTheMemoryOfAllOpenFiles) {
  const TestApplication application;
  // 64 MB, unpacked.
  const Bytes large = Picture{4096, 4096, std::vector<Color32>(4096 * 4096)}.ToPng();
  // PNG readers skip unknown chunks, even before the header.
  Bytes hidden = large;
  const Bytes unknown = {0, 0, 0, 8, 'a', 'a', 'A',  'a',  0,    0,
                         0, 0, 0, 0, 0,   0,   0x63, 0x18, 0x56, 0x89};
  // Puts the chunk right behind the PNG signature, in front of the header that holds the picture's
  // size.
  hidden.insert(hidden.begin() + 8, unknown.begin(), unknown.end());

  // 512 MB divided by 64 MB: 8 pictures would fill the limit exactly. The compressed file counts
  // as well, so only 7 of them fit.
  constexpr int kMost = BundleFile::MAX_OPEN_BYTES >> 26;
  BundleWriter pictures;
  for (int i = 0; i < kMost; i++) {
    pictures.Add(std::to_string(i), i % 2 == 0 ? large : hidden, AssetKind::Texture);
  }
  auto file = BundleFile::FromBytes(pictures.Write());
  file->DecodePictures();
  EXPECT_EQ(file->TakePicture(0).Width, 4096);
  // The eighth picture is one with the additional chunk, as 7 is odd. If the chunk concealed the
  // size, nothing would be claimed for it and the picture would be decoded.
  EXPECT_EQ(file->TakePicture(kMost - 1).Width, 0);

  BundleWriter silence;
  // Needs 64 MB and a little more for header and index. The 7 unpacked pictures and their file
  // leave less than 64 MB.
  silence.Add("silence", Bytes(64 << 20), AssetKind::AudioClip);
  const Bytes bytes = silence.Write();
  EXPECT_FALSE(BundleFile::FromBytes(bytes));
  BundleCache::Write("silence", 1, bytes);
  EXPECT_FALSE(BundleCache::Open("silence", 1));
  // Being refused for lack of room must not be mistaken for damage, which would cost another
  // download.
  EXPECT_TRUE(BundleCache::Has("silence", 1)) << "it is intact";
  // Drops the only reference, so the destructor gives back the claims for the file and its
  // pictures.
  file = nullptr;
  EXPECT_TRUE(BundleFile::FromBytes(bytes)) << "a closed file leaves its room";
}

/// A blueprint whose mesh is called `other`.
Bytes WriteNaming(const std::string& other) {
  Blueprint blueprint;
  blueprint.Nodes.push_back(
      {.Name = "object", .Parts = {{"SkinnedMeshRenderer", {{"Mesh", other}}}}});
  return ToRecordBytes(blueprint);
}

TEST(Bundle, ReadsObjectsWithCircularReferencesAndLongReferenceChains) {
  TestApplication application;
  BundleWriter one;
  BundleWriter other;
  // Three kinds of references: "self" names itself, "ping" and "pong" name each other across two
  // bundles, and the numbers form a chain from "0" to "49999", whose last link names "50000",
  // which neither bundle contains.
  one.Add("self", WriteNaming("self"), AssetKind::Blueprint);
  one.Add("ping", WriteNaming("pong"), AssetKind::Blueprint);
  other.Add("pong", WriteNaming("ping"), AssetKind::Blueprint);
  for (int i = 0; i < 50'000; i++) {
    one.Add(std::to_string(i), WriteNaming(std::to_string(i + 1)), AssetKind::Blueprint);
  }
  const Ref<Bundle> bundle = Bundle::OpenBytes(one.Write(), "one");
  Bundle::OpenBytes(other.Write(), "other");
  int complaints = 0;
  const Subscription console = Console::Subscribe([&](const std::string& line, auto&&...) {
    complaints += line.find("cannot have") != std::string::npos;
  });
  EXPECT_TRUE(bundle->ReadNow("self"));
  EXPECT_TRUE(bundle->ReadNow("ping"));
  // One complaint for each reference to a blueprint in place of a mesh: self to self, ping to pong
  // and pong to ping. A cycle followed more than once would give more.
  EXPECT_EQ(complaints, 3) << "none of them is a mesh";
  // Reading each link within the call for the one before would nest 50,000 levels deep.
  EXPECT_TRUE(bundle->ReadNow("0"));
}

TEST(Bundle, RefusesATreeThatIsTooDeepForTheStack) {
  TestApplication application;
  Blueprint blueprint;
  // Each node is the child of the one before, which gives a single branch of 200,000 levels. The
  // first has -1, as no node precedes it.
  for (int i = 0; i < 200'000; i++) blueprint.Nodes.emplace_back().Parent = i - 1;
  BundleWriter writer;
  writer.Add("deep", ToRecordBytes(blueprint), AssetKind::Blueprint);
  EXPECT_FALSE(Bundle::OpenBytes(writer.Write(), "test")->ReadNow("deep"));
}

TEST(BundleFile, IsRefusedIfTruncatedOrExtendedOrChanged) {
  const Bytes sound = WriteSample();
  // Goes from no bytes to one too many; only the exact size may pass.
  for (size_t size = 0; size <= sound.size() + 1; size++) {
    Bytes resized = sound;
    resized.resize(size);
    EXPECT_EQ(BundleFile::FromBytes(resized) != nullptr, size == sound.size()) << size;
  }
  // Only the padding between the entries is unchecked. It has the only zeros after the index.
  const size_t index_end = BundleFormat::GetHeader(sound).GetIndexEnd();
  for (size_t i = 0; i < sound.size(); i++) {
    Bytes damaged = sound;
    damaged[i] ^= 0x10;
    // Signature, version and file size lie outside both hashes, but are compared with the values
    // they must have. A change to a stored hash no longer matches the computed one.
    EXPECT_EQ(BundleFile::FromBytes(damaged) != nullptr, i >= index_end && sound[i] == 0) << i;
  }
}

TEST(BundleFile, IsRefusedIfItsIndexIsWrongDespiteValidChecksums) {
  // The changes apply to "second", whose name starts at 10 of 16 bytes and whose data is "two".
  // One more byte of name asks for 7 where 6 are left. Moving the data back by 16 puts it on that
  // of "first". A name of length 0 is empty and sorts before "first". An unknown kind is accepted,
  // since `IsSound` doesn't look at kinds.
  const struct {
    const char* name;
    void (*change)(BundleEntry& last);
    bool is_sound;
  } cases[] = {
      {"unknown kind", [](BundleEntry& e) { e.Kind = 99; }, true},
      {"data beyond the end", [](BundleEntry& e) { e.Length++; }, false},
      {"a length that wraps", [](BundleEntry& e) { e.Length = 0 - e.Offset; }, false},
      {"data of another", [](BundleEntry& e) { e.Offset -= 16; }, false},
      {"name beyond the names", [](BundleEntry& e) { e.NameLength++; }, false},
      {"name of another", [](BundleEntry& e) { e.NameOffset = 0; }, false},
      {"out of order", [](BundleEntry& e) { e.NameLength = 0; }, false},
  };
  for (const auto& c : cases) {
    Bytes file = WriteSample();
    BundleEntry last = BundleFormat::GetEntry(file, 2);
    c.change(last);
    std::memcpy(&file[sizeof(BundleHeader) + 2 * sizeof last], &last, sizeof last);
    // Makes the checksums match the changed index, so that a refusal can only come from the rules
    // for names and data. The change must be copied into the file before.
    BundleFormat::Seal(file);
    EXPECT_EQ(BundleFile::FromBytes(file) != nullptr, c.is_sound) << c.name;
  }
}

TEST(BundleManifest, ListsDependenciesAndRejectsPathsOutsideItsFolder) {
  BundleManifest written;
  written.Add("hero", *BundleFile::FromBytes(WriteSample()));
  const auto read = BundleManifest::Parse(written.Write());
  ASSERT_EQ(read->GetBundles().size(), 1U);
  EXPECT_EQ(read->GetBundles()[0].Bundle, "hero");
  // The names survive the conversion to text and back, in the order in which the file lists them.
  EXPECT_EQ(read->GetBundles()[0].Dependencies, (std::vector<std::string>{"bones", "colors"}));
  // A path as the bundle, a path as a dependency, the parent folder, and an empty bundle name.
  for (const char* text : {"../hero\n", "hero\t/etc/passwd\n", "hero\t..", "\thero"}) {
    EXPECT_FALSE(BundleManifest::Parse(text)) << text;
  }
}

}  // namespace
}  // namespace Pellix
