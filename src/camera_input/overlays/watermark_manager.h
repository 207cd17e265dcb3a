#pragma once

#include "camera_input/overlays/overlay_canvas.h"

namespace Vantor {

/// Writes the player's id, the build and the time of this object's creation faintly across the
/// screen, so that a screenshot shows where it came from. To be created after the login.
class WatermarkManager {
 public:
  WatermarkManager();

 private:
  OverlayCanvas canvas_{"WatermarkCanvas"};
};

}  // namespace Vantor
