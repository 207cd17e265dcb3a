#include "presentation/audio/audio_manager.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "assets/asset_manager.h"
#include "assets/content_loading_utils.h"
#include "content/configs/constants.h"
#include "core/host/service.h"
#include "game/event_observers.h"
#include "platform/blueprints/blueprint.h"
#include "platform/blueprints/record_bytes.h"
#include "platform/bundles/bundle_writer.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"
#include "testing/test_framework.h"

namespace Vantor {
namespace {

TEST(AudioManager, RetriesTheMainBankAfterAFailureWhenAScreenOpens) {
  TestFramework framework;
  AssetManager& assets = Service::GetAssets();
  assets.SetContentManager(std::make_unique<ContentManager>(
      ContentManagerOptions{.ContentBaseUrl = Folders::GetData()}));
  AudioManager audio;
  const auto is_there = [&] {
    return std::ranges::count(assets.GetHeldAssetNames(), "AudioMain") == 1;
  };
  bool is_done = false;
  audio.WaitForMainAudio([&] { is_done = true; });
  EXPECT_TRUE(framework.StepUntil([&] { return is_done; }, 0.1));
  EXPECT_FALSE(is_there());

  const std::string path =
      Folders::GetData() + "/" + ContentLoadingUtils::GetAudioPath(Constants::AUDIO_MAIN_FILE);
  BundleWriter bundle;
  bundle.Add("AudioMain", ToRecordBytes(Blueprint{.Nodes = {{.Name = "bank", .Parent = -1}}}),
             AssetKind::Blueprint);
  Files::CreateFolder(path.substr(0, path.rfind('/')));
  Files::WriteAll(path, bundle.Write());
  SendClientEvent(EventId::UIScreenOpened);
  EXPECT_TRUE(framework.StepUntil(is_there, 0.1));
}

}  // namespace
}  // namespace Vantor
