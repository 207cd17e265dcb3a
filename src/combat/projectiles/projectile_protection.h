#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "combat/projectiles/reusable_volume.h"
#include "content/schema/combat_words.h"
#include "core/utils/string_utils.h"
#include "entities/system.h"

namespace Vantor {

class GroupComponent;

/// The settings of a protection against projectiles (a shield). The strings needn't be valid after
/// the call of `AddProtection`.
struct ProjectileProtection {
  /// A row of the sheet `ActionProjectileProtection`, with the protection's visual effects.
  std::string_view Uid = {};
  /// Distinguishes this protection from others of the same owner.
  std::string_view Key = {};
  /// The protection's shape: a row of the sheet `Volumes`. The shape moves with the owner, but
  /// doesn't rotate.
  std::string_view VolumeId = {};
  ProjectileProtectionType Type = ProjectileProtectionType::Freeze;
  /// The protection only affects projectiles with at least one of these tags. If the list is empty,
  /// it affects all projectiles.
  std::span<const std::string_view> Tags = {};
  /// Whether deflected projectiles fly to where the owner aims instead of back to the shooter.
  bool UseTargeting = true;
};

/// A projectile protection (shield): a space around its owner in which enemy projectiles are
/// stopped or deflected. Deflected projectiles count as fired by the owner.
struct ProjectileProtectionVolume {
  std::string Uid;
  std::string Key;
  StringSet Tags;
  EntityHandle OwnerEntity;
  ProjectileProtectionType ProtectionType = {};
  bool UseTargeting = false;
  ReusableVolume Volume;
  /// Rotation around the vertical axis, in degrees.
  float Angle = 0;
  Vector3 Position;
};

/// The payload of the event `ProjectileDeflected`.
struct ProjectileProtectionEventCookie final : Object {
  ProjectileProtectionEventCookie(Pellix::Entity& entity, const ProjectileProtectionVolume& volume,
                                  Pellix::Entity* target, const Vector3& end, const Vector3& offset)
      : Entity(entity),
        ProtectionVolume(volume),
        Target(target),
        EndPosition(end),
        HitOffset(offset) {}

  /// The projectile's entity.
  Pellix::Entity& Entity;
  const ProjectileProtectionVolume& ProtectionVolume;
  /// The projectile's new target, which may be null. The projectile flies to the sum of
  /// `EndPosition` and `HitOffset`.
  Pellix::Entity* Target;
  Vector3 EndPosition;
  Vector3 HitOffset;
};

/// The payload of the event `ProjectileDeflectedView`.
struct ProjectileProtectionEventData final : Object {
  ProjectileProtectionEventData(Entity* owner, std::string_view key, const Vector3& position)
      : Owner(owner), Key(key), ProjectilePosition(position) {}

  Entity* Owner;
  std::string_view Key;
  Vector3 ProjectilePosition;
};

/// All projectile protections (shields) of one simulation. Each exists until it is removed or its
/// owner is destroyed.
class ProjectileProtectionController {
 public:
  /// Adds a protection. It replaces the owner's protection with the same key, even if the new shape
  /// can't be created. The owner must have a location.
  void AddProtection(Entity& owner, const ProjectileProtection& protection);
  void RemoveProtection(const Entity& owner, std::string_view key);
  void RemoveAllProtections(const Entity& owner);
  void UpdatePosition(const Entity& owner, const Vector3& position);

  /// The oldest protection that affects a projectile at `position`; null if there is none.
  /// `groups`: the side to which the projectile belongs, which must be an enemy of the protection's
  /// owner; null for any side. `tags`: the projectile's tags.
  const ProjectileProtectionVolume* GetProtectionFromPosition(
      const Vector3& position, const GroupComponent* groups,
      std::span<const std::string_view> tags) const;
  int GetCount() const { return static_cast<int>(volumes_.size()); }

  void AddState(StateHash& hash) const;

 private:
  using Volumes = std::vector<std::unique_ptr<ProjectileProtectionVolume>>;

  void RemoveWhere(auto&& matches);

  Volumes volumes_;
  /// Removed protections, kept for reuse. An event that is being handled may still refer to them.
  Volumes spare_;
};

/// Attached to an entity with its first projectile protection (shield). When this component is
/// detached, all protections of the entity are removed.
class ProjectileProtectionSimComponent final
    : public CustomComponent<ProjectileProtectionSimComponent> {
 private:
  void OnDetached(Entity& entity) override;
};

/// Moves projectile protections (shields) along with the entities that own them.
class ProjectileProtectionSimSystem final : public SimSystem {
 public:
  ProjectileProtectionSimSystem() : SimSystem(SystemId::ProjectileProtectionSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

}  // namespace Vantor
