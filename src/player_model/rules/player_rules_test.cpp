/*
 * Runs the player rules against a test account and compares the state, return value or refusal
 * text that comes out. Content and constants are changed through `SetCell` and `SetConstant`, and
 * the clock through `PassSeconds`, so the expected numbers follow from values set in the test or
 * from the test content. Refusals are compared as text with the status name in front, so rewording
 * a message breaks a test. Many tests go on with the same account after a refusal, so their later
 * steps also depend on what the refused call left behind.
 */
#include <gtest/gtest.h>

#include <functional>
#include <utility>

#include "content/schema/characters_sheets.h"
#include "content/schema/economy_sheets.h"
#include "player_model/rules/account_rules.h"
#include "player_model/rules/character_rules.h"
#include "player_model/rules/character_stats.h"
#include "player_model/rules/currency_utils.h"
#include "player_model/rules/operation_rules.h"
#include "player_model/rules/purchase_rules.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/rest_rules.h"
#include "player_model/rules/store_refresh.h"
#include "player_model/rules/team_rules.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

// GoogleTest builds a new fixture for each test, so changes to the account don't carry over from
// one test to the next.
class PlayerRulesTest : public testing::Test {
 protected:
  // Writes to the inventory directly. Unlike `AddResource`, this neither touches the energy timer
  // nor unlocks squads, so a test can set up a balance without side effects.
  void Give(std::string_view item, int32_t amount) { player_.Inventory->AddItem(item, amount); }
  int32_t Count(std::string_view item) { return player_.Inventory->GetQuantity(item); }

  TestAccount account_;
  // Must be declared after `account_`, since members are initialized in the order of their
  // declaration and this reference is taken from it.
  PlayerModel& player_ = *account_.Player;
};

TEST_F(PlayerRulesTest, RefusesInvalidNamesAndLockedAvatars) {
  AccountDetails& details = *player_.AccountDetails;
  // A missing name and an empty one are refused for different reasons, so both need a case.
  EXPECT_EQ(account_.RefusalOf([&] { UpdateDisplayName(details, std::nullopt); }),
            "FailedToUpdateDisplayName: Can't set empty display name!");
  EXPECT_EQ(account_.RefusalOf([&] { UpdateDisplayName(details, ""); }),
            "FailedToUpdateDisplayName: Display name has an invalid length");
  EXPECT_EQ(account_.RefusalOf([&] { UpdateDisplayName(details, "<Ann>"); }),
            "FailedToUpdateDisplayName: Display name contains invalid characters");
  UpdateDisplayName(details, "Ann");
  EXPECT_EQ(details.Name, "Ann");
  EXPECT_EQ(account_.RefusalOf([&] { UnlockAvatar(details, "nobody"); }),
            "FailedToUpdateAvatar: Avatar doesn't exist: nobody");
  EXPECT_EQ(account_.RefusalOf([&] { UpdateAvatar(details, "avatar_rook"); }),
            "FailedToUpdateAvatar: Avatar not unlocked yet: avatar_rook");
  EXPECT_EQ(account_.RefusalOf([&] { UpdateAvatar(details, ""); }),
            "FailedToUpdateAvatar: Avatar UID is empty!");
  // Unlocking the same avatar twice must leave a single entry in the list.
  for (int i = 0; i < 2; i++) UnlockAvatar(details, "avatar_rook");
  UpdateAvatar(details, "avatar_rook");
  EXPECT_EQ(details.UnlockedAvatars.size(), 1U);
}

TEST_F(PlayerRulesTest, AnAccountGainsOneLevelAtATime) {
  account_.SetConstant("ACCOUNT_XP_EARNED_PER_CHAR", "100");
  IncrementAccountXp(player_);
  EXPECT_EQ(player_.AccountDetails->Level, 2);
  // The XP left after the step to level 2 stays on the account, and isn't turned into a further
  // level by the same call.
  EXPECT_EQ(player_.AccountDetails->Xp, 80);
  // The content has no row for level 99, so the rule must report a content error instead of
  // raising the level.
  player_.AccountDetails->Level = 99;
  EXPECT_EQ(account_.RefusalOf([&] { IncrementAccountXp(player_); }),
            "MetaInconsistent: Account level not found: 99");
}

TEST_F(PlayerRulesTest, TheTimeZoneCannotChangeTwiceWithinTwelveHours) {
  account_.SetConstant("TIME_ZONE_SYNC_THROTTLE_HOURS", "12");
  UpdateTimeZoneOffset(player_, 2);
  // One second short of 12 hours: 43,199 of 43,200 seconds. The change is dropped silently,
  // without an exception.
  account_.PassSeconds(12 * 3600 - 1);
  UpdateTimeZoneOffset(player_, 3);
  EXPECT_EQ(player_.TimeZoneOffset, 2);
  // The full 12 hours have passed, so the limit itself is allowed. This also shows that the
  // dropped attempt didn't restart the wait.
  account_.PassSeconds(1);
  UpdateTimeZoneOffset(player_, 3);
  EXPECT_EQ(player_.TimeZoneOffset, 3);
}

TEST_F(PlayerRulesTest, ClampsTimesInTheFutureAtLogin) {
  CharacterData& rook = account_.AddCharacter("charRook");
  // Adds up four yes-or-no results, so 4 means that the crate, the operations, the stores and the
  // character rewards were all due. Except for the stores, which are merely asked, counting also
  // claims or resets what is due.
  const auto count_what_is_due = [&] {
    const int32_t crates = static_cast<int32_t>(TryClaimDailyCrate(account_.Player).size());
    return (crates > 0) + RefreshOperations(player_) + IsAnyStoreRefreshDue(player_) +
           ResetRewardEligibility(player_);
  };
  constexpr int64_t kDay = 86'400;
  account_.PassSeconds(365 * kDay);
  EXPECT_EQ(count_what_is_due(), 4);
  // The count above doesn't refresh the stores, so this brings them up to date as well before the
  // account is compared.
  AutoRefreshAllStoresAsNeeded(player_);
  const std::string before = account_.GetJson();
  ForgetTheFuture(player_);
  EXPECT_EQ(account_.GetJson(), before) << "unless the clock goes back";

  // Times stored a moment ago now lie a year ahead. Without `ForgetTheFuture`, the player would
  // have to wait that year before anything is due again.
  account_.PassSeconds(-365 * kDay);
  ForgetTheFuture(player_);
  // The correction must not hand out a reward at once; the character still has to wait, and one
  // day is enough.
  EXPECT_FALSE(IsCharacterRewardEligible(rook));
  account_.PassSeconds(kDay);
  EXPECT_EQ(count_what_is_due(), 4);
}

TEST_F(PlayerRulesTest, PlayersAreAskedForARatingOnceAYearAfterThreeRefusals) {
  EXPECT_FALSE(CanAskToRateGame(player_));
  // Until the tutorial is completed, the player can't be asked, as the first check shows.
  CompleteTutorial(player_, "Script_tutorial_fue_arena2");
  for (int i = 0; i < 3; i++) {
    EXPECT_TRUE(CanAskToRateGame(player_));
    AskToRateGame(player_, /*said_yes=*/false);
  }
  EXPECT_FALSE(CanAskToRateGame(player_));
  AskToRateGame(player_, /*said_yes=*/true);  // Ignored, since the player can't be asked now.
  account_.PassSeconds(365 * 86'400);
  // A year later the player can be asked again, but a single refusal now ends it for another year,
  // instead of three.
  EXPECT_TRUE(CanAskToRateGame(player_));
  AskToRateGame(player_, /*said_yes=*/false);
  EXPECT_FALSE(CanAskToRateGame(player_));
  account_.PassSeconds(365 * 86'400);
  // After a yes, even the passing of another year doesn't bring the question back.
  AskToRateGame(player_, /*said_yes=*/true);
  account_.PassSeconds(365 * 86'400);
  EXPECT_FALSE(CanAskToRateGame(player_));
}

TEST_F(PlayerRulesTest, CountsAnUnexpectedAnswerAboutARatingOnceAYear) {
  // Starts from three refusals. Of the two answers that follow, the count keeps one: it ends at 1,
  // neither at 2 nor at 5.
  player_.TimesAskedToRateGameSinceLastYear = 3;
  for (int i = 0; i < 2; i++) AskToRateGame(player_, /*said_yes=*/false);
  EXPECT_EQ(player_.TimesAskedToRateGameSinceLastYear, 1);
}

TEST_F(PlayerRulesTest, ATeamConsistsOfOwnedCharacters) {
  account_.AddCharacter("charRook");
  EXPECT_EQ(account_.RefusalOf([&] {
    UpdateCharacterSelection(player_, {"charRook", "charEmber"});
  }),
            "PlayerCharacterNotFound: Character charEmber doesn't exist");
  EXPECT_EQ(account_.RefusalOf([&] { UpdateSquadSelection(player_, "geese"); }),
            "PlayerSquadNotFound: Squad geese doesn't exist");
  EXPECT_EQ(account_.RefusalOf([&] { GetSquad(player_, "geese"); }),
            "PlayerSquadNotFound: Player doesn't own geese");
  // An empty slot in the selection. The power of the selection refuses it, with an empty name in
  // the message, while the power of the collection below accepts it.
  player_.CharSelection.emplace_back(std::nullopt);
  EXPECT_EQ(account_.RefusalOf([&] { ComputeTotalPowerFromSelection(player_); }),
            "PlayerCharacterNotFound: Player doesn't own ");
  // The last term of the sum, 7, is this bonus.
  player_.PowerBonus = 7;
  EXPECT_EQ(ComputeTotalPowerFromCollection(player_), 10 + 50 + 6 + 7);
  // Without any slot in the selection the total is 0, and even the bonus of 7 isn't counted.
  player_.CharSelection.clear();
  EXPECT_EQ(ComputeTotalPowerFromCollection(player_), 0);
}

TEST_F(PlayerRulesTest, AnItemUnlocksItsSquad) {
  account_.SetCell("token", InventoryItemsColumnId::Type, std::string("Squad"));
  account_.SetCell("token", InventoryItemsColumnId::ItemRefUid, std::string("squad_geese"));
  // Adding zero tokens leaves none in the inventory, and the squad is unlocked by the quantity
  // held, not by the call.
  AddResource(player_, "token", 0);
  EXPECT_TRUE(player_.Squads.IsEmpty());
  AddResource(player_, "token", 1);
  // The second token finds the squad already owned, which must be harmless.
  AddResource(player_, "token", 1);
  EXPECT_EQ(GetSquad(player_, "squad_geese").Uid, "squad_geese");
}

TEST_F(PlayerRulesTest, EnergyGrowsUpToItsLimit) {
  account_.SetConstant("REWARD_ENERGY_INTERVAL", "300");
  account_.SetConstant("REWARD_ENERGY_AMOUNT", "1");
  // With one energy for each 300 seconds, 650 seconds give 2 portions and leave 50 seconds, so 8
  // becomes 10. At a limit of 10 the same growth stops the timer. From 9, 900 seconds would give
  // 3, but 1 fits. Too little time, a balance above the limit and a time in the future change
  // nothing, so there `rest` equals `seconds`.
  const struct {
    int32_t held;
    int32_t limit;
    int64_t seconds;
    int32_t now_held;
    int64_t rest;  // Seconds towards the next portion; -1 when the timer has stopped.
  } cases[] = {
      {8, 20, 650, 10, 50}, {8, 10, 650, 10, -1},   {9, 10, 900, 10, -1},
      {8, 20, 299, 8, 299}, {30, 20, 900, 30, 900}, {8, 20, -50, 8, -50},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.seconds);
    account_.SetConstant("ENERGY_CURRENCY_MAX", std::to_string(c.limit));
    // A new inventory for each case, since energy left from the previous one would add to `held`.
    player_.Inventory = std::make_shared<Inventory>();
    Give("item_cur_energy", c.held);
    player_.LastEnergyRewardsRedeemedTimestamp = account_.Context.Time - c.seconds * 1000;
    TryClaimEnergyReward(player_);
    EXPECT_EQ(GetEnergy(player_), c.now_held);
    // A stopped timer is stored as 0, not as a time.
    EXPECT_EQ(player_.LastEnergyRewardsRedeemedTimestamp,
              c.rest == -1 ? 0 : account_.Context.Time - c.rest * 1000);
  }
  // The interval is a divisor, so 0 must be refused before the division.
  account_.SetConstant("REWARD_ENERGY_INTERVAL", "0");
  EXPECT_EQ(account_.RefusalOf([&] { TryClaimEnergyReward(player_); }),
            "MetaInconsistent: Invalid energy reward interval: 0");
}

TEST_F(PlayerRulesTest, OnlyMoneyHasACurrencyType) {
  // The expected list below has the order in which `GetAllCurrencyUids` returns the currencies, so
  // reordering them breaks this test.
  std::vector<CurrencyType> types;
  for (const std::string_view uid : CurrencyUtils::GetAllCurrencyUids()) {
    types.push_back(CurrencyUtils::GetType(uid));
  }
  using enum CurrencyType;
  // Energy and experience are no money.
  EXPECT_EQ(types,
            (std::vector{SoftCurrency, HardCurrency, ArenaCurrency, None, None, CodeCurrency}));
}

TEST_F(PlayerRulesTest, HardCurrencyBuysOtherCurrencies) {
  account_.SetConstant("SOFT_TO_PREMIUM_CURRENCY_MULT", "2");
  account_.SetConstant("SOFT_TO_PREMIUM_CURRENCY_EXPO", "1");
  account_.SetConstant("SOFT_TO_PREMIUM_CURRENCY_DIV", "1");
  account_.SetConstant("HEAL_HARD_COST", "3");
  // Exactly enough for both purchases: 100 soft currency at 2 each cost 200, and 20 energy at 3
  // each cost 60, which leaves 0.
  Give("item_cur_hard", 260);
  EXPECT_EQ(ConvertHardToSoftCurrency(player_, 100), 200);
  EXPECT_EQ(GetSoftCurrency(player_), 100);
  EXPECT_EQ(ConvertHardToEnergyCurrency(player_, 20), 60);
  EXPECT_EQ(GetEnergy(player_), 20);
  EXPECT_EQ(GetHardCurrency(player_), 0);
  // The amount is checked before the balance, which is 0 by now. The last case asks for
  // 1,500,000,000 energy at 3 each; the price of 4,500,000,000 is capped at 2,147,483,647, where
  // wrapping around could have made it cheap.
  EXPECT_EQ(
      account_.RefusalOf([&] { ConvertHardToSoftCurrency(player_, 0); }),
      "InvalidArgument: Error trying to convert hard currency to soft currency, invalid energy "
      "currency amount: 0");
  // The price of this amount doesn't fit into 32 bits.
  EXPECT_EQ(account_.RefusalOf([&] { ConvertHardToEnergyCurrency(player_, 1'500'000'000); }),
            "NotEnoughResources: Error trying to convert hard currency to EnergyCurrencycurrency, "
            "insufficient funds: 2147483647 / 0");
}

TEST_F(PlayerRulesTest, NothingIsSoldForAnInvalidPrice) {
  // The balances are far above any valid price here, so a refusal can only come from the
  // unreadable or negative constant.
  Give("item_cur_hard", 1'000'000);
  Give("item_cur_energy", 1'000'000);
  // The character must still be waiting for its reward, since healing one that isn't costs nothing
  // and would skip the price.
  account_.AddCharacter("charRook").NextRewardEligibleTimestamp = account_.Context.Time + 1000;
  const std::pair<const char*, std::function<void()>> sales[] = {
      {"HEAL_HARD_COST", [&] { ConvertHardToEnergyCurrency(player_, 100); }},
      {"SOFT_TO_PREMIUM_CURRENCY_MULT", [&] { ConvertHardToSoftCurrency(player_, 100); }},
      {"SOFT_TO_PREMIUM_CURRENCY_EXPO", [&] { ConvertHardToSoftCurrency(player_, 100); }},
      {"HEAL_ENERGY_COST", [&] { HealCharacter(player_, "charRook"); }}};
  for (const auto& [price, buy] : sales) {
    for (const char* text : {"3x", "", "-1"}) {
      account_.SetConstant(price, text);
      EXPECT_TRUE(account_.RefusalOf(buy).starts_with("NotEnoughResources")) << price << text;
    }
    // Makes the constant valid again. Otherwise the next sale, which may read the same constants,
    // could be refused because of the previous entry.
    account_.SetConstant(price, "3");
  }
}

TEST_F(PlayerRulesTest, UnlockingACharacterCostsShardsAndMoney) {
  account_.SetCell("rank_1", CharacterRankTableColumnId::Currency, 250);
  const auto unlock = [&] { UnlockCharacter(player_, "charRook"); };
  EXPECT_EQ(account_.RefusalOf(unlock),
            "FailedUnlockCharacter: Not enough resources to unlock charRook");
  EXPECT_EQ(account_.RefusalOf([&] { UnlockCharacter(player_, "nobody"); }),
            "FailedUnlockCharacter: Character is not collectible nobody");
  Give("shard_rook", 12);
  Give("item_cur_soft", 300);
  // The unlock fails at the avatar although the player can pay. The balances after the later
  // success, 12 - 10 = 2 shards and 300 - 250 = 50 money, show that the failed attempt took
  // nothing.
  account_.SetCell("charRook", CharactersColumnId::Avatar, std::string("missing"));
  EXPECT_EQ(account_.RefusalOf(unlock), "FailedToUpdateAvatar: Avatar doesn't exist: missing");
  account_.SetCell("charRook", CharactersColumnId::Avatar, std::string("avatar_rook"));
  EXPECT_TRUE(IsCharacterUnlockable(player_, "charRook"));
  unlock();
  EXPECT_EQ(Count("shard_rook"), 2);
  EXPECT_EQ(GetSoftCurrency(player_), 50);
  EXPECT_EQ(player_.AccountDetails->UnlockedAvatars, (TextList{"avatar_rook"}));
  // An owned character no longer counts as unlockable.
  EXPECT_FALSE(IsCharacterUnlockable(player_, "charRook"));
  EXPECT_EQ(account_.RefusalOf(unlock),
            "FailedUnlockCharacter: Character already unlocked charRook");

  const auto rank_up = [&] { RankUpCharacter(player_, "charRook"); };
  EXPECT_EQ(account_.RefusalOf(rank_up),
            "FailedRankUpCharacter: Not enough resources to rankUp charRook");
  // Any balance covers a negative cost, and deducting it could add money, so it has to be refused
  // as an error in the content.
  account_.SetCell("rank_2", CharacterRankTableColumnId::Currency, -1000);
  EXPECT_EQ(account_.RefusalOf(rank_up), "MetaInconsistent: Invalid amount: -1000");
  GetCharacter(player_, "charRook").Rank = 5;
  EXPECT_EQ(account_.RefusalOf(rank_up),
            "FailedRankUpCharacter: Next rank not found for charRook at 5");
  // No row is left for the rank at which characters are unlocked.
  account_.SetCell("rank_1", CharacterRankTableColumnId::Rank, 9);
  EXPECT_EQ(account_.RefusalOf([&] { UnlockCharacter(player_, "charEmber"); }),
            "FailedUnlockCharacter: Unlock rank not found");
}

TEST_F(PlayerRulesTest, AddingXpRaisesACharacterByOneLevelAtMost) {
  account_.SetCell("level_04", CharacterLevelTableColumnId::Xp, 140);
  account_.SetCell("level_05", CharacterLevelTableColumnId::Xp, 160);
  CharacterData& rook = account_.AddCharacter("charRook", 3);
  rook.Xp = 90;
  // 90 + 300 = 390 XP. Level 4 takes 140, which leaves 250. That would also pay for level 5 at
  // 160, but one call raises one level.
  AddXpToCharacter(player_, "charRook", 300);
  EXPECT_EQ(rook.Level, 4);
  EXPECT_EQ(rook.Xp, 250);
  // Adding nothing still takes the pending step: 250 - 160 = 90 at level 5.
  AddXpToCharacter(player_, "charRook", 0);
  EXPECT_EQ(rook.Level, 5);
  EXPECT_EQ(rook.Xp, 90);
  // The difference adds up all XP between the two states: 140 - 90 to reach level 4, 160 for level
  // 5, and the 90 held there make 300.
  EXPECT_EQ(CharacterStatsUtils::GetXpDifference(3, 90, rook.Level, rook.Xp), 300);
  rook.Level = 20;
  // 90 plus the largest `int32_t` must stop at that largest value instead of overflowing, and the
  // level stays at 20.
  AddXpToCharacter(player_, "charRook", 2'147'483'647);
  EXPECT_EQ(rook.Level, 20);
  EXPECT_EQ(rook.Xp, 2'147'483'647);

  Give("item_cur_xp", 2);
  EXPECT_EQ(account_.RefusalOf([&] { ApplyXpItemsToCharacter(player_, "charRook", 3); }),
            "FailedApplyXpItemsToCharacter: Not enough xp items available! Number of xp items "
            "available: 2 Number of "
            "xp items requested: 3");
  // A negative count passes the check of available items, so it is the check for negative XP that
  // refuses it.
  EXPECT_EQ(account_.RefusalOf([&] { ApplyXpItemsToCharacter(player_, "charRook", -3); }),
            "FailedAddXpToCharacter: Attempted to add negative xp");
  EXPECT_EQ(account_.RefusalOf([&] { ApplyXpItemsToCharacter(player_, "charEmber", 1); }),
            "PlayerCharacterNotFound: Player doesn't own charEmber");
}

TEST_F(PlayerRulesTest, UpgradingASlotTakesAFittingItem) {
  CharacterData& rook = account_.AddCharacter("charRook", 2);
  // Returns a callable, so the upgrade can be passed to `RefusalOf` or run directly. `slot` and
  // `item` are captured by value because they are gone once this lambda has returned.
  const auto upgrade = [&](int slot, const char* item) {
    return [&, slot, item] { UpgradeCharacterSlot(player_, "charRook", slot, item); };
  };
  EXPECT_EQ(account_.RefusalOf(upgrade(0, "upgrade_weapon")),
            "FailedUpgradeSlotCharacter: Not enough resources to upgrade slot 0 of charRook");
  Give("item_cur_soft", 100'000);
  Give("upgrade_rook", 1);
  Give("upgrade_weapon", 2);
  EXPECT_EQ(account_.RefusalOf(upgrade(0, "item_cur_soft")),
            "FailedUpgradeSlotCharacter: Invalid item (item_cur_soft) used on slot0 for charRook");
  EXPECT_EQ(account_.RefusalOf(upgrade(5, "upgrade_weapon")),
            "FailedUpgradeSlotCharacter: invalid slot 5 for charRook");
  // Both owned kinds fit slot 0. The more specific one is offered first, which saves the universal
  // one, but the count below includes both: 2 + 1 = 3.
  EXPECT_EQ(GetOwnedCharacterUpgradeItem(player_, "charRook", 0), "upgrade_weapon")
      << "the other one fits every slot";
  EXPECT_EQ(GetNumOwnedCharacterUpgradeItems(player_, "charRook", 0), 3);
  upgrade(0, "upgrade_weapon")();
  EXPECT_EQ(rook.GetSlotTier(0), 2);
  EXPECT_EQ(Count("upgrade_weapon"), 1);
  const std::string_view tier =
      CharacterStatsUtils::GetUpgradeTierUid(2, GetCharacterSlotType("charRook", 0));
  EXPECT_EQ(GetSoftCurrency(player_),
            100'000 - CharacterStatsUtils::GetUpgradeTierCurrencyCost(tier));
  // The slot's tier has caught up with the character's level of 2, so a further upgrade has to
  // wait for the next level.
  EXPECT_EQ(account_.RefusalOf(upgrade(0, "upgrade_weapon")),
            "FailedUpgradeSlotCharacter: Can't go to higher tier than the character level "
            "(currentTier:2, level:2)");
  // Tier 99 is also above the character's level, so this message shows that a missing next tier is
  // reported before the level limit.
  rook.SlotTiers->at(0) = 99;
  EXPECT_EQ(account_.RefusalOf(upgrade(0, "upgrade_weapon")),
            "FailedUpgradeSlotCharacter: Next tier invalid (100) for charRookon slot 0");
}

TEST_F(PlayerRulesTest, HealsCostMoreEachTime) {
  account_.SetConstant("HEAL_ENERGY_COST", "3");
  account_.SetConstant("ENERGY_CURRENCY_MAX", "10");
  CharacterData& rook = account_.AddCharacter("charRook", 5);
  // The character isn't waiting for a reward, so there is nothing to heal and nothing to pay.
  EXPECT_EQ(HealCharacter(player_, "charRook"), 0);
  const int64_t later = account_.Context.Time + 1000;
  rook.NextRewardEligibleTimestamp = later;
  EXPECT_EQ(account_.RefusalOf([&] { HealCharacter(player_, "charRook"); }),
            "NotEnoughResources: Not enough vitagel to heal.");
  Give("item_cur_energy", 100);
  // The price rises by 1 from the base of 3 and stops at 5. The four heals cost 17 and leave 83
  // energy.
  for (const int32_t cost : {3, 4, 5, 5}) {
    // Put back before each heal, since a character that isn't waiting would be healed for 0.
    rook.NextRewardEligibleTimestamp = later;
    EXPECT_EQ(HealCharacter(player_, "charRook"), cost);
  }
  EXPECT_EQ(player_.LastEnergyRewardsRedeemedTimestamp, 0);
  // Leaves 83 - 75 = 8 energy, which is below the limit of 10. Deducting doesn't start the timer;
  // the next heal does, at the current time.
  DeductResource(player_, "item_cur_energy", 75);
  rook.NextRewardEligibleTimestamp = later;
  HealCharacter(player_, "charRook");
  EXPECT_EQ(player_.LastEnergyRewardsRedeemedTimestamp, account_.Context.Time);

  // The refresh brings the price back to its base of 3 and schedules the next refresh.
  RefreshCharactersEnergyCost(player_);
  EXPECT_EQ(GetCharacterHealCost(rook), 3);
  EXPECT_GT(player_.NextCharacterRefreshTime, account_.Context.Time);
}

}  // namespace
}  // namespace Vantor::TarvoShared
