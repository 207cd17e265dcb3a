/*
 * Fades by the clock: Start keeps both colours and the time, and Step mixes them by the share of
 * the duration that has passed.
 */
#include "platform/ui/color_fade.h"

#include <algorithm>

#include "platform/rendering/color32.h"
#include "platform/system/clock.h"

namespace Pellix::inline Platform {

void ColorFade::Set(const Color& color) {
  now_ = color;
  seconds_ = 0;
}

void ColorFade::Start(const Color& target, float seconds, bool ignores_time_scale) {
  if (!(seconds > 0)) return Set(target);
  from_ = now_;
  to_ = target;
  seconds_ = seconds;
  ignores_time_scale_ = ignores_time_scale;
  // Comes after the flag is set, since GetTime picks the clock by it.
  start_ = GetTime();
}

float ColorFade::GetTime() const {
  return ignores_time_scale_ ? Clock::GetRealTime() : Clock::GetScaledTime();
}

void ColorFade::Step() {
  // Needs a running fade, as `seconds_` is 0 otherwise; 0.5 seconds into a fade of 2 give 0.25.
  const float share = std::clamp((GetTime() - start_) / seconds_, 0.0F, 1.0F);
  if (share >= 1) return Set(to_);
  now_ = Mix(from_, to_, share);
}

}  // namespace Pellix::inline Platform
