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
  // Outer groups come first, since they determine the sizes of inner ones.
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
    const int columns = CountFitting(space.X - Margins.GetSize().X, CellSize.X, Spacing.X, count);
    return {columns, divide(columns)};
  }
  const int rows = CountFitting(space.Y - Margins.GetSize().Y, CellSize.Y, Spacing.Y, count);
  return {divide(rows), rows};
}

Vector2 GridLayout::GetPreferredSize(Vector2 space) const {
  const Cells cells = Count(CountChildren(), space);
  const auto get_length = [](int number, float cell, float spacing) {
    return static_cast<float>(number) * (cell + spacing) - spacing;
  };
  return Margins.GetSize() + Vector2{get_length(cells.Columns, CellSize.X, Spacing.X),
                                     get_length(cells.Rows, CellSize.Y, Spacing.Y)};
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
  const Rect& rect = child.Frame->GetRect();
  const Vector2 own = {rect.Width, rect.Height};
  Vector2 filled = plan.Room;
  filled.*GetAlong() = plan.Share;
  // `given` is infinite where the child's content decides: for `Fit`, or `Fill` in infinite space.
  const auto get_given = [](Extent extent, float as_it_is, float share) {
    return extent == Extent::Own ? as_it_is : extent == Extent::Fill ? share : kEndless;
  };
  const Vector2 given = {get_given(child.Width, own.X, filled.X),
                         get_given(child.Height, own.Y, filled.Y)};
  if (std::isfinite(given.X + given.Y)) return given;

  Vector2 needed = {child.Width == Extent::Fill ? 0 : own.X,
                    child.Height == Extent::Fill ? 0 : own.Y};
  if (child.Group) {
    // A flexible grid needs a width or height at which to break its lines.
    Vector2 space = given;
    if (!child.Item) space.*GetAcross() = own.*GetAcross();
    needed = child.Group->GetPreferredSize(space);
  } else if (child.Text && child.Text->IsEnabled()) {
    needed.X = std::isfinite(given.X) ? given.X : child.Text->GetPreferredWidth() * plan.Squeeze;
    if (Direction == Axis::Vertical && !std::isfinite(given.X)) {
      needed.X = std::min(needed.X, plan.Room.X);
    }
    if (!std::isfinite(given.Y)) needed.Y = child.Text->GetPreferredHeight(needed.X);
  }
  return {std::isfinite(given.X) ? given.X : needed.X, std::isfinite(given.Y) ? given.Y : needed.Y};
}

LineLayout::Plan LineLayout::MakePlan(Vector2 space) const {
  const auto along = GetAlong();
  const auto across = GetAcross();
  const bool is_vertical = Direction == Axis::Vertical;
  FindChildren();
  Plan plan = {.Room = space - Margins.GetSize()};
  plan.Needed.*along = Spacing * static_cast<float>(std::max<size_t>(children_.size(), 1) - 1);
  const auto fills = [&](const Child& child) {
    return (is_vertical ? child.Height : child.Width) == Extent::Fill;
  };
  const auto add = [&](Child& child) {
    child.Size = Measure(child, plan);
    plan.Needed.*along += child.Size.*along;
    plan.Needed.*across = std::max(plan.Needed.*across, child.Size.*across);
  };
  float texts = 0;
  for (Child& child : children_) {
    if (fills(child)) continue;
    add(child);
    if (!is_vertical && child.Text && child.Width == Extent::Fit) texts += child.Size.X;
  }
  const float left = plan.Room.*along - plan.Needed.*along;
  if (left < -0.01F && texts > -left) {
    plan.Squeeze = 1 + left / texts;
    plan.Needed.*along += left;
    for (Child& child : children_) {
      child.Size = Measure(child, plan);
      // A text that was narrowed may need more lines.
      if (!fills(child)) plan.Needed.*across = std::max(plan.Needed.*across, child.Size.*across);
    }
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
  return MakePlan(space).Needed + Margins.GetSize();
}

void LineLayout::Arrange(Vector2 size) {
  const Plan plan = MakePlan(size);
  const auto along = GetAlong();
  // On an unscaled canvas, whole units keep letters and edges sharp.
  const auto get_start = [&, lead = GetLead()](Vector2 used) {
    const Vector2 spare = plan.Room - used;
    return Vector2{std::round(spare.X * lead.X), std::round(spare.Y * lead.Y)};
  };
  float next = get_start(plan.Needed).*along;
  for (const Child& child : children_) {
    Vector2 place = get_start(child.Size);
    place.*along = next;
    Place(*child.Frame, Vector2{Margins.Left, Margins.Top} + place, child.Size);
    next += child.Size.*along + Spacing;
  }
}

}  // namespace Pellix::inline Platform
