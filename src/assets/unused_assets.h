#pragma once

#include <functional>

namespace Pellix {

struct UnusedAssets {
  /// Calls back two frames later, when the memory of all unused assets is free.
  static void Unload(std::function<void()> on_complete);
};

}  // namespace Pellix
