#include "combat/entity_rand.h"

#include <limits>

#include "core/host/service.h"
#include "core/vantor.h"
#include "entities/state_hash.h"

namespace Vantor {

std::shared_ptr<SimRand> MakeEntityRand() {
  const auto draw = [] {
    return static_cast<uint32_t>(
        Service::GetSim().GetSimRand().Range(0, std::numeric_limits<int32_t>::max()));
  };
  auto rand = std::make_shared<SimRand>();
  rand->SetSeed({draw(), draw()});
  return rand;
}

void AddRandState(StateHash& hash, const SimRand* rand) {
  hash.Add(rand != nullptr);
  if (rand) hash.Add(rand->GetSeed().SimSeedA, rand->GetSeed().SimSeedB, rand->Count);
}

}  // namespace Vantor
