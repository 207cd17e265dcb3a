/*
 * Hands a plug-in's message to the main thread as a task that owns its three strings.
 */
#include "platform/device/plugin_receiver.h"

#include <utility>

#include "platform/system/main_thread.h"

namespace Pellix::inline Platform {

void PluginReceiver::Send(std::string object_name, std::string method, std::string text) {
  MainThread::Post(
      [name = std::move(object_name), method = std::move(method), text = std::move(text)] {
        // Looked up only when the task runs, so an object created after `Send` can still get the
        // message.
        const Ref<SceneObject> object = Scene::Find(name);
        const Ref<PluginReceiver> receiver = object ? object->Get<PluginReceiver>() : nullptr;
        if (receiver) receiver->OnPluginMessage(method, text);
      });
}

}  // namespace Pellix::inline Platform
