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

/// The payload of `HudNotificationShown` and `HudNotificationCached`.
struct HudNotificationModel final : Object {
  bool HasIcon = false;
  bool IsRed = false;
  bool IsBlue = false;
  std::string StringId;
  /// For the text's placeholder; may be empty.
  std::string StringArg;
  /// If set, the text is shown as long as this returns true.
  std::function<bool()> IsTrue;
};

/// The payload of `HudDangerAlertProjectileWarned`.
struct ProjectileWarningInfo final : Object {
  ProjectileWarningInfo(Entity* target, uint32_t warning_id, Entity* source)
      : Target(target), WarningId(warning_id), Source(source) {}

  Entity* Target;
  /// Equals `ProjectileShot::WarningId` of the shot that the player is warned of.
  uint32_t WarningId;
  Entity* Source;
};

}  // namespace Vantor
