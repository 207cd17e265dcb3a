#include "network/network_utils.h"

#include "core/host/service.h"

namespace Vantor {

bool NetworkUtils::IsAuthoritativeSim() { return Pellix::Service::GetSim().IsClient(); }

}  // namespace Vantor
