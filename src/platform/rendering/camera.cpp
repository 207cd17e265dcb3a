/*
 * Describes a camera's view as matrices, and converts points between the world, the viewport (0 to
 * 1 across the view) and pixels. The conversions don't use the matrices: they share `GetHalfView`,
 * which gives half the view's size at a distance, and the scene object's position and rotation. In
 * viewport and pixel points, Z is the distance along the viewing direction, in world units.
 */
#include "platform/rendering/camera.h"

#include "platform/math/trigonometry.h"
#include "platform/rendering/drawing.h"
#include "platform/rendering/screen.h"
#include "platform/scenes/scene_object.h"

namespace Pellix::inline Platform {

void Camera::OnEnable() { Drawing::AddCamera(*this); }
void Camera::OnDisable() { Drawing::RemoveCamera(*this); }
void Camera::Render() { Drawing::DrawCamera(*this); }

int Camera::GetPixelWidth() const { return target_ ? target_->GetWidth() : Screen::GetWidth(); }
int Camera::GetPixelHeight() const { return target_ ? target_->GetHeight() : Screen::GetHeight(); }

float Camera::GetAspect() const {
  // A value above 0 overrides the shape of the target or screen.
  if (aspect_ > 0) return aspect_;
  return static_cast<float>(GetPixelWidth()) / static_cast<float>(GetPixelHeight());
}

Matrix4 Camera::GetProjection() const {
  if (!is_orthographic_) return Matrix4::Perspective(field_of_view_, GetAspect(), near_, far_);
  return Matrix4::Orthographic(orthographic_size_ * GetAspect(), orthographic_size_, near_, far_);
}

Matrix4 Camera::GetViewProjection() const {
  const Ref<SceneObject> object = GetObject();
  return GetProjection() * Matrix4::View(object->GetPosition(), object->GetRotation());
}

Vector2 Camera::GetHalfView(float distance) const {
  float height = orthographic_size_;
  if (!is_orthographic_) {
    // Half the height is the distance times the tangent of half the angle. With 90 degrees, a
    // distance of 10 and an aspect of 2, the result is 20 by 10.
    const float half_angle = field_of_view_ / 2 * RADIANS_PER_DEGREE;
    height = distance * Sin(half_angle) / Cos(half_angle);
  }
  return {height * GetAspect(), height};
}

Vector3 Camera::ViewportToWorldPoint(const Vector3& point) const {
  const Vector2 half = GetHalfView(point.Z);
  const Ref<SceneObject> object = GetObject();
  return object->GetPosition() + object->GetRotation() * Vector3{(point.X * 2 - 1) * half.X,
                                                                 (point.Y * 2 - 1) * half.Y,
                                                                 point.Z};
}

Vector3 Camera::WorldToViewportPoint(const Vector3& point) const {
  const Ref<SceneObject> object = GetObject();
  const Vector3 seen = object->GetRotation().Inverse() * (point - object->GetPosition());
  const Vector2 half = GetHalfView(seen.Z);
  // A point at or beside the camera has no place on the screen; the middle is as good as any.
  if (half.X == 0 || half.Y == 0) return {0.5F, 0.5F, seen.Z};
  // Behind a perspective camera `half` is negative, which mirrors X and Y, so callers must check
  // that Z is positive.
  return {(seen.X / half.X + 1) / 2, (seen.Y / half.Y + 1) / 2, seen.Z};
}

Vector3 Camera::WorldToScreenPoint(const Vector3& point) const {
  const Vector3 seen = WorldToViewportPoint(point);
  return {seen.X * static_cast<float>(GetPixelWidth()),
          seen.Y * static_cast<float>(GetPixelHeight()), seen.Z};
}

Vector3 Camera::ScreenToWorldPoint(const Vector3& pixel) const {
  return ViewportToWorldPoint({pixel.X / static_cast<float>(GetPixelWidth()),
                               pixel.Y / static_cast<float>(GetPixelHeight()), pixel.Z});
}

Ray Camera::ScreenPointToRay(const Vector3& pixel) const {
  // The ray starts on the near plane, not at the camera's position. This also suits orthographic
  // cameras, where both points differ only in depth and the rays of different pixels are parallel.
  const Vector3 near = ScreenToWorldPoint({pixel.X, pixel.Y, near_});
  const Vector3 far = ScreenToWorldPoint({pixel.X, pixel.Y, far_});
  return {near, Normalized(far - near)};
}

}  // namespace Pellix::inline Platform
