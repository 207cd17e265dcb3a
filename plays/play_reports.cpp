// Checks that the reports for analytics arrive during a tour through the game, and at which hours
// reminders are scheduled.

#include <gtest/gtest.h>

#include <set>

#include "analytics/bi/bi_logging_manager.h"
#include "analytics/kpi_catalogue.h"
#include "analytics/memory_warnings.h"
#include "analytics/vantor_profiler.h"
#include "content/configs/pref_constants.h"
#include "content/records/notification.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "platform/device/plugin_activity.h"
#include "platform/device/plugin_receiver.h"
#include "platform/input/key_code.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"
#include "platform/system/preferences.h"
#include "player_meta/player_meta_utils.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

constexpr const char* kKpiNames[] = {
#define KPI(name, ...) #name,
#include "analytics/kpi_list.inc"
#undef KPI
};

const std::set<std::string> kMissing = {
    // These are only for phones.
    "PushNotificationsEnabled",
    "PushNotificationReceived",
    "PushNotificationViewed",
    "LocalNotificationViewed",
    "SettingsHapticCombatChanged",
    "SettingsHapticMatchmakingChanged",
    // There is only one region to choose.
    "SettingsRegionChanged",
    // The tutorial is disabled here.
    "TutorialStepCompleted",
    "EventCountFueStepCompletedLogObject",
    // This needs a lost connection, as in play_arena.
    "BattleLocalPlayerDisconnected",
    // The game does not measure the latency during a search; play_arena_lobby tests both warnings.
    "NetworkPingWarning1Displayed",
    "NetworkPingWarning2Displayed",
    // This needs files that aren't downloaded yet, as in play_downloads.
    "EventCountBackgroundDownloadMissLogObject",
    // The game never sends these.
    "EventCountClientDesyncLogObject",
    "EventCountClientErrorLogObject",
    "LoadTimeCharacterUnlockLogObject",
    "NetworkBandwidthRelayMaxLogObject",
    "NetworkBandwidthRelayMeanLogObject",
};

/// Records the reports during the player's tour.
class Reports {
 public:
  explicit Reports(ScriptedPlayer& player) : player_(player) {}

  /// To be called after each start of the game, which resets its reports.
  void Listen() {
    player_.WaitFor("the content", [this] { return player_.HasLogged("LoggingStartupTask took"); });
    // The game's own manager can't be accessed, so a second one receives the same events.
    events_ = std::make_unique<BILoggingManager>();
    if (Preferences::Has(PrefConstants::PREF_RESET_QUALITY_SETTINGS)) {
      player_.Click("ui_generic_alert/btn_no");
    }
    player_.WaitForStart();
  }
  /// To be called before the game ends.
  void Collect() {
    for (const ProfilerRegionId id : EnumTable<ProfilerRegionId>::GetValues()) {
      const ProfilerRegion* region = GameService::Get().Profiler->FindRegionById(id);
      if (region && region->EndSec) regions_.insert(id);
    }
    const std::set<EventId>& untold = events_->GetUnreportedEvents();
    if (untold_) {
      std::erase_if(*untold_, [&](EventId id) { return !untold.contains(id); });
    } else {
      untold_ = untold;
    }
    events_.reset();
  }
  std::set<std::string> ListMissing() const {
    std::set<std::string> missing;
    for (const ProfilerRegionId id : EnumTable<ProfilerRegionId>::GetValues()) {
      if (id != ProfilerRegionId::Invalid && !regions_.contains(id)) {
        missing.insert(EnumTable<ProfilerRegionId>::GetName(id));
      }
    }
    const std::string log = player_.GetServices().GetLog();
    for (size_t kpi = 0; kpi < std::size(kKpiNames); kpi++) {
      const std::string& metric = GetKpiDefinition(static_cast<KpiId>(kpi)).Metric;
      const std::string trace = metric.empty() ? "\"DqsFps\"" : "\"Metric\":\"" + metric + "\"";
      if (log.find(trace) == std::string::npos) missing.insert(kKpiNames[kpi]);
    }
    for (const EventId id : *untold_) missing.insert(EnumTable<EventId>::GetName(id));
    return missing;
  }

 private:
  ScriptedPlayer& player_;
  std::set<ProfilerRegionId> regions_;
  std::optional<std::set<EventId>> untold_;
  std::unique_ptr<BILoggingManager> events_;
};

void GoHome(ScriptedPlayer& player) { player.Click("ui_dialog_nav_top/HomeButton"); }

void ClosePopup(ScriptedPlayer& player) { player.Click("ui_template_popup/CloseButton"); }

void BeGreeted(ScriptedPlayer& player) {
  player.Click("ui_login_rewards/CalButton");
  player.Click("ui_login_reward_calendar/BtnSevenDayTemplate");
  player.Click("ui_login_reward_calendar/BtnMonthTemplate");
  player.Click("ui_dialog_nav_top/BackButton");
}

void ReadTheNews(ScriptedPlayer& player) {
  player.Drag("ui_main_menu/news_welcome", Vector2(-250, 0));
  player.Click("ui_main_menu/news_arena");
  GoHome(player);
  player.Click("ui_main_menu/DailyRivalButton");
  ClosePopup(player);
}

void ChangeSettings(ScriptedPlayer& player) {
  player.Click("ui_main_menu/SettingsButton");
  for (const char* choice : {"music/Off", "effects/Off", "graphics/Finest", "camera/Mouse down"}) {
    player.Click(std::string("ui_settings/") + choice);
  }
  player.Drag("ui_settings/AimSliderSlider/knob", Vector2(400, 0));
  ClosePopup(player);
  player.Click("ui_main_menu/TopLeftButton");
  player.Click("BtnContinueTemplate");
  player.Click("NameInputInputField");
  player.Type("2");
  player.Click("BtnSaveTemplate");
  player.WaitToSee("ui_profile/ManageNameLabelLabel");
  ClosePopup(player);
}

void ImproveHeroes(ScriptedPlayer& player) {
  player.Click("ui_main_menu/collection");
  player.Click("ui_character_collection/charTansy");
  player.Click("ui_character_info/BtnConfirmTemplate");
  player.Click("ui_character_collection/charRook");
  player.Click("ui_character_details/BtnRankUpTemplate");
  player.Click("ui_character_upgrade/ConfirmIconTemplate");
  player.Click("ui_celebration_character_rank_up/ContinueTemplate");
  player.Click("BtnUseCreditsTemplate");
  // Raises the hero's level now. Otherwise the next mission would raise it, and a hero with a new
  // level isn't tired.
  for (int note = 0; note < 10; note++) player.Click("ui_character_upgrade/AddTemplate");
  player.Click("ui_character_upgrade/ConfirmTemplate");
  player.Pass(3);
  if (player.Sees("ui_template_popup/CloseButton")) ClosePopup(player);
  player.Click("ui_character_details/InfoButton");
  ClosePopup(player);
  player.Click("ui_character_details/slot_rook_weapon");
  player.Click("ui_character_upgrade/AddTemplate");
  player.Click("ui_character_upgrade/ConfirmIconTemplate");
  ClosePopup(player);
  GoHome(player);
}

void GoShopping(ScriptedPlayer& player) {
  player.Click("ui_main_menu/store");
  player.Click("ui_shop/Exchange");
  player.Click("ui_shop/Crates");
  player.Pass(1);
  player.Click("crate_iron1/PrimaryButton");
  player.Click("ui_reward_results/BtnContinueTemplate");
  player.Click("ui_shop/Today");
  player.Pass(1);
  player.Click("shard_tansy4/PrimaryButton");
  player.Pass(1);
  player.Drag("ui_template_store_datatapes#2", Vector2{-1200, 0});
  player.Click("150");
  player.Pass(1);
  GoHome(player);
  for (const char* currency : {"item_cur_soft", "item_cur_hard"}) {
    player.Click(std::string("ui_dialog_nav_top/") + currency);
    ClosePopup(player);
  }
}

void DoTasks(ScriptedPlayer& player) {
  player.Click("ui_main_menu/tasks");
  player.Click("Always");
  player.Click("Today");
  GoHome(player);
}

void FoundAlliance(ScriptedPlayer& player) {
  player.Click("ui_main_menu/alliance");
  player.Click("ui_alliance_join/ButtonCreateTemplate");
  player.Click("ui_alliances_popup/NameInputField");
  player.Type("Gulls");
  player.Click("ui_alliances_popup/CreateTemplate");
  player.Click("ui_alliance/InputInputField");
  player.Type("Hello");
  player.Press(KeyCode::RETURN);
  player.WaitToSee("Hello");
  GoHome(player);
}

void PlayMissions(ScriptedPlayer& player) {
  const auto choose = [&](const char* mission, const char* difficulty) {
    player.Click(mission);
    player.Click(difficulty);
    player.Click("BtnChooseTemplate");
    player.Click("ui_mission_details/CharSelectListBox/charRook");
  };
  player.Click("ui_main_menu/campaign");
  player.Click("ui_campaign/story_bell");
  // The game refuses the chosen hero as too weak for this mission.
  choose("mission_bell_3/Mission 3", "BtnHardTemplate");
  player.Click("ui_dialog_nav_top/BackButton");
  MissionPilot pilot(player);
  const auto fight = [&] {
    player.Click("Go");
    pilot.WaitUntilFighting();
    pilot.WaitUntilHome();
  };
  choose("mission_bell_1/Mission 1", "BtnNormalTemplate");
  fight();
  player.Click("ui_dialog_nav_top/BackButton");
  choose("mission_bell_3/Mission 3", "BtnNormalTemplate");
  // The game refuses this, because the hero is too tired.
  player.Click("Send them alone");
  player.Click("BtnHealTemplate");
  fight();
  choose("mission_bell_3/Mission 3", "BtnNormalTemplate");
  player.Click("BtnHealTemplate");
  player.Click("Send them alone");
  player.Click(MissionPilot::CONTINUE_BUTTON);
  GoHome(player);
  player.Click("ui_rate_this_game/BtnYesTemplate");
}

void PlayInTheArena(ScriptedPlayer& player) {
  player.Click("ui_main_menu/arena");
  player.Click("ui_pvp_lobby/MilestoneButton");
  ClosePopup(player);
  player.Click("ui_pvp_lobby/LadderButton");
  player.Click("ui_pvp_ladder/BtnViewAllRewardsTemplate");
  player.Click("ui_template_popup/BackButton");
  ClosePopup(player);
  player.Click("ui_pvp_lobby/BtnChangeTeamTemplate");
  for (const char* hero : {"charRook", "charEmber", "charMarrow"}) {
    player.Click(std::string("ui_pvp_lobby/CharSelectListBox/") + hero);
  }
  player.Click("ui_pvp_lobby/BtnCloseTemplate");
  player.Click("ui_pvp_lobby/BtnPlayTemplate");
  player.WaitToSee("Found somebody!", 60);
  MissionPilot pilot(player);
  pilot.WaitUntilDecided();
  pilot.WaitUntilHome(MissionPilot::ARENA_CONTINUE_BUTTON);
  GoHome(player);
}

/// Triggers events of the device and the account.
void HearNews(ScriptedPlayer& player) {
  for (const char* level : {"5", "80"}) {
    PluginReceiver::Send(NativeMemoryCallback::NATIVE_MEMORY_CALLBACK_OBJECT_NAME,
                         "ReceivedMemoryWarning", level);
  }
  PlayerMetaUtils::CompleteTutorial("tour");
  player.Expect("Store bundle not found: nothing");
  EXPECT_FALSE(PlayerMetaUtils::StorePurchaseBundle("store_featured", "nothing", 0));
  player.Pass(1.5);
}

void ChangeLanguage(ScriptedPlayer& player) {
  player.Click("ui_main_menu/SettingsButton");
  player.Click("ui_settings/LanguageBtnTemplate");
  player.Click("DropDownListBox/DEUTSCH");
  player.Click("Yes");
}

TEST(Reports, AllAnalyticsEventsAreReportedWhenAPlayerVisitsEachScreen) {
  const TemporaryFolder folder;
  TestServices services(folder.GetPath(), {.ShippedFolder = GetSampleContent()});
  services.Grow(
      {.Level = 12,
       .IsRich = true,
       .CharacterLevel = 5,
       .HasAllMissions = true,
       .Tutorials = {{"Script_tutorial_fue_arena2", "Script_tutorial_fue_store3_v3_c1_intro"}}});
  // Creates another account, which becomes the player's daily rival.
  ScriptedPlayer({.TakesPictures = false, .Services = &services}).WaitForStart();

  ScriptedPlayer player(
      {.Settings = {"LogAnalytics=true", "LogPerformance=true", "KeepsNotifications=true"},
       .IsGreeted = true,
       .Services = &services});
  Reports reports(player);
  reports.Listen();
  for (const auto visit : {BeGreeted, ReadTheNews, ChangeSettings, ImproveHeroes, GoShopping,
                           DoTasks, FoundAlliance, PlayMissions, PlayInTheArena, HearNews}) {
    visit(player);
  }
  // The game is closed, and started again after a reminder. It then offers simpler graphics.
  Application::SetFocused(false);
  player.Step();
  PluginActivity::GetInstance().GetNotificationHandler().ScheduleLocalNotification(
      "notif_daily_crate", "A crate!", "bell", "1000", "crate", "crate");
  Preferences::SetInt(PrefConstants::PREF_RESET_QUALITY_SETTINGS, 1);
  reports.Collect();
  player.Quit();
  player.Launch();
  reports.Listen();
  ChangeLanguage(player);
  reports.Collect();
  player.WaitForStart();
  player.WaitForBackend();
  for (const std::string& report : reports.ListMissing()) {
    EXPECT_TRUE(kMissing.contains(report)) << report << " has not arrived";
  }
  const Bytes analytics = Files::ReadAll(Folders::GetData() + "/analytics.log");
  EXPECT_NE(AsText(analytics).find("gfx_hi"), std::string_view::npos) << "the finest graphics";
  EXPECT_EQ(services.GetLog().find("error_unknown"), std::string::npos)
      << "a screen is not known by its template";
}

TEST(Reminders, ComeAtHoursWhenPeopleAreAwake) {
  ScriptedPlayer player({.TakesPictures = false});
  std::vector<std::string> ids;
  EventObservers events;
  player.GetServices().Grow({.Tutorials = {{"Script_tutorial_fue_arena2"}}});
  player.WaitForStart();
  events.OnClient(EventId::LocalNotificationsScheduled,
                  [&](const Boxed<std::vector<Notification>>& scheduled) {
                    for (const Notification& notification : scheduled.Value) {
                      ids.push_back(notification.NotificationUid);
                      EXPECT_FALSE(notification.Message.empty());
                      EXPECT_GE(notification.Time.GetHour(), 9) << notification.NotificationUid;
                      EXPECT_LE(notification.Time.GetHour(), 20) << notification.NotificationUid;
                    }
                  });
  Application::SetFocused(false);
  player.Step();
  // The player already has the maximum of broth, so there is no reminder that it is full.
  EXPECT_EQ(ids, (std::vector<std::string>{"notif_reengage_long", "notif_reengage_short",
                                           "notif_daily_crate"}));
  events.Clear();
}

}  // namespace
}  // namespace Vantor
