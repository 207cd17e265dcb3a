#pragma once

#include "core/vantor.h"
#include "network/replication/network_sheet.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

class NetworkComponent;

/// Adds the network behaviours to an entity, which must already have its components for movement,
/// weapon and abilities. `sheet`: the kind of entity. `row_id`: tells clients which character,
/// object or node of this kind to create.
NetworkComponent& AddNetworkBehaviors(Entity& entity, NetworkSheet sheet, int row_id);

}  // namespace Vantor
