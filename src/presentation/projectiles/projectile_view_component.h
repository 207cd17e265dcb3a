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
/// path by itself, and is notified when it is frozen or deflected.
class ProjectileViewComponent final : public CustomComponent<ProjectileViewComponent> {
 public:
  enum class ProjectileState {
    Spawned,
    /// The shot waits at the target until the time of the hit.
    ReachedTarget,
    /// The shot has hit, and continues to fly.
    ReachedTargetKeepMoving,
    /// The shot is hidden; only the effects of its hit may still be visible.
    PostFX
  };
  /// The name of the child object that spins in a projectile's model.
  static constexpr std::string_view ROTATION_GO_NAME = "rot_offset";

  struct Flight {
    Vector3 StartPosition = {};
    /// Usually the target's position. `HitOffset` leads from there to the point aimed at.
    Vector3 EndPosition = {};
    Vector3 HitOffset = {};
    Entity* Target = nullptr;
  };

  /// To be called for each shot. `vfx`, if given, is the shot's body until `Deactivate`.
  void Initialize(const ProjectileInfo& info, const Flight& flight,
                  const std::optional<VFXObject>& vfx);
  /// To be called once the body is loaded: puts it at the start of its path, and begins to move
  /// it.
  void Launch();
  /// Hides the shot.
  void Deactivate();
  bool IsActive() const { return is_active_; }
  ProjectileState GetState() const { return state_; }

  /// `dt` is in seconds.
  void Update(float dt);
  void SetFrozen(bool is_frozen);
  void ProcessDeflection(const ProjectileProtectionEventCookie& cookie);
  /// Sends the damage again as an event of the view, with the position where players see the hit.
  void SendDamagedEvent(EntityDamagedEventInfo& info) const;

  /// True while any of the projectile's art is loading.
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
  /// Null unless the shot follows its target.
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
