/*
 * Runs an audio manager against a local test server to check when the main bank is requested again
 * after a failed load. The server's reply is switched through `status`, and the test counts
 * requests instead of looking into the manager. The phases build on each other: a dropped
 * connection, then a 404, then success, all with the same manager.
 */
#include "presentation/audio/audio_manager.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>

#include "assets/asset_manager.h"
#include "assets/content_loading_utils.h"
#include "content/configs/constants.h"
#include "core/host/service.h"
#include "game/event_observers.h"
#include "platform/blueprints/blueprint.h"
#include "platform/blueprints/record_bytes.h"
#include "platform/bundles/bundle_writer.h"
#include "testing/test_framework.h"
#include "testing/test_server.h"

namespace Vantor {
namespace {

TEST(AudioManager, RetriesTheMainBankWhenAScreenOpensUnlessTheServerLacksIt) {
  TestFramework framework;
  std::atomic<int> status = 0;
  BundleWriter bundle;
  bundle.Add("AudioMain", ToRecordBytes(Blueprint{.Nodes = {{.Name = "bank", .Parent = -1}}}),
             AssetKind::Blueprint);
  const std::string bank(AsText(bundle.Write()));
  TestServer server([&](TestServer::Connection& connection) {
    status == 0 ? connection.Reset() : connection.Answer(status, bank);
  });
  AssetManager& assets = Service::GetAssets();
  assets.SetContentManager(std::make_unique<ContentManager>(
      ContentManagerOptions{.ContentBaseUrl = server.GetAddress()}));
  AudioManager audio;
  const auto is_there = [&] {
    return std::ranges::count(assets.GetHeldAssetNames(), "AudioMain") == 1;
  };
  const auto wait = [&] {
    bool is_done = false;
    audio.WaitForMainAudio([&] { is_done = true; });
    EXPECT_TRUE(framework.StepUntil([&] { return is_done; }, 0.1));
  };
  // Returns how many requests the event caused, counted until the bank's name is no longer held.
  const auto open_screen = [&] {
    const int count = server.GetRequestCount();
    SendClientEvent(EventId::UIScreenOpened);
    framework.StepUntil([&] { return !is_there(); }, 0.1);
    return server.GetRequestCount() - count;
  };
  wait();
  status = 404;
  EXPECT_EQ(open_screen(), 3);
  // The 404 from the previous opening has settled the matter, so this one asks for nothing.
  EXPECT_EQ(open_screen(), 0);
  status = 200;
  // An explicit wait still loads the bank after a 404.
  wait();
  EXPECT_TRUE(is_there());
}

}  // namespace
}  // namespace Vantor
