#pragma once

#include <optional>
#include <string>

#include "core/host/tickers.h"
#include "screens/base/choice_popups.h"
#include "screens/base/game_screen.h"
#include "screens/hub/daily_rival_info_popup_screen.h"
#include "screens/hub/daily_rival_view.h"
#include "screens/hub/featured_character_view.h"
#include "screens/hub/front_page_offers.h"
#include "screens/hub/news_feed.h"
#include "screens/settings/account_details_popup_screen.h"
#include "screens/tasks/daily_login_rewards_popup_screen.h"
#include "ui/bindings/btn_template_main_nav_elements.h"
#include "ui/bindings/main_menu_elements.h"

namespace Vantor {

/// The hub: the player's profile, buttons to the other screens, and news.
class MainMenuScreen final : public GameScreen<MainMenuElements> {
 public:
  /// Asks the player for a name.
  void ShowAccountDetailsPopup() { account_details_popup_->SetupChangeNameScreen(); }

 private:
  void OnScreenOpened() override {}
  void OnGameScreenLoaded() override;
  /// The clock could still tick in this frame, when the lists are already empty.
  void OnGameScreenUnloaded() override { seconds_.Stop(); }
  void OnVisibilityChanged() override;
  void OnVisibleAndLayoutReady() override { AnnounceOpening(); }

  void AddButtons();
  void UpdateButtons() const;
  void UpdatePlayer() const;
  /// Logs the same error only once, not each second: invalid offers may stay invalid for long.
  void UpdateOffers(void (FrontPageOffers::*update)());
  /// Called once a second, since a new day can begin while the game is open.
  void GreetOnNewDay();
  void DisplayLoginRewards();
  void OpenDailyRivalPopup();

  TemplateLoader<BtnTemplateMainNavElements> button_template_{*this};
  TemplateLoader<TemplateNewspaperElements> newspaper_template_{*this};
  TemplateLoader<TemplatePaginationElements> page_template_{*this};
  TemplateLoader<TemplateMainmenuOfferElements> offer_template_{*this};
  Ref<AccountDetailsPopupScreen> account_details_popup_ =
      AddChildScreen(CreateScreen<AccountDetailsPopupScreen>());
  Ref<DailyLoginRewardsPopupScreen> login_rewards_popup_ =
      AddChildScreen(CreateScreen<DailyLoginRewardsPopupScreen>());
  Ref<DailyRivalInfoPopupScreen> rival_popup_ =
      AddChildScreen(CreateScreen<DailyRivalInfoPopupScreen>());
  Ref<ConfirmationPopupScreen> leave_game_popup_ =
      AddChildScreen(CreateScreen<ConfirmationPopupScreen>());
  std::optional<FeaturedCharacterView> featured_character_;
  std::optional<NewsFeed> news_;
  std::optional<DailyRivalView> rival_;
  std::optional<FrontPageOffers> offers_;
  /// The last error of `offers_`.
  std::string offers_error_;
  /// Whether the alliance has news that the player has not looked at.
  bool has_alliance_news_ = false;
  ViewClockTicker seconds_;
};

}  // namespace Vantor
