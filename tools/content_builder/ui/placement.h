#pragma once

#include <optional>

#include "ui/layout.h"

namespace Vantor {

/// Gives each node the rectangle that its "At" and "Size" ask for or, in a row or column, the
/// preferred size.
void PlaceNodes(Layout& layout);

/// The size of a node in units; empty unless both lengths are written as plain numbers.
std::optional<Pellix::Vector2> GetFixedSize(const LayoutNode& node);

}  // namespace Vantor
