/*
 * Gives a map place its entity on demand and removes both script and entity with the place.
 */
#include "entities/zones/map_places.h"

#include "entities/entity_asset_manager.h"
#include "entities/state_hash.h"
#include "game/game_service.h"
#include "script/script_component.h"
#include "script/script_sim_loader.h"

namespace Vantor {

MapPlace::~MapPlace() {
  if (!entity_) return;
  // The script loader may already be gone at shutdown.
  if (auto* scripts = GameService::GetSim().ScriptLoader.Get()) {
    scripts->TearDownScript(*entity_.Get());
  }
  // Tearing down the script may have destroyed the entity, so the handle is checked again.
  if (entity_) Service::GetAssetManager().DestroyEntity(*entity_.Get());
}

Entity& MapPlace::CreateEntity() {
  Entity& entity = Service::GetAssetManager().CreateEntity();
  entity_ = &entity;
  return entity;
}

void MapPlace::RunScript(std::string_view script_id) {
  if (script_id.empty()) return;
  Entity& entity = entity_ ? *entity_.Get() : CreateEntity();
  if (auto* scripts = GameService::GetSim().ScriptLoader.Get()) {
    scripts->LoadScript(entity, ScriptId::GENERAL, script_id, /*starts_at_once=*/true);
  }
}

void MapPlace::AddState(StateHash& hash) const { hash.Add(uid_, entity_); }

}  // namespace Vantor
