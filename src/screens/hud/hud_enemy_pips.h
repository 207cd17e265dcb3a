#pragma once

#include <vector>

#include "screens/hud/widgets/pip_pool.h"

namespace Vantor {

class HudElements;

/// A mark for each enemy who still stands, so that a mission's end can be seen coming.
class HudEnemyPips {
 public:
  explicit HudEnemyPips(HudElements& elements);

  /// In each frame.
  void Update();

 private:
  PipPool pool_;
  std::vector<PipEntry> pips_;
};

}  // namespace Vantor
