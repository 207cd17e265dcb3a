/*
 * Implements a list box on a layout group and, where one exists, the scroll view around it. The
 * constructor finds both and notes in which directions the template lets the list scroll. The base
 * class calls `OnItemsChanged` after an insertion or removal, and for a grid this switches
 * scrolling on only while the items need more cells than the viewport holds. Without a scroll
 * view, the scrolling calls do nothing.
 */
#include "ui/framework/engine/engine_list_box.h"

#include <algorithm>
#include <cmath>

#include "core/logging/debug.h"
#include "core/utils/size_watcher.h"
#include "platform/math/numbers.h"

namespace Pellix::inline UI::inline Elements {

namespace {

/// The layout of the contents that the scroll view on `object` moves; null if there is none.
Ref<LayoutGroup> FindScrolledLayout(const SceneObject& object) {
  if (!object.Get<ScrollView>() || object.GetChildCount() == 0) return nullptr;
  const Ref<SceneObject> window = object.GetChild(0);
  return window->GetChildCount() > 0 ? window->GetChild(0)->Get<LayoutGroup>() : nullptr;
}

// A single row or column gives 0 / 1 = 0 instead of a division by zero.
float GetShareOfWay(int position, int count) {
  return static_cast<float>(position) / static_cast<float>(std::max(1, count - 1));
}

}  // namespace

EngineListBox::EngineListBox(const Ref<SceneObject>& object, IElementFactory& factory)
    : EngineElement(object, factory, ElementType::ListBox), layout_(FindScrolledLayout(*object)) {
  if (!layout_) layout_ = EnsureComponent<LayoutGroup>();
  grid_ = As<GridLayout>(layout_);
  line_ = As<LineLayout>(layout_);
  // The scroll view is two levels above the contents, with the window between them, which is the
  // same path that `FindScrolledLayout` goes down.
  const Ref<SceneObject> window = GetContent()->GetParent();
  if (window && window->GetParent()) view_ = window->GetParent()->Get<ScrollView>();
  // These must be read before the first `OnItemsChanged`. `SetEnabled` overwrites the view's own
  // flags, which from then on tell only the current state.
  scrolls_horizontally_ = IsHorizontal();
  scrolls_vertically_ = IsVertical();
  ElementLink::Link(*this);
  if (!grid_ || !view_) return;
  // The game's window or an outer layout can change the list's size after it was filled.
  window->Add<SizeWatcher>([shown = ElementObject(window)] { return shown.GetSize(); },
                           [self = Ref(this)] {
                             if (self) self->OnItemsChanged();
                           });
}

void EngineListBox::CleanUp() {
  ReleaseItems();
  EngineElement::CleanUp();
}

void EngineListBox::SetEnabled(bool enabled) {
  if (!view_) return;
  view_->SetHorizontal(enabled && scrolls_horizontally_);
  view_->SetVertical(enabled && scrolls_vertically_);
}

Vector2 EngineListBox::GetSpacing() const {
  if (grid_) return grid_->Spacing;
  return line_ ? Vector2{line_->Spacing, line_->Spacing} : Vector2();
}

int EngineListBox::GetFixedRowCount() const {
  return grid_ && grid_->Constraint == GridConstraint::FixedRows ? grid_->ConstraintCount : 0;
}

void EngineListBox::SetFixedRowCount(int count) {
  if (!grid_) return;
  grid_->Constraint = GridConstraint::FixedRows;
  grid_->ConstraintCount = count;
}

void EngineListBox::OnItemsChanged() {
  const Ref<RectTransform> viewport = grid_ && view_ ? view_->GetViewport() : nullptr;
  if (!viewport) return;
  const Vector2 step = grid_->CellSize + grid_->Spacing;
  float fitting = 0;
  // A step of zero can't be divided by. `fitting` then stays 0, so scrolling is on as soon as
  // there is an item.
  if (step.X == 0 || step.Y == 0) {
    Debug::LogWarningFormat("Scroll Rect {0}: Invalid GridLayout CellSize and Spacing.", GetName());
  } else {
    // The last column needs no spacing after it, so one spacing is added to the width. With cells
    // of 100, spacing of 10 and a width of 320, 330 / 110 gives 3 columns, where 320 / 110 would
    // give 2.
    float columns = std::floor((viewport->GetRect().Width + grid_->Spacing.X) / step.X);
    float rows = std::floor((viewport->GetRect().Height + grid_->Spacing.Y) / step.Y);
    const auto fixed = static_cast<float>(grid_->ConstraintCount);
    if (GetFixedRowCount() != 0) rows = std::min(rows, fixed);
    if (grid_->Constraint == GridConstraint::FixedColumns) columns = std::min(columns, fixed);
    fitting = rows * columns;
  }
  SetEnabled(Numbers::ToInt32(fitting) < GetItemCount());
}

void EngineListBox::ScrollTo(float x, float y) {
  if (!view_) return;
  // The view counts Y from the bottom but `y` counts from the top, hence `1 - y`.
  view_->SetNormalizedPosition({scrolls_horizontally_ ? std::clamp(x, 0.0F, 1.0F) : 0,
                                scrolls_vertically_ ? std::clamp(1 - y, 0.0F, 1.0F) : 0});
}

void EngineListBox::ResetScrollPosition() {
  if (view_) view_->SetNormalizedPosition({0, 1});
}

Vector2 EngineListBox::ScrollPositionOfItemAt(int index) const {
  const int count = GetItemCount();
  if (index < 0 || index >= count || !layout_) return {};
  const bool is_in_rows = (grid_ ? grid_->StartAxis : line_->Direction) == Axis::Horizontal;
  int line_length = count;
  if (grid_ && grid_->Constraint != GridConstraint::Flexible) {
    const int fixed = std::max(grid_->ConstraintCount, 1);
    const bool is_length_fixed = is_in_rows == (grid_->Constraint == GridConstraint::FixedColumns);
    // With 10 items filled row by row, 3 fixed columns give lines of 3, while 3 fixed rows give
    // lines of 9 / 3 + 1 = 4.
    line_length = is_length_fixed ? std::min(fixed, count) : (count - 1) / fixed + 1;
  }
  // In that second case, item 7 is the last of its line (3 / 3 = 1) and in the middle one of 3
  // lines (1 / 2 = 0.5).
  const float along = GetShareOfWay(index % line_length, line_length);
  const float across = GetShareOfWay(index / line_length, (count - 1) / line_length + 1);
  return is_in_rows ? Vector2{along, across} : Vector2{across, along};
}

}  // namespace Pellix::inline UI::inline Elements
