#pragma once

#include <functional>
#include <memory>

#include "screens/base/game_screen.h"
#include "ui/bindings/mission_intro_elements.h"

namespace Vantor {

struct MissionModel;

/// Shows what the player has to do in a mission, before the mission begins.
class MissionIntroScreen final : public GameScreen<MissionIntroElements> {
 public:
  // Real seconds after the screen has loaded.
  static constexpr float BUTTON_DELAY = 2;
  static constexpr float MULTIPLAYER_DELAY = 5;

  /// `on_close` may destroy this screen. `primary_mission` may be null. With `is_multiplayer` the
  /// screen has no button, and closes by itself.
  MissionIntroScreen(std::function<void()> on_close,
                     std::shared_ptr<const MissionModel> primary_mission, bool is_multiplayer);

  /// Ends the intro. Level scripts wait for the event that this sends.
  void OnDonePressed();

 private:
  void OnScreenOpened() override {
    is_awaited_ = true;
    AnnounceOpening();
  }
  /// If the screen can't be loaded, the battle begins without it.
  void OnLoadFailed() override {
    if (is_awaited_) OnDonePressed();
  }
  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override { delay_.Stop(); }
  void OnVisibilityChanged() override;
  void Reveal();

  std::function<void()> on_close_;
  const std::shared_ptr<const MissionModel> primary_mission_;
  const bool is_multiplayer_;
  bool is_awaited_ = false;
  TrueTimer delay_;
};

}  // namespace Vantor
