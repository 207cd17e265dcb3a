// Matches of two players under real conditions: services, battle server and devices are processes
// of their own, and time is real. Most tests run at the same time.

#include <gtest/gtest.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <future>
#include <iterator>
#include <limits>
#include <map>
#include <random>
#include <thread>

#include "battle/flow/arena_battle_manager.h"
#include "battle/state_text.h"
#include "battle/states/state_transitioner.h"
#include "content/configs/constants.h"
#include "game/game_service.h"
#include "match/battle_match_info.h"
#include "match/mission_component.h"
#include "platform/system/files.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/game_status.h"
#include "player_model/model/battle_result.h"
#include "player_model/model/player_model.h"
#include "screens/home/home_state.h"
#include "shared_support/texts.h"
#include "teams/battle_results_tracker.h"
#include "teams/player_manager_component.h"
#include "testing/arena_peer.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"
#include "testing/test_application.h"
#include "testing/test_process.h"

namespace Vantor {
namespace {

// Environment variables for a device's process.
constexpr const char* kServicesVariable = "VANTOR_PLAY_SERVICES";
constexpr const char* kNameVariable = "VANTOR_PLAY_NAME";
/// The number of matches to play; "0" for a single match that the test disturbs.
constexpr const char* kMatchesVariable = "VANTOR_PLAY_MATCHES";

/// 40 seconds, instead of the three minutes that players have.
constexpr const char* kTimeLimit = "PvpTimeLimit=40";
/// The match time from which on the heroes do nothing, in milliseconds.
constexpr int32_t kRestFrom = 32'000;

// Reports of a device, a line each.
constexpr const char* kLoading = "loading";
constexpr const char* kFighting = "fighting";
/// The player is at home; the number of his wins in this season follows.
constexpr const char* kHome = "home";
/// A match has ended; the fields of `Seen` follow.
constexpr const char* kResult = "result";

/// A match as a device has seen it.
struct Seen {
  std::string Room;
  char Winner = 0;
  char OwnTeam = 0;
  int32_t Trophies = 0;
  /// The score on the device, such as "score0:3,score1:2,".
  std::string Score;
};

std::istream& operator>>(std::istream& in, Seen& seen) {
  return in >> seen.Room >> seen.Winner >> seen.OwnTeam >> seen.Trophies >> seen.Score;
}

/// Synchronises the two players of a match, since one who searches much earlier than the other gets
/// a bot.
class Lobby {
 public:
  Lobby(const std::string& services, int match)
      : folder_(Format("{0}/lobby/{1}", services, match)) {}

  void Enter(const std::string& name) const { Files::CreateFolder(folder_ + "/" + name); }
  bool AreBothHere() const {
    return std::distance(std::filesystem::directory_iterator(folder_), {}) == 2;
  }

 private:
  const std::string folder_;
};

// The test `HelperProcess`, which plays the matches of one device

void FindMatch(ScriptedPlayer& player, int match = 0) {
  player.Click("ui_pvp_lobby/BtnChangeTeamTemplate");
  for (const char* hero : {"charRook", "charEmber", "charMarrow"}) {
    player.Click(std::string("ui_pvp_lobby/CharSelectListBox/") + hero);
  }
  player.Click("ui_pvp_lobby/BtnCloseTemplate");
  const Lobby lobby(std::getenv(kServicesVariable), match);
  lobby.Enter(std::getenv(kNameVariable));
  player.WaitFor("an opponent", [&] { return lobby.AreBothHere(); });
  player.Click("ui_pvp_lobby/BtnPlayTemplate");
}

std::string DescribeScore() {
  std::string text;
  for (const int player : {0, 1}) {
    const auto& results = PlayerManagerComponent::Find(player)->GetBattleResultsTracker();
    text += Format("score{0}:{1},", player, results.GetBattleResults()->ComputeTotalScore());
  }
  return text;
}

void PlayMatch(ScriptedPlayer& player, MissionPilot& pilot, std::ostream& report,
               const std::string& state_file) {
  const auto wait_for_time = [&](int32_t time) {
    player.WaitFor(Format("{0} ms of the match", time), [time] {
      return BattleManager::GetBattleTime() >= time || BattleManager::HasMissionEnded();
    });
  };
  pilot.IsFlying = true;
  wait_for_time(1);
  report << kFighting << std::endl;
  // The last actions before the decision may not reach all processes, whose states are compared, so
  // the heroes stop earlier.
  wait_for_time(kRestFrom);
  pilot.Rest();
  pilot.WaitUntilDecided();
  const auto& battle = dynamic_cast<ArenaBattleManager&>(*GameService::Get().BattleManager);
  ASSERT_FALSE(battle.GetMatchInfo()->IsBotMatch);
  const char winner = MissionComponent::GetCurrent()->WinningTeam;
  const char own_team = GameService::GetView().LocalPlayerTeam;
  // Waits for the last packets.
  player.Pass(1);
  Files::WriteAll(state_file, AsBytes(DescribeHeroes()));
  player.WaitToSee(MissionPilot::ARENA_CONTINUE_BUTTON);
  ASSERT_TRUE(battle.GetArenaResults());
  report << kResult << " " << battle.GetMatchInfo()->Room << " " << winner << " " << own_team << " "
         << battle.GetArenaResults()->TrophiesEarned << " " << DescribeScore() << std::endl;
  pilot.WaitUntilHome(MissionPilot::ARENA_CONTINUE_BUTTON);
}

/// Whatever disturbs the match, the player gets home by the buttons that he sees, and can play on.
void PlayDisturbedMatch(ScriptedPlayer& player, std::ostream& report) {
  player.Allow("");
  FindMatch(player);
  bool has_begun = false;
  bool has_fought = false;
  const auto is_between_states = [] {
    const auto& transitioner = GameService::Get().StateTransitioner;
    // There is no transitioner while the game restarts.
    return !transitioner || transitioner->IsTransitioning();
  };
  const auto answer_dialogs = [&] {
    // The results can still be seen while they are wiped away.
    if (is_between_states()) return;
    const std::string results =
        player.Sees("ui_battle_end_pvp") ? player.Read("ui_battle_end_pvp") : "";
    if (!results.empty()) {
      EXPECT_FALSE(player.Sees("ui_matchmaking")) << "the search is over";
    }
    if (player.TryClick(MissionPilot::ARENA_CONTINUE_BUTTON)) report << results << std::endl;
    for (const auto& [dialog, button] : {std::pair("ui_dialog_small", "BtnPrimaryTemplate"),
                                         std::pair("ui_generic_alert", "BtnSecondaryTemplate")}) {
      // A dialog may close by itself, as when the game restarts.
      const std::string text = player.Sees(dialog) ? player.Read(dialog) : "";
      if (player.TryClick(Format("{0}/{1}", dialog, button))) report << text << std::endl;
    }
  };
  const auto is_over = [&] {
    const bool is_home =
        dynamic_cast<HomeState*>(Service::GetStateMachine()->GetCurrentState()) != nullptr;
    if (!std::exchange(has_begun, has_begun || !is_home) && has_begun) report << kLoading << "\n";
    if (!has_fought && !is_home && BattleManager::GetBattleTime() > 0) {
      has_fought = true;
      report << kFighting << "\n";
    }
    report.flush();
    answer_dialogs();
    return has_begun && is_home && !is_between_states();
  };
  player.WaitFor("the way home", is_over);
  // Errors are shown at home. Some of them only appear after the game has asked the backend for the
  // result for a few seconds.
  player.WaitFor("the lobby", [&, arrival = Stopwatch()] {
    answer_dialogs();
    if (arrival.GetMilliseconds() < 3000) return false;
    // After the results the lobby opens by itself.
    if (!player.Sees("ui_pvp_lobby")) player.TryClick("ui_main_menu/arena");
    return player.Sees("ui_pvp_lobby/BtnPlayTemplate");
  });
  report << kHome << " " << PlayerMetaUtils::GetPlayer()->Arena->EventWins << std::endl;
}

TEST(DISABLED_ArenaDevice, HelperProcess) {
  const char* folder = std::getenv(kServicesVariable);
  if (!folder) GTEST_SKIP() << "the other tests start it";
  const std::string name = std::getenv(kNameVariable);
  const int matches = std::atoi(std::getenv(kMatchesVariable));
  TestServices services(folder, {.HasTrueClock = true, .IsRunningElsewhere = true});
  ScriptedPlayer player({.Settings = {kTimeLimit},
                         .TakesPictures = false,
                         .IsInRealTime = true,
                         .Services = &services,
                         .Name = "arena/" + name});
  // With late messages, a swap of heroes may arrive in parts, which the game reports as a de-sync.
  if (name.starts_with("bad line")) player.Allow("De-sync detected");
  player.WaitForStart();
  MissionPilot pilot(player);
  std::ofstream report(Format("{0}/{1}.report", folder, name));
  player.Click("ui_main_menu/arena");
  if (matches == 0) PlayDisturbedMatch(player, report);
  for (int match = 0; match < matches; match++) {
    FindMatch(player, match);
    PlayMatch(player, pilot, report, Format("{0}/{1}.state", folder, name));
  }
}

// The process that starts services and devices

bool Await(const std::function<bool()>& is_so,
           double seconds = ScriptedPlayer::REAL_PATIENCE_SECONDS) {
  const Stopwatch watch;
  while (!is_so()) {
    if (watch.GetMilliseconds() > seconds * 1000) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
  }
  return true;
}

class Device {
 public:
  Device(const std::string& services, const std::string& name, int matches)
      : report_(Format("{0}/{1}.report", services, name)),
        process_("*ArenaDevice.*", {Format("{0}={1}", kServicesVariable, services),
                                    Format("{0}={1}", kNameVariable, name),
                                    Format("{0}={1}", kMatchesVariable, matches)}) {}

  std::string GetReport() const {
    std::ifstream file(report_);
    return {std::istreambuf_iterator<char>(file), {}};
  }
  bool HasReported(const std::string& text) const {
    return GetReport().find(text) != std::string::npos;
  }
  /// Waits until the device has ended, and returns its matches.
  std::vector<Seen> Wait() {
    EXPECT_TRUE(process_.Wait()) << report_;
    std::vector<Seen> matches;
    std::ifstream file(report_);
    for (std::string word; file >> word;) {
      if (word == kResult) file >> matches.emplace_back();
    }
    return matches;
  }
  void Kill() { process_.Kill(); }
  /// For the other processes, a paused device has lost its connection.
  void SetPaused(bool is_paused) const { process_.SetPaused(is_paused); }

 private:
  const std::string report_;
  TestProcess process_;
};

/// Services for players who aren't beginners.
struct World {
  static constexpr int32_t WINS = 10;

  /// `server`: the command with which the services start the server of a match. By default, matches
  /// are short.
  explicit World(std::vector<std::string> arguments = {},
                 const std::string& server = Format("{0}/vantor \"$@\" {1}", GetBuildFolder(),
                                                    kTimeLimit))
      : Services(Folder.GetPath() + "/services",
                 {.HasTrueClock = true, .Arguments = WithServer(std::move(arguments), server)}) {
    Services.Grow({.ArenaWins = WINS});
  }
  std::vector<std::string> WithServer(std::vector<std::string> arguments,
                                      const std::string& server) const {
    const std::string program = Folder.GetPath() + "/server";
    Files::WriteAll(program, AsBytes("#!/bin/sh\nexec " + server));
    std::filesystem::permissions(program, std::filesystem::perms::owner_all);
    arguments.insert(arguments.end(), {"--game", program});
    return arguments;
  }
  std::string GetServerOutput() const {
    return std::string(AsText(Files::ReadAll(GetPath() + "/battles/1/output")));
  }
  /// The score of the last match on its server, in the format of `Seen::Score`.
  std::string GetScore() const {
    const std::string output = GetServerOutput();
    std::string score = output.substr(output.find("score0"));
    score = score.substr(0, score.find('}')) + ",";
    std::erase(score, ' ');
    return score;
  }
  /// The final state of the heroes in the last match, according to its server.
  std::string GetServerState() const {
    const std::string output = GetServerOutput();
    const std::string begin = "At the end: ";
    const size_t start = output.rfind(begin) + begin.size();
    return output.substr(start, output.find('\n', start) - start);
  }
  std::string GetState(const std::string& device) const {
    return std::string(AsText(Files::ReadAll(Format("{0}/{1}.state", GetPath(), device))));
  }
  std::string GetPath() const { return Folder.GetPath() + "/services"; }

  TemporaryFolder Folder;
  TestServices Services;
};

/// Checks the trophies that the backend has recorded. After a draw, both players may gain or lose
/// some.
void ExpectFairTrophies(const Seen& seen) {
  if (seen.Winner != Constants::DRAW_TEAM) {
    EXPECT_EQ(seen.Trophies > 0, seen.Winner == seen.OwnTeam);
  }
}

/// `silence`: for how many seconds of the first match one device is paused.
void PlayMatches(const std::string& name, size_t count, const std::vector<std::string>& arguments,
                 int silence = 0) {
  World world(arguments);
  // The services can't store the first result at once, as with a full disk.
  world.Services.FailWithStatus("external2.battle.end",
                                static_cast<int32_t>(TarvoShared::GameStatus::GenericError));
  Device first(world.GetPath(), name + " 1", static_cast<int>(count));
  Device second(world.GetPath(), name + " 2", static_cast<int>(count));
  if (silence > 0) {
    ASSERT_TRUE(Await([&] { return first.HasReported(kFighting); }));
    first.SetPaused(true);
    std::this_thread::sleep_for(std::chrono::seconds(silence));
    first.SetPaused(false);
  }
  const std::vector<Seen> of_first = first.Wait();
  const std::vector<Seen> of_second = second.Wait();
  ASSERT_EQ(of_first.size(), count);
  ASSERT_EQ(of_second.size(), count);
  EXPECT_TRUE(world.GetServerState().starts_with("player 0: ")) << world.GetServerState();
  for (const char* device : {" 1", " 2"}) {
    EXPECT_EQ(world.GetServerState(), world.GetState(name + device));
  }
  EXPECT_EQ(of_first.back().Score, world.GetScore());
  for (size_t match = 0; match < count; match++) {
    const Seen& one = of_first[match];
    const Seen& other = of_second[match];
    EXPECT_EQ(one.Room, other.Room);
    EXPECT_EQ(one.Winner, other.Winner);
    EXPECT_NE(one.OwnTeam, other.OwnTeam);
    EXPECT_EQ(one.Score, other.Score);
    ExpectFairTrophies(one);
    ExpectFairTrophies(other);
    const std::string end = Format("The server of battle {0} has ended with code 0", one.Room);
    EXPECT_TRUE(Await([&] { return world.Services.GetLog().find(end) != std::string::npos; }));
  }
}

/// Kills `victim` ("server", "relay" or "device") once both devices have reported `moment`.
void Disturb(const std::string& victim, const std::string& moment) {
  const std::string name = victim + " " + moment;
  SCOPED_TRACE(name);
  std::optional<World> world(std::in_place);
  const std::string path = world->GetPath();
  Device first(path, name + " 1", 0);
  Device second(path, name + " 2", 0);
  ASSERT_TRUE(Await([&] { return first.HasReported(moment) && second.HasReported(moment); }));
  std::vector<pid_t> servers;
  const auto count_servers = [&] {
    servers = FindProcesses({path + "/battles/"});
    return servers.size();
  };
  // A server that has just been started may not have its own command line yet.
  ASSERT_TRUE(Await([&] { return count_servers() == 1; }));
  if (victim == "server") kill(servers[0], SIGKILL);
  if (victim == "relay") world->Services.Restart();
  if (victim == "device") {
    first.Kill();
  } else {
    first.Wait();
  }
  second.Wait();
  EXPECT_TRUE(second.HasReported(kHome)) << second.GetReport();
  if (victim == "device" && moment == kFighting) {
    for (const std::string& text : {std::string("Victory"), std::string(" has left"),
                                    Format("{0} {1}", kHome, World::WINS + 1)}) {
      EXPECT_TRUE(second.HasReported(text)) << second.GetReport();
    }
  }
  EXPECT_TRUE(Await([&] { return count_servers() == 0; }));
  if (victim == "relay" && moment == kFighting) {
    EXPECT_NE(world->Services.GetLog().find("lost the connection in battle"), std::string::npos);
  }
}

/// Both players lose their connection, as when the network of the services fails.
void LoseBothLines() {
  World world;
  Device first(world.GetPath(), "cut off 1", 0);
  Device second(world.GetPath(), "cut off 2", 0);
  ASSERT_TRUE(Await([&] { return first.HasReported(kFighting) && second.HasReported(kFighting); }));
  // A connection that was slow while the maps loaded takes longer to time out.
  std::this_thread::sleep_for(std::chrono::seconds(5));
  for (const Device* device : {&first, &second}) device->SetPaused(true);
  EXPECT_TRUE(Await([&] {
    const std::string log = world.Services.GetLog();
    const std::string_view farewell = " has left ";
    return log.find(farewell) != log.rfind(farewell);
  }));
  for (const Device* device : {&first, &second}) device->SetPaused(false);
  first.Wait();
  second.Wait();
  EXPECT_NE(world.GetServerOutput().find("EndMission called { winner: \"-\""), std::string::npos)
      << "neither of them has won";
}

/// One player's laptop is closed. The match is decided without him, and after waking he sees the
/// result.
void SleepThroughTheEnd() {
  World world;
  Device sleeper(world.GetPath(), "asleep 1", 0);
  Device other(world.GetPath(), "asleep 2", 0);
  ASSERT_TRUE(
      Await([&] { return sleeper.HasReported(kFighting) && other.HasReported(kFighting); }));
  sleeper.SetPaused(true);
  other.Wait();
  EXPECT_TRUE(other.HasReported("Victory"));
  sleeper.SetPaused(false);
  const Stopwatch awake;
  EXPECT_TRUE(Await([&] { return sleeper.HasReported("the match is lost. Trophies: -"); }))
      << sleeper.GetReport();
  std::cout << Format("He knew after {0:F1} s\n", awake.GetMilliseconds() / 1000.0);
  sleeper.Wait();
}

/// The battle server needs the players' teams from the backend. Without a reply it exits, and all
/// players return home.
void MeetInVain() {
  World world;
  constexpr int32_t kOften = 100;
  world.Services.Fail("external2.battle.getAllSelections", FaultKind::Hang, kOften);
  Device first(world.GetPath(), "in vain 1", 0);
  Device second(world.GetPath(), "in vain 2", 0);
  ASSERT_TRUE(Await([&] { return first.HasReported(kLoading) && second.HasReported(kLoading); }));
  constexpr double kSeconds = 150;
  EXPECT_TRUE(Await(
      [&] { return world.Services.GetLog().find("has ended with code 4") != std::string::npos; },
      kSeconds));
  for (Device* device : {&first, &second}) {
    device->Wait();
    EXPECT_TRUE(device->HasReported(kHome)) << device->GetReport();
  }
}

/// The battle server exits before it has joined the match. The players must soon return home.
void MeetWithoutAServer() {
  World world({}, "sleep 10");
  Device first(world.GetPath(), "without server 1", 0);
  Device second(world.GetPath(), "without server 2", 0);
  ASSERT_TRUE(Await([&] { return first.HasReported(kLoading) && second.HasReported(kLoading); }));
  // Less than the minute that players wait for a slow server.
  constexpr double kSeconds = 45;
  EXPECT_TRUE(
      Await([&] { return first.HasReported(kHome) && second.HasReported(kHome); }, kSeconds));
  first.Wait();
  second.Wait();
}

/// Sends a random message, which is mostly forbidden and must not affect the honest player.
void Misbehave(ArenaPeer& cheat, std::mt19937& random) {
  const float nan = std::numeric_limits<float>::quiet_NaN();
  const PackedUInt32 number(random() % 4);
  // Any entity of the match, such as the opponent's hero or the cheat's own benched one.
  const InstanceId object = cheat.GetObjects()[random() % cheat.GetObjects().size()];
  switch (random() % 10) {
    case 0:
      return cheat.Order("SWAP_COMMAND", cheat.GetHero(), static_cast<int32_t>(random() % 5) - 1);
    case 1:
      return cheat.Order("LOOK_COMMAND", object, Vector3{nan, nan, nan}, Vector3{nan, 0, 0});
    case 2:
      return cheat.Order("WEAPON_ATTACK_COMMAND", object, number, PackedUInt32(~0U));
    case 3:
      return cheat.Order("ABILITY_COMMAND", object, number);
    case 4:
      return cheat.Order("NODE_MOVE_COMMAND", object, number, number, uint8_t{6}, false, number,
                         number);
    case 5:
      return cheat.Say(MsgType::AddPlayer, int16_t{0}, uint16_t{0});
    case 6:
      return cheat.Say(ArenaPeer::PLAYER_ID, cheat.GetOpponentId());
    case 7:
      return cheat.Say(MsgType::ObjectDestroy, object);
    case 8:
      return cheat.Say(MsgType::Owner, object, number);
    default:
      return cheat.Say(MsgType{38}, int16_t{0});
  }
}

/// A peer that runs no game, matched with an honest device.
struct Intruder {
  explicit Intruder(World& world) : Peer(world.Services), lobby_(world.GetPath(), 0) {
    lobby_.Enter("intruder");
  }
  /// Lets the peer act until something has happened.
  bool Await(const std::function<bool()>& has_happened,
             double seconds = ScriptedPlayer::REAL_PATIENCE_SECONDS) {
    return Vantor::Await(
        [&] {
          if (lobby_.AreBothHere()) Peer.Update();
          return has_happened();
        },
        seconds);
  }

  ArenaPeer Peer;

 private:
  Lobby lobby_;
};

void MeetACheat() {
  World world;
  Intruder intruder(world);
  ArenaPeer& cheat = intruder.Peer;
  Device honest(world.GetPath(), "honest", 1);
  ASSERT_TRUE(intruder.Await([&] { return cheat.HasBegun(); }));
  std::mt19937 random(1);
  const auto misbehave = [&] {
    // The cheat's valid actions do no harm either: he shoots into the air.
    cheat.LookAt({0, 1000, 0});
    for (int i = 0; i < 5; i++) Misbehave(cheat, random);
  };
  ASSERT_TRUE(intruder.Await([&] {
    misbehave();
    return honest.HasReported(kFighting);
  }));
  intruder.Await(
      [&] {
        misbehave();
        return !cheat.IsConnected();
      },
      15);
  EXPECT_TRUE(cheat.IsConnected()) << "so that the server has heard it all";
  const std::vector<uint8_t> much(300, 0xFF);
  EXPECT_TRUE(intruder.Await([&] {
    for (int i = 0; i < 1000; i++) cheat.SayBytes(much);
    return !cheat.IsConnected();
  }));
  const std::vector<Seen> seen = honest.Wait();
  ASSERT_EQ(seen.size(), 1U);
  EXPECT_EQ(seen[0].Room, cheat.GetRoom());
  EXPECT_EQ(seen[0].Winner, seen[0].OwnTeam) << "the other has been shown out";
  ExpectFairTrophies(seen[0]);
}

void MeetALiar() {
  World world;
  Intruder intruder(world);
  ArenaPeer& liar = intruder.Peer;
  Device honest(world.GetPath(), "deceived", 0);
  liar.OnConnect = [&] {
    liar.Say(MsgType::Ready);
    liar.Say(MsgType::AddPlayer, int16_t{0}, uint16_t{0});
    liar.Say(ArenaPeer::PLAYER_ID, liar.GetOpponentId());
  };
  EXPECT_TRUE(intruder.Await([&] { return honest.HasReported(kHome); }));
  EXPECT_FALSE(liar.HasBegun());
  honest.Wait();
}

// Loss in percent, delay and jitter in milliseconds, and a seed.
const std::vector<std::string> kBadLine = {"--bad-network", "10,150,50,1"};

const std::map<std::string, std::function<void()>> kPlays = {
    {"TwoPlayersSeeTheSameMatches", [] { PlayMatches("good line", 2, {}); }},
    {"ABadNetworkCostsNobodyHisVictory", [] { PlayMatches("bad line", 1, kBadLine, 5); }},
    {"PlayersGetHomeIfTheServerDiesWhileTheyLoad", [] { Disturb("server", kLoading); }},
    {"PlayersGetHomeIfTheServerDiesWhileTheyFight", [] { Disturb("server", kFighting); }},
    {"PlayersGetHomeIfTheRelayDiesWhileTheyLoad", [] { Disturb("relay", kLoading); }},
    {"PlayersGetHomeIfTheRelayDiesWhileTheyFight", [] { Disturb("relay", kFighting); }},
    {"PlayersGetHomeIfTheBackendDoesNotAnswerTheServer", MeetInVain},
    {"PlayersSoonGetHomeIfTheServerNeverJoins", MeetWithoutAServer},
    {"APlayerGetsHomeIfTheOpponentDiesWhileTheyLoad", [] { Disturb("device", kLoading); }},
    {"APlayerWinsIfTheOpponentDiesWhileTheyFight", [] { Disturb("device", kFighting); }},
    {"NobodyWinsIfBothConnectionsBreak", LoseBothLines},
    {"ADeviceThatSleptDuringTheEndShowsTheDefeat", SleepThroughTheEnd},
};

std::map<std::string, std::future<void>> running;

/// Starts the plays of all tests that will run.
struct AllPlays final : testing::Environment {
  void SetUp() override {
    const testing::UnitTest& tests = *testing::UnitTest::GetInstance();
    for (int i = 0; i < tests.total_test_suite_count(); i++) {
      const testing::TestSuite& suite = *tests.GetTestSuite(i);
      for (int j = 0; j < suite.total_test_count(); j++) {
        const testing::TestInfo& test = *suite.GetTestInfo(j);
        const std::string name = test.name();
        const auto play = kPlays.find(name.substr(name.find('/') + 1));
        if (!test.should_run() || play == kPlays.end()) continue;
        running[play->first] = std::async(std::launch::async, play->second);
      }
    }
  }
};
const auto* const all_plays = testing::AddGlobalTestEnvironment(new AllPlays);

/// Waits for the play that has the test's name.
struct Arena : testing::TestWithParam<std::string> {};
TEST_P(Arena, PlaySucceeds) { running.at(GetParam()).get(); }

std::vector<std::string> GetPlays() {
  std::vector<std::string> names;
  for (const auto& [name, play] : kPlays) names.push_back(name);
  return names;
}
INSTANTIATE_TEST_SUITE_P(, Arena, testing::ValuesIn(GetPlays()),
                         [](const auto& play) { return play.param; });

TEST(ArenaCheat, DoesNotAffectTheOpponent) {
  const TestApplication application;
  MeetACheat();
}
TEST(ArenaCheat, CannotJoinAsAnotherPlayer) {
  const TestApplication application;
  MeetALiar();
}

}  // namespace
}  // namespace Vantor
