#pragma once

#include <vector>

#include "core/host/tickers.h"
#include "game/event_observers.h"
#include "screens/hud/widgets/damage_text_wrapper.h"
#include "screens/hud/widgets/rising_texts.h"

namespace Vantor {

struct BuffUpdateInfo;
class HudElements;

/// Shows numbers for the hero's hits, and a word for headshots. When he takes damage, shows a flash
/// and the direction of the hit. Also names new buffs of other characters.
class HudDamageFeedback {
 public:
  explicit HudDamageFeedback(HudElements& elements);

  /// Degrees from straight ahead to the attacker, counter-clockwise as seen from above.
  static float GetHitIndicatorAngle(const Vector3& look, const Vector3& hit_direction);

 private:
  void HandleEntityDamage(const EntityDamagedEventInfo& hit);
  void ShowHitTaken(const EntityDamagedEventInfo& hit) const;
  void ShowNumber(const EntityDamagedEventInfo& hit);
  void ShowBuff(const BuffUpdateInfo& update);
  /// Returns an idle text, or a new one.
  template <class T, class... Arguments>
  T& Take(std::vector<T>& texts, const Arguments&... arguments);

  HudElements& elements_;
  const DamageTextTunables tunables_;
  // Texts that are flying, and idle ones for reuse.
  std::vector<DamageTextWrapper> numbers_;
  std::vector<CritTextWrapper> crits_;
  std::vector<BuffTextWrapper> buffs_;
  TrueFrameTicker frames_;
  EventObservers events_;
};

}  // namespace Vantor
