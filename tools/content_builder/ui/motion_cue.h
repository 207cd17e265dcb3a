#pragma once

#include <string>
#include <vector>

#include "platform/animation/animator_controller.h"
#include "ui/layout.h"

namespace Vantor {

/// One of the conditions in the cell "When": "Show", "if ready", "if not ready", "size = 2",
/// "stars > 0" or "stars < 3".
struct MotionCue {
  /// Reads all conditions of a motion. Invalid ones are reported and left out.
  static std::vector<MotionCue> ReadAll(const LayoutMotion& motion);

  std::string Parameter;
  Pellix::ParameterType Type = Pellix::ParameterType::Trigger;
  Pellix::Comparison Sign = Pellix::Comparison::Is;
  float Value = 1;

  /// A value of the parameter for which the condition holds.
  float GetExample() const;
};

}  // namespace Vantor
