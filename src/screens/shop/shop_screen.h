#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/host/tickers.h"
#include "game/payloads/menu_payloads.h"
#include "screens/base/game_screen.h"
#include "screens/shop/shop_tab.h"
#include "ui/bindings/shop_elements.h"
#include "ui/bindings/template_tab_elements.h"
#include "ui/widgets/radio_group.h"
#include "ui/widgets/store_utils.h"

namespace Vantor {

/// The shop, one shelf at a time. Only the open shelf has cards, and only while the screen is
/// visible.
class ShopScreen final : public GameScreen<ShopElements> {
 public:
  ShopScreen();

  /// Can also be called before the screen is opened. `None` opens the first tab.
  void OpenTab(ShopTabType type);
  /// Opens the shelf of the promoted offer, and scrolls to its card.
  void DeepLink(const Promotion& promotion);

 private:
  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override { tab_.reset(); }
  void OnVisibilityChanged() override;

  void AddTab(ShopTabType type, std::string_view name_id);
  void ShowTab();
  /// Refreshes the open shelf if it is due, or all due shelves while the shop is closed.
  void OnSecond();
  void RefreshIfDue(std::string_view store);
  void UpdateRefreshTimer();

  ShopTemplates templates_{*this};
  TemplateLoader<TemplateTabElements> tab_template_{*this};
  RadioGroup<ShopTabType> tabs_;
  ShopTabType current_tab_type_ = ShopTabType::Featured;
  std::optional<ShopTab> tab_;
  std::string promoted_item_;
  ViewClockTicker seconds_;
};

}  // namespace Vantor
