#pragma once

namespace Vantor {

class NetworkUtils {
 public:
  /// Whether the current simulation decides what happens in the battle. Without a network that is
  /// the client's.
  static bool IsAuthoritativeSim();
};

}  // namespace Vantor
