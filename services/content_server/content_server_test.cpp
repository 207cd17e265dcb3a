/*
 * Tests the content server with web requests, and then the game's download of its content from
 * such a server. The first tests compare status and text for ranges and faults, and check that an
 * occupied port is refused. The later ones run `Game` against the sample content. Its data folder
 * decides whether a start can reuse an earlier download, so tests share a folder or create a new
 * one on purpose.
 */
#include "content_server.h"

#include <gtest/gtest.h>

#include "app/main_scene.h"
#include "camera_input/input_manager.h"
#include "content/lang.h"
#include "core/host/service.h"
#include "entities/entity_asset_manager.h"
#include "platform/scenes/scene.h"
#include "platform/system/files.h"
#include "platform/text/format.h"
#include "platform/web/web_request.h"
#include "testing/test_application.h"
#include "testing/test_services.h"

namespace Vantor {
namespace {

using Pellix::Files;
using Pellix::Service;
using Pellix::TestApplication;

TEST(ContentServer, SendsFilesAndSimulatesFaults) {
  TestApplication application;
  const Pellix::TemporaryFolder folder;
  Files::CreateFolder(folder.GetPath() + "/served/art");
  Files::WriteAll(folder.GetPath() + "/served/art/a", Pellix::AsBytes("0123456789"));
  // Lies next to the served folder, where "../secret" would lead once the version "1/" is removed
  // from the path in the table.
  Files::WriteAll(folder.GetPath() + "/secret", Pellix::AsBytes("secret"));
  ContentServer server(folder.GetPath() + "/served");
  const struct {
    const char* path;
    const char* range;
    ContentFault fault;
    const char* outcome;
  } cases[] = {
      {"art/a", "", ContentFault::None, "200 0123456789"},
      {"0000000007/art/a?access_token=t", "", ContentFault::None, "200 0123456789"},
      {"art/a", "2-4", ContentFault::None, "206 234"},
      {"art/a", "7-", ContentFault::None, "206 789"},
      {"art/a", "-2", ContentFault::None, "206 89"},
      {"art/a", "7-99", ContentFault::None, "206 789"},
      {"art/a", "10-", ContentFault::None, "416 failed"},
      {"art", "", ContentFault::None, "404 failed"},
      {"1/%2E%2E/secret", "", ContentFault::None, "404 failed"},
      {"art/a", "", ContentFault::NotFound, "404 failed"},
      {"art/a", "", ContentFault::ServerError, "500 failed"},
      {"art/a", "", ContentFault::Slow, "200 0123456789"},
      {"art/a", "", ContentFault::CutOff, "200 failed"},
      {"art/a", "", ContentFault::WrongSize, "200 01234"},
  };
  for (const auto& c : cases) {
    // Replaces the fault of the previous case, so that each case stands alone.
    server.SetFault(c.fault);
    Pellix::WebRequest request(Pellix::WebRequest::Method::Get, server.GetAddress() + c.path);
    if (*c.range) request.SetHeader("Range", std::string("bytes=") + c.range);
    request.Send();
    ASSERT_TRUE(application.StepUntil([&] { return request.IsDone(); }));
    // A cut-off download has status 200 and still fails, because the status arrives before the
    // connection ends. `WrongSize` yields "200 01234" without an error, because the reply's size
    // is halved too.
    EXPECT_EQ(Pellix::Format("{0} {1}", request.GetStatusCode(),
                             request.GetError().empty() ? request.GetText() : "failed"),
              c.outcome)
        << c.path << " " << c.range;
  }
}

TEST(ContentServer, RefusesAPortThatIsInUse) {
  // The folder needn't exist, since the constructor only stores its path.
  const ContentServer server("/nowhere");
  // The address ends with "/", which remains in `port`. `std::stoi` stops reading there.
  const std::string port = server.GetAddress().substr(server.GetAddress().rfind(':') + 1);
  EXPECT_THROW(ContentServer("/nowhere", std::stoi(port)), Pellix::InvalidOperationException);
}

std::string GetContentVersion() {
  return std::string(
      Pellix::AsText(Files::ReadAll(Pellix::GetSampleContent() + "/content/version")));
}

/// Starts the game as on a player's device. The game downloads the sample content from a server.
class Game {
 public:
  // `data_folder` keeps downloads beyond the life of this object. A second `Game` with the same
  // folder finds them.
  Game(const std::string& data_folder, const std::string& address)
      : application_({.Arguments = {"vantor", "ContentBaseUrl=" + address,
                                    "ContentManifestVersion=" + GetContentVersion()},
                      .DataFolder = data_folder,
                      .ShippedFolder = Pellix::GetSampleContent()}) {
    RegisterScenes();
    Pellix::Scene::Load("MainScene");
    application_.Step(0.1);
    application_.Step(0.1);
  }

  /// Waits until the game has started or reports an error. Returns whether the start succeeded.
  bool Start() {
    application_.StepUntil([&] {
      application_.Step(0.01);  // Advances the clock, so that retries follow quickly.
      return TestServices::HasGameStarted() || !application_.GetErrors().empty();
    });
    // An error ends the wait as well, so success is checked separately: no errors, input is
    // enabled, and a text of the language file can be found.
    return application_.GetErrors().empty() && Service::GetUserInput().IsEnabled() &&
           Service::GetLang().GetOptional("SETTINGS_LANGUAGE");
  }

 private:
  TestApplication application_;
};

TEST(Content, IsDownloadedOnceAndThenAvailableOffline) {
  const Pellix::TemporaryFolder data;
  std::string address;
  {
    const ContentServer server(Pellix::GetSampleContent() + "/content");
    address = server.GetAddress();
    // Declared after the server and so destroyed before it. The server ends with this block, and
    // nothing serves `address` afterwards.
    Game game(data.GetPath(), address);
    EXPECT_TRUE(game.Start());
    EXPECT_EQ(Service::GetAssetManager().GetManifestEntry("vexquay.json.qvy")->AssetLocation,
              Pellix::WebAssetLocation::StreamingAssets)
        << "the program ships with this map";
  }
  EXPECT_TRUE(Game(data.GetPath(), address).Start());
  // A new data folder has no earlier download. This start must fail, which shows that the one
  // above succeeded through the stored content and not through the shipped files alone.
  EXPECT_FALSE(Game(data.GetPath() + "/other", address).Start());
}

TEST(Content, IsDownloadedDespiteServerFaults) {
  using enum ContentFault;
  ContentServer server(Pellix::GetSampleContent() + "/content");
  for (const ContentFault fault : {NotFound, ServerError, Slow, CutOff, WrongSize}) {
    SCOPED_TRACE(Pellix::Format("{0}", fault));
    server.SetFault(fault, 2, "base.json");  // The game tries at least three times.
    // A new folder for each fault. Otherwise the content from the previous round would make the
    // download unnecessary.
    const Pellix::TemporaryFolder data;
    EXPECT_TRUE(Game(data.GetPath(), server.GetAddress()).Start());
    // Two faulty answers and a good one make 3 requests. A slow answer is still complete, so the
    // first request is enough.
    EXPECT_EQ(server.GetAnswerCount(), fault == Slow ? 1 : 3);
  }
}

}  // namespace
}  // namespace Vantor
