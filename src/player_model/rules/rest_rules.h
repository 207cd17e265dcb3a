#pragma once

#include <cstdint>
#include <string_view>

#include "player_model/model/player_model.h"

namespace Vantor::TarvoShared {

// After a mission characters are tired, and earn nothing until the next hour at which all have
// rested. Energy wakes one of them at once. Each time costs more, until that hour comes.

/// Whether the character has rested.
bool IsCharacterRewardEligible(const CharacterData& character);
/// In energy.
int32_t GetCharacterHealCost(const CharacterData& character);
/// Returns the energy spent: none for a character that has rested.
int32_t HealCharacter(PlayerModel& player, std::string_view character);
/// Makes heals cheap again, if it is time.
void RefreshCharactersEnergyCost(PlayerModel& player);
/// Tires the team, and returns how many of it had rested.
int32_t ResetRewardEligibility(PlayerModel& player);
/// The same, and each of those earns experience for the account.
void ResetRewardEligibilityAndAddXp(PlayerModel& player);
/// Throws what that would.
void ValidateRest(const PlayerModel& player);

}  // namespace Vantor::TarvoShared
