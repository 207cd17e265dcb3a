#pragma once

#include "core/vantor.h"
#include "network/replication/network_sheet.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

class NetworkComponent;

/// Adds the network behaviours to an entity, which must already have its other components. `sheet`
/// determines which behaviours are added. `row_id`: the number of the entity's row in the content,
/// see `NetworkBlueprint`.
NetworkComponent& AddNetworkBehaviors(Entity& entity, NetworkSheet sheet, int row_id);

}  // namespace Vantor
