/*
 * Turns and zooms the camera, and all its turns meet in `aim_`. Drags become yaw and pitch, from
 * which the look rotation is built. A forced look and aim assist are further rotations multiplied
 * onto its right, and `TakeAsLook` folds them into the angles when they end, so that the view
 * keeps its direction. Zooming sets new camera constants; `OnFieldOfViewChanged` then derives the
 * drag sensitivity and the share of the assist from the field of view.
 */
#include <algorithm>
#include <limits>

#include "camera_input/camera_layer.h"
#include "camera_input/main_camera.h"
#include "content/content_database.h"
#include "content/schema/combat_sheets.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "core/utils/math_utils.h"
#include "game/event_observers.h"
#include "platform/rendering/screen.h"
#include "platform/shapes/shapes.h"

namespace Vantor {
namespace {

constexpr float kSevereAimAssistAngle = 45;

/// Takes any excess off `base`, so that dragging back from a limit turns the view at once.
float TurnWithin(float& base, float drag, float min, float max) {
  // With limits of -40 and 40, a base of 0 and a drag of 50 give an angle of 40 and a base of -10,
  // so going back to a drag of 45 gives 35. `std::clamp` needs ordered limits, hence the inner
  // `max`.
  const float angle = std::clamp(base + drag, min, std::max(min, max));
  base = angle - drag;
  return angle;
}

}  // namespace

Quaternion MainCamera::ToRotation(LookAngles angles) const {
  // The pitch is applied first, about the axis of the unturned look, and the yaw then turns the
  // result. In the other order, the tilt axis would no longer lie across the view.
  return Quaternion::FromAxis(angles.Yaw, Vector3::Up()) *
         Quaternion::FromAxis(angles.Pitch, GetPitchAxis());
}

void MainCamera::SetArenaLookCenter() {
  if (HasControl()) aim_.Base = aim_.Last;
}

void MainCamera::SetArenaLookOffset(Vector2 pixels) {
  if (!HasControl()) return;
  const CameraTunables& tunables = GetTunables();
  const float flatness =
      static_cast<float>(Screen::GetHeight()) / static_cast<float>(Screen::GetWidth());
  // A drag turns by the same angle at every render resolution.
  pixels = pixels * (static_cast<float>(Screen::GetCurrentResolution().Height) /
                     static_cast<float>(Screen::GetHeight()));
  pixels.Y *= GetPrefAimInvertY() ? -flatness : flatness;
  // Stored before the return below, since `OnFieldOfViewChanged` needs the current drag even when
  // it is zero.
  aim_.Drag = pixels * (GetPrefAimSensitivity() / tunables.RotationDampFactor);
  if (pixels == Vector2()) return;

  const Vector2 drag = aim_.Drag * aim_.ZoomSensitivity;
  const float side = tunables.MaxHorizontalAngle;
  const LookAngles angles = {
      TurnWithin(aim_.Base.Yaw, drag.X, -side, side),
      TurnWithin(aim_.Base.Pitch, drag.Y, -tunables.MaxDownAngle, tunables.MaxUpAngle)};
  if (angles.Yaw == aim_.Last.Yaw && angles.Pitch == aim_.Last.Pitch) return;

  aim_.Last = angles;
  aim_.LookRotation = ToRotation(angles);
  // A step of no time recomputes the forced turn from the new look, so that it still ends at its
  // point.
  if (aim_.Forced) StepForcedPoi(0);
  UpdateVantage(/*is_immediate=*/true);
  // The value is 1 at the left limit, 0.5 straight ahead and 0 at the right limit.
  SendClientEvent(EventId::CameraHorizontalLookUpdated,
                  Boxed<float>(1 - (angles.Yaw + side) / (2 * side)));
}

void MainCamera::TakeAsLook(const Quaternion& rotation) {
  const Vector3 straight = arena_center_ - GetFulcrum();
  const Vector3 turned = rotation * straight;
  // The angles describe a direction, so any roll in `rotation` is dropped. They aren't held to the
  // limits of dragging.
  LookAngles angles = {MathUtils::CalculateAngleFacingUsingDirection(turned) -
                           MathUtils::CalculateAngleFacingUsingDirection(straight),
                       AngleBetween(straight, Vector3::Up()) - AngleBetween(turned, Vector3::Up())};
  // Headings of 350 and 10 degrees differ by 340, which must count as -20.
  MathUtils::AngleBound180(angles.Yaw);
  // A drag that is under way continues from here.
  aim_.Base.Yaw += angles.Yaw - aim_.Last.Yaw;
  aim_.Base.Pitch += angles.Pitch - aim_.Last.Pitch;
  aim_.Last = angles;
  aim_.LookRotation = ToRotation(angles);
}

void MainCamera::SetLookRotation(const Quaternion& rotation) {
  TakeAsLook(rotation);
  if (aim_.Forced) StepForcedPoi(0);
}

void MainCamera::ForcePoi(const Vector3& poi, float seconds) {
  // Makes a forced turn that is under way part of the look, so that the new one starts from the
  // direction reached.
  CancelForcedPoi();
  if (HasControl()) UpdateVantage(/*is_immediate=*/true);
  if (seconds > 0) aim_.Forced = {.Point = poi, .Duration = seconds};
  SendClientEvent(EventId::CameraForcedPoiStarted);
}

void MainCamera::StepForcedPoi(float dt) {
  // The forced look would take the camera from whoever holds it.
  if (!HasControl()) return;
  ForcedPoi& forced = *aim_.Forced;
  forced.Time += dt;
  const Vector3 straight = arena_center_ - GetFulcrum();
  const Vector3 wanted = forced.Point - GetFulcrum();
  // The look times `whole` is the turn from the straight view to the point, so the full turn faces
  // the point whatever the look is. It is computed anew at each step because the look and the
  // fulcrum may have changed.
  const Quaternion whole =
      aim_.LookRotation.Inverse() *
      Quaternion::FromAxis(AngleBetween(straight, wanted), Cross(straight, wanted));
  forced.Rotation = Slerp({}, whole, forced.Time / forced.Duration);
  // This resets `aim_.Forced`, so `forced` must not be used afterwards.
  if (forced.Time >= forced.Duration) CancelForcedPoi();
  UpdateVantage(/*is_immediate=*/true);
}

void MainCamera::CancelForcedPoi() {
  if (!aim_.Forced) return;
  TakeAsLook(aim_.LookRotation * aim_.Forced->Rotation);
  aim_.Forced.reset();
  SendClientEvent(EventId::CameraForcedPoiStopped);
}

bool MainCamera::ZoomIn(float fov, const Vantage& vantage, std::optional<Vector3> aim_assist_poi) {
  if (!HasControl()) return false;
  if (!(fov > 0 && fov < GetDefaultFov())) {
    ZoomOut();
    return false;
  }
  CancelAimAssist();
  SetCameraConstants(vantage, fov, GetTunables().ZoomEasingMethod);
  UpdateVantage(/*is_immediate=*/true);

  if (aim_assist_poi) {
    // The assist is multiplied onto the right of the look rotation, so both directions are first
    // freed of that rotation.
    const Quaternion unturn = aim_.LookRotation.Inverse();
    const Vector3 from = unturn * (GetCurrentPointOfInterestPosition() - GetFulcrum());
    const Vector3 to = unturn * (*aim_assist_poi - GetFulcrum());
    // With an accuracy of 0.8, a target 10 degrees away gives a turn of 8 degrees.
    const float angle = AngleBetween(from, to) * GetTunables().AimAssistAccuracy;
    if (angle > kSevereAimAssistAngle) {
      Debug::LogWarningFormat("Severe aim assist angle chosen: {0}", angle);
    }
    aim_.AssistEnd = Quaternion::FromAxis(angle, Cross(from, to));
  }
  SendClientEvent(EventId::CameraZoomInStarted);
  return true;
}

bool MainCamera::ZoomInForWeapon(std::string_view weapon_id,
                                 std::optional<Vector3> aim_assist_poi) {
  using Columns = WeaponsColumnId;
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::Weapons, weapon_id);
  return ZoomIn(row.GetFloat(Columns::ZoomFov),
                {row.GetFloat(Columns::ZoomFollowDistance), row.GetFloat(Columns::ZoomHeight),
                 row.GetFloat(Columns::ZoomLateralOffset)},
                aim_assist_poi);
}

bool MainCamera::ZoomOut() {
  if (!HasControl()) return false;
  CancelAimAssist();
  const CameraTunables& tunables = GetTunables();
  SetCameraConstants(tunables.DefaultVantage, tunables.DefaultFov, tunables.ZoomEasingMethod);
  UpdateVantage(/*is_immediate=*/true);
  SendClientEvent(EventId::CameraZoomOutStarted);
  return true;
}

bool MainCamera::IsZoomedIn() const {
  // The anchor is where the field of view is heading, so the answer changes as soon as a zoom
  // starts. It is false until the settings have been read.
  return tunables_ && GetCurrentFieldOfViewAnchor() < tunables_->DefaultFov;
}

bool MainCamera::IsZooming() const {
  const float fov = GetCurrentFieldOfViewPosition();
  return tunables_ && fov != GetCurrentFieldOfViewAnchor() && fov != tunables_->DefaultFov;
}

void MainCamera::OnFieldOfViewChanged() {
  if (!HasControl()) return;
  const CameraTunables& tunables = GetTunables();
  const float span = tunables.DefaultFov - GetCurrentFieldOfViewAnchor();
  const float zoomed = tunables.DefaultFov - GetCurrentFieldOfViewPosition();
  // With a default of 60 and an anchor of 30, a field of view of 45 is a progress of 0.5. After
  // `ZoomOut` the span is 0, so the full sensitivity returns at once.
  const float progress = span > 0 ? std::clamp(zoomed / span, 0.0F, 1.0F) : 0;

  // The new sensitivity must not turn the view during a drag.
  const float sensitivity = 1 + (tunables.ZoomSensitivityFactor - 1) * progress;
  // If the sensitivity falls from 1 to 0.7 during a drag of 10 degrees, the base gains 3, and 3 +
  // 7 is still 10.
  const Vector2 lost = aim_.Drag * (aim_.ZoomSensitivity - sensitivity);
  aim_.Base.Yaw += lost.X;
  aim_.Base.Pitch += lost.Y;
  aim_.ZoomSensitivity = sensitivity;

  if (!aim_.AssistEnd) return;
  aim_.Assist = Slerp({}, *aim_.AssistEnd, progress);
  UpdateVantage(/*is_immediate=*/true);
}

std::optional<Vector3> MainCamera::CheckAimAssist() {
  const Vector3 eye = GetCurrentCameraEyePosition();
  RayHit hit;
  // Colliders in other layers don't stop the ray, so a target behind them is found too.
  if (!GetPrefAimAssist() ||
      !Shapes::CastNearest(eye, GetCurrentPointOfInterestPosition() - eye,
                           std::numeric_limits<float>::infinity(),
                           CameraLayer::ToMask(CameraLayer::AIMASSIST), hit)) {
    return std::nullopt;
  }
  return hit.Collider->GetObject()->GetPosition();
}

void MainCamera::CancelAimAssist() {
  if (!aim_.AssistEnd) return;
  // Keeps the part of the assist reached so far; without this, the view would jump back when a
  // zoom is broken off.
  TakeAsLook(aim_.LookRotation * aim_.Assist);
  aim_.AssistEnd.reset();
  aim_.Assist = {};
}

}  // namespace Vantor
