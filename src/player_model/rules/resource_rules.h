#pragma once

#include <cstdint>
#include <string_view>

#include "player_model/model/player_model.h"
#include "player_model/rules/loot_rules.h"

namespace Vantor::TarvoShared {

// Rules change the player's resources with these functions, which notify screens. Operations only
// count what is added.

void AddResource(PlayerModel& player, std::string_view uid, int32_t amount);
/// Removes all there is if that is less than `amount`: check `HasEnoughResources` first.
void DeductResource(PlayerModel& player, std::string_view uid, int32_t amount);
bool HasEnoughResources(const PlayerModel& player, std::string_view uid, int32_t price);
bool HasEnoughSoftCurrency(const PlayerModel& player, int32_t price);
void Redeem(PlayerModel& player, const LootItems& rewards);

int32_t GetSoftCurrency(const PlayerModel& player);
int32_t GetHardCurrency(const PlayerModel& player);
/// Energy is used to heal tired characters.
int32_t GetEnergy(const PlayerModel& player);

/// Grants the energy that has accumulated, up to the limit.
void TryClaimEnergyReward(PlayerModel& player);
/// Stops the energy timer if the limit is reached.
void ResetEnergyTimerIfCapped(PlayerModel& player);

// These return the price in hard currency. Bought energy may exceed the limit.
int32_t ConvertHardToSoftCurrency(PlayerModel& player, int32_t amount);
int32_t ConvertHardToEnergyCurrency(PlayerModel& player, int32_t amount);

/// Throws a `FatalException` for a negative number: a negative price would pay the buyer, and a
/// negative reward would cost the player something.
void ValidateAmount(int32_t amount);
// These throw if a reward is invalid, so that granting it cannot fail halfway.
void ValidateReward(std::string_view uid, int32_t amount);
void ValidateRewards(const LootItems& rewards);

}  // namespace Vantor::TarvoShared
