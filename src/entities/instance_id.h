#pragma once

#include <cstdint>
#include <string>

namespace Pellix {

/// Names one life of an entity, on the wire too. Never given twice.
struct InstanceId {
  uint32_t Value = 0;

  /// Belongs to no entity, but isn't empty.
  static constexpr InstanceId Invalid() { return {0xFFFFFFFF}; }

  /// The empty id.
  bool IsEmpty() const { return Value == 0; }
  std::string ToText() const { return std::to_string(Value); }
  friend bool operator==(InstanceId, InstanceId) = default;
};

}  // namespace Pellix
