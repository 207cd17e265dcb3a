#pragma once

#include <memory>

#include "core/utils/sim_rand.h"

namespace Pellix {
class StateHash;
}

namespace Vantor {

/// A generator for one weapon or ability, so that peers can keep it in step whatever else they
/// draw. Its seed comes from the current simulation. It is shared, since shots and timelines
/// outlive whoever started them.
std::shared_ptr<Pellix::SimRand> MakeEntityRand();

/// Null for none.
void AddRandState(Pellix::StateHash& hash, const Pellix::SimRand* rand);

}  // namespace Vantor
