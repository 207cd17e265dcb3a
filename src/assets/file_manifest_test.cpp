/*
 * Checks both manifest parsers through the common `Parse`, with hand-written bytes and with the
 * output of `ManifestWriter`. Most checks go through `Ask`, which gives the file's data as text,
 * an empty string for an unknown file, or the logged error if the manifest is refused. One string
 * comparison thus tells the three outcomes apart.
 */
#include "assets/file_manifest.h"

#include <gtest/gtest.h>

#include "assets/manifest_writer.h"
#include "platform/text/format.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

using namespace std::string_literals;

// The outermost brace is left open, as reading ends with the list of paths.
// `RefusesTruncatedFiles` relies on this: with the brace, the text without its last character
// would still be accepted. The entries differ in key names and spacing to cover both spellings.
const std::string kJson = R"({"x":1,"paths":{"maps/a":{"crc":"9A0B1C2D","version":5,"size":10},)"
                          R"("maps/bc":{"c":"00000001","v":5 , "s":11}})";

/// The two files of `kJson` in the binary form, with all optional fields.
const std::string kBinary = "\2\17\7mapsabc"s +  // Version, flags, names.
                            "\1\5\7" +           // One version: 5, of time 7.
                            "\1\x80\1\0\3\2"s +  // Ancestor, reserved, segments, records.
                            "\2\0\4\4\1\0"s + "an md5 of a file" + "\x9A\x0B\x1C\x2D\12" +
                            "\1\1\5\2\0"s + "an md5 of a file" + "\0\0\0\1\13"s;

/// What the manifest tells about the file, or the error if the manifest is refused.
std::string Ask(const std::string& bytes, std::string_view path = "maps/a") {
  const TestApplication application;
  const auto manifest = IFileManifest::Parse(AsBytes(bytes));
  // `at` throws if nothing was logged, so a refusal without a reason fails the test.
  if (!manifest) return application.GetErrors().at(0);
  const auto file = manifest->Find(path);
  return file ? Format("{0} {1} {2} {3}", file->Address, file->Version, file->Size, file->Crc) : "";
}

TEST(FileManifest, FindsFilesInJsonAndBinaryManifests) {
  EXPECT_EQ(Ask(kJson + R"(,"what follows is ignored)"), "5/maps/a 5 10 9A0B1C2D");
  // JSON lookups ignore case, and the address repeats the spelling of the request.
  EXPECT_EQ(Ask(kJson, "MAPS/bc"), "5/MAPS/bc 5 11 00000001");
  // The binary form puts the version's time, 7, padded to ten digits, in the address instead of
  // the version 5.
  EXPECT_EQ(Ask(kBinary), "0000000007/maps/a 5 10 9A0B1C2D");
  EXPECT_EQ(Ask(kBinary, "maps/bc"), "0000000007/maps/bc 5 11 00000001");
  // A folder, the beginning of a name, a wrong separator and, unlike in JSON, another case all
  // find nothing.
  for (const char* path : {"maps", "maps/b", "maps/ab", "maps-a", "MAPS/a", ""}) {
    EXPECT_EQ(Ask(kBinary, path), "") << path;
  }
  // The flags are 0, so size and checksum are absent and read as 0.
  EXPECT_EQ(Ask("\2\0\1a\1\5\7\0\1\1\1\0\1\0"s, "a"), "0000000007/a 5 0 00000000");
}

TEST(FileManifest, ReadsWhatTheManifestWriterWrites) {
  ManifestWriter writer;
  // A manifest without files is valid: a refusal would give an error text here.
  EXPECT_EQ(Ask(std::string(AsText(writer.WriteBinary()))), "");
  // The last two have the same hash.
  const std::vector<std::string> paths = {"a", "a/b", "a/b/c", "a/d", "e", "costarring", "liquid"};
  for (uint32_t i = 0; i < paths.size(); i++) {
    // A version of ten digits needs no padding, so both forms give the same address. The path at
    // index 3 gets the size 600 and the checksum F0000003.
    writer.Add(paths[i], {.Crc = 0xF0000000 + i, .Version = 1'000'000'000, .Size = 200 * i});
  }
  for (const Bytes& bytes : {writer.WriteJson(), writer.WriteBinary()}) {
    for (uint32_t i = 0; i < paths.size(); i++) {
      EXPECT_EQ(Ask(std::string(AsText(bytes)), paths[i]),
                Format("1000000000/{0} 1000000000 {1} F000000{2}", paths[i], 200 * i, i));
    }
  }
}

TEST(FileManifest, RefusesTruncatedFiles) {
  const TestApplication application;
  for (const std::string& sound : {kJson, kBinary}) {
    // Starts with the empty file and stops one byte short of the whole.
    for (size_t size = 0; size < sound.size(); size++) {
      EXPECT_FALSE(IFileManifest::Parse(AsBytes(sound).first(size))) << size;
    }
  }
}

TEST(FileManifest, LogsWhyAFileIsRefused) {
  // The writer accepts paths that the reader must refuse.
  const auto binary_with = [](const std::string& path) {
    ManifestWriter writer;
    writer.Add(path, {});
    return std::string(AsText(writer.WriteBinary()));
  };
  std::string deep = "a";
  // 32 rounds make a path of 33 names.
  for (int i = 1; i < 33; i++) deep += "/a";
  const std::string head = "\2\0\1a\1\5\7\0"s;  // The name "a" and one version.
  const struct {
    std::string bytes;
    const char* reason;
  } cases[] = {
      {"{}", "Could not build manifest from invalid json"},
      {R"({"paths":{"a":{"c":"","v":1,"s":1},"A":{"c":"","v":1,"s":1}}})", "comes twice"},
      {R"({"paths":{"a":{"c":"","v":2147483648,"s":1}}})", "32 bits"},
      {R"({"paths":{"a":{"v":1,"c":"","s":1}}})", "in this order"},
      {R"({"paths":{"a/../../b":{"c":"","v":1,"s":1}}})", "leads out"},
      {R"({"paths":{"/etc/passwd":{"c":"","v":1,"s":1}}})", "leads out"},
      {kJson + std::string(IFileManifest::MAX_BYTES, ' '), "No manifest has"},
      {"\3", "Unsupported manifest version 3. Only 2 is supported."},
      {binary_with("a/../../b"), "leads out"},
      {binary_with(deep), "Failed to read SLUICEWAY manifest: A path is too deep"},
      {binary_with(std::string(256, 'a')), "invalid string count 256"},
      {"\2\0\xFF\xFF\xFF\xFF\xFF"s, "Malformed 32-bit value"},
      {"\2\0\0\xFF\xFF\xFF\xFF\7"s, "ends too early"},    // Two billion versions.
      {head + "\1\xFF\xFF\xFF\xFF\7", "ends too early"},  // Two billion files.
      {head + "\1\1\1\2\1\0"s, "SLUICEWAY manifest has invalid string index 2 for length 1"},
      {head + "\1\1\1\0\1\1"s, "unknown version"},
      {head + "\1\1\2\0\1\0\1\0"s, "more segments"},
      {head + "\2\2\1\0\1\0\2\1\0\1\0"s, "shares more"},  // A folder would lie in itself.
  };
  for (const auto& c : cases) {
    const std::string error = Ask(c.bytes);
    // The reason needs to be only a part of the logged error.
    EXPECT_NE(error.find(c.reason), std::string::npos) << c.reason << ": " << error;
  }
}

}  // namespace
}  // namespace Pellix
