#pragma once

#include <limits>
#include <optional>

#include "platform/math/vector.h"
#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

class RectTransform;
struct PointerData;

/// A window with larger contents, which the player drags. The first child of its object is the
/// window and has a mask; the window's first child is the contents. If the contents have a layout
/// group, they grow with their children.
class ScrollView final : public CopyableComponent<ScrollView> {
 public:
  // The directions in which the player can scroll. With both off, layout and position are kept.
  bool IsHorizontal() const { return is_horizontal_; }
  void SetHorizontal(bool scrolls) { SetAxes(scrolls, is_vertical_); }
  bool IsVertical() const { return is_vertical_; }
  void SetVertical(bool scrolls) { SetAxes(is_horizontal_, scrolls); }

  /// The window; null if there is none.
  Ref<RectTransform> GetViewport() const;
  /// (0, 1) is the upper left corner, where the view starts; (1, 0) the lower right one.
  Vector2 GetNormalizedPosition() const;
  /// Applied after the next layout, so that it can show contents that were only just added.
  void SetNormalizedPosition(Vector2 position);
  /// To be called before contents are added or removed above the visible part, which then stays
  /// visible.
  void KeepFromEnd() { from_end_ = GetRange() - offset_; }
  /// Whether the contents fit into the window.
  bool ShowsAll() const { return GetRange() == Vector2(); }
  /// Of the contents, in units a second.
  Vector2 GetVelocity() const { return {-velocity_.X, velocity_.Y}; }

  // Called by the input module.

  bool CanScroll() const { return IsEnabled() && (is_horizontal_ || is_vertical_); }
  /// Called when a press begins; the contents stop gliding.
  void Hold() { velocity_ = {}; }
  bool IsDragged() const { return is_dragged_; }
  void BeginDrag(const PointerData& pointer);
  void Drag(const PointerData& pointer);
  void EndDrag() { is_dragged_ = false; }
  void TurnWheel(float delta);

 private:
  friend class UserInterface;

  static constexpr float ENDLESS = std::numeric_limits<float>::infinity();

  void OnEnable() override;
  void OnDisable() override;
  void OnCopied(const CopiedObjects&) override { is_dragged_ = false; }

  void SetAxes(bool is_horizontal, bool is_vertical);
  Ref<RectTransform> GetContent() const;
  /// How far the contents can scroll.
  Vector2 GetRange() const;
  void FitContent() const;
  void Step(float dt);
  void Show() const;

  // Called before and after the layout groups place their children. `dt`: real seconds.
  static void FitAll();
  static void StepAll(float dt);

  bool is_horizontal_ = true;
  bool is_vertical_ = true;
  /// How much larger than the window the contents may become. Kept while both directions are off.
  Vector2 more_room_ = {ENDLESS, ENDLESS};
  /// How far the contents have moved to the left and up.
  Vector2 offset_;
  Vector2 velocity_;  // Of `offset_`, per second.
  std::optional<Vector2> wanted_;
  std::optional<Vector2> from_end_;
  bool is_dragged_ = false;
  Vector2 drag_start_;   // The pointer on the viewport, at the start of the drag.
  Vector2 drag_offset_;  // `offset_` at the start of the drag.
  Vector2 last_offset_;
};

}  // namespace Pellix::inline Platform
