#pragma once

#include "entities/component_base.h"

namespace Vantor {

/// What a character is.
struct CharacterInfo {
  bool UsesCover = false;
  /// False while it waits on the bench.
  bool IsActive = true;
};

class CharacterComponent final : public CustomComponent<CharacterComponent>, public CharacterInfo {
 private:
  void OnDetached(Entity&) override { static_cast<CharacterInfo&>(*this) = {}; }
};

}  // namespace Vantor
