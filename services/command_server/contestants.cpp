/*
 * Lists the character uids of a contestant, and deletes contestants together with matches that
 * have nobody left.
 */
#include "services/command_server/contestants.h"

#include "services/command_server/backend.h"

namespace Vantor {

using namespace TarvoShared;

TextList GetUids(const Contestant& contestant) {
  TextList uids;
  for (const auto& character : View(contestant.OpponentCharacterSelection)) {
    uids.push_back(character->Uid);
  }
  return uids;
}

void RemoveContestant(Backend& backend, std::string_view room, std::string_view player_id) {
  // Must come first, because the player's own row would otherwise keep an empty match stored.
  backend.Database.Run("DELETE FROM contestants WHERE room = ? AND player = ?", {room, player_id});
  backend.Database.Run(
      "DELETE FROM matches WHERE room = ?1 AND room NOT IN (SELECT room FROM contestants)", {room});
}

}  // namespace Vantor
