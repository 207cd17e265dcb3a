#include "platform/shapes/solid.h"

#include <algorithm>
#include <limits>

namespace Pellix::inline Platform {

namespace {

constexpr float kInfinity = std::numeric_limits<float>::infinity();
/// The squared sine below which an angle counts as 0, since single precision can't resolve it.
constexpr float kParallel = 1e-14F;

Vector3 Abs(const Vector3& v) { return {std::abs(v.X), std::abs(v.Y), std::abs(v.Z)}; }

/// The vector to `point` from the nearest point of a box that is centred on the origin.
Vector3 OutOfBox(const Vector3& point, const Vector3& half_size) {
  const auto out = [](float x, float half) { return x - std::clamp(x, -half, half); };
  return {out(point.X, half_size.X), out(point.Y, half_size.Y), out(point.Z, half_size.Z)};
}

std::optional<Impact> CastAtBox(const Vector3& half_size, const Vector3& from,
                                const Vector3& along) {
  Impact entry{-kInfinity, {}};
  float exit = kInfinity;
  const auto clip = [&](float Vector3::*axis) {
    const float half = half_size.*axis;
    if (along.*axis == 0) {
      if (std::abs(from.*axis) > half) exit = -kInfinity;
      return;
    }
    const float side = std::copysign(half, along.*axis);
    const float distance = (-side - from.*axis) / along.*axis;
    if (distance > entry.Distance) {
      entry = {distance, {}};
      entry.Normal.*axis = std::copysign(1.0F, -side);
    }
    exit = std::min(exit, (side - from.*axis) / along.*axis);
  };
  clip(&Vector3::X);
  clip(&Vector3::Y);
  clip(&Vector3::Z);
  if (entry.Distance > exit) return std::nullopt;
  return entry;
}

std::optional<Impact> CastAtSphere(float radius, const Vector3& from, const Vector3& along) {
  // Measured where the ray is nearest, since far away the digits that decide are lost.
  const float nearest = -Dot(from, along);
  const Vector3 miss = from + along * nearest;
  const float rest = radius * radius - Dot(miss, miss);
  if (rest < 0) return std::nullopt;
  const float back = std::sqrt(rest);
  return Impact{nearest - back, (miss - along * back) / radius};
}

std::optional<Impact> CastAtCapsule(float half_height, float radius, const Vector3& from,
                                    const Vector3& along) {
  // A ray that enters the endless cylinder above or below the capsule's side can only enter the
  // capsule through the cap there.
  float cap = std::copysign(half_height, -along.Y);
  const float slant = along.X * along.X + along.Z * along.Z;
  if (half_height > 0 && slant > kParallel) {
    const float nearest = -(from.X * along.X + from.Z * along.Z) / slant;
    const Vector3 miss = from + along * nearest;
    const float rest = radius * radius - miss.X * miss.X - miss.Z * miss.Z;
    if (rest < 0) return std::nullopt;
    const float back = std::sqrt(rest / slant);
    const Vector3 entry = miss - along * back;
    if (std::abs(entry.Y) <= half_height) {
      return Impact{nearest - back, Vector3{entry.X, 0, entry.Z} / radius};
    }
    cap = std::copysign(half_height, entry.Y);
  }
  return CastAtSphere(radius, from - Vector3{0, cap, 0}, along);
}

}  // namespace

Solid Solid::Around(const Vector3& from, const Vector3& to, float radius) {
  const float length = Length(to - from);
  Solid capsule = {{0, length / 2, 0}, radius};
  Affine& space = capsule.Space;
  space.Origin = (from + to) / 2;
  space.AxisY = (to - from) / length;
  space.AxisX = Normalized(
      Cross(space.AxisY, std::abs(space.AxisY.Z) < 0.5F ? Vector3::Forward() : Vector3::Up()));
  space.AxisZ = Cross(space.AxisX, space.AxisY);
  return capsule;
}

Bounds Solid::GetBounds() const {
  return {Space.Origin, Bounds{{}, HalfSize}.PlacedBy(Space).HalfSize + Vector3::One() * Radius};
}

std::optional<Impact> Solid::Cast(const Vector3& origin, const Vector3& direction) const {
  const Vector3 from = ToLocal(origin - Space.Origin);
  const Vector3 along = ToLocal(direction);
  std::optional<Impact> entry = Radius > 0 ? CastAtCapsule(HalfSize.Y, Radius, from, along)
                                           : CastAtBox(HalfSize, from, along);
  if (!entry || entry->Distance < 0) return std::nullopt;
  entry->Normal = Space.TurnAndScale(entry->Normal);
  return entry;
}

std::optional<Impact> Solid::CastSphere(const Vector3& origin, const Vector3& direction,
                                        float radius) const {
  std::optional<Impact> nearest;
  if (TouchesSphere(origin, radius)) return nearest;
  if (Radius > 0) return Solid{HalfSize, Radius + radius, Space}.Cast(origin, direction);
  // Casts a ray at three boxes, each grown by the radius along one axis, and at a capsule per edge.
  constexpr float Vector3::*kAxes[] = {&Vector3::X, &Vector3::Y, &Vector3::Z};
  for (int i = 0; i < 3; i++) {
    Solid grown = *this;
    grown.HalfSize.*kAxes[i] += radius;
    KeepNearer(nearest, grown.Cast(origin, direction));
    for (int edge = 0; edge < 4; edge++) {
      Vector3 end = HalfSize;
      if (edge & 1) end.*kAxes[(i + 1) % 3] *= -1;
      if (edge & 2) end.*kAxes[(i + 2) % 3] *= -1;
      Vector3 start = end;
      start.*kAxes[i] *= -1;
      KeepNearer(nearest, Around(Space * start, Space * end, radius).Cast(origin, direction));
    }
  }
  return nearest;
}

bool Solid::TouchesSphere(const Vector3& center, float radius) const {
  const Vector3 gap = OutOfBox(ToLocal(center - Space.Origin), HalfSize);
  const float reach = radius + Radius;
  return Dot(gap, gap) <= reach * reach;
}

bool Solid::TouchesBox(const Vector3& center, const Vector3& half_size) const {
  const Vector3 offset = Space.Origin - center;
  return Radius > 0 ? CapsuleTouchesBox(offset, half_size) : BoxTouchesBox(offset, half_size);
}

bool Solid::BoxTouchesBox(const Vector3& offset, const Vector3& half_size) const {
  // Only the axes of both boxes and the cross products of each pair can separate the boxes.
  const auto parts = [&](const Vector3& axis) {
    return std::abs(Dot(offset, axis)) >
           Dot(half_size, Abs(axis)) + Dot(HalfSize, Abs(ToLocal(axis)));
  };
  for (const Vector3& world_axis : {Vector3::Right(), Vector3::Up(), Vector3::Forward()}) {
    if (parts(world_axis)) return false;
    for (const Vector3& own_axis : {Space.AxisX, Space.AxisY, Space.AxisZ}) {
      if (parts(own_axis) || parts(Cross(world_axis, own_axis))) return false;
    }
  }
  return true;
}

bool Solid::CapsuleTouchesBox(const Vector3& offset, const Vector3& half_size) const {
  // Along the capsule's segment, the squared distance from the box is convex. Its slope is linear
  // between the points at which the segment crosses a plane of the box, so these points narrow down
  // the stretch with the minimum.
  const Vector3& axis = Space.AxisY;
  const auto out_at = [&](float y) { return OutOfBox(offset + axis * y, half_size); };
  const auto slope_at = [&](float y) { return Dot(out_at(y), axis); };
  float low = -HalfSize.Y;
  float high = HalfSize.Y;
  for (float Vector3::*side : {&Vector3::X, &Vector3::Y, &Vector3::Z}) {
    for (const float plane : {-half_size.*side, half_size.*side}) {
      const float y = (plane - offset.*side) / axis.*side;
      if (y > low && y < high) (slope_at(y) > 0 ? high : low) = y;
    }
  }
  const float fall = -slope_at(low);
  const float rise = slope_at(high);
  float nearest = low;
  if (fall > 0) nearest = rise > 0 ? low + (high - low) * (fall / (fall + rise)) : high;
  const Vector3 gap = out_at(nearest);
  return Dot(gap, gap) <= Radius * Radius;
}

}  // namespace Pellix::inline Platform
