#include "platform/shapes/triangle.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace Pellix::inline Platform {

namespace {

std::array<std::pair<Vector3, Vector3>, 3> GetEdges(const Triangle& t) {
  return {{{t.A, t.B}, {t.B, t.C}, {t.C, t.A}}};
}

/// Whether the infinite line goes through the triangle. Adjacent triangles get the same rounding
/// for their common edge, so that no line slips through between them.
bool IsPierced(const Triangle& triangle, const Vector3& point, const Vector3& direction) {
  bool passes_left = false, passes_right = false;
  for (const auto& [from, to] : GetEdges(triangle)) {
    const float side = Dot(Cross(from - point, to - point), direction);
    passes_left |= side < 0;
    passes_right |= side > 0;
  }
  return !(passes_left && passes_right);
}

}  // namespace

Vector3 Triangle::GetNormal() const {
  const Vector3 across = Cross(B - A, C - A);
  const float length = Length(across);
  return length > 0 && std::isfinite(length) ? across / length : Vector3();
}

std::optional<Impact> Triangle::CastSphere(const Vector3& origin, const Vector3& direction,
                                           float radius) const {
  Vector3 normal = GetNormal();
  if (Dot(normal, direction) > 0) normal = -normal;
  // The point of the sphere that would meet the face.
  const Vector3 front = origin - normal * radius;
  const float height = Dot(front - A, normal);
  const float approach = -Dot(normal, direction);
  if (approach > 0 && height >= 0 && IsPierced(*this, front, direction)) {
    return Impact{height / approach, normal};
  }
  std::optional<Impact> nearest;
  if (radius == 0) return nearest;
  for (const auto& [from, to] : GetEdges(*this)) {
    KeepNearer(nearest, Solid::Around(from, to, radius).Cast(origin, direction));
  }
  return nearest;
}

bool Triangle::TouchesSphere(const Vector3& center, float radius) const {
  const Vector3 normal = GetNormal();
  if (IsPierced(*this, center, normal)) return std::abs(Dot(center - A, normal)) <= radius;
  return std::ranges::any_of(GetEdges(*this), [&](const auto& edge) {
    return Solid::Around(edge.first, edge.second, 0).TouchesSphere(center, radius);
  });
}

bool Triangle::TouchesBox(const Vector3& center, const Vector3& half_size) const {
  // Only the normals of triangle and box, and the cross products of their edges, can separate them.
  const auto parts = [&](const Vector3& axis) {
    const auto [low, high] =
        std::minmax({Dot(A - center, axis), Dot(B - center, axis), Dot(C - center, axis)});
    const float reach = Dot(half_size, {std::abs(axis.X), std::abs(axis.Y), std::abs(axis.Z)});
    return low > reach || high < -reach;
  };
  for (const Vector3& axis : {Vector3::Right(), Vector3::Up(), Vector3::Forward()}) {
    if (parts(axis)) return false;
    for (const auto& [from, to] : GetEdges(*this)) {
      if (parts(Cross(axis, to - from))) return false;
    }
  }
  return !parts(GetNormal());
}

}  // namespace Pellix::inline Platform
