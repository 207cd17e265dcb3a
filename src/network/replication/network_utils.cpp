/*
 * Answers questions about the current simulation by combining its client flag with the manager's
 * mode, and finds the numbers that stand for entities and content rows in messages.
 */
#include "network/replication/network_utils.h"

#include "content/content_database.h"
#include "core/host/service.h"
#include "network/replication/network_component.h"
#include "network/replication/network_manager.h"

namespace Vantor {

bool NetworkUtils::NeedsSim() { return NetworkManager::NeedsSim(Service::GetSim().IsClient()); }

bool NetworkUtils::IsAuthoritativeSim() {
  return NetworkManager::IsAuthoritativeSim(Service::GetSim().IsClient());
}

bool NetworkUtils::IsClientSimWhenPossiblyAlsoHost() {
  // Outside a host, the first test already gives true; on a host, the simulation's own flag
  // decides.
  return NetworkManager::GetCurrentMode() != NetworkMode::Host || Service::GetSim().IsClient();
}

InstanceId NetworkUtils::GetNetId(const Entity* entity) {
  const NetworkIdentity* identity = NetworkComponent::FindIdentity(entity);
  return identity ? identity->NetId : InstanceId::Invalid();
}

int NetworkUtils::GetRowId(SheetIndex sheet, std::string_view uid) {
  return Service::GetContentDatabase().GetRow(sheet, uid).GetOrder();
}

}  // namespace Vantor
