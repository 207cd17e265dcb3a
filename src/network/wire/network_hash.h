#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <tuple>

#include "network/wire/wire_fields.h"
#include "platform/text/format.h"

namespace Vantor {

/// Tells clients what to create when the server spawns an entity. `I0`: the kind of entity, a
/// `NetworkSheet`. `I1`: which character, object or node of this kind.
struct NetworkHash {
  uint8_t I0 = 0;
  PackedUInt32 I1;

  static constexpr std::tuple WIRE_FIELDS{&NetworkHash::I0, &NetworkHash::I1};

  bool IsValid() const { return I0 != 0 || I1 != 0; }
  std::string ToText() const { return Format("{0:x}{1:x}", I0, I1.Value); }
  friend bool operator==(const NetworkHash& a, const NetworkHash& b) {
    return a.I0 == b.I0 && a.I1.Value == b.I1.Value;
  }
};

}  // namespace Vantor
