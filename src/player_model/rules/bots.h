#pragma once

#include <cstdint>
#include <string_view>

#include "player_model/model/character_data.h"

namespace Vantor::TarvoShared::BotUtils {

// AI opponents, for players without a human opponent. Random numbers only depend on the time.

/// The player id of all bots.
constexpr std::string_view BOT_ID = "botId";
constexpr bool IsBotId(std::string_view player_id) { return player_id == BOT_ID; }

/// Empty if content lacks the randomly chosen row.
std::string_view GetRandomBotName();
int32_t GetBotLevel(int64_t battle_count, int32_t rating);
/// Whether a player has too few battles or too low a rating for real opponents.
bool ShouldMatchWithBot(int64_t battle_count, int32_t rating);

// 0 without characters. Levels and ranks round halves to the even number; slot tiers round down.
int32_t GetAverageLevel(const RecordList<CharacterData>& characters);
int32_t GetAverageRank(const RecordList<CharacterData>& characters);
int32_t GetAverageSlotLevel(const RecordList<CharacterData>& characters, int slot);

/// Up to three characters, about as strong as those of the player.
RecordList<CharacterData> GenerateBotControlledCharacterSelection(
    const RecordList<CharacterData>& player_selection);
/// Missing if content lists no squads for bots.
OptionalText GenerateBotControlledSquadSelection();

}  // namespace Vantor::TarvoShared::BotUtils
