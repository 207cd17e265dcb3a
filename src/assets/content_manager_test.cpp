/*
 * Runs the manager against a local web server and a temporary folder to see which manifest it ends
 * up with. `WriteManifest` puts a distinct version on the file "a", so the address that `Start`
 * returns tells which manifest was used. Tests change `served_` and `options_` between starts,
 * while the folder carries the stored manifest from one start to the next.
 */
#include "assets/content_manager.h"

#include <gtest/gtest.h>

#include <map>

#include "assets/file_manifest.h"
#include "assets/manifest_writer.h"
#include "core/host/service.h"
#include "platform/system/files.h"
#include "testing/test_framework.h"
#include "testing/test_server.h"

namespace Pellix {
namespace {

// The order of the fields matters: the server's handler reads `served_`, and `options_` takes its
// base URL from the server.
class ContentManagerTest : public testing::Test {
 protected:
  static std::string WriteManifest(int version) {
    return R"({"paths":{"a":{"c":"","v":)" + std::to_string(version) + R"(,"s":1}}})";
  }

  /// The address of the file "a" after a fresh start; "none" without a manifest.
  std::string Start() {
    // Both objects are new in each call, so a reused manifest can only come from the folder.
    TestFramework framework({}, folder_.GetPath());
    ContentManager content(options_);
    EXPECT_EQ(content.IsPathValid("a"), options_.Mode == ContentManagerMode::Local);
    const Operation load = content.Load(*Service::GetWebManager());
    EXPECT_TRUE(framework.StepUntil([&] {
      framework.Step(0.1);  // Skips the pauses between retries.
      return load.IsDone();
    }));
    if (load.HasFailed()) return "none";
    return content.GetFileInfo("a")->Url.substr(options_.ContentBaseUrl.size());
  }

  const TemporaryFolder folder_;
  std::map<std::string, std::string> served_;
  TestServer server_{[this](TestServer::Connection& client) {
    for (const auto& [path, body] : served_) {
      // The space ends the URL in the request line, so a request matches only with its whole path
      // and token.
      if (client.GetRequest().starts_with("GET /" + path + "?access_token=t ")) {
        return client.Answer(200, body);
      }
    }
    client.Answer(404, "");
  }};
  ContentManagerOptions options_{.Mode = ContentManagerMode::Remote,
                                 .ContentBaseUrl = server_.GetAddress("/"),
                                 .AccessToken = "t",
                                 .ManifestVersion = 3,
                                 .ManifestPath = "plain",
                                 .PlatformManifestPath = "android"};
};

TEST_F(ContentManagerTest, ReusesTheStoredManifestForTheSameVersion) {
  served_ = {{"android", WriteManifest(1)}, {"plain", WriteManifest(2)}};
  EXPECT_EQ(Start(), "1/a?access_token=t");
  served_ = {};
  EXPECT_EQ(Start(), "1/a?access_token=t");
  EXPECT_EQ(server_.GetRequestCount(), 1);
  options_.ManifestVersion = 4;
  EXPECT_EQ(Start(), "none");
}

TEST_F(ContentManagerTest, UsesTheGeneralManifestOnlyIfThePlatformHasNone) {
  served_ = {{"android", "nonsense"}, {"plain", WriteManifest(2)}};
  // A manifest that arrives but is invalid ends the search, so the plain one is not tried.
  EXPECT_EQ(Start(), "none");
  served_.erase("android");
  EXPECT_EQ(Start(), "2/a?access_token=t");
  served_ = {};
  EXPECT_EQ(Start(), "2/a?access_token=t") << "the plain one is kept as well";
}

TEST_F(ContentManagerTest, FetchesADamagedOrUnversionedManifestAgain) {
  served_ = {{"android", WriteManifest(1)}};
  Start();
  const std::string path = folder_.GetPath() + "/manifests/cached_manifest";
  Bytes file = Files::ReadAll(path);
  // The digit is at offset 4 of `"v":1`. The text is still valid JSON, so an undetected change
  // would yield `7/a`.
  file[AsText(file).find(R"("v":1)") + 4] = '7';
  Files::WriteAll(path, file);
  EXPECT_EQ(Start(), "1/a?access_token=t");
  options_.ManifestVersion = 0;
  Start();
  Start();
  // One request for the first start, one after the damage, and one for each of the two starts with
  // version 0.
  EXPECT_EQ(server_.GetRequestCount(), 4);
}

TEST_F(ContentManagerTest, UsesButDoesNotStoreTheManifestOfAnotherVersion) {
  ManifestWriter manifest;
  manifest.Add("a", {.Version = 1});
  // Version 4 has to come first: once a manifest is stored for version 3, the manager no longer
  // asks the server.
  for (const int version : {4, 3}) {
    manifest.Add(IFileManifest::VERSION_PATH, {.Version = version});
    served_ = {{"android", std::string(AsText(manifest.WriteJson()))}};
    EXPECT_EQ(Start(), "1/a?access_token=t");
    served_ = {};
    EXPECT_EQ(Start(), version == options_.ManifestVersion ? "1/a?access_token=t" : "none");
  }
}

TEST_F(ContentManagerTest, SendsNoRequestsInLocalMode) {
  options_.Mode = ContentManagerMode::Local;
  EXPECT_EQ(Start(), "/a");
  EXPECT_EQ(server_.GetRequestCount(), 0);
}

}  // namespace
}  // namespace Pellix
