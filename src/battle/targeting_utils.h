#pragma once

#include "entities/entity.h"

namespace Vantor {

/// Who may be aimed at.
class TargetingUtils {
 public:
  /// Not characters on the bench, the dead, and who says so.
  static bool IsTargetValid(const Entity& entity);
};

}  // namespace Vantor
