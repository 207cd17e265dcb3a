#pragma once

namespace Pellix {}

namespace Vantor {
/// The game is written in the terms of its framework.
using namespace Pellix;
}  // namespace Vantor
