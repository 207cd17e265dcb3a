#include "services/command_server/command_server.h"

#include <gtest/gtest.h>
#include <malloc.h>

#include <chrono>
#include <filesystem>
#include <future>

#include "backend/args/account_args.h"
#include "backend/args/arena_args.h"
#include "backend/args/battle_args.h"
#include "backend/args/character_args.h"
#include "backend/args/log_args.h"
#include "backend/args/store_args.h"
#include "backend/client/auth_helper.h"
#include "backend/records/auth_records.h"
#include "backend/results/cheat_results.h"
#include "content/schema/device_sheets.h"
#include "content/schema/live_sheets.h"
#include "content/sheet_writer.h"
#include "platform/bundles/bundle_writer.h"
#include "player_model/context/shared_context.h"
#include "player_model/game_status.h"
#include "player_model/rules/arena_rules.h"
#include "player_model/rules/store_offers.h"
#include "services/command_server/arena_events.h"
#include "services/command_server/backend_fixture.h"
#include "testing/allocation_counter.h"
#include "testing/sample_files.h"

namespace Vantor {
namespace {

using namespace TarvoShared;
using Corvane::Tarvo::AnyRecord;
using Corvane::Tarvo::JsonCommand;
using Corvane::Tarvo::JsonText;

using CommandServerTest = BackendFixture;

constexpr int32_t kDay = 86'400;

CurrencyConversionArgs BuyCoins() { return Read<CurrencyConversionArgs>(R"({"amount":100})"); }

TEST_F(CommandServerTest, AdmitsOnlyAuthenticatedSenders) {
  TestPlayer player = AddPlayer();
  TestPlayer other = AddPlayer();
  const auto ask_token = [&](const std::string& id, const std::string& signed_as,
                             const std::string& secret) {
    const auto token = Corvane::Tarvo::AuthUtils::CreateRequestToken(signed_as, secret);
    return player.Send("auth.getAuthToken", Corvane::Tarvo::JsonGetAuthTokenCommand{id, token})
        .Status;
  };
  EXPECT_EQ(ask_token(other.Id, other.Id, player.Secret), 800);
  EXPECT_EQ(ask_token(other.Id, player.Id, player.Secret), 800);
  EXPECT_EQ(ask_token("nobody", "nobody", player.Secret), 800);
  EXPECT_NE(AsText(Files::ReadAll(Backend->Folder.GetLog())).find("The login of nobody"),
            std::string::npos);
  for (const char* action : {"player.login", "player.postLogin", "player.log"}) {
    EXPECT_EQ(player.Send(action, PlayerIdArgs{other.Id}).Status, 801) << action;
  }
  for (const char* action : {"external2.battle.init", "external2.log", "local.getAccount"}) {
    EXPECT_EQ(player.Send(action).Status, 801) << action;
    EXPECT_EQ(SendSigned(player, action, PlayerIdArgs()).Status, 0) << action;
  }
  IsLocal = false;
  EXPECT_EQ(SendSigned(player, "local.getAccount", PlayerIdArgs()).Status, 801);

  const std::string token = *player.AuthKey;
  const std::string renamed = token.substr(0, token.rfind('.') + 1) + other.Id;
  for (const OptionalText& key : {OptionalText(), {""}, {other.Id}, {renamed}}) {
    player.AuthKey = key;
    EXPECT_EQ(player.Send("player.postLogin", PlayerIdArgs{other.Id}).Status, 800);
  }
  player.AuthKey = token;
  Pass(Keys::AUTH_TOKEN_LIFETIME / 1000 - 1);
  EXPECT_EQ(player.Send("player.postLogin").Status, 0);
  Pass(1);
  EXPECT_EQ(player.Send("player.postLogin").Status, 800);
}

TEST_F(CommandServerTest, RefusesARequestTokenOfLastWeek) {
  Start({});
  TestPlayer player = AddPlayer();
  const JsonCommand overheard = player.Make(
      "auth.getAuthToken",
      Corvane::Tarvo::JsonGetAuthTokenCommand{
          player.Id, Corvane::Tarvo::AuthUtils::CreateRequestToken(player.Id, player.Secret)});
  Application.Step(3600);
  EXPECT_EQ(player.Send({overheard})[0].Status, 0);
  Application.Step(7 * kDay);
  EXPECT_EQ(player.Send({overheard})[0].Status, 800);
}

TEST_F(CommandServerTest, DeveloperOptionsOnlyAffectLocalClients) {
  TestPlayer player = AddPlayer();
  player.Id = "lost";
  EXPECT_THROW(player.LogIn(), Exception);
  Start({.AdoptsUnknown = true, .TrustsIds = true});
  for (const bool is_local : {false, true, false}) {
    IsLocal = is_local;
    const auto log_in = [&] { player.LogIn(); };
    if (is_local) {
      EXPECT_NO_THROW(log_in());
    } else {
      EXPECT_THROW(log_in(), Exception);
    }
    player.AuthKey = player.Id;
    EXPECT_EQ(player.Send("player.postLogin").Status, is_local ? 0 : 800);
  }
}

TEST_F(CommandServerTest, ASecondLoginEndsTheFirstSession) {
  TestPlayer phone = AddPlayer();
  TestPlayer tablet = phone;
  tablet.LogIn();
  EXPECT_EQ(phone.Send("player.postLogin").Status, 917);
  EXPECT_EQ(phone.Send("player.log").Status, 0) << "its last words, under the older token";
  EXPECT_EQ(tablet.Send("player.postLogin").Status, 0);
}

TEST_F(CommandServerTest, RepeatedCommandsAreAppliedOnceEvenAfterARestart) {
  TestPlayer player = AddPlayer();
  const int32_t coins = GetStored(player, "item_cur_soft");
  const JsonCommand command = player.Make("player.currency.convertSoft", BuyCoins());
  const int32_t status = player.Send({command})[0].Status;
  const int64_t now = Backend->Clock.GetNow();
  Start({});
  Backend->Clock.Set(now);
  EXPECT_EQ(player.Send({command})[0].Status, status);
  EXPECT_EQ(GetStored(player, "item_cur_soft"), coins + 100);

  TestPlayer other = AddPlayer();
  JsonCommand with_same_token = other.Make("player.currency.convertSoft", BuyCoins());
  with_same_token.Token = command.Token;
  other.Send({with_same_token});
  EXPECT_EQ(GetStored(other, "item_cur_soft"), coins + 100);
}

TEST_F(CommandServerTest, APurchaseIsNotRepeatedIfTheDeviceSleepsAfterALostReply) {
  TestPlayer player = AddPlayer();
  const int32_t coins = GetStored(player, "item_cur_soft");
  const auto buy = [&] { return player.Make("player.currency.convertSoft", BuyCoins()); };
  player.Send({buy()});
  const std::vector<JsonCommand> purchases = {buy(), buy()};
  for (int times = 0; times < 3; times++) {
    player.Send(purchases);
    Application.Step(3600);
    player.Send("player.log");
  }
  EXPECT_EQ(GetStored(player, "item_cur_soft"), coins + 300);
}

TEST_F(CommandServerTest, AcceptsADelayedPurchaseEvenIfTheClockWasSetMeanwhile) {
  TestPlayer player = AddPlayer();
  for (const int hours : {30, -30, -2}) {
    JsonCommand purchase = player.Make("player.currency.convertSoft", BuyCoins());
    purchase.Time = DateTime::FromUnixMilliseconds(Backend->Clock.GetNow());
    Clock::MoveCalendar(hours * 3600);
    player.AuthKey = Backend->Keys.CreateAuthToken(player.Id, Backend->Clock.GetNow());
    EXPECT_TRUE(IsSuccessful(static_cast<GameStatus>(player.Send({purchase})[0].Status))) << hours;
  }
  IsLocal = false;
  JsonCommand claim = player.Make("player.store.claimDailyCrate", StoreArgs());
  claim.Time = DateTime::FromUnixMilliseconds(Backend->Clock.GetNow()).AddSeconds(kDay);
  EXPECT_TRUE(player.Send({claim})[0].Reason) << "it would be another one after each login";
}

TEST_F(CommandServerTest, APurchaseIsNotRepeatedAfterAnUpdateOfTheServices) {
  TestPlayer player = AddPlayer();
  const int32_t coins = GetStored(player, "item_cur_soft");
  const JsonCommand purchase = player.Make("player.currency.convertSoft", BuyCoins());
  const int32_t status = player.Send({purchase})[0].Status;
  Database& database = Backend->Database;
  const auto reply = database.Run("SELECT reply FROM replies WHERE token = ?", {*purchase.Token});
  database.Run(
      "CREATE TABLE last_actions (player TEXT PRIMARY KEY, time INT NOT NULL, token TEXT, "
      "reply TEXT NOT NULL)");
  database.Run(
      "INSERT INTO last_actions (player, time, token, reply) "
      "SELECT player, time, ?, ? FROM latest_actions",
      {*purchase.Token, Backend->Keys.Open(reply[0].GetText("reply"))});
  database.Run("DELETE FROM replies");
  database.Run("DELETE FROM latest_actions");

  const int64_t now = Backend->Clock.GetNow();
  Start({});
  Backend->Clock.Set(now);
  EXPECT_EQ(player.Send({purchase})[0].Status, status);
  EXPECT_EQ(GetStored(player, "item_cur_soft"), coins + 100);
}

TEST_F(CommandServerTest, StoredRepliesContainNoPlainSecrets) {
  TestPlayer player = AddPlayer();
  const std::string token = Backend->Keys.GetBattleToken(player.Id);
  const Bytes file = Files::ReadAll(Backend->Folder.GetDatabase() + "-wal");
  EXPECT_NE(AsText(file).find(player.Id), std::string::npos);
  EXPECT_EQ(AsText(file).find(token), std::string::npos);
}

TEST_F(CommandServerTest, LimitsTheWorkThatASingleRequestCauses) {
  TestPlayer player = AddPlayer();
  std::string body = R"(batch={"commands":[)";
  for (int i = 0; i < 100'000; i++) body += "{}";
  {
    const AllocationCounter allocations;
    EXPECT_EQ(Server->AnswerBatch(body + "]}", true).HttpStatus, 400);
    EXPECT_LT(allocations.GetBytes(), 5 * body.size());
  }

  std::vector<JsonCommand> drifts;
  player.Model->SpendMod++;
  for (int i = 0; i < 50; i++) {
    drifts.push_back(player.Make("player.markSeen", Read<SeenArgs>(R"({"seeable":"store"})")));
  }
  int shown = 0;
  for (const TestPlayer::Response& response : player.Send(drifts)) {
    EXPECT_EQ(response.Status, 8000);
    shown += response.Messages->Find("desync") != nullptr;
  }
  EXPECT_EQ(shown, 1);

  PublicPlayersArgs all;
  all.PublicPlayerIds.emplace(90, player.Id);
  EXPECT_EQ(
      player.Ask<PublicPlayerProfileResultList>("player.getPublicPlayers", PublicPlayersArgs(all))
          .Profiles->size(),
      1U);
  for (int i = 0; i < 10; i++) all.PublicPlayerIds->emplace_back(AddPlayer().Id);
  const std::vector<JsonCommand> questions(100,
                                           player.Make("player.getPublicPlayers", std::move(all)));
  const auto answers = player.Send(questions);
  EXPECT_EQ(answers[0].Status, 0);
  EXPECT_EQ(answers[99].Status, 916) << "for the game to ask again";
}

TEST_F(CommandServerTest, PublicProfilesAreUpToDate) {
  TestPlayer player = AddPlayer();
  TestPlayer other = AddPlayer();
  PublicPlayersArgs args;
  args.PublicPlayerIds = {other.Id, "nobody"};
  const auto look = [&] {
    const auto found = player.Ask<PublicPlayerProfileResultList>("player.getPublicPlayers",
                                                                 PublicPlayersArgs(args));
    EXPECT_EQ(found.Profiles->size(), 1U);
    return found.Profiles->at(0)->Level;
  };
  EXPECT_EQ(look(), 1);
  SendSigned(other, "local.grow", GrowArgs{.PlayerId = other.Id, .Level = 7});
  EXPECT_EQ(look(), 7);
  // Older versions of the services don't update the stored profiles. Simulates an outdated profile,
  // which the next login must correct.
  Backend->Database.Run("UPDATE profiles SET profile = '{}'");
  other.LogIn();
  EXPECT_EQ(look(), 7);
  Backend->Database.Run("DELETE FROM profiles");
  EXPECT_EQ(look(), 7);
}

TEST_F(CommandServerTest, UntrustedTextCannotForgeOrSuppressLogLines) {
  TestPlayer player = AddPlayer();
  testing::internal::CaptureStderr();
  const SeenArgs seen = Read<SeenArgs>(Format(R"({{"seeable":"{0}"}})", std::string(200, 'x')));
  player.Send("player.markSeen", SeenArgs(seen));
  for (int i = 0; i < 200; i++) {
    player.Send(Format("\x1B[31m{0}", i));
    player.Send("player.mission.end",
                Read<MissionEndArgs>(Format(R"({{"missionUid":"{0}","battleResult":{{}}}})", i)));
  }
  for (int i = 0; i < 2; i++) Backend->ReportError("The disk is full", "a test");
  const std::string output = testing::internal::GetCapturedStderr();
  EXPECT_EQ(output.find('\x1B'), std::string::npos);
  EXPECT_NE(output.find("REFUSED The name is too long"), std::string::npos);
  EXPECT_NE(output.find("The disk is full"), std::string::npos);
  EXPECT_EQ(output.find("The disk is full"), output.rfind("The disk is full")) << "told once";
}

TEST_F(CommandServerTest, AFullLogIsKeptWhenTheServicesRestart) {
  constexpr uintmax_t kFull = (32 << 20) + 1;
  const std::string log = Backend->Folder.GetLog();
  Files::WriteAll(log, {});
  std::filesystem::resize_file(log, kFull);
  Start({});
  Backend->WriteLog("new");
  ASSERT_TRUE(Files::Exists(log + ".old"));
  EXPECT_EQ(std::filesystem::file_size(log + ".old"), kFull);
}

TEST_F(CommandServerTest, CreatesAccountsAtTheFirstLoginAndDeletesUnusedOnes) {
  const auto count = [&] { return Backend->Database.GetInt("SELECT count(*) FROM accounts"); };
  TestPlayer player = AddPlayer();
  for (int i = 0; i < 5; i++) player.Send("auth.preauth.generatePlayer");
  EXPECT_EQ(count(), 1);
  TestPlayer active = AddPlayer();
  active.Send("player.store.claimEnergyReward", ClaimEnergyArgs());
  Pass(kDay + 1);
  AddPlayer();
  EXPECT_EQ(count(), 2);
  EXPECT_NO_THROW(player.LogIn()) << "he has lost nothing";
}

TEST_F(CommandServerTest, LimitsTheNewAccountsOfOtherMachines) {
  for (int i = 0; i < 30; i++) AddPlayer();
  IsLocal = false;
  Address = "1.2.3.4";
  for (int i = 0; i < 50; i++) EXPECT_NO_THROW(AddPlayer()) << "a whole party";
  EXPECT_ANY_THROW(AddPlayer());
  EXPECT_NE(AsText(Files::ReadAll(Backend->Folder.GetLog())).find("Too many new accounts"),
            std::string::npos);
  Pass(3600);
  EXPECT_NO_THROW(AddPlayer());
}

// If a command could have a much earlier time than the previous one, players could claim the energy
// that regenerates over time again and again. A difference of up to a minute is tolerated.
TEST_F(CommandServerTest, ACommandCannotBeDatedLongBeforeThePreviousOne) {
  TestPlayer player = AddPlayer();
  const DateTime login = DateTime::FromUnixMilliseconds(Backend->Clock.GetNow());
  const struct {
    int32_t SecondsPassed;
    int32_t SecondsAfterLogin;
    bool IsRefused;
  } kActions[] = {{3600, 10, false},
                  {0, 3600, false},
                  {0, 10, true},
                  {0, 3550, false},
                  {0, 3500, true},
                  // The player pauses for 20 days. Commands that are more than a day old are
                  // refused.
                  {20 * kDay, 10 * kDay, true},
                  {0, 19 * kDay + 3700, false}};
  for (const auto& [passed, seconds, is_refused] : kActions) {
    Pass(passed);
    player.AuthKey = Backend->Keys.CreateAuthToken(player.Id, Backend->Clock.GetNow());
    JsonCommand command = player.Make("player.store.claimEnergyReward", ClaimEnergyArgs());
    command.Time = login.AddSeconds(seconds);
    EXPECT_EQ(player.Send({command})[0].Reason.has_value(), is_refused) << seconds;
  }
}

TEST_F(CommandServerTest, ABatchStopsAtItsFirstFailedCommandAndCanBeSentAgain) {
  TestPlayer player = AddPlayer();
  const int32_t coins = GetStored(player, "item_cur_soft");
  SendSigned(player, "local.fail", FailArgs{.Action = "player.keepAlive", .Status = 916});
  const std::vector<JsonCommand> batch = {player.Make("player.currency.convertSoft", BuyCoins()),
                                          player.Make("player.keepAlive", PlayerIdArgs()),
                                          player.Make("player.currency.convertSoft", BuyCoins())};
  EXPECT_EQ(player.Send(batch).at(2).Status, 916);
  EXPECT_EQ(GetStored(player, "item_cur_soft"), coins + 100);
  EXPECT_EQ(player.Send(batch).at(1).Status, 0);
  EXPECT_EQ(GetStored(player, "item_cur_soft"), coins + 200);
}

TEST_F(CommandServerTest, SendsTheStoredAccountIfTheGamesCopyHasAnotherChecksum) {
  TestPlayer player = AddPlayer();
  const auto rename = [](const char* name) {
    return Read<AccountSettingsArgs>(Format(R"({{"name":"{0}"}})", name));
  };
  for (const char* invalid : {"<>&", "\u3164\u3164\u2800"}) {
    EXPECT_EQ(player.Send("player.account.update", rename(invalid)).Status, 2009) << invalid;
  }
  EXPECT_EQ(player.Send("player.account.update", rename("Ilse")).Status, 0) << "of before";
  player.Model->AccountDetails->Name = "Ilse";
  player.Model->CharSelection = {"charEmber"};
  const auto select = [] { return Read<CharactersSelectArgs>(R"({"characters":["charEmber"]})"); };
  EXPECT_EQ(player.Send("player.characters.select", select()).Status, 0);

  player.Model->SpendMod++;
  const TestPlayer::Response response = player.Send("player.characters.select", select());
  EXPECT_EQ(response.Status, 8000);
  EXPECT_NE(response.Messages->Find("desync")->ToText().find(R"("serverPlayer":{"accountDetails")"),
            std::string::npos);
}

TEST_F(CommandServerTest, TheReplyToAMissionContainsItsRewards) {
  TestPlayer player = AddPlayer({.Level = 10, .HasAllCharacters = true, .CharacterLevel = 10});
  const auto play = [&](const char* action, const char* args) {
    return Read<MissionEndResult>(player.Send(action, Read<MissionEndArgs>(args)).Result.Text);
  };
  const auto won = play("player.mission.end", R"({"missionUid":"mission_bell_1",
      "battleResult":{"missionUid":"mission_bell_1","stars":3}})");
  EXPECT_EQ(won.MissionUid, "mission_bell_1");
  EXPECT_TRUE(won.IsFirstTimeCompleted);
  Pass(1);
  const auto simulated = play("player.mission.simulate", R"({"missionUid":"mission_bell_1"})");
  EXPECT_EQ(simulated.MissionUid, "mission_bell_1");
  EXPECT_EQ(View(simulated.CharacterUpdates).size(), player.Model->CharSelection.size());
}

TEST_F(CommandServerTest, ANewPlayersFirstVictoryCountsForTheDailyTask) {
  TestPlayer player = AddPlayer();
  player.Send("player.mission.end", Read<MissionEndArgs>(R"({"missionUid":"mission_bell_1",
      "battleResult":{"missionUid":"mission_bell_1","stars":1}})"));
  const PlayerModel stored = GetStored(player);
  const auto* task = stored.DailyOperations->OperationTaskList.Find("daily_win_adventure_mission");
  ASSERT_TRUE(task);
  EXPECT_EQ((*task)->CurrentTaskProgress, 1);
}

TEST_F(CommandServerTest, RefusesMissionsWonTooQuickly) {
  TestPlayer player = AddPlayer({.CharacterLevel = 10});
  const auto count_victories = [&] {
    int count = 0;
    for (int i = 0; i < 50; i++) {
      for (const char* mission : {"mission_of_nobody", "mission_bell_1"}) {
        JsonCommand command = player.Make(
            "player.mission.end",
            Read<MissionEndArgs>(
                Format(R"({{"missionUid":"{0}","battleResult":{{"missionUid":"{0}","stars":3}}}})",
                       mission)));
        command.Time = DateTime::FromUnixMilliseconds(Backend->Clock.GetNow()).AddSeconds(i);
        count += !player.Send({command})[0].Reason;
      }
    }
    return count;
  };
  EXPECT_EQ(count_victories(), 30) << "of the last minutes";
  Pass(60);
  EXPECT_EQ(count_victories(), 6);
}

TEST_F(CommandServerTest, OnlyATeamOfOneRestedCharacterCanRepeatAMission) {
  TestPlayer player = AddPlayer({.CharacterLevel = 15});
  IsLocal = false;
  const auto play = [&](const char* action, std::vector<OptionalText> team) {
    CharactersSelectArgs selection;
    selection.Characters = std::move(team);
    player.Send("player.characters.select", std::move(selection));
    Pass(60);
    return player
               .Send(action, Read<MissionEndArgs>(R"({"missionUid":"mission_bell_1",
                   "battleResult":{"missionUid":"mission_bell_1","stars":3}})"))
               .Status != static_cast<int32_t>(GameStatus::InvalidArgument);
  };
  constexpr const char* kWin = "player.mission.end";
  EXPECT_TRUE(play(kWin, {"charRook"}));
  EXPECT_FALSE(play(kWin, {"charRook"})) << "he is tired";
  EXPECT_FALSE(play(kWin, {"charEmber", "charMarrow"}));
  EXPECT_FALSE(play("player.mission.simulate", {"charRook"}));
  EXPECT_TRUE(play(kWin, {"charEmber"}));

  Pass(12 * 3600);
  player.LogIn();
  for (int i = 0; i < 100; i++) {
    Backend->Database.Run("INSERT INTO repeated_missions (player, time) VALUES (?, ?)",
                          {player.Id, Backend->Clock.GetNow() - 3'600'000});
  }
  EXPECT_FALSE(play(kWin, {"charEmber"})) << "nobody plays so much in 24 hours";
  Pass(23 * 3600);
  player.LogIn();
  EXPECT_TRUE(play(kWin, {"charEmber"}));
}

TEST_F(CommandServerTest, LimitsTheDataStoredForEachPlayer) {
  IsLocal = false;
  TestPlayer player = AddPlayer();
  const auto mark = [&](bool is_seen) {
    SeenArgs args;
    args.Seeable = "anything";
    args.IsSeen = is_seen;
    return player.Send("player.markSeen", std::move(args)).Status !=
           static_cast<int32_t>(GameStatus::InvalidArgument);
  };
  Address = "1.2.3.4";
  const auto store = [&](HourlyCounts& counts, const std::string& who, int64_t megabytes) {
    static_cast<void>(counts.TryCount(who, 0, Backend->Clock.GetNow(), megabytes << 20));
  };
  store(Backend->BytesOfActions, Address, 30 * 50);
  EXPECT_TRUE(mark(true)) << "a party of thirty is at this address";
  store(Backend->BytesOfActions, player.Id, 256);
  EXPECT_FALSE(mark(false));
  EXPECT_NO_THROW(player.LogIn());
  store(Backend->BytesOfOtherCommands, player.Id, 256);
  EXPECT_ANY_THROW(player.LogIn());
  EXPECT_EQ(player.Send("player.log").Status, 0) << "the log has its own limit";
  Pass(3600);
  EXPECT_TRUE(mark(false));
}

TEST_F(CommandServerTest, RefusesInvalidCommandsWithoutChangingTheAccount) {
  TestPlayer player = AddPlayer({.IsRich = true, .HasAllCharacters = true, .CharacterLevel = 10});
  const auto send = [&](const char* action, const std::string& args, int64_t seconds_ahead = 0) {
    JsonCommand command = player.Make(action, PlayerIdArgs());
    command.Args = JsonText{Format(R"({{"playerId":"{0}",{1}}})", player.Id, args)};
    command.Time =
        DateTime::FromUnixMilliseconds(Backend->Clock.GetNow()).AddSeconds(seconds_ahead);
    const PlayerModel before = GetStored(player);
    const auto status = static_cast<GameStatus>(player.Send({command})[0].Status);
    EXPECT_EQ(GetStored(player) == before, !IsSuccessful(status)) << action << args;
    return status;
  };
  using enum GameStatus;
  // Successful commands return this status here. The test doesn't send the checksum of the player's
  // data, so the backend reports a difference.
  constexpr GameStatus kPasses = Unsynchronized;

  const char* upgrade = R"("characterUid":"charRook","slot":0,"itemUid":"upgrade_weapon")";
  EXPECT_EQ(send("player.character.upgradeSlot", upgrade), kPasses);
  SendSigned(
      player, "local.grow",
      Read<GrowArgs>(Format(R"({{"playerId":"{0}","items":{{"upgrade_weapon":0}}}})", player.Id)));
  EXPECT_EQ(send("player.character.upgradeSlot", upgrade), NotEnoughResources);

  const auto offer = [](const char* uid, int quantity) {
    return Format(R"("storeUid":"store_featured","index":4,"itemUid":"{0}","quantity":{1})", uid,
                  quantity);
  };
  EXPECT_EQ(send("player.store.purchaseItem", offer("shard_tansy", 10)), kPasses);
  EXPECT_EQ(send("player.store.purchaseItem", offer("shard_rook", 10)), InvalidArgument);
  EXPECT_EQ(send("player.store.purchaseItem", offer("shard_tansy", 11)), InvalidArgument);

  const char* bundle = R"("storeUid":"store_featured","bundleUid":"bundle_regatta","index":-1)";
  EXPECT_EQ(send("player.store.purchaseBundle", bundle), kPasses);
  EXPECT_EQ(send("player.store.purchaseBundle", bundle), NotEnoughStock);

  for (const char* team : {R"("characters":["charRook","charEmber","charRook"])",
                           R"("characters":["charRook","charEmber","charTansy","charOsric"])"}) {
    EXPECT_EQ(send("player.characters.select", team), InvalidArgument);
  }

  EXPECT_EQ(send("player.store.claimDailyCrate", R"("cs":0)", 3600), InvalidArgument);
  EXPECT_EQ(send("player.store.claimDailyCrate", R"("cs":0)", -3600), InvalidArgument);
  EXPECT_EQ(send("player.arena.claimMilestoneReward", R"("arenaEventId":"event_goose_week")"),
            CannotClaimReward);
  EXPECT_EQ(send("player.mission.end", R"("missionUid":"x")"), BattleResultNotFound);
  EXPECT_EQ(send("player.currency.convertSoft", R"("amount":[])"), InvalidArgument);
  EXPECT_EQ(
      send("player.tutorial.complete", Format(R"("tutorialUid":"{0}")", std::string(1 << 20, 'x'))),
      InvalidArgument);
}

TEST_F(CommandServerTest, RefusesRandomLootIfTheGameSendsAnOldSeed) {
  TestPlayer player = AddPlayer({.IsRich = true});
  const struct {
    int64_t Second;
    bool IsRefused;
  } kPurchases[] = {{0, false}, {0, true}, {2, false}, {1, true}, {3, false}};
  for (const auto& [second, is_refused] : kPurchases) {
    JsonCommand command = player.Make(
        "player.store.purchaseItem",
        Read<StoreItemArgs>(
            R"({"storeUid":"store_crates","itemUid":"crate_wood","quantity":1,"index":0})"));
    command.Time = DateTime::FromUnixMilliseconds(Backend->Clock.GetNow()).AddSeconds(second);
    EXPECT_EQ(player.Send({command})[0].Reason.has_value(), is_refused) << second;
  }
}

TEST_F(CommandServerTest, ErrorsNameTheMissingOrDamagedFile) {
  const ServicesFolder folder(Folder.GetPath());
  Server.reset();
  Backend.reset();
  for (const std::string& file : {folder.GetDatabase(), folder.GetKey()}) {
    file == folder.GetKey() ? Files::Remove(file) : Files::WriteAll(file, AsBytes("no tables"));
    try {
      Start({});
      FAIL() << "its accounts are lost";
    } catch (const Exception& e) {
      EXPECT_NE(std::string(e.what()).find(file), std::string::npos) << e.what();
    }
  }
}

TEST_F(CommandServerTest, TheSecretsFileIsRewrittenIfItBelongsToAnotherKey) {
  const ServicesFolder folder(Folder.GetPath());
  const Bytes secrets = Files::ReadAll(folder.GetSecrets());
  const Bytes key = Files::ReadAll(folder.GetKey());
  Files::WriteAll(folder.GetKey(), Bytes(key.rbegin(), key.rend()));
  const Keys other(folder);
  EXPECT_NE(Files::ReadAll(folder.GetSecrets()), secrets);
  Files::WriteAll(folder.GetKey(), key);
  const Keys restored(folder);
  EXPECT_EQ(Files::ReadAll(folder.GetSecrets()), secrets);
}

TEST_F(CommandServerTest, ReloadsTheContentWhenItIsRebuilt) {
  const std::string folder = Folder.GetPath() + "/content";
  std::filesystem::create_directory(folder);
  std::filesystem::copy(GetSampleContent() + "/content/patches", folder + "/patches",
                        std::filesystem::copy_options::recursive);
  Files::WriteAll(folder + "/version", AsBytes("1"));
  Start({.ContentFolder = folder});
  TestPlayer player = AddPlayer();
  const auto get_limit = [&] {
    EXPECT_EQ(player.Send("player.keepAlive").Status, 0);
    return Backend->Content.GetString("PVP_TIME_LIMIT", GameConstantsColumnId::Value, "");
  };
  const std::string old_value(get_limit());

  const auto write_patch = [&](Bytes sheets) {
    BundleWriter loot;
    loot.Add("sheets", std::move(sheets));
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
      if (file.path().filename().string().starts_with("loot")) {
        Files::WriteAll(file.path().string(), loot.Write());
      }
    }
  };
  write_patch(WriteSheetFile(
      std::vector<SheetSource>{{.Name = "GameConstants",
                                .Columns = {{"Uid"}, {"Value"}},
                                .Rows = {{std::string("PVP_TIME_LIMIT"), std::string("7s")}}}}));
  EXPECT_EQ(get_limit(), old_value) << "the builder is not done";
  Files::WriteAll(folder + "/version", AsBytes("2"));
  Backend->Database.Run("INSERT INTO waiting_servers (room, since) VALUES ('old', 0)");
  EXPECT_EQ(get_limit(), "7s");
  EXPECT_EQ(Backend->Database.GetInt("SELECT count(*) FROM waiting_servers"), 0);
  EXPECT_NE(
      AsText(Files::ReadAll(Backend->Folder.GetLog())).find("Row PVP_TIME_LIMIT Column Value"),
      std::string::npos);
  const auto pay = [&] { return player.Send("player.currency.convertSoft", BuyCoins()).Status; };
  EXPECT_EQ(pay(), 7004) << "the game may have shown an old price";
  player.LogIn();
  EXPECT_EQ(pay(), 8000);
  write_patch(Pellix::ToBytes("no sheets"));
  Files::WriteAll(folder + "/version", AsBytes("3"));
  EXPECT_EQ(get_limit(), "7s") << "the new content is damaged";
  EXPECT_EQ(Backend->ManifestVersion, 2);
}

TEST_F(CommandServerTest, HidesItsFilePathsFromRemoteClients) {
  TestPlayer player = AddPlayer();
  Backend->Database.Run("DROP TABLE alliance_members");
  for (const bool is_local : {true, false}) {
    IsLocal = is_local;
    const std::string reason = player.Send("guild.get").Reason.value();
    EXPECT_EQ(reason.find(Folder.GetPath()) != std::string::npos, is_local) << reason;
  }
}

TEST_F(CommandServerTest, DatabaseTransactionsSucceedWhileAnotherProgramWrites) {
  constexpr Database::Sql kAdd = "INSERT INTO cheats (player, command, time) VALUES ('', '', 0)";
  Database tool(Backend->Folder.GetDatabase(), "");
  Database::Transaction transaction(Backend->Database);
  Backend->Database.GetInt("SELECT count(*) FROM cheats");
  const auto written = std::async(std::launch::async, [&] { tool.Run(kAdd); });
  written.wait_for(std::chrono::milliseconds(100));
  EXPECT_NO_THROW(Backend->Database.Run(kAdd));
  transaction.Commit();
  written.wait();
  EXPECT_EQ(Backend->Database.GetInt("SELECT count(*) FROM cheats"), 2);
}

TEST_F(CommandServerTest, AnOfferCanStillBeBoughtWhenTheStoreIsDueForARestock) {
  TestPlayer player = AddPlayer({.IsRich = true});
  for (int day = 0; day < 8; day++) {
    const PlayerModel model = GetStored(player);
    SharedContext context(player.Id, Backend->Content, Backend->Clock.GetNow());
    ContextLocator::SetContext(&context);
    const StoreItem shown = LookupStoreItem(model, "store_featured", "", 0, 0);
    StoreItemArgs args;
    args.StoreUid = "store_featured";
    args.ItemUid = shown.ItemUid;
    args.Quantity = shown.Quantity;
    Pass(kDay);
    player.AuthKey = Backend->Keys.CreateAuthToken(player.Id, Backend->Clock.GetNow());
    EXPECT_EQ(player.Send("player.store.purchaseItem", std::move(args)).Reason, std::nullopt);
  }
}

TEST_F(CommandServerTest, GrantsARewardAtTheFirstLoginOfEachDay) {
  TestPlayer player = AddPlayer();
  const struct {
    int32_t DaysLater, Count, InARow, ThisMonth, StartDay, Coins;
  } kLogins[] = {{0, 2, 1, 1, 20, 0},
                 {1, 1, 2, 2, 20, -1},
                 {2, 1, 1, 3, 20, -1},
                 {6, 1, 1, 1, 1, 350},
                 // The clock is set forward by a year, and then back again.
                 {365, 1, 1, 1, 1, 350},
                 {-365, 2, 1, 1, 1, 0},
                 {1, 1, 2, 2, 1, -1}};
  for (const auto& expected : kLogins) {
    SCOPED_TRACE(expected.DaysLater);
    const int32_t coins = GetStored(player, "item_cur_soft");
    Pass(expected.DaysLater * kDay);
    const LoginResult login = player.LogIn();
    EXPECT_EQ(login.HasLoginRewards, expected.DaysLater > 0);
    EXPECT_EQ(login.DailyLoginCount, expected.Count);
    EXPECT_EQ(player.Model->ConsecutiveLiveDays, expected.InARow);
    EXPECT_EQ(player.Model->LiveDaysThisMonth, expected.ThisMonth);
    EXPECT_EQ(player.Model->PlayerMonthRewardStartDay, expected.StartDay);
    if (expected.Coins < 0) continue;
    EXPECT_EQ(GetStored(player, "item_cur_soft") - coins, expected.Coins);
  }
}

TEST_F(CommandServerTest, GrantsTheDailyRewardOfAMonthsLastDay) {
  Pass(8 * kDay);
  TestPlayer player = AddPlayer();
  EXPECT_GE(GetStored(player, "item_cur_soft"), 2000);
}

TEST_F(CommandServerTest, ChangingTheTimeZoneGivesNoSecondDailyReward) {
  TestPlayer player = AddPlayer();
  int rewards = 0;
  for (int half_days = 0; half_days < 8; half_days++) {
    Pass(kDay / 2);
    player.AuthKey = Backend->Keys.CreateAuthToken(player.Id, Backend->Clock.GetNow());
    player.LoginTime.reset();
    LoginArgs args;
    args.TimeZoneOffset = half_days % 2 == 0 ? 14 : 0;
    rewards += player.Ask<LoginResult>("player.login", std::move(args)).HasLoginRewards;
  }
  EXPECT_LE(rewards, 4);
}

TEST_F(CommandServerTest, PlayersGetRewardsByRankWhenAnArenaEventEnds) {
  Pass(6 * kDay + 11 * 3600);
  TestPlayer second = AddPlayer({.Rating = 1000, .ArenaWins = 3});
  TestPlayer first = AddPlayer({.Rating = 1100});
  TestPlayer absent = AddPlayer();
  const auto describe = [](const PersonalLeaderboardDataResult& board) {
    std::string text = Format("{0}:", board.Rank);
    for (const auto& row : *board.Players) {
      text += Format(" {0}/{1}/{2}", row->Rank, row->Score, row->Metadata->Wins);
    }
    return text;
  };
  const auto get_board = [&](TestPlayer& player) {
    return describe(player.Ask<PersonalLeaderboardDataResult>("player.arena.getLeaderboard"));
  };
  EXPECT_EQ(get_board(second), "2: 1/1100/0 2/1000/3");
  EXPECT_EQ(get_board(absent), "0: 1/1100/0 2/1000/3");
  EXPECT_FALSE(second.Ask<ProcessArenaEventResult>("player.arena.processArenaEvent").PlayerModel);

  Pass(3600);
  SharedContext context(second.Id, Backend->Content, Backend->Clock.GetNow());
  ContextLocator::SetContext(&context);
  ClaimArenaEventRewardArgs with_old_wins;
  with_old_wins.ArenaEventId = ArenaUtils::GetEvent(context.Time).value().EventId;
  EXPECT_EQ(second.Send("player.arena.claimMilestoneReward", std::move(with_old_wins)).Status,
            static_cast<int32_t>(GameStatus::CannotClaimReward));
  const auto digest = second.Ask<PostLoginResult>("player.postLogin");
  EXPECT_EQ(describe(*digest.PreviousLeaderboardResult), "2: 1/1100/0 2/1000/3");
  ASSERT_TRUE(digest.ProcessArenaEventResult->PlayerModel);
  const Arena& arena = *digest.ProcessArenaEventResult->PlayerModel->Arena;
  EXPECT_EQ(arena.EventWins, 0);
  EXPECT_EQ(arena.PreviousEventResults->FinalRank, 2);
  EXPECT_EQ(arena.PreviousEventResults->MilestoneRewards, TextList{"season_lights_wins_03"});
  EXPECT_FALSE(second.Ask<ProcessArenaEventResult>("player.arena.processArenaEvent").PlayerModel);
  EXPECT_FALSE(absent.Ask<ProcessArenaEventResult>("player.arena.processArenaEvent").PlayerModel);

  const int32_t tokens = GetStored(second, "item_cur_pvp");
  for (int claim = 0; claim < 2; claim++) second.Send("player.arena.claimEventRewards");
  EXPECT_EQ(GetStored(second, "item_cur_pvp") - tokens,
            arena.PreviousEventResults->Rewards->Get("item_cur_pvp"));

  // If the player doesn't claim the rewards, they are granted when the next event has ended.
  first.LogIn();
  const int32_t reward = GetStored(first).Arena->PreviousEventResults->Rewards->Get("item_cur_pvp");
  SendSigned(first, "local.grow", GrowArgs{.PlayerId = first.Id, .ArenaWins = 1});
  Pass(7 * kDay);
  const int32_t before = GetStored(first, "item_cur_pvp");
  first.LogIn();
  EXPECT_EQ(GetStored(first, "item_cur_pvp") - before, reward);
}

TEST_F(CommandServerTest, MissingArenaRewardsDoNotPreventTheLogin) {
  TestPlayer player = AddPlayer({.Rating = 1000});
  for (const std::string_view uid : Backend->Content.GetAllUids(SheetId::EventRewards)) {
    SetCell(Backend->Content, uid, EventRewardsColumnId::Standings, std::string("5-"));
  }
  Pass(7 * kDay);
  ASSERT_NO_THROW(player.LogIn());
  const auto results = player.Model->Arena->PreviousEventResults;
  ASSERT_TRUE(results);
  EXPECT_EQ(results->FinalRank, 1);
  EXPECT_TRUE(results->RankRewards->empty());
  player.Send("player.arena.claimEventRewards");
  EXPECT_FALSE(GetStored(player).Arena->PreviousEventResults);
}

TEST_F(CommandServerTest, ARemovedArenaEventDoesNotPreventTheLogin) {
  TestPlayer player = AddPlayer({.Rating = 1000, .ArenaWins = 3});
  Backend->Database.Run("UPDATE accounts SET arena_event = 'event_gone'");
  Backend->Database.Run("UPDATE standings SET event = 'event_gone'");
  EXPECT_NO_THROW(player.LogIn());
  EXPECT_EQ(player.Model->Arena->EventWins, 0);
  player.Send("player.postLogin");
  const auto count = [&] { return Backend->Database.GetInt("SELECT count(*) FROM standings"); };
  const int64_t before = count();
  ArenaEvents::ForgetStandings(*Backend);
  EXPECT_EQ(count(), before - 1);
}

TEST_F(CommandServerTest, DailyRivalriesEndAtMidnightAndTheResultIsReportedOnce) {
  Pass(11 * 3600);
  TestPlayer winner = AddPlayer({.Level = 5, .Rating = 1000});
  TestPlayer loser = AddPlayer({.Level = 5, .Rating = 1010});
  AddPlayer({.Level = 5, .Rating = 2000});
  TestPlayer beginner = AddPlayer({.Rating = 1000});
  const auto get_rival = [](TestPlayer& player) {
    return player.Ask<GetDailyRivalOpponentResults>("player.arena.getDailyRivalOpponent");
  };
  const auto claim = [](TestPlayer& player) {
    return player.Ask<ClaimDailyRivalRewardResults>("player.arena.claimDailyRival").Rewards;
  };
  const auto win = [&](TestPlayer& player, int32_t matches) {
    SendSigned(player, "local.grow", GrowArgs{.PlayerId = player.Id, .ArenaWins = matches});
  };
  EXPECT_EQ(get_rival(beginner).PlayerUid, std::nullopt);
  EXPECT_EQ(get_rival(winner).PlayerUid, loser.Id);
  EXPECT_EQ(get_rival(loser).PlayerUid, winner.Id);
  win(winner, 2);
  win(loser, 1);
  EXPECT_EQ(get_rival(winner).Wins, 1);
  EXPECT_EQ(claim(winner), 0);

  Pass(3600);
  win(loser, 5);
  EXPECT_TRUE(get_rival(winner).DidBeatDailyRival);
  EXPECT_FALSE(get_rival(winner).DidBeatDailyRival);
  EXPECT_EQ(get_rival(loser).DailyRival->PreviousStatus, 3);
  const int32_t tokens = GetStored(winner, "item_cur_pvp");
  const int32_t reward = claim(winner);
  EXPECT_GT(reward, 0);
  EXPECT_EQ(claim(winner), 0);
  EXPECT_EQ(claim(loser), 0);
  EXPECT_EQ(GetStored(winner, "item_cur_pvp"), tokens + reward);
}

TEST_F(CommandServerTest, ALostDailyRivalryKeepsAnEarlierUnclaimedReward) {
  TestPlayer player = AddPlayer({.Level = 5});
  AddPlayer({.Level = 5});
  const auto get_rivalry = [&] {
    return *player.Ask<GetDailyRivalOpponentResults>("player.arena.getDailyRivalOpponent")
                .DailyRival;
  };
  const auto return_next_day = [&] {
    Pass(kDay);
    player.LogIn();
    return get_rivalry();
  };
  get_rivalry();
  SendSigned(player, "local.grow", GrowArgs{.PlayerId = player.Id, .ArenaWins = 2});
  const int32_t reward = return_next_day().Reward;
  EXPECT_GT(reward, 0);
  const DailyRival after_defeat = return_next_day();
  EXPECT_TRUE(after_defeat.HasReward());
  EXPECT_EQ(after_defeat.PreviousWins, 2) << "the result that earned the reward";
  EXPECT_EQ(player.Ask<ClaimDailyRivalRewardResults>("player.arena.claimDailyRival").Rewards,
            reward);
  EXPECT_EQ(return_next_day().PreviousStatus, 3);
}

TEST_F(CommandServerTest, TheDailyRivalCanBeABeginnerIfThereIsNobodyElse) {
  TestPlayer player = AddPlayer({.Level = 5});
  TestPlayer beginner = AddPlayer();
  const auto get_rival = [&] {
    return player.Ask<GetDailyRivalOpponentResults>("player.arena.getDailyRivalOpponent").PlayerUid;
  };
  EXPECT_EQ(get_rival(), beginner.Id);
  // Accounts that were never played are deleted, perhaps before the rivalry is over.
  Backend->Database.Run("DELETE FROM accounts WHERE id = ?", {beginner.Id});
  EXPECT_EQ(get_rival(), AddPlayer().Id);
}

TEST_F(CommandServerTest, TestersCanChangeAccountsAndTheChangesAreListed) {
  TestPlayer player = AddPlayer({.HasAllCharacters = true});
  const auto cheat = [&](const char* command, const std::string& args) {
    const JsonText with_player{Format(R"({{"playerId":"{0}",{1}}})", player.Id, args)};
    JsonCommand sent = player.Make(Format("local.{0}", command), PlayerIdArgs());
    sent.Args = with_player;
    sent.Secret = Backend->Keys.GetSharedSecret();
    EXPECT_EQ(player.Send({sent})[0].Reason, std::nullopt) << command;
  };
  cheat("setCharacterFull", R"("characterUid":"own","rankAvg":4,"upgradeAvg":50,"levelAvg":20)");
  cheat("setCharacterSlot", R"("characterUid":"charRook","slot":"all","tier":3)");
  cheat("setInventoryItem", R"("itemUid":"item_cur_soft","quantity":77)");
  cheat("setDailyRivalTime", R"("minutes":5)");
  cheat("setLoginDays", R"("consecutiveDays":5,"monthlyDays":9)");
  const PlayerModel changed = GetStored(player);
  EXPECT_EQ(changed.Characters.Get("charEmber")->GetTotalUpgradeValue(), 50);
  EXPECT_EQ(changed.Characters.Get("charRook")->GetTotalUpgradeValue(), 15);
  EXPECT_EQ(changed.Inventory->GetQuantity("item_cur_soft"), 77);
  EXPECT_EQ(changed.DailyRival->EndTimestamp, Backend->Clock.GetNow() + 300'000);

  player.LogIn();
  EXPECT_EQ(player.Model->ConsecutiveLiveDays, 6);
  EXPECT_EQ(player.Model->LiveDaysThisMonth, 10);
  player.Send("player.characters.select",
              Read<CharactersSelectArgs>(R"({"characters":["charVesper","charRook"]})"));
  cheat("lockCharacter", R"("characterUid":"all")");
  EXPECT_EQ(GetStored(player).CharSelection, TextList{"charRook"});

  const auto list = Read<CheatListCheatsResult>(
      SendSigned(player, "local.listCheats", PlayerIdArgs()).Result.Text);
  ASSERT_EQ(list.CheatList->size(), 6U);
  EXPECT_EQ(list.CheatList->back()->ClassName, "local.lockCharacter");
  EXPECT_EQ(list.CheatList->back()->Timestamp, "2026-06-22T12:00:00");
}

TEST_F(CommandServerTest, LogMessagesCannotContainLineBreaks) {
  TestPlayer player = AddPlayer();
  player.Send(
      "player.log",
      Read<LogArgs>(R"({"severity":"ERROR","message":"a\nb\u001b\u009b\u202e\u007f\ufeff"})"));
  EXPECT_TRUE(AsText(Files::ReadAll(Backend->Folder.GetLog()))
                  .ends_with("\n2026-06-22 12:00:00 " + player.Id + " ERROR : a b     \n"));
}

TEST_F(CommandServerTest, BeginsANewLogIfTheOldOneWasDeleted) {
  const std::string path = Backend->Folder.GetLog();
  Backend->WriteLog("old");
  Files::Remove(path);
  Backend->WriteLog("new");
  ASSERT_TRUE(Files::Exists(path));
  EXPECT_TRUE(AsText(Files::ReadAll(path)).ends_with(" new\n"));
}

TEST_F(CommandServerTest, OnlyLogMessagesMayBeLong) {
  TestPlayer player = AddPlayer();
  BattleRegisterArgs battle;
  LogArgs report;
  report.Message = std::string(100'000, 'x');
  battle.MissionUid = report.Message;
  EXPECT_EQ(player.Send("player.log", std::move(report)).Status, 0);
  EXPECT_EQ(player.Send("player.battle.register", std::move(battle)).Status,
            static_cast<int32_t>(GameStatus::InvalidArgument));
}

TEST_F(CommandServerTest, FakePlayerIdsUseNoMemoryOnceTheirAddressHasFilledItsLogQuota) {
  const std::string address = "1.2.3.4";
  Backend->WriteLog(std::string(5 << 20, 'x'), "", address);
  const size_t before = mallinfo2().uordblks;
  for (int i = 0; i < 1000; i++) {
    Backend->WriteLog("hello", std::string(1000, 'x') + std::to_string(i), address);
  }
  EXPECT_LT(mallinfo2().uordblks, before + 100'000);
}

TEST_F(CommandServerTest, RefusedLoginsFromThisMachineCountTowardALogQuota) {
  TestPlayer player = AddPlayer();
  Address = "127.0.0.1";
  Backend->WriteLog(std::string(5 << 20, 'x'), "", Address);
  player.Send("auth.getAuthToken", Corvane::Tarvo::JsonGetAuthTokenCommand{"nobody", "x"});
  EXPECT_EQ(AsText(Files::ReadAll(Backend->Folder.GetLog())).find("The login of nobody"),
            std::string::npos);
}

TEST_F(CommandServerTest, RenewsThePlayersLogQuotaDaily) {
  const auto is_heard = [&] {
    Backend->WriteLog("hello", "ann");
    return AsText(Files::ReadAll(Backend->Folder.GetLog())).ends_with("ann hello\n");
  };
  for (int i = 0; i < 2; i++) Backend->WriteLog(std::string(600'000, 'x'), "ann");
  EXPECT_FALSE(is_heard());
  Pass(kDay);
  EXPECT_TRUE(is_heard());
}

}  // namespace
}  // namespace Vantor
