#pragma once

#include "platform/math/numbers.h"

namespace Vantor {

/// The rounding of health and damage: halves become even.
inline int RoundToPoints(float value) {
  using Pellix::Numbers;
  return Numbers::ToInt32(static_cast<float>(Numbers::RoundHalfEven(value)));
}

}  // namespace Vantor
