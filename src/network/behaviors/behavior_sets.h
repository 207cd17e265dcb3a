#pragma once

#include "core/vantor.h"
#include "network/replication/network_sheet.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

class NetworkComponent;

/// Gives an entity that has all its components the behaviours of its kind, and steps them with
/// those of the systems for networks that there are. `row_id`: what it was made from, see
/// `NetworkBlueprint`.
NetworkComponent& AddNetworkBehaviors(Entity& entity, NetworkSheet sheet, int row_id);

}  // namespace Vantor
