#pragma once

#include <string>
#include <vector>

#include "core/vantor.h"

namespace Vantor::CharacterCollectionModel {

/// All heroes that have been released: first the player's own, then the others by their progress
/// towards being unlocked.
std::vector<std::string> GetReleasedCharacters();

}  // namespace Vantor::CharacterCollectionModel
