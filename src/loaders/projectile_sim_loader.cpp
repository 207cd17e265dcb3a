#include "loaders/projectile_sim_loader.h"

#include "combat/entity_utils.h"
#include "combat/projectiles/projectile_entity.h"
#include "combat/projectiles/projectile_sim_component.h"
#include "entities/characters/group_component.h"
#include "entities/movement/location.h"

namespace Vantor {

ProjectileSimLoader::ProjectileSimLoader() {
  events_.OnSim(EventId::ProjectileCreated, [](const ProjectileCreateInfo& info) {
    SetUpProjectile(info.Projectile, info.Shot);
  });
  // The location component stays for the next shot; the pool destroys it with the entity.
  events_.OnSim(EventId::ProjectileReturnedToPool, [](const ProjectileEntity& projectile) {
    EntityUtils::RemoveFromSimSystem(SystemId::ProjectileSim, projectile.GetEntity());
  });
}

void ProjectileSimLoader::SetUpProjectile(ProjectileEntity& projectile,
                                          const ProjectileShot& shot) {
  Entity& entity = projectile.GetEntity();
  if (const auto* side = shot.Source ? shot.Source->Get<GroupComponent>() : nullptr) {
    entity.Get<GroupComponent>()->CopyFrom(*side);
  }
  entity.GetOrAttach<LocationSimComponent>();
  entity.Attach<ProjectileSimComponent>().Initialize(projectile, shot);
  EntityUtils::AddToSimSystem(SystemId::ProjectileSim, entity);
}

}  // namespace Vantor
