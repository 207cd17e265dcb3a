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

/// The settings of a protection. Its texts need to be valid only during the call.
struct ProjectileProtection {
  /// A row of the sheet `ActionProjectileProtection`, which defines its looks.
  std::string_view Uid = {};
  /// The owner's name for it.
  std::string_view Key = {};
  /// A row of the sheet `Volumes`. It stands where the owner does, and keeps facing as the owner
  /// does now.
  std::string_view VolumeId = {};
  ProjectileProtectionType Type = ProjectileProtectionType::Freeze;
  /// It acts only on projectiles with one of these; without any, on all.
  std::span<const std::string_view> Tags = {};
  /// Deflected shots fly to the owner's target instead of back to the shooter.
  bool UseTargeting = true;
};

/// A space around somebody that holds enemies' projectiles still, or sends them off as its owner's.
struct ProjectileProtectionVolume {
  std::string Uid;
  std::string Key;
  StringSet Tags;
  EntityHandle OwnerEntity;
  ProjectileProtectionType ProtectionType = {};
  bool UseTargeting = false;
  ReusableVolume Volume;
  /// Degrees about the vertical.
  float Angle = 0;
  Vector3 Position;
};

/// Goes with `ProjectileDeflected`.
struct ProjectileProtectionEventCookie final : Object {
  ProjectileProtectionEventCookie(Pellix::Entity& entity, const ProjectileProtectionVolume& volume,
                                  Pellix::Entity* target, const Vector3& end, const Vector3& offset)
      : Entity(entity),
        ProtectionVolume(volume),
        Target(target),
        EndPosition(end),
        HitOffset(offset) {}

  /// The projectile's.
  Pellix::Entity& Entity;
  const ProjectileProtectionVolume& ProtectionVolume;
  /// Its present target, or null, and the point where it will arrive.
  Pellix::Entity* Target;
  Vector3 EndPosition;
  Vector3 HitOffset;
};

/// Goes with `ProjectileDeflectedView`.
struct ProjectileProtectionEventData final : Object {
  ProjectileProtectionEventData(Entity* owner, std::string_view key, const Vector3& position)
      : Owner(owner), Key(key), ProjectilePosition(position) {}

  Entity* Owner;
  std::string_view Key;
  Vector3 ProjectilePosition;
};

/// All protections of one simulation. Each lasts until it is removed or its owner is torn down.
class ProjectileProtectionController {
 public:
  /// Replaces the owner's protection with that key. Does nothing if its volume can't be created.
  /// The owner needs a location.
  void AddProtection(Entity& owner, const ProjectileProtection& protection);
  void RemoveProtection(const Entity& owner, std::string_view key);
  void RemoveAllProtections(const Entity& owner);
  void UpdatePosition(const Entity& owner, const Vector3& position);

  /// The oldest that acts on a projectile of this side and with these tags there; null for none.
  const ProjectileProtectionVolume* GetProtectionFromPosition(
      const Vector3& position, const GroupComponent* groups,
      std::span<const std::string_view> tags) const;
  int GetCount() const { return static_cast<int>(volumes_.size()); }

  void AddState(StateHash& hash) const;

 private:
  using Volumes = std::vector<std::unique_ptr<ProjectileProtectionVolume>>;

  void RemoveWhere(auto&& matches);

  Volumes volumes_;
  /// Those that were removed, for the next ones of their shapes. So a volume also outlasts an event
  /// about it.
  Volumes spare_;
};

/// Attached to each entity that has had a protection. Removes all its protections when detached.
class ProjectileProtectionSimComponent final
    : public CustomComponent<ProjectileProtectionSimComponent> {
 private:
  void OnDetached(Entity& entity) override;
};

/// Carries protections along with their owners.
class ProjectileProtectionSimSystem final : public SimSystem {
 public:
  ProjectileProtectionSimSystem() : SimSystem(SystemId::ProjectileProtectionSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

}  // namespace Vantor
