#include "services/command_server/matches.h"

#include <chrono>
#include <future>

#include "content/schema/device_sheets.h"
#include "platform/text/format.h"
#include "player_model/game_status.h"
#include "services/command_server/backend_fixture.h"
#include "services/command_server/work_queue.h"
#include "services/host/match_authority.h"
#include "testing/sample_files.h"

namespace Vantor {
namespace {

using namespace TarvoShared;

struct MatchesTest : BackendFixture {
  MatchesTest() {
    Backend->StartBattleServer = [this](const BattleServerOrder& order) {
      Orders.push_back(order);
      return true;
    };
  }

  static FindMatchResult Search(TestPlayer& player, bool should_cancel = false) {
    FindMatchArgs args;
    args.Players = 2;
    args.Characters = player.Model->CharSelection;
    args.Squad = player.Model->SquadSelection;
    args.MapId = "vexpvp1";
    args.ShouldCancel = should_cancel;
    return player.Ask<FindMatchResult>("player.findMatch", std::move(args));
  }
  /// Searches until the player is matched, or is told to wait for the end of an earlier match.
  /// Returns the number of seconds that this took; -1 if neither happened within 100 seconds.
  int SearchLong(TestPlayer& player, FindMatchResult& result) {
    for (int seconds = 0; seconds < 100; seconds++, Pass(1)) {
      result = Search(player);
      if (result.RoomId || result.WaitTime > 0) return seconds;
    }
    return -1;
  }
  /// Both players search for a second. Returns the room of their match; empty if they weren't
  /// matched.
  OptionalText Meet(TestPlayer& one, TestPlayer& other) {
    Backend->HasBattleServer = [] { return true; };
    for (TestPlayer* player : {&one, &other}) EXPECT_FALSE(Search(*player).RoomId);
    Pass(1);
    EXPECT_FALSE(Search(one).RoomId);
    return Search(other).RoomId;
  }
  /// Adds a match that is taking place on a battle server.
  void AddBattle(const std::string& room, const std::string& address, bool is_of_beginners) {
    Backend->Database.Run(
        "INSERT OR REPLACE INTO battles (room, map, time, has_server, is_of_beginners, address) "
        "VALUES (?, '', ?, 1, ?, ?)",
        {room, Backend->Clock.GetNow(), int64_t{is_of_beginners}, address});
  }
  static BattleEndArgs Report(const OptionalText& room, const char* side,
                              const std::vector<std::string>& winners) {
    BattleEndArgs args;
    args.RoomName = room;
    args.WinningSideOfMap = side;
    args.WinningPlayers.emplace();
    for (const std::string& winner : winners) {
      args.WinningPlayers->emplace_back(std::make_shared<BattlePlayerStats>())->PlayerId = winner;
    }
    return args;
  }
  /// A battle server's report about a player. `was_there`: whether the player has taken part in the
  /// match.
  static std::shared_ptr<BattlePlayerStats> Describe(const TestPlayer& player, bool was_there) {
    return std::make_shared<BattlePlayerStats>(Read<BattlePlayerStats>(Format(
        R"({{"playerId":"{0}","characters":[{{"characterUid":"charRook","timeUsed":{1}}}]}})",
        player.Id, was_there ? 20'000 : 0)));
  }
  static BattleGetResultsResult GetResults(TestPlayer& player) {
    return player.Ask<BattleGetResultsResult>("player.battle.getresults");
  }

  std::vector<BattleServerOrder> Orders;
  WorkQueue Queue;
  MatchAuthority Authority{*Backend, Queue};
};

TEST_F(MatchesTest, APlayerWithoutOpponentsSoonFightsABotAndIsRewardedOnce) {
  TestPlayer player = AddPlayer();
  FindMatchResult match;
  EXPECT_LE(SearchLong(player, match), 5);
  EXPECT_TRUE(match.IsBotMatch);
  EXPECT_EQ(match.BotLevel, 1);
  EXPECT_EQ(match.OpponentInfo->OpponentId, "botId");
  ASSERT_FALSE(match.OpponentInfo->OpponentCharacterSelection->empty());
  for (const auto& character : *match.OpponentInfo->OpponentCharacterSelection) {
    EXPECT_EQ(character->GetTotalUpgradeValue(), 0) << "the first one can be won";
  }
  EXPECT_FALSE(GetResults(player).ArenaResult) << "it goes on";

  const int32_t coins = GetStored(player, "item_cur_pvp");
  const int32_t rating = GetStored(player).Arena->GetRating();
  EXPECT_NE(player.Send("player.battle.end", Report(match.RoomId, "a", {player.Id})).Status, 0)
      << "nobody wins so fast";
  Pass(30);
  for (const char* side : {"a", "!"}) {
    EXPECT_EQ(player.Send("player.battle.end", Report(match.RoomId, side, {player.Id})).Status, 0);
  }
  const BattleGetResultsResult results = GetResults(player);
  ASSERT_TRUE(results.ArenaResult);
  EXPECT_TRUE(results.DidWin);
  EXPECT_EQ(results.Rank, 1);
  EXPECT_EQ(results.ArenaResult->TrophiesEarned, 16);
  EXPECT_EQ(results.ArenaResult->CurrencyEarned,
            10 * static_cast<int32_t>(player.Model->CharSelection.size()));
  EXPECT_EQ(results.PlayerModel->Arena->GetRating(), rating + 16);
  EXPECT_EQ(GetStored(player, "item_cur_pvp"), coins + results.ArenaResult->CurrencyEarned);
  EXPECT_FALSE(GetResults(player).ArenaResult);
  EXPECT_EQ(GetStored(player).Arena->TotalLifetimeWins, 1);
}

TEST_F(MatchesTest, TheResultMarksTheCharactersWhoWereRestedAndHaveWon) {
  TestPlayer player = AddPlayer({.HasAllCharacters = true});
  const auto play = [&](const char* third, const std::vector<std::string>& winners) {
    player.Model->CharSelection = {"charRook", "charEmber", third};
    FindMatchResult match;
    SearchLong(player, match);
    Pass(30);
    player.Send("player.battle.end", Report(match.RoomId, "a", winners));
    const BattleGetResultsResult results = GetResults(player);
    std::string marked;
    for (const auto& update : *results.ArenaResult->CharacterUpdates) {
      if (update->RewardEligible) marked += *update->CharacterUid + " ";
    }
    return marked;
  };
  EXPECT_EQ(play("charMarrow", {}), "");
  EXPECT_EQ(play("charMarrow", {player.Id}), "charRook charEmber charMarrow ");
  EXPECT_EQ(play("charTansy", {player.Id}), "charTansy ");
}

TEST_F(MatchesTest, WinsAgainstBotsOnlyRaiseLowRatings) {
  TestPlayer player = AddPlayer({.Rating = 1390});
  const auto play = [&](bool wins) {
    FindMatchResult match;
    SearchLong(player, match);
    Pass(30);
    const std::vector winners(wins ? 1 : 0, player.Id);
    player.Send("player.battle.end", Report(match.RoomId, "a", winners));
    GetResults(player);
    return GetStored(player).Arena->GetRating();
  };
  for (int i = 0; i < 3; i++) EXPECT_EQ(play(true), 1400);
  SendSigned(player, "local.grow", GrowArgs{.PlayerId = player.Id, .Rating = 1500});
  EXPECT_EQ(play(true), 1500);
  EXPECT_LT(play(false), 1500);
}

TEST_F(MatchesTest, LimitsTheDailyWinsAgainstBotsThatCountForRivalries) {
  TestPlayer player = AddPlayer({.Rating = 1390});
  bool is_told = false;
  const auto win = [&](int times) {
    for (int i = 0; i < times; i++) {
      FindMatchResult match;
      SearchLong(player, match);
      Pass(30);
      player.Send("player.battle.end", Report(match.RoomId, "a", {player.Id}));
      is_told = GetResults(player).ArenaResult->IsBeyondLimit;
    }
    return Backend->Database.GetInt("SELECT count(*) FROM arena_wins");
  };
  EXPECT_EQ(win(105), 100);
  EXPECT_TRUE(is_told);
  EXPECT_EQ(GetStored(player).Arena->TotalLifetimeWins, 105);
  Pass(24 * 3600);
  player.LogIn();
  EXPECT_EQ(win(1), 101);
  EXPECT_FALSE(is_told);
  EXPECT_EQ(win(100), 200);
  Pass(-48 * 3600);
  player.LogIn();
  EXPECT_EQ(win(1), 201) << "the clock was set back";
}

TEST_F(MatchesTest, ThePlayerIsRankedAfterTheFirstMatchOfAnEvent) {
  TestPlayer player = AddPlayer();
  const auto get_place = [&] {
    player.LogIn();
    return player.Ask<PersonalLeaderboardDataResult>("player.arena.getLeaderboard").Rank;
  };
  for (int season = 0; season < 2; season++, Pass(7 * 86'400)) {
    EXPECT_EQ(get_place(), 0);
    FindMatchResult match;
    SearchLong(player, match);
    player.Send("player.battle.end", Report(match.RoomId, "b", {}));
    EXPECT_EQ(GetResults(player).Rank, 1);
    EXPECT_EQ(get_place(), 1);
  }
}

TEST_F(MatchesTest, OnlyTheBestAccountsOfAnAddressAreRanked) {
  IsLocal = false;
  std::vector<TestPlayer> players;
  std::string places;
  for (const char* address : {"1.2.3.4", "1.2.3.5"}) {
    Address = address;
    for (const int rating : {1100, 1500, 1200, 1300, 1700, 1400, 1600}) {
      TestPlayer& player = players.emplace_back(AddPlayer({.Rating = rating}));
      FindMatchResult match;
      SearchLong(player, match);
      player.Send("player.battle.end", Report(match.RoomId, "b", {}));
      GetResults(player);
    }
  }
  for (TestPlayer& player : players) {
    const auto board = player.Ask<PersonalLeaderboardDataResult>("player.arena.getLeaderboard");
    places += board.Rank > 0 ? 'x' : '-';
  }
  EXPECT_EQ(places, "-x-xxxx-x-xxxx");
}

TEST_F(MatchesTest, MatchesBetweenPlayersOfOneAddressOnlyChangeLowRatings) {
  IsLocal = false;
  const struct {
    const char* Address;
    int32_t Rating;
    int32_t Change;
  } cases[] = {{"1.2.3.4", 1300, 16}, {"1.2.3.4", 1400, 0}, {"1.2.3.5", 1400, 16}};
  for (const auto& [address, rating, change] : cases) {
    Address = "1.2.3.4";
    TestPlayer winner = AddPlayer({.Rating = rating});
    TestPlayer loser = AddPlayer({.Rating = rating});
    Backend->HasBattleServer = [] { return true; };
    OptionalText room;
    for (int i = 0; i < 3 && !room; i++, Pass(1)) {
      Address = "1.2.3.4";
      Search(winner);
      Address = address;
      room = Search(loser).RoomId;
    }
    ASSERT_TRUE(room);
    SendSigned(winner, "external2.battle.end", Report(room, "a", {winner.Id}));
    EXPECT_EQ(GetResults(winner).ArenaResult->TrophiesEarned, change) << address << " " << rating;
    EXPECT_EQ(GetResults(loser).ArenaResult->TrophiesEarned, -change) << address << " " << rating;
  }
}

TEST_F(MatchesTest, PlayersCannotChooseARegionOfTheirOwn) {
  Backend->HasBattleServer = [] { return true; };
  Backend->Regions = {{"us", ""}, {"eu", ""}};
  const auto meet = [&](const char* region, const char* other_region) {
    TestPlayer players[] = {AddPlayer(), AddPlayer()};
    bool has_met = false;
    for (int i = 0; i < 3; i++, Pass(1)) {
      for (TestPlayer& player : players) {
        FindMatchArgs args;
        args.Characters = player.Model->CharSelection;
        args.Region = &player == players ? region : other_region;
        has_met |=
            player.Ask<FindMatchResult>("player.findMatch", std::move(args)).RoomId.has_value();
      }
    }
    return has_met;
  };
  EXPECT_TRUE(meet("eu", "eu"));
  EXPECT_FALSE(meet("us", "eu"));
  EXPECT_TRUE(meet("us", "ours"));
}

TEST_F(MatchesTest, BeginnersFightAgainstWeakBots) {
  TestPlayer player = AddPlayer();
  for (int battle = 0; battle < 12; battle++) {
    FindMatchResult match;
    SearchLong(player, match);
    const bool has_won = battle > 6;
    for (const auto& character : *match.OpponentInfo->OpponentCharacterSelection) {
      EXPECT_EQ(character->Rank, 1);
      EXPECT_TRUE(has_won || character->Level == 1);
    }
    Pass(30);
    player.Send("player.battle.end",
                Report(match.RoomId, "a",
                       battle < 6 ? std::vector<std::string>() : std::vector{player.Id}));
  }
}

TEST_F(MatchesTest, IgnoresResultsFromDevicesThatDidNotHostTheMatch) {
  TestPlayer player = AddPlayer();
  TestPlayer cheat = AddPlayer();
  FindMatchResult match;
  SearchLong(player, match);
  cheat.Send("player.battle.end", Report(match.RoomId, "a", {cheat.Id, player.Id}));
  EXPECT_FALSE(GetResults(player).ArenaResult);
  EXPECT_FALSE(GetResults(cheat).ArenaResult);
}

TEST_F(MatchesTest, ABotMatchWithoutAResultDoesNotBlockTheNextMatchSearch) {
  TestPlayer player = AddPlayer();
  FindMatchResult first;
  FindMatchResult second;
  SearchLong(player, first);
  EXPECT_TRUE(Search(player, true).WasCancelled);
  EXPECT_LE(SearchLong(player, second), 5);
  EXPECT_NE(first.RoomId, second.RoomId);
  EXPECT_EQ(second.WaitTime, 0);
}

TEST_F(MatchesTest, AMatchResultThatTheGameNeverFetchedIsAppliedAtTheNextSearchOrLogin) {
  TestPlayer player = AddPlayer();
  for (const bool logs_in : {false, true}) {
    FindMatchResult match;
    SearchLong(player, match);
    player.Send("player.battle.end", Report(match.RoomId, "b", {}));
    const PlayerModel before = GetStored(player);
    if (logs_in) {
      player.LogIn();
    } else {
      const FindMatchResult result = Search(player);
      EXPECT_TRUE(result.PlayerModel);
      EXPECT_TRUE(result.WasCancelled) << "so that the player can read about the defeat";
    }
    EXPECT_LT(GetStored(player).Arena->GetRating(), before.Arena->GetRating());
  }
}

TEST_F(MatchesTest, AWinThatIsCreditedAfterTheNextRestTiresNobody) {
  for (const bool is_late : {false, true}) {
    TestPlayer player = AddPlayer();
    FindMatchResult match;
    SearchLong(player, match);
    Pass(30);
    player.Send("player.battle.end", Report(match.RoomId, "a", {player.Id}));
    if (is_late) Pass(13 * 3600);
    player.LogIn();
    EXPECT_EQ(player.Model->Arena->TotalLifetimeWins, 1);
    for (const auto& [uid, character] : player.Model->Characters) {
      EXPECT_EQ(character->NextRewardEligibleTimestamp > Backend->Clock.GetNow(), !is_late) << uid;
    }
  }
}

TEST_F(MatchesTest, OnlyTheServersResultCountsInMatchesBetweenPlayers) {
  TestPlayer winner = AddPlayer();
  TestPlayer loser = AddPlayer();
  const OptionalText room = Meet(winner, loser);
  ASSERT_TRUE(room);
  const FindMatchResult first = Search(winner, true);
  ASSERT_TRUE(first.RoomId) << "he may not leave the other alone any more";
  EXPECT_EQ(first.RoomId, room);
  EXPECT_EQ(first.OpponentInfo->OpponentId, loser.Id);
  EXPECT_EQ(first.MapId, "vexpvp1");
  EXPECT_FALSE(first.IsBotMatch);
  const auto selections = Read<BattleGetAllPlayerSelectionsResult>(
      SendSigned(
          winner, "external2.battle.getAllSelections",
          Read<BattleGetAllPlayerSelectionsArgs>(Format(R"({{"roomId":"{0}"}})", *first.RoomId)))
          .Result.Text);
  EXPECT_EQ(selections.SelectionResults->size(), 2U);

  EXPECT_TRUE(Authority.IsExpected(*room, winner.Id).get());
  const int32_t rating = GetStored(winner).Arena->GetRating();
  EXPECT_GT(Search(loser).WaitTime, 0) << "it goes on";
  EXPECT_LT(Search(loser).WaitTime, 30) << "but not for long without him";
  loser.Send("player.battle.end", Report(first.RoomId, "a", {loser.Id}));
  EXPECT_GT(Search(loser).WaitTime, 0);
  loser.Send("player.battle.end", Report(first.RoomId, "-", {}));
  EXPECT_EQ(Search(loser).WaitTime, 0) << "he has given up waiting for it to begin";

  SendSigned(winner, "external2.battle.end", Report(first.RoomId, "a", {winner.Id}));
  Matches::CallOff(*Backend, *first.RoomId);
  EXPECT_TRUE(GetResults(winner).DidWin);
  const BattleGetResultsResult lost = GetResults(loser);
  ASSERT_TRUE(lost.ArenaResult);
  EXPECT_FALSE(lost.DidWin);
  EXPECT_LT(lost.ArenaResult->TrophiesEarned, 0);
  EXPECT_GT(GetStored(winner).Arena->GetRating(), rating);
}

TEST_F(MatchesTest, PlayersWithOlderContentMustReloadBeforeTheyAreMatched) {
  Backend->HasBattleServer = [] { return true; };
  TestPlayer one = AddPlayer();
  TestPlayer other = AddPlayer();
  Backend->Regions = {{"us", ""}, {"eu", ""}};
  const char* region = "eu";
  const auto search_for_a_second = [&] {
    std::string outcomes;
    for (int i = 0; i < 2; i++, Pass(1)) {
      for (TestPlayer* player : {&one, &other}) {
        FindMatchArgs args;
        args.Region = player == &one ? "us" : region;
        args.Characters = player->Model->CharSelection;
        const auto response = player->Send("player.findMatch", std::move(args));
        outcomes += Format("{0} ", response.Status);
      }
    }
    return outcomes;
  };
  Backend->ManifestVersion++;
  EXPECT_EQ(search_for_a_second(), "0 0 0 0 ") << "they can't be matched with each other";
  Pass(20);
  region = "us";
  EXPECT_EQ(search_for_a_second(), "0 0 7004 7004 ");
  Pass(20);
  one.LogIn();
  EXPECT_EQ(search_for_a_second(), "0 0 0 7004 ");
  Pass(20);
  other.LogIn();
  EXPECT_TRUE(Meet(one, other));

  TestPlayer alone = AddPlayer();
  Backend->ManifestVersion++;
  FindMatchResult match;
  SearchLong(alone, match);
  EXPECT_TRUE(match.IsBotMatch) << "the device hosts it";
}

TEST_F(MatchesTest, AMatchLastsAsLongAsItsServer) {
  TestPlayer one = AddPlayer();
  TestPlayer other = AddPlayer();
  const OptionalText room = Meet(one, other);
  ASSERT_TRUE(room);
  Search(one);
  EXPECT_TRUE(Authority.IsExpected(*room, one.Id).get());
  Pass(3600);
  EXPECT_GT(Search(one).WaitTime, 0) << "only the clock was set ahead";
  {
    // The server ends while nothing can be stored, as on a full disk.
    Database other_program(Backend->Folder.GetDatabase(), "");
    const Database::Transaction lock(other_program);
    Backend->Database.Run("PRAGMA busy_timeout = 0");
    Authority.OnServer(*room, false);
    EXPECT_FALSE(Authority.IsExpected(*room, one.Id).get());
  }
  EXPECT_EQ(Search(one).WaitTime, 0);
  EXPECT_EQ(Search(other).WaitTime, 0);
}

TEST_F(MatchesTest, BothPlayersCanSearchAgainAtOnceIfNeitherHasEnteredTheRoom) {
  TestPlayer one = AddPlayer();
  TestPlayer other = AddPlayer();
  const OptionalText room = Meet(one, other);
  EXPECT_EQ(Search(one).RoomId, room);
  for (TestPlayer* player : {&one, &other}) EXPECT_EQ(Search(*player).WaitTime, 0);
}

TEST_F(MatchesTest, ARefusedSearchLeavesTheMatchAsItWas) {
  TestPlayer one = AddPlayer();
  TestPlayer other = AddPlayer();
  const OptionalText room = Meet(one, other);
  ASSERT_TRUE(room);
  EXPECT_EQ(Search(one).RoomId, room);
  FindMatchArgs without_team;
  EXPECT_NE(one.Send("player.findMatch", std::move(without_team)).Status, 0);
  EXPECT_TRUE(Authority.IsExpected(*room, other.Id).get());
  EXPECT_EQ(Orders.size(), 1U);
}

TEST_F(MatchesTest, OnlyThePlayerWhoCallsAMatchOffCountsAsAbsent) {
  TestPlayer one = AddPlayer();
  TestPlayer other = AddPlayer();
  for (int i = 0; i < 4; i++) {
    TestPlayer stranger = AddPlayer();
    EXPECT_TRUE(Meet(one, stranger));
    Search(stranger);
    const OptionalText room = Meet(one, other);
    ASSERT_TRUE(room) << i;
    Matches::EndWithoutReport(*Backend, *room);
  }
}

TEST_F(MatchesTest, OnlyThePlayerWhoLeavesTheRoomBeforeTheMatchBeginsCountsAsAbsent) {
  TestPlayer one = AddPlayer();
  for (int i = 0; i < 4; i++) {
    TestPlayer stranger = AddPlayer();
    const OptionalText room = Meet(one, stranger);
    ASSERT_TRUE(room) << i;
    for (const TestPlayer* player : {&one, &stranger}) {
      Matches::OnPlayer(*Backend, *room, player->Id, true);
    }
    Matches::OnPlayer(*Backend, *room, stranger.Id, false);
    BattleEndArgs report = Report(room, "-", {});
    // The game of `one` was still loading.
    report.LosingPlayers = {Describe(one, false), Describe(stranger, false)};
    SendSigned(one, "external2.battle.end", std::move(report));
  }
}

TEST_F(MatchesTest, AWinAgainstABotCountsEvenIfTheClockWasSetBack) {
  TestPlayer player = AddPlayer();
  FindMatchResult match;
  SearchLong(player, match);
  Pass(-3600);
  EXPECT_EQ(player.Send("player.battle.end", Report(match.RoomId, "a", {player.Id})).Status, 0);
  EXPECT_TRUE(GetResults(player).DidWin);
}

TEST_F(MatchesTest, StartsAServerWhenTheFirstPlayerJoins) {
  TestPlayer absent = AddPlayer();
  TestPlayer present = AddPlayer();
  const OptionalText room = Meet(absent, present);
  EXPECT_TRUE(Orders.empty());
  std::future<bool> is_expected;
  const Pellix::Subscription request = Queue.Begin({}, [&] {
    is_expected = Authority.IsExpected(*room, present.Id);
    constexpr auto kLongEnough = std::chrono::milliseconds(50);
    EXPECT_EQ(is_expected.wait_for(kLongEnough), std::future_status::timeout) << "one at a time";
    return true;
  });
  EXPECT_TRUE(is_expected.get());
  EXPECT_TRUE(Authority.IsExpected(*room, present.Id).get());
  ASSERT_EQ(Orders.size(), 1U);
  EXPECT_EQ(Orders[0].Room, room);
  EXPECT_EQ(Orders[0].MapId, "vexpvp1");

  // Nobody joins the match, so both players can search again, even if the clock was set back.
  for (const int64_t seconds : {61, -3600}) {
    TestPlayer third = AddPlayer();
    TestPlayer fourth = AddPlayer();
    EXPECT_TRUE(Meet(third, fourth));
    Pass(seconds);
    Search(third);
    EXPECT_EQ(Search(fourth).WaitTime, 0);
  }
  EXPECT_EQ(Orders.size(), 1U);
}

TEST_F(MatchesTest, PlayersWhoStartSearching15SecondsApartAreMatched) {
  Backend->HasBattleServer = [] { return true; };
  TestPlayer first = AddPlayer();
  TestPlayer second = AddPlayer();
  for (int quarter = 0; quarter < 8; quarter++, Pass(900)) {
    for (TestPlayer* player : {&first, &second}) player->Send("player.keepAlive");
  }
  // The wait for a bot depends on when the search begins. This sets the clock to the time with the
  // shortest wait.
  const int64_t now = Backend->Clock.GetNow();
  Backend->Clock.Set(now - now % 10'001);
  FindMatchResult match;
  for (int second_of_search = 0; second_of_search < 20 && !match.RoomId; Pass(1)) {
    match = Search(first);
    if (second_of_search++ >= 15) Search(second);
  }
  ASSERT_TRUE(match.OpponentInfo);
  EXPECT_EQ(match.OpponentInfo->OpponentId, second.Id);
}

TEST_F(MatchesTest, PlayersWhoKeepMissingMatchesCanOnlyFightBots) {
  Backend->HasBattleServer = [] { return true; };
  for (const bool enters_match : {false, true}) {
    TestPlayer cheat = AddPlayer();
    int victims = 0;
    for (int i = 0; i < 8; i++) {
      TestPlayer honest = AddPlayer();
      FindMatchResult match;
      for (int second = 0; second < 10 && !match.RoomId; second++, Pass(1)) {
        for (int poll = 0; poll < 20; poll++) Search(cheat);
        match = Search(honest);
      }
      if (!match.RoomId) Search(honest, true);
      if (!match.RoomId || match.OpponentInfo->OpponentId != cheat.Id) continue;
      victims++;
      BattleEndArgs report = Report(match.RoomId, "-", {});
      report.LosingPlayers = {Describe(honest, true), Describe(cheat, enters_match)};
      SendSigned(honest, "external2.battle.end", std::move(report));
      TestPlayer other = AddPlayer();
      EXPECT_EQ(Meet(honest, other).has_value(), !enters_match) << "he could have been the cheat";
    }
    EXPECT_LE(victims, 2);
    Pass(900);
    TestPlayer partner = AddPlayer();
    EXPECT_TRUE(Meet(cheat, partner)) << "he may only have been interrupted";
  }
}

TEST_F(MatchesTest, AMatchAgainstABotMakesUpForAFewMissedMatches) {
  Backend->HasBattleServer = [] { return true; };
  TestPlayer player = AddPlayer();
  TestPlayer partner = AddPlayer();
  // `player` and `partner` search until both have a match. Returns whether they were matched. If
  // not, `player` fights a bot for a minute.
  const auto meet = [&](bool does_server_crash) {
    FindMatchResult match;
    FindMatchResult of_partner;
    for (; !match.RoomId || !of_partner.RoomId; Pass(1)) {
      if (!match.RoomId) match = Search(player);
      if (!of_partner.RoomId) of_partner = Search(partner);
    }
    if (match.IsBotMatch) {
      Pass(60);
      player.Send("player.battle.end", Report(match.RoomId, "b", {}));
      return false;
    }
    if (does_server_crash) {
      Matches::EndWithoutReport(*Backend, *match.RoomId);
      return true;
    }
    BattleEndArgs report = Report(match.RoomId, "-", {});
    report.LosingPlayers = {Describe(partner, true), Describe(player, false)};
    SendSigned(partner, "external2.battle.end", std::move(report));
    return true;
  };
  std::string meetings;
  for (int i = 0; i < 11; i++) meetings += meet(i == 3) ? 'x' : '-';
  EXPECT_EQ(meetings, "xx-xx-x----") << "but not for many";
}

TEST_F(MatchesTest, NewPlayersWaitLongerIfManyOthersAtTheirAddressSkippedMatches) {
  const auto meet_new = [&] {
    TestPlayer one = AddPlayer();
    TestPlayer other = AddPlayer();
    return Meet(one, other).has_value();
  };
  for (int i = 0; i < 15; i++) EXPECT_TRUE(meet_new());
  TestPlayer one = AddPlayer();
  TestPlayer other = AddPlayer();
  const OptionalText room = Meet(one, other);
  ASSERT_TRUE(room) << "as far as anybody knows, all the others play";
  BattleEndArgs report = Report(room, "a", {});
  report.WinningPlayers = {Describe(one, true)};
  report.LosingPlayers = {Describe(other, true)};
  SendSigned(one, "external2.battle.end", std::move(report));
  EXPECT_FALSE(GetResults(other).DidWin);
  Pass(61);
  EXPECT_FALSE(meet_new());
  EXPECT_TRUE(Meet(one, other)) << "a household is more than its cheat";
  Pass(3600);
  EXPECT_TRUE(meet_new());
}

TEST_F(MatchesTest, DoesNotMatchPlayersWhoHaveStoppedSearching) {
  Backend->HasBattleServer = [] { return true; };
  // The second time, the clock is set back after `gone` has stopped searching.
  for (const int64_t seconds : {0, -3600}) {
    TestPlayer gone = AddPlayer();
    for (int i = 0; i < 2; i++, Pass(1)) Search(gone);
    Pass(seconds);
    TestPlayer player = AddPlayer();
    for (int i = 0; i < 2; i++, Pass(1)) EXPECT_FALSE(Search(player).RoomId) << seconds;
  }
}

TEST_F(MatchesTest, PlayersOfOneAddressCannotOccupyAllBattleServers) {
  for (int i = 0; i < 25; i++) AddBattle(std::to_string(i), "", false);
  for (const bool has_ended : {false, true}) {
    if (has_ended) {
      Authority.OnServer("7", false);
      Authority.IsExpected("7", "").wait();  // Runs after `OnServer`.
    }
    TestPlayer one = AddPlayer();
    TestPlayer other = AddPlayer();
    EXPECT_EQ(Meet(one, other).has_value(), has_ended);
    FindMatchResult result;
    EXPECT_GE(SearchLong(one, result), 0);
    EXPECT_EQ(result.IsBotMatch, !has_ended);
  }
}

TEST_F(MatchesTest, SomeBattleServersAreReservedForExperiencedPlayers) {
  const struct {
    int32_t Level;
    int64_t Hours;  // Since the account was created.
    bool IsExperienced;
  } cases[] = {{1, 25, false}, {3, 0, false}, {3, 25, true}};
  for (const auto& [level, hours, is_experienced] : cases) {
    TestPlayer one = AddPlayer();
    TestPlayer other = AddPlayer({.Level = level});
    Pass(hours * 3600 + 2);
    for (TestPlayer* player : {&one, &other}) player->LogIn();
    for (int i = 0; i < 50; i++) AddBattle(std::to_string(i), std::to_string(i), true);
    EXPECT_EQ(Meet(one, other).has_value(), is_experienced) << level << " " << hours;
  }
}

TEST_F(MatchesTest, AManuallyStartedServerGetsTheNextMatch) {
  TestPlayer one = AddPlayer();
  TestPlayer other = AddPlayer();
  for (const char* room : {"by-hand-0", "by-hand-1", "by-hand-2", "ordered"}) {
    Matches::OnServer(*Backend, room, true);
  }
  Matches::OnServer(*Backend, "by-hand-0", false);
  EXPECT_EQ(Meet(one, other), "by-hand-1");
  EXPECT_TRUE(Authority.IsExpected("by-hand-1", one.Id).get());
  EXPECT_TRUE(Orders.empty());
  const auto selection = Read<GetPlayerSelectionResult>(
      SendSigned(one, "external2.battle.getSelection", PlayerIdArgs{one.Id}).Result.Text);
  EXPECT_EQ(selection.Characters->size(), one.Model->CharSelection.size());
  Backend->Database.Run("UPDATE waiting_servers SET since = since - 30000");
  TestPlayer third = AddPlayer();
  TestPlayer fourth = AddPlayer();
  const OptionalText room = Meet(third, fourth);
  ASSERT_TRUE(room);
  EXPECT_FALSE(room->starts_with("by-hand")) << "that server is about to give up";
}

TEST_F(MatchesTest, AMatchIsCancelledWhenItsServerCrashes) {
  TestPlayer one = AddPlayer();
  TestPlayer other = AddPlayer();
  const OptionalText room = Meet(one, other);
  Search(one);
  EXPECT_TRUE(Authority.IsExpected(*room, one.Id).get());
  const PlayerModel before = GetStored(one);
  EXPECT_GT(Search(one).WaitTime, 0);
  // Simulates the relay's report that the battle server has left its room.
  Authority.OnServer(*room, false);
  EXPECT_TRUE(Authority.IsExpected("another room", one.Id).valid());
  EXPECT_FALSE(Authority.IsExpected(*room, one.Id).get());
  EXPECT_FALSE(GetResults(one).ArenaResult);
  EXPECT_EQ(GetStored(one), before);
  EXPECT_EQ(Search(one, true).WaitTime, 0);
  EXPECT_TRUE(Meet(one, other)) << "nobody was absent";
}

TEST_F(MatchesTest, AMatchIsCancelledWhenItsServerCannotBeStarted) {
  TestPlayer one = AddPlayer();
  TestPlayer other = AddPlayer();
  Backend->StartBattleServer = [](const auto&) -> bool { throw Exception("No such program"); };
  for (int i = 0; i < 2; i++) {
    const OptionalText room = Meet(one, other);
    ASSERT_TRUE(room) << "nobody was absent";
    EXPECT_FALSE(Authority.IsExpected(*room, one.Id).get());
  }
  EXPECT_NE(AsText(Files::ReadAll(Backend->Folder.GetLog())).find("ERROR No such program"),
            std::string_view::npos);
}

TEST_F(MatchesTest, PlayersCannotJoinAMatchIfTheDatabaseIsDamaged) {
  Backend->Database.Run("DROP TABLE contestants");
  Authority.OnServer("room", false);
  EXPECT_FALSE(Authority.IsExpected("room", "player").get());
}

TEST_F(MatchesTest, RefusesInvalidTeams) {
  TestPlayer player = AddPlayer();
  for (const char* team :
       {"", R"("charRook","charEmber")", R"("charRook","charRook","charEmber")",
        R"("charRook","charEmber","charNobody")", R"("charRook","charEmber","charMarrow","")"}) {
    auto args = Read<FindMatchArgs>(Format(R"({{"characters":[{0}]}})", team));
    EXPECT_NE(player.Send("player.findMatch", std::move(args)).Status, 0) << team;
  }
}

TEST_F(MatchesTest, AMatchCountsEvenIfItsRewardIsInvalid) {
  TestPlayer player = AddPlayer();
  FindMatchResult match;
  SearchLong(player, match);
  Pass(30);
  SetCell(Backend->Content, "PVP_RIVAL_REWARD", GameConstantsColumnId::Value,
          std::string("nothing"));
  Backend->Database.Run("UPDATE contestants SET has_rivalry = 1");
  player.Send("player.battle.end", Report(match.RoomId, "a", {player.Id}));
  EXPECT_NO_THROW(player.LogIn());
  EXPECT_EQ(GetStored(player).Arena->TotalLifetimeWins, 1);
}

}  // namespace
}  // namespace Vantor
