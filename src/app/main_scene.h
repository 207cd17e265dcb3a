#pragma once

namespace Vantor {

/// Registers the game's scenes, "Splash" and "MainScene", and the classes to which scenes and
/// content refer by name. Call it for each application, before it loads a scene.
void RegisterScenes();

}  // namespace Vantor
