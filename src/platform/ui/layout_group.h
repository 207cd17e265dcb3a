#pragma once

#include <vector>

#include "platform/math/vector.h"
#include "platform/scenes/component.h"
#include "platform/text/enum_table.h"
#include "platform/ui/text/text_layout.h"

namespace Pellix::inline Platform {

class Label;
class RectTransform;

PELLIX_ENUM(Axis, Horizontal, Vertical);
PELLIX_ENUM(GridConstraint, Flexible, FixedColumns, FixedRows);

/// Room at the edges, in units.
struct Padding {
  float Left = 0, Right = 0, Top = 0, Bottom = 0;

  Vector2 GetSize() const { return {Left + Right, Top + Bottom}; }
};

/// The size of an item of a `LineLayout` along one axis. `Own`: unchanged. `Fit`: what its text or
/// children need. `Fill`: an equal share of the free room along the line, or all room across it.
PELLIX_ENUM(Extent, Own, Fit, Fill);

/// An object's settings for its parent's layout group.
class LayoutItem final : public CopyableComponent<LayoutItem> {
 public:
  Extent Width = Extent::Own;
  Extent Height = Extent::Own;
  /// The layout ignores the object, which stays where its anchors put it.
  bool IsFree = false;
};

/// Places the active children of its object in sibling order, once a frame, after `OnLateFrame` and
/// before drawing.
class LayoutGroup : public Component {
 public:
  Padding Margins;
  /// Where the children are placed if there is room left.
  TextAnchor Alignment = TextAnchor::UpperLeft;
  // Resize the object to what its children need. Only for an object that no other group places.
  bool FitsWidth = false;
  bool FitsHeight = false;

  /// Includes the margins. Both axes of `space` may be infinite.
  virtual Vector2 GetPreferredSize(Vector2 space) const = 0;

 protected:
  LayoutGroup() = default;
  LayoutGroup(const LayoutGroup& other) = default;

  /// Calls `visit` with the `RectTransform` of each child that the group places.
  void VisitChildren(auto&& visit) const;
  int CountChildren() const;
  /// The share of the remaining room that goes to the left of the children, and above them.
  Vector2 GetLead() const;
  /// Sizes a child and moves it. `place`: from the group's upper left corner to that of the child.
  static void Place(RectTransform& child, Vector2 place, Vector2 size);

 private:
  friend class UserInterface;

  void OnEnable() override;
  void OnDisable() override;

  virtual void Arrange(Vector2 size) = 0;
  void FitOwnSize(RectTransform& frame) const;
  static void ArrangeAll();
};

/// Places the children in cells of one size.
class GridLayout final : public CopyableComponent<GridLayout, LayoutGroup> {
 public:
  Vector2 CellSize = {100, 100};
  Vector2 Spacing;
  /// The axis along which the cells are filled first.
  Axis StartAxis = Axis::Horizontal;
  GridConstraint Constraint = GridConstraint::Flexible;
  /// Columns or rows; values below 1 count as 1.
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

/// Places the children in a row or column, each as long as it needs: labels by their text, groups
/// by their children, all others by their own size, unless a `LayoutItem` says otherwise. Labels
/// shrink if a row is too long.
class LineLayout final : public CopyableComponent<LineLayout, LayoutGroup> {
 public:
  explicit LineLayout(Axis axis = Axis::Vertical) : Direction(axis) {}

  Axis Direction;
  float Spacing = 0;

  Vector2 GetPreferredSize(Vector2 space) const override;

 private:
  /// A child's components, found once for each plan, since finding them takes longest.
  struct Child {
    RectTransform* Frame;
    /// Null if the child has no such component; `Group` also if it is disabled.
    const LayoutItem* Item;
    const LayoutGroup* Group;
    Label* Text;
    Extent Width = Extent::Own;
    Extent Height = Extent::Own;
    Vector2 Size = {};
  };
  /// Computed before any child is placed.
  struct Plan {
    Vector2 Room;         // Within the margins.
    Vector2 Needed = {};  // By all children and the gaps between them.
    float Share = 0;      // Length of each child with `Extent::Fill` along the line.
    float Squeeze = 1;    // Width factor of labels that `Fit`.
  };

  /// The axis along which the children are placed.
  float Vector2::*GetAlong() const {
    return Direction == Axis::Vertical ? &Vector2::Y : &Vector2::X;
  }
  float Vector2::*GetAcross() const {
    return Direction == Axis::Vertical ? &Vector2::X : &Vector2::Y;
  }

  void Arrange(Vector2 size) override;
  void FindChildren() const;
  Plan MakePlan(Vector2 space) const;
  Vector2 Measure(const Child& child, const Plan& plan) const;

  /// The children of the last plan. Kept to reuse the memory.
  mutable std::vector<Child> children_;
};

}  // namespace Pellix::inline Platform
