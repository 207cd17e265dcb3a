#pragma once

#include <cstdint>

#include "platform/math/vector.h"

namespace Vantor {

// Chance that is the same in every build. All of it lies between 0 and 1.

/// Of one cell of a grid; its neighbours tell nothing about it.
float GetChance(int32_t x, int32_t y);
/// Hills about a unit apart, with `detail` ever finer kinds on top. Repeats after `period` units.
float GetNoise(Pellix::Vector2 point, int32_t period, int detail);

/// 0 up to `from`, 1 from `to` on, and a soft slope between them.
float SoftStep(float from, float to, float value);

}  // namespace Vantor
