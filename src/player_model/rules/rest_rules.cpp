/*
 * Decides by one timestamp per character, `NextRewardEligibleTimestamp`, whether it may earn
 * rewards: a fight moves it to a reset time, a heal sets it to 0. Heals are paid in energy through
 * the resource rules and raise a surcharge on that character, which stays until the next refresh
 * clears it.
 */
#include "player_model/rules/rest_rules.h"

#include <algorithm>

#include "player_model/context/game_constants.h"
#include "player_model/context/shared_context.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/account_rules.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/reward_times.h"
#include "player_model/rules/team_rules.h"
#include "shared_support/integers.h"

namespace Vantor::TarvoShared {

using Portway::SharedUtils::AddSaturated;

bool IsCharacterRewardEligible(const CharacterData& character) {
  return GetNow() >= character.NextRewardEligibleTimestamp;
}

int32_t GetCharacterHealCost(const CharacterData& character) {
  return AddSaturated(ConstantUtils::GetPrice(GameConstants::HEAL_ENERGY_COST),
                      character.EnergyCostAddMod);
}

int32_t HealCharacter(PlayerModel& player, std::string_view character) {
  CharacterData& data = GetCharacter(player, character);
  if (IsCharacterRewardEligible(data)) return 0;
  const int32_t cost = GetCharacterHealCost(data);
  const int32_t limit = ConstantUtils::Get(GameConstants::ENERGY_CURRENCY_MAX);
  ValidateAmount(cost);
  // `DeductResource` would take whatever there is and heal for less, so this test must come first.
  if (GetEnergy(player) < cost) {
    throw ModelException(GameStatus::NotEnoughResources, "Not enough vitagel to heal.");
  }
  DeductResource(player, ConstantUtils::Get(GameConstants::ENERGY_CURRENCY), cost);
  data.IncrementEnergyCostAddMod(1, ConstantUtils::Get(GameConstants::HEAL_ENERGY_COST));
  // Spending may start the energy timer, for which 0 or less means stopped. With a limit of 10,
  // paying 3 of 15 leaves 12 and starts nothing. A running timer keeps its start.
  if (GetEnergy(player) < limit && player.LastEnergyRewardsRedeemedTimestamp <= 0) {
    player.LastEnergyRewardsRedeemedTimestamp = GetNow();
  }
  TrackOperation(player, OperationTypes::APPLY_VITAGEL_HEAL);
  data.NextRewardEligibleTimestamp = 0;
  return cost;
}

void RefreshCharactersEnergyCost(PlayerModel& player) {
  if (GetNow() < player.NextCharacterRefreshTime) return;
  // Without a schedule this is 0, so each call clears the surcharges.
  player.NextCharacterRefreshTime = RewardUtils::GetNextRewardRefreshTime(player.TimeZoneOffset);
  for (const auto& [uid, character] : player.Characters) character->EnergyCostAddMod = 0;
}

int32_t ResetRewardEligibility(PlayerModel& player, int64_t fight_end) {
  // A `fight_end` in the future counts as now. With resets at 4:00 and 16:00, a fight that ended
  // at 3:00 gives 4:00, so at 5:00 the team has already rested again.
  const int64_t rested =
      RewardUtils::GetRewardRefreshTimeFrom(std::min(fight_end, GetNow()), player.TimeZoneOffset);
  int32_t count = 0;
  for (const auto& character : GetCharacterSelection(player)) {
    if (!IsCharacterRewardEligible(*character)) continue;
    character->NextRewardEligibleTimestamp = rested;
    count++;
  }
  return count;
}

void ValidateRest(const PlayerModel& player) {
  // Called only for the exception that a malformed schedule throws.
  RewardUtils::GetNextRewardRefreshTime(player.TimeZoneOffset);
  for (const auto& character : GetCharacterSelection(player)) {
    if (IsCharacterRewardEligible(*character)) return ValidateAccountXp(*player.AccountDetails);
  }
}

void ResetRewardEligibilityAndAddXp(PlayerModel& player) {
  ValidateRest(player);
  for (int32_t i = ResetRewardEligibility(player); i > 0; i--) IncrementAccountXp(player);
}

}  // namespace Vantor::TarvoShared
