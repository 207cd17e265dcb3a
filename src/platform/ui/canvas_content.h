#pragma once

#include <memory>
#include <vector>

#include "platform/math/affine.h"
#include "platform/rendering/material.h"
#include "platform/rendering/mesh.h"
#include "platform/ui/canvas_part.h"

namespace Pellix::inline Platform {

class DrawList;
struct DrawOrder;

/// A graphic as a canvas shows it.
struct CanvasEntry {
  Graphic* Shown;  // Lent until the canvas looks anew.
  float Alpha;
  bool IsHit;
  Rect Clip;
};

/// The smallest rectangle of the canvas's space that holds `rect` of the object.
Rect GetBoundsOn(const Canvas& canvas, const SceneObject& object, const Rect& rect);

/// What a canvas shows: its graphics in order, put together into as few meshes as that allows. All
/// of it is kept until a part of the canvas changes.
class CanvasContent {
 public:
  CanvasContent() = default;
  /// A copy has yet to look at its own tree.
  CanvasContent(const CanvasContent&) {}

  void MarkChanged() {
    is_collected_ = false;
    is_merged_ = false;
  }
  const std::vector<CanvasEntry>& Collect(Canvas& canvas);
  /// Before it is drawn. Done again when the texture of all glyphs has been made anew, and when
  /// a texture or material has been destroyed.
  void Merge(Canvas& canvas);
  /// `place` is that of the canvas and is lent to the list.
  void AddTo(DrawList& list, const Affine& place, const DrawOrder& order) const;
  /// Of what is merged, in the canvas's space.
  Bounds GetBounds() const;

 private:
  /// Neighbours of one look, drawn by one call.
  struct Batch {
    Ref<Material> Own;
    Ref<Texture> Picture;
    Rect Clip;
    std::vector<Rect> Members;  // Their bounds.
    std::vector<Vector3> Positions;
    std::vector<Vector2> Coordinates;
    std::vector<Color32> Colors;
    Material Standard{nullptr, "canvas"};
    Mesh Geometry{"canvas"};
  };

  void ShapeFromAbove(const Canvas& canvas, const SceneObject& object, CanvasState& state);
  void ShapeBy(const Canvas& canvas, const SceneObject& object, CanvasState& state);
  void Visit(Canvas& canvas, const SceneObject& object, CanvasState state);

  bool HasLostAsset() const;
  Batch& FindBatch(const CanvasEntry& entry, const Rect& bounds);
  void Add(const CanvasEntry& entry, const Affine& canvas, float pixels_per_unit);

  bool is_collected_ = false;
  bool is_merged_ = false;
  uint32_t glyph_generation_ = 0;
  std::vector<CanvasEntry> entries_;
  std::vector<Ref<CanvasPart>> parts_;
  // Kept for their memory; the first ones are in use.
  std::vector<std::unique_ptr<Batch>> batches_;
  size_t batch_count_ = 0;
};

}  // namespace Pellix::inline Platform
