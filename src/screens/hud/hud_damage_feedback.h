#pragma once

#include <vector>

#include "core/host/tickers.h"
#include "game/event_observers.h"
#include "screens/hud/widgets/damage_text_wrapper.h"

namespace Vantor {

class HudElements;

/// A number for each hit that the hero lands; for each that he takes, a flash and where it came
/// from.
class HudDamageFeedback {
 public:
  explicit HudDamageFeedback(HudElements& elements);

  /// Degrees against the clock from straight ahead to whoever has shot, seen from above.
  static float GetHitIndicatorAngle(const Vector3& look, const Vector3& hit_direction);

 private:
  void HandleEntityDamage(const EntityDamagedEventInfo& hit);
  void ShowHitTaken(const EntityDamagedEventInfo& hit) const;
  void ShowNumber(const EntityDamagedEventInfo& hit);

  HudElements& elements_;
  const DamageTextTunables tunables_;
  /// Flying or idle.
  std::vector<DamageTextWrapper> numbers_;
  TrueFrameTicker frames_;
  EventObservers events_;
};

}  // namespace Vantor
