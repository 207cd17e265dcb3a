#pragma once

namespace Vantor {

/// Registers the game's scenes, "Splash" and "MainScene", and the classes that they and the content
/// name. Each application needs it before the first is loaded.
void RegisterScenes();

}  // namespace Vantor
