#pragma once

#include <string>
#include <string_view>

#include "platform/scenes/component.h"

namespace Pellix::inline Platform {

/// Sends nothing: stands in for a service that finds out which advertisement a player came from.
/// The ids are set before the component's object becomes active.
class AttributionComponent final : public Component {
 public:
  static void SendEvent(std::string_view /*name*/, std::string_view /*data*/) {}

  std::string IosAppId;
  std::string AndroidAppId;
  bool Incognito = false;
};

}  // namespace Pellix::inline Platform
