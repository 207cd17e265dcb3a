#pragma once

#include "platform/math/numbers.h"

namespace Vantor {

/// Rounds values such as health and damage. Halves are rounded to the even neighbour.
inline int RoundToPoints(float value) {
  using Pellix::Numbers;
  return Numbers::ToInt32(static_cast<float>(Numbers::RoundHalfEven(value)));
}

}  // namespace Vantor
