#pragma once

#include <optional>

#include "combat/projectiles/projectile_movement.h"
#include "entities/entity.h"
#include "presentation/vfx_manager.h"

namespace Vantor {

struct EntityDamagedEventInfo;
struct ProjectileInfo;
struct ProjectileProtectionEventCookie;

/// A shot on the screen. It doesn't follow the simulation's position, but flies the same kind of
/// path from the model's muzzle, and is only notified when it is frozen or deflected.
class ProjectileViewComponent final : public CustomComponent<ProjectileViewComponent> {
 public:
  enum class ProjectileState {
    Spawned,
    /// It waits for the hit.
    ReachedTarget,
    /// It has hit, and continues to fly.
    ReachedTargetKeepMoving,
    /// The body is hidden, and its effects fade.
    PostFX
  };
  /// The child of a body that spins.
  static constexpr std::string_view ROTATION_GO_NAME = "rot_offset";

  struct Flight {
    Vector3 StartPosition = {};
    /// Where the target stands, and where on it the aim lies.
    Vector3 EndPosition = {};
    Vector3 HitOffset = {};
    Entity* Target = nullptr;
  };

  /// To be called for each shot. `vfx` is its body until `Deactivate`.
  void Initialize(const ProjectileInfo& info, const Flight& flight,
                  const std::optional<VFXObject>& vfx);
  /// When the body is there: shows it at the start, and has it stepped.
  void Launch();
  /// Hides it until the next shot.
  void Deactivate();
  bool IsActive() const { return is_active_; }
  ProjectileState GetState() const { return state_; }

  /// `dt` is in seconds.
  void Update(float dt);
  void SetFrozen(bool is_frozen);
  void ProcessDeflection(const ProjectileProtectionEventCookie& cookie);
  /// Tells the damage again, with the place at which it is seen.
  void SendDamagedEvent(EntityDamagedEventInfo& info) const;

  /// Its art has been asked for and is not all there.
  bool IsLoading = false;

 private:
  void OnDetached(Entity& entity) override;

  void UpdateData(const Flight& flight);
  void FindRotationObject(const SceneObject& body);
  void UpdateProjectile(SceneObject& body, float dt);
  ProjectileMovement::Aim GetTargetPosition();
  void TriggerHit();
  void Play(std::span<const std::string_view> actions) const;
  void ForEachAttachment(auto&& visit) const;
  void ReturnVFX(Entity& entity);

  const ProjectileInfo* info_ = nullptr;
  ProjectileState state_ = ProjectileState::Spawned;
  bool is_active_ = false;
  bool is_frozen_ = false;
  /// Only one that it follows.
  EntityHandle target_;
  Vector3 end_position_;
  Vector3 hit_offset_;
  ProjectileCourse course_;
  ProjectileMovement movement_;
  std::optional<VFXObject> vfx_;
  Ref<SceneObject> rotation_object_;
  bool should_face_direction_ = true;
  /// Degrees a second.
  float rotate_speed_ = 0;
};

}  // namespace Vantor
