#pragma once

#include <functional>

#include "game/event_observers.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/main_menu_elements.h"

namespace Vantor {

/// Shows the player and his daily rival on the hub, but first the result of the last contest. A
/// click then claims the reward, if there is one.
class DailyRivalView final : public ScreenSubView<MainMenuElements> {
 public:
  /// `on_click` is called for clicks on the panel while it shows no reward to claim.
  DailyRivalView(GameScreen<MainMenuElements>& screen, std::function<void()> on_click);

  void LoadView() override;
  void OnVisibilityChanged(bool is_visible);
  /// Call this once a second while the panel is visible.
  void UpdateTimeRemaining() const;

 private:
  /// The backend's status for a defeat, or for a draw without any wins.
  static constexpr int VICTORY_STATUS_LOST = 3;

  /// The panel's contents: the result of the last contest, or today's rival.
  enum class Side { Today, Won, Lost };

  void Refresh();
  void ShowToday() const;
  void Turn(Side side);
  void OnButtonClick();
  void UpdatePlayer() const;

  const std::function<void()> on_click_;
  Side shown_ = Side::Today;
  /// Shown when the panel opens next. A defeat is shown once.
  Side next_ = Side::Today;
  EventObservers events_;
};

}  // namespace Vantor
