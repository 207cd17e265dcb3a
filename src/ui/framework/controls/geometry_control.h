#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset_manager.h"
#include "platform/rendering/camera.h"
#include "platform/rendering/render_texture.h"
#include "platform/scenes/routine.h"
#include "platform/scenes/scene_object.h"
#include "platform/system/subscription.h"
#include "ui/framework/elements.h"

namespace Pellix {
class CameraLocator;
}

namespace Pellix::inline UI::inline Controls {

/// Shows a model in an image of a screen, through a camera of its own far above the world. Camera
/// and texture are created with the first model, and destroyed with this control at the latest.
/// They adapt to the image's size when the window is resized.
class GeometryControl {
 public:
  struct CameraValues {
    int Depth = 0;
    /// Vertical, in degrees. Increased if the image is narrower than half its height.
    float FieldOfView = 60;
    ClearMode Clearing = ClearMode::SolidColor;
    Color Background = {0, 0, 0, 0};
    /// By default only the control's own layer.
    std::optional<uint32_t> CullingMask = {};
    float NearPlane = 0.3F;
    float FarPlane = 1000;
  };
  /// An asset that is attached to the model's part `LocatorName`, or to the model if it has no such
  /// part.
  struct Attachment {
    std::string AssetName;
    std::string LocatorName;
  };

  /// `locator` must outlive this control.
  GeometryControl(ITextureImage& frame, int camera_depth, int camera_layer, float field_of_view,
                  CameraLocator& locator);
  GeometryControl(const GeometryControl&) = delete;
  GeometryControl& operator=(const GeometryControl&) = delete;
  virtual ~GeometryControl();

  /// Replaces the model. The new model's child "UICameraPosition" defines where the camera is. A
  /// cube replaces a model that cannot be loaded. During an outage, the load waits.
  void SetAsset(std::string_view asset_name, std::function<void()> on_loaded = {},
                const std::vector<Attachment>& attachments = {});
  /// Takes over an existing object. `camera_position` and `look_at` are relative to the object.
  void SetCustomAsset(const Ref<SceneObject>& model, const Vector3& camera_position,
                      const Vector3& look_at, std::function<void()> on_loaded = {});
  virtual void DestroyAsset();
  /// Turns the current model, even if it is still loading. At 0 degrees it faces the camera.
  void RotateAsset(float degrees);
  void SetCustomCameraValues(const CameraValues& values);

  bool IsEnabled() const { return is_enabled_; }
  virtual void SetEnabled(bool enabled);

  /// Null while it loads.
  const Ref<SceneObject>& GetModel() const { return model_; }
  const std::string& GetAssetName() const { return asset_name_; }

 protected:
  virtual void RefreshEnabledState() { RenderControl(is_enabled_ && texture_); }
  virtual void OnRenderControl(bool /*render*/) {}
  /// The model was loaded or removed.
  virtual void OnAssetChanged() {}

  void DestroyCamera();
  const Ref<ITextureImage>& GetFrame() const { return frame_; }

 private:
  struct LoadedAttachment {
    std::string LocatorName;
    AssetHandle Handle;
    Ref<SceneObject> Instance = {};
  };
  struct Viewpoint {
    Vector3 Position;
    Quaternion Rotation;
  };

  void BeginAsset(std::function<void()> on_loaded);
  void SetUpAsset(const Ref<SceneObject>& model, const Viewpoint& viewpoint);
  static Viewpoint FindViewpoint(const SceneObject& model);
  void CreateCamera();
  void ApplyCameraValues() const;
  /// Gives the texture as many pixels as the image has.
  void FitTexture();
  Routine FitWhenLaidOut();
  void AttachAttachments();
  void RenderControl(bool render);

  const Ref<ITextureImage> frame_;
  const Ref<Texture> initial_texture_;
  const int camera_layer_;
  CameraLocator& locator_;
  CameraValues camera_values_;
  Ref<Camera> camera_;
  Vector3 location_;
  Ref<RenderTexture> texture_;
  Subscription resizes_;
  OwnedRoutine fitting_;
  bool is_enabled_ = true;

  std::string asset_name_;
  AssetHandle handle_;
  Ref<SceneObject> model_;
  std::vector<LoadedAttachment> attachments_;
  std::optional<Quaternion> rotation_;
  std::function<void()> on_loaded_;
};

}  // namespace Pellix::inline UI::inline Controls
