#pragma once

#include <memory>
#include <span>
#include <vector>

#include "platform/math/affine.h"
#include "platform/rendering/material.h"
#include "platform/rendering/mesh.h"
#include "platform/ui/canvas_part.h"

namespace Pellix::inline Platform {

class DrawList;
struct DrawOrder;

/// A graphic on a canvas, and how it is shown while it is enabled.
struct CanvasEntry {
  /// The graphic; null unless it is enabled and its object active.
  Graphic* GetShown() const;

  Ref<Graphic> Owner;
  float Alpha;
  bool IsHit;
  Rect Clip;
};

/// The bounds, in the canvas's space, of `rect`, which is in the object's space.
Rect GetBoundsOn(const Canvas& canvas, const SceneObject& object, const Rect& rect);

/// Up to `CAPACITY` successive graphics of a canvas, merged into few meshes. When a graphic
/// changes, usually only its page is merged again.
class CanvasPage {
 public:
  /// Graphics in a page. Larger pages need fewer draw calls, but take longer to merge.
  static constexpr size_t CAPACITY = 128;

  void MarkChanged() { is_merged_ = false; }
  /// Does nothing unless the page has changed, or one of its textures or materials was destroyed.
  void Merge(const Canvas& canvas, std::span<const CanvasEntry> entries);
  /// `place` is the canvas's transform; the list keeps a pointer to it.
  void AddTo(DrawList& list, const Affine& place, const DrawOrder& order) const;
  /// Adds the merged graphics' bounds, in the canvas's space.
  void AddBounds(Box& box) const;

 private:
  /// Graphics with the same material, texture and clip, drawn by one call.
  struct Batch {
    Ref<Material> Own;
    Ref<Texture> Picture;
    Rect Clip;
    std::vector<Rect> Members;  // The graphics' bounds.
    std::vector<Vector3> Positions;
    std::vector<Vector2> Coordinates;
    std::vector<Color32> Colors;
    Material Standard{nullptr, "canvas"};
    Mesh Geometry{"canvas"};
  };

  bool HasLostAsset() const;
  Batch& FindBatch(const CanvasEntry& entry, const Rect& bounds);
  void Add(const CanvasEntry& entry, const Affine& canvas, float pixels_per_unit);

  bool is_merged_ = false;
  // Kept to reuse their memory; only the first `batch_count_` are in use.
  std::vector<std::unique_ptr<Batch>> batches_;
  size_t batch_count_ = 0;
};

}  // namespace Pellix::inline Platform
