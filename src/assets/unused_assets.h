#pragma once

#include <functional>

namespace Pellix {

struct UnusedAssets {
  /// Frees all unused assets; the callback runs two frames later.
  static void Unload(std::function<void()> on_complete);
};

}  // namespace Pellix
