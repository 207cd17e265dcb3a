#pragma once

#include <string>
#include <vector>

#include "core/vantor.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// Finds layout errors below `root`, on an overlay canvas that is already laid out: texts that do
/// not fit, texts and buttons outside the screen, buttons that are covered or too small.
std::vector<std::string> Inspect(const SceneObject& root);

}  // namespace Vantor
