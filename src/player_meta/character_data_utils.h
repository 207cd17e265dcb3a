#pragma once

#include <cstdint>
#include <string_view>

namespace Vantor::TarvoShared {
struct CharacterData;
}

/// The possible upgrades of a character, for badges and meters. These are previews, which ignore
/// the money that the actions also cost. For a null character they return false and 0.
namespace Vantor::CharacterDataUtils {

using TarvoShared::CharacterData;

/// Whether the player has enough shards, even if the character is already unlocked.
bool CanUnlock(std::string_view character);
bool CanUnlock(std::string_view character, int32_t& shards, int32_t& required);
bool CanRankUp(const CharacterData* character);
/// `required` is -1 at the highest rank.
bool CanRankUp(const CharacterData* character, int32_t& shards, int32_t& required);

/// -1 at the highest level.
int32_t GetNextLevelXp(const CharacterData& character);
/// False for null, and at the highest level, where `next_level_xp` is -1. The experience may
/// already suffice for the next level, since a character gains at most one level at a time.
bool HasNextLevel(const CharacterData* character, int32_t& next_level_xp);
bool CanLevelUp(const CharacterData* character, int32_t& next_level_xp);

/// Whether the slot is open and can be upgraded. A tier can't exceed the character's level.
bool HasNextTier(const CharacterData& character, int slot);
/// Whether the player has an upgrade item that is only for this character and fits an upgradable
/// slot. Items for all characters don't count: they would put a badge on every character.
bool CanUpgrade(const CharacterData& character);
/// Whether any upgrade is possible; if the character isn't owned, whether it can be unlocked.
bool CanImprove(std::string_view character);

}  // namespace Vantor::CharacterDataUtils
