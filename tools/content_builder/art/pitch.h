#pragma once

#include <optional>
#include <string_view>

namespace Vantor {

/// Waves per second of "A4", "C#5" and the like; 0 for "-", a rest.
std::optional<float> ReadPitch(std::string_view note);

}  // namespace Vantor
