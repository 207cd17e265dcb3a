/*
 * Fills a list with the cards of one store and keeps them in step with the player's offers. Update
 * compares the current offers with the cards: if they match, the cards are only updated, otherwise
 * all of them are rebuilt through Show. CreateCard picks the form of each card and joins it to its
 * offer, and clicks come back through OnBuyClicked to ShopPurchase. Featured items that share a
 * tag are stacked in holders, which point to cards owned by `cards_`, so both are cleared
 * together.
 */
#include "screens/shop/shop_tab.h"

#include <algorithm>
#include <cctype>
#include <utility>

#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/economy_sheets.h"
#include "content/string_id.h"
#include "core/utils/engine_utils.h"
#include "platform/scenes/behaviour.h"
#include "player_meta/player_meta_utils.h"
#include "screens/shop/shop_purchase.h"
#include "ui/widgets/store_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

using TarvoShared::StoreBundle;
using TarvoShared::StoreItem;
using TarvoShared::View;

namespace {

/// In the content, a digit after an effect's name chooses one of these sizes: "…_crate_small2".
constexpr Vector3 kVfxSizes[] = {{0.6F, 0.6F, 0.6F}, {0.7F, 0.7F, 0.7F}, {0.7F, 0.7F, 0.9F},
                                 {0.8F, 0.7F, 0.9F}, {1.2F, 1, 0.9F},    {1.2F, 1, 1}};

}  // namespace

ShopTab::ShopTab(std::string_view store, IListBox& list, const ShopTemplates& templates,
                 Options options)
    : store_(store), list_(&list), templates_(templates), options_(std::move(options)) {
  // Starts a pause of 0.6 seconds after a purchase, during which OnBuyClicked ignores clicks. The
  // timer's callback is empty, since only IsRunning is asked.
  events_.OnClient(EventId::ShopItemPurchased, [this] {
    constexpr float kPauseSeconds = 0.6F;
    pause_.Start(kPauseSeconds, [] {});
    Update(refresh_time_);
  });
  Show(GetOffers());
  // Started once the cards exist. OnBuyClicked asks it before it accepts a touch.
  reaction_time_.Start();
  // Scrolls to the first card whose badge is ready. A later ScrollToItem that finds its item
  // replaces this scroll.
  const auto badged = std::ranges::find_if(cards_, &ShopCard::IsBadgeReady);
  if (badged != cards_.end()) ScrollTo(**badged);
}

ShopTab::Offers ShopTab::GetOffers() const {
  Offers offers = TarvoShared::LookupAllPurchasable(*PlayerMetaUtils::GetPlayer(), store_);
  // An offer that was just bought stays visible.
  std::erase_if(offers, [&](const auto& offer) {
    // The result depends on the cards that are already shown. In the constructor there are none,
    // so each permanently sold out offer is dropped; later, one that still has a card is kept
    // until the tab is built anew.
    return StoreUtils::IsItemPermanentlySoldOut(*offer) &&
           std::ranges::none_of(cards_, [&](const auto& card) {
             return StoreUtils::IsSameOffer(*card->GetOffer(), *offer);
           });
  });
  return offers;
}

void ShopTab::Update(std::string_view refresh_time) {
  refresh_time_ = refresh_time;
  const Offers offers = GetOffers();
  // Offers are compared by position, so a changed order or number also leads to a rebuild.
  if (std::ranges::equal(offers, cards_, [](const auto& offer, const auto& card) {
        return StoreUtils::IsSameOffer(*offer, *card->GetOffer());
      })) {
    UpdateCards();
  } else {
    // Show resets the scroll position, so it has to be read before and restored afterwards.
    const Vector2 position = list_->GetScrollPosition();
    Show(offers);
    list_->ScrollTo(position.X, position.Y);
  }
}

void ShopTab::UpdateCards() const {
  for (const auto& card : cards_) card->Update(refresh_time_);
  // Stacked cards share the timer of their holder, which is set here once for the whole stack and
  // hidden if there is no time to show.
  for (const StackedCardHolder& holder : holders_) {
    holder.Elements->GetTimerElement().SetVisible(!refresh_time_.empty());
    holder.Elements->GetTimerLabel().SetText(
        Service::GetLang().Get(StringId::STORE_CARD_TIME_UNTIL_REFRESH, refresh_time_));
  }
}

void ShopTab::OnBuyClicked(const ShopPurchaseEventData& purchase) {
  if (pause_.IsRunning() || !reaction_time_.AcceptTouch()) return;
  // Copied out of `options_` first, because leaving can destroy this tab while the function is
  // still running: ShopPopupScreen closes itself here and drops its tab when it is hidden. No
  // member may be used after the call.
  if (const std::function<void()> leave = options_.OnLeave) leave();
  ShopPurchase::OnPurchase(purchase);
}

void ShopTab::Show(const Offers& offers) {
  Clear();
  // The cards keep the order of the offers, which the comparison in Update relies on.
  for (const auto& offer : offers) cards_.push_back(CreateCard(offer));
  UpdateCards();
  list_->SetVisible(!cards_.empty());
  // The notice stands in for the list, so it appears exactly when there are no cards.
  if (options_.RestockNotice) options_.RestockNotice->SetVisible(cards_.empty());
}

void ShopTab::Clear() {
  // A scroll that is still waiting would aim at elements destroyed below. The cards and holders go
  // before the list's items for the same reason, as they refer to them.
  scroll_ = {};
  cards_.clear();
  holders_.clear();
  if (!list_) return;
  list_->ClearItems(/*destroy=*/true);
  list_->ResetScrollPosition();
}

std::unique_ptr<ShopCard> ShopTab::CreateCard(
    const std::shared_ptr<TarvoShared::StorePurchasable>& offer) {
  // The index tells apart offers of the same item: "abc" at index 2 becomes "abc2".
  const std::string id = offer->ItemUid + std::to_string(offer->StoreIndex);
  const auto create = [&](IListBox & list, const auto& form) -> auto& {
    return list.CreateItem(form, /*add=*/true, id);
  };
  const auto wrap = [&](const ShopCardParts& parts) {
    return std::make_unique<ShopCard>(
        parts, offer, [this](const ShopPurchaseEventData& purchase) { OnBuyClicked(purchase); });
  };

  // Bundles are tested first and get the double card on featured and other shelves alike.
  if (const auto* bundle = dynamic_cast<const StoreBundle*>(offer.get())) {
    auto& form = create(*list_, templates_.DoubleCard);
    auto card = wrap(ShopCardForms::FillBundle(form, *bundle, templates_.BundleItem));
    card->ShowHero(*bundle, form.GetCharacterCharFullCharFullImage());
    return card;
  }
  const auto& item = dynamic_cast<const StoreItem&>(*offer);
  if (!options_.IsFeatured) {
    auto& form = create(*list_, templates_.TallCard);
    auto card = wrap(ShopCardForms::FillTall(form, offer, options_.OnDetails));
    AddVfx(item, *card, form.GetItemImage());
    return card;
  }
  const std::string_view tag = View(item.UiCardTag);
  // Without a tag of its own, a featured item gets a separate pack card. Other tags collect their
  // items in a shared holder.
  if (tag.empty() || tag == "default") {
    return wrap(ShopCardForms::FillPack(create(*list_, templates_.DatatapePackCard), item));
  }
  StackedCardHolder& holder = GetStackedCardHolder(tag);
  auto& form = create(holder.Elements->GetVlgItemListListBox(), templates_.DatatapeItem);
  auto card = wrap(ShopCardForms::FillItem(form, item));
  // A plain pointer, since the card itself goes to `cards_`. ScrollTo uses it to find the holder
  // of a card.
  holder.Cards.push_back(card.get());
  return card;
}

ShopTab::StackedCardHolder& ShopTab::GetStackedCardHolder(std::string_view tag) {
  for (StackedCardHolder& holder : holders_) {
    // A full holder is passed over, so a tag with more than MAX_NUM_CARDS items continues in
    // another holder under the same title.
    if (holder.Tag == tag && holder.Cards.size() < StackedCardHolder::MAX_NUM_CARDS) return holder;
  }
  auto& elements = list_->CreateItem(templates_.DatatapeCard);
  elements.GetItemLabel().SetText(Service::GetLang().Get(tag));
  return holders_.emplace_back(StackedCardHolder{std::string(tag), &elements});
}

void ShopTab::AddVfx(const StoreItem& item, ShopCard& card, IElement& picture) const {
  std::string_view name = View(item.UiVfxName);
  if (name.empty()) return;
  size_t size = 0;
  // The digit is cut off before the effect is looked up: "crate_small2" loads "crate_small" with
  // size 2, which is the second entry, 0.7 on each axis.
  if (name.back() >= '0' && name.back() <= '9') {
    size = name.back() - '0';
    name.remove_suffix(1);
  }
  card.Vfx = templates_.InstantiateVfx(name);
  // If no effect was created, the card simply stays without one.
  if (!card.Vfx) return;
  IElement& root = card.Vfx->GetElement(0);
  picture.AddChildElement(root);
  EngineUtils::ResetUIPosition(card.Vfx->GetRoot());
  // Sizes count from 1 and the table from 0. A name without a digit, or with 0 or a digit above 6,
  // keeps the effect's own scale.
  if (size > 0 && size <= std::size(kVfxSizes)) root.SetLocalScale(kVfxSizes[size - 1]);
}

void ShopTab::ScrollToItem(std::string_view item_uid) {
  const auto found = std::ranges::find_if(
      cards_, [&](const auto& card) { return card->GetOffer()->ItemUid == item_uid; });
  // An unknown uid changes nothing, so a scroll that was started before goes on.
  if (found != cards_.end()) ScrollTo(**found);
}

void ShopTab::ScrollTo(const ShopCard& card) {
  Ref<GeneratedElements> target = &card.GetItem();
  for (const StackedCardHolder& holder : holders_) {
    // A stacked card isn't an item of the main list, so the list scrolls to its holder instead.
    if (std::ranges::count(holder.Cards, &card) > 0) target = holder.Elements;
  }
  scroll_ = OwnedRoutine(Service::GetRoutineFactory().StartRoutine(ScrollToTarget(target)));
}

/// Waits a frame, since the list only knows positions after the layout.
Routine ShopTab::ScrollToTarget(Ref<GeneratedElements> target) const {
  co_await NextFrame();
  // Both are tested after the wait, because the list or the target may have gone during that
  // frame.
  if (list_ && target) list_->ScrollToItem(*target);
}

}  // namespace Vantor
