#pragma once

#include "platform/animation/pose.h"
#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

class RectTransform;

/// An object on a canvas that an animator moves. Anchors and game code can also move and resize the
/// object, so the animation's offsets are added to its present position and size. Values that the
/// animation doesn't change aren't set again, since that would needlessly update the canvas.
class AnimatedRect {
 public:
  explicit AnimatedRect(const Ref<RectTransform>& frame);

  /// Applies `displacement` to the object. The opacity is set on the object's canvas group or,
  /// without one, on its graphic.
  void Show(const Displacement& displacement);
  void Repoint(const CopiedObjects& copies);

 private:
  Ref<RectTransform> frame_;
  Quaternion rotation_;  // At rest.
  Vector3 scale_;
  bool is_active_;
  Displacement shown_;
};

}  // namespace Pellix::inline Platform
