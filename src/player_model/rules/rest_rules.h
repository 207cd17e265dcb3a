#pragma once

#include <cstdint>
#include <string_view>

#include "player_model/model/player_model.h"

namespace Vantor::TarvoShared {

// Missions (except canon ones) and won matches tire characters, who then earn no items there until
// a heal, or the next of the `REWARD_READINESS_RESET_TIMES`. Each heal makes the character's next
// one dearer, up to a limit; the price is reset at these times.

/// Whether the character has rested.
bool IsCharacterRewardEligible(const CharacterData& character);
/// In energy.
int32_t GetCharacterHealCost(const CharacterData& character);
/// Returns the energy spent: none for a character that has rested.
int32_t HealCharacter(PlayerModel& player, std::string_view character);
/// Resets the price of heals, if that is due.
void RefreshCharactersEnergyCost(PlayerModel& player);
/// Tires the selected team, and returns how many of its characters had rested. `fight_end`: the
/// end of a fight in the past, after which the team may have rested again.
int32_t ResetRewardEligibility(PlayerModel& player, int64_t fight_end = INT64_MAX);
/// Like `ResetRewardEligibility`, and each character that had rested earns experience for the
/// account.
void ResetRewardEligibilityAndAddXp(PlayerModel& player);
/// Throws what `ResetRewardEligibilityAndAddXp` would.
void ValidateRest(const PlayerModel& player);

}  // namespace Vantor::TarvoShared
