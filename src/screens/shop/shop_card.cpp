#include "screens/shop/shop_card.h"

#include <algorithm>
#include <utility>

#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/economy_sheets.h"
#include "content/string_id.h"
#include "core/host/service.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/purchase_rules.h"
#include "ui/widgets/store_utils.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

ShopCard::ShopCard(const ShopCardParts& parts, Offer offer, OnPurchase on_purchase)
    : parts_(parts), offer_(std::move(offer)), on_purchase_(std::move(on_purchase)) {
  parts_.GetBuyButton().OnClick = lifetime_.Bind([this] { OnBuyClicked(); });
}

void ShopCard::ShowHero(const TarvoShared::StoreBundle& bundle, ISpriteImage& image) {
  const std::string_view sprite = TarvoShared::View(bundle.LargeAsset);
  const std::string_view atlas = Service::GetContentDatabase().GetString(
      bundle.ItemUid, StoreBundlesColumnId::LargeAssetBundleName, "");
  if (sprite.empty() || atlas.empty()) return;
  hero_atlas_ = UIUtils::ShowWithAtlas(atlas, sprite, image);
}

void ShopCard::Update(std::string_view refresh_time) {
  ShowTimeLeft();
  if (parts_.RefreshLabel) {
    parts_.RefreshLabel->SetVisible(!refresh_time.empty());
    parts_.RefreshLabel->SetText(
        Service::GetLang().Get(StringId::STORE_CARD_TIME_UNTIL_REFRESH, refresh_time));
  }

  is_sold_out_ = !StoreUtils::IsItemInStock(offer_.get());
  // Offers paid with tokens can't be restocked for money.
  const bool is_gone =
      parts_.CodeCard ? is_sold_out_ : StoreUtils::IsItemPermanentlySoldOut(*offer_);
  parts_.SoldElement.SetVisible(is_gone);
  if (parts_.CodeCard) return ShowCodes(*parts_.CodeCard);
  parts_.PriceButton.SetVisible(!is_gone);
  if (!is_gone) ShowCost();
}

void ShopCard::ShowTimeLeft() const {
  if (!parts_.TimerElement) return;
  int64_t left = PlayerMetaUtils::GetStorePurchasableTimeRemaining(*offer_, /*for_sale=*/true);
  if (left < 0) left = PlayerMetaUtils::GetStorePurchasableTimeRemaining(*offer_, false);
  parts_.TimerElement->SetVisible(left >= 0);
  if (left < 0) return;
  const int seconds = static_cast<int>(std::min<int64_t>(left / 1000, INT32_MAX));
  parts_.TimerLabel->SetText(Service::GetLang().Get(StringId::STORE_CARD_TIME_REMAINING,
                                                    StringFormatUtils::FormatTimeLeft(seconds)));
}

void ShopCard::ShowCost() const {
  const TarvoShared::OfferPrice price = PlayerMetaUtils::GetOfferPrice(*offer_);
  const BtnTemplatePurchaseElements& button = parts_.PriceButton.GetInstance();
  button.GetIconElement().SetVisible(
      Service::GetContentDatabase().HasUid(SheetId::InventoryItems, price.Currency));
  UIUtils::ShowCost(button.GetPrimaryButton(), button.GetBtnLabel(), button.GetIconImage(),
                    price.Currency, price.Amount);
}

void ShopCard::ShowCodes(const TemplateStoreCardTallElements& card) {
  const int32_t cost = PlayerMetaUtils::GetOfferPrice(*offer_).Amount;
  const int32_t held = PlayerMetaUtils::GetInventoryQuantity(offer_->Currency);
  card.GetCodeBtnElement().SetVisible(!is_sold_out_);
  card.GetMtrCodeProgressImage().SetFillAmount(UIUtils::GetShare(held, cost));
  card.GetCodeCountLabel().SetText(StringFormatUtils::FormatShare(held, cost));
  is_code_eligible_ = !is_sold_out_ && held >= cost;
  card.GetCodeBtnButton().SetEnabled(is_code_eligible_);
  card.GetBadgeElement().SetVisible(is_code_eligible_);
}

void ShopCard::OnBuyClicked() const {
  ShopPurchaseEventData purchase;
  purchase.Set(offer_);
  purchase.IsRestockPurchase = is_sold_out_;
  // The purchase may rebuild the shelf, and destroy this card.
  const OnPurchase on_purchase = on_purchase_;
  on_purchase(purchase);
}

}  // namespace Vantor
