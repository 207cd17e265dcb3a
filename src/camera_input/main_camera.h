#pragma once

#include <optional>
#include <vector>

#include "camera_input/camera_settings.h"
#include "camera_input/iui_camera.h"
#include "camera_input/scriptable_camera.h"
#include "core/vantor.h"
#include "platform/math/quaternion.h"

namespace Vantor {

/// The battle's camera. It looks over the followed character's shoulder toward the far end of the
/// map, and the player's aim turns it about a point beside the character's head. `main_camera.cpp`
/// implements following; `main_camera_aim.cpp` looking, zooming and aim assist.
class MainCamera final : public ScriptableCamera, public IUICamera, public AimPreferences {
 public:
  MainCamera();

  // The map

  /// `control_points`: the two ends of the map. `boundary`: a polygon that the camera stays in
  /// while it follows; ignored with fewer than three points. Invalid points are logged, and the
  /// camera then follows nobody.
  void SetControlPoints(std::vector<Vector3> control_points, std::vector<Vector3> boundary);
  /// Also takes the camera back from a script or cinematic that has it.
  void ClearControlPoints();
  const std::vector<Vector3>& GetControlPoints() const { return control_points_; }
  const std::vector<Vector3>& GetBoundaryPoints() const { return boundary_; }

  // Following

  /// To be called once a frame, with the followed character's position.
  void UpdatePosition(const Vector3& player_position);
  /// Puts the camera at the character's head, looking toward the far end of the map.
  void SetInitialVantage(const Vector3& player_position);
  void UpdateVantage(bool is_immediate);
  void SetFollowPosition(const Vector3& player_position) { follow_.SetPosition(player_position); }
  void SetCameraConstants(const Vantage& vantage, float fov, EasingMethod method);
  void UseDefaultMoveEasingMethod() { SetMoveEasingMethod(GetTunables().MoveEasingMethod); }
  float GetDefaultFov() { return GetTunables().DefaultFov; }

  /// While false, the camera doesn't follow the character's movements.
  bool IsModeEnabled = false;
  /// Whether the camera follows an entity other than the player's hero, and looks at that entity.
  bool IsAimingAtEntity = false;

  // Looking

  /// To be called when a drag begins: its offsets are added to the current look.
  void SetArenaLookCenter();
  /// `pixels`: the distance from the start of the drag.
  void SetArenaLookOffset(Vector2 pixels);
  float GetMaxHorizontalFieldOfRotation() { return 2 * GetTunables().MaxHorizontalAngle; }
  /// Sets the rotation relative to the straight look along the arena.
  void SetLookRotation(const Quaternion& rotation);
  /// Turns to the point in `seconds`, and keeps that direction. With 0 or less it doesn't turn.
  void ForcePoi(const Vector3& poi, float seconds);
  void CancelForcedPoi();

  // Zooming. While a script or cinematic has the camera, zooming in or out only returns false.

  /// Turns toward `aim_assist_poi` while zooming. A `fov` of 0, or one that isn't narrower than the
  /// default, zooms out and returns false.
  bool ZoomIn(float fov, const Vantage& vantage, std::optional<Vector3> aim_assist_poi = {});
  /// Zooms in with the values of the weapon's row in the sheet `Weapons`.
  bool ZoomInForWeapon(std::string_view weapon_id, std::optional<Vector3> aim_assist_poi = {});
  bool ZoomOut();
  /// Also true while the camera is still zooming in.
  bool IsZoomedIn() const;
  bool IsZooming() const;
  /// The middle of the enemy that the player nearly aims at; empty without one, or if aim assist is
  /// off.
  std::optional<Vector3> CheckAimAssist();

  // The canvas for screens in the world

  Ref<SceneObject> GetCanvasTransform() const override { return canvas_; }
  void AlignChild(const Ref<SceneObject>& child) override {
    AlignChild(child, /*should_parent_to_camera=*/false);
  }
  void AlignChild(const Ref<SceneObject>& child, bool should_parent_to_camera);

  /// The camera's own object, a child of the one that the springs move. Effects may shift it.
  Ref<SceneObject> GetInnerCamTransform() const { return GetCam()->GetObject(); }

 private:
  enum class FollowState {
    Dormant,
    WaitingForFirstUpdate,
    WaitingToStartFollowing,
    WaitingForFirstMove,
    Normal
  };

  /// Degrees to the right and upwards, from the direction to the map's far end.
  struct LookAngles {
    float Yaw = 0;
    float Pitch = 0;
  };

  struct ForcedPoi {
    Vector3 Point;
    float Duration = 0;
    float Time = 0;
    Quaternion Rotation = {};
  };

  /// All that turns the view away from the map's far end.
  struct Aim {
    Quaternion LookRotation;
    /// The angles to which the current drag is added.
    LookAngles Base;
    LookAngles Last;
    /// The last drag in degrees, before the zoom damps it.
    Vector2 Drag;
    float ZoomSensitivity = 1;
    std::optional<Quaternion> AssistEnd;
    Quaternion Assist;
    std::optional<ForcedPoi> Forced;
  };

  void OnTruePhysicsTime(float dt) override;
  void OnFieldOfViewChanged() override;
  void OnStoppedMoving() override;
  void OnControlTaken() override {
    // Otherwise the forced look would continue once the camera is given back.
    CancelForcedPoi();
    ZoomOut();
  }

  /// Reads the settings when they are first needed, since the camera is created before the content
  /// is loaded.
  const CameraTunables& GetTunables();
  void SetMoveEasingMethod(EasingMethod method);
  /// The point about which the view turns.
  Vector3 GetFulcrum() const;
  /// The axis about which the view tilts: horizontal, and to the left.
  Vector3 GetPitchAxis() const;
  Vector3 KeepWithinBounds(Vector3 eye) const;

  Quaternion ToRotation(LookAngles angles) const;
  /// Makes `rotation` the current look, from which drags continue.
  void TakeAsLook(const Quaternion& rotation);
  void CancelAimAssist();
  void StepForcedPoi(float dt);

  Ref<SceneObject> canvas_;
  std::optional<CameraTunables> tunables_;
  std::vector<Vector3> control_points_;
  std::vector<Vector3> boundary_;
  FollowState follow_state_ = FollowState::Dormant;
  DampedSpring follow_;
  Vector3 last_player_position_;
  Vector3 arena_center_;
  Vantage vantage_;
  Aim aim_;
};

}  // namespace Vantor
