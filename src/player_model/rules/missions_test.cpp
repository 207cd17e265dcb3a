/*
 * Plays missions and operations through the rules and compares results, account state and refusal
 * texts. The base fixture sets up an account with two level 5 characters and a listener for
 * operation tracking, so that a finished mission can also advance operations. Finish wraps the
 * outcome in a battle result and hands it to FinishMission. The derived fixture switches off the
 * content's daily operations and lets tests add their own rows. The order of steps within a test
 * matters, since a mission can tire characters, open the next mission and leave records that later
 * lines rely on.
 */
#include <gtest/gtest.h>

#include "content/schema/live_sheets.h"
#include "content/schema/missions_sheets.h"
#include "player_model/rules/adventure_model.h"
#include "player_model/rules/campaign_rules.h"
#include "player_model/rules/operation_rules.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/operation_tracking_manager.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/rest_rules.h"
#include "player_model/rules/team_rules.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

using Missions = StoryMissionsColumnId;

class MissionsTest : public testing::Test {
 protected:
  MissionsTest() {
    // Operations advance through events: the rules announce what happened, and this manager turns
    // it into progress. The operation tests below depend on it.
    account_.Context.EventManager.AddListener(OperationTrackingEvent::GROUP,
                                              std::make_shared<OperationTrackingManager>());
    account_.AddCharacter("charRook", 5);
    account_.AddCharacter("charEmber", 5);
  }

  // Stars of 0 stand for a lost battle. The uid goes in twice, since FinishMission compares its
  // argument with the one in the battle result.
  MissionEndResult Finish(const std::string& mission, int32_t stars) {
    BattleResult battle;
    battle.MissionUid = mission;
    battle.Stars = stars;
    return FinishMission(player_, mission, battle);
  }

  TestAccount account_;
  // Declared after account_, because members are initialised in the order of their declaration and
  // this one reads account_.
  PlayerModel& player_ = *account_.Player;
};

TEST_F(MissionsTest, OnlyRestedCharactersAreRewardedAndTheRivalBonusIsPaidOnce) {
  account_.SetCell("mission_bell_1", Missions::Rewards, std::string("item_cur_soft"));
  account_.SetCell("mission_bell_1", Missions::RewardQuantity, 100);
  const MissionEndResult first = Finish("mission_bell_1", 3);
  EXPECT_TRUE(first.IsFirstTimeCompleted);
  ASSERT_EQ(first.CharacterUpdates->size(), 2U);
  EXPECT_EQ(first.CharacterUpdates->at(0)->RewardUidEarned, "item_cur_soft");
  EXPECT_EQ(first.CharacterUpdates->at(0)->TotalXpEarned, 110);
  EXPECT_EQ(first.RivalBonusUidEarned, "shard_rook");
  // The reward of 100 is paid for each of the two rested characters.
  EXPECT_EQ(GetSoftCurrency(player_), 200);
  EXPECT_EQ(player_.AccountDetails->Xp, 10);

  // The heroes are tired now, and get no items.
  const MissionEndResult second = Finish("mission_bell_1", 1);
  EXPECT_FALSE(second.IsFirstTimeCompleted);
  EXPECT_EQ(second.CharacterUpdates->at(0)->RewardUidEarned, std::nullopt);
  EXPECT_EQ(second.RivalBonusUidEarned, std::nullopt);
  EXPECT_EQ(GetSoftCurrency(player_), 200);
  // The second run earned 1 star, but the better result of the first one is kept.
  EXPECT_EQ(GetStarsFor(*player_.Campaign, "mission_bell_1"), 3);
}

TEST_F(MissionsTest, PayNothingIfLost) {
  player_.CharLevelBonus = 5;
  const MissionEndResult lost = Finish("mission_bell_1", 0);
  // After a loss the reward is an empty string, whereas a tired character in a won mission has no
  // value at all. Code that reads the field has to tell the two apart.
  EXPECT_EQ(lost.CharacterUpdates->at(1)->RewardUidEarned, "");
  // A loss raises the bonus from 5 to 6, and the win below brings it down from 6 to 3.
  EXPECT_EQ(player_.CharLevelBonus, 6);
  EXPECT_FALSE(HasMissionBeenCompleted(*player_.Campaign, "mission_bell_1"));
  Finish("mission_bell_1", 1);
  EXPECT_EQ(player_.CharLevelBonus, 3);
}

TEST_F(MissionsTest, RefusedResultsChangeNothing) {
  // No mission has been won yet, so mission_bell_2 is out of reach. The text quotes the power of
  // the team, which is 2 * (50 + 50 + 6) = 212 for two characters at level 5.
  EXPECT_EQ(account_.RefusalOf([&] { Finish("mission_bell_2", 3); }),
            "MissionPowerLevelTooLow: Player doesn't have enough power for mission mission_bell_2 "
            "with power " +
                std::to_string(2 * (5 * 10 + 50 + 6)));
  EXPECT_EQ(account_.RefusalOf([&] { Finish("mission_bell_1", 4); }),
            "InvalidArgument: Incorrect number of stars 4");
  EXPECT_EQ(account_.RefusalOf([&] { Finish("nowhere", 1); }),
            "MetaNotFound: Could not find mission nowhere");
  EXPECT_EQ(account_.RefusalOf([&] { Finish("", 1); }), "InvalidArgument: Blank missionUid.");
  // The empty battle result names no mission, so it does not match the argument.
  EXPECT_EQ(account_.RefusalOf([&] { FinishMission(player_, "mission_bell_1", {}); }),
            "InvalidArgument: Invalid mission arguments mission_bell_1");
  // Calling CompleteMission directly shows that it checks the requirements itself, and refuses
  // with a different status than FinishMission does above.
  EXPECT_EQ(account_.RefusalOf([&] {
    CompleteMission(player_, "mission_bell_2", 1, /*has_completed_rivalry=*/false);
  }),
            "IneligibleForMission: Player doesn't qualify for mission mission_bell_2");
  // Two star requirements no longer match the number of missions they belong to, which is reported
  // as a content error and not as a missing qualification.
  account_.SetCell("mission_bell_2", Missions::MissionStarDependencies, std::vector<int32_t>{1, 1});
  EXPECT_EQ(account_.RefusalOf([&] { Finish("mission_bell_2", 1); }),
            "MetaInconsistent: Mission has inconsistent requirement lengths mission_bell_2");
  // The rival bonus is due with this win, so its unknown uid refuses the whole result, although
  // the normal rewards are valid.
  account_.SetCell("mission_bell_1", Missions::RivalRewards, std::string("missing"));
  EXPECT_EQ(account_.RefusalOf([&] { Finish("mission_bell_1", 3); }),
            "MetaNotFound: Reward not found missing");
}

TEST_F(MissionsTest, CanBeSimulatedOnceADay) {
  const auto simulate = [&] { SimulateMission(player_, "mission_bell_1"); };
  EXPECT_EQ(account_.RefusalOf(simulate),
            "IneligibleForMission: Simulation is not unlocked for mission_bell_1");
  Finish("mission_bell_1", 3);
  simulate();
  // The limit follows the calendar day and not a span of 24 hours. The test begins at noon, so one
  // second before midnight is still refused, and midnight itself is allowed.
  account_.PassSeconds(12 * 3600 - 1);
  EXPECT_EQ(account_.RefusalOf(simulate),
            "MissionSimulateOnCooldown: Cannot sim more than once per day mission_bell_1");
  account_.PassSeconds(1);
  simulate();
}

TEST_F(MissionsTest, CanonMissionsTireNobodyAndUnlockNoStory) {
  account_.SetCell("mission_bell_1", Missions::Difficulty, std::string("Canon"));
  // Two stars would unlock the sequel, so the three stars of the Canon mission below would be
  // enough if they counted.
  account_.SetCell("sequel", StoriesColumnId::StarsToUnlock, 2);
  for (const int32_t stars : {0, 3}) {
    Finish("mission_bell_1", stars);
    EXPECT_TRUE(IsCharacterRewardEligible(GetCharacter(player_, "charRook"))) << stars;
  }
  EXPECT_FALSE(IsSimulationAvailable("mission_bell_1"));
  EXPECT_FALSE(IsAdventureUnlocked(*player_.Campaign, "sequel"));
  // The contrast to the loop above: this mission is not Canon, so its two stars count for the
  // sequel and the characters are tired afterwards.
  Finish("mission_bell_2", 2);
  EXPECT_FALSE(IsCharacterRewardEligible(GetCharacter(player_, "charRook")));
  // Checks that a value is present, not what it is. The characters are tired by now, which in a
  // normal mission would leave the field without a value.
  EXPECT_TRUE(Finish("mission_bell_1", 3).CharacterUpdates->at(0)->RewardUidEarned);
  EXPECT_TRUE(IsAdventureUnlocked(*player_.Campaign, "sequel"));
  EXPECT_EQ(account_.RefusalOf([&] { IsAdventureUnlocked(*player_.Campaign, ""); }),
            "InvalidArgument: Blank adventureUid.");
  EXPECT_EQ(account_.RefusalOf([&] { IsAdventureUnlocked(*player_.Campaign, "none"); }),
            "MetaNotFound: Could not find adventure none");
}

TEST_F(MissionsTest, AStoryIsUnlockedWithItsFirstNormalMission) {
  AdventureModel story{.Uid = "story_bell", .Level = 1};
  // Without missions there is nothing that could unlock the story.
  EXPECT_FALSE(story.IsUnlocked(*player_.Campaign));
  story.Missions.emplace();
  story.AddMission("mission_bell_1", 1, MissionDifficulty::Hard);
  story.AddMission("mission_bell_2", 2, MissionDifficulty::Normal);
  // The Hard mission is open from the start, but does not count. The story waits for its Normal
  // mission, which becomes available once mission_bell_1 is won.
  EXPECT_FALSE(story.IsUnlocked(*player_.Campaign));
  Finish("mission_bell_1", 1);
  EXPECT_TRUE(story.IsUnlocked(*player_.Campaign));
}

// Starts without active daily operations, so the rows that a test adds are the whole choice.
// Persistent operations of the content stay active, and a test that is disturbed by them has to
// switch them off itself.
class OperationsTest : public MissionsTest {
 protected:
  OperationsTest() {
    for (const Pellix::Row& row : account_.Content.GetRows(SheetId::OperationsDaily)) {
      account_.SetCell(row.GetUid(), OperationsDailyColumnId::IsActive, false);
    }
  }
  // Writes the whole row, so a second call with the same uid restores cells that a test has
  // changed in between. Level limits are inclusive, and the reward is 5 of the hard currency.
  void AddDaily(const char* uid, const char* type, int32_t amount, int32_t min_level = 1) {
    using Daily = OperationsDailyColumnId;
    account_.SetCell(uid, Daily::IsActive, true);
    account_.SetCell(uid, Daily::TaskType, std::string(type));
    account_.SetCell(uid, Daily::TaskAmount, amount);
    account_.SetCell(uid, Daily::MinAccountLvl, min_level);
    account_.SetCell(uid, Daily::MaxAccountLvl, 99);
    account_.SetCell(uid, Daily::RewardItem, std::string("item_cur_hard"));
    account_.SetCell(uid, Daily::RewardAmount, 5);
  }
  // The operation must be in today's list, since a missing record would be dereferenced.
  int32_t GetProgress(std::string_view uid) {
    return player_.DailyOperations->OperationTaskList.Get(uid)->CurrentTaskProgress;
  }
};

TEST_F(OperationsTest, DailyOperationsAreChosenEachDayAndPaidOnce) {
  AddDaily("later", "win_arena", 1, 50);
  AddDaily("arena", "win_arena", 2);
  AddDaily("again", "win_arena", 9);
  AddDaily("all", "complete_all_daily", 1);
  EXPECT_TRUE(RefreshOperations(player_));
  EXPECT_FALSE(RefreshOperations(player_));
  // The row later needs level 50, and again has the same task type as arena, which comes first.
  // This leaves arena and all.
  EXPECT_EQ(player_.DailyOperations->OperationTaskList.GetCount(), 2);
  const auto claim = [&] { ClaimDailyOperation(player_, "arena"); };
  TrackOperation(player_, OperationTypes::ARENA_WIN);
  EXPECT_EQ(account_.RefusalOf(claim), "InvalidArgument: Error: Operation Not Completed arena");
  EXPECT_EQ(GetProgress("all"), 0);
  TrackOperation(player_, OperationTypes::ARENA_WIN, 7);
  // 1 + 7 is capped at the goal of 2.
  EXPECT_EQ(GetProgress("arena"), 2);
  // Finishing arena completes the operation that waits for the others. That one does not wait for
  // itself, or it could never be finished.
  EXPECT_EQ(GetProgress("all"), 1);
  EXPECT_TRUE(DoesPlayerHaveUnclaimedDailyOperations(player_));
  account_.SetCell("arena", OperationsDailyColumnId::RewardItem, std::string());
  // The reward is checked before the operation is marked as claimed, so the claim succeeds once
  // the row is restored.
  EXPECT_EQ(account_.RefusalOf(claim), "MetaNotFound: Reward not found ");
  AddDaily("arena", "win_arena", 2);
  claim();
  EXPECT_EQ(GetHardCurrency(player_), 5);
  EXPECT_EQ(account_.RefusalOf(claim), "InvalidArgument: Error: Operation Already Claimed arena");
  // This operation was not chosen today, so the account has no record of it.
  EXPECT_EQ(account_.RefusalOf([&] { ClaimDailyOperation(player_, "again"); }),
            "InvalidArgument: Error: Operation is Null: validateOperationForClaiming");
  account_.PassSeconds(12 * 3600);
  EXPECT_TRUE(RefreshOperations(player_));
  EXPECT_EQ(GetProgress("arena"), 0);

  // The match began before midnight, and nobody has refreshed the operations since.
  account_.PassSeconds(86'400);
  // Tracking replaces an expired list before it counts. The win therefore belongs to the new day,
  // and the refresh below finds nothing due that would reset it.
  TrackOperation(player_, OperationTypes::ARENA_WIN);
  EXPECT_FALSE(RefreshOperations(player_));
  EXPECT_EQ(GetProgress("arena"), 1);
}

TEST_F(OperationsTest, PersistentOperationsArePaidTierByTier) {
  using Persistent = OperationsPersistentColumnId;
  account_.SetCell("hero", Persistent::IsActive, true);
  account_.SetCell("hero", Persistent::TaskType, std::string("play_arena"));
  account_.SetCell("hero", Persistent::TaskAmounts, std::vector<int32_t>{1, 5, 10});
  account_.SetCell("hero", Persistent::RewardItems,
                   std::vector<std::string>{"item_cur_hard", "item_cur_hard"});
  account_.SetCell("hero", Persistent::RewardAmounts, std::vector<int32_t>{1, 2, 3});
  // Goals count from the start of the operation, so 6 reaches the goals 1 and 5 at once, and two
  // tiers can be claimed in a row without further progress.
  TrackOperation(player_, OperationTypes::ARENA_PLAY, 6);
  // The content's own operation for the same task has advanced too, and would show up as unclaimed
  // below. The query skips inactive operations.
  account_.SetCell("task_play_arena", Persistent::IsActive, false);
  const auto claim = [&] { return ClaimPersistentOperation(player_, "hero"); };
  EXPECT_EQ(claim(), 0);
  EXPECT_TRUE(DoesPlayerHaveUnclaimedPersistentOperations(player_));
  EXPECT_EQ(claim(), 1);
  EXPECT_FALSE(DoesPlayerHaveUnclaimedPersistentOperations(player_));
  // The rewards of the first two tiers, 1 + 2.
  EXPECT_EQ(GetHardCurrency(player_), 3);
  EXPECT_EQ(account_.RefusalOf(claim), "InvalidArgument: Error: Operation Not Completed hero");
  // Adding the largest 32-bit number to 6 must not wrap around. The sum saturates and is then
  // capped at the last goal of 10.
  TrackOperation(player_, OperationTypes::ARENA_PLAY, 2'147'483'647);
  // The content lacks an item for the last tier.
  EXPECT_EQ(account_.RefusalOf(claim),
            "InvalidArgument: Error: No Tier (zero-index) 2 exists for hero");
  // There are three goals with the indices 0 to 2, so tier 3 has no goal, and this is found before
  // the rewards are looked up.
  player_.PersistentOperations->OperationTaskList.Get("hero")->Tier = 3;
  EXPECT_EQ(account_.RefusalOf(claim),
            "InvalidArgument: Error: Operation is data has invalid progress task amount: hero");
}

TEST_F(OperationsTest, CountMissionsWonBeforeTheTaskExisted) {
  using Persistent = OperationsPersistentColumnId;
  account_.SetCell("stars", Persistent::IsActive, true);
  account_.SetCell("stars", Persistent::TaskType, std::string("three_star_mission:1:Normal"));
  account_.SetCell("stars", Persistent::TaskAmounts, std::vector<int32_t>{3});
  const auto won = std::make_shared<MissionResult>();
  won->Stars = 3;
  // The result is stored directly and no event is sent, as for a win from before the operation
  // existed. The refresh has to count it from the campaign.
  player_.Campaign->MissionResults.Add("mission_bell_1", won);
  RefreshOperations(player_);
  const auto get_progress = [&] {
    return player_.PersistentOperations->OperationTaskList.Get("stars")->CurrentTaskProgress;
  };
  EXPECT_EQ(get_progress(), 1);
  Finish("mission_bell_2", 3);
  EXPECT_EQ(get_progress(), 2);
  account_.PassSeconds(86'400);
  // The story has to be a number. A new day has begun, so the daily list is due too, but the
  // malformed row is refused before that list is replaced.
  account_.SetCell("stars", Persistent::TaskType, std::string("three_star_mission:x:Normal"));
  EXPECT_EQ(account_.RefusalOf([&] { RefreshOperations(player_); }),
            "MetaInconsistent: Malformed data in: three_star_mission:x:Normal");
}

TEST_F(OperationsTest, CountAccountLevelsReachedBeforeTheTaskExisted) {
  using Persistent = OperationsPersistentColumnId;
  account_.SetCell("new", Persistent::IsActive, true);
  account_.SetCell("new", Persistent::TaskType,
                   std::string(OperationTypes::REACH_PLAYER_ACCOUNT_LEVEL));
  account_.SetCell("new", Persistent::TaskAmounts, std::vector<int32_t>{5, 10});
  player_.AccountDetails->Level = 7;
  RefreshOperations(player_);
  const auto progress = player_.PersistentOperations->OperationTaskList.Get("new");
  ASSERT_TRUE(progress);
  // The level itself is the progress, not the levels gained since 1. It lies below the last goal
  // of 10 and is therefore not capped.
  EXPECT_EQ(progress->CurrentTaskProgress, 7);
}

}  // namespace
}  // namespace Vantor::TarvoShared
