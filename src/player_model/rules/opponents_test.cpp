/*
 * Tests the rules that choose battle maps and opponents, and those for character stats and passive
 * abilities. Tests that depend on content create their own `TestAccount` and overwrite the cells
 * and constants they need before they call a rule. Expected values are mostly exact, with a
 * tolerance only where bots may differ from the player's team.
 */
#include <gtest/gtest.h>

#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "content/schema/live_sheets.h"
#include "content/schema/missions_sheets.h"
#include "platform/text/format.h"
#include "player_model/rules/battle_maps.h"
#include "player_model/rules/bots.h"
#include "player_model/rules/character_stats.h"
#include "player_model/rules/passive_abilities.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

constexpr int64_t kHour = 3'600'000;

TEST(BattleMaps, ChangeInTheSameOrderOnAllMachines) {
  // The start time is hour 500,000 since the epoch, so these are the maps of twelve periods in a
  // row. Client and server must agree on them, so a change to the formula has to fail here.
  const int expected[] = {2, 1, 2, 1, 2, 1, 2, 0, 1, 0, 1, 0};
  int64_t time = 1'800'000'000'000;
  for (const int index : expected) {
    EXPECT_EQ(BattleUtils::GetRandomMapIndex(kHour, 5, time), index) << time;
    time += kHour;
  }
  EXPECT_EQ(BattleUtils::GetRandomMapIndex(kHour, 3, 7 * kHour), 1);
}

TEST(BattleMaps, NeverRepeatInARow) {
  for (int count = 2; count <= 9; count++) {
    // No valid index is -1, so the first period always passes the comparison.
    int before = -1;
    for (int period = 0; period < 50; period++) {
      const int index = BattleUtils::GetRandomMapIndex(kHour, count, (500'000 + period) * kHour);
      ASSERT_TRUE(index >= 0 && index < count) << count;
      EXPECT_NE(index, before) << count;
      before = index;
    }
  }
}

TEST(BattleMaps, CanBeOverriddenForATime) {
  TestAccount account;
  account.SetConstant("PVP_MAP_TIMER", "120");
  // Overwrites the begin dates of all rows first, so that the window of "party" below is the one
  // that decides the results.
  for (const Pellix::Row& row : account.Content.GetRows(SheetId::MapOverride)) {
    account.SetCell(row.GetUid(), MapOverrideColumnId::BeginDate, std::string("0"));
  }
  account.SetCell("party", MapOverrideColumnId::BeginDate, std::string("2026-06-22T13:00:00.000"));
  account.SetCell("party", MapOverrideColumnId::EndDate, std::string("2026-06-22T15:00:00.000"));
  account.SetCell("party", MapOverrideColumnId::Map, std::string("map_party"));
  const int64_t noon = account.Context.Time;
  EXPECT_NE(BattleUtils::GetMapId(noon), "map_party");
  // The override begins at 13:00, before the two-hour rotation would change the map at 14:00. The
  // earlier of the two counts.
  EXPECT_EQ(BattleUtils::GetTimeUntilMapChange(noon), kHour);
  EXPECT_EQ(BattleUtils::GetMapId(noon + 2 * kHour), "map_party");
  EXPECT_EQ(BattleUtils::GetTimeUntilMapChange(noon + 2 * kHour), kHour);
  EXPECT_EQ(BattleUtils::GetOverrideMapUid(noon + 2 * kHour), "party");
  // At 15:00 the override is already over: its end is exclusive.
  EXPECT_NE(BattleUtils::GetMapId(noon + 3 * kHour), "map_party");
  // At 16:00 a period of 120 minutes begins and no override is ahead, so the full two hours
  // remain.
  EXPECT_EQ(BattleUtils::GetTimeUntilMapChange(noon + 4 * kHour), 2 * kHour);

  // Without a rotation there is no map outside of overrides, but the start of the next override
  // still counts as a change.
  account.SetConstant("PVP_MAP_TIMER", "0");
  EXPECT_EQ(BattleUtils::GetMapId(noon), "");
  EXPECT_EQ(BattleUtils::GetTimeUntilMapChange(noon), kHour);
}

TEST(Bots, TheirLevelRisesWithThePlayersBattles) {
  TestAccount account;
  // Puts the existing rows out of reach of the few battles used here, so that only the three rows
  // below can match.
  for (const Pellix::Row& row : account.Content.GetRows(SheetId::PvPBots)) {
    account.SetCell(row.GetUid(), PvPBotsColumnId::MatchNumberMin, 1'000'000);
  }
  const struct {
    const char* uid;
    int32_t battles;
    int32_t level;
  } rows[] = {{"a", 0, 11}, {"b", 5, 12}, {"c", 20, 13}};
  for (const auto& row : rows) {
    account.SetCell(row.uid, PvPBotsColumnId::MatchNumberMin, row.battles);
    account.SetCell(row.uid, PvPBotsColumnId::RatingMin, 0);
    account.SetCell(row.uid, PvPBotsColumnId::BotLevel, row.level);
  }
  account.SetCell("a", PvPBotsColumnId::ForceBot, true);
  EXPECT_EQ(BotUtils::GetBotLevel(0, 0), 11);
  // Seven battles reach the minimum of "b", which is 5, but not that of "c", which is 20.
  EXPECT_EQ(BotUtils::GetBotLevel(7, 0), 12);
  // Four battles still select "a", the row that forces a bot; the fifth moves on to "b".
  EXPECT_TRUE(BotUtils::ShouldMatchWithBot(4, 0));
  EXPECT_FALSE(BotUtils::ShouldMatchWithBot(5, 0));
}

TEST(Bots, ResembleThePlayersTeam) {
  TestAccount account;
  account.AddCharacter("charRook", 6).Rank = 2;
  account.AddCharacter("charEmber", 9).Rank = 3;
  const RecordList<CharacterData> player = {account.Player->Characters.Get("charRook"),
                                            account.Player->Characters.Get("charEmber")};
  player[0]->UpgradeSlot(0);
  EXPECT_EQ(BotUtils::GetAverageSlotLevel(player, 0), 1);
  const auto team = BotUtils::GenerateBotControlledCharacterSelection(player);
  // A bot team has three characters although the player's has two.
  ASSERT_EQ(team.size(), 3U);
  EXPECT_NE(team[0]->Uid, team[1]->Uid);
  for (const auto& character : team) {
    // The averages 7.5 and 2.5 round to 8 and 2: halves go to even numbers.
    EXPECT_NEAR(character->Level, 8, 1);
    EXPECT_NEAR(character->Rank, 2, 1);
    EXPECT_GT(character->GetSlotTier(0), 0);
  }
  // The same input must give the same team again. The text is compared, so that it doesn't matter
  // whether the objects are the same.
  const auto again = BotUtils::GenerateBotControlledCharacterSelection(player);
  EXPECT_EQ(again[2]->ToText(), team[2]->ToText());
  EXPECT_TRUE(BotUtils::GenerateBotControlledSquadSelection());
  EXPECT_NE(BotUtils::GetRandomBotName(), "");

  // Spaces around the uids must be ignored. The list has only two characters, so the team stays at
  // two, and an empty player team is accepted.
  account.SetConstant("BOT_CHARACTER_LIST", " charRook , charEmber");
  EXPECT_EQ(BotUtils::GenerateBotControlledCharacterSelection({}).size(), 2U);
}

TEST(Bots, HaveTiersInProportionToTheirLevel) {
  CharacterData character;
  int32_t draw = 0;
  const auto make = [&](int32_t level, int32_t percent) {
    CharacterStatsUtils::SetRankUpgradeLevel(character, {.Average = 20}, {.Average = percent},
                                             {.Average = level}, draw);
    return *character.SlotTiers;
  };
  // Half of level 4 is tier 2, while the last two slots stay at 0 at this level.
  EXPECT_EQ(make(4, 50), (std::vector<int32_t>{2, 2, 2, 0, 0}));
  // 70 percent of 25 is 17.5, which rounds to 18, and at this level all five slots get it.
  EXPECT_EQ(make(25, 70), (std::vector<int32_t>{18, 18, 18, 18, 18}));
  EXPECT_EQ(character.Rank, 20);
  EXPECT_EQ(draw, 0);
}

TEST(CharacterStats, TellWhetherHeroesAreRivalsAndWhetherTheyAreReleased) {
  TestAccount account;
  account.SetCell("hero", CharactersColumnId::RivalCharacterIds, std::vector<std::string>{"foe"});
  // An empty place in a team is skipped; "hero" in the first team names "foe" in the second as a
  // rival.
  EXPECT_TRUE(CharacterStatsUtils::HasHeroRivalry({std::nullopt, "hero"}, {"other", "foe"}));
  // With the teams swapped there is no rivalry, because only the row of "hero" was given a rival.
  EXPECT_FALSE(CharacterStatsUtils::HasHeroRivalry({"foe"}, {"hero"}));

  EXPECT_TRUE(CharacterStatsUtils::IsCharacterReleased("hero"));
  EXPECT_FALSE(SquadStatsUtils::IsSquadReleased("troop"));
  // This is exactly the current time, which doesn't count as released yet; one second earlier, as
  // for "troop", does.
  account.SetCell("hero", CharactersColumnId::ReleaseTime, std::string("2026-06-22T12:00:00.000"));
  account.SetCell("troop", SquadsColumnId::ReleaseTime, std::string("2026-06-22T11:59:59.000"));
  EXPECT_FALSE(CharacterStatsUtils::IsCharacterReleased("hero"));
  EXPECT_TRUE(SquadStatsUtils::IsSquadReleased("troop"));

  EXPECT_EQ(CharacterStatsUtils::GetExpectedCharacterUpgradeLevel(7), 4);
  EXPECT_EQ(CharacterStatsUtils::GetExpectedCharacterRank(10), 1);
}

TEST(PassiveAbilities, TheAbilityClassSelectsAModifierOrABuffOrAScript) {
  TestAccount account;
  // All three effects are filled in, so only the ability class can decide which one is returned.
  account.SetCell("gift", AbilitiesColumnId::PlayerModifierId, std::string("modifier"));
  account.SetCell("gift", AbilitiesColumnId::BuffId, std::string("buff"));
  account.SetCell("gift", AbilitiesColumnId::AbilityScript, std::string("script"));
  account.SetCell("hero", CharactersColumnId::DestinyAbilityId, std::string("gift"));
  CharacterData& hero = account.AddCharacter("hero");
  const std::pair<std::string, std::string> cases[] = {{"CombatAlways", "buff"},
                                                       {"CombatTriggered", "script"},
                                                       {"NonCombatAlways", "modifier"},
                                                       {"NonCombatTriggered", "modifier"}};
  for (const auto& [ability_class, brought] : cases) {
    account.SetCell("gift", AbilitiesColumnId::AbilityClass, ability_class);
    using namespace PassiveAbilityUtils;
    // The joined text equals one effect only if the other two are empty.
    EXPECT_EQ(Pellix::Format("{0}{1}{2}", GetModifierUid("gift"), GetBuffUid("gift"),
                             GetScriptId("gift")),
              brought);
  }
  // The slot of the destiny ability is still locked. The check after the upgrade relies on the
  // last case of the loop, which left "gift" in a class that brings a modifier.
  EXPECT_TRUE(PassiveAbilityUtils::GetAllActiveModifiers(*account.Player).empty());
  hero.UpgradeSlot(CharacterData::SLOT_DESTINY);
  EXPECT_EQ(PassiveAbilityUtils::GetAllActiveModifiers(*account.Player).size(), 1U);
}

TEST(PassiveAbilities, MakeUpgradesCheaper) {
  TestAccount account;
  const auto add = [&](const char* uid, int32_t percent, const char* type) {
    account.SetCell(uid, PlayerModifiersColumnId::Value, percent);
    account.SetCell(uid, PlayerModifiersColumnId::PlayerModifierType, std::string(type));
  };
  add("ninety", 90, "UpgradeCost");
  add("half", 50, "UpgradeCost");
  add("none", 0, "UpgradeCost");
  add("other", 50, "RewardReadiness");
  // 1000 becomes 900 and then 450; "other" is skipped because of its type.
  EXPECT_EQ(PassiveAbilityUtils::GetModifiedUpgradeCost({"ninety", "other", "half"}, 1000), 450);
  // A value of 0 is skipped instead of making the upgrade free, and half of 5 is 2.5, which rounds
  // to the even 2.
  EXPECT_EQ(PassiveAbilityUtils::GetModifiedUpgradeCost({"none", "half"}, 5), 2);
  // The product with 90 exceeds 32 bits before the division by 100.
  EXPECT_EQ(PassiveAbilityUtils::GetModifiedUpgradeCost({"ninety"}, 2'000'000'000), 1'800'000'000);
}

TEST(PassiveAbilities, SucceedMoreOftenAfterManyFailures) {
  Portway::LinkedHashMap<std::string, int32_t> counters;
  // At 25 percent, the first four attempts get no bonus, so a roll of 49 fails each time and the
  // counter goes from 1 to 5.
  for (int failures = 0; failures < 4; failures++) {
    EXPECT_FALSE(PassiveAbilityUtils::CheckRollAndStreakBreak("dodge", 25, 49, counters));
  }
  EXPECT_EQ(counters.Get("dodge"), 5);
  // The fifth attempt is one beyond the expected four, so the chance is 50 and the same roll
  // succeeds. The counter then starts again at 1.
  EXPECT_TRUE(PassiveAbilityUtils::CheckRollAndStreakBreak("dodge", 25, 49, counters));
  EXPECT_EQ(counters.Get("dodge"), 1);
  EXPECT_FALSE(PassiveAbilityUtils::CheckRollAndStreakBreak("never", 0, 0, counters));
}

}  // namespace
}  // namespace Vantor::TarvoShared
