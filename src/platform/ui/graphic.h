#pragma once

#include "platform/rendering/material.h"
#include "platform/rendering/shown_asset.h"
#include "platform/ui/canvas_part.h"
#include "platform/ui/color_fade.h"
#include "platform/ui/mesh_builder.h"

namespace Pellix::inline Platform {

/// Something flat that a canvas shows in the rectangle of its object.
class Graphic : public CanvasPart {
 public:
  const Color& GetColor() const { return color_; }
  void SetColor(const Color& color);
  /// The standard material of canvases until another is set. Any other gets the graphic's texture
  /// as "_MainTex", so graphics that share a material must share the texture, too. Masks only clip
  /// the graphic if the shader supports it.
  Ref<Material> GetMaterial() const;
  void SetMaterial(const Ref<Material>& material);
  /// Whether touches hit the graphic instead of what lies behind it.
  bool IsRaycastTarget() const { return is_raycast_target_; }
  void SetRaycastTarget(bool is_target) { is_raycast_target_ = is_target; }

  // The tint multiplies the drawn colours, not `GetColor`. A new fade replaces the previous one.
  void CrossFadeColor(const Color& target, float seconds, bool ignores_time_scale,
                      bool fades_alpha);
  void CrossFadeAlpha(float target, float seconds, bool ignores_time_scale);
  void SetTintAlpha(float alpha);
  const Color& GetTint() const { return tint_.Get(); }

  // For canvases.
  void Shape(const Canvas& canvas, CanvasState& state) override;
  /// Rebuilt only after a change. `pixels_per_unit`: pixels of the screen for each unit.
  const MeshBuilder& GetMesh(float pixels_per_unit);
  /// The bounds of the mesh that `GetMesh` returned last.
  const Rect& GetMeshBounds() const { return mesh_bounds_; }
  virtual Ref<Texture> GetTexture() const { return nullptr; }
  /// Null for the standard material.
  const Ref<Material>& GetOwnMaterial() const { return material_.Get(); }
  /// In the object's own units, around its pivot.
  const Rect& GetRect() const;

 protected:
  Graphic() = default;
  Graphic(const Graphic& other) = default;

  /// Call this when the mesh must be rebuilt.
  void MarkMeshChanged() noexcept;
  void OnWake() override;

 private:
  friend class MeshEffect;
  friend class UserInterface;

  virtual void Fill(MeshBuilder& mesh, const Rect& rect, float pixels_per_unit) = 0;
  /// Must return another number after data outside of this object that `Fill` uses has changed.
  virtual uint32_t GetSourceVersion() const { return 0; }
  void StartFade(const Color& target, float seconds, bool ignores_time_scale);
  static void StepFades();

  Color color_ = {1, 1, 1, 1};
  ColorFade tint_;
  ShownAsset<Material> material_;
  bool is_raycast_target_ = true;

  MeshBuilder mesh_;
  Rect mesh_bounds_;
  bool has_mesh_ = false;
  Rect mesh_rect_;
  float mesh_scale_ = 0;
  uint32_t mesh_source_ = 0;
};

}  // namespace Pellix::inline Platform
