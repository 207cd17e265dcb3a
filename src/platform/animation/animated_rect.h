#pragma once

#include "platform/animation/pose.h"
#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

class RectTransform;

/// An object on a canvas that an animator moves. It shares the object with anchors and with the
/// game: only what the clips change is touched, and place and size only by that much. So a screen
/// whose clips stand still costs its canvas nothing.
class AnimatedRect {
 public:
  explicit AnimatedRect(const Ref<RectTransform>& frame);

  /// The opacity is that of the object's canvas group or, without one, the tint of its graphic.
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
