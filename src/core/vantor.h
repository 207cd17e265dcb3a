#pragma once

namespace Pellix {}

namespace Vantor {
/// Lets the game's code use the framework's names as its own.
using namespace Pellix;
}  // namespace Vantor
