#include <gtest/gtest.h>

#include <map>
#include <mutex>

#include "app/downloads/background_content_download_manager.h"
#include "app/downloads/download_lookup.h"
#include "assets/asset_manager.h"
#include "assets/manifest_writer.h"
#include "content/content_database.h"
#include "content/schema/game_schema.h"
#include "core/web/web_manager.h"
#include "platform/bundles/bundle_cache.h"
#include "platform/bundles/bundle_writer.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"
#include "testing/test_framework.h"
#include "testing/test_server.h"

namespace Vantor {
namespace {

/// `list`: a line for each bundle, with its name and, after tabs, the bundles that it needs.
void LoadDependencies(TestFramework& framework, std::string_view list) {
  BundleWriter bundle;
  bundle.Add(AssetManager::MANIFEST_ASSET_NAME, ToBytes(list));
  Files::CreateFolder(Folders::GetShipped());
  Files::WriteAll(Folders::GetShipped() + "/list", bundle.Write());
  bool is_loaded = false;
  Service::GetAssets().LoadAssetDependencyManifest("list", "", WebAssetLocation::StreamingAssets,
                                                   [&](bool) { is_loaded = true; });
  ASSERT_TRUE(framework.StepUntil([&] { return is_loaded; }));
}

/// Downloads from a content server that answers each request with `Bundle`.
struct Downloads : testing::Test {
  Downloads() {
    Bundle.Add("lamp", ToBytes("light"));
    ManifestWriter manifest;
    for (const char* path : {"heroes", "maps", "lamps"}) manifest.Add(path, {.Version = 5});
    manifest.Add("replaced", {.Crc = 1, .Version = 5});
    Files::WriteAll(Folders::GetData() + "/manifest", manifest.WriteBinary());
    auto content = std::make_unique<ContentManager>(
        ContentManagerOptions{.Mode = ContentManagerMode::Remote,
                              .ContentBaseUrl = Folders::GetData() + "/",
                              .ManifestPath = "manifest"});
    const Operation load = content->Load(GetWebManager());
    EXPECT_TRUE(Framework.StepUntil([&] { return load.IsDone(); }));
    content->GetOptions().ContentBaseUrl = Server.GetAddress();
    Service::GetAssets().SetContentManager(std::move(content));
    for (const auto& [name, path] : {std::pair("rook", "heroes"),
                                     {"ember", "heroes"},
                                     {"quay", "maps"},
                                     {"lamp", "lamps"},
                                     {"cape", "replaced"}}) {
      Service::GetAssets().AddToManifest(name, path, WebAssetType::BundledObject,
                                         WebAssetLocation::WebServer);
    }
    Downloader.SetEnabled(true);
  }

  static WebManager& GetWebManager() {
    return dynamic_cast<WebManager&>(*Service::GetWebManager());
  }

  int CountRequests(const std::string& path) {
    const std::lock_guard lock(Mutex);
    int count = 0;
    for (const std::string& request : Requests) count += request.find(path) != std::string::npos;
    return count;
  }

  TestFramework Framework;
  BundleWriter Bundle;
  std::mutex Mutex;
  std::vector<std::string> Requests;
  std::atomic<bool> IsSlow = false;
  TestServer Server{[this](TestServer::Connection& connection) {
    {
      const std::lock_guard lock(Mutex);
      Requests.push_back(connection.GetRequest().substr(0, connection.GetRequest().find('\n')));
    }
    while (IsSlow) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    connection.Answer(200, std::string(AsText(Bundle.Write())));
  }};
  BackgroundContentDownloadManager Downloader{GetWebManager()};
};

TEST_F(Downloads, StartAfterTheGamesOwnLoadsAndFetchEachBundleOnce) {
  IsSlow = true;
  const AssetHandle awaited = Service::GetAssets().Load("lamp");
  ASSERT_TRUE(Framework.StepUntil([&] { return CountRequests("lamps") == 1; }));
  Downloader.QueueItem("rook", ContentType::MainCharacter);
  Downloader.QueueItem("ember", ContentType::MainCharacter);
  Downloader.QueueItem("quay", ContentType::LevelMap);
  for (int i = 0; i < 20; i++) Framework.Step();
  EXPECT_EQ(Downloader.GetNumActiveItems(), 0);
  IsSlow = false;
  ASSERT_TRUE(Framework.StepUntil(
      [&] { return Downloader.GetNumQueuedItems() + Downloader.GetNumActiveItems() == 0; }));
  EXPECT_EQ(CountRequests("heroes"), 1);
  EXPECT_EQ(CountRequests("maps"), 1);
  EXPECT_TRUE(Framework.GetWarnings().empty());
}

TEST_F(Downloads, SkipAReplacedBundleButPauseIfTheCacheCannotStoreBundles) {
  const auto fetch = [&](const char* name) {
    Downloader.QueueItem(name, ContentType::MainCharacter);
    Framework.StepUntil(
        [&] { return Downloader.GetNumQueuedItems() + Downloader.GetNumActiveItems() == 0; });
  };
  fetch("cape");
  fetch("rook");
  EXPECT_EQ(CountRequests("replaced"), 1);
  EXPECT_EQ(CountRequests("heroes"), 1);
  BundleCache::SetMaxBytes(1);
  fetch("quay");
  EXPECT_EQ(CountRequests("maps"), 1);
  Downloader.QueueItem("lamp", ContentType::MainCharacter);
  for (int i = 0; i < 20; i++) Framework.Step();
  EXPECT_EQ(CountRequests("lamps"), 0);
}

TEST_F(Downloads, ReportLoadsThatAreNotCached) {
  std::map<std::string, WebAssetStatus> missed;
  EventObservers events;
  events.OnClient(EventId::AssetLoadNotCached,
                  [&](const BackgroundDownloadCacheMissEventCookie& miss) {
                    missed[miss.AssetName.substr(miss.AssetName.rfind('/') + 1)] = miss.Status;
                  });
  Downloader.Pause();
  Downloader.QueueItem("rook", ContentType::MainCharacter);
  Downloader.GateItem("quay", ContentType::LevelMap);
  std::vector<AssetHandle> loads;
  for (const char* name : {"rook", "quay", "lamp"}) {
    loads.push_back(Service::GetAssets().Load(name));
  }
  using enum WebAssetStatus;
  EXPECT_EQ(missed, (std::map<std::string, WebAssetStatus>{{"heroes", BackgroundQueued},
                                                           {"maps", BackgroundGated},
                                                           {"lamps", NotDownloaded}}));
}

TEST_F(Downloads, QueueADependencyChainThatIsTooLongForRecursion) {
  constexpr int kLength = 60'000;
  std::string list;
  for (int i = 0; i < kLength; i++) list += Format("heroes{0}\theroes{1}\n", i, i + 1);
  LoadDependencies(Framework, list);
  Downloader.Pause();
  Downloader.QueueItem("heroes0", ContentType::MainCharacter);
  EXPECT_EQ(Downloader.GetNumQueuedItems(), kLength + 1);

  Service::SetContentDatabase(std::make_unique<ContentDatabase>(GetGameSchema()));
  const DownloadPriorityQueue queue;
  DownloadLookup(&queue).GetAllAssetsIncludingDependencies("heroes0", ContentType::MainCharacter);
}

TEST(QueuePriorityCalculator, RanksUrgentItemsFirstThenItemsOfNearbyScreens) {
  AssetQueueInfo item;
  const auto calculate = [&](ContentType type, ScreenTypes screen) {
    item.Type = type;
    return QueuePriorityCalculator::CalculatePriority(item, screen);
  };
  EXPECT_EQ(calculate(ContentType::Unspecified, ScreenTypes::MainMenu), 0);
  EXPECT_EQ(calculate(ContentType::Script, ScreenTypes::MainMenu), 600'000);
  EXPECT_EQ(calculate(ContentType::Script, ScreenTypes::MissionDetails), 900'000);
  EXPECT_EQ(calculate(ContentType::MainCharacter, ScreenTypes::Shop), 0);
  EXPECT_EQ(calculate(ContentType::UiVfx, ScreenTypes::Shop), 900'000);
  item.UrgentNeed = true;
  item.InteractionLikelihood = item.PlayerInterest = AssetQueueInfo::MAX_VALUE;
  item.PriorityBias = 12;
  EXPECT_EQ(calculate(ContentType::Audio, ScreenTypes::ChestRedeem), 1'999'012);
}

TEST(DownloadLookup, ListsASharedDependencyOnce) {
  TestFramework framework;
  Service::SetContentDatabase(std::make_unique<ContentDatabase>(GetGameSchema()));
  LoadDependencies(framework, "heroes\tlamp\nlamp\n");
  Service::GetAssets().AddToManifest("rook", "heroes", WebAssetType::BundledObject,
                                     WebAssetLocation::StreamingAssets);
  DownloadPriorityQueue queue;
  queue.Enqueue("lamp", ContentType::MainCharacter,
                queue.Enqueue("rook", ContentType::MainCharacter));
  DownloadLookup lookup(&queue);
  std::string names;
  for (const auto& item :
       lookup.GetAllAssetsIncludingDependencies("rook", ContentType::MainCharacter)) {
    names += item->AssetName + " ";
  }
  EXPECT_EQ(names, "rook lamp ");
}

}  // namespace
}  // namespace Vantor
