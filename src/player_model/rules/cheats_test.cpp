/*
 * Runs the cheats on sample accounts and compares the model, its JSON or the text of a refusal.
 * The tests cover the way back from unlocking everything to a fresh player, the limits on values,
 * the order in which random numbers are handed out, and resets that are refused.
 */
#include "player_model/rules/cheats.h"

#include <gtest/gtest.h>

#include "content/schema/characters_sheets.h"
#include "player_model/rules/campaign_rules.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/reward_times.h"
#include "player_model/rules/store_offers.h"
#include "player_model/rules/store_refresh.h"
#include "player_model/rules/team_rules.h"
#include "testing/sample_files.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

using namespace PlayerCheatsUtils;

TEST(Cheats, AResetLocksWhatOtherCheatsUnlocked) {
  TestAccount account;
  PlayerModel& player = *account.Player;
  ResetPlayer(player);
  // Taken after the first reset and compared with the state after the last, so that what the
  // cheats leave behind in the JSON would show.
  const std::string fresh = account.GetJson();
  EXPECT_EQ(GetSoftCurrency(player), 1000);
  EXPECT_EQ(player.Characters.GetCount(), 3);
  EXPECT_EQ(player.AccountDetails->UnlockedAvatars,
            (TextList{"avatar_rook", "avatar_ember", "avatar_marrow"}));

  GrantLotsOfEverything(player);
  EXPECT_EQ(GetHardCurrency(player), 1'234'567);
  SetCharacterLevel(player, ALL, 20);
  // No level has this number, so the characters stay at 20.
  SetCharacterLevel(player, OWN, 999);
  SetCharacterSlot(player, "charRook", "slot_rook_weapon", 7);
  const auto all = std::ssize(GetHeroes());
  EXPECT_EQ(player.Characters.GetCount(), all);
  EXPECT_EQ(GetCharacter(player, "charVesper").Level, 20);
  EXPECT_EQ(GetCharacter(player, "charRook").GetSlotTier(0), 7);
  // The cheat set only the named slot to 7, so this one still has its first tier.
  EXPECT_EQ(GetCharacter(player, "charRook").GetSlotTier(4), 1);
  TryForceUnlockSquad(player, ALL);
  ForceUnlockAllMissions(player);
  EXPECT_TRUE(HasMissionBeenCompleted(*player.Campaign, "mission_bell_3_hard"));
  EXPECT_EQ(account.RefusalOf([&] { TryForceUnlockCharacter(player, "nobody"); }),
            "PlayerCharacterNotFound: Character doesn't exist nobody");
  EXPECT_EQ(account.RefusalOf([&] { TryForceUnlockSquad(player, "nobody"); }),
            "PlayerSquadNotFound: Squad doesn't exist nobody");

  for (const char* character : {"charEmber", "charVesper"}) LockCharacter(player, character);
  // `charEmber` is an initial character and stays, so only `charVesper` is gone.
  EXPECT_EQ(player.Characters.GetCount(), all - 1);
  LockCharacter(player, ALL);
  EXPECT_EQ(player.Characters.GetCount(), 3);
  ResetPlayer(player);
  EXPECT_EQ(account.GetJson(), fresh);
}

TEST(Cheats, KeepValuesWithinTheirLimits) {
  TestAccount account;
  PlayerModel& player = *account.Player;
  const CharacterData& rook = account.AddCharacter("charRook");
  // The loops in this test set a good value and then one out of range. Rank 99 is ignored, which
  // leaves 3.
  for (const int32_t rank : {3, 99}) SetCharacterRank(player, OWN, rank);
  EXPECT_EQ(rook.Rank, 3);
  for (const int32_t shards : {7, -1}) SetCharacterShards(player, "charRook", shards);
  // Here -1 counts as 0, so the 7 shards are deducted and the entry stays with a quantity of 0.
  EXPECT_EQ(player.Inventory->Items.Get("shard_rook")->Quantity, 0);
  SetArenaStats(player, 5000, -2, /*did_win=*/true);
  EXPECT_EQ(player.Arena->GetRating(), 3000);
  EXPECT_EQ(player.Arena->GetWinStreak(), -2);
  for (const int32_t days : {4, -1}) SetLoginDays(player, days, days);
  EXPECT_EQ(player.ConsecutiveLiveDays, 4);
  EXPECT_TRUE(RewardUtils::CanGrantDailyLoginRewards(player.LastDailyLoginRewardTimestamp, 0));

  // Fills the stores first, so that there are bundles whose end can be moved.
  AutoRefreshAllStoresAsNeeded(player);
  const auto count_bundles = [&] {
    return LookupAvailableStoreBundles(player, "store_featured").size();
  };
  const size_t before = count_bundles();
  SetAllBundleExpirationTimes(player, -1);
  EXPECT_LT(count_bundles(), before);
  EXPECT_TRUE(IsAnyStoreRefreshDue(player));
}

TEST(Cheats, ChangeAllCharactersInTheOrderOfTheirContentRows) {
  // The random numbers that a character gets depend on the order.
  TestAccount account;
  PlayerModel other;
  // Gives this model `charVesper` before the others, so an order by time of unlocking would hand
  // it the first numbers.
  TryForceUnlockCharacter(other, "charVesper");
  for (PlayerModel* player : {account.Player.get(), &other}) {
    // All ranges are positive, so every draw moves the counter. The level also decides how many
    // slots draw, so a change of order shifts the numbers of later characters.
    SetCharacterFull(*player, ALL, {3, 2}, {50, 40}, {10, 9});
  }
  for (const auto& [uid, character] : other.Characters) {
    EXPECT_EQ(character->ToText(), GetCharacter(*account.Player, uid).ToText());
  }
}

TEST(Cheats, AFailedResetChangesNothing) {
  TestAccount account;
  account.AddCharacter("charVesper");
  const auto reset = [&] { ResetPlayer(*account.Player); };
  // Without a colon the entry has one part, and building the inventory fails before the old one is
  // replaced.
  account.SetConstant("PLAYER_INIT_RESOURCES_LIST", "item_cur_soft");
  EXPECT_EQ(account.RefusalOf(reset), "MetaInconsistent: Malformed resource: item_cur_soft");
  // Restores a valid list, which leaves the avatar as the cause of the next refusal.
  account.SetConstant("PLAYER_INIT_RESOURCES_LIST", "item_cur_soft:1");
  account.SetCell("charEmber", CharactersColumnId::Avatar, std::string("lost"));
  EXPECT_EQ(account.RefusalOf(reset), "FailedToUpdateAvatar: Avatar doesn't exist: lost");
}

}  // namespace
}  // namespace Vantor::TarvoShared
