#pragma once

#include <string>

#include "screens/base/game_screen.h"
#include "ui/bindings/btn_template_main_nav_elements.h"
#include "ui/bindings/main_menu_elements.h"
#include "ui/widgets/atlas_manager.h"

namespace Vantor {

/// The hub: who the player is, the hero of the season, and the ways to all other screens.
class MainMenuScreen final : public GameScreen<MainMenuElements> {
 public:
  MainMenuScreen() { should_ignore_back_button_ = true; }

  /// Then the bar above stays away.
  bool IsShowingLoginRewardsPopup() const { return is_showing_login_rewards_; }

 private:
  void OnScreenOpened() override {}
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;
  void OnVisibleAndLayoutReady() override { AnnounceOpening(); }

  void AddButtons();
  void UpdateBadges() const;
  void UpdatePlayer() const;
  void LoadFeaturedCharacter();
  void RefreshFeaturedCharacter() const;

  TemplateLoader<BtnTemplateMainNavElements> button_template_{*this};
  /// Empty while no event runs.
  std::string arena_event_id_;
  AtlasHold featured_atlas_;
  bool is_showing_login_rewards_ = false;
};

}  // namespace Vantor
