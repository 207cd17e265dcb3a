// Alliances: a player founds one, and another in a second process joins, talks and opens its crate.

#include <fcntl.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdlib>
#include <optional>

#include "backend/client/connection/tarvo_client.h"
#include "backend/client/request_queue.h"
#include "core/collections/tuples.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/payloads/menu_payloads.h"
#include "platform/input/key_code.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/game_status.h"
#include "testing/play/scripted_player.h"
#include "testing/test_process.h"

namespace Vantor {
namespace {

constexpr double kDay = 86'400;
// Environment variables for the other process.
constexpr const char* kFolder = "VANTOR_PLAY_FOLDER";
constexpr const char* kLine = "VANTOR_PLAY_LINE";

/// A socket between the two processes, to synchronise their steps.
struct Line {
  int End;

  void Tell() const { EXPECT_EQ(write(End, "!", 1), 1); }
  void Hear() const {
    char word = 0;
    if (read(End, &word, 1) != 1) throw Exception("The other player has gone");
  }
  /// Waits for the other process. The game keeps running, or the chat service would drop it after
  /// 10 s, but little game time passes, so that the clocks of the two stay close.
  void Hear(ScriptedPlayer& player) const {
    pollfd end = {.fd = End, .events = POLLIN, .revents = 0};
    while (poll(&end, 1, 100) == 0) player.Step(0.005);
    Hear();
  }
  /// Returns once both processes have called this, and their last chat messages are on the way: a
  /// game sends one every two seconds.
  void Meet(ScriptedPlayer& player) const {
    player.Pass(3);
    Tell();
    Hear(player);
  }
};

/// Runs the test `AllianceGuest` in another process, connected by a `Line`.
class Guest {
 public:
  explicit Guest(const std::string& services_folder) {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0) throw Exception("There is no line");
    // A guest who inherited this end of the socket would not notice when it is closed here.
    fcntl(ends[0], F_SETFD, FD_CLOEXEC);
    line_ = {ends[0]};
    process_.emplace("*AllianceGuest.*", std::vector{Format("{0}={1}", kFolder, services_folder),
                                                     Format("{0}={1}", kLine, ends[1])});
    close(ends[1]);
  }
  ~Guest() {
    close(line_.End);
    EXPECT_TRUE(process_->Wait()) << "see what the guest has said";
  }

  const Line& GetLine() const { return line_; }

 private:
  Line line_{};
  std::optional<TestProcess> process_;
};

struct Member {
  /// Opens the alliance's screen again. While it is open, the game polls more often for changes.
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
  /// To be called when the game is closed and the crate is ready.
  void OpenCrate() {
    Player.Launch();
    Player.WaitForStart();
    Open();
    Player.WaitToSee("The crate is ready!");
    Player.Look("crate", 1);
    const int32_t coins = PlayerMetaUtils::GetInventoryQuantity("item_cur_soft");
    Player.Click("ui_alliance/OpenTemplate");
    Player.WaitFor("the crate",
                   [&] { return PlayerMetaUtils::GetInventoryQuantity("item_cur_soft") > coins; });
    Player.Click("ui_reward_results/BtnContinueTemplate");
    Player.WaitToSee("ui_alliance");
    EXPECT_FALSE(Player.Sees("The crate is ready!")) << "once for each member";
  }

  TestServices& Services;
  ScriptedPlayer Player{{.Services = &Services}};
};

/// A player who can pay for an alliance, at the list of existing ones.
struct Founder : Member {
  explicit Founder(TestServices& services) : Member{Prepare(services)} {
    Player.WaitForStart();
    Open();
    Player.WaitToSee("Lamplighters");
  }
  void FillInForm() {
    Player.Click("ui_alliance_join/ButtonCreateTemplate");
    Player.Click("ui_alliances_popup/NameInputField");
    Player.Type("Gulls");
  }
  void Found() {
    Player.Click("ui_alliances_popup/CreateTemplate");
    Player.WaitToSee("ui_alliance/Gulls");
  }

 private:
  static TestServices& Prepare(TestServices& services) {
    services.Grow({.Level = 10, .IsRich = true, .Tutorials = {{"Script_tutorial_fue_arena2"}}});
    return services;
  }
};

TEST(Alliance, TwoPlayersChatAndShareACrate) {
  const TemporaryFolder folder;
  TestServices services(folder.GetPath());
  Founder founder(services);
  ScriptedPlayer& player = founder.Player;
  player.Look("join", 1);
  founder.FillInForm();
  player.Click("ui_alliances_popup/ButtonTypeNextTemplate");
  player.WaitToSee("On request");
  player.Look("create", 1);
  player.Click("ui_alliances_popup/ButtonTypeNextTemplate");
  player.WaitToSee("Closed");
  founder.Found();
  founder.Say("   ");
  founder.Say("Hello, who brings the biscuits?");
  player.WaitToSee("Hello, who brings the biscuits?");
  EXPECT_EQ(player.Count("ui_template_alliance_chat"), 1) << "blanks alone are not sent";

  const Guest guest(folder.GetPath());
  guest.GetLine().Hear(player);
  AllianceInfo gulls;
  gulls.Name = "Gulls";
  gulls.Icon = "FlagOar";
  gulls.Type = TarvoShared::AllianceEnrollmentType::Request;
  AllianceManager::Get().EditAlliance(gulls);
  guest.GetLine().Hear(player);
  founder.Reopen();
  player.WaitToSee("Welcome");
  player.Look("request", 1);
  services.FailWithStatus("guild.join.accept",
                          static_cast<int32_t>(TarvoShared::GameStatus::GuildIsFull));
  player.Allow("guild.join.accept");
  player.Click("Welcome");
  player.WaitForBackend();
  player.Pass(1);
  player.Click("Welcome");
  player.WaitForBackend();
  guest.GetLine().Tell();
  guest.GetLine().Hear(player);
  guest.GetLine().Meet(player);
  player.WaitToSee("Ahoy, you ****", 600);
  player.Look("talk", 1);

  player.Click("ui_alliance/InfoButton");
  player.Look("members", 1);
  player.Click("ui_template_alliance_member_item#2");
  player.Click("Promote");
  player.WaitToSee("ui_alliances_popup/Boatswain");
  player.Look("promoted", 1);
  player.Click("ui_alliances_popup/NextCharButton");
  player.WaitToSee("ui_alliances_popup/Captain");
  player.Click("ui_alliances_popup/PrevCharButton");
  player.WaitToSee("ui_alliances_popup/Boatswain");
  guest.GetLine().Tell();
  player.Click("CloseButton");

  // The guest has closed his game. Wins of next week fill the crate, which opens on Sunday.
  guest.GetLine().Hear(player);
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
  guest.GetLine().Hear(player);

  player.Click("ui_alliance/InfoButton");
  player.Click("ui_template_alliance_member_item#2");
  player.Click("Put ashore");
  player.Look("eject", 1);
  player.Click("Yes");
  player.WaitFor("the farewell", [&] { return !player.Sees("ui_alliances_popup/Boatswain"); });
  guest.GetLine().Tell();
}

TEST(Alliance, CanBeFoundedEditedAndLeft) {
  const TemporaryFolder folder;
  TestServices services(folder.GetPath());
  Founder founder(services);
  ScriptedPlayer& player = founder.Player;
  player.Click("ui_alliance_join/TemplateAllianceStatItemButton");
  player.WaitToSee("ui_alliances_popup");
  player.Look("another crew", 1);
  player.Click("ui_alliances_popup/SideTab2Template");
  player.Look("about it", 1);
  player.Click("CloseButton");

  founder.FillInForm();
  player.Click("ui_alliances_popup/ChangeTemplate");
  player.Click("CloseButton");
  // The reopened form is empty.
  founder.FillInForm();
  player.Click("ui_alliances_popup/ChangeTemplate");
  player.Look("flags", 1);
  player.Click("ui_alliances_popup/FlagOar");
  player.Click("ui_alliances_popup/ConfirmTemplate");
  player.Look("form", 1);
  EXPECT_TRUE(player.Sees("ui_alliances_popup/Gulls")) << "the form is as he has left it";
  founder.Found();

  player.Click("ui_alliance/ProgViewRewardsTemplate");
  player.WaitToSee("Crate 1");
  player.Look("first crate", 1);
  player.Click("ui_crate_info/NextCrateButton");
  player.WaitToSee("Crate 2");
  player.Look("second crate", 1);
  player.WaitToSee("×2,000");
  player.Click("CloseButton");

  player.Click("ui_alliance/InfoButton");
  player.Click("ui_alliances_popup/SideTab3Template");
  player.Click("ui_alliances_popup/DescriptionInputField");
  player.Type("Early risers");
  EXPECT_FALSE(player.TryClick("ui_alliances_popup/SideTab3Template")) << "it would lose that";
  player.Look("change", 1);
  player.Click("ui_alliances_popup/ChangeTemplate");
  player.WaitToSee("ui_alliances_popup/ConfirmTemplate");
  // Another member demotes the player.
  AllianceManager::Get().GetCurrentMember()->Role = 0;
  SendClientEvent(EventId::AllianceUpdated);
  player.WaitUntilGone("ui_alliances_popup/ConfirmTemplate");
  player.Click("ui_alliances_popup/ActionTemplate");
  player.Look("leave", 1);
  player.Click("Yes");
  player.WaitToSee("ui_alliance_join");
  player.WaitUntilGone("ui_alliances_popup");
  EXPECT_FALSE(GameService::Get().AllianceManager->IsInAlliance());

  player.Click("ui_alliance_join/InputPanelInputField");
  player.Type("#2");
  player.Click("ui_alliance_join/InputStateButton");
  player.WaitUntilGone("ui_alliance_join/Lamplighters");
  player.Look("found by number", 1);
  player.Click("ui_alliance_join/InputStateButton");
  player.WaitToSee("ui_alliance_join/Lamplighters");
  services.FailWithStatus(
      "guild.join.request",
      static_cast<int32_t>(TarvoShared::GameStatus::GuildScoreRequirementNotMet));
  player.Allow("guild.join.request");
  // Pressing "Ask" ends the input, which starts a search without results.
  player.Click("ui_alliance_join/InputPanelInputField");
  player.Type("nobody");
  player.Hold("Ask", 0.3);
  player.WaitToSee("Your level is too low for this crew.");
  EXPECT_FALSE(player.Sees("Asked"));
}

TEST(Alliance, APlayerEjectedWhileShoppingReturnsToTheSearchForAlliances) {
  const TemporaryFolder folder;
  TestServices services(folder.GetPath());
  Founder founder(services);
  founder.FillInForm();
  founder.Found();
  SendClientEvent(EventId::ShopButtonClicked, Boxed(ShopTabType::Currency));
  founder.Player.WaitToSee("ui_shop");
  AllianceManager::Get().LeaveAlliance();
  founder.Player.Pass(1);
  founder.Player.Click("ui_dialog_nav_top/BackButton");
  founder.Player.WaitToSee("ui_alliance_join");
  EXPECT_FALSE(founder.Player.Sees("ui_alliance/Gulls"));
}

TEST(Alliance, APlayerEjectedWhileACrateIsOpenReturnsToTheSearchForAlliances) {
  const TemporaryFolder folder;
  TestServices services(folder.GetPath());
  Founder founder(services);
  founder.FillInForm();
  founder.Found();
  AllianceCrateRedeemEventInfo crate;
  crate.CrateUid = "crate_alliance_1";
  SendClientEvent(EventId::AllianceCrateOpened, crate);
  founder.Player.WaitToSee("ui_reward_results/BtnContinueTemplate");
  AllianceManager::Get().LeaveAlliance();
  founder.Player.Click("ui_reward_results/BtnContinueTemplate");
  founder.Player.WaitToSee("ui_alliance_join");
  EXPECT_FALSE(founder.Player.Sees("ui_alliance"));
}

TEST(Alliance, ClosesADialogWhenTheMenuBehindItChanges) {
  const TemporaryFolder folder;
  TestServices services(folder.GetPath());
  Founder founder(services);
  founder.FillInForm();
  founder.Found();
  founder.Player.Click("ui_alliance/InfoButton");
  founder.Player.Click("ui_alliances_popup/ActionTemplate");
  founder.Player.WaitToSee("ui_generic_alert/Yes");
  // As if another member had ejected the player.
  AllianceManager::Get().LeaveAlliance();
  founder.Player.WaitToSee("ui_alliance_join");
  founder.Player.WaitUntilGone("ui_template_popup");
  EXPECT_FALSE(founder.Player.Sees("ui_generic_alert"));
}

TEST(Alliance, RequestsDoNotPileUpDuringASleep) {
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow({.Level = 12, .Tutorials = {{"Script_tutorial_fue_arena2"}}});
  player.WaitForStart();
  player.Click("ui_main_menu/alliance");
  player.WaitToSee("ui_alliance_join");
  player.WaitForBackend();
  player.Step(kDay / 4);
  EXPECT_LT(GameService::Get().TarvoClient->GetRequestQueue()->GetNumUnsentCommands(), 10);
}

TEST(DISABLED_AllianceGuest, HelperProcess) {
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
  player.Look("nobody", 1);
  player.Click("ui_alliance_join/InputStateButton");
  player.Click("ui_alliance_join/InputPanelInputField");
  player.Type("gull");
  player.Press(KeyCode::RETURN);
  player.WaitToSee("ui_alliance_join/Gulls");
  EXPECT_FALSE(player.Sees("Ask")) << "it is closed";
  line.Tell();
  player.WaitToSee("Ask", 600);
  player.Click("Ask");
  player.WaitToSee("Asked");
  player.Look("asked", 1);
  line.Tell();
  line.Hear(player);
  player.WaitToSee("ui_alliance/Gulls", 60);
  line.Tell();
  // This message arrives when the guest joins the channel. Before that, his own are only queued.
  player.WaitToSee("Hello, who brings the biscuits?", 600);
  guest.Say("Ahoy, you bilgerat");
  line.Meet(player);
  player.WaitToSee("Ahoy, you ****", 600);
  player.Look("talk", 1);
  line.Hear(player);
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
  line.Hear(player);
  player.WaitToSee("ui_alliance_join");
}

}  // namespace
}  // namespace Vantor
