/*
 * Checks the arena's rules against a test account whose content can be changed cell by cell. The
 * fixture sets up the event "fair" with three milestones; the tests then set wins or past results,
 * call a rule and read the balances back from the same player. Refusals are compared by their full
 * text, so rewording a message in the rules breaks a test here.
 */
#include "player_model/rules/arena_rules.h"

#include <gtest/gtest.h>

#include "content/schema/live_sheets.h"
#include "player_model/rules/resource_rules.h"
#include "shared_support/dates.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

using Milestones = EventMilestoneColumnId;
using Rewards = EventRewardsColumnId;
using Uids = std::vector<std::string_view>;

class ArenaTest : public testing::Test {
 protected:
  // Adds the milestones out of order, at 10, 3 and 6 wins, so that the expected lists show the
  // rules sorting by wins.
  ArenaTest() {
    account_.SetCell("fair", EventsColumnId::EventKey, std::string("key"));
    account_.SetCell("fair", EventsColumnId::FeaturedChar, std::string("charRook"));
    AddMilestone("ten", 10, "featuredchar_shard");
    AddMilestone("three", 3, "item_cur_hard");
    AddMilestone("six", 6, "item_cur_hard");
  }
  // Pays as many items as the milestone needs wins, so that a balance tells which milestones were
  // paid: 9 hard currency is "three" and "six" together.
  void AddMilestone(const char* uid, int32_t wins, std::string item) {
    account_.SetCell(uid, Milestones::EventKey, std::string("key"));
    account_.SetCell(uid, Milestones::Wins, wins);
    account_.SetCell(uid, Milestones::ItemUids, std::vector<std::string>{std::move(item)});
    account_.SetCell(uid, Milestones::ItemCounts, std::vector<int32_t>{wins});
  }

  TestAccount account_;
  // Refers into `account_`, so it must stay declared after it.
  PlayerModel& player_ = *account_.Player;
};

TEST_F(ArenaTest, AnEventEndsWhenTheNextOneStarts) {
  const auto get = [](const char* date) {
    const auto event = ArenaUtils::GetEvent(Portway::SharedUtils::ParseEpoch(date));
    return event ? event->EventId : "";
  };
  EXPECT_EQ(get("2024-01-01T00:00:00.000"), "");
  EXPECT_EQ(get("2025-01-13T00:00:00.000"), "event_high_water");
  EXPECT_EQ(get("2025-01-19T23:59:59.000"), "event_high_water");
  EXPECT_EQ(get("2046-01-01T00:00:00.000"), "");
  // Values cached from the content are dropped with its next patch.
  EXPECT_EQ(get("2025-01-17T00:00:00.000"), "event_high_water");
  // Starts "fair" within the run of "event_high_water", which now ends on the 16th, so the same
  // query for the 17th must give the other event.
  account_.SetCell("fair", EventsColumnId::StartTime, std::string("2025-01-16T00:00:00.000"));
  EXPECT_EQ(get("2025-01-17T00:00:00.000"), "fair");
}

TEST_F(ArenaTest, MilestonesArePaidOnce) {
  player_.Arena->EventWins = 7;
  EXPECT_EQ(ClaimMilestoneRewards(player_, "fair"), (Uids{"six", "three"}));
  EXPECT_EQ(GetHardCurrency(player_), 9);
  EXPECT_EQ(ClaimMilestoneRewards(player_, "fair"), Uids());
  player_.Arena->EventWins = 10;
  // "three" and "six" are claimed already, so only "ten" is paid. Its placeholder becomes
  // "shard_rook" through the event's featured character.
  EXPECT_EQ(ClaimMilestoneRewards(player_, "fair"), Uids{"ten"});
  EXPECT_EQ(player_.Inventory->GetQuantity("shard_rook"), 10);
  // Milestones below a claimed one count as claimed.
  player_.Arena->MilestoneRewards = {"six"};
  player_.Arena->EventWins = 7;
  // "three" is reached and not listed as claimed, but it lies below "six".
  EXPECT_EQ(GetUnclaimedMilestoneRewards(player_, "fair"), Uids());
  EXPECT_EQ(account_.RefusalOf([&] { ClaimMilestoneRewards(player_, ""); }),
            "CannotClaimReward: Can't claim reward: no event is running");
}

TEST_F(ArenaTest, ThePreviousEventIsPaidInFullOrNotAtAll) {
  const auto results = std::make_shared<ArenaEventResults>();
  results->EventId = "fair";
  results->RankRewards = {std::make_shared<Loot>(Loot{.Uid = "item_cur_hard", .Quantity = 50})};
  results->MilestoneRewards = {"ten", "broken"};
  player_.Arena->PreviousEventResults = results;
  AddMilestone("broken", 1, "item_cur_hard");
  // Two counts for a single item make the row invalid. It comes last, after the rank reward and
  // "ten", so a claim that paid as it went would already have granted something.
  account_.SetCell("broken", Milestones::ItemCounts, std::vector<int32_t>{1, 2});
  EXPECT_EQ(account_.RefusalOf([&] { ClaimPreviousEventRewards(player_); }),
            "MetaInconsistent: Reward entry is incorrect for: broken");
  account_.SetCell("broken", Milestones::ItemCounts, std::vector<int32_t>{1});
  for (int i = 0; i < 2; i++) ClaimPreviousEventRewards(player_);
  // 50 for the rank and 1 for "broken"; "ten" pays shards. Had the refused claim granted the 50
  // before failing, this would be 101, and a second payment would make it 102.
  EXPECT_EQ(GetHardCurrency(player_), 51);
}

TEST_F(ArenaTest, TheRewardMatchesLevelAndStanding) {
  const struct {
    const char* uid;
    const char* levels;
    const char* standings;
  } rows[] = {{"first", "-5", "1"}, {"some", "1-5", "2-10"}, {"rest", "6-", "-99"}};
  for (const auto& row : rows) {
    account_.SetCell(row.uid, Rewards::EventKey, std::string("key"));
    account_.SetCell(row.uid, Rewards::Levels, std::string(row.levels));
    account_.SetCell(row.uid, Rewards::Standings, std::string(row.standings));
  }
  EXPECT_EQ(ArenaUtils::GetArenaRewardId("fair", 5, 1), "first");
  EXPECT_EQ(ArenaUtils::GetArenaRewardId("fair", 5, 2), "some");
  EXPECT_EQ(ArenaUtils::GetArenaRewardId("fair", 6, 1), "rest");
  // Standing 11 is above "2-10", and "1" has to match exactly: read as 1 and more, it would let
  // "first" cover 11.
  EXPECT_EQ(account_.RefusalOf([] { ArenaUtils::GetArenaRewardId("fair", 5, 11); }),
            "MetaInconsistent: Can't find reward for level 5 and position 11, eventId fair");
}

TEST_F(ArenaTest, AWinEarnsCurrencyForEachRestedCharacter) {
  account_.AddCharacter("charRook");
  account_.SetConstant("PVP_REWARD_AMOUNT", "10");
  EXPECT_EQ(
      ProcessArenaRewards(player_, /*did_win=*/false, /*has_hero_rivalry=*/true, 2).CurrencyEarned,
      0);
  const ArenaEndResult won =
      ProcessArenaRewards(player_, /*did_win=*/true, /*has_hero_rivalry=*/true, 2);
  // Two rested characters at 10 each. The count comes from the argument, not from the one
  // character that gets an update.
  EXPECT_EQ(won.CurrencyEarned, 20);
  EXPECT_EQ(won.CharacterUpdates->size(), 1U);
  EXPECT_EQ(player_.Inventory->GetQuantity(View(won.RivalBonusUidEarned)),
            won.RivalBonusAmountEarned);
}

TEST_F(ArenaTest, RewardsIncludeTheContentsOfCrates) {
  const auto grant = [&](const Uids& items, const std::vector<int32_t>& counts) {
    ArenaUtils::GrantRewardById(player_, "player", "list", 0, items, counts);
  };
  grant({"item_cur_soft", "box_first_week"}, {5, 2});
  EXPECT_EQ(GetSoftCurrency(player_), 4005);
  EXPECT_EQ(account_.RefusalOf([&] { grant({"item_cur_soft"}, {}); }),
            "MetaInconsistent: Every reward item should have corresponding count. Reward id: list");
  // Without an event there is no featured character to put in the placeholder's place.
  EXPECT_EQ(account_.RefusalOf([&] {
    grant({"item_cur_soft", "featuredchar_shard"}, {1, 1});
  }),
            "MetaInconsistent: Attempting to reward a featuredchar_shard without an eventId!");
  EXPECT_EQ(ArenaUtils::ResolveFeaturedCharacterItemId("featuredchar_upgrade", "fair"),
            "upgrade_rook");
}

}  // namespace
}  // namespace Vantor::TarvoShared
