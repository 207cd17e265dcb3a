#include <gtest/gtest.h>

#include <set>

#include "camera_input/input_manager.h"
#include "content/content_database.h"
#include "content/schema/live_sheets.h"
#include "core/collections/tuples.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "platform/scenes/scene_object.h"
#include "platform/system/preferences.h"
#include "platform/ui/input_field.h"
#include "player_meta/arena_data_manager.h"
#include "player_meta/character_data_utils.h"
#include "player_meta/passive_ability_manager.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_meta/timed_player_update_controller.h"
#include "player_model/game_status.h"
#include "player_model/model/player_model.h"
#include "player_model/rules/arena_rules.h"
#include "player_model/rules/store_offers.h"
#include "services/host/services_client.h"
#include "testing/play/scripted_player.h"
#include "testing/test_framework.h"
#include "testing/test_player.h"
#include "testing/test_script.h"

namespace Vantor {
namespace {

namespace Meta = PlayerMetaUtils;

/// A game that has logged in. A difference from the backend's account fails the test.
struct LoggedIn : testing::Test {
  void Start(GrowArgs growth = {}) {
    Player.GetServices().Grow(std::move(growth));
    Player.WaitForStart();
    Player.WaitForBackend();
  }

  void Hear(std::initializer_list<EventId> ids) {
    for (const EventId id : ids) Events.OnClient(id, [this, id] { Heard.push_back(id); });
  }

  /// Waits for all replies. Returns the events since the last call.
  std::vector<EventId> TakeHeard() {
    Player.WaitForBackend();
    return std::exchange(Heard, {});
  }

  ScriptedPlayer Player{{.Settings = {"IsTutorialDisabled=true"}, .TakesPictures = false}};
  EventObservers Events;
  std::vector<EventId> Heard;
};

using Ids = std::vector<EventId>;
using enum EventId;

TEST(PlayerMetaUtils, RefuseActionsAndThrowOnQueriesWithoutAConnection) {
  const TestFramework framework;
  EXPECT_FALSE(Meta::ConvertHardToSoftCurrency(0, "", ""));
  EXPECT_TRUE(framework.GetErrors().empty()) << "nothing was asked for";
  EXPECT_FALSE(Meta::UnlockCharacter("charOsric"));
  EXPECT_EQ(framework.GetErrors().size(), 1U);
  EXPECT_FALSE(Meta::HasCompletedFullTutorial());
  EXPECT_THROW(Meta::GetLevel(), Exception);
}

TEST_F(LoggedIn, AlliancesAreLockedForANewAccount) {
  Start();
  EXPECT_EQ(TestScript("n: IsAlliancesAvailableNode").Read("n.Available"), "False");
}

TEST_F(LoggedIn, AlliancesUnlockAtTheRequiredLevel) {
  Start({.Level = 3});
  EXPECT_EQ(TestScript("n: IsAlliancesAvailableNode").Read("n.Available"), "True");
}

TEST_F(LoggedIn, ScriptNodesReadTheAccount) {
  Start();
  Meta::GetCharacterDataIfUnlocked("charRook")->Rank = 3;
  Meta::GetPlayer()->Inventory->AddItem("upgrade_rook", 4);
  Preferences::SetInt("nodes_seen", 7);
  struct Case {
    const char* Node;
    const char* Output;
    const char* Value;
  };
  for (const auto& [node, output, value] : std::initializer_list<Case>{
           {"IsCharacterUnlockedNode\n Character ID = charRook", "Is Character Unlocked", "True"},
           {"IsCharacterUnlockedNode\n Character ID = charOsric", "Is Character Unlocked", "False"},
           {"GetOwnedCharacterRankNode\n Character ID = charRook", "Rank", "3"},
           {"GetOwnedCharacterRankNode\n Character ID = charOsric", "Rank", "0"},
           {"IsCharacterFatiguedNode\n Character ID = charRook", "Is Character Fatigued", "False"},
           {"GetCharacterUpgradeInventoryNode\n Character ID = charRook\n Ability Type = Weapon",
            "Inventory Amount", "4"},
           {"HasPlayerPlayedArenaNode", "Has Played Arena", "False"},
           {"GetIsArenaSquadOwnedNode\n Squad ID = squad_dockhands", "Is Owned", "True"},
           {"GetIsArenaSquadOwnedNode\n Squad ID = squad_geese", "Is Owned", "False"},
           {"GetIsOperationCompleteNode\n Operation ID = task_win_arena", "Is Complete", "False"},
           {"GetPlayerPrefIntNode\n Player Pref = nodes_seen", "Value", "7"},
           {"GetPlayerPrefIntNode\n Player Pref = nodes_unseen", "Value", "0"},
           {"IsPlayerPrefSetNode\n Player Pref = nodes_seen", "Is Pref Set", "True"},
           {"IsPlayerPrefSetNode\n Player Pref = nodes_unseen", "Is Pref Set", "False"},
       }) {
    EXPECT_EQ(TestScript(Format("n: {0}", node)).Read(Format("n.{0}", output)), value) << node;
  }
}

TEST_F(LoggedIn, ScriptNodesSelectTheTeamAndTheSquad) {
  Start({.HasAllCharacters = true});
  std::string told;
  Events.OnClient(CharactersPreSelected, [&](const Boxed<std::vector<std::string>>& team) {
    for (const std::string& uid : team.Value) told += uid + " ";
  });
  Events.OnClient(ScriptSquadSelected,
                  [&](const Boxed<std::string>& squad) { told += squad.Value; });
  TestScript script(R"(
team: MissionPreSelectSquadNode
  Pre-Selected Character Ids <- ids.list
ids: StringListValueNode(2)
  Value 1 = charOsric
  Value 2 = charRook
nobody: MissionPreSelectSquadNode
squad: SetArenaSquadNode
  Squad ID = squad_geese
)");
  for (const char* node : {"nobody", "team", "squad"}) {
    EXPECT_EQ(script.Fire(Format("{0}.Trigger", node)), Format("{0}.Out", node));
  }
  EXPECT_EQ(told, "charOsric charRook squad_geese");
  Player.WaitForBackend();
  const auto stored = Player.GetServices().GetAccount(PlayerCommandUtils::GetPlayerId());
  EXPECT_EQ(stored.CharSelection, (TarvoShared::TextList{"charOsric", "charRook"}));
  EXPECT_EQ(stored.SquadSelection.value_or(""), "squad_geese");

  Player.Expect("[SetArenaSquadNode] - SetSquad(): Player does not own squad: squad_rats");
  script.Set("squad.Squad ID", TextValue("squad_rats"));
  EXPECT_EQ(script.Fire("squad.Trigger"), "squad.Out");
  EXPECT_EQ(told, "charOsric charRook squad_geese");
}

TEST_F(LoggedIn, ScriptsDoNotResumeACompletedTutorial) {
  Start();
  Meta::CompleteTutorial("Script_tutorial_fue_arena2");
  TestScript script(
      "n: TryResumeTutorialNode\n  Dependent Tutorial ID = Script_tutorial_fue_arena2");
  EXPECT_EQ(script.Fire("n.Trigger"), "n.Skipped");
}

TEST_F(LoggedIn, AnActionChangesTheAccountBeforeTheReply) {
  Start({.IsRich = true});
  Hear({CharacterUnlocked, CharacterUnlockServerCommandCompleted});
  ASSERT_TRUE(Meta::UnlockCharacter("charOsric"));
  EXPECT_TRUE(Meta::GetCharacterDataIfUnlocked("charOsric"));
  EXPECT_EQ(Heard, Ids{CharacterUnlocked});
  EXPECT_EQ(TakeHeard(), (Ids{CharacterUnlocked, CharacterUnlockServerCommandCompleted}));

  Player.Expect("charOsric");
  EXPECT_FALSE(Meta::UnlockCharacter("charOsric"));
  EXPECT_EQ(TakeHeard(), Ids{});
}

TEST_F(LoggedIn, TheTimeStandsStillDuringAnAction) {
  Start({.IsRich = true});
  // Unlike the game, this test runs frames within an action. Timed updates must not run then.
  GameService::Get().TimedPlayerUpdateCtrl->DisableManagers();
  const int64_t began = Meta::GetTime();
  int64_t told = 0;
  Events.OnClient(InventoryResourceUpdated, [&] {
    // Simulates a slow frame. The crate's loot depends on the second.
    if (told == 0) Player.Step(5);
    told = Meta::GetTime();
  });
  const auto crate = Meta::GetStoreItems("store_crates").at(0);
  ASSERT_TRUE(Meta::StorePurchaseItem("store_crates", crate->ItemUid, crate->Quantity, 0, false));
  Player.WaitForBackend();
  EXPECT_EQ(told, began);
  EXPECT_GT(Meta::GetTime(), began);
}

TEST_F(LoggedIn, CratesOpenedInQuickSuccessionHoldDifferentLoot) {
  Start({.IsRich = true});
  const auto crate = Meta::GetStoreItems("store_crates").at(1);
  constexpr const char* kItems[] = {"shard_rook",   "shard_ember",    "shard_vesper",
                                    "shard_marrow", "upgrade_weapon", "upgrade_armor"};
  std::set<std::vector<int32_t>> contents;
  for (int i = 0; i < 3; i++) {
    std::vector<int32_t> won;
    for (const char* item : kItems) won.push_back(-Meta::GetInventoryQuantity(item));
    ASSERT_TRUE(Meta::StorePurchaseItem("store_crates", crate->ItemUid, crate->Quantity, 1, false));
    for (size_t k = 0; k < won.size(); k++) won[k] += Meta::GetInventoryQuantity(kItems[k]);
    contents.insert(won);
  }
  Player.WaitForBackend();
  EXPECT_GT(contents.size(), 1U);
}

TEST_F(LoggedIn, TheProfileChangesOnlyIfTheBackendAccepts) {
  using TarvoShared::GameStatus;
  Start({.HasAllCharacters = true});
  Hear({AccountAvatarImageChanged, AccountDisplayNameChanged, AccountDisplayNameRejected,
        AccountDisplayNameRejectedBadWord, AccountAvatarImageRejected});
  for (const auto& [status, event] :
       {std::pair(GameStatus::FailedToValidateReservedWord, AccountDisplayNameRejectedBadWord),
        std::pair(GameStatus::FailedToUpdateDisplayName, AccountDisplayNameRejected),
        std::pair(GameStatus::FailedToUpdateAvatar, AccountAvatarImageRejected)}) {
    Player.GetServices().FailWithStatus("player.account.update", static_cast<int32_t>(status));
    Meta::UpdateAccountDetails("Ann", "");
    EXPECT_EQ(TakeHeard(), Ids{event});
  }
  EXPECT_NE(Meta::GetName(), "Ann");

  const std::string avatar = Meta::GetUnlockedAvatars().back();
  Meta::UpdateAccountDetails("Ann", avatar);
  EXPECT_FALSE(Service::GetUserInput().IsEnabled());
  EXPECT_EQ(TakeHeard(), (Ids{AccountAvatarImageChanged, AccountDisplayNameChanged}));
  EXPECT_EQ(Meta::GetName() + Meta::GetCurrentAvatar(), "Ann" + avatar);
  const std::string first_avatar = Meta::GetUnlockedAvatars().front();
  Meta::UpdateAccountDetails("", first_avatar);
  EXPECT_EQ(TakeHeard(), Ids{AccountAvatarImageChanged});
  EXPECT_EQ(Meta::GetName() + Meta::GetCurrentAvatar(), "Ann" + first_avatar);
}

TEST_F(LoggedIn, NewNamesAndPurchasesCountEvenIfClientAndBackendDiffer) {
  Start({.IsRich = true});
  Hear({AccountDisplayNameChanged, ItemPurchaseServerCommandCompleted});
  Player.Expect("'.spendMod' is 5 on client but 0 on server");
  Meta::GetPlayer()->SpendMod = 5;
  Meta::UpdateAccountDetails("Ann", "");
  EXPECT_EQ(TakeHeard(), Ids{AccountDisplayNameChanged});
  EXPECT_EQ(Meta::GetName(), "Ann");
  const auto crate = Meta::GetStoreItems("store_crates").at(0);
  ASSERT_TRUE(Meta::StorePurchaseItem("store_crates", crate->ItemUid, crate->Quantity, 0, false));
  EXPECT_EQ(TakeHeard(), Ids{ItemPurchaseServerCommandCompleted});
}

TEST_F(LoggedIn, CompletingATutorialTwiceSendsOneEvent) {
  Start();
  Hear({TutorialCompleted});
  std::vector<bool> had_reply;
  for (int i = 0; i < 2; i++) {
    Meta::CompleteTutorial("first_steps", [&](Meta::Reply* reply) { had_reply.push_back(reply); });
  }
  EXPECT_EQ(TakeHeard(), Ids{TutorialCompleted});
  EXPECT_EQ(had_reply, (std::vector<bool>{false, true}));
}

TEST_F(LoggedIn, ATutorialCanBeCompletedDuringAProfileChange) {
  Start();
  // With each of these commands, the backend compares the game's account with its own.
  Events.OnClient(AccountAvatarImageChanged, [] { Meta::CompleteTutorial("looks"); });
  Meta::UpdateAccountDetails("Ann", Meta::GetUnlockedAvatars().back());
  Meta::CompleteTutorial("patience");
  Player.WaitForBackend();
  const auto& completed = Meta::GetPlayer()->CompletedTutorials;
  EXPECT_EQ(std::vector(completed.begin(), completed.end()),
            (std::vector<TarvoShared::OptionalText>{"looks", "patience"}));
}

TEST_F(LoggedIn, CollectedLootIsInTheInventoryAtOnce) {
  Start();
  Hear({InventoryResourceUpdated});
  const int32_t before = Meta::GetHardCurrency();
  Meta::CollectLoot({std::make_shared<TarvoShared::Loot>(TarvoShared::Loot{"item_cur_hard", 7})});
  EXPECT_EQ(Meta::GetHardCurrency(), before + 7);
  EXPECT_EQ(Heard, Ids{InventoryResourceUpdated});
}

TEST_F(LoggedIn, QueriesAcceptUnknownUidsAndTiersBeyondTheLast) {
  Start();
  const auto goals = Service::GetContentDatabase().GetIntArray(
      "task_win_arena", OperationsPersistentColumnId::TaskAmounts);
  const auto num_tiers = static_cast<int32_t>(goals.size());
  EXPECT_EQ(Meta::GetOperationProgressGoal("task_win_arena", 1), goals[1]);
  EXPECT_EQ(Meta::GetOperationProgressGoal("task_win_arena", num_tiers + 4), goals.back());
  EXPECT_EQ(Meta::GetOperationProgressGoal("none", 0), 0);
  const auto wins = std::make_shared<TarvoShared::OperationProgress>();
  Meta::GetPersistentOperations()->OperationTaskList.Set("task_win_arena", wins);
  wins->CurrentTaskProgress = goals.back();
  wins->Tier = num_tiers - 1;
  EXPECT_TRUE(Meta::IsOperationReadyToCollect("task_win_arena"));
  wins->Tier = num_tiers;
  EXPECT_FALSE(Meta::IsOperationReadyToCollect("task_win_arena")) << "all tiers are paid";
  EXPECT_EQ(Meta::GetDayOfWeek(0, 3), 0);
  EXPECT_EQ(Meta::GetPreviousArenaEventRank(), 1);
  EXPECT_EQ(Meta::GetTotalMissionCharacterPower("charOsric"), 0);
  EXPECT_FALSE(Meta::GetArenaEvent(0));
}

TEST_F(LoggedIn, BadgesShowPossibleUpgrades) {
  using namespace CharacterDataUtils;
  Start();
  TarvoShared::Inventory& inventory = *Meta::GetPlayer()->Inventory;
  inventory.Items.Clear();
  EXPECT_FALSE(CanImprove("charOsric"));
  inventory.AddItem("shard_osric", 10);
  EXPECT_TRUE(CanImprove("charOsric"));

  CharacterData& rook = *Meta::GetCharacterDataIfUnlocked("charRook");
  int32_t shards = 0;
  int32_t needed = 0;
  inventory.AddItem("shard_rook", 20);
  EXPECT_TRUE(CanRankUp(&rook));
  rook.Rank = 99;
  EXPECT_FALSE(CanRankUp(&rook, shards, needed));
  EXPECT_EQ(std::pair(shards, needed), std::pair(20, -1));

  EXPECT_FALSE(CanImprove("charRook"));
  rook.Xp = GetNextLevelXp(rook);
  EXPECT_TRUE(CanImprove("charRook"));
  EXPECT_TRUE(HasNextLevel(&rook, needed)) << "one gain may bring enough for two levels";
  rook.Level = 99;
  EXPECT_FALSE(CanLevelUp(&rook, needed) || HasNextLevel(&rook, needed));

  inventory.AddItem("upgrade_rook", 1);
  EXPECT_TRUE(CanUpgrade(rook));
  rook.SlotTiers = {99, 99, 98, 99, 0};
  EXPECT_TRUE(CanUpgrade(rook)) << "it fits any slot";
  (*rook.SlotTiers)[2] = 99;
  EXPECT_FALSE(CanUpgrade(rook)) << "all open slots are complete";
}

TEST_F(LoggedIn, ADestinyAbilityMakesUpgradesCheaperOnceItsSlotIsUpgraded) {
  Start({.IsRich = true});
  ASSERT_TRUE(Meta::UnlockCharacter("charOsric"));
  const auto get_cost_after_upgrade_of = [](const std::string& uid) {
    SendClientEvent(CharacterAbilitySlotUpgraded, Boxed<std::string>(uid));
    return GameService::Get().PassiveAbilityManager->GetModifiedUpgradeCost(1000);
  };
  Player.WaitForBackend();
  EXPECT_EQ(get_cost_after_upgrade_of("charOsric"), 1000) << "the slot is locked";
  Meta::GetCharacterDataIfUnlocked("charOsric")
      ->UpgradeSlot(TarvoShared::CharacterData::SLOT_DESTINY);
  EXPECT_EQ(get_cost_after_upgrade_of("charNobody"), 1000);
  EXPECT_EQ(get_cost_after_upgrade_of("charOsric"), 900);
  EXPECT_EQ(get_cost_after_upgrade_of("charOsric"), 900) << "it counts once";
}

TEST_F(LoggedIn, TimedUpdatesRunOnlyAtHomeAndWithInputEnabled) {
  Start();
  TimedPlayerUpdateController& updates = *GameService::Get().TimedPlayerUpdateCtrl;
  updates.EnableManagers();
  Hear({DailyOperationsRefreshed});
  Service::GetUserInput().IncDisable();
  Player.Step(86400);
  Player.Pass(3);
  EXPECT_EQ(TakeHeard(), Ids{});
  Service::GetUserInput().DecDisable();
  Player.Pass(2);
  EXPECT_EQ(TakeHeard(), Ids{DailyOperationsRefreshed});

  updates.DisableManagers();
  Player.Step(86400);
  Player.Pass(2);
  EXPECT_EQ(TakeHeard(), Ids{});
  updates.EnableManagers();
  EXPECT_EQ(TakeHeard(), Ids{DailyOperationsRefreshed});
}

TEST_F(LoggedIn, TheExtraCostOfHealingIsGoneTheNextDay) {
  Start({.CharacterLevel = 20});
  TarvoShared::BattleResult defeat;
  defeat.MissionUid = "mission_bell_1";
  ASSERT_TRUE(Meta::EndMission("mission_bell_1", defeat));
  ASSERT_TRUE(Meta::HealCharacter("charRook", "test"));
  Player.WaitForBackend();
  const auto get_extra_cost = [] {
    return Meta::GetCharacterDataIfUnlocked("charRook")->EnergyCostAddMod;
  };
  EXPECT_EQ(get_extra_cost(), 1);
  Player.Quit();
  Player.GetServices().PassTime(86400);
  Player.Launch();
  Player.WaitForStart();
  Player.WaitFor("the old price", [&] { return get_extra_cost() == 0; });
  Player.WaitForBackend();
}

TEST_F(LoggedIn, ABackendAlarmGoesOffByTheBackendsClock) {
  Start();
  bool has_rung = false;
  BackendAlarm alarm;
  alarm.Start(Meta::GetTime() + 1'800'000, [&] { has_rung = true; });
  Player.GetServices().PassTime(1800);
  Meta::GetArenaEventLeaderboard({});
  Player.WaitFor("the alarm", [&] { return has_rung; });
}

TEST_F(LoggedIn, AnArenaEventThatEndsDuringABattleIsClosedAtHome) {
  Start({.Level = 5, .ArenaWins = 3});
  const TarvoShared::EventResult event = *Meta::GetArenaEventDetails();
  ArenaDataManager& arena = *GameService::Get().ArenaDataManager;
  arena.Disable();
  Player.Step(static_cast<double>(event.EndTime - Meta::GetTime()) / 1000 + 60);
  Player.WaitForBackend();
  arena.Enable();
  Player.WaitForBackend();
  EXPECT_EQ(Meta::GetPreviousArenaEventId(), event.EventId);
  EXPECT_EQ(Meta::GetPlayer()->Arena->EventWins, 0);
}

TEST_F(LoggedIn, ARivalryThatEndsDuringABattleIsReplacedAtHome) {
  Player.GetServices().Grow({.Level = 12});
  ServicesClient client(Player.GetServices().GetAddress());
  const TestPlayer rival([&](const std::string& body) { return client.Post(body).Body; });
  Player.WaitForStart();
  Player.WaitForBackend();
  const int64_t end = Meta::GetDailyRivalEndTimestamp();
  Player.Step(static_cast<double>(end - Meta::GetTime()) / 1000 - 600);
  Player.WaitForBackend();
  ArenaDataManager& arena = *GameService::Get().ArenaDataManager;
  arena.Disable();
  Player.Step(1200);
  arena.Enable();
  Player.WaitForBackend();
  EXPECT_GT(Meta::GetDailyRivalEndTimestamp(), end);
}

TEST_F(LoggedIn, ReturningHomeFetchesTheRivalAtMostOnceAnHour) {
  Player.GetServices().Grow({.Level = 12});
  ServicesClient client(Player.GetServices().GetAddress());
  const TestPlayer rival([&](const std::string& body) { return client.Post(body).Body; });
  Player.WaitForStart();
  Player.WaitForBackend();
  ArenaDataManager& arena = *GameService::Get().ArenaDataManager;
  for (const auto& [seconds, wins] : {std::pair{0, 1}, {1800, 1}, {1900, 3}}) {
    arena.Disable();
    Player.Step(seconds);
    Player.GetServices().Grow({.PlayerId = rival.Id, .ArenaWins = 1});
    arena.Enable();
    Player.WaitForBackend();
    EXPECT_EQ(arena.DailyRivalModel.OpponentWins, wins) << seconds;
  }
}

TEST_F(LoggedIn, ArenaDataAreNotRefreshedWhileThePlayerIsTyping) {
  Start({.Level = 5, .ArenaWins = 3});
  const std::string event(Meta::GetArenaEventDetails()->EventId);
  Player.GetServices().PassTime(
      static_cast<double>(Meta::GetArenaEventDetails()->EndTime - Meta::GetTime()) / 1000 - 660);
  Player.Restart();
  Player.WaitForBackend();
  const Ref<InputField> field = SceneObject::Create("field")->Add<InputField>();
  Hear({ArenaDataRefreshed});
  for (const int seconds : {610, 60}) {
    field->Activate();
    Player.Step(seconds);
    Player.Pass(2);
    EXPECT_EQ(TakeHeard(), Ids{}) << "input would be disabled";
    field->Deactivate();
    Player.Pass(2);
    EXPECT_EQ(TakeHeard(), Ids{ArenaDataRefreshed});
  }
  EXPECT_EQ(Meta::GetPreviousArenaEventId(), event);
}

TEST_F(LoggedIn, ArenaDataAreRefreshedOnceAfterAnOutage) {
  Player.GetServices().Grow({.Level = 12});
  ServicesClient client(Player.GetServices().GetAddress());
  const TestPlayer rival([&](const std::string& body) { return client.Post(body).Body; });
  Start({.Level = 12});
  Hear({ArenaDataRefreshed});
  // Allows all errors: without the services, the home can't load its pictures either.
  Player.Allow("");
  Player.GetServices().Kill();
  Meta::LogInAgain();
  Player.Step(static_cast<double>(Meta::GetDailyRivalEndTimestamp() - Meta::GetTime()) / 1000 + 1);
  for (int i = 0; i < 3; i++) SendClientEvent(ApplicationGainedFocus);
  Player.GetServices().Restart();
  Player.WaitForBackend();
  Player.Pass(3);
  EXPECT_EQ(TakeHeard(), Ids{ArenaDataRefreshed});
}

TEST_F(LoggedIn, AnArenaEventThatEndsWhileThePlayerIsAtHomeIsClosedAndPaid) {
  Start({.Level = 5, .ArenaWins = 3});
  const std::string event(Meta::GetArenaEventDetails()->EventId);
  const int64_t seconds_left = (Meta::GetArenaEventDetails()->EndTime - Meta::GetTime()) / 1000;
  Player.GetServices().PassTime(static_cast<double>(seconds_left - 60));
  Player.Restart();

  ArenaDataManager& arena = *GameService::Get().ArenaDataManager;
  arena.Enable();
  Player.WaitForBackend();
  EXPECT_EQ(arena.EventLeaderboard.size(), 1U);
  arena.Disable();
  Hear({ArenaDataRefreshed});
  arena.Enable();
  EXPECT_EQ(TakeHeard(), Ids{ArenaDataRefreshed});
  Player.Pass(40);
  EXPECT_EQ(Meta::GetPreviousArenaEventId(), "");
  Player.Pass(25);
  EXPECT_EQ(TakeHeard(), Ids{ArenaDataRefreshed});
  EXPECT_EQ(Meta::GetPreviousArenaEventId(), event);
  EXPECT_EQ(arena.PreviousEventLeaderboard.size(), 1U);

  SendClientEvent(ArenaEventRewardsPopupToggled);
  EXPECT_FALSE(arena.HasSeenArenaRewards) << "the popup has only closed";
  SendClientEvent(ArenaEventRewardsPopupToggled, Boxed(true));
  Player.WaitForBackend();
  EXPECT_TRUE(arena.HasSeenArenaRewards);
  EXPECT_FALSE(Player.GetServices()
                   .GetAccount(PlayerCommandUtils::GetPlayerId())
                   .Arena->PreviousEventResults);
}

}  // namespace
}  // namespace Vantor
