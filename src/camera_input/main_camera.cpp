/*
 * Moves the battle camera behind the player, facing a centre chosen from the control points.
 * SetControlPoints arms it, and UpdatePosition then advances follow_state_ from the first
 * placement to normal following. follow_ trails the player as a damped spring that advances in
 * OnTruePhysicsTime; UpdateVantage derives the eye and the point of interest from its position,
 * the vantage and the aim rotations. Until the tunables are first read, the camera is paused.
 */
#include "camera_input/main_camera.h"

#include <algorithm>
#include <utility>

#include "camera_input/camera_layer.h"
#include "camera_input/ui_camera.h"
#include "core/logging/debug.h"
#include "core/utils/math_utils.h"
#include "game/event_observers.h"

namespace Vantor {
namespace {

/// The boundary's edges count as a little shorter, so that the eye can't catch in a corner.
constexpr float kEdgeExtension = -0.005F;
/// With `IsAimingAtEntity`, the camera looks at this share of its own height above the ground.
constexpr float kAimAtEntityFactor = 0.5F;
/// The eye's least height above the followed character's ground.
constexpr float kMinEyeHeight = 0.3F;

bool HasEqualNeighbours(const std::vector<Vector3>& points) {
  const auto is_equal = [](const Vector3& a, const Vector3& b) { return MathUtils::IsEqual(a, b); };
  return std::adjacent_find(points.begin(), points.end(), is_equal) != points.end();
}

}  // namespace

MainCamera::MainCamera()
    : ScriptableCamera({"MainCamera", CameraDepth::WORLD, CameraLayer::WORLD,
                        CameraLayer::ToMask(CameraLayer::TRANS_VFX, CameraLayer::WORLD,
                                            CameraLayer::BACKGROUND, CameraLayer::CHARACTER)}) {
  GetCam()->SetClearMode(ClearMode::Skybox);
  GetCam()->SetBackgroundColor({0, 0, 0, 1});
  // Must come before the canvas is added, because GetCamTransform returns the harness from here on
  // and the canvas becomes its child.
  PutInHarness("MainCameraHarness");

  canvas_ = GetCamTransform()->AddChild("Canvas");
  canvas_->SetLayer(CameraLayer::WORLD);
  const Ref<Canvas> canvas = canvas_->Add<Canvas>();
  canvas->SetRenderMode(RenderMode::World);
  canvas->SetCamera(GetCam());
  canvas_->Add<CanvasScaler>()->SetReferenceResolution(
      {UICamera::UI_CANVAS_WIDTH, UICamera::UI_CANVAS_HEIGHT});
  IsPaused = true;
}

const CameraTunables& MainCamera::GetTunables() {
  if (!tunables_) {
    tunables_ = CameraTunables::Read();
    // Only the first read lifts the pause set by the constructor; later calls leave IsPaused
    // alone.
    IsPaused = false;
  }
  return *tunables_;
}

void MainCamera::SetControlPoints(std::vector<Vector3> control_points,
                                  std::vector<Vector3> boundary) {
  // Clearing first means that a rejected set of points leaves the camera dormant, not following
  // the previous ones.
  ClearControlPoints();
  SetCameraConstants(GetTunables().DefaultVantage, GetDefaultFov(), EasingMethod::Immediate);

  if (boundary.size() < 3) boundary.clear();
  // Flattening comes before the duplicate check, so neighbours that differ only in height are
  // rejected.
  for (Vector3& point : boundary) point.Y = 0;
  // Closes the outline, so the caller must pass it open: A B C A would become A B C A A and fail
  // as a duplicate.
  if (!boundary.empty()) boundary.push_back(boundary.front());

  if (control_points.size() < 2) return Debug::LogError("Missing control points");
  if (HasEqualNeighbours(control_points)) {
    return Debug::LogError("Duplicate adjacent control points found");
  }
  if (HasEqualNeighbours(boundary)) {
    return Debug::LogError("Duplicate adjacent boundary points found");
  }
  control_points_ = std::move(control_points);
  boundary_ = std::move(boundary);
  follow_state_ = FollowState::WaitingForFirstUpdate;
}

void MainCamera::ClearControlPoints() {
  GiveControl();
  StopTour();
  StopMoving();
  follow_.StopMoving();
  control_points_.clear();
  boundary_.clear();
  follow_state_ = FollowState::Dormant;
  arena_center_ = {};
  aim_ = {};
  IsModeEnabled = false;
  IsAimingAtEntity = false;
}

void MainCamera::UpdatePosition(const Vector3& player_position) {
  if (!HasControl() || follow_state_ == FollowState::Dormant) return;
  if (follow_state_ == FollowState::WaitingForFirstUpdate) {
    // The first update only places the camera. Following starts with a later call, once
    // IsModeEnabled is set.
    SetInitialVantage(player_position);
    follow_state_ = FollowState::WaitingToStartFollowing;
    return;
  }
  if (!IsModeEnabled) return;

  if (follow_state_ == FollowState::WaitingToStartFollowing) {
    SetMoveEasingMethod(EasingMethod::Medium);
    follow_state_ = FollowState::WaitingForFirstMove;
  } else if (player_position == last_player_position_ && !follow_.IsMoving()) {
    return;
  } else if (follow_state_ == FollowState::WaitingForFirstMove) {
    UseDefaultMoveEasingMethod();
    follow_state_ = FollowState::Normal;
  }
  follow_.SetAnchor(player_position);
  last_player_position_ = player_position;
  UpdateVantage(/*is_immediate=*/true);
}

void MainCamera::SetInitialVantage(const Vector3& player_position) {
  last_player_position_ = player_position;
  follow_.Place(player_position);
  if (!control_points_.empty()) {
    // Only the first two points are compared, and the farther one becomes the centre. For a player
    // at X 0 and points at 3 and 20, it is the one at 20.
    const bool is_second_farther =
        Length(control_points_[1] - player_position) > Length(control_points_[0] - player_position);
    arena_center_ = control_points_[is_second_farther ? 1 : 0];
  }
  const Vector3 height = Vector3::Up() * GetTunables().DefaultVantage.PlayerHeight;
  PositionCameraEye(player_position + height);
  PositionPointOfInterest(arena_center_ + height);
}

Vector3 MainCamera::GetPitchAxis() const {
  return Normalized(Cross(arena_center_ - follow_.GetPosition(), Vector3::Up()));
}

// The pivot of the view: above the followed position and shifted sideways. With the centre towards
// +Z the pitch axis is -X, so a positive LateralOffset shifts the pivot towards +X.
Vector3 MainCamera::GetFulcrum() const {
  return follow_.GetPosition() + Vector3::Up() * vantage_.PlayerHeight -
         GetPitchAxis() * vantage_.LateralOffset;
}

void MainCamera::UpdateVantage(bool is_immediate) {
  const Vector3 fulcrum = GetFulcrum();
  const Quaternion forced = aim_.Forced ? aim_.Forced->Rotation : Quaternion();
  // The rotations apply from right to left: assist, forced, then look. They turn the direction to
  // the centre but keep its length.
  Vector3 poi = fulcrum + aim_.LookRotation * forced * aim_.Assist * (arena_center_ - fulcrum);
  const Vector3 back = Normalized(fulcrum - poi);
  float distance = vantage_.FollowDistance;
  if (!IsAimingAtEntity && back.Y < 0) {
    // Looking up lowers the eye. To stay above the ground it moves nearer along the line of sight,
    // which keeps the reticle on its target.
    const float room = std::max(vantage_.PlayerHeight - kMinEyeHeight, 0.F);
    // The eye drops by distance * -back.Y, which may not exceed the room. With a PlayerHeight of
    // 1.5 the room is 1.2; at a back.Y of -0.5 the distance is at most 2.4, which leaves the eye
    // 0.3 above the ground.
    distance = std::min(distance, room / -back.Y);
  }
  Vector3 eye = KeepWithinBounds(fulcrum + back * distance);
  if (IsAimingAtEntity) {
    // Only the height changes here, so the eye keeps the horizontal position that the boundary
    // allowed.
    eye.Y = follow_.GetPosition().Y + vantage_.PlayerHeight;
    poi = follow_.GetPosition() + Vector3::Up() * (vantage_.PlayerHeight * kAimAtEntityFactor);
  }

  if (is_immediate) {
    PositionCameraEye(eye);
    PositionPointOfInterest(poi);
  } else {
    AnchorCameraEye(eye);
    AnchorPointOfInterest(poi);
  }
}

// Pulls the eye back to the boundary on the line from the player, without changing its height. For
// an eye 10 away and a crossing at T 0.6, it ends up 6 away. Without a boundary the loop doesn't
// run.
Vector3 MainCamera::KeepWithinBounds(Vector3 eye) const {
  const Vector3& player = follow_.GetPosition();
  const Vector3 offset = {eye.X - player.X, 0, eye.Z - player.Z};
  if (MathUtils::IsZero(offset)) return eye;
  for (size_t i = 1; i < boundary_.size(); i++) {
    const MathUtils::Crossing crossing = MathUtils::IntersectLineSegments(
        player, eye, 0, boundary_[i - 1], boundary_[i], kEdgeExtension);
    if (crossing.IsHit) return eye - offset * (1 - crossing.T);
  }
  return eye;
}

void MainCamera::SetMoveEasingMethod(EasingMethod method) {
  for (DampedSpring* spring : {&follow_, &springs_.Eye, &springs_.Poi}) {
    spring->SetEasingMethod(method);
  }
}

// The method applies only to the field of view; movement returns to its default easing. The
// vantage is just stored, and takes effect at the next UpdateVantage.
void MainCamera::SetCameraConstants(const Vantage& vantage, float fov, EasingMethod method) {
  UseDefaultMoveEasingMethod();
  vantage_ = vantage;
  SetFieldOfView(fov, method);
}

void MainCamera::OnTruePhysicsTime(float dt) {
  // The base class advances even during a pause; only the following and the forced aim stand
  // still.
  ScriptableCamera::OnTruePhysicsTime(dt);
  if (IsPaused) return;
  follow_.Move(dt);
  if (aim_.Forced) StepForcedPoi(dt);
}

void MainCamera::OnStoppedMoving() {
  // Cancelled before the event is sent, so that its receivers find the assist already ended.
  CancelAimAssist();
  SendClientEvent(EventId::CameraStoppedMoving);
}

void MainCamera::AlignChild(const Ref<SceneObject>& child, bool should_parent_to_camera) {
  // Without this flag the child keeps the parent it has and is only aligned.
  if (should_parent_to_camera) child->SetParent(GetCamTransform(), Keep::Local);
  UICamera::AlignChildWithCanvas(child, CameraLayer::WORLD);
}

}  // namespace Vantor
