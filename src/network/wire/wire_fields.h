#pragma once

#include <cstdint>
#include <tuple>

#include "core/vantor.h"
#include "platform/math/quaternion.h"
#include "platform/math/rect.h"
#include "platform/math/vector.h"
#include "platform/rendering/color32.h"

namespace Vantor {

/// An integer that is serialised in one to five bytes; values up to 240 need only one byte. Used
/// for numbers that are usually small.
struct PackedUInt32 {
  uint32_t Value = 0;

  constexpr PackedUInt32() = default;
  constexpr PackedUInt32(uint32_t value) : Value(value) {}
  constexpr operator uint32_t() const { return Value; }
};

/// Lists the members of a struct in the order in which they are serialised. To make a struct
/// serialisable, define the constant `WIRE_FIELDS` in it. Only basic types from `platform/`, such
/// as `Vector3`, have their own specialisation of this template instead.
template <class T>
struct WireFields {};

template <class T>
requires requires { T::WIRE_FIELDS; }
struct WireFields<T> {
  static constexpr const auto& VALUE = T::WIRE_FIELDS;
};

template <class T>
concept WireRecord = requires {
  WireFields<T>::VALUE;
};

template <>
struct WireFields<Vector2> {
  static constexpr std::tuple VALUE{&Vector2::X, &Vector2::Y};
};
template <>
struct WireFields<Vector3> {
  static constexpr std::tuple VALUE{&Vector3::X, &Vector3::Y, &Vector3::Z};
};
template <>
struct WireFields<Vector4> {
  static constexpr std::tuple VALUE{&Vector4::X, &Vector4::Y, &Vector4::Z, &Vector4::W};
};
template <>
struct WireFields<Quaternion> {
  static constexpr std::tuple VALUE{&Quaternion::X, &Quaternion::Y, &Quaternion::Z, &Quaternion::W};
};
template <>
struct WireFields<Color> {
  static constexpr std::tuple VALUE{&Color::R, &Color::G, &Color::B, &Color::A};
};
template <>
struct WireFields<Color32> {
  static constexpr std::tuple VALUE{&Color32::R, &Color32::G, &Color32::B, &Color32::A};
};
template <>
struct WireFields<Rect> {
  static constexpr std::tuple VALUE{&Rect::X, &Rect::Y, &Rect::Width, &Rect::Height};
};

}  // namespace Vantor
