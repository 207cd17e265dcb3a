#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/event_observers.h"
#include "shared_support/linked_hash_map.h"

namespace Vantor {

namespace TarvoShared {
struct CharacterData;
}

/// Tracks the passive and destiny abilities of the player's characters as slots are upgraded.
class PassiveAbilityManager {
 public:
  /// Create it after the login. Without a player, as on a server, it stays empty.
  PassiveAbilityManager();

  /// The price after the discounts of all abilities that make upgrades cheaper.
  int GetModifiedUpgradeCost(int cost) const;

 private:
  /// Ignores null.
  void UpdateCurrentPlayerAbilities(const TarvoShared::CharacterData* character);

  /// Uids of abilities, which the content owns, by character.
  Portway::LinkedHashMap<std::string, std::vector<std::string_view>> current_player_abilities_;
  EventObservers events_;
};

}  // namespace Vantor
