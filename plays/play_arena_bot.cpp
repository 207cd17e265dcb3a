// Arena matches in a single process of the game.

#include <gtest/gtest.h>

#include "backend/args/battle_args.h"
#include "backend/client/connection/tarvo_context.h"
#include "battle/flow/arena_battle_manager.h"
#include "battle/flow/arena_end_report.h"
#include "battle/network/battle_command_utils.h"
#include "battle/network/battle_network_manager.h"
#include "battle/states/battle_state.h"
#include "battle/states/state_transitioner.h"
#include "combat/health/health_sim_component.h"
#include "content/configs/constants.h"
#include "content/configs/settings.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "entities/entity_asset_manager.h"
#include "game/event_observers.h"
#include "game/exit_code.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "game/payloads/mission_payloads.h"
#include "loaders/mission_loader.h"
#include "match/battle_context.h"
#include "match/battle_match_info.h"
#include "match/battle_match_manager.h"
#include "match/loading_sim.h"
#include "match/mission_component.h"
#include "match/relay/battle_transport_manager.h"
#include "network/transport/network_transport.h"
#include "network/wire/network_reader.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/game_status.h"
#include "player_model/model/battle_result.h"
#include "player_model/model/player_model.h"
#include "teams/character_utils.h"
#include "testing/arena_peer.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"
#include "testing/test_peer.h"
#include "testing/test_room.h"

namespace Vantor {
namespace {

/// Checks that game and backend have the same arena rating and amount of ribbons.
void ExpectTheBackendToAgree(ScriptedPlayer& player) {
  player.WaitForBackend();
  const auto booked = player.GetServices().GetAccount(GameService::Get().TarvoContext->PlayerId);
  EXPECT_EQ(booked.Arena->GetRating(), PlayerMetaUtils::GetArenaRating());
  EXPECT_EQ(booked.Inventory->GetQuantity("item_cur_pvp"),
            PlayerMetaUtils::GetInventoryQuantity("item_cur_pvp"));
}

/// Heals all fighters, so that nobody dies.
void Cure() {
  const BattleContext* battle = GameService::GetSim().BattleContext.Get();
  if (!battle) return;
  for (const auto* fighters : {&battle->GetPlayerCharacters(), &battle->GetNonPlayerCharacters()}) {
    for (const EntityHandle& fighter : *fighters) {
      fighter.Find<HealthSimComponent>()->SetPercentHealth(1);
    }
  }
}

struct ArenaBot : testing::Test {
  ArenaBot() { Player.GetServices().Grow({.HasAllCharacters = true}); }

  std::shared_ptr<BattleMatchInfo> Find(const std::string& map) {
    const auto search = std::make_shared<BattleMatchManager>();
    bool is_found = false;
    search->StartSearch([&] { is_found = true; }, {}, {"charRook", "charEmber", "charMarrow"},
                        "squad_dockhands", map);
    Player.WaitFor("the match", [&] { return is_found; });
    EXPECT_TRUE(search->GetMatchInfo()->IsBotMatch);
    return search->GetMatchInfo();
  }
  static void Begin(const std::shared_ptr<BattleMatchInfo>& match) {
    GameService::Get().StateTransitioner->TransitionToState(
        std::make_shared<BattleState>(VantorGameMode::ArenaPvP, match, ""));
  }
  /// Ends the match as the script of the arena does.
  static void DecideFor(char winner) {
    const SimScope in_server(true);
    MissionCompleteEventInfo info;
    info.WinTeam = winner;
    SendSimEvent(EventId::ScriptLevelCompleted, info);
  }

  static ArenaBattleManager& GetBattle() {
    return dynamic_cast<ArenaBattleManager&>(*GameService::Get().BattleManager);
  }

  ScriptedPlayer Player;
};

TEST_F(ArenaBot, TheBackendRecordsThePlayersVictoryOnBothMaps) {
  Player.WaitForStart();
  Player.Pass(1.5);
  MissionPilot pilot(Player);
  int32_t rating = PlayerMetaUtils::GetArenaRating();
  for (const char* map : {"vexpvp1", "map_quay"}) {
    SCOPED_TRACE(map);
    Begin(Find(map));
    Player.WaitToSee("ui_battle_countdown_intro/2");
    Player.Look("countdown");
    pilot.WaitUntilFighting();
    Player.Look("fight", 12);
    pilot.WaitUntilDecided();
    Player.Look("decided", 1);
    Player.WaitToSee(MissionPilot::ARENA_CONTINUE_BUTTON);
    // In the first match all heroes have rested, so each of them gets a bonus.
    if (map == std::string_view("vexpvp1")) {
      Player.WaitToSee("Bonus");
      EXPECT_EQ(Player.Count("Bonus"), 3);
    }
    Player.Look("results", 7);
    // Printed for balancing.
    std::cout << Format("{0}: over after {1:F0} s\n", map, BattleManager::GetReadyTime());
    rating += GetBattle().GetArenaResults()->TrophiesEarned;
    EXPECT_EQ(rating, PlayerMetaUtils::GetArenaRating());
    pilot.WaitUntilHome(MissionPilot::ARENA_CONTINUE_BUTTON);
    ExpectTheBackendToAgree(Player);
  }
}

TEST_F(ArenaBot, ATriggerHeldDuringTheCountdownFiresWhenTheMatchBegins) {
  Player.WaitForStart();
  Begin(Find("vexpvp1"));
  Player.WaitToSee("ui_battle_countdown_intro/2");
  Player.HoldKey(' ');
  int shots = 0;
  EventObservers events;
  events.OnClient(EventId::WeaponShotFired, [&](const Entity& who) {
    shots += &who == GameService::GetView().LocalPlayerCharacter.Get();
  });
  Player.WaitUntilGone("ui_battle_countdown_intro");
  EXPECT_EQ(shots, 0);
  Player.WaitFor(
      "a shot", [&] { return shots > 0; }, 2);
}

TEST_F(ArenaBot, TheMatchIsADrawIfNobodyIsKilledBeforeTheTimeIsUp) {
  Player.WaitForStart();
  MissionPilot pilot(Player);
  pilot.IsFlying = false;
  SimTimer cure;
  const auto begin_cure = [&] {
    // The server's simulation decides the match.
    const SimScope in_server(true);
    cure.StartRepeating(50, Cure);
  };
  begin_cure();
  Begin(Find("vexpvp1"));
  pilot.WaitUntilDecided();
  EXPECT_EQ(MissionComponent::GetCurrent()->WinningTeam, Constants::DRAW_TEAM);
  EXPECT_NEAR(BattleManager::GetReadyTime(), 185, 1);
  Player.Look("draw", 1.6);
  Player.WaitToSee(MissionPilot::ARENA_CONTINUE_BUTTON);
  Player.Look("draw_results", 7);
  EXPECT_NE(Player.Read("ui_battle_end_pvp").find("A draw"), std::string::npos);
  pilot.WaitUntilHome(MissionPilot::ARENA_CONTINUE_BUTTON);
  ExpectTheBackendToAgree(Player);
}

TEST_F(ArenaBot, WinsWhenThePlayerClosesTheGame) {
  Player.WaitForStart();
  const int32_t rating = PlayerMetaUtils::GetArenaRating();
  Begin(Find("vexpvp1"));
  MissionPilot(Player).WaitUntilFighting();
  const Stopwatch watch;
  Player.Quit();
  EXPECT_LT(watch.GetMilliseconds(), 2000) << "it has waited in vain for the backend";
  Player.Launch();
  Player.WaitForStart();
  EXPECT_LT(PlayerMetaUtils::GetArenaRating(), rating);
}

TEST_F(ArenaBot, ThePlayerSoonContinuesIfTheBackendRefusesTheResult) {
  Player.WaitForStart();
  Begin(Find("vexpvp1"));
  MissionPilot pilot(Player);
  pilot.WaitUntilFighting();
  Player.GetServices().FailWithStatus(
      "player.battle.end", static_cast<int32_t>(TarvoShared::GameStatus::GenericError), 99);
  Player.Expect("Response status of");
  DecideFor(Constants::TEAM_A);
  const std::string notice = Service::GetLang().Get(StringId::OUTAGE_DESC);
  Player.WaitFor(
      "the results",
      [&] {
        EXPECT_FALSE(Player.Sees(notice)) << "the backend has answered";
        return Player.Sees(MissionPilot::ARENA_CONTINUE_BUTTON);
      },
      15);
  pilot.WaitUntilHome(MissionPilot::ARENA_CONTINUE_BUTTON);
}

TEST_F(ArenaBot, TheMatchIsCancelledWithoutAConnectionToTheServer) {
  Player.WaitForStart();
  Settings::GetInstance().AlternateTransport = Constants::TRANSPORT_SERVER;
  Player.Expect("There is no transport of this process");
  Begin(Find("vexpvp1"));
  Player.WaitToSee("The connection broke. That costs you nothing.");
  Player.Click("ui_generic_alert/BtnSecondaryTemplate");
  MissionPilot(Player).WaitUntilHome();
}

/// Matches without a bot. The game hosts them, or joins a silent server.
struct ArenaHost : ArenaBot {
  static constexpr int GUEST_ID = TestRoom::SERVER_ID + 1;

  ~ArenaHost() override { BattleTransportManager::SetServerTransport(nullptr); }

  void BeginWithoutGuest(const char* mode = Constants::NETWORK_MODE_HOST) {
    Player.WaitForStart();
    Settings::GetInstance().AlternateTransport = Constants::TRANSPORT_SERVER;
    Settings::GetInstance().NetworkMode = mode;
    BattleTransportManager::SetServerTransport(Room.Join());
    const auto match = Find("vexpvp1");
    match->IsBotMatch = false;
    match->OpponentInfo->OpponentName = "Mrs Thimble";
    match->OpponentInfo->OpponentId = Format("player {0}", GUEST_ID);
    Begin(match);
  }
  /// The guest joins, but does nothing.
  void BeginWithGuest(const char* mode = Constants::NETWORK_MODE_HOST) {
    BeginWithoutGuest(mode);
    TestPeer guest(Room.Join());
    guest.Say(TestRoom::SERVER_ID, MsgType::Ready);
    guest.Say(TestRoom::SERVER_ID, MsgType::AddPlayer, int16_t{0}, uint16_t{0});
    guest.Say(TestRoom::SERVER_ID, ArenaPeer::PLAYER_ID, Format("player {0}", GUEST_ID));
  }
  /// Joins a server that sends nothing.
  void BeginAsClient(int map_load_delay = 0) {
    Player.WaitForStart();
    Settings& settings = Settings::GetInstance();
    settings.AlternateTransport = Constants::TRANSPORT_SERVER;
    settings.NetworkMode = Constants::NETWORK_MODE_CLIENT;
    settings.AutomationMapLoadDelay = map_load_delay;
    Room.Join();
    BattleTransportManager::SetServerTransport(Room.Join());
    const auto match = Find("vexpvp1");
    match->IsBotMatch = false;
    Begin(match);
    Player.WaitFor("the connection", [] { return NetworkTransport::GetNetTransport() != nullptr; });
  }
  /// Breaks the connection while the map loads. `on_break` is called right before.
  void BreakWhileTheMapLoads(const std::function<void()>& on_break = [] {}) {
    BeginAsClient(/*map_load_delay=*/5);
    Player.Pass(1);
    on_break();
    GetBattle().OnDisconnect(ExitCode::ConnectionLost);
    Player.WaitToSee("The connection broke. That costs you nothing.", 5);
  }
  /// Waits for the end of the match, and returns the report to the backend. A player who has used
  /// no hero counts as absent.
  TarvoShared::BattleEndArgs GetReport() {
    Player.WaitFor("the end", [] {
      const MissionComponent* mission = MissionComponent::GetCurrent();
      return mission && mission->HasEnded;
    });
    const SimScope in_server(true);
    return MakeArenaEndReport(GetBattle(), BattleNetworkManager::GetCurrent()->GetPlayers(),
                              MissionComponent::GetCurrent()->WinningTeam)
        .value();
  }
  static int32_t GetJoinedTime() {
    const SimScope in_server(true);
    const MissionComponent* mission = MissionComponent::GetCurrent();
    return mission ? mission->JoinedTime : -1;
  }
  char WaitForWinner() {
    const auto get_mission = []() -> const MissionProgress& {
      const SimScope in_server(true);
      return *MissionComponent::GetCurrent();
    };
    Player.WaitFor("the end", [&] { return get_mission().HasEnded; });
    return get_mission().WinningTeam;
  }
  /// Lets one guest finish loading, and leave shortly before the server would stop waiting for the
  /// other.
  void LoadGuestAndLeaveAtTheTimeout() {
    Player.WaitFor("the guest", [] { return GetJoinedTime() >= 0; });
    {
      const SimScope in_server(true);
      const EntityHandle& hero = GameService::GetSim().BattleContext->GetPlayerCharacters().front();
      hero.Find<LoadingSimComponent>()->SetCurrentProgress(LoadingSimComponent::LOADED);
    }
    Player.Expect("Loading time is greater than expected");
    const int32_t time = GameUtils::GetGameConstantAsInt("PVP_START_TIMEOUT_HIGH") * 1000 - 1000;
    Player.WaitFor(
        "the time-out", [time] { return GetJoinedTime() > time; }, 60);
    Room.Leave(GUEST_ID);
  }
  /// Waits until the match is cancelled, `max_ms` after the player has joined at the latest. Only
  /// the guest may count as absent.
  void WaitUntilCancelled(int32_t max_ms) {
    Player.Expect("Other player hasn't shown up yet");
    const auto report = GetReport();
    EXPECT_LE(GetJoinedTime(), max_ms);
    EXPECT_EQ(report.WinningSideOfMap, "-");
    ASSERT_EQ(report.LosingPlayers->size(), 2U);
    EXPECT_GT(report.LosingPlayers->at(0)->Characters->at(0)->TimeUsed, 0);
    EXPECT_EQ(report.LosingPlayers->at(1)->Characters->at(0)->TimeUsed, 0);
    Player.WaitToSee("Your opponent has left. Shall we look for another?");
    // The player may take his time to answer.
    Player.Pass(25);
    Player.Click("ui_generic_alert/BtnSecondaryTemplate");
    MissionPilot(Player).WaitUntilHome();
  }
  void WaitUntilHome() {
    Player.WaitToSee("ui_battle_end_pvp/Victory");
    Player.WaitToSee("ui_battle_end_pvp/Mrs Thimble has left");
    MissionPilot(Player).WaitUntilHome(MissionPilot::ARENA_CONTINUE_BUTTON);
  }

  TestRoom Room;
};

TEST_F(ArenaHost, OffersTheNextMatchWhenTheConnectionBreaksWhileTheMapLoads) {
  BreakWhileTheMapLoads();
  // Meanwhile the map finishes loading.
  Player.Pass(20);
  Player.Click("ui_generic_alert/BtnSecondaryTemplate");
  MissionPilot(Player).WaitUntilHome();
}

TEST_F(ArenaHost, OffersTheNextMatchAfterAnOutageOfServerAndBackend) {
  // Without the services the map can't be loaded either, which logs errors.
  Player.Allow("");
  BreakWhileTheMapLoads([&] { Player.GetServices().Kill(); });
  const std::string notice = Service::GetLang().Get(StringId::OUTAGE_DESC);
  Player.WaitToSee(notice);
  Player.GetServices().Restart();
  Player.WaitUntilGone(notice);
  Player.Click("ui_generic_alert/BtnSecondaryTemplate");
  MissionPilot(Player).WaitUntilHome();
}

TEST_F(ArenaHost, ShowsTheResultsEvenIfTheServerIsLostAfterTheMatch) {
  BeginAsClient();
  Player.WaitFor("the map", [] { return GetBattle().IsMapLoaded(); });
  MissionLoader::SetUpMission(Service::GetAssetManager().CreateEntity());
  MissionCompleteEventInfo end;
  end.WinTeam = Constants::TEAM_B;
  MissionSimSystem::GetCurrent().EndMission(end);
  Player.Pass(5);
  GetBattle().OnDisconnect(ExitCode::ConnectionLost);
  // The server's report reaches the backend late.
  Player.Pass(3);
  TarvoShared::BattleEndArgs report;
  report.RoomName = GetBattle().GetMatchInfo()->Room;
  report.WinningSideOfMap = "b";
  BattleCommandUtils::SendArenaBattleEndCommand(std::move(report), BattleCommandUtils::TryConsume);
  Player.WaitToSee(MissionPilot::ARENA_CONTINUE_BUTTON, 7);
  EXPECT_TRUE(GetBattle().GetArenaResults());
  MissionPilot(Player).WaitUntilHome(MissionPilot::ARENA_CONTINUE_BUTTON);
}

TEST_F(ArenaHost, CancelsTheMatchIfTheOpponentDoesNotJoinInTime) {
  BeginWithoutGuest();
  WaitUntilCancelled(11'000);
}

TEST_F(ArenaHost, CancelsTheMatchWhenTheOpponentLeavesWhileLoading) {
  BeginWithoutGuest();
  Room.Join();
  Player.WaitFor(
      "a slow device", [] { return GetJoinedTime() > 25'000; }, 60);
  Room.Leave(GUEST_ID);
  WaitUntilCancelled(26'000);
}

TEST_F(ArenaHost, AServerEndsWhenAllPlayersHaveLeftWhileLoading) {
  BeginWithoutGuest(Constants::NETWORK_MODE_SERVER);
  for (int i = 0; i < 2; i++) Room.Join();
  Player.Pass(10);
  for (int i = 0; i < 2; i++) Room.Leave(GUEST_ID + i);
  Player.WaitToSee("The connection broke. That costs you nothing.", 5);
  Player.Click("ui_generic_alert/BtnSecondaryTemplate");
  MissionPilot(Player).WaitUntilHome();
}

TEST_F(ArenaHost, CancelsTheMatchWhenTheOnlyLoadedPlayerGivesUpWaiting) {
  BeginWithGuest(Constants::NETWORK_MODE_SERVER);
  Room.Join();
  LoadGuestAndLeaveAtTheTimeout();
  EXPECT_EQ(WaitForWinner(), Constants::CANCEL_TEAM);
}

TEST_F(ArenaHost, AllPlayersLoseIfNobodyIsLeftAtTheTimeout) {
  BeginWithGuest(Constants::NETWORK_MODE_SERVER);
  Room.Join();
  Player.Expect("All players left before battle start");
  LoadGuestAndLeaveAtTheTimeout();
  Room.Leave(GUEST_ID + 1);
  EXPECT_EQ(WaitForWinner(), Constants::LOSS_TEAM);
}

TEST_F(ArenaHost, CancelsTheMatchIfAllPlayersLeaveBeforeTheStart) {
  BeginWithGuest(Constants::NETWORK_MODE_SERVER);
  Player.WaitFor("the guest", [] { return GetJoinedTime() >= 0; });
  Room.Leave(GUEST_ID);
  EXPECT_EQ(WaitForWinner(), Constants::CANCEL_TEAM);
}

TEST_F(ArenaHost, SendsEachPlayersSelectionToAllClients) {
  BeginWithGuest();
  const auto guest = Room.GetMember(GUEST_ID);
  std::string selections;
  Player.WaitFor("the fight", [&] {
    while (const auto packet = guest->ReceiveTransport()) {
      NetworkReader reader(packet->Bytes);
      while (!reader.IsAtEnd()) {
        const auto size = reader.Read<uint16_t>();
        const auto type = reader.Read<int16_t>();
        NetworkReader body(reader.Take(size));
        if (type != 1001) continue;
        selections += body.Read<std::string>() + ":";
        for (uint32_t left = body.Read<PackedUInt32>().Value; left > 0; left--) {
          selections += body.Read<std::string>() + ",";
        }
        EXPECT_TRUE(body.IsAtEnd());
      }
    }
    return BattleManager::GetBattleTime() > 0;
  });
  std::string expected;
  for (const int number : {0, 1}) {
    const BattlePlayerInfo& player =
        *BattleNetworkManager::GetCurrent()->GetPlayers().GetPlayer(number);
    expected += player.Squad + ":" + PlayerJoinManager::FormatCharacterSelection(player) + ",";
  }
  EXPECT_EQ(selections, expected);
}

TEST_F(ArenaHost, ThePlayerWhoStaysWinsWhateverTheScore) {
  BeginWithGuest();
  Player.WaitFor("the fight", [] { return BattleManager::GetBattleTime() > 0; });
  Room.Leave(GUEST_ID);
  Player.Step();
  DecideFor(TeamUtils::GetEnemyTeam(GameService::GetView().LocalPlayerTeam));
  const auto report = GetReport();
  EXPECT_GT(report.WinningPlayers->at(0)->Characters->at(0)->TimeUsed, 0);
  EXPECT_EQ(report.LosingPlayers->at(0)->Characters->at(0)->TimeUsed, 0);
  {
    const SimScope in_server(true);
    const auto cancelled = MakeArenaEndReport(
        GetBattle(), BattleNetworkManager::GetCurrent()->GetPlayers(), Constants::CANCEL_TEAM);
    for (const auto& player : *cancelled->LosingPlayers) {
      EXPECT_GT(player->Characters->at(0)->TimeUsed, 0) << "all lost their connection at once";
    }
  }
  Player.Pass(0.5);
  // The countdown must not cover the victory.
  int disturbances = 0;
  Player.WaitFor("the results", [&] {
    disturbances += Player.Sees("ui_battle_countdown_intro") || Player.Sees("ui_hud/TriggerButton");
    return Player.Sees("ui_battle_end_pvp");
  });
  EXPECT_EQ(disturbances, 0);
  WaitUntilHome();
}

TEST_F(ArenaHost, TheScriptsChoiceOfTheWinnerStandsIfAllPlayersLeave) {
  BeginWithGuest();
  Player.WaitFor("the fight", [] { return BattleManager::GetBattleTime() > 0; });
  Room.Leave(GUEST_ID);
  Player.Step();
  DecideFor(Constants::TEAM_A);
  for (const int number : {0, 1}) {
    BattleNetworkManager::GetCurrent()->GetPlayers().GetPlayer(number)->Connection->Close();
  }
  EXPECT_EQ(WaitForWinner(), Constants::TEAM_A);
}

TEST_F(ArenaHost, ReportsALeavingPlayerAsPresentIfHeHasFought) {
  BeginWithGuest();
  Player.WaitFor("the fight", [] { return BattleManager::GetBattleTime() > 0; });
  Player.Pass(30);
  Room.Leave(GUEST_ID);
  EXPECT_GT(GetReport().LosingPlayers->at(0)->Characters->at(0)->TimeUsed, 30'000);
  WaitUntilHome();
}

TEST_F(ArenaHost, DoesNotBeginAMatchThatHasAlreadyEnded) {
  BeginWithGuest();
  int begun = 0;
  EventObservers events;
  events.OnClient(EventId::MapLoaded, [&] { begun++; });
  // Shortly before the host would stop waiting for the guest to load.
  const int32_t time = GameUtils::GetGameConstantAsInt("PVP_START_TIMEOUT_LOW") * 1000 - 2500;
  Player.WaitFor("the host to lose his patience", [time] { return GetJoinedTime() > time; });
  Room.Leave(GUEST_ID);
  // Long enough for the warning that loading takes long, which would fail the test.
  Player.Pass(40);
  WaitUntilHome();
  EXPECT_EQ(begun, 0);
}

}  // namespace
}  // namespace Vantor
