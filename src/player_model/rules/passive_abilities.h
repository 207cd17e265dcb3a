#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "player_model/model/player_model.h"

namespace Vantor::TarvoShared::PassiveAbilityUtils {

// Abilities that work by themselves, and what they bring: each of these is empty if it is not so.

/// Of a character whose slot for it is open.
std::string_view GetCurrentPassiveAbilityUid(const CharacterData& character);
std::string_view GetCurrentDestinyAbilityUid(const CharacterData& character);
/// Appends those of the two that it has.
void UpdateCurrentAbilities(const CharacterData& character,
                            std::vector<std::string_view>& abilities);

/// The ability's effect outside of battles.
std::string_view GetModifierUid(std::string_view ability);
/// The buff that a character always has.
std::string_view GetBuffUid(std::string_view ability);
/// The script that handles the character's events in battles.
std::string_view GetScriptId(std::string_view ability);

std::vector<std::string_view> GetModifiers(const std::vector<std::string_view>& abilities);
/// Of all characters that the player owns, in their order; the same one may come twice.
std::vector<std::string_view> GetAllActiveModifiers(const PlayerModel& player);
/// The price of a slot's next tier, of which each modifier leaves some percent.
int32_t GetModifiedUpgradeCost(const std::vector<std::string_view>& modifiers, int32_t cost);

/// Whether a roll from 0 to 99 succeeds, where `chance` percent do. After more failures in a row
/// than could be expected, each further one adds `chance` once more. The counters remember.
bool CheckRollAndStreakBreak(std::string_view uid, int32_t chance, int32_t roll,
                             Portway::LinkedHashMap<std::string, int32_t>& counters);

}  // namespace Vantor::TarvoShared::PassiveAbilityUtils
