/*
 * Hands scripts to entities, at once if the script's content database is already there, otherwise
 * when its file has arrived. A request that must wait goes into `waiting_`, and `LoadFile` asks
 * the asset manager for the file; the callback then creates a script for each request that still
 * waits for that id. Unloading and tearing down erase waiting requests, so a late file finds
 * nothing to create for them. Both ways end in `CreateScript`, which adds the script to the
 * entity's `ScriptComponent` and preloads its nodes.
 */
#include "script/script_sim_loader.h"

#include <algorithm>
#include <cassert>
#include <utility>

#include "core/host/service.h"
#include "core/logging/debug.h"
#include "entities/entity_asset_manager.h"
#include "entities/system_manager.h"
#include "game/game_service.h"
#include "script/script_component.h"
#include "script/script_manager.h"
#include "script/script_utils.h"

namespace Vantor {

static SimSystem* FindScriptSystem() {
  return Service::GetSim().GetSimSystems().GetSimSystem(SystemId::ScriptSim);
}

void ScriptSimLoader::LoadScript(Entity& entity, std::string_view type_id,
                                 std::string_view script_id, bool starts_at_once,
                                 const ScriptLaunchParameters& parameters) {
  // The component also marks that the entity is in the system: `TearDownScript` removes both, and
  // further scripts of the entity skip this step.
  if (!entity.Has<ScriptComponent>()) {
    assert(FindScriptSystem() && "the simulation needs a ScriptSimSystem");
    entity.Attach<ScriptComponent>();
    FindScriptSystem()->AddEntity(entity);
  }
  // A request that still waits doesn't count as loaded. Two requests for one type id can therefore
  // both be queued; the earlier one wins, and `CreateScript` turns the later one away with a
  // warning.
  if (script_id.empty() || entity.Get<ScriptComponent>()->HasLoaded(type_id)) return;

  if (const auto* database = Service::GetScriptManager()->GetScriptContentDatabase(script_id)) {
    CreateScript(entity, type_id, *database, script_id, starts_at_once, parameters);
  } else {
    // Queued before the load begins, so that `OnFileLoaded` finds the request however soon it is
    // called. The ids are copied, as the views need not outlive this call.
    waiting_.push_back(
        {&entity, std::string(type_id), std::string(script_id), starts_at_once, parameters});
    LoadFile(script_id);
  }
}

void ScriptSimLoader::LoadGeneralScript(Entity& entity, std::string_view row_uid, Column column) {
  const std::string_view script = ScriptUtils::GetScriptId(row_uid, column);
  ScriptSimLoader* loader = GameService::GetSim().ScriptLoader.Get();
  if (loader && !script.empty()) loader->LoadScript(entity, ScriptId::GENERAL, script, true);
}

void ScriptSimLoader::UnloadScript(Entity& entity, std::string_view type_id) {
  std::erase_if(waiting_, [&](const ScriptLoadInfo& info) {
    return info.Entity.Get() == &entity && info.TypeId == type_id;
  });
  if (auto* scripts = entity.Get<ScriptComponent>()) scripts->RemoveScript(type_id);
}

void ScriptSimLoader::StopAllScripts(Entity& entity) {
  if (auto* scripts = entity.Get<ScriptComponent>()) scripts->StopAllScripts();
}

void ScriptSimLoader::TearDownScript(Entity& entity) {
  std::erase_if(waiting_, [&](const ScriptLoadInfo& info) { return info.Entity.Get() == &entity; });
  // At the end of a battle the systems are destroyed first.
  if (SimSystem* system = FindScriptSystem()) system->RemoveEntity(entity);
  if (auto* scripts = entity.Get<ScriptComponent>()) scripts->RemoveAllScripts();
  entity.Detach<ScriptComponent>();
}

void ScriptSimLoader::LoadFile(std::string_view script_id) {
  // The callback runs after this call has returned, so it owns a copy of the id and remembers now
  // which simulation asked.
  const auto on_loaded = [this, id = std::string(script_id),
                          is_server = Service::GetSim().IsServer()](const Ref<EngineObject>& file) {
    // No simulation is current when files arrive, but nodes preload for their own.
    const SimScope scope(is_server);
    OnFileLoaded(id, file);
  };
  // Joins the load of an earlier request, and drops its callback: a single call of `OnFileLoaded`
  // creates all waiting scripts.
  files_[std::string(script_id)] =
      Service::GetAssetManager().Load(ScriptUtils::AddScriptToManifest(script_id), on_loaded);
}

void ScriptSimLoader::OnFileLoaded(std::string_view script_id, const Ref<EngineObject>& file) {
  // Stays null if the file is missing or is no text. The loop below still runs then and drops the
  // requests, so that `IsLoading` ends and a later `LoadScript` can try again.
  const ContentDatabase* database = nullptr;
  if (const auto asset = As<TextAsset>(file)) {
    database =
        Service::GetScriptManager()->LoadScriptContentDatabase(script_id, asset->CopyBytes());
  }
  // Nodes that preload may request more scripts, so the search starts again each time.
  const auto find_next = [&] {
    return std::ranges::find(waiting_, script_id, &ScriptLoadInfo::ScriptId);
  };
  for (auto next = find_next(); next != waiting_.end(); next = find_next()) {
    // Taken out of the queue before the script is created: preloading can append to `waiting_`,
    // which would invalidate `next`.
    const ScriptLoadInfo info = std::move(*next);
    waiting_.erase(next);
    // The handle is empty if the entity was destroyed while the file was loading.
    if (!database || !info.Entity) continue;
    CreateScript(*info.Entity.Get(), info.TypeId, *database, script_id, info.StartsAtOnce,
                 info.Parameters);
  }
}

void ScriptSimLoader::CreateScript(const Entity& entity, std::string_view type_id,
                                   const ContentDatabase& database, std::string_view script_id,
                                   bool starts_at_once, const ScriptLaunchParameters& parameters) {
  auto* scripts = entity.Get<ScriptComponent>();
  if (!scripts || scripts->HasLoaded(type_id)) {
    Debug::LogWarningFormat("Unable to assign script to entity after load script: {0} entity: {1}!",
                            script_id, entity.ToText());
    return;
  }
  scripts->AddScript(type_id, Service::GetScriptManager()->CreateScript(database, script_id),
                     starts_at_once, parameters);
  // Comes after `AddScript`, because the component looks the script up by its type id.
  scripts->PreloadNodesForScript(type_id);
}

}  // namespace Vantor
