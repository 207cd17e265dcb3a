#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "core/vantor.h"
#include "platform/scenes/object.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

/// Goes with `HudNotificationShown` and `HudNotificationCached`.
struct HudNotificationModel final : Object {
  bool HasIcon = false;
  bool IsRed = false;
  bool IsBlue = false;
  std::string StringId;
  /// For the text's placeholder; may be empty.
  std::string StringArg;
  /// If there is one, the text is shown for as long as this says so.
  std::function<bool()> IsTrue;
};

/// Goes with `HudDangerAlertProjectileWarned`.
struct ProjectileWarningInfo final : Object {
  ProjectileWarningInfo(Entity* target, uint32_t warning_id, Entity* source)
      : Target(target), WarningId(warning_id), Source(source) {}

  Entity* Target;
  /// The shot that follows carries it too.
  uint32_t WarningId;
  Entity* Source;
};

}  // namespace Vantor
