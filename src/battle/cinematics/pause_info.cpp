/*
 * Freezes chosen entities by taking them out of the systems that update them, and later puts them
 * back. The `Prepare` methods only collect entries; `PauseEntities` adds matching projectiles,
 * removes the entities from their systems and notes which ones held them, and `ResumeEntities`
 * reverses this from the notes. The camera has a separate pause with its own flag.
 */
#include "battle/cinematics/pause_info.h"

#include <algorithm>

#include "camera_input/camera_manager.h"
#include "combat/projectiles/projectile_sim_component.h"
#include "core/host/view.h"
#include "entities/characters/character_component.h"
#include "entities/system_manager.h"
#include "game/game_service.h"
#include "presentation/animation/animation_component_base.h"
#include "script/script_component.h"

namespace Vantor {

/// The system with this id in the current simulation or the view; null if neither has it.
static SystemBase* FindPausableSystem(SystemId id) {
  if (SimSystem* system = Service::GetSim().GetSimSystems().GetSimSystem(id)) return system;
  return Service::GetView().GetViewSystems().GetViewSystem(id);
}

void PauseInfo::PrepareEntityForPause(Entity& entity) {
  // The character component is kept to recognize on resuming whether this is still the same
  // character.
  entries_.push_back({&entity, entity.Get<CharacterComponent>()});
}

void PauseInfo::PrepareAllForPause(const Entity* left_out) {
  if (SystemBase* movers = FindPausableSystem(SystemId::MovementSim)) {
    // Only collects: removing entities from the systems has to wait until this iteration is over.
    movers->PeekEntities([&](Entity& entity) {
      if (&entity != left_out) PrepareEntityForPause(entity);
    });
  }
}

void PauseInfo::PrepareProjectilesForPause() {
  SystemBase* projectiles = FindPausableSystem(SystemId::ProjectileSim);
  if (!projectiles) return;
  projectiles->PeekEntities([this](Entity& projectile) {
    const Entity* source = projectile.Get<ProjectileSimComponent>()->GetSource();
    const auto is_source = [&](const Entry& entry) { return entry.Entity.Get() == source; };
    // A projectile is frozen only if its shooter is, so those of a left-out entity fly on.
    if (source && std::ranges::any_of(entries_, is_source)) PrepareEntityForPause(projectile);
  });
}

void PauseInfo::PauseEntities() {
  PrepareProjectilesForPause();
  for (Entry& entry : entries_) {
    // The handle is tested again in each round, since it is dereferenced there.
    for (int number = 0; number < static_cast<int>(SystemId::Count) && entry.Entity; number++) {
      // Scripts of other entities may still damage a paused entity, and peers must receive this.
      if (SystemId{number} == SystemId::NetworkSim) continue;
      SystemBase* system = FindPausableSystem(SystemId{number});
      // Only systems that really held the entity are noted, so resuming does not add it to others.
      if (system && system->RemoveEntity(*entry.Entity.Get())) {
        entry.Systems.push_back(system->GetId());
      }
    }
    if (auto* scripts = entry.Entity.Find<ScriptComponent>()) scripts->PauseAllRunningScripts();
    if (auto* animation = entry.Entity.Find<AnimationComponentBase>()) animation->SetEnabled(false);
  }
}

void PauseInfo::ResumeEntities() {
  // The list is emptied first, so a second call does nothing.
  for (const Entry& entry : std::exchange(entries_, {})) {
    // The entity of a destroyed character may remain, without the components that systems need.
    if (entry.Entity.Find<CharacterComponent>() != entry.Character) continue;
    if (auto* animation = entry.Entity.Find<AnimationComponentBase>()) animation->SetEnabled(true);
    if (auto* scripts = entry.Entity.Find<ScriptComponent>()) scripts->ResumeAllPausedScripts();
    for (const SystemId id : entry.Systems) {
      SystemBase* system = FindPausableSystem(id);
      Entity* entity = entry.Entity.Get();
      // The entity may have been added again during the pause, and must not be added twice.
      if (system && entity && !system->ContainsEntity(*entity)) system->AddEntity(*entity);
    }
  }
}

void PauseInfo::PauseCamera() {
  is_camera_paused_ = true;
  GameService::Get().CameraManager->MainWorldCamera.IsPaused = true;
}

void PauseInfo::ResumeCamera() {
  // Lifts only a pause set through this object; one set elsewhere stays.
  if (!std::exchange(is_camera_paused_, false)) return;
  GameService::Get().CameraManager->MainWorldCamera.IsPaused = false;
}

}  // namespace Vantor
