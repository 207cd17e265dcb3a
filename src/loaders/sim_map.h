#pragma once

#include "entities/nodes/node_network_manager.h"

namespace Vantor {

/// What a simulation has of the map on which it plays.
class SimMap {
 public:
  NodeNetworkManager& GetNodeNetworkManager() { return node_network_manager_; }

 private:
  NodeNetworkManager node_network_manager_;
};

}  // namespace Vantor
