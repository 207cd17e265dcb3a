#pragma once

#include <vector>

#include "platform/math/vector.h"
#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

/// A finger, the mouse, or a key that presses a control.
struct PointerData {
  int Id = 0;
  /// Pixels of the screen, from its lower left corner.
  Vector2 Position;
};

/// The pointer's position in the plane of an object on a canvas, in the object's own units; NaN if
/// `Canvas::GetShownBy` is null.
Vector2 GetPointOn(const SceneObject& object, const PointerData& pointer);

/// The pixel of the screen at the middle of an object on a canvas; NaN if `Canvas::GetShownBy` is
/// null.
Vector2 GetMiddleOnScreen(const SceneObject& object);

struct RaycastResult {
  Ref<SceneObject> Object;
};

/// Finds the graphics at a point, and stores the selected control. Only the event system that has
/// been enabled for the longest time is used.
class EventSystem final : public CopyableComponent<EventSystem> {
 public:
  /// Null if none is enabled.
  static Ref<EventSystem> GetCurrent();

  /// The control pressed or set last; null if it is inactive, or after a press on no control.
  Ref<SceneObject> GetSelectedObject() const;
  /// Ends the edit of an input field that was selected before. Null selects nothing.
  void SetSelectedObject(const Ref<SceneObject>& object);

  /// How far a finger moves before it scrolls, in pixels.
  int GetDragThreshold() const { return drag_threshold_; }
  void SetDragThreshold(int pixels) { drag_threshold_ = pixels; }

  /// Replaces `results` by all touchable graphics at the pointer's position, the topmost first.
  void RaycastAll(const PointerData& pointer, std::vector<RaycastResult>& results) const;

 private:
  void OnEnable() override;
  void OnDisable() override;

  Ref<SceneObject> selected_;
  int drag_threshold_ = 10;
};

}  // namespace Pellix::inline Platform
