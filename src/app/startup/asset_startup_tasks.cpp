/*
 * Prepares the asset manager for the files shipped with the program, loads the lasting assets, and
 * sets up downloads ahead of need. Shipped bundles are matched by checksum against what is
 * registered: a match is read from the device, and a mismatch leaves the server's version in use.
 * The downloader comes last, since it waits for three content databases.
 */
#include "app/startup/asset_startup_tasks.h"

#include "app/downloads/background_content_download_manager.h"
#include "assets/asset_manager.h"
#include "assets/content_loading_utils.h"
#include "assets/embedded_assets_manifest.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/schema/device_sheets.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "core/web/web_manager.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "player_model/context/game_constants.h"

namespace Vantor {

/// False if the server has another version, which is then used, or if the bundle is unregistered.
static bool Reclassify(const std::string& bundle, const std::string& crc) {
  if (Service::GetAssets().ReclassifyAsEmbedded(bundle, crc)) return true;
  Debug::LogWarningFormat(
      "Did not reclassify asset as embedded: {0}.\nA newer external version may be available.",
      bundle);
  return false;
}

void ReclassifyEmbeddedAssets() {
  AssetManager& assets = Service::GetAssets();
  // With local content, or settings without a reader, nothing is reclassified and no event is
  // sent.
  if (!Settings::GetInstance().HasReader() ||
      assets.GetContentManager()->GetOptions().Mode == ContentManagerMode::Local) {
    assets.SetCrcValidationEnabled(false);
    return;
  }
  const EmbeddedAssetsManifest embedded = EmbeddedAssetsManifest::Load();
  // Boxed because the count later travels as the event's payload.
  Boxed<int32_t> skipped;
  // Art bundles are not registered here; one that is unknown counts as skipped.
  for (const auto& [bundle, crc] : embedded.ArtAssets) {
    if (!Reclassify(bundle, crc)) skipped.Value++;
  }
  for (const auto* files :
       {&embedded.BehaviorAssets, &embedded.MapAssets, &embedded.ScriptAssets}) {
    for (const auto& [bundle, crc] : *files) {
      // The asset's name comes from the part before the first dot: "cave.v2.bundle" gives "cave",
      // to which the helper adds the extension.
      const std::string name =
          ContentLoadingUtils::GetQvyFileWithExtension(bundle.substr(0, bundle.find('.')));
      // These files need an entry of their own before they can be reclassified, and the entry
      // needs the shipped checksum.
      ContentLoadingUtils::AddBinaryToManifest({name, bundle}, WebAssetLocation::StreamingAssets)
          ->Crc = crc;
      if (!Reclassify(bundle, crc)) skipped.Value++;
    }
  }
  if (skipped.Value > 0) {
    Debug::LogInfoFormat(
        "{0} embedded assets are being skipped, since different external versions are available",
        skipped.Value);
  }
  // Sent even when the count is zero, so observers hear of each completed pass.
  SendClientEvent(EventId::EmbeddedAssetsNotReclassified, skipped);
}

void LoadPersistentAssets() {
  // The game service holds the handles, which keeps the assets loaded after this function returns.
  auto& handles = GameService::Get().Keep<std::vector<AssetHandle>>();
  for (const Row& row : Service::GetContentDatabase().GetRows(SheetId::PersistentAssets)) {
    handles.push_back(
        Service::GetAssets().Load(row.GetString(PersistentAssetsColumnId::AssetName, "")));
  }
}

bool BackgroundContentDownloaderStartupTask::IsDone() const {
  const GameService& game = GameService::Get();
  // Each database is created elsewhere, so this is polled until all three exist.
  return game.MapContentDatabase && game.ScriptContentDatabase && game.BehaviorContentDatabase;
}

void BackgroundContentDownloaderStartupTask::Complete() {
  using TarvoShared::GameConstants::BACKGROUND_DOWNLOAD_ENABLED_ANDROID;
  // Created before the checks below, so the object exists even on a server or without remote
  // content, where this task doesn't start it. The cast throws if the web manager is of another
  // type.
  auto& downloader =
      GameService::Get().BackgroundDownloader.Create<BackgroundContentDownloadManager>(
          dynamic_cast<WebManager&>(*Service::GetWebManager()));
  if (Settings::GetInstance().IsHeadlessServer ||
      Service::GetAssets().GetContentManager()->GetOptions().Mode != ContentManagerMode::Remote) {
    return;
  }
  // Downloading ahead is optional, so an exception here must not stop the start. The downloader is
  // disabled, and assets are then loaded when they are needed.
  try {
    downloader.SetEnabled(TarvoShared::ConstantUtils::Get(Service::GetContentDatabase(),
                                                          BACKGROUND_DOWNLOAD_ENABLED_ANDROID));
    downloader.Run(/*resume=*/false);
  } catch (const std::exception& e) {
    Debug::LogErrorFormat("Nothing is downloaded ahead of need: {0}", e.what());
    downloader.SetEnabled(false);
  }
}

}  // namespace Vantor
