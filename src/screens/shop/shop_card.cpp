#include "screens/shop/shop_card.h"

#include <algorithm>
#include <utility>

#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/economy_sheets.h"
#include "content/string_id.h"
#include "core/host/service.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/currency_utils.h"
#include "ui/widgets/store_utils.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

using TarvoShared::StoreItem;

static void SetVisible(const Ref<IElement>& element, bool visible) {
  if (element) element->SetVisible(visible);
}

ShopCard::ShopCard(const ShopCardParts& parts, Offer offer, OnPurchase on_purchase)
    : parts_(parts), offer_(std::move(offer)), on_purchase_(std::move(on_purchase)) {
  parts_.BuyButton->OnClick = [this] { OnBuyClicked(); };
}

ShopCard::~ShopCard() {
  if (parts_.BuyButton) parts_.BuyButton->OnClick = nullptr;
}

void ShopCard::ShowHero(const TarvoShared::StoreBundle& bundle, ISpriteImage& image) {
  const std::string_view sprite = TarvoShared::View(bundle.LargeAsset);
  const std::string_view atlas = Service::GetContentDatabase().GetString(
      bundle.ItemUid, StoreBundlesColumnId::LargeAssetBundleName, "");
  if (sprite.empty() || atlas.empty()) return;
  hero_atlas_ = UIUtils::LoadFeaturedCharacterAtlas(
      atlas, [image = Ref(&image), sprite = std::string(sprite)] {
        if (image) UIUtils::SetSprite(sprite, *image);
      });
}

void ShopCard::Update(std::string_view refresh_time) {
  ShowTimeLeft();
  SetVisible(parts_.RefreshLabel, !refresh_time.empty());
  if (parts_.RefreshLabel) {
    parts_.RefreshLabel->SetText(
        Service::GetLang().Get(StringId::STORE_CARD_TIME_UNTIL_REFRESH, refresh_time));
  }

  is_sold_out_ = !StoreUtils::IsItemInStock(offer_.get(), false);
  const auto* item = dynamic_cast<const StoreItem*>(offer_.get());
  // What tokens pay for cannot be restocked for money.
  const bool is_gone = is_sold_out_ && (parts_.CodeProgress || !(item && item->CanRestock()));
  SetVisible(parts_.SoldElement, is_gone);
  SetVisible(parts_.BuyArea, !is_gone);
  if (parts_.CodeProgress) {
    ShowCodes();
  } else if (is_sold_out_ && !is_gone) {
    ShowCost(TarvoShared::ConstantUtils::Get(TarvoShared::GameConstants::STORE_RESTOCK_CURRENCY),
             PlayerMetaUtils::GetStoreItemScaledRestockCost(*item));
  } else {
    ShowCost(offer_->Currency, is_on_sale_ ? offer_->SalePrice : offer_->Price);
  }
}

void ShopCard::ShowTimeLeft() {
  int64_t left = PlayerMetaUtils::GetStorePurchasableTimeRemaining(*offer_, /*for_sale=*/true);
  is_on_sale_ = left >= 0;
  if (!is_on_sale_) left = PlayerMetaUtils::GetStorePurchasableTimeRemaining(*offer_, false);
  SetVisible(parts_.TimerElement, left >= 0);
  if (!parts_.TimerLabel || left < 0) return;
  const int seconds = static_cast<int>(std::min<int64_t>(left / 1000, INT32_MAX));
  parts_.TimerLabel->SetText(Service::GetLang().Get(StringId::STORE_CARD_TIME_REMAINING,
                                                    StringFormatUtils::FormatTimeLeft(seconds)));
}

void ShopCard::ShowCost(std::string_view currency, int32_t price) const {
  SetVisible(parts_.CostIconFrame,
             Service::GetContentDatabase().HasUid(SheetId::InventoryItems, currency));
  UIUtils::ShowCost(*parts_.BuyButton, *parts_.CostLabel, *parts_.CostIcon, currency, price);
}

void ShopCard::ShowCodes() {
  const int32_t cost = is_on_sale_ ? offer_->SalePrice : offer_->Price;
  const int32_t held = PlayerMetaUtils::GetInventoryQuantity(offer_->Currency);
  parts_.CodeProgress->SetFillAmount(UIUtils::GetShare(held, cost));
  parts_.CodeCount->SetText(Service::GetLang().Get(StringId::FRACTION_FORMAT, held, cost));
  is_code_eligible_ = !is_sold_out_ && held >= cost;
  parts_.BuyButton->SetEnabled(is_code_eligible_);
  SetVisible(parts_.Badge, is_code_eligible_);
}

void ShopCard::OnBuyClicked() const {
  ShopPurchaseEventData purchase;
  purchase.Set(offer_);
  purchase.IsRestockPurchase = is_sold_out_;
  // The purchase may rebuild the shelf, and end this card.
  const OnPurchase on_purchase = on_purchase_;
  on_purchase(purchase);
}

}  // namespace Vantor
