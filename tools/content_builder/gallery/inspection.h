#pragma once

#include <string>
#include <vector>

#include "core/vantor.h"
#include "platform/scenes/scene_object.h"

namespace Vantor {

/// What players would stumble over in a tree on an overlay canvas whose layout has settled: texts
/// that do not fit, texts and buttons outside the screen, buttons that are covered or too small.
std::vector<std::string> Inspect(const SceneObject& root);

}  // namespace Vantor
