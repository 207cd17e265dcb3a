#pragma once

#include <vector>

#include "platform/scenes/ref.h"

namespace Pellix {

class Script;

/// What a simulation knows of its scripts.
struct ScriptSimManager final : public EngineObject {
  /// In the order in which they started or went on. They come and go by themselves.
  std::vector<Script*> RunningGraphs;
};

}  // namespace Pellix
