#include "platform/ui/canvas_content.h"

#include <algorithm>

#include "platform/scenes/scene_object.h"
#include "platform/scenes/tree_order.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphic.h"
#include "platform/ui/text/glyph_atlas.h"

namespace Pellix::inline Platform {

static Rect Intersect(const Rect& a, const Rect& b) {
  const float x = std::max(a.X, b.X);
  const float y = std::max(a.Y, b.Y);
  return {x, y, std::max(std::min(a.GetRight(), b.GetRight()) - x, 0.0F),
          std::max(std::min(a.GetTop(), b.GetTop()) - y, 0.0F)};
}

void CanvasContent::ShapeBy(const Canvas& canvas, const SceneObject& object, CanvasState& state) {
  parts_.clear();
  object.GetAll(parts_);
  for (const Ref<CanvasPart>& part : parts_) {
    // Disabled graphics are updated, too, since they may be enabled again before the next
    // traversal.
    if (part->IsEnabled() || !part->ShapesOtherCanvases()) part->Shape(canvas, state);
  }
}

void CanvasContent::ShapeFromAbove(const Canvas& canvas, const SceneObject& object,
                                   CanvasState& state) {
  const Ref<SceneObject> parent = object.GetParent();
  if (!parent) return;
  ShapeFromAbove(canvas, *parent, state);
  ShapeBy(canvas, *parent, state);
  state.Clip = Intersect(state.Clip, state.ClipBelow);
}

void CanvasContent::Visit(Canvas& canvas, const SceneObject& object, CanvasState state,
                          const auto& visit) {
  state.Shown = nullptr;
  state.IsElsewhere = false;
  ShapeBy(canvas, object, state);
  if (state.IsElsewhere) return;
  for (const Ref<CanvasPart>& part : parts_) part->canvas_ = &canvas;
  // An object reports its next move only after its world placement was read.
  object.GetWorld();
  if (state.Shown) {
    visit(CanvasEntry{state.Shown, state.Alpha, state.HasRaycaster && state.BlocksRaycasts,
                      state.Clip});
  }
  state.Clip = Intersect(state.Clip, state.ClipBelow);
  for (int i = 0; i < object.GetChildCount(); i++) Visit(canvas, *object.GetChild(i), state, visit);
}

void CanvasContent::VisitTree(Canvas& canvas, const SceneObject& root, const auto& visit) {
  CanvasState state;
  ShapeFromAbove(canvas, root, state);
  Visit(canvas, root, state, visit);
}

const std::vector<CanvasEntry>& CanvasContent::Collect(Canvas& canvas) {
  if (std::exchange(is_collected_, true)) return entries_;
  tree_order_ = GetTreeOrderVersion();
  entries_.clear();
  VisitTree(canvas, *canvas.GetObject(), [&](const CanvasEntry& entry) {
    entry.Owner->entry_ = entries_.size();
    entries_.push_back(entry);
  });
  pages_.resize((entries_.size() + CanvasPage::CAPACITY - 1) / CanvasPage::CAPACITY);
  for (CanvasPage& page : pages_) page.MarkChanged();
  return entries_;
}

bool CanvasContent::Has(const CanvasPart& graphic) const {
  return graphic.entry_ < entries_.size() && entries_[graphic.entry_].Owner.Get() == &graphic;
}

bool CanvasContent::Update(Canvas& canvas, CanvasPart& part) {
  if (!is_collected_ || tree_order_ != GetTreeOrderVersion()) return false;
  const SceneObject& object = *part.GetObject();
  if (Has(part)) {
    object.GetWorld();
    pages_[part.entry_ / CanvasPage::CAPACITY].MarkChanged();
    return true;
  }
  if (!part.ShapesOtherCanvases() || object.Get<Canvas>()) return false;
  bool knows_all = true;
  VisitTree(canvas, object, [&](const CanvasEntry& entry) {
    knows_all = knows_all && Has(*entry.Owner);
    if (!knows_all) return;
    entries_[entry.Owner->entry_] = entry;
    pages_[entry.Owner->entry_ / CanvasPage::CAPACITY].MarkChanged();
  });
  return knows_all;
}

void CanvasContent::Merge(Canvas& canvas) {
  const std::span<const CanvasEntry> entries = Collect(canvas);
  const uint32_t generation = GlyphAtlas::Get().GetGeneration();
  const bool has_new_glyphs = std::exchange(glyph_generation_, generation) != generation;
  for (size_t i = 0; i < pages_.size(); i++) {
    const std::span<const CanvasEntry> rest = entries.subspan(i * CanvasPage::CAPACITY);
    if (has_new_glyphs) pages_[i].MarkChanged();
    pages_[i].Merge(canvas, rest.first(std::min(rest.size(), CanvasPage::CAPACITY)));
  }
}

void CanvasContent::AddTo(DrawList& list, const Affine& place, const DrawOrder& order) const {
  for (const CanvasPage& page : pages_) page.AddTo(list, place, order);
}

Bounds CanvasContent::GetBounds() const {
  Box box;
  for (const CanvasPage& page : pages_) page.AddBounds(box);
  return box.GetBounds();
}

}  // namespace Pellix::inline Platform
