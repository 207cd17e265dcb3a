#pragma once

#include <cstdint>
#include <string_view>

#include "player_model/model/player_model.h"

namespace Vantor::TarvoShared {

// The player's characters, and his selected team. A character that he doesn't own is a
// `FatalException`.

CharacterData& GetCharacter(const PlayerModel& player, std::string_view character);
SquadData& GetSquad(const PlayerModel& player, std::string_view squad);
/// The team.
RecordList<CharacterData> GetCharacterSelection(const PlayerModel& player);

int32_t ComputeTotalPowerFromSelection(const PlayerModel& player);
/// Of all characters owned; 0 without a team.
int32_t ComputeTotalPowerFromCollection(const PlayerModel& player);

void UpdateCharacterSelection(PlayerModel& player, const TextList& characters);
/// Null leaves none selected.
void UpdateSquadSelection(PlayerModel& player, const OptionalText& squad);

}  // namespace Vantor::TarvoShared
