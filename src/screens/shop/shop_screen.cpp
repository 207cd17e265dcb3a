/*
 * Runs the shop screen, which shows one store at a time through a ShopTab and keeps the stores
 * refreshed. Tab buttons and deep links go through OpenTab, which remembers the choice and
 * rebuilds the tab if the screen is visible. A ticker calls OnSecond, which refreshes the stores
 * that are due and then passes the remaining time on to the open tab. Whether `tab_` exists
 * decides between refreshing one store and refreshing all of them.
 */
#include "screens/shop/shop_screen.h"

#include <utility>

#include "analytics/analytics.h"
#include "backend/client/connection/tarvo_client.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/schema/sheet_id.h"
#include "core/collections/tuples.h"
#include "player_meta/player_meta_utils.h"
#include "player_meta/shop_tabs.h"
#include "player_model/rules/store_refresh.h"
#include "ui/widgets/string_format_utils.h"

namespace Vantor {

using TarvoShared::GetRefreshInterval;

/// Indexed by `ShopTabType`.
static constexpr EventId kTabClicked[] = {EventId::ShopTabFeaturedClicked,
                                          EventId::ShopTabCratesClicked,
                                          EventId::ShopTabCurrencyClicked};

ShopScreen::ShopScreen()
    : tabs_(
          [this](ShopTabType type) {
            // The new tab is opened before the click is announced, so listeners find the shop
            // already switched.
            OpenTab(type);
            SendClientEvent(kTabClicked[static_cast<size_t>(type)], Boxed(type));
          },
          /*use_pressed_state=*/true) {
  // Started in the constructor rather than when the screen opens, since OnSecond also has work to
  // do while the shop is closed.
  seconds_.Start([this](int) { OnSecond(); });
}

void ShopScreen::OnGameScreenLoaded() {
  AddTab(ShopTabType::Featured, StringId::STORE_TAB_FEATURED);
  AddTab(ShopTabType::Chests, StringId::STORE_TAB_CHESTS);
  AddTab(ShopTabType::Currency, StringId::STORE_TAB_CURRENCY);
  GetElements().GetRestockLabel().SetText(GetText(StringId::STORE_RESTOCKS_IN));
  // A tab may show another store from now on.
  events_.OnClient(EventId::TutorialCompleted, [this] { OpenTab(current_tab_type_); });
}

void ShopScreen::AddTab(ShopTabType type, std::string_view name_id) {
  const TemplateTabElements& tab =
      GetElements().GetTabsListBox().CreateItem(tab_template_, /*add=*/true, GetText(name_id));
  tab.GetTabLabel().SetText(GetText(name_id));
  tab.GetBadgeImage().SetVisible(false);
  tabs_.AddRadioButton(tab.GetTabTemplateButton(), type);
}

// The tab is destroyed on closing, which also makes OnSecond turn to all the stores instead of the
// open one.
void ShopScreen::OnVisibilityChanged() {
  if (IsVisible()) {
    ShowTab();
    Analytics::EndRegionDelayed(ProfilerRegionId::ShopLoad);
  } else {
    tab_.reset();
  }
}

void ShopScreen::OpenTab(ShopTabType type) {
  // The choice is stored even while the screen is closed. OnVisibilityChanged then shows it
  // through ShowTab.
  current_tab_type_ = type == ShopTabType::None ? ShopTabType::Featured : type;
  if (IsInstantiated() && IsVisible()) ShowTab();
}

void ShopScreen::DeepLink(const Promotion& promotion) {
  const auto offer = promotion.GetOffer();
  // Must be set before OpenTab, since ShowTab may run within that call and use it up.
  promoted_item_ = offer ? offer->ItemUid : "";
  ShopTabType tab = ShopTabType::Featured;
  // Featured isn't tested because it is the starting value. It also remains if there is no offer
  // or if the offer's store belongs to neither of these tabs.
  for (const ShopTabType type : {ShopTabType::Chests, ShopTabType::Currency}) {
    if (offer && offer->StoreUid == GetStoreUid(type)) tab = type;
  }
  OpenTab(tab);
}

void ShopScreen::ShowTab() {
  const ShopElements& elements = GetElements();
  const std::string_view store = GetStoreUid(current_tab_type_);
  tabs_.ToggleButton(current_tab_type_);
  // All tabs share one list, so the old tab must clear it first.
  tab_.reset();
  tab_.emplace(store, elements.GetGrdStoreCardsListBox(), templates_,
               ShopTab::Options{.IsFeatured = current_tab_type_ == ShopTabType::Featured,
                                .RestockNotice = &elements.GetRestockElement(),
                                .OnDetails = [](const TarvoShared::StoreItem& item) {
                                  SendClientEvent(EventId::ShopItemInfoClicked, Boxed(item));
                                }});
  // The exchange empties `promoted_item_`, so the scrolling happens once and not again each time a
  // tab is opened.
  tab_->ScrollToItem(std::exchange(promoted_item_, {}));
  // Called directly so that the refresh and the remaining time don't wait for the next tick. It
  // needs the tab created above.
  OnSecond();
  // Only stores with a refresh interval are marked, and only if they aren't marked yet.
  if (GetRefreshInterval(store) > 0 && !PlayerMetaUtils::IsStoreSeenAfterRefresh(store)) {
    PlayerMetaUtils::MarkStoreAsSeenAfterRefresh(store);
  }
}

void ShopScreen::OnSecond() {
  // The ticker runs from construction on, so it can fire before there is a player.
  if (!PlayerMetaUtils::HasPlayer()) return;
  PlayerMetaUtils::UpdateTime();
  if (tab_) {
    RefreshIfDue(tab_->GetStoreUid());
  } else {
    // While the shop is closed, all due shelves are refreshed, so that badges announce new offers.
    for (const Row& store : Service::GetContentDatabase().GetRows(SheetId::Stores)) {
      RefreshIfDue(store.GetUid());
    }
  }
  UpdateRefreshTimer();
}

void ShopScreen::RefreshIfDue(std::string_view store) {
  const int64_t interval = GetRefreshInterval(store);
  // A store with no interval never refreshes. With 12 seconds left nothing happens yet, and at 0
  // the store is due. While the client is blocked, a due store is skipped and tried again on a
  // later tick.
  if (interval <= 0 || PlayerMetaUtils::GetStoreRefreshSecondsRemaining(store, interval) > 0 ||
      TarvoClient::GetInstance()->IsBlocked()) {
    return;
  }
  // A refresh in front of the player counts as seen. One that happens while the shop is closed
  // stays unseen until ShowTab marks it.
  PlayerMetaUtils::UpdateStoreAutoRefresh(store, /*is_seen=*/IsVisible());
}

void ShopScreen::UpdateRefreshTimer() {
  if (!tab_) return;
  const int64_t interval = GetRefreshInterval(tab_->GetStoreUid());
  // Stays empty for a store that doesn't refresh, and ShopTab hides the timers of its stacked
  // cards for an empty time.
  std::string time;
  if (interval > 0) {
    time = StringFormatUtils::FormatTimeLeft(static_cast<int>(
        PlayerMetaUtils::GetStoreRefreshSecondsRemaining(tab_->GetStoreUid(), interval)));
  }
  GetElements().GetRestockTimerLabel().SetText(time);
  // Runs after RefreshIfDue in the same tick, so that a refreshed store gets its new cards at
  // once.
  tab_->Update(time);
}

}  // namespace Vantor
