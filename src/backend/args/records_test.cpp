/*
 * Pins the JSON form of the command records in both directions. The first test writes
 * default-constructed records and compares the complete text, which fixes key names, key order and
 * default values at once. The second reads nested JSON and checks the parsed members. Renaming,
 * reordering or adding a serialized field, in a record or in one of its bases, makes the first
 * test fail.
 */
#include <gtest/gtest.h>

#include "backend/args/arena_args.h"
#include "backend/args/battle_args.h"
#include "backend/args/guild_args.h"
#include "backend/args/store_args.h"
#include "backend/json/generic_serializer.h"
#include "backend/results/battle_results.h"
#include "backend/results/cheat_results.h"
#include "backend/results/daily_rival_results.h"
#include "backend/results/guild_results.h"
#include "backend/results/leaderboard_results.h"
#include "backend/results/login_results.h"

namespace Vantor::TarvoShared {
namespace {

using Corvane::Tarvo::GenericDeserializer;
using Corvane::Tarvo::GenericSerializer;

template <class T>
std::string WriteNew() {
  return GenericSerializer::GetJson(T{});
}

// One of each kind: what the backend expects where names alone would mislead.
TEST(CommandRecords, HaveTheBackendsKeys) {
  // Written from the most derived type down to `PlayerIdArgs`, through four levels. `Checksum`
  // appears under its given name "cs", and `PlayerData` is absent because it is marked `Unsent`.
  EXPECT_EQ(WriteNew<StoreItemArgs>(),
            R"({"itemUid":null,"quantity":0,"index":0,"isPackPurchase":false,"storeUid":null,)"
            R"("isSeen":false,"cs":0,"playerId":null})");
  EXPECT_EQ(WriteNew<GuildJoinRequestActionArgs>(),
            R"({"respondingToId":null,"memberId":null,"playerId":null})");
  EXPECT_EQ(
      WriteNew<FindMatchArgs>(),
      R"({"players":0,"characters":null,"shouldCancel":false,"matchRequestID":0,"region":null,)"
      R"("squad":null,"mapId":null,"ping":0.0,"playerId":null})");
  // The keys of this result begin with a capital letter, unlike those of the other records here.
  EXPECT_EQ(WriteNew<FindMatchResult>(),
            R"({"RoomId":null,"Token":null,"Count":0,"OpponentInfo":null,"IsBotMatch":false,)"
            R"("BotLevel":0,"WaitTime":0,"WasCancelled":false,"PlayerModel":null})");
  EXPECT_EQ(WriteNew<BattleGetResultsResult>(),
            R"({"playerModel":null,"arenaEndResult":null,"rank":0,"didWin":false})");
  EXPECT_EQ(WriteNew<LeaderboardInfo>(),
            R"({"leaderboardId":null,"type":null,"mode":0,"startTime":0,"endTime":0})");
  EXPECT_EQ(WriteNew<ClaimDailyRivalRewardResults>(),
            R"({"rewards":0,"dailyRival":null,"didBeatDailyRival":false})");
  EXPECT_EQ(WriteNew<CheatListCheatsResult>(), R"({"cheatList":null})");
}

TEST(CommandRecords, AreReadWithAllWithin) {
  const auto login = GenericDeserializer::Deserialize<LoginResult>(
      R"({"playerModel":{"accountDetails":{"level":4}},"guildInfo":{"joinDate":86400},)"
      R"("patches":["base",null],"lastLoginTime":86400,"playerId":"ignored"})");
  EXPECT_EQ(login.PlayerModel->AccountDetails->Level, 4);
  // 86400 seconds are exactly one day, so the number has to become 2 January 1970.
  EXPECT_EQ(login.GuildInfo->JoinDate, Pellix::DateTime(1970, 1, 2));
  EXPECT_EQ(login.LastLoginTime, Pellix::DateTime(1970, 1, 2));
  // A null in the list stays as an element without a value, so the positions of the others don't
  // shift.
  EXPECT_EQ(login.Patches, (TextList{"base", std::nullopt}));

  const auto ranks = GenericDeserializer::Deserialize<LeaderboardGetAroundMyRankResult>(
      R"({"leaderboards":{"fair":[{"playerId":"ann","rank":2}]}})");
  EXPECT_EQ(ranks.Leaderboards->Get("fair").at(0)->PlayerId, "ann");

  // Who has no account yet is shown as a new player.
  const auto linked = GenericDeserializer::Deserialize<SocialAccountPlayerIdResult>("{}");
  // The empty object supplies no field, so level 1 comes from the defaults of the record.
  EXPECT_EQ(linked.AccountDetails->Level, 1);
}

}  // namespace
}  // namespace Vantor::TarvoShared
