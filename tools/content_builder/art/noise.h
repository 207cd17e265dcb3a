#pragma once

#include <cstdint>

#include "platform/math/vector.h"

namespace Vantor {

// Pseudo-random values from 0 to 1, the same in every build.

/// The random value of a cell of a grid, independent of its neighbours' values.
float GetChance(int32_t x, int32_t y);
/// Smooth noise: hills about a unit apart, with `detail` finer layers on top. Repeats after
/// `period` units.
float GetNoise(Pellix::Vector2 point, int32_t period, int detail);

/// 0 up to `from`, 1 from `to` on, and a soft slope between them.
float SoftStep(float from, float to, float value);

}  // namespace Vantor
