#pragma once

#include <cstdint>
#include <string_view>

#include "player_model/model/character_data.h"

namespace Vantor::TarvoShared::BotUtils {

// Opponents that the program plays when nobody else is there. The same time gives the same bot.

/// The player id of all bots.
constexpr std::string_view BOT_ID = "botId";

/// Empty if content has none.
std::string_view GetRandomBotName();
int32_t GetBotLevel(int64_t battle_count, int32_t rating);
/// Whether a player is still too new for real opponents.
bool ShouldMatchWithBot(int64_t battle_count, int32_t rating);

/// Up to three characters, about as strong as those of the player.
RecordList<CharacterData> GenerateBotControlledCharacterSelection(
    const RecordList<CharacterData>& player_selection);
/// Missing if content has none for bots.
OptionalText GenerateBotControlledSquadSelection();

}  // namespace Vantor::TarvoShared::BotUtils
