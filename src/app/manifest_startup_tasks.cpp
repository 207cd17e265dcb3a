/*
 * Loads two sheet files at start-up: one tells the asset manager where art lies, the other fills
 * the database of shapes for simulations. Both are requested in `OnStart` and applied in a
 * callback, which sets `is_done_` whether or not the data was usable.
 */
#include "app/manifest_startup_tasks.h"

#include "assets/content_loading_utils.h"
#include "content/configs/constants.h"
#include "content/content_database.h"
#include "content/schema/game_schema.h"
#include "content/schema/manifest_sheets.h"
#include "core/logging/debug.h"
#include "entities/entity_asset_manager.h"
#include "game/game_service.h"

namespace Vantor {

namespace {

/// Of the sheet files that lie beside the art.
AssetHandle LoadPlatformFile(const char* name, OnAssetLoaded on_loaded) {
  const auto file = ContentLoadingUtils::GetPlatformQvyBundlePath(name);
  // The file must be in the manifest first, since `Load` finds it by name alone.
  ContentLoadingUtils::AddBinaryToManifest(file);
  return Service::GetAssetManager().Load(file.Name, std::move(on_loaded));
}

/// False if the file is missing or damaged.
bool Apply(const Ref<EngineObject>& asset, ContentDatabase& database) {
  const auto file = As<TextAsset>(asset);
  // A missing asset, or one that is not text, gives null and stops here before its bytes are read.
  return file && database.ApplyPatch(Bytes(file->GetBytes().begin(), file->GetBytes().end()));
}

void RegisterArt(const Ref<EngineObject>& file) {
  // A temporary database: its rows are passed to the asset manager and it ends with this function.
  // If the patch fails, no art is registered.
  ContentDatabase manifest(GetAssetManifestSchema());
  if (!Apply(file, manifest)) return;
  for (const Row& row : manifest.GetRows(ManifestSheetId::Manifest)) {
    const std::string_view bundle = row.GetString(ManifestColumnId::BundleName, "");
    Service::GetAssetManager().AddToManifest(
        row.GetUid(), ContentLoadingUtils::GetQualityBundlePath(bundle, false),
        WebAssetType::BundledObject, WebAssetLocation::WebServer);
  }
}

}  // namespace

bool AssetManifestStartupTask::OnStart() {
  // The callback captures `this`, so the task must live until it has run.
  file_ = LoadPlatformFile(Constants::ASSET_MANIFEST_FILE, [this](const Ref<EngineObject>& asset) {
    RegisterArt(asset);
    is_done_ = true;
    file_ = {};
  });
  return false;
}

bool AssetSimDataStartupTask::OnStart() {
  file_ = LoadPlatformFile(Constants::ASSET_SIM_DATA_FILE,
                           [this](const Ref<EngineObject>& asset) { OnLoaded(asset); });
  return true;
}

void AssetSimDataStartupTask::OnLoaded(const Ref<EngineObject>& asset) {
  // A failure is logged but still ends the task, so nothing waits for data that will not come.
  if (!Apply(asset, *GameService::Get().AssetSimContentDatabase)) {
    Debug::LogError("The asset simulation data failed to load.");
  }
  file_ = {};
  is_done_ = true;
}

}  // namespace Vantor
