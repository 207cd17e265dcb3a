/*
 * Turns button presses, settings, character screens and the shop into navigation events for
 * analytics. Four methods, called once by the constructor of `BILoggingManager`, register the
 * handlers; simple buttons and settings come from tables, while events with a payload have
 * handlers of their own. The fields have general names and are reused: `button_pressed` may hold
 * an item, a price or a setting, and `order` holds the player's level. Levels, balances and the
 * current screen are read when an event occurs, not when its handler is registered.
 */
#include "analytics/bi/bi_logging_manager.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/economy_sheets.h"
#include "core/collections/tuples.h"
#include "core/host/service.h"
#include "game/payloads/character_payloads.h"
#include "game/payloads/menu_payloads.h"
#include "platform/text/text.h"
#include "player_meta/campaign_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_meta/shop_tabs.h"
#include "player_model/rules/store_offers.h"
#include "ui/bindings/campaign_elements.h"
#include "ui/bindings/character_collection_elements.h"
#include "ui/bindings/character_details_elements.h"
#include "ui/bindings/main_menu_elements.h"
#include "ui/bindings/mission_details_elements.h"
#include "ui/bindings/mission_select_elements.h"
#include "ui/bindings/operations_elements.h"
#include "ui/bindings/pvp_lobby_elements.h"
#include "ui/bindings/shop_elements.h"
#include "ui/bindings/shop_popup_elements.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {
namespace {

/// An event with fixed fields, and perhaps the player's level. Null fields are left out.
struct NavigationRow {
  EventId Event;
  const char* Name;
  const char* Button;
  // From here on the fields are optional. A row that needs a later one but not an earlier one
  // passes null in between, as the login reward tabs do for `To`.
  const char* From = nullptr;
  const char* To = nullptr;
  const char* Module = nullptr;
  // Sent as `order`. In the table below, the rows of the navigation bar set it.
  bool HasLevel = false;
};

constexpr const char* kNavigation = "navigation_action";
constexpr const char* kBar = "navigation_action.navbar";
constexpr const char* kTasks = "navigation_action.tasks";

constexpr NavigationRow kRows[] = {
    {EventId::MainMenuSettingsButtonClicked, "navigation_action.settings", "open", "main_menu"},
    {EventId::DailyRivalPopupClicked, "navigation_action.daily_rival", "open", "main_menu"},

    {EventId::CampaignButtonClicked, kBar, "campaign", "main_menu", "campaign", "tap", true},
    {EventId::ArenaButtonClicked, kBar, "arena", "main_menu", "arena", "tap", true},
    {EventId::CollectionButtonClicked, kBar, "collection", "main_menu", "collection", "tap", true},
    {EventId::ShopButtonClicked, kBar, "store", "main_menu", "store", "tap", true},
    {EventId::OperationsButtonClicked, kBar, "operations", "main_menu", "operations", "tap", true},
    {EventId::AllianceButtonClicked, kBar, "alliance", "main_menu", "alliance", "tap", true},

    {EventId::OperationsTabDailySelected, kTasks, "tab_tasks", "tasks"},
    {EventId::OperationsTabPersistentSelected, kTasks, "tab_achievements", "tasks"},
    {EventId::LoginRewardsCalendarButtonClicked, kTasks, "daily_login", "tasks"},
    {EventId::LoginRewardsTabWeekSelected, kTasks, "7_day", "daily_login", nullptr, "daily_login"},
    {EventId::LoginRewardsTabMonthSelected, kTasks, "month", "daily_login", nullptr, "daily_login"},

    {EventId::ArenaLadderButtonClicked, kNavigation, "leaderboard", "arena", nullptr, "arena"},
    {EventId::ArenaLadderRewardsButtonClicked, kNavigation, "view_rewards", "leaderboard", nullptr,
     "arena"},
    {EventId::ArenaMilestonesButtonClicked, kNavigation, "milestones", "arena", nullptr, "arena"},
    {EventId::RateGamePresented, kNavigation, "display", "rate_me", nullptr, "rate_me"},
    {EventId::RateGameAccepted, kNavigation, "yes", "rate_me", nullptr, "rate_me"},
};

/// The screens that the player can come from: their asset names, and their names in events.
constexpr std::pair<std::string_view, const char*> kScreenWords[] = {
    {MainMenuElements::ASSET_NAME, "main_menu"},
    {CampaignElements::ASSET_NAME, "campaign"},
    {MissionSelectElements::ASSET_NAME, "mission_select"},
    {MissionDetailsElements::ASSET_NAME, "mission_details"},
    {PvpLobbyElements::ASSET_NAME, "arena"},
    {CharacterCollectionElements::ASSET_NAME, "character_collection"},
    {CharacterDetailsElements::ASSET_NAME, "character_details"},
    {OperationsElements::ASSET_NAME, "operations"},
    {ShopElements::ASSET_NAME, "store"},
    {ShopPopupElements::ASSET_NAME, "store_popup"},
};

const char* LookupUIContext() {
  // Screens that stay in front of the others are skipped, so that the answer is the screen the
  // player is working with.
  const Ref<IScreen> screen =
      Service::GetScreenManager().GetScreenInFront(/*ignore_always_in_front=*/true);
  // The two error words keep the event in the reports when no name can be given. A screen that
  // should appear under its own name needs a row in `kScreenWords`.
  if (!screen) return "error_null";
  for (const auto& [asset_name, word] : kScreenWords) {
    if (asset_name == screen->GetAssetName()) return word;
  }
  return "error_unknown";
}

/// The setting's new value as text. Empty for a payload without one.
std::string DescribeSetting(const Object* payload) {
  const auto say = [](bool is_on) { return is_on ? "on" : "off"; };
  // The payload's type decides the wording, as the settings send different ones. A null payload
  // fails each cast and ends as empty text.
  if (const auto* text = dynamic_cast<const Boxed<std::string>*>(payload)) return text->Value;
  if (const auto* flag = dynamic_cast<const Boxed<bool>*>(payload)) return say(flag->Value);
  // Volumes are reduced to whether there is sound: 0.3 becomes `on` and 0 becomes `off`.
  if (const auto* volume = dynamic_cast<const Boxed<float>*>(payload)) {
    return say(volume->Value > 0);
  }
  const auto* number = dynamic_cast<const Boxed<int32_t>*>(payload);
  return number ? std::to_string(number->Value) : "";
}

// The prefix is joined with the text from `DescribeSetting`, so muting the music is sent as
// `music_off`.
constexpr std::pair<EventId, const char*> kSettings[] = {
    {EventId::SettingsYAxisInvertChanged, "y_axis_invert_"},
    {EventId::SettingsAimSensitivityChanged, "aim_sens_"},
    {EventId::LocaleConfirmButtonClicked, "language_"},
    {EventId::SettingsRegionChanged, "regiion_"},  // Existing reports rely on this spelling.
    {EventId::SettingsMusicVolumeChanged, "music_"},
    {EventId::SettingsEffectsVolumeChanged, "sfx_"},
    {EventId::SettingsGraphicsQualityChanged, "graphics_"},
    {EventId::SettingsHapticCombatChanged, "haptic_combat_"},
    {EventId::SettingsHapticMatchmakingChanged, "haptic_matchmaking_"},
};

}  // namespace

void BILoggingManager::ObserveNavigation() {
  using PlayerMetaUtils::GetLevel;
  for (const NavigationRow& row : kRows) {
    // The reference to the row stays valid because `kRows` has static storage.
    Observe(row.Event, [this, &row] {
      AnalyticsPayload payload;
      payload.Add("button_pressed", row.Button);
      if (row.From) payload.Add("from_location", row.From);
      if (row.To) payload.Add("to_location", row.To);
      if (row.Module) payload.Add("module", row.Module);
      if (row.HasLevel) payload.Add("order", GetLevel());
      LogCustomEvent(row.Name, payload, /*replicate_to_splunk=*/false);
    });
  }
  // Both currency buttons send the same event, so the reports do not tell them apart.
  // `LookupUIContext` runs at the click and gives the screen on which it happened.
  for (const EventId id :
       {EventId::SoftCurrencyButtonClicked, EventId::HardCurrencyButtonClicked}) {
    Observe(id, [this] {
      LogCustomEvent("navigation_action.hud_store", {{"button_pressed", "currency_balance"},
                                                     {"from_location", LookupUIContext()},
                                                     {"to_location", "hud_store"},
                                                     {"module", "tap"},
                                                     {"order", GetLevel()}});
    });
  }
  // For a swipe, `Source` is the page that the player left. In the selection below it is the item
  // that was pressed, so it goes into `button_pressed`, and the location is fixed to the main
  // menu.
  Observe(EventId::NewspaperSwiped, [this](const NavigationCookie& cookie) {
    LogCustomEvent("navigation_action.newspaper",
                   {{"from_location", cookie.Source},
                    {"to_location", cookie.Destination},
                    {"module", "swipe"},
                    {"order", GetLevel()}},
                   /*replicate_to_splunk=*/false);
  });
  Observe(EventId::NewspaperSelected, [this](const NavigationCookie& cookie) {
    LogCustomEvent("navigation_action.newspaper",
                   {{"button_pressed", cookie.Source},
                    {"from_location", "main_menu"},
                    {"to_location", cookie.Destination},
                    {"module", "tap"},
                    {"order", GetLevel()}},
                   /*replicate_to_splunk=*/false);
  });

  using CampaignUtils::AdventureData;
  using TarvoShared::AdventureModel;
  Observe(EventId::MissionSelectButtonClicked, [this](const Boxed<AdventureModel>& adventure) {
    LogCustomEvent(kNavigation, {{"button_pressed", adventure.Value.Uid}, {"module", "adventures"}},
                   /*replicate_to_splunk=*/false);
  });
  Observe(EventId::MissionDetailsButtonClicked, [this](const Boxed<AdventureData>& data) {
    const AdventureModel& adventure = data.Value.Adventure;
    // The adventure may have no missions, or none with this number. Nothing is logged then.
    const auto* variants =
        adventure.Missions ? adventure.Missions->Find(data.Value.MissionNumber) : nullptr;
    if (!variants) return;
    // The hard variant is reported if it exists and the player has unlocked it; otherwise the
    // normal one is. `at` throws for a missing key, so a mission without an unlocked hard variant
    // must have a normal one.
    const auto hard = variants->find(MissionDifficulty::Hard);
    const bool is_hard =
        hard != variants->end() && PlayerMetaUtils::IsMissionUnlocked(hard->second);
    LogCustomEvent(
        kNavigation,
        {{"button_pressed", adventure.Uid},
         {"from_location", is_hard ? hard->second : variants->at(MissionDifficulty::Normal)},
         {"module", "adventures"}},
        /*replicate_to_splunk=*/false);
  });
  for (const auto& [id, button] :
       {std::pair{EventId::MissionPlayDenied, "play"}, {EventId::MissionSimDenied, "sim"}}) {
    // The list of pairs is gone after the loop, so the handler copies the pointer to the button's
    // name, a literal that lasts as long as the program. The reason is optional: without a text
    // payload the event is sent without `from_location`.
    Observe(id, [this, button = button](Object* reason) {
      AnalyticsPayload payload = {{"button_pressed", button}};
      const auto* text = dynamic_cast<const Boxed<std::string>*>(reason);
      if (text) payload.AddIfAny("from_location", text->Value);
      payload.Add("module", "pve_entry").Add("order", GetLevel());
      LogCustomEvent(kNavigation, payload);
    });
  }
}

void BILoggingManager::ObserveSettings() {
  for (const auto& [id, prefix] : kSettings) {
    // Takes the bare payload because its type differs between settings; `DescribeSetting` sorts
    // that out.
    Observe(id, [this, prefix = prefix](Object* value) {
      const std::string text = DescribeSetting(value);
      // Without a value there would be just the prefix, which says nothing, so the change is not
      // reported.
      if (text.empty()) return;
      LogCustomEvent(kNavigation,
                     {{"button_pressed", prefix + text},
                      {"from_location", "settings"},
                      {"module", "settings"}},
                     /*replicate_to_splunk=*/false);
    });
  }
}

void BILoggingManager::ObserveCharacterScreens() {
  constexpr const char* kCharacters = "navigation_action.characters";
  Observe(EventId::CharacterDetailsScreenOpened, [this](const CharacterCookie& character) {
    // Ownership is looked up when the screen opens, so the event shows whether the player was
    // viewing a character that was still locked.
    const bool is_owned = PlayerMetaUtils::GetCharacterDataIfUnlocked(character.Uid) != nullptr;
    LogCustomEvent(kCharacters,
                   {{"button_pressed", Service::GetContentDatabase().GetString(
                                           character.Uid, CharactersColumnId::Name, "")},
                    {"from_location", is_owned ? "unlocked" : "locked"},
                    {"order", PlayerMetaUtils::GetLevel()}},
                   /*replicate_to_splunk=*/false);
  });
  const struct {
    EventId Event;
    const char* Module;
    // False for the ability popup, which reports on opening, not on closing as the other two do;
    // `to_location` is left out for it.
    bool HasAction;
  } popups[] = {{EventId::CharacterRankUpPopupClosed, "rank_up", true},
                {EventId::CharacterLevelUpPopupClosed, "level_up", true},
                {EventId::CharacterAbilityUpgradePopupOpened, "ability", false}};
  for (const auto& popup : popups) {
    // `popups` is a local array, so each handler keeps a copy of its row. A reference, as used for
    // `kRows`, would dangle once this method returns.
    Observe(popup.Event, [this, popup](const CharacterCookie& character) {
      // The price takes the place of the button and the player's balance that of the location, so
      // the two can be compared in the reports.
      AnalyticsPayload payload = {{"button_pressed", character.Cost},
                                  {"from_location", character.Balance}};
      if (popup.HasAction) payload.Add("to_location", character.GetActionLogValue());
      payload.Add("module", popup.Module).Add("order", PlayerMetaUtils::GetLevel());
      LogCustomEvent(kCharacters, payload, /*replicate_to_splunk=*/false);
    });
  }
}

void BILoggingManager::ObserveShop() {
  constexpr const char* kStore = "navigation_action.store";
  for (const auto& [id, tab] : {std::pair{EventId::ShopTabFeaturedClicked, "featured"},
                                {EventId::ShopTabCratesClicked, "chests"},
                                {EventId::ShopTabCurrencyClicked, "currency"}}) {
    // `tab` is the fixed word for the tab that was clicked, while the destination is the store id
    // derived from the payload. Crates are reported as `chests`.
    Observe(id, [this, tab = tab](const Boxed<ShopTabType>& opened) {
      LogCustomEvent("navigation_action.store.navbar", {{"button_pressed", tab},
                                                        {"from_location", "store"},
                                                        {"to_location", GetStoreUid(opened.Value)},
                                                        {"module", "tap"},
                                                        {"order", PlayerMetaUtils::GetLevel()}});
    });
  }
  Observe(EventId::ShopItemPurchaseSingleButtonClicked,
          [this](const Boxed<TarvoShared::StoreItem>& bought) {
            const TarvoShared::StoreItem& item = bought.Value;
            // The content's item type decides the layout of the event. An item without a type
            // compares unequal and is reported like an ordinary item.
            const bool is_currency =
                Service::GetContentDatabase().GetString(item.ItemUid, InventoryItemsColumnId::Type,
                                                        "") == "Currency";
            AnalyticsPayload payload;
            if (is_currency) {
              // Currency is reported with the screen where it was bought and with its amount, so
              // that packs of one currency stay distinct: 500 of `item_cur_hard` give
              // `item_cur_hard_500`. The destination is the currency itself.
              payload.Add("from_location", LookupUIContext())
                  .Add("button_pressed", Format("{0}_{1}", item.ItemUid, item.Quantity))
                  .Add("to_location", item.ItemUid);
            } else {
              // Other items name the store that they came from and carry neither quantity nor
              // destination.
              payload.Add("from_location", item.StoreUid).Add("button_pressed", item.ItemUid);
            }
            payload.Add("module", "tap").Add("order", PlayerMetaUtils::GetLevel());
            LogCustomEvent(kStore, payload);
          });
  Observe(EventId::ShopItemPurchaseBundleButtonClicked,
          [this](const Boxed<TarvoShared::StoreBundle>& bundle) {
            // A bundle is reported like an ordinary item, by its own id and its store; what it
            // contains is not listed. As with single purchases, the event also goes to the log.
            LogCustomEvent(kStore, {{"button_pressed", bundle.Value.ItemUid},
                                    {"from_location", bundle.Value.StoreUid},
                                    {"module", "tap"},
                                    {"order", PlayerMetaUtils::GetLevel()}});
          });
}

}  // namespace Vantor
