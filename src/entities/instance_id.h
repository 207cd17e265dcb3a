#pragma once

#include <cstdint>
#include <string>

namespace Pellix {

/// Identifies an entity within this process, and is never reused, unlike the `Entity` object. As
/// `NetworkIdentity::NetId`, identifies an entity among the peers of a battle.
struct InstanceId {
  uint32_t Value = 0;

  /// An id that belongs to no entity, but isn't empty.
  static constexpr InstanceId Invalid() { return {0xFFFFFFFF}; }

  bool IsEmpty() const { return Value == 0; }
  std::string ToText() const { return std::to_string(Value); }
  friend bool operator==(InstanceId, InstanceId) = default;
};

}  // namespace Pellix
