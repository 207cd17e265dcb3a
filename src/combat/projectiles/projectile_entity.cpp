/*
 * Ties a pooled projectile to one entity, which is created with it, serves many shots and is
 * destroyed only when the pool is cleared.
 */
#include "combat/projectiles/projectile_entity.h"

#include "combat/projectiles/projectile_sim_component.h"
#include "entities/characters/group_component.h"
#include "entities/entity_asset_manager.h"
#include "game/event_observers.h"

namespace Vantor {

ProjectileEntity::ProjectileEntity(ProjectilePool& pool)
    : pool_(pool), entity_(Service::GetAssetManager().CreateEntity()) {
  entity_.Attach<GroupComponent>();
}

const ProjectileInfo& ProjectileEntity::GetInfo() const { return pool_.Info; }

void ProjectileEntity::OnReturnToPool() {
  entity_.Get<GroupComponent>()->Reset();
  SendSimEvent(EventId::ProjectileReturnedToPool, *this);
  // Detached only after the event, so that observers called by it still find the component.
  entity_.Detach<ProjectileSimComponent>();
}

void ProjectileEntity::OnClearedFromPool() {
  SendSimEvent(EventId::ProjectileDestroyed, *this);
  Service::GetAssetManager().DestroyEntity(entity_);
}

}  // namespace Vantor
