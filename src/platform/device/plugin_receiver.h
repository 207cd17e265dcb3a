#pragma once

#include <string>

#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

/// A component that plug-ins call by the name of its object.
class PluginReceiver : public Component {
 public:
  /// From any thread. In the next frame, the first receiver on the object of this name hears of it;
  /// if there is none then, nobody does.
  static void Send(std::string object_name, std::string method, std::string text);

 private:
  virtual void OnPluginMessage(const std::string& method, const std::string& text) = 0;
};

}  // namespace Pellix::inline Platform
