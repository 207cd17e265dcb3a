#pragma once

#include <memory>

#include "content/content_database.h"
#include "entities/nodes/node_network.h"

namespace Vantor {

/// Reads a row of a map's sheet `Networks`. Invalid nodes and links are skipped, and the result is
/// null if a required list is missing; each with a warning.
std::unique_ptr<NodeNetwork> ReadNodeNetwork(const ContentDatabase& map, const Row& row);

}  // namespace Vantor
