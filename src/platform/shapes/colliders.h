#pragma once

#include <span>
#include <vector>

#include "platform/shapes/collider.h"

namespace Pellix::inline Platform {

/// A collider of the 3D world.
class SolidCollider : public Collider {
 public:
  const Vector3& GetCenter() const { return center_; }
  void SetCenter(const Vector3& center) { Set(center_, center); }

  /// The shape in the world, as it was placed last.
  const Solid& GetSolid() const { return solid_; }
  std::optional<Impact> Cast(const Vector3& origin, const Vector3& direction) const final {
    return solid_.Cast(origin, direction);
  }

 protected:
  template <class T>
  void Set(T& field, const T& value) {
    field = value;
    MarkChanged();
  }

 private:
  ColliderSet& GetSet() const final;
  std::optional<WorldBox> Place(const Transform& transform) final;
  /// The shape in a space of its own. `scale` is how long the object's axes are in the world.
  virtual Solid ScaledBy(const Vector3& scale) const = 0;

  Vector3 center_;
  Solid solid_;
};

class BoxCollider final : public CopyableComponent<BoxCollider, SolidCollider> {
 public:
  /// From side to side.
  const Vector3& GetSize() const { return size_; }
  void SetSize(const Vector3& size) { Set(size_, size); }

 private:
  Solid ScaledBy(const Vector3& scale) const override;

  Vector3 size_ = Vector3::One();
};

/// Stays round: the longest axis of its object scales it.
class SphereCollider final : public CopyableComponent<SphereCollider, SolidCollider> {
 public:
  float GetRadius() const { return radius_; }
  void SetRadius(float radius) { Set(radius_, radius); }

 private:
  Solid ScaledBy(const Vector3& scale) const override;

  float radius_ = 0.5F;
};

/// Upright along the y axis, and as round as a sphere: the longer of the other two scales the
/// radius.
class CapsuleCollider final : public CopyableComponent<CapsuleCollider, SolidCollider> {
 public:
  float GetRadius() const { return radius_; }
  void SetRadius(float radius) { Set(radius_, radius); }
  /// From end to end. One that is not higher than wide is a sphere.
  float GetHeight() const { return height_; }
  void SetHeight(float height) { Set(height_, height); }

 private:
  Solid ScaledBy(const Vector3& scale) const override;

  float radius_ = 0.5F;
  float height_ = 2;
};

/// An area of the x-z plane, seen from above: heights do not count.
class PolygonCollider2D final : public CopyableComponent<PolygonCollider2D, Collider> {
 public:
  /// The corners, as x and z, in either direction around the area.
  std::span<const Vector2> GetPath() const { return path_; }
  void SetPath(std::span<const Vector2> path);

  /// At distance 0 when the ray starts inside.
  std::optional<Impact> Cast(const Vector3& origin, const Vector3& direction) const override;

 private:
  ColliderSet& GetSet() const override;
  std::optional<WorldBox> Place(const Transform& transform) override;

  std::vector<Vector2> path_;
  /// The path in the world, at height 0.
  std::vector<Vector3> corners_;
};

}  // namespace Pellix::inline Platform
