/*
 * Two start-up steps: the first applies a bundle of shape data to the simulation database, and the
 * second creates the `MapWalk` and polls it until loading ends.
 */
#include "app/map_startup_tasks.h"

#include "app/game_service.h"
#include "app/map_walk.h"
#include "assets/content_loading_utils.h"
#include "content/configs/constants.h"
#include "core/logging/debug.h"
#include "entities/entity_asset_manager.h"

namespace Vantor {

bool AssetSimDataStartupTask::OnStart() {
  const auto file = ContentLoadingUtils::GetPlatformQvyBundlePath(Constants::ASSET_SIM_DATA_FILE);
  ContentLoadingUtils::AddBinaryToManifest(file);
  file_ = Service::GetAssetManager().Load(
      file.Name, [this](const Ref<EngineObject>& asset) { OnLoaded(asset); });
  return true;
}

void AssetSimDataStartupTask::OnLoaded(const Ref<EngineObject>& asset) {
  const auto file = As<TextAsset>(asset);
  // A missing file or a rejected patch is only logged. The task still counts as done, so nothing
  // waits for it forever.
  if (!file || !GameService::Get().AssetSimContentDatabase->ApplyPatch(
                   Bytes(file->GetBytes().begin(), file->GetBytes().end()))) {
    Debug::LogError("The asset simulation data failed to load.");
  }
  // The database was given its own copy of the bytes.
  file_ = {};
  is_done_ = true;
}

bool MapWalkStartupTask::OnStart() {
  GameService::Get().MapWalk = std::make_unique<MapWalk>();
  return false;
}

bool MapWalkStartupTask::OnProgress(float) { return !GameService::Get().MapWalk->IsLoading(); }

}  // namespace Vantor
