/*
 * Looks up texts and stock of shop offers, picks the shop tab to badge, and builds the promotions
 * of the front page. The stock checks take any offer and use `dynamic_cast` to find out what only
 * a `StoreItem` has, such as packs and restocking. For the front page, rows of the promotions
 * sheet are filtered by time, sorted, turned into `Promotion` values and added after the daily
 * crate until the limit is reached.
 */
#include "ui/widgets/store_utils.h"

#include <algorithm>
#include <utility>

#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/economy_sheets.h"
#include "content/string_id.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/currency_utils.h"
#include "player_model/rules/purchase_rules.h"
#include "player_model/rules/reward_times.h"
#include "player_model/tutorial_ids.h"
#include "shared_support/dates.h"
#include "ui/widgets/item_client_utils.h"

namespace Vantor {

namespace GameConstants = TarvoShared::GameConstants;
using TarvoShared::OptionalText;
using TarvoShared::StoreBundle;
using TarvoShared::ConstantUtils::Get;

namespace StoreUtils {

/// The localized text of an id in the content, where "0" stands for no text.
static std::string GetText(const OptionalText& id) {
  const std::string_view text = TarvoShared::View(id);
  return text.empty() || text == "0" ? "" : Service::GetLang().Get(text);
}

std::string GetItemFeaturedText(const StoreItem& item) { return GetText(item.Flag); }
std::string GetItemDescription(const StoreItem& item) { return GetText(item.DescriptionUid); }

std::string GetItemName(const StorePurchasable& offer) {
  // A bundle is named by its description id, any other offer by the id of the item that it sells.
  return GetText(dynamic_cast<const StoreBundle*>(&offer) ? offer.DescriptionUid : offer.ItemUid);
}

StoreItemType GetItemType(const StoreItem& item) {
  return EnumTable<StoreItemType>::Find(TarvoShared::View(item.ItemType))
      .value_or(StoreItemType::None);
}

bool IsItemIdABundle(std::string_view item_uid) {
  return Service::GetContentDatabase().HasUid(SheetId::StoreBundles, item_uid);
}

bool IsSameOffer(const StorePurchasable& a, const StorePurchasable& b) {
  // All three must match: the same item may be sold in several quantities, or at several
  // positions.
  return a.StoreIndex == b.StoreIndex && a.ItemUid == b.ItemUid && a.Quantity == b.Quantity;
}

bool IsItemInStock(const StorePurchasable* offer, bool check_pack) {
  if (!offer) return false;
  const auto* item = dynamic_cast<const StoreItem*>(offer);
  // A pack quantity below 1 counts as 1, and offers other than a `StoreItem` are checked for one
  // piece even with `check_pack`. A pack of 5 is in stock only if the check passes for 5 pieces.
  const int32_t count = check_pack && item ? std::max(item->PackQuantity, 1) : 1;
  return PlayerMetaUtils::IsStoreItemInStock(offer->StoreUid, offer->ItemUid, offer->Quantity,
                                             offer->StoreIndex, offer->Stock, count);
}

bool IsItemPermanentlySoldOut(const StorePurchasable& offer) {
  const auto* item = dynamic_cast<const StoreItem*>(&offer);
  // Only a `StoreItem` can be restocked here, so any other offer counts as gone for good once it
  // is out of stock.
  return !IsItemInStock(&offer) && !(item && item->CanRestock());
}

ShopTabType GetBadgedShopTab() {
  // Until this tutorial is completed, the badge stays on the chests, whatever the stock.
  if (!PlayerMetaUtils::HasCompletedTutorial(TutorialIds::STORE4_TUTORIAL_INTRO)) {
    return ShopTabType::Chests;
  }
  // True for an offer priced in a code currency that is in stock and that the player can pay for
  // now. The price comes from `GetOfferPrice`, not from a field of the item.
  const auto is_collected = [](const auto& item) {
    return TarvoShared::CurrencyUtils::GetType(item->Currency) ==
               TarvoShared::CurrencyType::CodeCurrency &&
           IsItemInStock(item.get()) &&
           PlayerMetaUtils::HasEnoughResources(item->Currency,
                                               PlayerMetaUtils::GetOfferPrice(*item).Amount);
  };
  // Chests take precedence over the featured tab, which gets the badge only if no chest qualifies
  // and its store has not been seen since its refresh.
  if (std::ranges::any_of(
          PlayerMetaUtils::GetStoreItems(Get(GameConstants::STORE_TAB_DEFAULT_CHEST)),
          is_collected)) {
    return ShopTabType::Chests;
  }
  const std::string_view featured = Get(GameConstants::STORE_TAB_DEFAULT_FEATURED);
  return PlayerMetaUtils::IsStoreSeenAfterRefresh(featured) ? ShopTabType::None
                                                            : ShopTabType::Featured;
}

}  // namespace StoreUtils

std::shared_ptr<const TarvoShared::StorePurchasable> Promotion::GetOffer() const {
  // `get_if` gives null when the variant holds another alternative, so the daily crate and an
  // empty `Cookie` fall through both checks to null.
  if (const auto* item = std::get_if<std::shared_ptr<TarvoShared::StoreItem>>(&Cookie)) {
    return *item;
  }
  const auto* bundle = std::get_if<std::shared_ptr<StoreBundle>>(&Cookie);
  return bundle ? *bundle : nullptr;
}

bool Promotion::LooksLike(const Promotion& other) const {
  // `Cookie` is left out, so two rows for different offers with the same text, picture and
  // availability count as duplicates.
  return DisplayText == other.DisplayText && AssetName == other.AssetName &&
         IsCurrentlyAvailable == other.IsCurrentlyAvailable;
}

namespace PromotionUtils {

namespace {

using Columns = StorePromotionsColumnId;

bool IsLive(const Row& promotion) {
  const int64_t now = PlayerMetaUtils::GetTime();
  // The start is inclusive and the end exclusive: of two promotions where one ends at the moment
  // the other starts, just the second is live at that moment.
  return promotion.GetBool(Columns::OfferPanel) &&
         Portway::SharedUtils::ParseEpoch(promotion.GetString(Columns::StartTime)) <= now &&
         now < Portway::SharedUtils::ParseEpoch(promotion.GetString(Columns::EndTime));
}

/// Empty if the bundle is sold out, or not for sale at the moment.
std::optional<Promotion> MakeBundlePromotion(const Row& row) {
  if (row.GetString(Columns::StoreUid, "").empty()) {
    Debug::LogWarningFormat("The promotion {0} lacks the store of its bundle", row.GetUid());
  }
  for (const auto& bundle :
       PlayerMetaUtils::GetAvailableStoreBundles(row.GetString(Columns::StoreUid, ""))) {
    if (bundle->ItemUid != row.GetString(Columns::BundleUid, "")) continue;
    // Ends the search, so the row yields no promotion. A bundle that the store does not list ends
    // the same way, after the loop.
    if (StoreUtils::IsItemPermanentlySoldOut(*bundle)) break;
    return Promotion{.DisplayText = std::string(Service::GetContentDatabase().GetString(
                         row.GetUid(), StoreBundlesColumnId::OfferPanelDescription, "")),
                     .AssetName = std::string(TarvoShared::View(bundle->SmallAsset)),
                     .Cookie = bundle};
  }
  return std::nullopt;
}

// Unlike a bundle, an item is promoted even if the shop does not have it: text and icon come from
// the row and the item id, and `Cookie` then stays empty.
Promotion MakeItemPromotion(const Row& row) {
  const std::string_view uid = row.GetString(Columns::ItemUid, "");
  Promotion promotion{.DisplayText = std::string(row.GetString(Columns::OfferPanelDescription, "")),
                      .AssetName = std::string(ItemClientUtils::GetItemIcon(uid))};
  for (const auto& item : PlayerMetaUtils::GetStoreItems(row.GetString(Columns::StoreUid, ""))) {
    // The quantity must match too, or a promotion for 50 pieces could lead to the offer for 10.
    if (item->ItemUid != uid || item->Quantity != row.GetInt(Columns::Quantity)) continue;
    promotion.Cookie = item;
    break;
  }
  return promotion;
}

}  // namespace

Promotion GetDailyCratePromotion() {
  constexpr std::string_view kReward = "reward_daily_crate";
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::Rewards, kReward);
  const std::string item(row.GetString(RewardsColumnId::ItemUid, ""));
  const double time_zone = PlayerMetaUtils::GetTimeZoneOffset();
  return {.DisplayText = StringId::DAILY_CRATE,
          .AssetName = std::string(ItemClientUtils::GetItemIcon(item)),
          .Cookie = DailyReward{std::string(kReward), item, row.GetInt(RewardsColumnId::Amount)},
          .IsCurrentlyAvailable = TarvoShared::RewardUtils::IsDailyCrateEligible(
              PlayerMetaUtils::GetPlayerLastDailyCrateRedeemedTimestamp(), time_zone),
          .NextAvailableTime = TarvoShared::RewardUtils::GetNextDailyCrateRewardTime(time_zone)};
}

std::vector<Promotion> GetFrontPagePromotions() {
  // Comes first, so that the crate's state and the time checks in `IsLive` work with the updated
  // time.
  PlayerMetaUtils::UpdateTime();
  std::vector<Promotion> promotions = {GetDailyCratePromotion()};
  std::vector<const Row*> live;
  for (const Row& row : Service::GetContentDatabase().GetRows(SheetId::StorePromotions)) {
    if (IsLive(row)) live.push_back(&row);
  }
  // Lower numbers come first, and rows with equal priority keep the order of the sheet.
  std::ranges::stable_sort(live, {},
                           [](const Row* row) { return row->GetInt(Columns::OfferPriority); });
  // The limit includes the crate: 4 leaves room for three more promotions. A negative value would
  // turn into a huge `size_t`, so it counts as 0; the crate is still shown then.
  const auto limit = static_cast<size_t>(std::max(Get(GameConstants::OFFER_COUNT_MIN), 0));
  for (const Row* row : live) {
    // Tested against the promotions added so far, so a sold-out or duplicate row takes no place
    // and the next one gets its chance.
    if (promotions.size() >= limit) break;
    std::optional<Promotion> promotion = row->GetString(Columns::BundleUid, "").empty()
                                             ? MakeItemPromotion(*row)
                                             : MakeBundlePromotion(*row);
    // Dereferences the optional, so it may only run after the check for a value in the condition
    // below.
    const auto is_alike = [&](const Promotion& other) { return other.LooksLike(*promotion); };
    if (promotion && std::ranges::none_of(promotions, is_alike)) {
      promotions.push_back(std::move(*promotion));
    }
  }
  return promotions;
}

}  // namespace PromotionUtils
}  // namespace Vantor
