#include "app/walk/walk_camera.h"

#include "camera_input/camera_layer.h"
#include "entities/movement/location.h"
#include "platform/audio/audio_listener.h"
#include "platform/math/trigonometry.h"
#include "platform/rendering/camera.h"

namespace Vantor {

namespace {

// From the focus.
constexpr Vector3 kEye = {0, 3, -5.6F};
constexpr Vector3 kLookAt = {0, 1.2F, 8};
/// The share of the hero's way to the side that the camera goes along.
constexpr float kSideways = 0.7F;
/// Seconds in which the focus makes up half of the way to the hero.
constexpr float kHalfTime = 0.25F;

}  // namespace

void WalkCamera::OnWake() {
  Camera& camera = *GetObject()->Add<Camera>();
  camera.SetFieldOfView(50);
  camera.SetCullingMask(CameraLayer::ToMask(CameraLayer::WORLD) |
                        CameraLayer::ToMask(CameraLayer::CHARACTER));
  GetObject()->Add<AudioListener>();
  Follow(1);
}

void WalkCamera::OnFrame(float dt) { Follow(1 - Exp2(-dt / kHalfTime)); }

void WalkCamera::Follow(float share) {
  const auto* location = hero_ ? hero_.Get()->Get<LocationViewComponent>() : nullptr;
  if (location) focus_ = Lerp(focus_, location->GetGroundPosition(), share);
  const Vector3 base = {focus_.X * kSideways, focus_.Y, focus_.Z};
  GetObject()->SetPosition(base + kEye);
  GetObject()->LookAt(base + kLookAt);
}

}  // namespace Vantor
