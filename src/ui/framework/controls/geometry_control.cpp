/*
 * Renders a model into a texture that an image on a screen shows, using a separate camera at a
 * location borrowed from a locator. Setting an asset hides the former one and loads the next; the
 * loaded object then passes through one setup that sizes the texture, creates the camera if needed
 * and hangs the model below it. Attachments load independently and are added once both they and
 * the model are there. Whether the image shows the texture or its initial content is decided in
 * one place, which subclasses can extend through hooks.
 */
#include "ui/framework/controls/geometry_control.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "camera_input/engine_camera.h"
#include "core/host/service.h"
#include "core/utils/engine_utils.h"
#include "platform/math/numbers.h"
#include "platform/math/trigonometry.h"
#include "platform/rendering/screen.h"
#include "platform/scenes/behaviour.h"
#include "platform/text/format.h"

namespace Pellix::inline UI::inline Controls {

GeometryControl::GeometryControl(ITextureImage& frame, int camera_depth, int camera_layer,
                                 float field_of_view, CameraLocator& locator)
    : frame_(&frame),
      initial_texture_(frame.GetTexture()),
      camera_layer_(camera_layer),
      locator_(locator),
      camera_values_{camera_depth, field_of_view},
      resizes_(Screen::SubscribeToResize([this] {
        // The routine uses the control after its waits, so a member owns it.
        fitting_ = OwnedRoutine(Service::GetRoutineFactory().StartRoutine(FitWhenLaidOut()));
      })) {}

// The image gets its initial texture back before the rendered one is destroyed, so that it does
// not show a destroyed texture. `frame_` is empty if the screen went first.
GeometryControl::~GeometryControl() {
  DestroyCamera();
  if (frame_ && texture_) {
    frame_->SetTexture(initial_texture_);
    frame_->SetVisible(static_cast<bool>(initial_texture_));
  }
  Destroy(texture_);
}

// `DestroyAsset` and `RenderControl` call virtual methods, so subclasses see the old model go
// before the new one is requested. The rotation is dropped because it was meant for the former
// model; `RotateAsset` may set a new one while the next model loads.
void GeometryControl::BeginAsset(std::function<void()> on_loaded) {
  on_loaded_ = std::move(on_loaded);
  DestroyAsset();
  RenderControl(false);
  rotation_.reset();
}

void GeometryControl::SetAsset(std::string_view asset_name, std::function<void()> on_loaded,
                               const std::vector<Attachment>& attachments) {
  // `asset_name` may refer to `asset_name_`, which `BeginAsset` clears.
  std::string name(asset_name);
  BeginAsset(std::move(on_loaded));
  asset_name_ = std::move(name);
  AssetManager& assets = Service::GetAssets();
  if (!asset_name_.empty()) {
    const auto on_asset = [this](const Ref<EngineObject>& asset) {
      const Ref<SceneObject> blueprint = As<SceneObject>(asset);
      const auto model = blueprint ? SceneObject::Copy(blueprint) : SceneObject::CreateCube();
      if (!blueprint) model->SetName(asset_name_);
      SetUpAsset(model, FindViewpoint(*model));
    };
    handle_ = assets.Load(asset_name_, on_asset, Patience::UntilAnswered);
  }
  // Attachments may arrive before or after the model. `AttachAttachments` therefore runs after
  // each load and again in `SetUpAsset`.
  for (const Attachment& attachment : attachments) {
    attachments_.push_back({attachment.LocatorName,
                            assets.Load(
                                attachment.AssetName, [this](const auto&) { AttachAttachments(); },
                                Patience::UntilAnswered)});
  }
}

void GeometryControl::SetCustomAsset(const Ref<SceneObject>& model, const Vector3& camera_position,
                                     const Vector3& look_at, std::function<void()> on_loaded) {
  BeginAsset(std::move(on_loaded));
  SetUpAsset(model, {camera_position, Quaternion::Look(look_at - camera_position)});
}

GeometryControl::Viewpoint GeometryControl::FindViewpoint(const SceneObject& model) {
  const Ref<SceneObject> mark = model.FindChild("UICameraPosition");
  if (mark) return {mark->GetLocalPosition(), mark->GetLocalRotation()};
  // Without a mark, the camera stands 4.8 units in front of the model and is turned by 180 degrees
  // to look back at it.
  return {{-0.09F, 1.15F, 4.8F}, Quaternion::FromEuler({0, 180, 0})};
}

void GeometryControl::SetUpAsset(const Ref<SceneObject>& model, const Viewpoint& viewpoint) {
  // The screen may have been destroyed while the model loaded.
  if (!frame_) return Destroy(model);
  model_ = model;
  // The texture must exist before `CreateCamera`, which assigns it and derives the field of view
  // from its shape.
  FitTexture();
  if (!camera_) CreateCamera();
  EngineUtils::SetLayerRecursively(model, camera_layer_);
  const Ref<SceneObject> eye = camera_->GetObject();
  eye->SetRotation(viewpoint.Rotation);
  // The camera stays at `location_` and the model is moved instead. With the default viewpoint,
  // the model is placed at `location_` + (0.09, -1.15, -4.8). Parenting must keep this world
  // position.
  model->SetPosition(location_ - viewpoint.Position);
  model->SetParent(eye, Keep::World);
  if (rotation_) model->SetLocalRotation(*rotation_);
  AttachAttachments();
  RefreshEnabledState();
  OnAssetChanged();
  // The member is emptied before the call, so a callback can set another asset with its own
  // `on_loaded`.
  if (const auto on_loaded = std::exchange(on_loaded_, nullptr)) on_loaded();
}

void GeometryControl::FitTexture() {
  const int width = std::max(1, Numbers::ToInt32(frame_->GetPixelWidth()));
  const int height = std::max(1, Numbers::ToInt32(frame_->GetPixelHeight()));
  if (texture_ && texture_->GetWidth() == width && texture_->GetHeight() == height) return;
  const Ref<RenderTexture> previous =
      std::exchange(texture_, EngineUtils::CreateRenderTexture(width, height));
  // An image that shows something else, such as its initial texture while the control is disabled,
  // is left alone.
  if (frame_->GetTexture() == previous) frame_->SetTexture(texture_);
  if (camera_) {
    camera_->SetTargetTexture(texture_);
    ApplyCameraValues();
  }
  Destroy(previous);
}

Routine GeometryControl::FitWhenLaidOut() {
  // Waits until the layouts have adapted to the new size, which takes a frame or two.
  constexpr int kFrames = 3;
  for (int i = 0; i < kFrames; i++) {
    co_await NextFrame();
  }
  // The image or the camera may have been destroyed during the wait.
  if (frame_ && camera_) FitTexture();
}

void GeometryControl::AttachAttachments() {
  if (!model_) return;
  for (LoadedAttachment& attachment : attachments_) {
    const Ref<SceneObject> blueprint = As<SceneObject>(attachment.Handle.Get());
    // Skips what is already attached or still loading, which makes repeated calls harmless.
    if (attachment.Instance || !blueprint) continue;
    const Ref<SceneObject> locator = EngineUtils::FindChildWithName(model_, attachment.LocatorName);
    attachment.Instance = SceneObject::Copy(blueprint, locator ? locator : model_);
    attachment.Instance->SetLocalPosition({});
    attachment.Instance->SetLocalRotation({});
    attachment.Instance->SetLocalScale(Vector3::One());
    EngineUtils::SetLayerRecursively(attachment.Instance, camera_layer_);
    attachment.Instance->SetActive(true);
  }
}

void GeometryControl::DestroyAsset() {
  attachments_.clear();
  if (model_) {
    Destroy(model_);
    OnAssetChanged();
  }
  handle_ = {};
  asset_name_.clear();
}

void GeometryControl::RotateAsset(float degrees) {
  // The rotation is relative to the camera, hence the 180 degrees: -90 becomes a local yaw of 90.
  // It is stored so that `SetUpAsset` can apply it to a model that is still loading.
  rotation_ = Quaternion::FromEuler({0, degrees + 180, 0});
  if (model_) model_->SetLocalRotation(*rotation_);
}

void GeometryControl::CreateCamera() {
  const auto eye = SceneObject::Create(Format("Geometry Camera ({0})", frame_->GetName()));
  location_ = locator_.AcquireLocation();
  eye->SetPosition(location_);
  eye->SetLayer(camera_layer_);
  camera_ = eye->Add<Camera>();
  camera_->SetTargetTexture(texture_);
  ApplyCameraValues();
}

// Gives the location back to the locator. The model is a child of the camera's object and is
// destroyed with it.
void GeometryControl::DestroyCamera() {
  if (!camera_) return;
  locator_.ReleaseLocation(location_);
  Destroy(camera_->GetObject());
}

void GeometryControl::SetCustomCameraValues(const CameraValues& values) {
  camera_values_ = values;
  if (camera_) ApplyCameraValues();
}

void GeometryControl::ApplyCameraValues() const {
  camera_->SetDepth(static_cast<float>(camera_values_.Depth));
  constexpr float kLeastAspect = 0.5F;
  const float aspect =
      static_cast<float>(texture_->GetWidth()) / static_cast<float>(texture_->GetHeight());
  const float half = camera_values_.FieldOfView * PI / 360;
  // Below an aspect of 0.5, the vertical angle grows so that the horizontal one stays as it is at
  // 0.5. For 60 degrees and 100 x 800 pixels, the aspect is 0.125 and the factor 4, so atan(0.577
  // * 4) * 2 gives about 133 degrees.
  camera_->SetFieldOfView(std::atan(std::tan(half) * std::max(1.0F, kLeastAspect / aspect)) * 360 /
                          PI);
  camera_->SetClearMode(camera_values_.Clearing);
  camera_->SetBackgroundColor(camera_values_.Background);
  camera_->SetCullingMask(camera_values_.CullingMask.value_or(1U << camera_layer_));
  camera_->SetNearPlane(camera_values_.NearPlane);
  camera_->SetFarPlane(camera_values_.FarPlane);
}

void GeometryControl::SetEnabled(bool enabled) {
  is_enabled_ = enabled;
  RefreshEnabledState();
}

void GeometryControl::RenderControl(bool render) {
  if (frame_) {
    // Falls back to the initial texture; if there is none either, the image is hidden.
    const Ref<Texture> shown = render && texture_ ? Ref<Texture>(texture_) : initial_texture_;
    frame_->SetTexture(shown);
    frame_->SetVisible(static_cast<bool>(shown));
  }
  if (camera_) camera_->SetEnabled(render);
  OnRenderControl(render);
}

}  // namespace Pellix::inline UI::inline Controls
