#pragma once

#include <cstdint>
#include <string_view>

namespace Vantor::TarvoShared {
struct CharacterData;
}

/// What the player could do with a character, for badges and meters. These are previews: they leave
/// out the money that the actions also ask for. A null character can do nothing, with numbers of 0.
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
/// False only at the highest level: a gain raises one level at most, so the experience may already
/// suffice for the next.
bool HasNextLevel(const CharacterData* character, int32_t& next_level_xp);
bool CanLevelUp(const CharacterData* character, int32_t& next_level_xp);

/// Whether the first of the player's items that fits one of its slots fits an open one.
bool CanUpgrade(const CharacterData& character);
/// Any of these; for one that is not owned, whether it can be unlocked.
bool CanImprove(std::string_view character);

}  // namespace Vantor::CharacterDataUtils
