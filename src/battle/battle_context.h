#pragma once

#include <vector>

#include "entities/entity.h"

namespace Vantor {

/// Who takes part in a battle.
class BattleContext {
 public:
  void AddCharacter(Entity& character) { characters_.emplace_back(&character); }
  /// Nothing happens if it has left already.
  void RemoveCharacter(const Entity& character) {
    std::erase_if(characters_, [&](const EntityHandle& c) { return c.Get() == &character; });
  }
  /// Some may be destroyed.
  const std::vector<EntityHandle>& GetCharacters() const { return characters_; }

 private:
  std::vector<EntityHandle> characters_;
};

}  // namespace Vantor
