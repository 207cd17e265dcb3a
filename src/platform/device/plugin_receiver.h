#pragma once

#include <string>
#include <string_view>

#include "platform/scenes/scene.h"

namespace Pellix::inline Platform {

/// A component that plug-ins call by the name of its object.
class PluginReceiver : public Component {
 public:
  /// For any thread. In the next frame, calls the first receiver on the object of this name, if
  /// there is one.
  static void Send(std::string object_name, std::string method, std::string text);

  /// Creates an object of this name with a `Receiver`, which outlives all scenes. Does nothing if
  /// there is an object of this name.
  template <class Receiver>
  static void Install(std::string_view object_name) {
    if (Scene::Find(object_name)) return;
    const Ref<SceneObject> object = SceneObject::Create(object_name);
    object->Add<Receiver>();
    Scene::KeepAcrossScenes(object);
  }

 private:
  virtual void OnPluginMessage(const std::string& method, const std::string& text) = 0;
};

}  // namespace Pellix::inline Platform
