#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "combat/projectiles/projectile_info.h"
#include "combat/projectiles/reusable_volume.h"
#include "core/collections/pool.h"
#include "entities/entity.h"
#include "platform/math/vector.h"

namespace Vantor {

class ProjectilePool;

/// A projectile's entity, which is reused for later projectiles of the same kind. This class is
/// also the payload of the events `ProjectileHit`, `ProjectileReturnedToPool` and
/// `ProjectileDestroyed`.
class ProjectileEntity final : public Object, public IPoolable {
 public:
  explicit ProjectileEntity(ProjectilePool& pool);

  /// The projectile's entity. It is on the shooter's side or, after a deflection, on the side of
  /// the character that has deflected the projectile.
  Entity& GetEntity() const { return entity_; }
  ProjectilePool& GetProjectilePool() const { return pool_; }
  const ProjectileInfo& GetInfo() const;

 private:
  void OnReturnToPool() override;
  void OnClearedFromPool() override;

  ProjectilePool& pool_;
  Entity& entity_;
};

/// The pool of all projectiles of one kind (row of the sheet `Projectiles`), with the data that
/// they share.
class ProjectilePool final : public Pool<ProjectileEntity> {
 public:
  explicit ProjectilePool(std::string_view projectile_id)
      : Pool([this] { return std::make_unique<ProjectileEntity>(*this); }), Info(projectile_id) {}

  const ProjectileInfo Info;
  // Buffers for area damage. All projectiles can share them, because only one hit is processed at a
  // time.
  ReusableVolume Area;
  std::vector<EntityHandle> AreaVictims;
};

/// The parameters of a shot. The strings needn't be valid after the call of `ShootProjectile`.
struct ProjectileShot {
  /// Where the projectile starts in the simulation. If `LocatorName` isn't empty, the visible
  /// projectile starts near this locator (a marked point) of the shooter's model.
  Vector3 StartPosition = {};
  std::string_view LocatorName = {};
  /// The projectile flies to `EndPosition + HitOffset`. `EndPosition` is usually the target's
  /// position, and `HitOffset` leads from there to the point aimed at.
  Vector3 EndPosition = {};
  Vector3 HitOffset = {};
  bool IsHeadshot = false;
  Entity* Source = nullptr;
  Entity* Target = nullptr;
  /// The random generator for the shot's damage. If it is null, the simulation's generator is used.
  std::shared_ptr<SimRand> DamageRng = {};
  float ChargePct = 1;

  // These functions are called after the projectile's arrival. They must not refer to objects that
  // may be destroyed by then.
  std::function<void(const Vector3& position)> OnHit = {};
  /// Called after `OnHit`, when the flight has ended. A boomerang has returned by then.
  std::function<void()> OnReachDestination = {};

  // The following fields only affect how the shot is shown.
  /// The id of the "incoming fire" warning for this shot; 0 for none.
  uint32_t WarningId = 0;
  std::string_view ActionFireId = {};
  /// The key of one of the shooter's visual effects; may be empty. The effect leaves the shooter
  /// and becomes the visible projectile.
  std::string_view VFXKey = {};
};

/// The payload of the event `ProjectileCreated`, for which `ProjectileSimLoader` adds the movement
/// and `ProjectileViewLoader` the model.
struct ProjectileCreateInfo final : Object {
  ProjectileCreateInfo(ProjectileEntity& projectile, const ProjectileShot& shot)
      : Projectile(projectile), Shot(shot) {}

  ProjectileEntity& Projectile;
  const ProjectileShot& Shot;
};

/// The payload of the event `ProjectilePreloaded`, for which `ProjectileViewLoader` loads the
/// projectiles' models.
class ProjectilePreloadInfo final : public Object {
 public:
  using Callback = std::function<void(bool is_loaded)>;

  ProjectilePreloadInfo(ProjectileEntity& projectile, std::function<Callback()> await)
      : Projectile(projectile), AwaitAnswer(std::move(await)) {}

  ProjectileEntity& Projectile;
  /// Call `AwaitAnswer` before you start to load a model. When the loading has ended, call the
  /// returned callback exactly once. The preload ends when all these callbacks were called.
  const std::function<Callback()> AwaitAnswer;
};

}  // namespace Vantor
