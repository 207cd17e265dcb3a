#pragma once

#include "platform/math/rect.h"
#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

/// Gives a scene object a rectangle that is defined relative to its parent's. Size and position are
/// up to date at once after every change, also of a parent. The rectangle's pivot lies on the
/// object's position. Setting an equal value doesn't update the canvas.
class RectTransform final : public CopyableComponent<RectTransform> {
 public:
  // The points of the parent's rectangle, from (0, 0) to (1, 1), to which the lower left and upper
  // right corners are attached. If the parent has no rectangle, both are the parent's origin.
  Vector2 GetAnchorMin() const { return anchor_min_; }
  void SetAnchorMin(Vector2 anchor);
  Vector2 GetAnchorMax() const { return anchor_max_; }
  void SetAnchorMax(Vector2 anchor);
  /// The point of the rectangle, from (0, 0) to (1, 1), that lies on the object's position.
  Vector2 GetPivot() const { return pivot_; }
  void SetPivot(Vector2 pivot);

  /// The difference between the rectangle's size and the space between its anchors.
  Vector2 GetSizeDelta() const { return size_delta_; }
  void SetSizeDelta(Vector2 delta);
  /// Sets the size delta so that the rectangle gets this size.
  void SetSize(Vector2 size);
  /// The pivot's offset from the anchors. If they differ, its offset from the point at the fraction
  /// `GetPivot` between them.
  Vector2 GetAnchoredPosition() const;
  void SetAnchoredPosition(Vector2 position);
  Vector3 GetAnchoredPosition3D() const;
  void SetAnchoredPosition3D(const Vector3& position);

  // The offsets of the lower left and upper right corners from their anchors.
  Vector2 GetOffsetMin() const;
  void SetOffsetMin(Vector2 offset);
  Vector2 GetOffsetMax() const;
  void SetOffsetMax(Vector2 offset);

  /// In the object's own units; the pivot is at (0, 0).
  const Rect& GetRect() const { return rect_; }

 private:
  void OnWake() override { Follow(); }
  void OnParentChanged(Keep keep) noexcept override;

  void Change(Vector2& field, Vector2 value);
  /// Recomputes the rectangle within its parent's, and updates the children if it has changed.
  void Follow();
  /// `pivot_` as a point of the rectangle that the anchors span, in the parent's space.
  Vector2 GetAnchorPoint(const Rect& parent) const;
  Rect GetParentRect() const;

  Vector2 anchor_min_ = {0.5F, 0.5F};
  Vector2 anchor_max_ = {0.5F, 0.5F};
  Vector2 pivot_ = {0.5F, 0.5F};
  Vector2 size_delta_ = {100, 100};
  Rect rect_ = {-50, -50, 100, 100};
  /// The result of `GetAnchorPoint` at the last update. The anchored position is the object's local
  /// position minus this point.
  Vector2 anchor_point_;
};

}  // namespace Pellix::inline Platform
