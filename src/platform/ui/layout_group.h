#pragma once

#include "platform/math/vector.h"
#include "platform/scenes/component.h"
#include "platform/text/enum_table.h"

namespace Pellix::inline Platform {

class RectTransform;

PELLIX_ENUM(Axis, Horizontal, Vertical);
PELLIX_ENUM(GridConstraint, Flexible, FixedColumns, FixedRows);

/// Room at the edges, in units.
struct Padding {
  float Left = 0, Right = 0, Top = 0, Bottom = 0;
};

/// Places the active children of its object once a frame, after late frame steps and before
/// drawing: in sibling order, from the upper left corner.
class LayoutGroup : public Component {
 public:
  Padding Margins;

  /// With its margins. An axis of `space` may be infinite.
  virtual Vector2 GetPreferredSize(Vector2 space) const = 0;

 protected:
  LayoutGroup() = default;
  LayoutGroup(const LayoutGroup& other) = default;

  /// Calls `visit` with the `RectTransform` of each active child that has one.
  void VisitChildren(auto&& visit) const;
  int CountChildren() const;
  /// Gives a child its size and its place, measured from the group's upper left corner to its own.
  static void Place(RectTransform& child, Vector2 place, Vector2 size);

 private:
  friend class UserInterface;

  void OnEnable() override;
  void OnDisable() override;

  virtual void Arrange(Vector2 size) = 0;
  static void ArrangeAll();
};

/// Cells of one size.
class GridLayout final : public CopyableComponent<GridLayout, LayoutGroup> {
 public:
  Vector2 CellSize = {100, 100};
  Vector2 Spacing;
  /// Along which the cells are filled first.
  Axis StartAxis = Axis::Horizontal;
  GridConstraint Constraint = GridConstraint::Flexible;
  /// Columns or rows; what is below 1 counts as 1.
  int ConstraintCount = 2;

  Vector2 GetPreferredSize(Vector2 space) const override;

 private:
  struct Cells {
    int Columns;
    int Rows;
  };

  void Arrange(Vector2 size) override;
  Cells Count(int count, Vector2 space) const;
};

/// One beside or below the other, each as long as it needs: labels as their text, groups as their
/// children, all others as they are.
class LineLayout final : public CopyableComponent<LineLayout, LayoutGroup> {
 public:
  explicit LineLayout(Axis axis = Axis::Vertical) : Direction(axis) {}

  Axis Direction;
  float Spacing = 0;

  Vector2 GetPreferredSize(Vector2 space) const override;

 private:
  void Arrange(Vector2 size) override;
  Vector2 Measure(const RectTransform& child, Vector2 space) const;
};

}  // namespace Pellix::inline Platform
