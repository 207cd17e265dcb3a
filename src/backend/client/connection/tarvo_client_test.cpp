#include "backend/client/connection/tarvo_client.h"

#include <gtest/gtest.h>

#include "backend/args/account_args.h"
#include "backend/client/connection/desync_report.h"
#include "backend/client/connection/tarvo_context.h"
#include "backend/client/request_queue.h"
#include "backend/results/director_result.h"
#include "backend/results/login_results.h"
#include "camera_input/input_manager.h"
#include "content/configs/settings.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "core/host/timers.h"
#include "core/logging/debug.h"
#include "game/fatal_error.h"
#include "game/game_service.h"
#include "platform/system/clock.h"
#include "platform/system/folders.h"
#include "player_meta/player_meta_utils.h"
#include "services/host/services_client.h"
#include "testing/play/scripted_player.h"
#include "testing/test_player.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {
namespace {

using TarvoShared::PlayerIdArgs;

constexpr const char* kPurchase = "player.currency.convertSoft";

struct Connection : testing::Test {
  static TarvoClient& GetClient() { return *GameService::Get().TarvoClient; }
  static TarvoContext& GetContext() { return *GameService::Get().TarvoContext; }
  static int32_t GetCoins(const TarvoShared::PlayerModel& model) {
    return model.Inventory->GetQuantity("item_cur_soft");
  }

  /// Stops right after the login: the home would show the day's rewards, and so reset
  /// `HasLoginRewards`.
  void LogIn() {
    Player.WaitFor("the login", [] {
      const TarvoClient* client = TarvoClient::GetInstance();
      return client && client->IsLoggedIn();
    });
  }
  void Start() {
    Player.WaitForStart();
    Player.WaitForBackend();
  }
  void BuyCoins() { ASSERT_TRUE(PlayerMetaUtils::ConvertHardToSoftCurrency(100, "", "")); }
  TarvoShared::PlayerModel GetStored() { return Services.GetAccount(GetContext().PlayerId); }
  void WaitForReload() {
    Player.WaitFor("the reload", [] { return !TarvoClient::GetInstance(); });
  }
  /// Clicks a dialog's button, which must reload the game.
  void Press(const char* text_id) {
    Player.Click(Service::GetLang().Get(text_id));
    WaitForReload();
  }
  void ExpectFailure(const std::string& cause, FatalErrorEnum code) {
    Player.Expect(cause);
    Player.Expect(Format("Fatal error encountered (Code {0})", static_cast<int>(code)));
    Player.Allow("command failed. Status");
    Player.WaitFor("the start", [] { return TarvoClient::GetInstance(); });
  }

  ScriptedPlayer Player{
      {.Settings = {"IsTutorialDisabled=true"}, .TakesPictures = false, .IsGreeted = true}};
  TestServices& Services = Player.GetServices();
};

TEST_F(Connection, MakesAnAccountOnceAndKeepsItsSecretsOutOfTheLogs) {
  LogIn();
  const TarvoContext first = GetContext();
  EXPECT_TRUE(first.IsNewPlayer && first.HasLoginRewards);
  Start();
  const std::string token = *GetClient().GetRequestQueue()->GetAuthKey();
  GetClient().LogMetric("counter", "Memory", "peak", 7);
  Player.Step(20);
  Player.WaitFor("the metric",
                 [&] { return Services.GetLog().find("Memory.peak: 7") != std::string::npos; });
  for (const std::string& secret : {first.PlayerSecret, first.BattleToken, token}) {
    EXPECT_FALSE(Player.HasLogged(secret));
    EXPECT_EQ(Services.GetLog().find(secret), std::string::npos);
  }
  Player.Quit();
  Player.Launch();
  LogIn();
  EXPECT_EQ(GetContext().PlayerId, first.PlayerId);
  EXPECT_FALSE(GetContext().IsNewPlayer || GetContext().HasLoginRewards);
}

TEST_F(Connection, TheBackendsSettingsDoNotReplaceTheUsersSettings) {
  Services.Send("local.setClientSettings",
                Tarvo::XRQJsonAdapter::DeserializeFromString<TarvoShared::GetClientSettingsResult>(
                    R"({"settings":[{"name":"BotLevel","value":"7"},
                                    {"name":"IsHeadlessServer","value":"true"},
                                    {"name":"IsTutorialDisabled","value":"false"}]})"));
  Player.Expect("may not set \"IsHeadlessServer\"");
  Start();
  EXPECT_EQ(Settings::GetInstance().BotLevel, 7);
  EXPECT_TRUE(Settings::GetInstance().IsTutorialDisabled);
}

TEST_F(Connection, APurchaseIsAppliedOnceDespiteTemporaryFailures) {
  Services.Grow({.IsRich = true});
  Start();
  const std::function<void()> kTroubles[] = {
      [&] { Services.Fail(kPurchase, FaultKind::LoseReply, 9); },
      [&] { Services.Fail(kPurchase, FaultKind::ServerError, 4); },
      [&] { Services.FailWithStatus(kPurchase, 800, 2); },
      [&] { Services.FailWithStatus(kPurchase, 916, 7); },
      [&] { Services.PassTime(13 * 3600); },
  };
  for (const auto& make_trouble : kTroubles) {
    const int32_t coins = GetCoins(GetStored());
    make_trouble();
    BuyCoins();
    Player.WaitForBackend();
    EXPECT_EQ(GetCoins(GetStored()), coins + 100);
    EXPECT_TRUE(GetStored() == *GetClient().GetPlayerModel());
  }
}

TEST_F(Connection, AnOutageLosesNoCommandsUnlessThePlayerGivesUp) {
  Services.Grow({.IsRich = true});
  Start();
  const std::string notice = Service::GetLang().Get(StringId::OUTAGE_DESC);
  const int32_t coins = GetCoins(GetStored());
  // Allows all errors, since the home can't load its pictures either.
  Player.Allow("");
  Services.Kill();
  for (int i = 0; i < 3; i++) BuyCoins();
  GetClient().CallBlockingCommand(GetClient().CreateNewCommand("keepAlive", PlayerIdArgs()));
  Player.WaitToSee(notice);
  Player.Pass(120);
  Services.Restart();
  Player.WaitUntilGone(notice);
  Player.WaitForBackend();
  EXPECT_TRUE(Service::GetUserInput().IsEnabled());
  EXPECT_EQ(GetCoins(GetStored()), coins + 300);

  Services.Kill();
  BuyCoins();
  Player.WaitToSee(notice);
  GetClient().CallBlockingCommand(GetClient().CreateNewCommand("keepAlive", PlayerIdArgs()));
  Press(StringId::OUTAGE_BUTTON);
  // The next start also shows the notice while the backend is down.
  Player.Pass(4);
  EXPECT_FALSE(Player.Sees(notice));
  Player.WaitToSee(notice);
  Services.Restart();
  Start();
  EXPECT_EQ(GetCoins(GetStored()), coins + 300);
}

TEST_F(Connection, ShowsNoOutageNoticeRightAfterTheDeviceWasAsleep) {
  Start();
  Player.Allow("");
  Services.Kill();
  Player.Step(3600);
  Player.Pass(3);
  EXPECT_TRUE(GetClient().GetRequestQueue()->IsSending());
  EXPECT_FALSE(Player.Sees(Service::GetLang().Get(StringId::OUTAGE_DESC)));
  Services.Restart();
  Player.WaitForBackend();
}

TEST_F(Connection, PurchasesSucceedAfterTheDevicesClockWasSet) {
  Services.Grow({.IsRich = true});
  Start();
  for (const double hours : {20, -50}) {
    Clock::MoveCalendar(hours * 3600);
    const int32_t coins = GetCoins(GetStored());
    BuyCoins();
    Player.WaitForBackend();
    EXPECT_EQ(GetCoins(GetStored()), coins + 100);
  }
}

TEST_F(Connection, ABlockingCommandDisablesInputAndPostponesActionsUntilItsReply) {
  Start();
  Services.FailWithStatus("player.keepAlive", 916, 2);
  int runs = 0;
  bool is_answered = false;
  GetClient().CallBlockingCommand(
      GetClient().CreateNewCommand("keepAlive", PlayerIdArgs()).SetCallback([&](auto&) {
        is_answered = true;
      }));
  GetClient().CallPotentiallyPostponedAction([] { throw Exception("A refresh has failed"); });
  GetClient().CallPotentiallyPostponedAction([&] { runs++; });
  Player.Expect("A refresh has failed");
  Player.WaitFor("the answer", [&] {
    EXPECT_EQ(Service::GetUserInput().IsEnabled(), is_answered);
    EXPECT_TRUE(is_answered || runs == 0);
    return is_answered;
  });
  Player.Step();
  GetClient().CallPotentiallyPostponedAction([&] { runs++; });
  EXPECT_EQ(runs, 2);

  // If the command keeps failing, the outage notice appears.
  Services.FailWithStatus("player.keepAlive", 916, 9);
  GetClient().CallBlockingCommand(GetClient().CreateNewCommand("keepAlive", PlayerIdArgs()));
  const std::string notice = Service::GetLang().Get(StringId::OUTAGE_DESC);
  Player.WaitToSee(notice);
  Player.WaitUntilGone(notice);
}

TEST_F(Connection, AFailureDialogCanBeClickedWhileInputIsDisabled) {
  constexpr int32_t kLoginElsewhere = 917;
  for (const int32_t status : {3000, kLoginElsewhere}) {
    SCOPED_TRACE(status);
    Start();
    if (status != kLoginElsewhere) Player.Expect(Format("status of: {0}", status));
    Player.Allow("Fatal error encountered");
    // Screens disable the input too, for instance while a crate opens.
    Subscription lock = UIUtils::LockUiInput();
    Services.FailWithStatus("player.keepAlive", status);
    GetClient().CallCommand(GetClient().CreateNewCommand("keepAlive", PlayerIdArgs()));
    const char* button = status == kLoginElsewhere ? StringId::CONFIRM : StringId::RELOAD;
    Player.Reach(Service::GetLang().Get(button));
    lock.End();
    Press(button);
  }
}

TEST_F(Connection, TellsPlayersThatTheGameHasChangedIfTheirContentIsTooOld) {
  constexpr int32_t kOldContent = 7004;
  Start();
  Player.Expect("Fatal error encountered");
  Player.Allow(Format("tatus of: {0}", kOldContent));
  Services.FailWithStatus("player.keepAlive", kOldContent);
  GetClient().CallCommand(GetClient().CreateNewCommand("keepAlive", PlayerIdArgs()));
  Player.WaitToSee(Service::GetLang().Get(StringId::OLD_CONTENT_DESC));
  Press(StringId::RELOAD);
}

TEST_F(Connection, APurchaseWaitsForALoginThatIsResentWithANewToken) {
  Services.Grow({.IsRich = true});
  Start();
  const int32_t coins = GetCoins(GetStored());
  Services.FailWithStatus("player.login", 800);
  GetClient().LogInAgain();
  bool has_bought = false;
  GetClient().CallPotentiallyPostponedAction([&] {
    BuyCoins();
    has_bought = true;
  });
  Player.WaitFor("the purchase", [&] { return has_bought; });
  Player.WaitForBackend();
  EXPECT_EQ(GetCoins(GetStored()), coins + 100);
  EXPECT_TRUE(GetStored() == *GetClient().GetPlayerModel());
}

TEST_F(Connection, ReportsHowGameAndBackendAccountsDiffer) {
  Start();
  GetClient().GetPlayerModel()->SpendMod = 5;
  const std::string line = "'.spendMod' is 5 on client but 0 on server";
  Player.Expect(line);
  BuyCoins();
  Player.WaitFor("the report", [&] { return Services.GetLog().find(line) != std::string::npos; });
}

struct Failure {
  const char* Action;
  FaultKind Kind;
  int32_t Status;
  const char* Cause;
  /// The id of the text with which the dialog explains the failure, if it does.
  const char* Advice = nullptr;
};

TEST_F(Connection, EveryStartFailureShowsADialogThatReloadsTheGame) {
  using enum FaultKind;
  const Failure kFailures[] = {
      {"director", ServerError, 0, "Bad response code: 500", StringId::CONNECTION_ERROR_DESC},
      {"director", Garbage, 0, "JsonDeserializationException"},
      {"auth.preauth.generatePlayer", Status, 7000, "generatePlayer command failed. Status: 7000"},
      // The services' clock begins at a fixed date, so the dialog blames the device's clock.
      {"auth.getAuthToken", Status, 800, "AuthRenewException", StringId::CLOCK_ERROR_DESC},
      {"player.login", Status, 6666, "status of: 6666"},
      {"player.login", Status, 7003, "status of: 7003", StringId::NEW_PLAYERS_DESC},
      {"player.login", Status, 0, "The login has brought no account"},
      {"player.getClientSettings", Empty, 0, "got empty data"},
  };
  for (const Failure& failure : kFailures) {
    SCOPED_TRACE(failure.Cause);
    const std::string action = failure.Action;
    if (failure.Kind == Status) {
      Services.FailWithStatus(action, failure.Status);
    } else {
      Services.Fail(action, failure.Kind, failure.Kind == ServerError ? 5 : 1);
    }
    ExpectFailure(failure.Cause, action == "director" ? FatalErrorEnum::ClientConfigRequest
                                                      : FatalErrorEnum::TarvoException);
    Player.Allow("Response status of");
    if (failure.Advice) Player.WaitToSee(Service::GetLang().Get(failure.Advice));
    Press(StringId::RELOAD);
  }
  Start();
}

TEST_F(Connection, ExplainsToAnUnknownPlayerHowToStartOver) {
  Start();
  // Sets the services' clock to the device's time, since a wrong clock would be blamed first.
  const DateTime services_time = GetClient().GetRequestQueue()->GetRawServerTime();
  Services.PassTime(
      static_cast<double>(Clock::GetUtcNow().ToUnixSeconds() - services_time.ToUnixSeconds()));
  Services.FailWithStatus("auth.getAuthToken", 800);
  ExpectFailure("AuthRenewException", FatalErrorEnum::TarvoException);
  GetClient().LogInAgain();
  EXPECT_EQ(Player.Read("ui_dialog_small/BodyLabel"),
            Service::GetLang().Get(StringId::UNKNOWN_PLAYER_DESC, Folders::GetData()));
  Press(StringId::RELOAD);
  Start();
}

TEST_F(Connection, AReloadAfterAFailedCommandRestoresTheStoredAccount) {
  Start();
  const std::pair<std::function<void()>, const char*> kFailures[] = {
      {[&] { Services.Fail(kPurchase, FaultKind::TooFewResults); }, "Batch size from server (0)"},
      {[&] { Services.Fail(kPurchase, FaultKind::Garbage); }, "JsonDeserializationException"},
      {[&] { Services.FailWithStatus(kPurchase, 801); }, "AuthorizationException"},
      {[&] { Services.FailWithStatus(kPurchase, 3000); }, "Response status of: 3000"},
  };
  const int32_t coins = GetCoins(GetStored());
  for (const auto& [fail, cause] : kFailures) {
    SCOPED_TRACE(cause);
    fail();
    ExpectFailure(cause, FatalErrorEnum::TarvoException);
    BuyCoins();
    for (int i = 0; i < 3; i++) {
      GetClient().CallBlockingCommand(GetClient().CreateNewCommand("keepAlive", PlayerIdArgs()));
    }
    Player.WaitToSee(Service::GetLang().Get(StringId::RELOAD));
    Press(StringId::RELOAD);
    Start();
    EXPECT_EQ(GetCoins(*GetClient().GetPlayerModel()), coins);
  }
}

TEST_F(Connection, FramesGoOnWhileTheBackendHangs) {
  Start();
  const int32_t coins = GetCoins(GetStored());
  Services.Fail(kPurchase, FaultKind::Hang);
  BuyCoins();
  Player.WaitToSee(Service::GetLang().Get(StringId::OUTAGE_DESC));
  EXPECT_EQ(GetCoins(GetStored()), coins);
  // The restart ends the hanging request, as its time limit would.
  Services.Restart();
  Player.WaitForBackend();
  EXPECT_EQ(GetCoins(GetStored()), coins + 100);
}

TEST_F(Connection, ALoginElsewhereShowsADialogAndALostSessionReloadsAtOnce) {
  Start();
  ServicesClient web(Services.GetAddress());
  TestPlayer tablet([&](const std::string& body) { return web.Post(body).Body; });
  tablet.Id = GetContext().PlayerId;
  tablet.Secret = GetContext().PlayerSecret;
  tablet.LogIn();
  // Like some of the game's callbacks, this one ignores a failure.
  GetClient().CallCommand(
      GetClient().CreateNewCommand("keepAlive", PlayerIdArgs()).SetCallback([](CommandCallResult&) {
      }));
  GetClient().CallBlockingCommand(GetClient().CreateNewCommand("keepAlive", PlayerIdArgs()));
  Player.WaitToSee(Service::GetLang().Get(StringId::UI_ACCT_SYNC_DUPE_LOGIN_BODY));
  Press(StringId::CONFIRM);
  Start();
  // The login of a new day must not end the session on the other device.
  tablet.LogIn();
  GetClient().LogInAgain();
  Player.WaitToSee(Service::GetLang().Get(StringId::UI_ACCT_SYNC_DUPE_LOGIN_BODY));
  Press(StringId::CONFIRM);
  Start();

  Services.FailWithStatus(kPurchase, 802);
  Player.Expect("NotLoggedInException");
  BuyCoins();
  WaitForReload();
  Start();
}

TEST_F(Connection, ShowsMaintenanceAndRequiredUpdates) {
  Tarvo::DirectorResult news;
  news.IsGameDown = true;
  news.GameDownMessage = "Back at noon";
  Services.Send("local.setDirector", Tarvo::DirectorResult(news));
  Start();
  Player.WaitToSee("Back at noon");
  news.IsGameDown = false;
  news.ShouldForceUpdate = true;
  Services.Send("local.setDirector", std::move(news));
  Press(StringId::RELOAD);
  Start();
  Press(StringId::UPDATE_NOW_BUTTON);
}

TEST_F(Connection, ACrashIsLoggedByTheBackendAndShowsADialogThatReloadsTheGame) {
  Start();
  Player.Expect("The very end");
  Player.Expect("Fatal error encountered (Code 12)");
  const std::string line = GetContext().PlayerId + "] Crash Requested";
  TrueTimer timer;
  timer.Start(0.1F, [] {
    throw LoggedException("Crash", std::make_exception_ptr(Exception("The very end")));
  });
  Player.WaitFor("the last line",
                 [&] { return Services.GetLog().find(line) != std::string::npos; });
  Player.WaitToSee(Service::GetLang().Get(StringId::RELOAD));
  Press(StringId::RELOAD);
  Start();
}

TEST_F(Connection, NoCommandIsLostWhenThePlayerQuitsOrChangesTheLanguage) {
  Services.Grow({.IsRich = true});
  Start();
  const int32_t coins = GetCoins(GetStored());
  for (int i = 0; i < 3; i++) BuyCoins();
  SendClientEvent(EventId::LocaleConfirmButtonClicked);
  WaitForReload();
  Start();
  EXPECT_EQ(GetCoins(GetStored()), coins + 300);

  const std::string id = GetContext().PlayerId;
  for (int i = 0; i < 3; i++) BuyCoins();
  GetClient().CallBlockingCommand(GetClient().CreateNewCommand("keepAlive", PlayerIdArgs()));
  GetClient().CallPotentiallyPostponedAction([&] { BuyCoins(); });
  Player.Quit();
  EXPECT_EQ(GetCoins(Services.GetAccount(id)), coins + 700);
}

TEST_F(Connection, ManyLogLinesSentAtOnceAllReachTheBackend) {
  Start();
  for (int i = 1; i <= 150; i++) GetClient().Log("INFO", "ClientLog", Format("Line {0}.", i));
  GetClient().FlushLog();
  Player.WaitFor("all lines",
                 [&] { return Services.GetLog().find("Line 150.") != std::string::npos; });
  GetClient().Log("INFO", "ClientLog", "A later one");
  GetClient().FlushLog();
  Player.WaitFor("a later one",
                 [&] { return Services.GetLog().find("A later one") != std::string::npos; });
}

TEST(BattleServer, ExitsWithTheCodeOfTheFailure) {
  const std::pair<std::function<void(TestServices&)>, FatalErrorEnum> kCases[] = {
      {[](auto& services) { services.Kill(); }, FatalErrorEnum::ClientConfigRequest},
      {[](auto& services) { services.FailWithStatus("external2.battle.init", 802); },
       FatalErrorEnum::TarvoException},
      {[](auto& services) { services.FailWithStatus("external2.battle.init", 7000); },
       FatalErrorEnum::TarvoException}};
  for (const auto& [fail, code] : kCases) {
    ScriptedPlayer server({.Settings = {"IsHeadlessServer=true"}, .TakesPictures = false});
    fail(server.GetServices());
    server.Allow("");
    server.WaitFor("the failure", [&] { return server.HasLogged("Fatal error"); });
    EXPECT_EQ(server.Quit(), GetExitCode(code));
  }
}

TEST(DesyncReport, NamesEachDifferenceOnce) {
  const struct {
    const char *Server, *Client, *Log;
  } kCases[] = {
      {R"({"a":[1,{"b":null}]})", R"({"a":[1,{"b":null}]})", ""},
      {R"({"a":[1,{"b":2}]})", R"({"a":[1,{"b":3}]})",
       "'.a[1].b' is 3 on client but 2 on server\r\n"},
      {R"({"a":{"x":1}})", R"({"b":1})",
       "\".a\" is absent on client\r\n\".b\" is absent on server\r\n"},
      {"[1,2]", "[3]", "'' is a list(1) on client but list(2) on server\r\n"},
      {R"({"a":null})", R"({"a":""})", "'.a' is null on server but  on client \r\n"},
      {R"({"a":[]})", R"({"a":{}})", ".a has map type on client, but list type on server \r\n"},
  };
  for (const auto& [server, client, log] : kCases) {
    using Corvane::Tarvo::JsonParser;
    EXPECT_EQ(Tarvo::GetComparisonLog(JsonParser::Parse(server), JsonParser::Parse(client)), log);
  }
}

}  // namespace
}  // namespace Vantor
