#pragma once

#include <string>
#include <string_view>

#include "platform/math/vector.h"
#include "platform/scenes/behaviour.h"

namespace Pellix {

inline namespace Platform {
class Camera;
}

/// Changes the scene behind a plain colour, which stays until the new scene has something to show.
/// The component's object is kept when the scene changes.
class SceneLoaderComponent final : public Behaviour {
 public:
  /// Begins a load on the object named `scene_loader_name`, which is created if there is none.
  static void CreateSceneLoader(std::string_view scene_name, const Color& clear_color,
                                std::string_view scene_loader_name,
                                std::string_view load_screen_name);

  /// The colour is drawn behind all other cameras until an object named `load_screen_name` is
  /// active.
  void LoadScene(std::string_view scene_name, const Color& clear_color,
                 std::string_view load_screen_name);

 private:
  void OnStart() override;

  Routine Load(std::string scene_name, Color clear_color, std::string load_screen_name);

  Ref<Camera> clear_camera_;
  OwnedRoutine load_;
};

}  // namespace Pellix
