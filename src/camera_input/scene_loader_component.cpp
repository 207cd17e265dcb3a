/*
 * Loads a scene while an otherwise empty camera shows a plain colour. One loader object is found
 * by name and used again, and its routine runs across the scene change until the load screen is
 * active.
 */
#include "camera_input/scene_loader_component.h"

#include "platform/rendering/camera.h"
#include "platform/rendering/screen.h"
#include "platform/scenes/scene.h"

namespace Pellix {

void SceneLoaderComponent::CreateSceneLoader(std::string_view scene_name, const Color& clear_color,
                                             std::string_view scene_loader_name,
                                             std::string_view load_screen_name) {
  Ref<SceneObject> object = Scene::Find(scene_loader_name);
  if (!object) object = SceneObject::Create(scene_loader_name);
  Ref<SceneLoaderComponent> loader = object->Get<SceneLoaderComponent>();
  if (!loader) loader = object->Add<SceneLoaderComponent>();
  loader->LoadScene(scene_name, clear_color, load_screen_name);
}

// The scene change would otherwise destroy the object on which the routine and the camera live.
void SceneLoaderComponent::OnStart() { Scene::KeepAcrossScenes(GetObject()); }

void SceneLoaderComponent::LoadScene(std::string_view scene_name, const Color& clear_color,
                                     std::string_view load_screen_name) {
  // Ends an earlier load, which would otherwise switch off the camera too early.
  load_ = OwnedRoutine(
      StartRoutine(Load(std::string(scene_name), clear_color, std::string(load_screen_name))));
}

// The strings are taken by value because the routine outlives the caller's views.
Routine SceneLoaderComponent::Load(std::string scene_name, Color clear_color,
                                   std::string load_screen_name) {
  if (!clear_camera_) {
    clear_camera_ = GetObject()->Add<Camera>();
    clear_camera_->SetClearMode(ClearMode::SolidColor);
    // An empty mask draws no objects, only the background; the depth of -1 puts it behind cameras
    // of higher depth.
    clear_camera_->SetCullingMask(0);
    clear_camera_->SetDepth(-1);
  }
  clear_camera_->SetBackgroundColor(clear_color);
  clear_camera_->SetEnabled(true);

  const Operation load = Scene::Load(scene_name);
  while (!load.IsDone()) {
    Screen::Clear(/*depth=*/true, /*color=*/true, clear_color);
    co_await EndOfFrame();
  }
  Ref<SceneObject> load_screen;
  // Looks every half second, the first time half a second after the load. If no active object of
  // that name ever appears, the colour stays on until another load replaces this routine.
  do {
    co_await Seconds(0.5F);
    load_screen = Scene::Find(load_screen_name);
  } while (!load_screen || !load_screen->IsActiveInHierarchy());
  clear_camera_->SetEnabled(false);
}

}  // namespace Pellix
