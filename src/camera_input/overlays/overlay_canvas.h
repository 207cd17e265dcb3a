#pragma once

#include <string_view>

#include "core/vantor.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/label.h"

namespace Vantor {

/// Shows texts for developers over everything else. It needs no content, and takes no touches.
class OverlayCanvas {
 public:
  explicit OverlayCanvas(std::string_view name);
  OverlayCanvas(const OverlayCanvas&) = delete;
  OverlayCanvas& operator=(const OverlayCanvas&) = delete;
  ~OverlayCanvas() { Destroy(canvas_); }

  /// `anchor`: a point of the screen and of the label, from (0, 0) to (1, 1). `position`: the
  /// label's point relative to the screen's. The screen is 800 units wide.
  Ref<Label> AddLabel(std::string_view name, Vector2 anchor, Vector2 position, Vector2 size);

 private:
  Ref<SceneObject> canvas_;
};

}  // namespace Vantor
