#include "platform/ui/layout_group.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "platform/math/numbers.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"

namespace Pellix::inline Platform {

static std::vector<LayoutGroup*> groups;

void LayoutGroup::OnEnable() { groups.push_back(this); }
void LayoutGroup::OnDisable() { std::erase(groups, this); }

void LayoutGroup::VisitChildren(auto&& visit) const {
  const SceneObject& object = *GetObject();
  for (int i = 0; i < object.GetChildCount(); i++) {
    const SceneObject& child = *object.GetChild(i);
    const Ref<RectTransform> frame = child.IsActive() ? child.Get<RectTransform>() : nullptr;
    if (frame) visit(*frame);
  }
}

int LayoutGroup::CountChildren() const {
  int count = 0;
  VisitChildren([&](const RectTransform&) { count++; });
  return count;
}

void LayoutGroup::Place(RectTransform& child, Vector2 place, Vector2 size) {
  child.SetAnchorMin({0, 1});
  child.SetAnchorMax({0, 1});
  child.SetSizeDelta(size);
  const Vector2 pivot = child.GetPivot();
  child.SetAnchoredPosition({place.X + size.X * pivot.X, -place.Y - size.Y * (1 - pivot.Y)});
}

static int GetDepth(const LayoutGroup* group) {
  int depth = 0;
  for (Ref<SceneObject> above = group->GetObject(); above; above = above->GetParent()) depth++;
  return depth;
}

void LayoutGroup::ArrangeAll() {
  // Outer groups settle the sizes of inner ones.
  if (!std::ranges::is_sorted(groups, {}, GetDepth)) std::ranges::sort(groups, {}, GetDepth);
  for (LayoutGroup* group : groups) {
    const Ref<RectTransform> frame = group->GetObject()->Get<RectTransform>();
    if (frame) group->Arrange({frame->GetRect().Width, frame->GetRect().Height});
  }
}

/// How many cells fit into `space`, at least 1 and at most `count`.
static int CountFitting(float space, float cell, float spacing, int count) {
  const float fitting = (space + spacing + 0.001F) / std::max(cell + spacing, 0.001F);
  return std::clamp(Numbers::ToInt32(std::floor(fitting)), 1, std::max(count, 1));
}

GridLayout::Cells GridLayout::Count(int count, Vector2 space) const {
  const int limit = std::max(ConstraintCount, 1);
  const auto divide = [&](int parts) { return (std::max(count, 1) - 1) / parts + 1; };
  if (Constraint == GridConstraint::FixedColumns) return {limit, divide(limit)};
  if (Constraint == GridConstraint::FixedRows) return {divide(limit), limit};
  if (StartAxis == Axis::Horizontal) {
    const float width = space.X - Margins.Left - Margins.Right;
    const int columns = CountFitting(width, CellSize.X, Spacing.X, count);
    return {columns, divide(columns)};
  }
  const float height = space.Y - Margins.Top - Margins.Bottom;
  const int rows = CountFitting(height, CellSize.Y, Spacing.Y, count);
  return {divide(rows), rows};
}

Vector2 GridLayout::GetPreferredSize(Vector2 space) const {
  const Cells cells = Count(CountChildren(), space);
  const auto get_length = [](int number, float cell, float spacing) {
    return static_cast<float>(number) * (cell + spacing) - spacing;
  };
  return {Margins.Left + Margins.Right + get_length(cells.Columns, CellSize.X, Spacing.X),
          Margins.Top + Margins.Bottom + get_length(cells.Rows, CellSize.Y, Spacing.Y)};
}

void GridLayout::Arrange(Vector2 size) {
  const Cells cells = Count(CountChildren(), size);
  int i = 0;
  VisitChildren([&](RectTransform& child) {
    const bool by_row = StartAxis == Axis::Horizontal;
    const int column = by_row ? i % cells.Columns : i / cells.Rows;
    const int row = by_row ? i / cells.Columns : i % cells.Rows;
    Place(child,
          {Margins.Left + static_cast<float>(column) * (CellSize.X + Spacing.X),
           Margins.Top + static_cast<float>(row) * (CellSize.Y + Spacing.Y)},
          CellSize);
    i++;
  });
}

Vector2 LineLayout::Measure(const RectTransform& child, Vector2 space) const {
  const Ref<SceneObject> object = child.GetObject();
  const Rect& rect = child.GetRect();
  Vector2 size = {rect.Width, rect.Height};
  if (const Ref<LayoutGroup> group = object->Get<LayoutGroup>(); group && group->IsEnabled()) {
    size = group->GetPreferredSize(Direction == Axis::Vertical ? Vector2{size.X, space.Y}
                                                               : Vector2{space.X, size.Y});
  } else if (const Ref<Label> label = object->Get<Label>(); label && label->IsEnabled()) {
    if (Direction == Axis::Vertical) size.Y = label->GetPreferredHeight(size.X);
    if (Direction == Axis::Horizontal) size.X = label->GetPreferredWidth();
  }
  return size;
}

Vector2 LineLayout::GetPreferredSize(Vector2 space) const {
  const bool is_vertical = Direction == Axis::Vertical;
  float length = Spacing * static_cast<float>(std::max(CountChildren(), 1) - 1);
  float breadth = 0;
  VisitChildren([&](const RectTransform& child) {
    const Vector2 size = Measure(child, space);
    length += is_vertical ? size.Y : size.X;
    breadth = std::max(breadth, is_vertical ? size.X : size.Y);
  });
  return {Margins.Left + Margins.Right + (is_vertical ? breadth : length),
          Margins.Top + Margins.Bottom + (is_vertical ? length : breadth)};
}

void LineLayout::Arrange(Vector2 size) {
  Vector2 place = {Margins.Left, Margins.Top};
  VisitChildren([&](RectTransform& child) {
    const Vector2 needed = Measure(child, size);
    Place(child, place, needed);
    if (Direction == Axis::Vertical) {
      place.Y += needed.Y + Spacing;
    } else {
      place.X += needed.X + Spacing;
    }
  });
}

}  // namespace Pellix::inline Platform
