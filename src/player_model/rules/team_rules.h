#pragma once

#include <cstdint>
#include <string_view>

#include "player_model/model/player_model.h"

namespace Vantor::TarvoShared {

// The player's characters, and his selected team. Characters and squads that he doesn't own cause a
// `FatalException`.

CharacterData& GetCharacter(const PlayerModel& player, std::string_view character);
SquadData& GetSquad(const PlayerModel& player, std::string_view squad);
/// The characters of the selected team.
RecordList<CharacterData> GetCharacterSelection(const PlayerModel& player);

int32_t ComputeTotalPowerFromSelection(const PlayerModel& player);
/// The power of a team of all characters that the player owns; 0 without a selected team.
int32_t ComputeTotalPowerFromCollection(const PlayerModel& player);

void UpdateCharacterSelection(PlayerModel& player, const TextList& characters);
/// Null deselects the squad.
void UpdateSquadSelection(PlayerModel& player, const OptionalText& squad);

}  // namespace Vantor::TarvoShared
