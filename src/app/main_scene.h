#pragma once

namespace Vantor {

/// Registers the game's scenes, "Splash" and "MainScene", and the classes that they and the content
/// name. Call it for each application, before it loads a scene.
void RegisterScenes();

}  // namespace Vantor
