/*
 * Builds and applies matrices that are stored as columns, so a point is multiplied from the right
 * and the rightmost matrix acts first.
 */
#include "platform/rendering/matrix4.h"

#include "platform/math/trigonometry.h"

namespace Pellix::inline Platform {

Matrix4 Matrix4::Perspective(float field_of_view, float aspect, float near, float far) {
  const float half_angle = field_of_view / 2 * RADIANS_PER_DEGREE;
  // The cotangent of half the angle: 90 degrees give 1, less gives more and so enlarges the
  // picture.
  const float y = Cos(half_angle) / Sin(half_angle);
  const float depth = far - near;
  // The third column copies z into w, and dividing by it makes far things small. With planes at 1
  // and 3, z becomes 2z - 3: -1 / 1 = -1 at the near plane, 3 / 3 = 1 at the far one.
  return {{{y / aspect, 0, 0, 0},
           {0, y, 0, 0},
           {0, 0, (far + near) / depth, 1},
           {0, 0, -2 * far * near / depth, 0}}};
}

Matrix4 Matrix4::Orthographic(float half_width, float half_height, float near, float far) {
  const float depth = far - near;
  return {{{1 / half_width, 0, 0, 0},
           {0, 1 / half_height, 0, 0},
           {0, 0, 2 / depth, 0},
           {0, 0, -(far + near) / depth, 1}}};
}

Matrix4 Matrix4::View(const Vector3& position, const Quaternion& rotation) {
  const Quaternion inverse = rotation.Inverse();
  // The columns are the world's axes and origin as seen from the object.
  const Vector3 x = inverse * Vector3::Right();
  const Vector3 y = inverse * Vector3::Up();
  const Vector3 z = inverse * Vector3::Forward();
  const Vector3 origin = inverse * -position;
  return {{{x.X, x.Y, x.Z, 0},
           {y.X, y.Y, y.Z, 0},
           {z.X, z.Y, z.Z, 0},
           {origin.X, origin.Y, origin.Z, 1}}};
}

Vector4 Matrix4::operator*(const Vector4& v) const {
  const auto row = [&](float Vector4::*part) {
    return Columns[0].*part * v.X + Columns[1].*part * v.Y + Columns[2].*part * v.Z +
           Columns[3].*part * v.W;
  };
  return {row(&Vector4::X), row(&Vector4::Y), row(&Vector4::Z), row(&Vector4::W)};
}

Matrix4 Matrix4::operator*(const Matrix4& inner) const {
  return {{*this * inner.Columns[0], *this * inner.Columns[1], *this * inner.Columns[2],
           *this * inner.Columns[3]}};
}

}  // namespace Pellix::inline Platform
