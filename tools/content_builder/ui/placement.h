#pragma once

#include <optional>

#include "ui/layout.h"

namespace Vantor {

/// Gives each node the rectangle that its "At" and "Size" ask for, or its wishes to the row or
/// column that places it.
void PlaceNodes(Layout& layout);

/// None unless both of its lengths are plain units.
std::optional<Pellix::Vector2> GetFixedSize(const LayoutNode& node);

}  // namespace Vantor
