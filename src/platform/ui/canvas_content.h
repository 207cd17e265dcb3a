#pragma once

#include <vector>

#include "platform/ui/canvas_page.h"

namespace Pellix::inline Platform {

/// What a canvas shows: its graphics in order, also those that are switched off, in pages. It looks
/// at its whole tree again only when that has got other members or another order.
class CanvasContent {
 public:
  CanvasContent() = default;
  /// A copy has yet to look at its own tree.
  CanvasContent(const CanvasContent&) {}

  void MarkChanged() { is_collected_ = false; }
  /// Takes over a change of a graphic, group or mask that it has seen before. False if that would
  /// not do, and all must be looked at anew.
  bool Update(Canvas& canvas, CanvasPart& part);

  const std::vector<CanvasEntry>& Collect(Canvas& canvas);
  /// Before it is drawn. Done again when the texture of all glyphs has been made anew.
  void Merge(Canvas& canvas);
  /// `place` is that of the canvas and is lent to the list.
  void AddTo(DrawList& list, const Affine& place, const DrawOrder& order) const;
  /// Of what is merged, in the canvas's space.
  Bounds GetBounds() const;

 private:
  void ShapeFromAbove(const Canvas& canvas, const SceneObject& object, CanvasState& state);
  void ShapeBy(const Canvas& canvas, const SceneObject& object, CanvasState& state);
  /// Calls `visit` with the entry of each graphic of a tree.
  void Visit(Canvas& canvas, const SceneObject& object, CanvasState state, const auto& visit);
  void VisitTree(Canvas& canvas, const SceneObject& root, const auto& visit);
  bool Has(const CanvasPart& graphic) const;

  bool is_collected_ = false;
  uint32_t tree_order_ = 0;
  uint32_t glyph_generation_ = 0;
  std::vector<CanvasEntry> entries_;
  std::vector<Ref<CanvasPart>> parts_;
  std::vector<CanvasPage> pages_;
};

}  // namespace Pellix::inline Platform
