#include "assets/content_manager.h"

#include <gtest/gtest.h>

#include <thread>

#include "core/host/service.h"
#include "testing/test_framework.h"
#include "testing/test_server.h"

namespace Pellix {
namespace {

constexpr const char* kJson =
    R"({"x":1,"paths":{"patches/Base.qvy":{"crc":"9A0B1C2D","version":5,"size":10},)"
    R"("b":{"c":"","v":7 , "s":0}},"y":{}})";

/// Two files in a folder, in the compact form.
std::string WriteCompact() {
  std::string text;
  text += "\2\14";      // Version 2; every file has a checksum and a size.
  text += "\7mapsabc";  // Names.
  text += "\1\5\7";     // One version: 5, of time 7.
  text += std::string("\0\4\2", 3);
  text += std::string("\2\0\4\4\1\0", 6) + "\x9A\x0B\x1C\x2D" + "\12";        // maps/a
  text += std::string("\1\1\5\2\0", 5) + std::string("\0\0\0\1", 4) + "\13";  // maps/bc
  return text;
}

TEST(FileManifest, ReadsBothForms) {
  TestApplication application;
  const auto json = FileManifest::Parse(AsBytes(kJson));
  ASSERT_TRUE(json);
  EXPECT_EQ(json->Find("patches/base.qvy")->Crc, "9A0B1C2D");
  EXPECT_EQ(json->Find("patches/base.qvy")->Folder, "5");
  EXPECT_EQ(json->Find("b")->Version, 7);

  const auto compact = FileManifest::Parse(AsBytes(WriteCompact()));
  ASSERT_TRUE(compact);
  ASSERT_TRUE(compact->Find("maps/a"));
  EXPECT_EQ(compact->Find("maps/a")->Crc, "9A0B1C2D");
  EXPECT_EQ(compact->Find("maps/a")->Version, 5);
  EXPECT_EQ(compact->Find("maps/a")->Folder, "0000000007");
  ASSERT_TRUE(compact->Find("maps/bc"));
  EXPECT_EQ(compact->Find("maps/bc")->Size, 11);
  EXPECT_EQ(compact->Find("maps"), nullptr);
}

TEST(FileManifest, RefusesWhatIsCutOffAndSurvivesAnyChange) {
  TestApplication application;
  const std::string json = std::string(kJson).substr(0, std::string(kJson).find("},\"y\""));
  for (const std::string& sound : {json, WriteCompact()}) {
    for (size_t size = 0; size < sound.size(); size++) {
      EXPECT_FALSE(FileManifest::Parse(AsBytes(sound.substr(0, size)))) << size;
    }
    for (size_t i = 0; i < sound.size(); i++) {
      for (const char c : {'\0', '\1', '\x7F', '\x80', '\xFF', '"', '{'}) {
        std::string changed = sound;
        changed[i] = c;
        FileManifest::Parse(AsBytes(changed));
      }
    }
  }
}

TEST(ContentManager, KeepsTheManifestAndStartsAgainWithoutTheServer) {
  const TemporaryFolder folder;
  ContentManagerOptions options{.Mode = ContentManagerMode::Remote,
                                .AccessToken = "t",
                                .ManifestVersion = 3,
                                .ManifestPath = "plain",
                                .PlatformManifestPath = "android"};
  /// Whether a fresh start finds the manifest.
  const auto start = [&] {
    TestFramework framework({}, folder.GetPath());
    ContentManager content(options);
    const Operation load = content.Load(*Service::GetWebManager());
    while (!load.IsDone()) {
      framework.Step(0.1);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    if (load.HasFailed()) return std::string("none");
    const auto file = content.GetFileInfo("PATCHES/base.qvy");
    EXPECT_EQ(file->Version, 5);
    EXPECT_FALSE(content.GetFileInfo("c"));
    return file->Url;
  };
  std::string url;
  {
    TestServer server([](TestServer::Connection& connection) {
      const bool is_plain = connection.GetRequest().starts_with("GET /plain?access_token=t ");
      connection.Answer(is_plain ? 200 : 404, is_plain ? kJson : "");
    });
    options.ContentBaseUrl = server.GetAddress("/");
    url = start();
    EXPECT_EQ(url, options.ContentBaseUrl + "5/patches/Base.qvy?access_token=t");
  }
  options.PlatformManifestPath = "";
  EXPECT_EQ(start(), url);
  options.ManifestVersion = 4;
  EXPECT_EQ(start(), "none");
}

}  // namespace
}  // namespace Pellix
