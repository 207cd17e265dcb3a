#pragma once

#include <cstdint>
#include <string>

namespace Pellix {

/// Identifies an entity within this process or, as `NetworkIdentity::NetId`, among peers. Never
/// reused, unlike the `Entity` object.
struct InstanceId {
  uint32_t Value = 0;

  /// An id that belongs to no entity, but isn't empty.
  static constexpr InstanceId Invalid() { return {0xFFFFFFFF}; }

  bool IsEmpty() const { return Value == 0; }
  std::string ToText() const { return std::to_string(Value); }
  friend bool operator==(InstanceId, InstanceId) = default;
};

}  // namespace Pellix
