#pragma once

#include <functional>

#include "core/host/tickers.h"
#include "core/host/timers.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/battle_endvfx_elements.h"

namespace Vantor {

/// The banner after a battle: victory, defeat or draw, and a mission's stars. Afterwards it
/// covers the whole screen while the results are set up. It runs in real time.
class BattleEndVfxScreen final : public GameScreen<BattleEndvfxElements> {
 public:
  /// Fades the banner out. Calls back once, in a later frame, even if the banner isn't loaded.
  void PlayWipeInAnimation(std::function<void()> on_wipe_complete);

 private:
  static constexpr const char* ANIM_PARAM_STARS = "StarCount";
  static constexpr const char* ANIM_PARAM_WIPE_IN = "Finish";
  // Values of `ANIM_PARAM_STARS` in the arena, where the banner shows no stars.
  static constexpr int PVP_STAR_PARAM_LOSE = 4;
  static constexpr int PVP_STAR_PARAM_WIN = 5;

  void OnVisibilityChanged() override;
  void OnGameScreenUnloaded() override { effect_frames_.Stop(); }
  void PlayAnimation();

  TrueTimer wipe_timer_;
  /// Moves the banner's particles in real time, as the game's time may be slowed or stopped.
  TrueFrameTicker effect_frames_;
};

}  // namespace Vantor
