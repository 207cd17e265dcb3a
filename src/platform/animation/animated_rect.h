#pragma once

#include "platform/animation/pose.h"
#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

class RectTransform;

/// An object on a canvas that an animator moves. Anchors and game code change the object too, so
/// this only touches what the clips change, and adds to position and size instead of setting them.
/// Clips that stand still cause no updates of the canvas.
class AnimatedRect {
 public:
  explicit AnimatedRect(const Ref<RectTransform>& frame);

  /// The opacity applies to the object's canvas group or, without one, to its graphic's tint.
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
