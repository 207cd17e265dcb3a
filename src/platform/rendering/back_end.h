#pragma once

#include <optional>
#include <span>

#include "platform/rendering/draw_list.h"
#include "platform/rendering/graphics_device.h"
#include "platform/rendering/picture.h"

namespace Pellix::inline Platform {

class RenderTexture;
class Shader;
class Texture;

/// The uniforms that all shaders get for a camera and its surroundings. The layout must match the
/// one in `shaders/common.glsl`.
struct ViewValues {
  Matrix4 ViewProjection;
  /// From world space into the shadow map's clip space.
  Matrix4 ShadowProjection;
  /// The camera's position. W: the shadow bias along the light, as a fraction of the shadow map's
  /// depth.
  Vector4 Eye;
  /// The direction towards the light. W: the strength of its shadows, 0 for none.
  Vector4 LightDirection;
  /// W: the shadow bias along the surface's normal, in world units.
  Vector4 LightColor;
  /// The light from above, from the sides and from below.
  Vector4 Ambient[3];
  /// W: the kind of fog: 0 none, 1 linear, 2 exponential, 3 exponential squared.
  Vector4 FogColor;
  /// Start, end and density.
  Vector4 FogRange;
};

/// The shadow map of one view.
struct ShadowView {
  std::span<const DrawItem> Casters;
  int Size;  // Pixels on each side.
};

/// What polished surfaces reflect.
struct Reflection {
  const Texture* Surroundings = nullptr;  // Null for none.
  float Strength = 1;
};

/// What one camera draws.
struct DrawView {
  const RenderTexture* Target;  // Null for the screen.
  std::optional<Color> Background;
  bool ClearsDepth;
  ViewValues Values;
  std::optional<ShadowView> Shadows;
  Reflection InWorld;
  Reflection InFigures;  // For meshes with bones.
  std::span<const DrawItem> Items;
};

/// Totals since the application's start.
struct DrawStatistics {
  int64_t DrawCalls = 0;
  /// Uploads of meshes, textures and shaders to the device, including repeated ones.
  int64_t Uploads = 0;
};

/// Draws with a graphics library, which the callers needn't know. Implementations know nothing of
/// scene objects.
class BackEnd {
 public:
  virtual ~BackEnd() = default;

  virtual const GraphicsDevice& GetDevice() const = 0;
  virtual bool CanRun(const Shader& shader) = 0;

  /// Called first in a frame. Keeps the screen's content unless an argument has changed.
  virtual void SetScreen(int width, int height, int samples) = 0;
  virtual void Draw(const DrawView& view) = 0;
  virtual void Clear(const RenderTexture* target, const std::optional<Color>& color,
                     bool depth) = 0;
  /// Fills `target` with `source`, drawn by a pass of `material`, or unchanged if that is null.
  virtual void DrawFullScreen(const Texture& source, const RenderTexture* target,
                              const Material* material, int pass) = 0;
  /// Copies the pixels of `source` (null: the screen).
  virtual void CopyTarget(const RenderTexture* source, const RenderTexture& copy) = 0;
  virtual Picture Read(const RenderTexture* target) = 0;
  /// Shows the finished frame in the window.
  virtual void Present() = 0;

  virtual DrawStatistics GetStatistics() const = 0;
};

}  // namespace Pellix::inline Platform
