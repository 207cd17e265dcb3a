#pragma once

#include <vector>

#include "core/host/tickers.h"
#include "game/event_observers.h"
#include "screens/hud/widgets/damage_text_wrapper.h"
#include "screens/hud/widgets/rising_texts.h"

namespace Vantor {

struct BuffUpdateInfo;
class HudElements;

/// A number for each hit that the hero lands, with a word for the best; for each that he takes, a
/// flash and where it came from. What comes over others is named, too.
class HudDamageFeedback {
 public:
  explicit HudDamageFeedback(HudElements& elements);

  /// Degrees against the clock from straight ahead to whoever has shot, seen from above.
  static float GetHitIndicatorAngle(const Vector3& look, const Vector3& hit_direction);

 private:
  void HandleEntityDamage(const EntityDamagedEventInfo& hit);
  void ShowHitTaken(const EntityDamagedEventInfo& hit) const;
  void ShowNumber(const EntityDamagedEventInfo& hit);
  void ShowBuff(const BuffUpdateInfo& update);
  /// An idle one, or a new one.
  template <class T, class... Arguments>
  T& Take(std::vector<T>& texts, const Arguments&... arguments);

  HudElements& elements_;
  const DamageTextTunables tunables_;
  // Flying or idle.
  std::vector<DamageTextWrapper> numbers_;
  std::vector<CritTextWrapper> crits_;
  std::vector<BuffTextWrapper> buffs_;
  TrueFrameTicker frames_;
  EventObservers events_;
};

}  // namespace Vantor
