#pragma once

#include "platform/math/numbers.h"

namespace Vantor {

/// As health and damage round: halves go to the even neighbour.
inline int RoundToPoints(float value) {
  using Pellix::Numbers;
  return Numbers::ToInt32(static_cast<float>(Numbers::RoundHalfEven(value)));
}

}  // namespace Vantor
