#pragma once

#include <optional>

#include "ui/layout.h"

namespace Vantor {

/// Sets each node's rectangle from its cells "At" and "Size". In a row, column or grid, nodes
/// without "At" get at most a preferred size.
void PlaceNodes(Layout& layout);

/// The size of a node in units; empty unless width and height are written as plain numbers.
std::optional<Pellix::Vector2> GetFixedSize(const LayoutNode& node);

}  // namespace Vantor
