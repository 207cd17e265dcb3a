/*
 * Tests that the account's records survive JSON and cloning, and that items, characters, the arena
 * and battle scores keep their rules at the limits. The JSON and clone tests both start from
 * `kRecords`. Tests that need certain content or constants set them on a `TestAccount` before they
 * call the code that reads them.
 */
#include "player_model/model/player_model.h"

#include <gtest/gtest.h>

#include "backend/json/generic_serializer.h"
#include "content/schema/characters_sheets.h"
#include "player_model/model/battle_result.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

using Corvane::Tarvo::GenericDeserializer;
using Corvane::Tarvo::GenericSerializer;

// Covers what a conversion could lose: null as opposed to empty, fewer slots than the game has,
// and map keys out of alphabetical order. The integers in `streakBreakCounters` and `rewards` are
// spelt as strings.
constexpr char kRecords[] =
    R"({"store":{"purchaseHistory":{"crates":{"lastRefreshTime":1782129600000,"statistics":[)"
    R"({"uid":"crate","quantity":1,"index":-1,"purchases":2,"restocks":0}],)"
    R"("isSeenSinceRefresh":false},"tokens":{"lastRefreshTime":0,"statistics":null,)"
    R"("isSeenSinceRefresh":false}},"limitedDurationBundles":{},"bundleHistory":{}},)"
    R"("seeables":{},"characters":{"rook":{"uid":"rook","nextRewardEligibleTimestamp":0,)"
    R"("energyCostAddMod":0,"xp":7,"level":3,"rank":1,"slotTiers":[2,3],"ratingMod":0}},)"
    R"("streakBreakCounters":{"b":"2","a":"1"},"arena":{"rating":0,"previousEventResults":{)"
    R"("eventId":"fair","rankRewards":null,"milestoneRewards":null,"finalRank":3,"finalScore":9,)"
    R"("rewards":{"gold":"5"}}}})";

TEST(PlayerModel, SurvivesARoundTripThroughJson) {
  const auto player = GenericDeserializer::Deserialize<PlayerModel>(kRecords);
  const std::string text = GenericSerializer::GetJson(player);
  // An empty `seeables` must stay empty, although a new `PlayerModel` starts with two entries.
  for (const std::string_view part :
       {R"("lastRefreshTime":1782129600000,"statistics":[{"uid":"crate")", R"("statistics":null)",
        R"("seeables":{})", R"("slotTiers":[2,3])", R"("streakBreakCounters":{"b":"2","a":"1"})",
        R"("rankRewards":null,"milestoneRewards":null,"finalRank":3,"finalScore":9,)"
        R"("rewards":{"gold":"5"})"}) {
    EXPECT_NE(text.find(part), std::string::npos) << part;
  }
  // Compares with the first output and not with `kRecords`, which leaves out many of the account's
  // fields.
  EXPECT_EQ(GenericSerializer::GetJson(GenericDeserializer::Deserialize<PlayerModel>(text)), text);
  // The record has fewer slots than the game.
  EXPECT_EQ(player.Characters.Get("rook")->GetSlotTier(CharacterData::SLOT_DESTINY), 0);
  // 2 + 3, with the three missing slots counted as 0.
  EXPECT_EQ(player.Characters.Get("rook")->GetTotalUpgradeValue(), 5);
}

TEST(PlayerModel, CloneAndComparisonIncludeAllRecords) {
  using Change = void (*)(PlayerModel&);
  // The changes reach into different depths and kinds of records. The third turns a null list into
  // an empty one, which must count as a difference.
  const Change changes[] = {
      [](PlayerModel& p) { p.SpendMod++; },
      [](PlayerModel& p) { p.Arena->SetRating(7); },
      [](PlayerModel& p) { p.Arena->PreviousEventResults->RankRewards.emplace(); },
      [](PlayerModel& p) { p.Arena->PreviousEventResults = nullptr; },
      [](PlayerModel& p) { p.DailyOperations->OperationTaskList.Get("win")->Claimed = true; },
      [](PlayerModel& p) { p.Store->PurchaseHistory.Get("crates")->Statistics->at(0)->Index++; },
      [](PlayerModel& p) {
        // The value stays 2, but `b` moves behind `a`, so the order of the keys alone must make a
        // difference.
        p.StreakBreakCounters.Remove("b");
        p.StreakBreakCounters.Add("b", 2);
      },
  };
  auto player = GenericDeserializer::Deserialize<PlayerModel>(kRecords);
  // `kRecords` has no daily task, and one of the changes needs this one.
  player.DailyOperations->OperationTaskList.Add("win", std::make_shared<OperationProgress>());
  const std::string text = GenericSerializer::GetJson(player);
  for (const Change change : changes) {
    PlayerModel copy = player.Clone();
    EXPECT_TRUE(copy == player);
    change(copy);
    EXPECT_FALSE(copy == player) << GenericSerializer::GetJson(copy);
    // Fails if the clone shares a changed record with `player`, as a plain copy would.
    EXPECT_EQ(GenericSerializer::GetJson(player), text);
  }
}

TEST(Inventory, QuantitiesStayWithinTheirRange) {
  struct Inventory inventory;
  constexpr int32_t kMax = std::numeric_limits<int32_t>::max();
  inventory.AddItem("gold", 3);
  EXPECT_FALSE(inventory.RemoveItem("gold", 5));
  EXPECT_FALSE(inventory.RemoveItem("amber", 0));
  EXPECT_TRUE(inventory.RemoveItem("gold", 3));
  EXPECT_EQ(inventory.GetQuantity("gold"), 0);
  EXPECT_EQ(inventory.Items.GetCount(), 1);
  // The second round would overflow, so the quantity must stop at the maximum.
  for (int i = 0; i < 2; i++) inventory.AddItem("gold", kMax);
  EXPECT_EQ(inventory.GetQuantity("gold"), kMax);
}

TEST(CharacterData, TakesItsInitialValuesAndItsPowerFromContent) {
  TestAccount account;
  account.SetCell("charRook", CharactersColumnId::StartingSlotLevels,
                  std::vector<int32_t>{0, 3, 0, 2, 0, 7});
  account.SetCell("charRook", CharactersColumnId::StartingRank, 2);
  account.SetConstant("POWER_LEVEL_MODIFIER", "10");
  account.SetConstant("POWER_RANK_MODIFIER", "50");
  account.SetConstant("POWER_UPGRADE_MODIFIER", "7");
  const auto rook = CharacterData::Create("charRook");
  // The zeros at slots 0 and 2 keep the default of 1, the zero at slot 4 leaves it locked, and the
  // sixth entry, 7, is dropped.
  EXPECT_EQ(rook->SlotTiers, (std::vector<int32_t>{1, 3, 1, 2, 0}));
  EXPECT_EQ(rook->Rank, 2);

  rook->SlotTiers = {1, 1, 1, 0, 0};
  rook->Level = 5;
  // Level and rank give 5 * 10 + 2 * 50 = 150. The three tiers give 21, which divided by 5 slots
  // truncates to 4.
  EXPECT_EQ(rook->GetPowerLevel(), 154);
  // The same 150, plus an undivided 7 for the tier of 1.
  EXPECT_EQ(rook->GetPowerFor(0), 157);
  EXPECT_EQ(rook->GetPowerFor(5), 0);
}

TEST(CharacterData, RefusesLevelsAndTiersWithUnmetRequirements) {
  const TestAccount account;
  CharacterData rook{.Uid = "rook", .Xp = 10, .Level = 2};
  EXPECT_EQ(account.RefusalOf([&] { rook.LevelUp(11); }),
            "FailedLevelUpCharacter: Not enough xp to level up rook at 2 to 3");
  // Succeeds and brings the tier up to the level, so that the next attempt is refused.
  rook.UpgradeSlot(0);
  EXPECT_EQ(account.RefusalOf([&] { rook.UpgradeSlot(0); }),
            "FailedUpgradeSlotCharacter: Can't go to higher tier than the character level "
            "(currentTier:2, level:2)");
  EXPECT_EQ(account.RefusalOf([&] { rook.UpgradeSlot(5); }),
            "FailedUpgradeSlotCharacter: Invalid slot 5 for rook");
  // Without a list, even a slot that the game has is invalid.
  rook.SlotTiers = std::nullopt;
  EXPECT_EQ(account.RefusalOf([&] { rook.UpgradeSlot(0); }),
            "FailedUpgradeSlotCharacter: Invalid slot 0 for rook");
}

TEST(Arena, TheFavouriteIsTheMostUsedCharacterOfTheLastMatches) {
  // In the first case both characters were used twice, and the tie goes to `b`, the one used last.
  const struct {
    TextList history;
    const char* favourite;
  } cases[] = {
      {{"a", "b", "a", "b"}, "b"},
      {{"x", "y", "x"}, "x"},
  };
  for (const auto& c : cases) {
    class Arena arena;
    arena.SetLastUsedCharacters(c.history);
    EXPECT_EQ(arena.FavoriteCharacterUid, c.favourite);
  }
  class Arena arena;
  // Eleven matches of 3 characters make 33 entries, but only 10 matches are kept, so match 0 drops
  // out.
  for (int match = 0; match < 11; match++) {
    const std::string name = std::to_string(match);
    arena.SetLastUsedCharacters({name, name, "last"});
  }
  EXPECT_EQ(arena.LastCharactersUsedHistory.size(), 30U);
  EXPECT_EQ(arena.LastCharactersUsedHistory.front(), "1");
  EXPECT_EQ(arena.GetLastUsedCharacters(), (TextList{"10", "10", "last"}));
  // `last` occurs ten times in the kept history, each other name twice.
  EXPECT_EQ(arena.FavoriteCharacterUid, "last");
}

TEST(BattleResult, TheScoreCountsDefeatedUnits) {
  TestAccount account;
  account.SetConstant("PVP_NPC_KILL_SCORE", "10");
  account.SetConstant("PVP_PLAYER_KILL_SCORE", "100");
  BattleResult result;
  result.UnitsDefeated = 3;
  result.PlayerUnitsDefeated = 2;
  EXPECT_EQ(result.ComputeUnitsScore(), 30);
  // 3 * 10 for units, plus 2 * 100 for player units.
  EXPECT_EQ(result.ComputeTotalScore(), 230);
}

}  // namespace
}  // namespace Vantor::TarvoShared
