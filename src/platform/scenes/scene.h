#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/scenes/operation.h"
#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

/// The scene that is loaded, and the registry of those that can be.
class Scene {
 public:
  using Builder = std::function<void()>;

  /// `builder` creates the scene's objects. Registering a name again replaces its builder.
  static void Register(std::string_view name, Builder builder);
  /// Replaces the scene after one more whole frame; a routine can wait for it. An unknown name
  /// fails and changes nothing.
  static Operation Load(std::string_view name);
  /// The root object outlives scene changes.
  static void KeepAcrossScenes(const Ref<SceneObject>& object);

  /// The first object with this name or path. A path such as "parent/child" may begin at any
  /// object, and one that starts with "/" at the scene root. Also finds inactive objects.
  static Ref<SceneObject> Find(std::string_view path);
  /// Appends the components of active objects.
  template <class T>
  static void FindAll(std::vector<Ref<T>>& found) {
    for (const auto& root : GetRoots()) {
      if (root->IsActive()) root->FindAll(found);
    }
  }

  /// Keeps the memory of a destroyed object until nothing can be running in it.
  static void Bury(std::unique_ptr<EngineObject> object);
  static void DestroyAtEndOfFrame(const Ref<EngineObject>& object);

 private:
  friend class Application;
  friend class Component;
  friend class GraphicsAsset;
  friend class SceneObject;

  static std::vector<std::unique_ptr<SceneObject>>& GetRoots();
  static Ref<SceneObject> Adopt(std::unique_ptr<SceneObject> root);
  // The memory of destroyed objects is reused, since battles create some in every step.
  static std::unique_ptr<SceneObject> MakeObject(std::string_view name);
  static void Free(std::unique_ptr<EngineObject> object);
  static void FreeBuried();

  /// Calls `deliver`, and reports its exceptions with the class and `message`.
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
  /// Frees what was destroyed.
  static void FinishFrame();
  static void Stop();
};

}  // namespace Pellix::inline Platform
