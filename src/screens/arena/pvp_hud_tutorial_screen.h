#pragma once

#include <functional>
#include <string>
#include <vector>

#include "screens/base/game_screen.h"
#include "screens/hud/hud_screen.h"
#include "ui/bindings/pvp_backdrop_elements.h"

namespace Vantor {

/// The arena's HUD without a battle, so that a tutorial can explain it before the first match. That
/// tutorial's script destroys the screen when it is done.
class PvPHudTutorialScreen final : public GameScreen<PvpBackdropElements> {
 public:
  /// `team`: the three heroes whom the player has chosen. `on_done` is called once, when the loaded
  /// screen is destroyed.
  PvPHudTutorialScreen(std::vector<std::string> team, std::function<void()> on_done);

 private:
  /// `OnGameScreenLoaded` announces the screen, when tutorials have something to point at.
  void OnScreenOpened() override {}
  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override;
  void OnVisibilityChanged() override;

  const std::vector<std::string> team_;
  Ref<HudScreen> hud_;
  std::function<void()> on_done_;
};

}  // namespace Vantor
