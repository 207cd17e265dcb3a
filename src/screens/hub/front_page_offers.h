#pragma once

#include <string_view>
#include <vector>

#include "player_meta/player_meta_utils.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/main_menu_elements.h"
#include "ui/bindings/template_mainmenu_offer_elements.h"
#include "ui/widgets/store_utils.h"

namespace Vantor {

/// The daily free crate, and offers of the shop.
class FrontPageOffers final : public ScreenSubView<MainMenuElements> {
 public:
  /// `offer_template` must outlive this.
  FrontPageOffers(GameScreen<MainMenuElements>& screen,
                  const TemplateLoader<TemplateMainmenuOfferElements>& offer_template)
      : ScreenSubView(screen), offer_template_(offer_template) {}

  /// Call this each time that the panel is shown.
  void PopulateOffers();
  /// Called once a second while the hub is visible: removes ended offers, and adds new ones.
  void UpdateTimers();

 private:
  void ShowTimes() const;
  void OnOfferButtonPressed(size_t index);
  void ShowChestRedeemScreen(std::string_view crate, const PlayerMetaUtils::Rewards& loot) const;

  const TemplateLoader<TemplateMainmenuOfferElements>& offer_template_;
  std::vector<Promotion> promotions_;
};

}  // namespace Vantor
