#pragma once

#include <vector>

#include "entities/entity.h"

namespace Vantor {

/// Who takes part in a battle.
class BattleContext {
 public:
  void AddCharacter(Entity& character) { characters_.push_back(&character); }
  /// Nothing happens if it has left already.
  void RemoveCharacter(Entity& character) { std::erase(characters_, &character); }
  const std::vector<Entity*>& GetCharacters() const { return characters_; }

 private:
  std::vector<Entity*> characters_;
};

}  // namespace Vantor
