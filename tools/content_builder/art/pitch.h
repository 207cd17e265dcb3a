#pragma once

#include <optional>
#include <string_view>

namespace Vantor {

/// The frequency in Hz of "A4", "C#5" and the like; 0 for "-", a rest. Empty for an invalid note.
std::optional<float> ReadPitch(std::string_view note);

}  // namespace Vantor
