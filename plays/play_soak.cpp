// Players go through missions, the home, their alliance and the arena, again and again, while
// messages are lost and battle servers, services and games die. `tools/soak` runs this for longer.

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <ctime>
#include <deque>
#include <thread>

#include "game/game_service.h"
#include "platform/input/key_code.h"
#include "platform/system/memory.h"
#include "player_meta/player_meta_utils.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/random_player.h"
#include "testing/play/scripted_player.h"
#include "testing/test_process.h"

namespace Vantor {
namespace {

using Clock = std::chrono::steady_clock;
using std::chrono::seconds;

// Environment variables for the players' processes.
constexpr const char* kFolder = "VANTOR_PLAY_FOLDER";
constexpr const char* kNumber = "VANTOR_PLAY_NUMBER";
/// For how many seconds the players act. Can also be set by hand, for longer runs.
constexpr const char* kSeconds = "VANTOR_SOAK_SECONDS";
constexpr int kPlayers = 3;

int GetNumber(const char* variable, int fallback) {
  const char* value = std::getenv(variable);
  return value ? std::atoi(value) : fallback;
}

// The player in each child process

class TirelessPlayer {
 public:
  TirelessPlayer(TestServices& services, int number)
      : player_({.TakesPictures = false,
                 .IsInRealTime = true,
                 .Services = &services,
                 .Name = Format("soak/{0}", number)}),
        random_(number),
        wanderer_(player_, number) {
    for (const char* text : kConsequences) player_.Allow(text);
    player_.WaitForStart();
  }

  /// Does something at random, and returns to the home screen. In every third minute, all players
  /// choose the arena. Otherwise they would seldom meet.
  void Act() {
    struct Deed {
      const char* Name;
      void (TirelessPlayer::*Do)();
    };
    static constexpr Deed kDeeds[] = {{"arena", &TirelessPlayer::PlayArena},
                                      {"mission", &TirelessPlayer::PlayMission},
                                      {"talk", &TirelessPlayer::Talk},
                                      {"wander", &TirelessPlayer::Wander},
                                      {"crash", &TirelessPlayer::Crash}};
    const bool is_arena_time = std::time(nullptr) / 60 % 3 == 0;
    const Deed& deed = kDeeds[is_arena_time ? 0 : random_() % std::size(kDeeds)];
    std::cout << "  " << deed.Name << std::endl;
    try {
      (this->*deed.Do)();
      wanderer_.GoHome();
    } catch (const PlayFailure& failure) {
      // Continues, since there may be more failures to find.
      ADD_FAILURE() << failure.what();
      Crash();
    }
  }

 private:
  /// Expected messages after disturbances of the services and the connection.
  static constexpr const char* kConsequences[] = {
      "Connection error. StatusCode", "Connection exception. StatusCode", "De-sync detected"};

  void PlayMission() {
    const MissionPilot pilot(player_);
    MissionPilot::Start("mission_bell_1");
    PassBattle();
  }

  void PlayArena() {
    const MissionPilot pilot(player_);
    player_.TryClick("ui_main_menu/arena");
    player_.Pass(2);
    player_.TryClick("ui_pvp_lobby/BtnChangeTeamTemplate");
    player_.Pass(1);
    for (const char* hero : {"charRook", "charEmber", "charMarrow"}) {
      player_.TryClick(std::string("ui_pvp_lobby/CharSelectListBox/") + hero);
    }
    player_.TryClick("ui_pvp_lobby/BtnCloseTemplate");
    player_.Pass(1);
    player_.TryClick("ui_pvp_lobby/BtnPlayTemplate");
    PassBattle();
  }

  /// Plays for a random time, so that some battles are left before they end.
  void PassBattle() { player_.Pass(10 + random_() % std::min(GetNumber(kSeconds, 0), 150)); }

  void Talk() {
    player_.TryClick("ui_main_menu/alliance");
    player_.Pass(2);
    player_.TryClick("Join");
    player_.Pass(2);
    for (int message = 0; message < 5; message++) {
      if (!player_.TryClick("ui_alliance/InputInputField")) return;
      player_.Type("All is well here.");
      player_.Press(KeyCode::RETURN);
      player_.Pass(1);
    }
  }

  void Wander() {
    for (int deed = 0; deed < 60; deed++) wanderer_.Act();
  }

  void Crash() {
    player_.Kill();
    player_.Launch();
    player_.WaitForStart();
  }

  ScriptedPlayer player_;
  std::mt19937 random_;
  RandomPlayer wanderer_;
};

TEST(DISABLED_Soaked, HelperProcess) {
  if (!getenv(kFolder)) GTEST_SKIP() << "the other test starts it";
  const Clock::time_point start = Clock::now();
  const seconds length(GetNumber(kSeconds, 0));
  TestServices services(getenv(kFolder), {.HasTrueClock = true, .IsRunningElsewhere = true});
  TirelessPlayer player(services, GetNumber(kNumber, 0));
  int32_t early_memory = 0;
  int32_t late_memory = 0;
  while (Clock::now() - start < length) {
    player.Act();
    int32_t& memory = Clock::now() - start < length / 3 ? early_memory : late_memory;
    memory = std::max(memory, Memory::GetPssSlow() >> 20);
  }
  std::cout << "  memory " << early_memory << " -> " << late_memory << " MB" << std::endl;
}

// The test, which starts the players' processes and kills services and battle servers

TEST(Soak, PlayersRecoverFromRandomFailures) {
  const seconds length(GetNumber(kSeconds, 40));
  const TemporaryFolder folder;
  {
    TestServices services(folder.GetPath(),
                          {.HasTrueClock = true, .Arguments = {"--bad-network", "2,60,20,1"}});
    services.Grow({.Level = 12,
                   .IsRich = true,
                   .HasAllCharacters = true,
                   .CharacterLevel = 12,
                   .HasAllMissions = true,
                   .Tutorials = {{"Script_tutorial_fue_arena2"}},
                   .ArenaWins = 10});
    std::deque<TestProcess> players;
    for (int number = 0; number < kPlayers; number++) {
      players.emplace_back("*Soaked.*", std::vector{Format("{0}={1}", kFolder, folder.GetPath()),
                                                    Format("{0}={1}", kNumber, number),
                                                    Format("{0}={1}", kSeconds, length.count())});
    }
    std::mt19937 random(1);
    const Clock::time_point start = Clock::now();
    while (Clock::now() - start < length) {
      std::this_thread::sleep_for(seconds(20 + random() % 20));
      if (random() % 6 == 0) {
        std::cout << "The services die" << std::endl;
        services.Restart();
        continue;
      }
      const std::vector<pid_t> servers = FindProcesses({"HeadlessServerRoom", folder.GetPath()});
      if (servers.empty()) continue;
      std::cout << "A battle server dies" << std::endl;
      kill(servers[random() % servers.size()], SIGKILL);
    }
    for (TestProcess& player : players) {
      EXPECT_TRUE(player.Wait()) << "see what this player has said";
    }
    EXPECT_EQ(services.GetLog().find("desynced"), std::string::npos);
  }
  const auto find_left = [&] { return FindProcesses({"vantor", folder.GetPath()}); };
  const Clock::time_point end = Clock::now();
  constexpr seconds kPatience(300);
  while (!find_left().empty() && Clock::now() - end < kPatience) {
    std::this_thread::sleep_for(seconds(1));
  }
  EXPECT_TRUE(find_left().empty()) << "a process has stayed";
}

}  // namespace
}  // namespace Vantor
