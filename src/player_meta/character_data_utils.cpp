#include "player_meta/character_data_utils.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/economy_sheets.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/context/shared_context.h"
#include "player_model/model/character_data.h"
#include "player_model/model/inventory.h"
#include "player_model/rules/character_rules.h"
#include "player_model/rules/character_stats.h"
#include "player_model/rules/content_rows.h"

namespace Vantor::CharacterDataUtils {

using TarvoShared::View;

static int32_t CountShards(std::string_view character) {
  const std::string_view shard = TarvoShared::CharacterStatsUtils::GetCharacterShardType(character);
  return shard.empty() ? 0 : PlayerMetaUtils::GetInventoryQuantity(shard);
}

bool CanUnlock(std::string_view character) {
  int32_t shards = 0;
  int32_t required = 0;
  return CanUnlock(character, shards, required);
}

bool CanUnlock(std::string_view character, int32_t& shards, int32_t& required) {
  shards = CountShards(character);
  required = TarvoShared::GetRankRow(1).GetInt(CharacterRankTableColumnId::Shards);
  return shards >= required;
}

bool CanRankUp(const CharacterData* character) {
  int32_t shards = 0;
  int32_t required = 0;
  return CanRankUp(character, shards, required);
}

bool CanRankUp(const CharacterData* character, int32_t& shards, int32_t& required) {
  shards = required = 0;
  if (!character) return false;
  const Pellix::Row& next = TarvoShared::GetRankRow(character->Rank + 1);
  shards = CountShards(View(character->Uid));
  required = next.Exists() ? next.GetInt(CharacterRankTableColumnId::Shards) : -1;
  return required >= 0 && shards >= required;
}

int32_t GetNextLevelXp(const CharacterData& character) {
  const Pellix::Row& next = TarvoShared::GetLevelRow(character.Level + 1);
  return next.Exists() ? next.GetInt(CharacterLevelTableColumnId::Xp) : -1;
}

bool HasNextLevel(const CharacterData* character, int32_t& next_level_xp) {
  next_level_xp = character ? GetNextLevelXp(*character) : 0;
  return character && next_level_xp >= 0;
}

bool CanLevelUp(const CharacterData* character, int32_t& next_level_xp) {
  return HasNextLevel(character, next_level_xp) && character->Xp >= next_level_xp;
}

bool HasNextTier(const CharacterData& character, int slot) {
  const int32_t tier = character.GetSlotTier(slot);
  return tier > 0 && tier < character.Level;
}

bool CanUpgrade(const CharacterData& character) {
  const std::string_view uid = View(character.Uid);
  const auto fits = [&](std::string_view item, int slot) {
    return HasNextTier(character, slot) &&
           TarvoShared::IsValidCharacterUpgradeItem(
               uid, TarvoShared::GetCharacterSlotType(uid, slot), item);
  };
  return std::ranges::any_of(PlayerMetaUtils::GetInventoryItems(), [&](const auto& owned) {
    const std::string_view item = View(owned->Uid);
    if (owned->Quantity < 1 ||
        TarvoShared::GetContent().GetString(item, CharacterUpgradesColumnId::CharacterUid) != uid) {
      return false;
    }
    for (int slot = 0; slot < CharacterData::SLOT_COUNT; slot++) {
      if (fits(item, slot)) return true;
    }
    return false;
  });
}

bool CanImprove(std::string_view character) {
  const auto owned = PlayerMetaUtils::GetCharacterDataIfUnlocked(character);
  if (!owned) return CanUnlock(character);
  int32_t next_level_xp = 0;
  return CanRankUp(owned.get()) || CanLevelUp(owned.get(), next_level_xp) || CanUpgrade(*owned);
}

}  // namespace Vantor::CharacterDataUtils
