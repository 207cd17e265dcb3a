#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/host/tickers.h"
#include "player_model/rules/currency_utils.h"
#include "screens/base/popup_screen.h"
#include "screens/shop/shop_tab.h"
#include "ui/bindings/shop_crate_info_elements.h"
#include "ui/bindings/shop_popup_elements.h"

namespace Vantor {

/// The shelf that sells money, scrolled to the currency that the player needs.
class ShopPopupScreen final : public PopupScreen<ShopPopupElements> {
 public:
  explicit ShopPopupScreen(TarvoShared::CurrencyType currency);

 private:
  void OnGameScreenUnloaded() override { tab_.reset(); }
  void OnVisibilityChanged() override;

  const TarvoShared::CurrencyType currency_;
  ShopTemplates templates_{*this};
  std::optional<ShopTab> tab_;
  ViewClockTicker seconds_;
};

/// The description and price of an offered item and, for a crate, its possible contents.
class ShopItemInfoPopupScreen final : public PopupScreen<ShopCrateInfoElements> {
 public:
  /// Call this before the popup is opened.
  void Setup(const TarvoShared::StoreItem& item);

 private:
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;
  int GetPopupSize() const override { return PopupScreenConstants::ANIM_VALUE_SIZE_MEDIUM; }

  void ShowItem();
  void ShowCodePrice();
  void ShowPrice();
  void ShowPossibleContents();
  TemplateRewardElements& AddItem(std::string_view item);
  /// Adds the items that don't fit into the visible part of the list, one in each frame.
  Routine AddItemsOverTime(std::vector<std::string> items);
  void OnPurchaseButtonClicked();

  std::shared_ptr<const TarvoShared::StoreItem> item_;
  /// Whether the item is sold out, and must be restocked before it can be bought.
  bool is_restock_ = false;
  TemplateLoader<TemplateRewardElements> item_template_{*this};
  OwnedRoutine adding_;
};

}  // namespace Vantor
