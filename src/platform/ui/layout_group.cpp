#include "platform/ui/layout_group.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <vector>

#include "platform/math/numbers.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"

namespace Pellix::inline Platform {

constexpr float kEndless = std::numeric_limits<float>::infinity();

static std::vector<LayoutGroup*> groups;

void LayoutGroup::OnEnable() { groups.push_back(this); }
void LayoutGroup::OnDisable() { std::erase(groups, this); }

void LayoutGroup::VisitChildren(auto&& visit) const {
  const SceneObject& object = *GetObject();
  for (int i = 0; i < object.GetChildCount(); i++) {
    const SceneObject& child = *object.GetChild(i);
    const Ref<RectTransform> frame = child.IsActive() ? child.Get<RectTransform>() : nullptr;
    const Ref<LayoutItem> item = frame ? child.Get<LayoutItem>() : nullptr;
    if (frame && !(item && item->IsFree)) visit(*frame);
  }
}

int LayoutGroup::CountChildren() const {
  int count = 0;
  VisitChildren([&](const RectTransform&) { count++; });
  return count;
}

Vector2 LayoutGroup::GetLead() const {
  const Vector2 point = GetPointOf(Alignment);
  return {point.X, 1 - point.Y};
}

void LayoutGroup::FitOwnSize(RectTransform& frame) const {
  const Rect& rect = frame.GetRect();
  const Vector2 needed =
      GetPreferredSize({FitsWidth ? kEndless : rect.Width, FitsHeight ? kEndless : rect.Height});
  const Vector2 size = {FitsWidth ? needed.X : rect.Width, FitsHeight ? needed.Y : rect.Height};
  const Vector2 growth = size - Vector2{rect.Width, rect.Height};
  if (Length(growth) > 0.01F) frame.SetSizeDelta(frame.GetSizeDelta() + growth);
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
    if (!frame) continue;
    if (group->FitsWidth || group->FitsHeight) group->FitOwnSize(*frame);
    group->Arrange({frame->GetRect().Width, frame->GetRect().Height});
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
  const Vector2 spare = size - GetPreferredSize(size);
  const Vector2 start = {Margins.Left + std::max(spare.X, 0.0F) * GetLead().X,
                         Margins.Top + std::max(spare.Y, 0.0F) * GetLead().Y};
  int i = 0;
  VisitChildren([&](RectTransform& child) {
    const bool by_row = StartAxis == Axis::Horizontal;
    const int column = by_row ? i % cells.Columns : i / cells.Rows;
    const int row = by_row ? i / cells.Columns : i % cells.Rows;
    Place(child,
          {start.X + static_cast<float>(column) * (CellSize.X + Spacing.X),
           start.Y + static_cast<float>(row) * (CellSize.Y + Spacing.Y)},
          CellSize);
    i++;
  });
}

template <class T>
static Ref<T> GetEnabled(const SceneObject& object) {
  const Ref<T> component = object.Get<T>();
  return component && component->IsEnabled() ? component : nullptr;
}

void LineLayout::FindChildren() const {
  children_.clear();
  VisitChildren([&](RectTransform& frame) {
    const SceneObject& object = *frame.GetObject();
    Child child = {.Frame = &frame,
                   .Item = object.Get<LayoutItem>().Get(),
                   .Group = GetEnabled<LayoutGroup>(object).Get(),
                   .Text = object.Get<Label>().Get()};
    if (child.Item) {
      child.Width = child.Item->Width;
      child.Height = child.Item->Height;
    } else if (child.Group) {
      child.Width = child.Height = Extent::Fit;
    } else {
      (Direction == Axis::Vertical ? child.Height : child.Width) = Extent::Fit;
    }
    children_.push_back(child);
  });
}

Vector2 LineLayout::Measure(const Child& child, const Plan& plan) const {
  const bool is_vertical = Direction == Axis::Vertical;
  const Rect& rect = child.Frame->GetRect();
  // Endless where the content decides; so it does for what is to fill an endless room.
  const auto get_given = [](Extent extent, float own, float filled) {
    return extent == Extent::Own ? own : extent == Extent::Fill ? filled : kEndless;
  };
  const Vector2 given = {
      get_given(child.Width, rect.Width, is_vertical ? plan.Room.X : plan.Share),
      get_given(child.Height, rect.Height, is_vertical ? plan.Share : plan.Room.Y)};
  if (std::isfinite(given.X + given.Y)) return given;

  Vector2 needed = {child.Width == Extent::Fill ? 0 : rect.Width,
                    child.Height == Extent::Fill ? 0 : rect.Height};
  if (child.Group) {
    // A grid must know where to break its lines.
    Vector2 space = given;
    if (!child.Item) (is_vertical ? space.X : space.Y) = is_vertical ? rect.Width : rect.Height;
    needed = child.Group->GetPreferredSize(space);
  } else if (child.Text && child.Text->IsEnabled()) {
    needed.X = std::isfinite(given.X) ? given.X : child.Text->GetPreferredWidth() * plan.Squeeze;
    if (is_vertical && !std::isfinite(given.X)) needed.X = std::min(needed.X, plan.Room.X);
    if (!std::isfinite(given.Y)) needed.Y = child.Text->GetPreferredHeight(needed.X);
  }
  return {std::isfinite(given.X) ? given.X : needed.X, std::isfinite(given.Y) ? given.Y : needed.Y};
}

LineLayout::Plan LineLayout::MakePlan(Vector2 space) const {
  const bool is_vertical = Direction == Axis::Vertical;
  FindChildren();
  Plan plan = {.Room = space - Vector2{Margins.Left + Margins.Right, Margins.Top + Margins.Bottom},
               .Length = Spacing * static_cast<float>(std::max<size_t>(children_.size(), 1) - 1)};
  const auto fills = [&](const Child& child) {
    return (is_vertical ? child.Height : child.Width) == Extent::Fill;
  };
  const auto add = [&](Child& child) {
    child.Size = Measure(child, plan);
    plan.Length += is_vertical ? child.Size.Y : child.Size.X;
    plan.Breadth = std::max(plan.Breadth, is_vertical ? child.Size.X : child.Size.Y);
  };
  float texts = 0;
  for (Child& child : children_) {
    if (fills(child)) continue;
    add(child);
    if (!is_vertical && child.Text && child.Width == Extent::Fit) texts += child.Size.X;
  }
  const float left = (is_vertical ? plan.Room.Y : plan.Room.X) - plan.Length;
  if (left < -0.01F && texts > -left) {
    plan.Squeeze = 1 + left / texts;
    plan.Length += left;
    for (Child& child : children_) child.Size = Measure(child, plan);
  }
  const auto filling = std::ranges::count_if(children_, fills);
  if (filling == 0) return plan;
  plan.Share = std::max(left, 0.0F) / static_cast<float>(filling);
  for (Child& child : children_) {
    if (fills(child)) add(child);
  }
  return plan;
}

Vector2 LineLayout::GetPreferredSize(Vector2 space) const {
  const Plan plan = MakePlan(space);
  const bool is_vertical = Direction == Axis::Vertical;
  return {Margins.Left + Margins.Right + (is_vertical ? plan.Breadth : plan.Length),
          Margins.Top + Margins.Bottom + (is_vertical ? plan.Length : plan.Breadth)};
}

void LineLayout::Arrange(Vector2 size) {
  const Plan plan = MakePlan(size);
  const bool is_vertical = Direction == Axis::Vertical;
  const Vector2 lead = GetLead();
  // In whole units, which keep letters and rims sharp.
  const auto get_lead = [](float spare, float share) { return std::round(spare * share); };
  float along = is_vertical ? get_lead(plan.Room.Y - plan.Length, lead.Y)
                            : get_lead(plan.Room.X - plan.Length, lead.X);
  for (const Child& child : children_) {
    const Vector2 spare = plan.Room - child.Size;
    const Vector2 place = is_vertical ? Vector2{get_lead(spare.X, lead.X), along}
                                      : Vector2{along, get_lead(spare.Y, lead.Y)};
    Place(*child.Frame, Vector2{Margins.Left, Margins.Top} + place, child.Size);
    along += (is_vertical ? child.Size.Y : child.Size.X) + Spacing;
  }
}

}  // namespace Pellix::inline Platform
