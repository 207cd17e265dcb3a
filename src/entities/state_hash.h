#pragma once

#include <bit>
#include <cstdint>
#include <optional>
#include <ranges>
#include <string_view>
#include <type_traits>
#include <vector>

#include "entities/entity.h"
#include "platform/math/quaternion.h"

namespace Pellix {

/// Hashes state, to check whether two simulations or two builds agree to the bit. Entities are
/// represented by the order in which they are first added, since their ids differ between the
/// simulations.
class StateHash {
 public:
  template <class... Values>
  void Add(const Values&... values) {
    (AddValue(values), ...);
  }
  /// Adds the components of all added entities, and of entities they refer to. Returns the hash.
  uint64_t Finish();

 private:
  void AddBits(uint64_t bits);

  template <class T>
  requires std::is_integral_v<T> || std::is_enum_v<T>
  void AddValue(T value) { AddBits(static_cast<uint64_t>(value)); }
  void AddValue(float value) { AddBits(std::bit_cast<uint32_t>(value)); }
  void AddValue(const Vector3& v) { Add(v.X, v.Y, v.Z); }
  void AddValue(const Quaternion& q) { Add(q.X, q.Y, q.Z, q.W); }
  void AddValue(const EntityHandle& entity);

  template <class T>
  void AddValue(const std::optional<T>& value) {
    Add(value.has_value());
    if (value) Add(*value);
  }
  template <std::ranges::sized_range Range>
  void AddValue(const Range& range) {
    Add(std::ranges::size(range));
    for (const auto& element : range) Add(element);
  }
  /// Types with a function `AddState` add their own state.
  template <class T>
  requires requires(const T& value, StateHash& hash) { value.AddState(hash); }
  void AddValue(const T& value) { value.AddState(*this); }
  template <class T>
  requires requires(const T& value, StateHash& hash) { value.AddState(hash); }
  void AddValue(const T* value) {
    Add(value != nullptr);
    if (value) Add(*value);
  }

  uint64_t value_ = 0;
  std::vector<const Entity*> entities_;
  /// For each entity's id, the entity's index in `entities_`, from 1; 0 if it isn't included yet.
  std::vector<uint32_t> numbers_;
};

}  // namespace Pellix
