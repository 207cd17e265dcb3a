#pragma once

#include "entities/entity.h"

namespace Vantor {

/// Goes with `EventId::CharacterSwapped`.
struct CharacterSwapEventInfo final : Object {
  Entity* OldEntity = nullptr;
  Entity* NewEntity = nullptr;
};

}  // namespace Vantor
