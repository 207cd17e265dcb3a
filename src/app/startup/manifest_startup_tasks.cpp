/*
 * Fills the asset manager's manifest and the databases that describe the art, from shipped files,
 * server files and rows of the content. The two dependency loaders report through a callback,
 * whereas the task classes start a `Load` and get the bytes in `OnLoaded`. What `OnStart` returns
 * decides whether the start-up waits: `AssetManifestStartupTask` returns false and holds it up,
 * and the others return true and finish loading in the background. `PopulateManifest` reads the
 * content database, so the content must have been patched before.
 */
#include "app/startup/manifest_startup_tasks.h"

#include "app/startup/content_startup_tasks.h"
#include "content/configs/constants.h"
#include "content/content_database.h"
#include "content/schema/device_sheets.h"
#include "content/schema/economy_sheets.h"
#include "content/schema/game_schema.h"
#include "content/schema/live_sheets.h"
#include "content/schema/manifest_sheets.h"
#include "content/schema/missions_sheets.h"
#include "content/schema/world_sheets.h"
#include "core/logging/debug.h"

namespace Vantor {

// The result of the load is ignored, so the start-up goes on even if this manifest is missing.
void LoadUIManifest(const OnStepDone& done) {
  Service::GetAssets().LoadAssetDependencyManifest(
      Constants::UI_MANIFEST, "", WebAssetLocation::StreamingAssets, [done](bool) { done(); });
}

void LoadWebServerManifest(const OnStepDone& done) {
  Service::GetAssets().LoadAssetDependencyManifest(
      ContentLoadingUtils::GetEngineBinaryManifestPath(Constants::ASSETBUNDLE_TARGET),
      Constants::ASSETS_TARGET_SUBDIR, WebAssetLocation::WebServer, [done](bool is_loaded) {
        // On failure `done` is not called: the step stays unfinished, and the start-up ends
        // through `FailOnContent`.
        is_loaded ? done() : FailOnContent("The dependencies of the art failed to load.");
      });
}

void PopulateManifest() {
  // Walks the sheet that the column belongs to and passes on each name that is not empty. Rows
  // without a name are normal and are skipped.
  const auto for_each_name = [](Column column, auto add) {
    for (const Row& row : Service::GetContentDatabase().GetRows(column.Sheet)) {
      if (const std::string_view name = row.GetString(column, ""); !name.empty()) add(name);
    }
  };
  for_each_name(MapsColumnId::AssetName, [](std::string_view map) {
    ContentLoadingUtils::AddBinaryToManifest(ContentLoadingUtils::GetMapAssetPath(map));
  });
  for_each_name(EventsColumnId::FeaturedCharBundleName, ContentLoadingUtils::AddUiToManifest);
  for_each_name(StoreBundlesColumnId::LargeAssetBundleName, ContentLoadingUtils::AddUiToManifest);
  for_each_name(NewspaperColumnId::FeaturedCharBundleName, ContentLoadingUtils::AddUiToManifest);
}

bool AssetManifestStartupTask::OnStart() {
  Load(ContentLoadingUtils::GetPlatformQvyBundlePath(Constants::ASSET_MANIFEST_FILE));
  return false;
}

// The database is only a local means of parsing: its rows are copied into the asset manager's
// manifest, and it is gone when the method returns. Missing bytes or a patch that does not apply
// make the method return false before anything is registered.
bool AssetManifestStartupTask::OnLoaded(std::optional<Bytes> bytes) {
  ContentDatabase manifest(GetAssetManifestSchema());
  if (!bytes || !manifest.ApplyPatch(std::move(*bytes))) return false;
  for (const Row& row : manifest.GetRows(ManifestSheetId::Manifest)) {
    const std::string_view bundle = row.GetString(ManifestColumnId::BundleName, "");
    // The row's uid becomes the key of the asset, and the path is worked out now from the bundle's
    // name.
    Service::GetAssets().AddToManifest(
        row.GetUid(), ContentLoadingUtils::GetQualityBundlePath(bundle, /*is_embedded=*/false),
        WebAssetType::BundledObject, WebAssetLocation::WebServer);
  }
  return true;
}

// Returning true lets later tasks start while the file loads. `StartupManager` waits for this task
// near the end, before the first state is entered.
bool AssetSimDataStartupTask::OnStart() {
  Load(ContentLoadingUtils::GetPlatformQvyBundlePath(Constants::ASSET_SIM_DATA_FILE));
  return true;
}

bool AssetSimDataStartupTask::OnLoaded(std::optional<Bytes> bytes) {
  // Without bytes the database is not touched. It is used here but not created, so it must exist
  // by now.
  return bytes && GameService::Get().AssetSimContentDatabase->ApplyPatch(std::move(*bytes));
}

// Each kind bundles what differs between the three tasks: name, file, path function, schema and
// the slot in `GameService`. Maps, for example, load `GetMapAssetPath(MAP_CONTENTS_MANIFEST)` into
// `MapContentDatabase`. The order of the values must match the fields of `Kind`.
const ContentsManifestStartupTask::Kind ContentsManifestStartupTask::MAPS = {
    "MapContentsManifestStartupTask", Constants::MAP_CONTENTS_MANIFEST,
    ContentLoadingUtils::GetMapAssetPath, GetMapContentsManifestSchema,
    &GameService::MapContentDatabase};
const ContentsManifestStartupTask::Kind ContentsManifestStartupTask::SCRIPTS = {
    "ScriptContentsManifestStartupTask", Constants::SCRIPT_CONTENTS_MANIFEST,
    ContentLoadingUtils::GetScriptPath, GetScriptContentsManifestSchema,
    &GameService::ScriptContentDatabase};
const ContentsManifestStartupTask::Kind ContentsManifestStartupTask::BEHAVIORS = {
    "BehaviorContentsManifestStartupTask", Constants::BEHAVIOR_CONTENTS_MANIFEST,
    ContentLoadingUtils::GetBehaviorTreePath, GetBehaviorContentsManifestSchema,
    &GameService::BehaviorContentDatabase};

bool ContentsManifestStartupTask::OnStart() {
  // The runner releases a finished task, and without the task, `OnLoaded` would not be called.
  GameService::Get().Keep<std::shared_ptr<StartupTask>>(shared_from_this());
  Load(kind_.GetPath(kind_.FileName));
  return true;
}

bool ContentsManifestStartupTask::OnLoaded(std::optional<Bytes> bytes) {
  // The member pointer picks the slot of this kind. The database is created before the bytes are
  // checked, so that its users find an empty one rather than none if the file is missing.
  ContentDatabase& database = (GameService::Get().*kind_.Database).Create(kind_.GetSchema());
  // The rows only help to download ahead of need, so a file without rows is no failure.
  if (bytes) static_cast<void>(database.ApplyPatch(std::move(*bytes)));
  return true;
}

}  // namespace Vantor
