#pragma once

#include <functional>

#include "game/event_observers.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/main_menu_elements.h"

namespace Vantor {

/// The player and his rival of the day on the hub; at first, how yesterday has ended. A reward for
/// that is claimed with a click.
class DailyRivalView final : public ScreenSubView<MainMenuElements> {
 public:
  /// `on_click`: when there is nothing to claim.
  DailyRivalView(GameScreen<MainMenuElements>& screen, std::function<void()> on_click);

  void LoadView() override;
  void OnVisibilityChanged(bool is_visible);
  /// Once a second while it is visible.
  void UpdateTimeRemaining() const;

 private:
  // What the backend calls the end of a contest.
  static constexpr int VICTORY_STATUS_WON = 1;
  static constexpr int VICTORY_STATUS_TIED = 2;
  static constexpr int VICTORY_STATUS_LOST = 3;

  void Refresh();
  void ShowToday() const;
  void OnButtonClick();
  void UpdatePlayer() const;

  const std::function<void()> on_click_;
  bool should_claim_reward_ = false;
  bool should_show_loss_ = false;
  EventObservers events_;
};

}  // namespace Vantor
