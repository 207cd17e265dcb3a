#include "network/network_utils.h"

#include "core/host/service.h"

namespace Vantor {

bool NetworkUtils::IsAuthoritativeSim() { return Pellix::Service::GetSim().IsClient(); }

InstanceId NetworkUtils::GetNetId(const Entity*) {
  // Without a network nothing is shared.
  return InstanceId::Invalid();
}

}  // namespace Vantor
