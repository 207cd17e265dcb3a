#pragma once

#include "entities/entity.h"

namespace Vantor {

class NetworkUtils {
 public:
  /// Whether the current simulation decides what happens in the battle. Without a network that is
  /// the client's.
  static bool IsAuthoritativeSim();

  /// By which all peers know the entity; `InstanceId::Invalid()` for one that they do not share.
  static InstanceId GetNetId(const Entity* entity);
};

}  // namespace Vantor
