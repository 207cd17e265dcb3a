/*
 * Turns a status into its upper-case name by splitting before capitals: "NotInGuild" becomes
 * "NOT_IN_GUILD".
 */
#include "player_model/game_status.h"

#include "platform/text/text.h"

namespace Vantor::TarvoShared {

std::string GetBackendName(GameStatus status) {
  std::string name;
  for (const char letter : Pellix::EnumTable<GameStatus>::GetName(status)) {
    // Skips the first letter, so no underscore leads.
    if (letter >= 'A' && letter <= 'Z' && !name.empty()) name += '_';
    name += letter;
  }
  return Pellix::Text::ToUpper(name);
}

}  // namespace Vantor::TarvoShared
