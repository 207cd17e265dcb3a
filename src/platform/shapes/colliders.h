#pragma once

#include "platform/shapes/collider.h"

namespace Pellix::inline Platform {

/// A collider of the 3D world. Its tests behave like those of `Solid`.
class Collider3D : public Collider {
 public:
  virtual std::optional<Impact> CastSphere(const Vector3& origin, const Vector3& direction,
                                           float radius) const = 0;
  virtual bool TouchesSphere(const Vector3& center, float radius) const = 0;
  virtual bool TouchesBox(const Vector3& center, const Vector3& half_size) const = 0;

 private:
  ColliderSet& GetSet() const final;
};

/// A 3D collider that is a box, a sphere or a capsule.
class SolidCollider : public Collider3D {
 public:
  const Vector3& GetCenter() const { return center_; }
  void SetCenter(const Vector3& center) { Set(center_, center); }

  std::optional<Impact> Cast(const Vector3& origin, const Vector3& direction) const final {
    return solid_.Cast(origin, direction);
  }
  std::optional<Impact> CastSphere(const Vector3& origin, const Vector3& direction,
                                   float radius) const final {
    return solid_.CastSphere(origin, direction, radius);
  }
  bool TouchesSphere(const Vector3& center, float radius) const final {
    return solid_.TouchesSphere(center, radius);
  }
  bool TouchesBox(const Vector3& center, const Vector3& half_size) const final {
    return solid_.TouchesBox(center, half_size);
  }

 protected:
  template <class T>
  void Set(T& field, const T& value) {
    field = value;
    MarkChanged();
  }

 private:
  std::optional<Bounds> Place(const Transform& transform) final;
  /// The scaled shape around the origin. `scale`: the lengths of the object's axes in the world.
  virtual Solid ScaledBy(const Vector3& scale) const = 0;

  Vector3 center_;
  Solid solid_;
};

class BoxCollider final : public CopyableComponent<BoxCollider, SolidCollider> {
 public:
  /// The full size, not half of it.
  const Vector3& GetSize() const { return size_; }
  void SetSize(const Vector3& size) { Set(size_, size); }

 private:
  Solid ScaledBy(const Vector3& scale) const override;

  Vector3 size_ = Vector3::One();
};

/// Stays round: the longest axis of its object scales the radius.
class SphereCollider final : public CopyableComponent<SphereCollider, SolidCollider> {
 public:
  float GetRadius() const { return radius_; }
  void SetRadius(float radius) { Set(radius_, radius); }

 private:
  Solid ScaledBy(const Vector3& scale) const override;

  float radius_ = 0.5F;
};

/// Stands along the y axis. Stays round: the longer of the other two axes scales the radius.
class CapsuleCollider final : public CopyableComponent<CapsuleCollider, SolidCollider> {
 public:
  float GetRadius() const { return radius_; }
  void SetRadius(float radius) { Set(radius_, radius); }
  /// Includes both caps. If it is at most twice the radius (both scaled), the capsule is a sphere.
  float GetHeight() const { return height_; }
  void SetHeight(float height) { Set(height_, height); }

 private:
  Solid ScaledBy(const Vector3& scale) const override;

  float radius_ = 0.5F;
  float height_ = 2;
};

}  // namespace Pellix::inline Platform
