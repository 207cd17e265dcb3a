// Two players in two processes found an alliance, meet in it, talk, and open its crate.

#include <fcntl.h>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>

#include "game/game_service.h"
#include "platform/input/key_code.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

constexpr double kDay = 86'400;
// What the other process is told.
constexpr const char* kFolder = "VANTOR_PLAY_FOLDER";
constexpr const char* kLine = "VANTOR_PLAY_LINE";

/// One end of a line between the two processes, for what the game cannot tell them.
struct Line {
  int End;

  void Tell() const { EXPECT_EQ(write(End, "!", 1), 1); }
  void Hear() const {
    char word = 0;
    if (read(End, &word, 1) != 1) throw Exception("The other player has gone");
  }
  /// Returns when both have come so far, and what they have said is on its way: a game sends a
  /// message every two seconds.
  void Meet(ScriptedPlayer& player) const {
    player.Pass(3);
    Tell();
    Hear();
  }
};

/// The test `AllianceGuest`, in a process of its own.
class GuestProcess {
 public:
  explicit GuestProcess(const std::string& services_folder) {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0) throw Exception("There is no line");
    // Else the guest would wait for himself once this end is closed.
    fcntl(ends[0], F_SETFD, FD_CLOEXEC);
    line_ = {ends[0]};
    setenv(kFolder, services_folder.c_str(), 1);
    setenv(kLine, std::to_string(ends[1]).c_str(), 1);
    std::string words[] = {"/proc/self/exe", "--gtest_brief=1", "--gtest_also_run_disabled_tests",
                           "--gtest_filter=*AllianceGuest.*"};
    char* arguments[] = {words[0].data(), words[1].data(), words[2].data(), words[3].data(),
                         nullptr};
    if (posix_spawn(&process_, arguments[0], nullptr, nullptr, arguments, environ) != 0) {
      throw Exception("There is no guest");
    }
    close(ends[1]);
  }
  ~GuestProcess() {
    close(line_.End);
    int status = 0;
    waitpid(process_, &status, 0);
    EXPECT_EQ(status, 0) << "see what the guest has said";
  }

  const Line& GetLine() const { return line_; }

 private:
  Line line_{};
  pid_t process_ = 0;
};

struct Member {
  void Look(std::string_view station) {
    Player.Pass(1);
    Player.Look(station);
  }
  /// Looks again, which brings what the other player has done.
  void Reopen() {
    Player.Click("ui_dialog_nav_top/BackButton");
    Open();
  }
  void Say(std::string_view text) {
    Player.Click("ui_alliance/InputInputField");
    Player.Type(text);
    Player.Press(KeyCode::RETURN);
  }
  void Open() { Player.Click("ui_main_menu/alliance"); }
  /// In the week after the next, once the game is closed.
  void OpenCrate() {
    Player.Launch();
    Player.WaitForStart();
    Open();
    Player.WaitToSee("The crate is full!");
    Look("crate");
    const int32_t coins = PlayerMetaUtils::GetInventoryQuantity("item_cur_soft");
    Player.Click("ui_alliance/OpenTemplate");
    Player.WaitFor("the crate",
                   [&] { return PlayerMetaUtils::GetInventoryQuantity("item_cur_soft") > coins; });
    Player.Click("ui_reward_results/BtnContinueTemplate");
    Player.WaitToSee("ui_alliance");
    EXPECT_FALSE(Player.Sees("The crate is full!")) << "once for each member";
  }

  TestServices& Services;
  ScriptedPlayer Player{{.Settings = {"IsTutorialDisabled=true"}, .Services = &Services}};
};

TEST(Alliance, TwoPlayersMeetTalkAndShareACrate) {
  const TemporaryFolder folder;
  TestServices services(folder.GetPath());
  services.Grow({.Level = 10, .IsRich = true, .Tutorials = {{"Script_tutorial_fue_arena2"}}});
  Member founder{services};
  ScriptedPlayer& player = founder.Player;
  player.WaitForStart();
  founder.Open();
  player.WaitToSee("Lamplighters");
  founder.Look("join");
  player.Click("ui_alliance_join/ButtonCreateTemplate");
  player.Click("ui_alliances_popup/NameInputField");
  player.Type("Gulls");
  player.Click("ui_alliances_popup/ButtonTypeNextTemplate");
  player.WaitToSee("On request");
  founder.Look("create");
  player.Click("ui_alliances_popup/CreateTemplate");
  player.WaitToSee("ui_alliance/Gulls");

  const GuestProcess guest(folder.GetPath());
  // Who waits for the other lets no time pass: their clocks must not get far apart.
  guest.GetLine().Hear();
  founder.Reopen();
  player.WaitToSee("Welcome");
  founder.Look("request");
  player.Click("Welcome");
  player.WaitForBackend();
  guest.GetLine().Tell();
  guest.GetLine().Hear();
  founder.Say("Hello, who brings the biscuits?");
  guest.GetLine().Meet(player);
  player.WaitToSee("Ahoy, you ****", 600);
  founder.Look("talk");

  player.Click("ui_alliance/InfoButton");
  founder.Look("members");
  player.Click("ui_template_alliance_member_item#2");
  player.Click("Promote");
  player.WaitToSee("ui_alliances_popup/Boatswain");
  founder.Look("promoted");
  player.Click("ui_alliances_popup/NextCharButton");
  player.WaitToSee("ui_alliances_popup/Captain");
  guest.GetLine().Tell();
  player.Click("CloseButton");

  // The guest has closed his game. Wins of next week fill the crate, which opens on its Sunday.
  guest.GetLine().Hear();
  std::vector<std::string> ids;
  for (const auto& member : *GameService::Get().AllianceManager->GetAllianceData()->Members) {
    ids.push_back(*member->PlayerId);
  }
  player.Quit();
  services.PassTime(7 * kDay);
  for (const std::string& id : ids) services.Grow({.PlayerId = id, .ArenaWins = 10});
  services.PassTime(6 * kDay);
  guest.GetLine().Tell();
  founder.OpenCrate();
  guest.GetLine().Hear();

  player.Click("ui_alliance/InfoButton");
  player.Click("ui_template_alliance_member_item#2");
  player.Click("Put ashore");
  founder.Look("eject");
  player.Click("Yes");
  player.WaitFor("the farewell", [&] { return !player.Sees("ui_alliances_popup/Boatswain"); });
  guest.GetLine().Tell();
}

TEST(Alliance, HasAFlagCratesAndAWayOut) {
  const TemporaryFolder folder;
  TestServices services(folder.GetPath());
  services.Grow({.Level = 10, .IsRich = true, .Tutorials = {{"Script_tutorial_fue_arena2"}}});
  Member founder{services};
  ScriptedPlayer& player = founder.Player;
  player.WaitForStart();
  founder.Open();
  player.Click("ui_alliance_join/TemplateAllianceStatItemButton");
  player.WaitToSee("ui_alliances_popup");
  founder.Look("another crew");
  player.Click("ui_alliances_popup/SideTab2Template");
  founder.Look("about it");
  player.Click("CloseButton");

  player.Click("ui_alliance_join/ButtonCreateTemplate");
  player.Click("ui_alliances_popup/NameInputField");
  player.Type("Gulls");
  player.Click("ui_alliances_popup/ChangeTemplate");
  founder.Look("flags");
  player.Click("ui_alliances_popup/FlagOar");
  player.Click("ui_alliances_popup/ConfirmTemplate");
  founder.Look("form");
  EXPECT_TRUE(player.Sees("ui_alliances_popup/Gulls")) << "the form is as he has left it";
  player.Click("ui_alliances_popup/CreateTemplate");
  player.WaitToSee("ui_alliance/Gulls");

  player.Click("ui_alliance/ProgViewRewardsTemplate");
  player.WaitToSee("Crate 1");
  founder.Look("first crate");
  player.Click("ui_crate_info/NextCrateButton");
  player.WaitToSee("Crate 2");
  founder.Look("second crate");
  player.WaitToSee("×2,000");
  player.Click("CloseButton");

  player.Click("ui_alliance/InfoButton");
  player.Click("ui_alliances_popup/SideTab3Template");
  founder.Look("change");
  player.Click("ui_alliances_popup/ActionTemplate");
  founder.Look("leave");
  player.Click("Yes");
  player.WaitToSee("ui_alliance_join");
  EXPECT_FALSE(GameService::Get().AllianceManager->IsInAlliance());
}

TEST(DISABLED_AllianceGuest, AsksToJoinTalksAndIsPutAshore) {
  if (!getenv(kFolder)) GTEST_SKIP() << "the other test starts it";
  const Line line{std::atoi(getenv(kLine))};
  TestServices services(getenv(kFolder));
  Member guest{services};
  ScriptedPlayer& player = guest.Player;
  player.WaitForStart();
  guest.Open();
  player.Click("ui_alliance_join/InputPanelInputField");
  player.Type("nobody");
  player.Press(KeyCode::RETURN);
  player.WaitToSee("There is no such crew.");
  guest.Look("nobody");
  player.Click("ui_alliance_join/InputStateButton");
  player.Click("ui_alliance_join/InputPanelInputField");
  player.Type("gull");
  player.Press(KeyCode::RETURN);
  player.WaitToSee("ui_alliance_join/Gulls");
  player.Click("Ask");
  player.WaitToSee("Asked");
  guest.Look("asked");
  line.Tell();
  line.Hear();
  // The news comes with the answer to whatever he does next.
  player.Click("ui_alliance_join/InputStateButton");
  player.WaitToSee("ui_alliance/Gulls");
  line.Tell();
  guest.Say("Ahoy, you bilgerat");
  line.Meet(player);
  player.WaitToSee("Hello, who brings the biscuits?", 600);
  player.WaitToSee("Ahoy, you ****", 600);
  guest.Look("talk");
  line.Hear();
  guest.Reopen();
  player.WaitFor("the promotion", [&] {
    const auto& member = GameService::Get().AllianceManager->GetCurrentMember();
    return member && member->Role == 1;
  });
  player.Quit();
  line.Tell();

  line.Hear();
  guest.OpenCrate();
  line.Tell();
  line.Hear();
  player.WaitToSee("ui_alliance_join");
}

}  // namespace
}  // namespace Vantor
