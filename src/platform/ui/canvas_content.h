#pragma once

#include <vector>

#include "platform/ui/canvas_page.h"

namespace Pellix::inline Platform {

/// All graphics of a canvas in drawing order, even disabled ones, split into pages that are merged
/// into meshes separately. After most changes, only the pages concerned are merged again.
class CanvasContent {
 public:
  CanvasContent() = default;
  /// A copy starts without contents, as it has a tree of its own.
  CanvasContent(const CanvasContent&) {}

  void MarkChanged() { is_collected_ = false; }
  /// Applies a change of a graphic, group or mask. False if the canvas's whole tree must be
  /// traversed instead, for instance for a new graphic.
  bool Update(Canvas& canvas, CanvasPart& part);

  const std::vector<CanvasEntry>& Collect(Canvas& canvas);
  /// Merges changed pages. Called before drawing, and again if the glyph atlas was rebuilt.
  void Merge(Canvas& canvas);
  /// `place` is the canvas's transform; the list keeps a pointer to it.
  void AddTo(DrawList& list, const Affine& place, const DrawOrder& order) const;
  /// Bounds of the merged graphics, in the canvas's space.
  Bounds GetBounds() const;

 private:
  void ShapeFromAbove(const Canvas& canvas, const SceneObject& object, CanvasState& state);
  void ShapeBy(const Canvas& canvas, const SceneObject& object, CanvasState& state);
  /// Calls `visit` with the entry of each graphic of `canvas` at or below `object`.
  void Visit(Canvas& canvas, const SceneObject& object, CanvasState state, const auto& visit);
  void VisitTree(Canvas& canvas, const SceneObject& root, const auto& visit);
  bool Has(const CanvasPart& graphic) const;

  bool is_collected_ = false;
  uint32_t tree_order_ = 0;
  uint32_t glyph_generation_ = 0;
  std::vector<CanvasEntry> entries_;
  std::vector<Ref<CanvasPart>> parts_;  // Of the object visited last.
  std::vector<CanvasPage> pages_;
};

}  // namespace Pellix::inline Platform
