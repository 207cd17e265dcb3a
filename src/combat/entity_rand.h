#pragma once

#include <memory>

#include "core/utils/sim_rand.h"

namespace Pellix {
class StateHash;
}

namespace Vantor {

/// A random generator for one weapon or ability, so that peers can keep it in sync independently of
/// other random numbers. The current simulation's generator gives the seed. Shared, since shots and
/// timelines may outlive the entity that started them.
std::shared_ptr<Pellix::SimRand> MakeEntityRand();

/// Null for none.
void AddRandState(Pellix::StateHash& hash, const Pellix::SimRand* rand);

}  // namespace Vantor
