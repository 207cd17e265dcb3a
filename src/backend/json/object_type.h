#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "backend/json/record.h"

namespace Corvane::Tarvo::inline Json {

/// The kinds of fields, numbered as the backend does.
enum class ObjectType {
  Primitive = 1,
  Enumerable = 3,
  TypedDictionary = 4,
  UntypedDictionary = 6,
  Object = 7,
  SystemObject = 8,  // Anything.
};

template <class Map>
using Mapped = std::remove_cvref_t<decltype(std::declval<Map&>().begin()->second)>;

/// A map that is iterated as pairs, and whose `Add` throws if the key exists.
template <class T>
concept MapByText = requires(T map, std::string_view key, Mapped<T> value) {
  map.Add(key, std::move(value));
};

/// `JsonObject`, `JsonText` and `SystemObject` specialise this where they are declared.
template <class T>
inline constexpr ObjectType OBJECT_TYPE_OF = ObjectType::Primitive;
template <Record T>
inline constexpr ObjectType OBJECT_TYPE_OF<T> = ObjectType::Object;
template <MapByText T>
inline constexpr ObjectType OBJECT_TYPE_OF<T> = ObjectType::TypedDictionary;
template <class T>
inline constexpr ObjectType OBJECT_TYPE_OF<std::vector<T>> = ObjectType::Enumerable;
template <class T>
inline constexpr ObjectType OBJECT_TYPE_OF<std::optional<T>> = OBJECT_TYPE_OF<T>;
template <class T>
inline constexpr ObjectType OBJECT_TYPE_OF<std::shared_ptr<T>> = OBJECT_TYPE_OF<T>;

}  // namespace Corvane::Tarvo::inline Json
