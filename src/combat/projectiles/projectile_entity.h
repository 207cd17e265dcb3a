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

/// A pooled entity that is reused for shots of one kind, so that its components and art are created
/// once. The payload of `ProjectileHit`, `ProjectileReturnedToPool` and `ProjectileDestroyed`.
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
  // Buffers for area hits, of which one is processed at a time.
  ReusableVolume Area;
  std::vector<EntityHandle> AreaVictims;
};

/// One shot, as its shooter orders it. Texts need last only for the call.
struct ProjectileShot {
  /// In the simulation. The view starts at the locator of the shooter's model, if one is named.
  Vector3 StartPosition = {};
  std::string_view LocatorName = {};
  /// The destination is the sum of these: the target's position, and the offset of the aimed point.
  Vector3 EndPosition = {};
  Vector3 HitOffset = {};
  bool IsHeadshot = false;
  Entity* Source = nullptr;
  Entity* Target = nullptr;
  /// Null for the simulation's.
  std::shared_ptr<SimRand> DamageRng = {};
  float ChargePct = 1;

  // Both are called some steps later, so they must not capture anything that may be destroyed by
  // then.
  std::function<void(const Vector3& position)> OnHit = {};
  /// When flight and hit are over.
  std::function<void()> OnReachDestination = {};

  // For the view.
  /// The warning of incoming fire that belongs to this shot; 0 for none.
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
  /// The preload waits until the returned callback was called, once. If there is no listener, as on
  /// a server, it doesn't wait.
  const std::function<Callback()> AwaitAnswer;
};

}  // namespace Vantor
