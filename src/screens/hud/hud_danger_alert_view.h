#pragma once

#include <cstdint>
#include <vector>

#include "core/host/timers.h"
#include "entities/entity.h"
#include "game/event_observers.h"

namespace Vantor {

class HudElements;
struct ProjectileCreateInfo;
class ProjectileEntity;

/// Warns the player to move, while something is lobbed at the hero or when a script asks for it.
class HudDangerAlertView {
 public:
  /// Seconds after the latest warning until the icon disappears in any case.
  static constexpr float MAX_TIME_PER_WARNING = 3;

  explicit HudDangerAlertView(HudElements& elements);
  HudDangerAlertView(const HudDangerAlertView&) = delete;
  HudDangerAlertView& operator=(const HudDangerAlertView&) = delete;
  ~HudDangerAlertView();

  /// 0 once the next id would be too large for scripts.
  uint32_t GetNextProjectileWarningId();

 private:
  /// Only the newest warning of each source is kept.
  struct Warning {
    uint32_t Id;
    EntityHandle Source;
  };

  void OnProjectileWarned(const Entity* target, uint32_t id, Entity* source);
  void OnProjectileCreated(const ProjectileCreateInfo& info);
  void OnMovementUpdated(const Entity& character);
  /// False if `source` had no warning.
  bool DropWarningOf(const Entity* source);
  void CheckIfDangerIconStillValid();
  void UpdateDangerProximityIcon(bool show);

  HudElements& elements_;
  /// Only compared, never dereferenced.
  std::vector<const ProjectileEntity*> danger_projectiles_;
  std::vector<Warning> warnings_;
  uint32_t last_warning_id_ = 0;
  ViewTimer time_out_;
  EventObservers events_;
};

}  // namespace Vantor
