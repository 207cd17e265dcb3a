#pragma once

#include <memory>

#include "core/utils/sim_rand.h"

namespace Pellix {
class StateHash;
}

namespace Vantor {

/// Creates the random generator of one weapon or ability. The pointer is shared, because
/// projectiles may still use the generator after their shooter was destroyed.
std::shared_ptr<Pellix::SimRand> MakeEntityRand();

/// Adds the state of a random generator to the hash. `rand` may be null.
void AddRandState(Pellix::StateHash& hash, const Pellix::SimRand* rand);

}  // namespace Vantor
