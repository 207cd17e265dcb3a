#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/scenes/operation.h"
#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

/// The current scene, and the registry of all scenes that can be loaded.
class Scene {
 public:
  using Builder = std::function<void()>;

  /// `builder` creates the scene's objects. Registering a name again replaces its builder.
  static void Register(std::string_view name, Builder builder);
  /// Replaces the scene after one more whole frame, or in the next frame if the scene is empty.
  /// Fails if the name is unknown, which changes nothing, if the builder throws, or if another load
  /// replaces this one.
  static Operation Load(std::string_view name);
  /// Lets the object, which must be a root, outlive scene changes.
  static void KeepAcrossScenes(const Ref<SceneObject>& object);

  /// The first object with this name or path. A path such as "parent/child" may begin at any
  /// object, and one that starts with "/" at the scene root. Also finds inactive objects.
  static Ref<SceneObject> Find(std::string_view path);
  /// Appends all components of the type on active objects.
  template <class T>
  static void FindAll(std::vector<Ref<T>>& found) {
    for (const auto& root : GetRoots()) {
      if (root->IsActive()) root->FindAll(found);
    }
  }

  /// Keeps the memory of a destroyed object until none of its functions can be running.
  static void Bury(std::unique_ptr<EngineObject> object);
  static void DestroyAtEndOfFrame(const Ref<EngineObject>& object);

 private:
  friend class Application;
  friend class Component;
  friend class GraphicsAsset;
  friend class SceneObject;

  static std::vector<std::unique_ptr<SceneObject>>& GetRoots();
  static Ref<SceneObject> Adopt(std::unique_ptr<SceneObject> root);
  // The memory of destroyed objects is reused, since battles create many.
  static std::unique_ptr<SceneObject> MakeObject(std::string_view name);
  static void Free(std::unique_ptr<EngineObject> object);
  static void FreeBuried();

  /// Calls `deliver`; reports exceptions with the class and `message`, the function's name.
  static void Call(const Component& component, std::string_view message,
                   const std::function<void()>& deliver);
  static void Enlist(Component& component);
  static void Delist(Component& component);

  static void StepFrame(float dt);
  static void StepLateFrame();
  static void SendPause(bool paused);
  static void SendFocus(bool has_focus);
  static void SendQuit();
  static void SendSceneEnding();
  static void ChangeSceneIfDue();
  /// Deletes destroyed objects.
  static void FinishFrame();
  static void Stop();
};

}  // namespace Pellix::inline Platform
