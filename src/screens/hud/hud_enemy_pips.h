#pragma once

#include <vector>

#include "screens/hud/widgets/pip_pool.h"

namespace Vantor {

class HudElements;

/// Shows a mark for each living enemy, so that the player sees how many are left.
class HudEnemyPips {
 public:
  explicit HudEnemyPips(HudElements& elements);

  /// Call this in each frame.
  void Update();

 private:
  PipPool pool_;
  std::vector<PipEntry> pips_;
};

}  // namespace Vantor
