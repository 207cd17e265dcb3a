/*
 * Shows one camera set's picture on a quad above the other set's, and moves an edge across it.
 * `StartWipe` directs one set into a temporary texture and registers for frame updates.
 * `OnTrueFrameTime` then advances the edge, and `StopWipe` gives the screen to the cameras of
 * `To`. `wipe_` is set exactly while a wipe runs; a missing `texture_` marks a wipe without
 * animation, which still goes through the same updates and callbacks.
 */
#include "camera_input/wipe_camera.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/host/service.h"
#include "core/time/true_time_engine.h"
#include "core/utils/engine_utils.h"
#include "platform/math/trigonometry.h"
#include "platform/rendering/material.h"
#include "platform/rendering/mesh.h"
#include "platform/rendering/render_texture.h"
#include "platform/rendering/screen.h"

namespace Pellix {
namespace {

constexpr const char* kLinearWipeShader = "shaders/Pellix/WipeLinear";
constexpr const char* kEllipticalWipeShader = "shaders/Pellix/WipeElliptical";
/// Width of the moving edge, as a share of the distance that it travels.
constexpr float kWipeThickness = 0.1F;

void AimCameras(const CameraSet& cameras, const Ref<RenderTexture>& target, bool enabled) {
  for (const Ref<Camera>& camera : cameras) {
    if (!camera) continue;
    camera->SetTargetTexture(target);
    camera->SetEnabled(enabled);
  }
}

}  // namespace

WipeCamera::WipeCamera(const CameraSetup& setup) : EngineCamera(setup) {
  // The camera sees exactly the square from -1 to 1, whatever the screen's size.
  GetCam()->SetOrthographic(true);
  GetCam()->SetOrthographicSize(1);
  GetCam()->SetAspect(1);
  // The quad lies at depth 0, level with the camera, so the visible range has to begin behind the
  // camera.
  GetCam()->SetNearPlane(-1);
  GetCam()->SetFarPlane(1);
  SetEnabled(false);
}

WipeCamera::~WipeCamera() {
  Service::GetTrueTime().UnregisterFrameTimeObserver(this);
  DestroyRenderObjects();
}

void WipeCamera::StartLinearWipe(Wipe wipe, float angle) {
  StartWipe(kLinearWipeShader, std::move(wipe), angle, {});
}

void WipeCamera::StartEllipticalWipe(Wipe wipe, Vector2 center) {
  StartWipe(kEllipticalWipeShader, std::move(wipe), 0, center);
}

// Ends a running wipe first: its cameras can only be reset while `wipe_` still names them.
void WipeCamera::StartWipe(const char* shader_path, Wipe wipe, float angle, Vector2 center) {
  StopWipe();
  wipe_ = std::move(wipe);
  time_ = 0;
  has_started_ = is_at_end_ = false;
  Service::GetTrueTime().RegisterFrameTimeObserver(this);

  // Without a texture both sets draw straight to the screen until the second update ends the wipe.
  if (wipe_->Time > 0) {
    texture_ = RenderTexture::GetTemporary(Screen::GetWidth(), Screen::GetHeight(), 24);
  }
  const bool is_from_still = wipe_->CameraTypes == TransitionCameraTypes::FromStill;
  AimCameras(wipe_->From, is_from_still ? texture_ : nullptr, /*enabled=*/true);
  AimCameras(wipe_->To, is_from_still ? nullptr : texture_, /*enabled=*/true);
  if (!texture_) return;

  CreateQuad(shader_path);
  const float cos = Cos(angle * RADIANS_PER_DEGREE);
  const float sin = Sin(angle * RADIANS_PER_DEGREE);
  SetFloat("_thickness", kWipeThickness);
  // Scales the direction so that the two shares add up to 1 in size, e.g. 0.5 and 0.5 at 45
  // degrees. From the corner in `_xedge` and `_yedge`, the way to the opposite corner then has
  // length 1 at every angle.
  SetFloat("_cos_sum", cos / (std::abs(cos) + std::abs(sin)));
  SetFloat("_sin_sum", sin / (std::abs(cos) + std::abs(sin)));
  SetFloat("_xedge", cos < 0 ? 1 : 0);
  SetFloat("_yedge", sin < 0 ? 1 : 0);
  SetFloat("_cx", center.X);
  SetFloat("_cy", center.Y);
  // The camera is square, so the screen's shape has to be passed separately. The casts avoid an
  // integer division.
  SetFloat("_aspect",
           static_cast<float>(Screen::GetWidth()) / static_cast<float>(Screen::GetHeight()));
  SetFloat("_from_alpha", is_from_still ? 0 : 1);
  SetFloat("_to_alpha", is_from_still ? 1 : 0);
  ShowProgress(0);
}

void WipeCamera::CreateQuad(const char* shader_path) {
  mesh_ = EngineUtils::CreateQuadMesh();
  material_ = EngineUtils::CreateMaterial(Shader::Load(shader_path));
  material_->SetTexture(Shader::GetPropertyId("_input_tex"), texture_);

  quad_ = SceneObject::Create("QuadObject");
  AttachChild(quad_);
  EngineUtils::SetUpMeshMaterial(quad_, mesh_, material_);
  // The mesh lies flat: turns it toward the camera.
  quad_->SetLocalRotation(Quaternion::FromEuler({-90, 0, 0}));
  quad_->SetLocalPosition({-1, -1, 0});
  // The mesh is scaled before it is turned, so its z becomes the height on the screen. From -1, a
  // side of 2 reaches 1.
  quad_->SetLocalScale({2, 1, 2});
  SetEnabled(true);
}

void WipeCamera::SetFloat(const char* name, float value) {
  material_->SetFloat(Shader::GetPropertyId(name), value);
}

void WipeCamera::ShowProgress(float part) {
  // Lets the edge start wholly outside and end wholly past the picture: 0 gives -0.1, 0.5 gives
  // 0.45 and 1 gives 1.
  SetFloat("_travel", part + (part - 1) * kWipeThickness);
}

void WipeCamera::OnTrueFrameTime(float dt) {
  if (!std::exchange(has_started_, true)) {
    if (const auto on_start = std::exchange(wipe_->OnStart, nullptr)) on_start();
    // `OnStart` may have stopped the wipe, or begun another.
    if (!wipe_ || !has_started_) return;
  }
  // Ends one update after the full time is reached, so the finished picture is shown once. With
  // `Time` 1 and steps of 0.4, the third update shows the end and the fourth stops the wipe.
  if (is_at_end_) {
    // Taken out before `StopWipe` clears `wipe_`, and called last because it may start the next
    // wipe.
    const auto on_complete = std::move(wipe_->OnComplete);
    StopWipe();
    if (on_complete) on_complete();
    return;
  }
  time_ += dt;
  // Negated so that a `Time` that is not a number also ends the wipe.
  is_at_end_ = !(time_ < wipe_->Time);
  if (material_) ShowProgress(std::min(time_ / wipe_->Time, 1.0F));
}

void WipeCamera::StopWipe() {
  if (!wipe_) return;
  Service::GetTrueTime().UnregisterFrameTimeObserver(this);
  AimCameras(wipe_->From, nullptr, /*enabled=*/false);
  // `To` comes second, so a camera in both sets stays enabled.
  AimCameras(wipe_->To, nullptr, /*enabled=*/true);
  wipe_.reset();
  SetEnabled(false);
  DestroyRenderObjects();
}

void WipeCamera::DestroyRenderObjects() {
  Pellix::Destroy(quad_);
  Pellix::Destroy(mesh_);
  Pellix::Destroy(material_);
  // `StartWipe` takes a non-null `texture_` as the sign of an animated wipe, so it must be null
  // again here.
  RenderTexture::ReleaseTemporary(std::exchange(texture_, nullptr));
}

}  // namespace Pellix
