/*
 * Runs two popups that sell offers outside the main shop. One hosts a ShopTab for the money shelf,
 * builds it anew whenever the popup is shown and updates it every second. The other shows a single
 * item, which has to be set first, with a code price or an ordinary price and, for a chest, its
 * possible contents. Both close themselves before the purchase goes on to ShopPurchase, which does
 * the checking and paying.
 */
#include "screens/shop/shop_popups.h"

#include <algorithm>
#include <utility>

#include "platform/scenes/behaviour.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/loot_rules.h"
#include "player_model/rules/purchase_rules.h"
#include "screens/shop/shop_purchase.h"
#include "ui/widgets/item_client_utils.h"
#include "ui/widgets/store_utils.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

using TarvoShared::CurrencyType;
using TarvoShared::StoreItem;
namespace CurrencyUtils = TarvoShared::CurrencyUtils;
namespace GameConstants = TarvoShared::GameConstants;

ShopPopupScreen::ShopPopupScreen(CurrencyType currency) : currency_(currency) {
  // Keeps the effects on the cards in front of the popup's own canvas.
  requires_vfx_sorting_ = true;
  // Currencies other than energy and soft currency fall through to the gem title.
  SetPopupTitle(
      GetText(currency == CurrencyType::EnergyCurrency ? StringId::STORE_POPUP_VITAGEL_TITLE
              : currency == CurrencyType::SoftCurrency ? StringId::STORE_POPUP_CREDIT_TITLE
                                                       : StringId::STORE_POPUP_GEM_TITLE));
}

void ShopPopupScreen::OnVisibilityChanged() {
  tab_.reset();
  // The ticker must stop along with the tab, since its callback uses `tab_` without testing it.
  if (!IsVisible()) return seconds_.Stop();
  // ShopTab calls OnLeave before it starts a purchase, so the popup is already closing when
  // questions or messages about the purchase appear.
  tab_.emplace(TarvoShared::ConstantUtils::Get(GameConstants::STORE_POPUP_GEM_CURRENCY),
               GetElements().GetGrdStoreCardsListBox(), templates_,
               ShopTab::Options{.OnLeave = [this] { ClosePopup(); }});
  // Looks for an offer whose item uid equals the uid of the currency. If there is none, the
  // position stays as the tab has chosen it.
  tab_->ScrollToItem(CurrencyUtils::GetUid(currency_));
  // The empty text means that no refresh time is shown. The call is still needed each second,
  // since it also compares the cards with the current offers.
  seconds_.Start([this](int) { tab_->Update(""); });
}

void ShopItemInfoPopupScreen::Setup(const StoreItem& item) {
  // Keeps its own copy, so the popup doesn't depend on how long the caller's item lives.
  item_ = std::make_shared<StoreItem>(item);
  SetPopupTitle(StoreUtils::GetItemName(item));
  // A popup that is already open is redrawn at once. Otherwise OnVisibilityChanged draws the item
  // when the popup appears.
  if (IsInstantiated() && IsVisible()) ShowItem();
}

void ShopItemInfoPopupScreen::OnGameScreenLoaded() {
  const ShopCrateInfoElements& elements = GetElements();
  AddTemplateItemMapping(elements.GetBtnOpenTemplate().GetInstance(), "codeButton");
  AddTemplateItemMapping(elements.GetBtnBuyTemplate().GetInstance(), "currencyButton");
}

void ShopItemInfoPopupScreen::OnVisibilityChanged() {
  // Drops the running routine before the list is cleared, or it would go on adding items to the
  // emptied list.
  adding_ = {};
  GetElements().GetHlgRewardListBox().ClearItems(/*destroy=*/true);
  if (IsVisible() && item_) ShowItem();
}

void ShopItemInfoPopupScreen::ShowItem() {
  const ShopCrateInfoElements& elements = GetElements();
  const bool is_code = CurrencyUtils::GetType(item_->Currency) == CurrencyType::CodeCurrency;
  // Set before the prices are drawn, because ShowCodePrice reads it. OnPurchaseButtonClicked later
  // passes it on as the terms that the player has seen.
  is_restock_ = !StoreUtils::IsItemInStock(item_.get());
  elements.GetDescriptionLabel().SetText(StoreUtils::GetItemDescription(*item_));
  UIUtils::SetSprite(TarvoShared::View(item_->AssetName), elements.GetCrateImage());
  elements.GetBtnOpenTemplate().SetVisible(is_code);
  elements.GetBtnBuyTemplate().SetVisible(!is_code);
  elements.GetCodeProgressBarElement().SetVisible(is_code);
  is_code ? ShowCodePrice() : ShowPrice();
  ShowPossibleContents();
}

void ShopItemInfoPopupScreen::ShowCodePrice() {
  const ShopCrateInfoElements& elements = GetElements();
  const int32_t held = PlayerMetaUtils::GetInventoryQuantity(item_->Currency);
  const int32_t price = PlayerMetaUtils::GetOfferPrice(*item_).Amount;
  elements.GetCodeCountLabel().SetText(StringFormatUtils::FormatShare(held, price));
  elements.GetMtrCodeProgressImage().SetFillAmount(UIUtils::GetShare(held, price));
  SetUpButton(elements.GetBtnOpenTemplate(), GetText(StringId::STORE_BUY_CODE_CHEST), [this] {
    // With 3 of 10 codes the button is disabled, and with 10 it is enabled, but only while the
    // item is in stock: a sold out code item can't be restocked here.
    OnPurchaseButtonClicked();
  }).SetEnabled(held >= price && !is_restock_);
}

void ShopItemInfoPopupScreen::ShowPrice() {
  const TarvoShared::OfferPrice price = PlayerMetaUtils::GetOfferPrice(*item_);
  const auto slot = GetElements().GetBtnBuyTemplate();
  // The button starts with an empty text, since ShowCost is given the label and the icon to show
  // the price. Held money isn't compared here; ShopPurchase deals with a shortage after the click.
  IButton& button = SetUpButton(slot, "", [this] { OnPurchaseButtonClicked(); });
  UIUtils::ShowCost(button, slot.GetInstance().GetBtnLabel(), slot.GetInstance().GetIconImage(),
                    price.Currency, price.Amount);
}

void ShopItemInfoPopupScreen::ShowPossibleContents() {
  IListBox& list = GetElements().GetHlgRewardListBox();
  // Needed although OnVisibilityChanged clears the list too, since Setup can show another item
  // while the popup stays open.
  list.ClearItems(/*destroy=*/true);
  const bool is_crate = TarvoShared::RewardUtils::IsChestItem(item_->ItemUid);
  list.SetVisible(is_crate);
  if (!is_crate) return;
  std::vector<std::string> items =
      TarvoShared::RewardUtils::GetAllPossibleChestRewardItems(item_->ItemUid);
  if (items.empty()) return;
  // The first item is created on its own because its size is needed to work out how many fit into
  // the list.
  const TemplateRewardElements& first = AddItem(items.front());
  // The lower bound is 1 because the first item is already in the list. With 12 items and room for
  // 5, the loop adds four more, five are erased, and the other 7 are left to the routine.
  const int visible = std::clamp(
      UIUtils::GetVisibleHorizontalListBoxItemCount(first, first.GetRewardInfoElement(), list), 1,
      static_cast<int>(items.size()));
  for (int i = 1; i < visible; i++) AddItem(items[i]);
  list.ResetScrollPosition();
  items.erase(items.begin(), items.begin() + visible);
  adding_ =
      OwnedRoutine(Service::GetRoutineFactory().StartRoutine(AddItemsOverTime(std::move(items))));
}

TemplateRewardElements& ShopItemInfoPopupScreen::AddItem(std::string_view item) {
  TemplateRewardElements& reward = GetElements().GetHlgRewardListBox().CreateItem(item_template_);
  reward.GetRewardItemCountLabel().SetVisible(false);
  ItemClientUtils::SetItemSprites(reward, item);
  return reward;
}

// Takes the items by value, so that they live in the routine itself after ShowPossibleContents has
// returned.
Routine ShopItemInfoPopupScreen::AddItemsOverTime(std::vector<std::string> items) {
  for (const std::string& item : items) {
    co_await NextFrame();
    AddItem(item);
  }
}

void ShopItemInfoPopupScreen::OnPurchaseButtonClicked() {
  ShopPurchaseEventData purchase;
  // The event shares ownership of the item, so a later Setup with another item can't change what
  // is being bought.
  purchase.Set(item_);
  purchase.IsRestockPurchase = is_restock_;
  ClosePopup();
  ShopPurchase::OnPurchase(purchase);
}

}  // namespace Vantor
