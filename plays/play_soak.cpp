// Players go on and on, through missions, the home, their alliance and the arena, while messages
// are lost and battle servers, services and games die. `tools/soak` lets them do so for longer.

#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <thread>

#include "game/game_service.h"
#include "platform/input/key_code.h"
#include "player_meta/player_meta_utils.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/random_player.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

using Clock = std::chrono::steady_clock;
using std::chrono::seconds;

// What the players are told.
constexpr const char* kFolder = "VANTOR_PLAY_FOLDER";
/// Also by whoever wants it to take longer.
constexpr const char* kSeconds = "VANTOR_SOAK_SECONDS";
constexpr int kPlayers = 3;

int GetNumber(const char* variable, int fallback) {
  const char* value = std::getenv(variable);
  return value ? std::atoi(value) : fallback;
}

/// Of this process, in megabytes.
int GetMemory() {
  std::ifstream status("/proc/self/status");
  for (std::string line; std::getline(status, line);) {
    if (line.starts_with("VmRSS:")) return std::atoi(line.c_str() + 6) / 1024;
  }
  return 0;
}

// The tireless player

class TirelessPlayer {
 public:
  TirelessPlayer(TestServices& services, uint32_t seed)
      : player_({.TakesPictures = false, .IsInRealTime = true, .Services = &services}),
        random_(seed),
        wanderer_(player_, seed) {
    for (const char* text : kConsequences) player_.Allow(text);
    player_.WaitForStart();
  }

  /// Something of a minute or two, and the way home. Every third minute they all go to the arena,
  /// or they would seldom meet.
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
      // There may be more to find.
      ADD_FAILURE() << failure.what();
      Crash();
    }
  }

 private:
  /// Of what is done to the services and the line.
  static constexpr const char* kConsequences[] = {
      "UpdateTransport dangerous elapsed ms", "Connection error. StatusCode",
      "Connection exception. StatusCode", "De-sync detected",
      "Loading time is greater than expected"};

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

  /// Many come to their end, and some are left before it.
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

class DISABLED_Soaked : public testing::TestWithParam<int> {};

TEST_P(DISABLED_Soaked, PlayerGoesOn) {
  if (!getenv(kFolder)) GTEST_SKIP() << "the other test starts it";
  const Clock::time_point start = Clock::now();
  const seconds length(GetNumber(kSeconds, 0));
  TestServices services(getenv(kFolder), {.HasTrueClock = true, .IsRunningElsewhere = true});
  TirelessPlayer player(services, GetParam());
  int early_memory = 0;
  int late_memory = 0;
  while (Clock::now() - start < length) {
    player.Act();
    int& memory = Clock::now() - start < length / 3 ? early_memory : late_memory;
    memory = std::max(memory, GetMemory());
  }
  std::cout << "  memory " << early_memory << " -> " << late_memory << " MB" << std::endl;
}

INSTANTIATE_TEST_SUITE_P(All, DISABLED_Soaked, testing::Range(0, kPlayers));

// What is done to them

/// Processes whose command line contains both.
std::vector<pid_t> FindProcesses(std::string_view one, std::string_view other) {
  std::vector<pid_t> found;
  for (const auto& entry : std::filesystem::directory_iterator("/proc")) {
    const pid_t process = std::atoi(entry.path().filename().c_str());
    std::ifstream file(entry.path() / "cmdline");
    const std::string words{std::istreambuf_iterator<char>(file), {}};
    if (process > 0 && words.find(one) != std::string::npos &&
        words.find(other) != std::string::npos) {
      found.push_back(process);
    }
  }
  return found;
}

pid_t StartPlayer(const std::string& folder, int number) {
  setenv(kFolder, folder.c_str(), 1);
  std::string words[] = {"/proc/self/exe", "--gtest_brief=1", "--gtest_also_run_disabled_tests",
                         Format("--gtest_filter=*Soaked.*/{0}", number)};
  char* arguments[] = {words[0].data(), words[1].data(), words[2].data(), words[3].data(), nullptr};
  pid_t process = 0;
  EXPECT_EQ(posix_spawn(&process, arguments[0], nullptr, nullptr, arguments, environ), 0);
  return process;
}

TEST(Soak, HurtsNobodyForLong) {
  const seconds length(GetNumber(kSeconds, 40));
  setenv(kSeconds, std::to_string(length.count()).c_str(), 1);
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
    std::vector<pid_t> players;
    for (int number = 0; number < kPlayers; number++) {
      players.push_back(StartPlayer(folder.GetPath(), number));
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
      const std::vector<pid_t> servers = FindProcesses("HeadlessServerRoom", folder.GetPath());
      if (servers.empty()) continue;
      std::cout << "A battle server dies" << std::endl;
      kill(servers[random() % servers.size()], SIGKILL);
    }
    for (const pid_t player : players) {
      int status = 0;
      waitpid(player, &status, 0);
      EXPECT_EQ(status, 0) << "see what this player has said";
    }
    EXPECT_EQ(services.GetLog().find("desynced"), std::string::npos);
  }
  const Clock::time_point end = Clock::now();
  while (!FindProcesses("vantor", folder.GetPath()).empty() && Clock::now() - end < seconds(90)) {
    std::this_thread::sleep_for(seconds(1));
  }
  EXPECT_TRUE(FindProcesses("vantor", folder.GetPath()).empty()) << "a process has stayed";
}

}  // namespace
}  // namespace Vantor
