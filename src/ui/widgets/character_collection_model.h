#pragma once

#include <string>
#include <vector>

#include "core/vantor.h"

namespace Vantor::CharacterCollectionModel {

/// All heroes that have been released: the player's own first, then the others by how near they
/// are.
std::vector<std::string> GetReleasedCharacters();

}  // namespace Vantor::CharacterCollectionModel
