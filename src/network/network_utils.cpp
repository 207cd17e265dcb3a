/*
 * Answers questions about the running simulation by combining the battle's network mode with
 * whether that simulation is the client's, and looks up content rows.
 */
#include "network/network_utils.h"

#include "content/content_database.h"
#include "core/host/service.h"
#include "network/network_manager.h"

namespace Vantor {

bool NetworkUtils::NeedsSim() { return NetworkManager::NeedsSim(Service::GetSim().IsClient()); }

bool NetworkUtils::IsAuthoritativeSim() {
  return NetworkManager::IsAuthoritativeSim(Service::GetSim().IsClient());
}

// Tells a host's two simulations apart. In the other modes the result is true, even on a pure
// server.
bool NetworkUtils::IsClientSimWhenPossiblyAlsoHost() {
  return NetworkManager::GetCurrentMode() != NetworkMode::Host || Service::GetSim().IsClient();
}

InstanceId NetworkUtils::GetNetId(const Entity*) {
  // Without a network nothing is shared.
  return InstanceId::Invalid();
}

int NetworkUtils::GetRowId(SheetIndex sheet, std::string_view uid) {
  return Service::GetContentDatabase().GetRow(sheet, uid).GetOrder();
}

}  // namespace Vantor
