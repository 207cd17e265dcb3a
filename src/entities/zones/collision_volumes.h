#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>

#include "core/utils/polygon.h"
#include "core/vantor.h"
#include "platform/scenes/object.h"
#include "platform/scenes/ref.h"

namespace Pellix::inline Platform {
class Collider;
}

namespace Vantor {

/// A shape for finding what is inside. Its surface counts as inside, except for some sides of
/// prisms.
class ICollisionVolume : public Object {
 public:
  virtual void UpdatePosition(const Vector3& position) = 0;
  /// Like `UpdatePosition`, but also rotates the volume about the vertical: by `angle` degrees from
  /// its original rotation.
  virtual void Place(const Vector3& origin, float /*angle*/) { UpdatePosition(origin); }
  virtual bool IsInside(const Vector3& position) const = 0;

  /// Whether an entity is found if one of its colliders is inside. Otherwise it must stand inside.
  virtual bool CountsColliders() const { return false; }
  /// Writes the colliders that may be inside, as far as they fit. Returns how many it wrote.
  virtual int FindColliders(uint32_t layer_mask, std::span<Ref<Collider>> colliders) const = 0;
};

class CollisionSphere final : public ICollisionVolume {
 public:
  CollisionSphere(const Vector3& center, float radius) : center_(center), radius_(radius) {}

  void UpdatePosition(const Vector3& position) override { center_ = position; }
  bool IsInside(const Vector3& position) const override;
  void SetRadius(float radius) { radius_ = radius; }
  bool CountsColliders() const override { return true; }
  int FindColliders(uint32_t layer_mask, std::span<Ref<Collider>> colliders) const override;

 private:
  Vector3 center_;
  float radius_;
};

/// An upright cylinder.
class CollisionCylinder final : public ICollisionVolume {
 public:
  /// `origin`: the centre of the bottom.
  CollisionCylinder(const Vector3& origin, float height, float radius)
      : origin_(origin), height_(height), radius_(radius) {}

  void UpdatePosition(const Vector3& position) override { origin_ = position; }
  bool IsInside(const Vector3& position) const override;
  int FindColliders(uint32_t layer_mask, std::span<Ref<Collider>> colliders) const override;

 private:
  Vector3 origin_;
  float height_;
  float radius_;
};

/// An upright prism over an outline on the ground. Its origin is at half of its height.
class CollisionPrism final : public ICollisionVolume {
 public:
  /// `corners`: in the world; only x and z count. Throws when there are none.
  CollisionPrism(const Vector3& origin, float height, std::span<const Vector3> corners);

  void UpdatePosition(const Vector3& position) override;
  void Place(const Vector3& origin, float angle) override;
  bool IsInside(const Vector3& position) const override;
  int FindColliders(uint32_t layer_mask, std::span<Ref<Collider>> colliders) const override;

 private:
  Vector3 origin_;
  float height_;
  Polygon outline_;
  /// Offsets from the origin to the corners, unrotated.
  std::vector<Vector3> offsets_;
};

class CollisionVolumeFactory {
 public:
  /// Creates the volume of a row of the sheet `Volumes`. `angle` turns a prism about the vertical,
  /// in degrees. Null, with an error in the log, for an invalid type; throws if a prism's corners
  /// are invalid.
  static std::unique_ptr<ICollisionVolume> CreateCollisionVolume(std::string_view volume_id,
                                                                 const Vector3& origin,
                                                                 float angle);
};

}  // namespace Vantor
