/*
 * Keeps the shields of a simulation and finds the one that affects a projectile at a given point.
 * A shield moves between the active list and a list of spares, so that its volume can be used
 * again for the same shape. The first shield of an entity also attaches a component and registers
 * the entity with a system: the system moves the shields along with the entity, and the component
 * removes them when it is detached.
 */
#include "combat/projectiles/projectile_protection.h"

#include <algorithm>

#include "entities/characters/group_component.h"
#include "entities/movement/location.h"
#include "entities/state_hash.h"
#include "entities/system_manager.h"
#include "game/game_service.h"

namespace Vantor {

// Moving a pointer out leaves null in `volumes_`, and the erase at the end drops these gaps while
// keeping the order from oldest to newest. The volumes themselves stay at their addresses, so
// references to them remain valid.
void ProjectileProtectionController::RemoveWhere(auto&& matches) {
  for (auto& volume : volumes_) {
    if (matches(*volume)) spare_.push_back(std::move(volume));
  }
  std::erase(volumes_, nullptr);
}

void ProjectileProtectionController::AddProtection(Entity& owner,
                                                   const ProjectileProtection& protection) {
  // Done before the search, so that the replaced protection's own volume can be reused if the
  // shape is the same.
  RemoveProtection(owner, protection.Key);
  auto spare = std::ranges::find(spare_, protection.VolumeId, [](const auto& volume) {
    return std::string_view(volume->Volume.GetVolumeId());
  });
  if (spare == spare_.end()) {
    spare = spare_.insert(spare, std::make_unique<ProjectileProtectionVolume>());
  }
  ProjectileProtectionVolume& volume = **spare;
  volume.Position = owner.Get<LocationSimComponent>()->GetGroundPosition();
  volume.Angle = ReusableVolume::GetFacingAngle(&owner);
  // On failure the volume simply stays in `spare_`, and the owner has no protection with this key.
  if (!volume.Volume.Place(protection.VolumeId, volume.Position, volume.Angle)) return;

  volume.Uid = protection.Uid;
  volume.Key = protection.Key;
  // A reused volume still holds the tags of its previous use.
  volume.Tags.Clear();
  for (const std::string_view tag : protection.Tags) volume.Tags.Add(tag);
  volume.OwnerEntity = &owner;
  volume.ProtectionType = protection.Type;
  volume.UseTargeting = protection.UseTargeting;
  // Moves just the pointer, so `volume` stays valid; the empty slot in `spare_` is erased next.
  volumes_.push_back(std::move(*spare));
  spare_.erase(spare);

  if (owner.Has<ProjectileProtectionSimComponent>()) return;
  owner.Attach<ProjectileProtectionSimComponent>();
  Service::GetSim().GetSimSystems().AddEntity(SystemId::ProjectileProtectionSim, owner);
}

void ProjectileProtectionController::RemoveProtection(const Entity& owner, std::string_view key) {
  RemoveWhere([&](const ProjectileProtectionVolume& volume) {
    return volume.OwnerEntity.Get() == &owner && volume.Key == key;
  });
}

void ProjectileProtectionController::RemoveAllProtections(const Entity& owner) {
  // Compares ids, because `OwnerEntity.Get()` already returns null while the owner is being
  // destroyed.
  RemoveWhere([&](const ProjectileProtectionVolume& volume) {
    return volume.OwnerEntity.GetInstanceId() == owner.GetInstanceId();
  });
}

void ProjectileProtectionController::UpdatePosition(const Entity& owner, const Vector3& position) {
  for (const auto& volume : volumes_) {
    if (volume->OwnerEntity.Get() != &owner) continue;
    volume->Position = position;
    volume->Volume.Get()->UpdatePosition(position);
  }
}

const ProjectileProtectionVolume* ProjectileProtectionController::GetProtectionFromPosition(
    const Vector3& position, const GroupComponent* groups,
    std::span<const std::string_view> tags) const {
  for (const auto& volume : volumes_) {
    if (!volume->OwnerEntity || !volume->Volume.Get()->IsInside(position)) continue;
    const auto* side = volume->OwnerEntity.Find<GroupComponent>();
    // The relationship counts only if both sides have a group; otherwise the protection applies to
    // the projectile.
    if (side && groups && !side->HasRelationshipTo(GroupRelationship::RelationshipEnemy, *groups)) {
      continue;
    }
    const auto is_stopped = [&](std::string_view tag) { return volume->Tags.Contains(tag); };
    // A protection with the tag "a" lets a projectile without tags pass, while one without tags
    // stops it.
    if (volume->Tags.GetItems().empty() || std::ranges::any_of(tags, is_stopped)) {
      return volume.get();
    }
  }
  return nullptr;
}

void ProjectileProtectionController::AddState(StateHash& hash) const {
  for (const auto& volume : volumes_) {
    hash.Add(volume->Key, volume->Tags.GetItems(), volume->OwnerEntity, volume->ProtectionType,
             volume->UseTargeting, volume->Volume.GetVolumeId(), volume->Angle, volume->Position);
  }
}

void ProjectileProtectionSimComponent::OnDetached(Entity& entity) {
  // When the game is closed, the controller may already be destroyed.
  if (auto* controller = GameService::GetSim().ProjectileProtectionController.Get()) {
    controller->RemoveAllProtections(entity);
  }
}

void ProjectileProtectionSimSystem::OnSystemSimTime(uint32_t, Entity& entity) {
  // Uses the ground position, as `AddProtection` does, so a shield doesn't jump at its first
  // update.
  if (const auto* location = entity.Get<LocationSimComponent>()) {
    GameService::GetSim().ProjectileProtectionController->UpdatePosition(
        entity, location->GetGroundPosition());
  }
}

}  // namespace Vantor
