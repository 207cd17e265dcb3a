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

/// An entity that serves shot after shot of one kind, so that its body and its art are made once.
/// It goes with `ProjectileHit`, `ProjectileReturnedToPool` and `ProjectileDestroyed`.
class ProjectileEntity final : public Object, public IPoolable {
 public:
  explicit ProjectileEntity(ProjectilePool& pool);

  /// Has the groups of the side for which it flies.
  Entity& GetEntity() const { return entity_; }
  ProjectilePool& GetProjectilePool() const { return pool_; }
  const ProjectileInfo& GetInfo() const;

 private:
  void OnReturnToPool() override;
  void OnClearedFromPool() override;

  ProjectilePool& pool_;
  Entity& entity_;
};

/// The projectiles of one row, and what they share.
class ProjectilePool final : public Pool<ProjectileEntity> {
 public:
  explicit ProjectilePool(std::string_view projectile_id)
      : Pool([this] { return std::make_unique<ProjectileEntity>(*this); }), Info(projectile_id) {}

  const ProjectileInfo Info;
  // For the one area hit that is dealt at a time.
  ReusableVolume Area;
  std::vector<EntityHandle> AreaVictims;
};

/// One shot, as its shooter orders it. Texts need last only for the call.
struct ProjectileShot {
  /// In the simulation. The view starts at the locator of the shooter's model, if one is named.
  Vector3 StartPosition = {};
  std::string_view LocatorName = {};
  /// It flies to the sum of these: where the target is, and where on it the aim lies.
  Vector3 EndPosition = {};
  Vector3 HitOffset = {};
  bool IsHeadshot = false;
  Entity* Source = nullptr;
  Entity* Target = nullptr;
  /// Null for the simulation's.
  std::shared_ptr<SimRand> DamageRng = {};
  float ChargePct = 1;

  // Both come steps later: they must not rely on anything that may be gone by then.
  std::function<void(const Vector3& position)> OnHit = {};
  /// When flight and hit are over.
  std::function<void()> OnReachDestination = {};

  // For the view.
  /// The warning of incoming fire that this shot makes true; 0 for none.
  uint32_t WarningId = 0;
  std::string_view ActionFireId = {};
  /// An effect on the shooter that becomes its body.
  std::string_view VFXKey = {};
};

/// Goes with `ProjectileCreated`. Its observers make the entity fly, and show it.
struct ProjectileCreateInfo final : Object {
  ProjectileCreateInfo(ProjectileEntity& projectile, const ProjectileShot& shot)
      : Projectile(projectile), Shot(shot) {}

  ProjectileEntity& Projectile;
  const ProjectileShot& Shot;
};

/// Goes with `ProjectilePreloaded`, for whoever gives projectiles their art.
class ProjectilePreloadInfo final : public Object {
 public:
  using Callback = std::function<void(bool is_loaded)>;

  ProjectilePreloadInfo(ProjectileEntity& projectile, std::function<Callback()> await)
      : Projectile(projectile), AwaitAnswer(std::move(await)) {}

  ProjectileEntity& Projectile;
  /// The preload waits until what this returns has been called, once. Where nobody listens, as on a
  /// server, it waits for nothing.
  const std::function<Callback()> AwaitAnswer;
};

}  // namespace Vantor
