#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "core/host/tickers.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/battle_countdown_intro_elements.h"
#include "ui/bindings/character_countdown_elements.h"

namespace Vantor {

/// The countdown before an arena match, in real time.
class BattleCountdownIntroScreen final : public GameScreen<BattleCountdownIntroElements> {
 public:
  static constexpr float COUNTDOWN_TIME = 4;

  /// `on_close` is called once, when the countdown ends or can't be shown. It may destroy this.
  explicit BattleCountdownIntroScreen(std::function<void()> on_close)
      : on_close_(std::move(on_close)) {}

  /// Opens the screen in time for the countdown to end with the match's intro. If the intro is
  /// over, since this device has loaded for too long, calls `on_close` at once. `battle_time`:
  /// milliseconds on the battle's clock.
  void QueueCountdown(int32_t battle_time);

 private:
  void OnScreenOpened() override {
    is_awaited_ = true;
    AnnounceOpening();
  }
  /// If the screen can't be loaded, the match begins without it.
  void OnLoadFailed() override {
    if (is_awaited_) Finish();
  }
  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override;
  void OnVisibilityChanged() override;
  void ShowNow();
  void Finish();

  std::function<void()> on_close_;
  bool is_awaited_ = false;
  float time_left_ = COUNTDOWN_TIME;  // Seconds for which the countdown is shown.
  TrueTimer show_timer_;
  TrueTimer end_timer_;
};

/// After a hero's death, shows the next hero and counts down to his arrival. Closes by itself.
class DialogRespawnScreen final : public GameScreen<CharacterCountdownElements> {
 public:
  /// Call this after opening the screen. `ticks`: seconds of view time.
  void RunRespawnTimer(int32_t ticks);

 private:
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;
  void OnScreenClosed() override { respawn_timer_.Stop(); }
  void UpdateCharacters();

  std::string new_character_uid_;
  ViewTimer respawn_timer_;
  ViewFrameTicker frames_;
};

}  // namespace Vantor
