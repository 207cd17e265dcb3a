// Matches of two players as they are in the world: services, battle server and both devices are
// processes of their own, and time is real.

#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "battle/flow/arena_battle_manager.h"
#include "battle/match/battle_match_info.h"
#include "battle/mission/mission_component.h"
#include "content/configs/constants.h"
#include "game/game_service.h"
#include "player_model/model/player_model.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

constexpr const char* kServicesVariable = "VANTOR_PLAY_SERVICES";
constexpr const char* kReportVariable = "VANTOR_PLAY_REPORT";
constexpr const char* kMatchesVariable = "VANTOR_PLAY_MATCHES";
constexpr const char* kBadLineVariable = "VANTOR_PLAY_BAD_LINE";

int GetMatchCount() { return std::atoi(std::getenv(kMatchesVariable)); }

/// How a device has seen a match.
struct Seen {
  std::string Room;
  char Winner = 0;
  char OwnTeam = 0;
  int32_t Trophies = 0;
};

std::istream& operator>>(std::istream& in, Seen& seen) {
  return in >> seen.Room >> seen.Winner >> seen.OwnTeam >> seen.Trophies;
}

void PlayAgainstWhoeverComes() {
  const char* folder = std::getenv(kServicesVariable);
  if (!folder) GTEST_SKIP();
  TestServices services(folder, {.HasTrueClock = true, .IsRunningElsewhere = true});
  ScriptedPlayer player({.TakesPictures = false, .IsInRealTime = true, .Services = &services});
  // This machine may have other things to do.
  player.Allow("UpdateTransport dangerous elapsed ms");
  // Where messages are late, a swap can be noticed before all that belongs to it has come.
  if (std::getenv(kBadLineVariable)) player.Allow("De-sync detected");
  player.WaitForStart();
  MissionPilot pilot(player);
  std::ofstream report(std::getenv(kReportVariable));
  player.Click("ui_main_menu/arena");
  for (int match = 0; match < GetMatchCount(); match++) {
    player.Click("ui_pvp_lobby/BtnChangeTeamTemplate");
    for (const char* hero : {"charRook", "charEmber", "charMarrow"}) {
      player.Click(std::string("ui_pvp_lobby/CharSelectListBox/") + hero);
    }
    player.Click("ui_pvp_lobby/BtnCloseTemplate");
    player.Click("ui_pvp_lobby/BtnPlayTemplate");
    pilot.WaitUntilDecided();
    const auto& battle = dynamic_cast<ArenaBattleManager&>(*GameService::Get().BattleManager);
    ASSERT_FALSE(battle.GetMatchInfo()->IsBotMatch);
    const char winner = MissionComponent::GetCurrent()->WinningTeam;
    const char own_team = GameService::GetView().LocalPlayerTeam;
    player.WaitToSee(MissionPilot::ARENA_CONTINUE_BUTTON, 60);
    ASSERT_TRUE(battle.GetArenaResults());
    report << battle.GetMatchInfo()->Room << " " << winner << " " << own_team << " "
           << battle.GetArenaResults()->TrophiesEarned << std::endl;
    pilot.WaitUntilHome(MissionPilot::ARENA_CONTINUE_BUTTON);
  }
}

// The devices, which the tests below start as processes.
TEST(ArenaDevice, First) { PlayAgainstWhoeverComes(); }
TEST(ArenaDevice, Second) { PlayAgainstWhoeverComes(); }

class Device {
 public:
  /// `name`: "First" or "Second".
  Device(const std::string& services, const std::string& name)
      : report_(services + "/" + name + ".report") {
    setenv(kServicesVariable, services.c_str(), 1);
    setenv(kReportVariable, report_.c_str(), 1);
    std::string program = "/proc/self/exe";
    std::string filter = "--gtest_filter=ArenaDevice." + name;
    char* arguments[] = {program.data(), filter.data(), nullptr};
    if (posix_spawn(&process_, program.c_str(), nullptr, nullptr, arguments, environ) != 0) {
      throw Exception("Cannot start a device");
    }
    unsetenv(kServicesVariable);
  }
  /// What it has seen, when it has played.
  std::vector<Seen> Wait() {
    int status = 0;
    waitpid(process_, &status, 0);
    EXPECT_EQ(status, 0);
    std::ifstream file(report_);
    return {std::istream_iterator<Seen>(file), {}};
  }

 private:
  const std::string report_;
  pid_t process_ = 0;
};

void PlayMatches(size_t count, const std::vector<std::string>& services_arguments) {
  setenv(kMatchesVariable, std::to_string(count).c_str(), 1);
  const TemporaryFolder folder;
  TestServices services(folder.GetPath() + "/services",
                        {.HasTrueClock = true, .Arguments = services_arguments});
  services.Grow({.ArenaWins = 10});
  Device first(folder.GetPath() + "/services", "First");
  Device second(folder.GetPath() + "/services", "Second");
  const std::vector<Seen> of_first = first.Wait();
  const std::vector<Seen> of_second = second.Wait();
  ASSERT_EQ(of_first.size(), count);
  ASSERT_EQ(of_second.size(), count);
  for (size_t match = 0; match < count; match++) {
    const Seen& one = of_first[match];
    const Seen& other = of_second[match];
    EXPECT_EQ(one.Room, other.Room);
    EXPECT_EQ(one.Winner, other.Winner);
    EXPECT_NE(one.OwnTeam, other.OwnTeam);
    if (one.Winner != Constants::DRAW_TEAM) {
      EXPECT_EQ(one.Trophies > 0, one.Winner == one.OwnTeam);
      EXPECT_EQ(other.Trophies > 0, other.Winner == other.OwnTeam);
    }
    EXPECT_NE(
        services.GetLog().find(Format("The server of battle {0} has ended with code 0", one.Room)),
        std::string::npos);
  }
}

TEST(Arena, TwoPlayersMeetTwiceAndSeeTheSame) { PlayMatches(2, {}); }

TEST(Arena, ABadNetworkCostsNobodyHisVictory) {
  // In percent and milliseconds: what is lost, the delay, by how much that differs; and a seed.
  setenv(kBadLineVariable, "1", 1);
  PlayMatches(1, {"--bad-network", "10,150,50,1"});
  unsetenv(kBadLineVariable);
}

}  // namespace
}  // namespace Vantor
