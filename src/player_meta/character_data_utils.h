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

/// Whether it is owned already or not.
bool CanUnlock(std::string_view character);
bool CanUnlock(std::string_view character, int32_t& shards, int32_t& required);
bool CanRankUp(const CharacterData* character);
/// `required` is -1 at the highest rank.
bool CanRankUp(const CharacterData* character, int32_t& shards, int32_t& required);

/// -1 at the highest level; so is `next_level_xp`.
int32_t GetNextLevelXp(const CharacterData& character);
/// False only at the highest level. The experience may already suffice for the next one, since a
/// gain raises only one level.
bool HasNextLevel(const CharacterData* character, int32_t& next_level_xp);
bool CanLevelUp(const CharacterData* character, int32_t& next_level_xp);

/// Whether the slot is open and can be upgraded. No tier is above the character's level.
bool HasNextTier(const CharacterData& character, int slot);
/// Whether the player has an upgrade item that is only for this character, and fits such a slot.
/// Items for all characters don't count: they would badge everybody.
bool CanUpgrade(const CharacterData& character);
/// Any of these; for one that is not owned, whether it can be unlocked.
bool CanImprove(std::string_view character);

}  // namespace Vantor::CharacterDataUtils
