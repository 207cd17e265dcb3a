#pragma once

namespace Vantor {

/// Registers the game's scenes and the classes that they name. Each application needs it before the
/// first is loaded.
void RegisterScenes();

}  // namespace Vantor
