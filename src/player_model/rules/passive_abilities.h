#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "player_model/model/player_model.h"

namespace Vantor::TarvoShared::PassiveAbilityUtils {

// Passive and destiny abilities, and their effects. Results are empty if a character lacks the
// ability, or the ability lacks the effect.

/// Empty while the slot of the ability is locked.
std::string_view GetCurrentPassiveAbilityUid(const CharacterData& character);
std::string_view GetCurrentDestinyAbilityUid(const CharacterData& character);
/// Appends the character's unlocked passive and destiny abilities.
void UpdateCurrentAbilities(const CharacterData& character,
                            std::vector<std::string_view>& abilities);

/// The ability's effect outside of battles.
std::string_view GetModifierUid(std::string_view ability);
/// The buff that the ability's owner always has.
std::string_view GetBuffUid(std::string_view ability);
/// The script that handles the character's events in battles.
std::string_view GetScriptId(std::string_view ability);

std::vector<std::string_view> GetModifiers(const std::vector<std::string_view>& abilities);
/// The modifiers of all owned characters, in the characters' order; some may occur twice.
std::vector<std::string_view> GetAllActiveModifiers(const PlayerModel& player);
/// Applies discounts to the price of a slot's next tier. A modifier of 80 takes off 20 percent.
int32_t GetModifiedUpgradeCost(const std::vector<std::string_view>& modifiers, int32_t cost);

/// Whether a `roll` from 0 to 99 succeeds at `chance` percent. In a series of failures, number
/// 100 / `chance` and each later one raise the chance by `chance`. `counters`: the series by `uid`.
bool CheckRollAndStreakBreak(std::string_view uid, int32_t chance, int32_t roll,
                             Portway::LinkedHashMap<std::string, int32_t>& counters);

}  // namespace Vantor::TarvoShared::PassiveAbilityUtils
