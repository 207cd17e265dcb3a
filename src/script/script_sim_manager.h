#pragma once

#include <vector>

#include "platform/scenes/ref.h"

namespace Pellix {

class Script;

/// A simulation's running scripts.
struct ScriptSimManager final : public EngineObject {
  /// In the order in which the scripts started or resumed. They add and remove themselves.
  std::vector<Script*> RunningGraphs;
};

}  // namespace Pellix
