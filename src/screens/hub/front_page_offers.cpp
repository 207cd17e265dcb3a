#include "screens/hub/front_page_offers.h"

#include <algorithm>
#include <utility>

#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/payloads/menu_payloads.h"
#include "player_model/rules/store_offers.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {
namespace {

constexpr std::string_view kIsReady = "isReady";
constexpr std::string_view kShowCollect = "ShowCollect";

constexpr int64_t kNoLimit = -1;

int64_t GetSecondsLeft(const Promotion& promotion) {
  const auto offer = promotion.GetOffer();
  if (!offer) return kNoLimit;
  const int64_t left =
      PlayerMetaUtils::GetStorePurchasableTimeRemaining(*offer, /*for_sale=*/false);
  return left < 0 ? kNoLimit : left / 1000;
}

}  // namespace

void FrontPageOffers::PopulateOffers() {
  promotions_ = PromotionUtils::GetFrontPagePromotions();
  IListBox& list = GetElements().GetOffersListBox();
  list.ClearItems(/*destroy=*/true);
  for (size_t i = 0; i < promotions_.size(); i++) {
    const Promotion& promotion = promotions_[i];
    const auto& item = list.CreateItem(offer_template_, true, promotion.DisplayText);
    if (promotion.AssetName.empty()) {
      Debug::LogWarningFormat("Unable to add image for offer {0}", i);
    } else {
      UIUtils::SetSprite(promotion.AssetName, item.GetOfferImage());
    }
    item.GetTitleLabel().SetText(GetText(promotion.DisplayText));
    item.GetAvailableLabel().SetText(GetText(StringId::NEXT_REWARD_AVAILABLE_IN));
    item.GetOfferLabel().SetText(
        GetText(promotion.IsDailyCrate() ? StringId::COLLECT : StringId::STORE));
    // The daily crate is highlighted, since it is free.
    item.GetMainmenuOfferButton().ToggleHighlight(promotion.IsDailyCrate());
    item.GetMainmenuOfferButton().SetAnimatorBool(kIsReady, promotion.IsCurrentlyAvailable);
    item.GetMainmenuOfferButton().OnClick = lifetime_.Bind([this, i] { OnOfferButtonPressed(i); });
  }
  ShowTimes();
}

void FrontPageOffers::ShowTimes() const {
  const IListBox& list = GetElements().GetOffersListBox();
  for (int i = 0; i < list.GetItemCount(); i++) {
    const Promotion& promotion = promotions_[i];
    const auto& item = *list.GetItem<TemplateMainmenuOfferElements>(i);
    const bool waits = !promotion.IsCurrentlyAvailable;
    const int64_t left = waits ? (promotion.NextAvailableTime - PlayerMetaUtils::GetTime()) / 1000
                               : GetSecondsLeft(promotion);
    if (left == kNoLimit) continue;
    (waits ? item.GetTimerLabel() : item.GetOfferLabel())
        .SetText(StringFormatUtils::FormatTimeLeft(static_cast<int>(left)));
  }
}

void FrontPageOffers::UpdateTimers() {
  std::vector<Promotion> current = PromotionUtils::GetFrontPagePromotions();
  if (!std::ranges::equal(current, promotions_, &Promotion::LooksLike)) return PopulateOffers();
  promotions_ = std::move(current);
  ShowTimes();
}

void FrontPageOffers::OnOfferButtonPressed(size_t index) {
  if (!promotions_[index].IsDailyCrate()) {
    return SendClientEvent(EventId::ShopDeepLinked, Boxed(Promotion(promotions_[index])));
  }
  // The crate may have become available since it was last shown.
  const Promotion crate = PromotionUtils::GetDailyCratePromotion();
  if (!crate.IsCurrentlyAvailable) return;
  const std::optional<PlayerMetaUtils::Rewards> loot = PlayerMetaUtils::TryClaimDailyCrate();
  // Empty if the crate's day has ended since the last tick.
  if (!loot || loot->empty()) return;

  promotions_[index] = PromotionUtils::GetDailyCratePromotion();
  IButton& button = GetElements()
                        .GetOffersListBox()
                        .GetItem<TemplateMainmenuOfferElements>(static_cast<int>(index))
                        ->GetMainmenuOfferButton();
  button.SetAnimatorBool(kIsReady, false);
  button.SetAnimatorTrigger(kShowCollect);
  ShowTimes();
  ShowChestRedeemScreen(std::get<DailyReward>(crate.Cookie).ItemUid, *loot);
}

void FrontPageOffers::ShowChestRedeemScreen(std::string_view crate,
                                            const PlayerMetaUtils::Rewards& loot) const {
  auto item = std::make_shared<TarvoShared::StorePurchasable>();
  item->ItemUid = crate;
  ChestRedeemEventInfo info;
  info.PurchasedItem = std::move(item);
  for (const TarvoShared::Loot& part : loot) {
    info.Loot.push_back(std::make_shared<const TarvoShared::Loot>(part));
  }
  SendClientEvent(EventId::ChestRedeemStarted, std::move(info));
}

}  // namespace Vantor
