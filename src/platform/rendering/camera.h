#pragma once

#include <array>
#include <cstdint>

#include "platform/rendering/matrix4.h"
#include "platform/rendering/render_texture.h"
#include "platform/scenes/behaviour.h"
#include "platform/text/enum_table.h"

namespace Pellix::inline Platform {

/// What a camera clears. `Skybox` shows the sky, or the background colour if there is none.
/// `DepthOnly` and `Nothing` keep the colours of the existing picture.
PELLIX_ENUM(ClearMode, Skybox, SolidColor, DepthOnly, Nothing);

/// Has no effect: there is only one way to draw.
enum class RenderPath { Forward, VertexLit };

struct Ray {
  Vector3 Origin;
  Vector3 Direction;  // Of length 1.
};

/// Shows the scene from its object's position, along the object's forward axis. Enabled cameras
/// draw once a frame: by ascending `GetDepth`, and at equal depths the oldest first.
class Camera final : public CopyableComponent<Camera, Behaviour> {
 public:
  float GetDepth() const { return depth_; }
  void SetDepth(float depth) { depth_ = depth; }
  /// Bit n is set if the camera shows layer n.
  uint32_t GetCullingMask() const { return culling_mask_; }
  void SetCullingMask(uint32_t mask) { culling_mask_ = mask; }
  ClearMode GetClearMode() const { return clear_mode_; }
  void SetClearMode(ClearMode mode) { clear_mode_ = mode; }
  const Color& GetBackgroundColor() const { return background_; }
  void SetBackgroundColor(const Color& color) { background_ = color; }

  /// Vertical, in degrees.
  float GetFieldOfView() const { return field_of_view_; }
  void SetFieldOfView(float degrees) { field_of_view_ = degrees; }
  bool IsOrthographic() const { return is_orthographic_; }
  void SetOrthographic(bool orthographic) { is_orthographic_ = orthographic; }
  /// Half the height of what an orthographic camera shows, in world units.
  float GetOrthographicSize() const { return orthographic_size_; }
  void SetOrthographicSize(float size) { orthographic_size_ = size; }
  /// May be negative for an orthographic camera, which then also shows what is behind it.
  float GetNearPlane() const { return near_; }
  void SetNearPlane(float distance) { near_ = distance; }
  float GetFarPlane() const { return far_; }
  void SetFarPlane(float distance) { far_ = distance; }
  /// Width divided by height; by default that of the target.
  float GetAspect() const;
  void SetAspect(float aspect) { aspect_ = aspect; }

  /// Null for the screen.
  const Ref<RenderTexture>& GetTargetTexture() const { return target_; }
  void SetTargetTexture(const Ref<RenderTexture>& target) { target_ = target; }

  /// For each layer, the distance up to which its objects are drawn; 0 for the far plane.
  const std::array<float, 32>& GetLayerCullDistances() const { return cull_distances_; }
  void SetLayerCullDistances(const std::array<float, 32>& distances) {
    cull_distances_ = distances;
  }
  /// Has no effect: nothing is culled by occlusion.
  bool GetOcclusionCulling() const { return has_occlusion_culling_; }
  void SetOcclusionCulling(bool culls) { has_occlusion_culling_ = culls; }
  RenderPath GetRenderPath() const { return render_path_; }
  void SetRenderPath(RenderPath path) { render_path_ = path; }

  /// Draws now, even if the camera is disabled.
  void Render();

  // Pixels and viewport points (0 to 1) start at the lower left; z is the distance in front of the
  // camera, 0 or less for points that aren't in front of it.
  /// The ray through a pixel, from the near plane on. `pixel.Z` has no effect.
  Ray ScreenPointToRay(const Vector3& pixel) const;
  Vector3 WorldToScreenPoint(const Vector3& point) const;
  Vector3 ScreenToWorldPoint(const Vector3& pixel) const;
  Vector3 WorldToViewportPoint(const Vector3& point) const;
  Vector3 ViewportToWorldPoint(const Vector3& point) const;

  /// Half the width and half the height of the view at this distance, in world units.
  Vector2 GetHalfView(float distance) const;
  /// From the camera's local space into clip space.
  Matrix4 GetProjection() const;
  /// From the world into clip space.
  Matrix4 GetViewProjection() const;

  int GetPixelWidth() const;
  int GetPixelHeight() const;

 private:
  friend class Drawing;

  void OnEnable() override;
  void OnDisable() override;

  /// Numbers the cameras in the order of their creation; a copy gets a new number.
  struct Number {
    Number() = default;
    Number(const Number&) {}
    static inline uint32_t Last = 0;
    uint32_t Value = ++Last;
  };

  Number number_;
  float depth_ = 0;
  uint32_t culling_mask_ = ~0U;
  ClearMode clear_mode_ = ClearMode::Skybox;
  Color background_ = {0.19F, 0.3F, 0.47F, 0};
  float field_of_view_ = 60;
  bool is_orthographic_ = false;
  float orthographic_size_ = 5;
  float near_ = 0.3F;
  float far_ = 1000;
  float aspect_ = 0;  // 0 until it is set.
  Ref<RenderTexture> target_;
  std::array<float, 32> cull_distances_ = {};
  bool has_occlusion_culling_ = true;
  RenderPath render_path_ = RenderPath::Forward;
};

}  // namespace Pellix::inline Platform
