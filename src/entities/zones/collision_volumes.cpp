/*
 * Builds volumes from content rows and answers two questions about them. `IsInside` tests a point
 * against the shape itself, while `FindColliders` searches for colliders; cylinders and prisms
 * search an enclosing box there, so their results are only candidates. A volume is created at an
 * origin and later moved by `UpdatePosition` or `Place`, which change the fields that both queries
 * read.
 */
#include "entities/zones/collision_volumes.h"

#include <vector>

#include "content/content_database.h"
#include "content/schema/world_sheets.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/utils/math_utils.h"
#include "core/utils/string_utils.h"
#include "platform/math/quaternion.h"
#include "platform/shapes/shapes.h"

namespace Vantor {
namespace {

std::unique_ptr<ICollisionVolume> CreatePrism(const Row& row, const Vector3& origin, float angle) {
  const std::span<const float> numbers = row.GetFloatArray(VolumesColumnId::PolygonVerts);
  // The numbers are pairs of x and z relative to the origin: 6 make a triangle, the smallest
  // outline, while 4 or 7 throw.
  if (numbers.size() < 6 || numbers.size() % 2 != 0) {
    throw Exception(
        Format("Creating the prism {0} failed, vert input is wrong", std::string(row.GetUid())));
  }
  // The prism gets corners that are already turned, so a later `Place` adds to this rotation:
  // created at 90 degrees and placed with 30, it stands at 120.
  const Quaternion turn = Quaternion::FromAxis(angle, Vector3::Up());
  std::vector<Vector3> corners;
  for (size_t i = 0; i < numbers.size(); i += 2) {
    corners.push_back(origin + turn * Vector3{numbers[i], 0, numbers[i + 1]});
  }
  return std::make_unique<CollisionPrism>(origin, row.GetFloat(VolumesColumnId::Height), corners);
}

}  // namespace

bool CollisionSphere::IsInside(const Vector3& position) const {
  return Length(position - center_) <= radius_;
}

int CollisionSphere::FindColliders(uint32_t layer_mask, std::span<Ref<Collider>> colliders) const {
  return Shapes::FindInSphere(center_, radius_, layer_mask, colliders);
}

bool CollisionCylinder::IsInside(const Vector3& position) const {
  const Vector3 offset = position - origin_;
  return Length(Vector2{offset.X, offset.Z}) <= radius_ &&
         MathUtils::IsWithin(position.Y, origin_.Y, origin_.Y + height_);
}

int CollisionCylinder::FindColliders(uint32_t layer_mask,
                                     std::span<Ref<Collider>> colliders) const {
  const float half_height = height_ / 2;
  // The box encloses the cylinder: with a height of 3, its centre lies 1.5 above the origin. Its
  // corners reach about 1.41 radii from the axis, so it also covers space outside.
  return Shapes::FindInBox(origin_ + Vector3::Up() * half_height, {radius_, half_height, radius_},
                           layer_mask, colliders);
}

CollisionPrism::CollisionPrism(const Vector3& origin, float height,
                               std::span<const Vector3> corners)
    : origin_(origin), height_(height), outline_(corners) {
  for (const Vector3& corner : corners) offsets_.push_back(corner - origin);
}

void CollisionPrism::Place(const Vector3& origin, float angle) {
  const Quaternion turn = Quaternion::FromAxis(angle, Vector3::Up());
  // Starts from the stored offsets rather than the current corners, so that repeated calls don't
  // add up their angles or rounding errors.
  outline_.MoveVertices([&](size_t i) { return origin + turn * offsets_[i]; });
  origin_ = origin;
}

void CollisionPrism::UpdatePosition(const Vector3& position) {
  // `==` ignores tiny moves, whose rounding errors would add up in the corners.
  if (position == origin_) return;
  // Shifting by the difference keeps the rotation from `Place`. It needs the old origin, so
  // `origin_` changes last.
  outline_.Move(position - origin_);
  origin_ = position;
}

bool CollisionPrism::IsInside(const Vector3& position) const {
  const float half_height = height_ / 2;
  return outline_.IsPointInside(position) &&
         MathUtils::IsWithin(position.Y, origin_.Y - half_height, origin_.Y + half_height);
}

int CollisionPrism::FindColliders(uint32_t layer_mask, std::span<Ref<Collider>> colliders) const {
  const Rect& bounds = outline_.GetAABB();
  const Vector3 half_size = Vector3{bounds.Width, height_, bounds.Height} / 2;
  // The rectangle's Y and Height hold world z. For X 2, Y 6, Width 4, Height 8 and a prism height
  // of 3, the half size is (2, 1.5, 4) and the centre has x 4 and z 10.
  const Vector3 center = {bounds.X + half_size.X, origin_.Y, bounds.Y + half_size.Z};
  return Shapes::FindInBox(center, half_size, layer_mask, colliders);
}

std::unique_ptr<ICollisionVolume> CollisionVolumeFactory::CreateCollisionVolume(
    std::string_view volume_id, const Vector3& origin, float angle) {
  using Columns = VolumesColumnId;
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::Volumes, volume_id);
  const auto type = StringUtils::ParseEnum<VolumeType>(row.GetString(Columns::VolumeType, ""));
  const float radius = row.GetFloat(Columns::Radius);
  switch (type) {
    case VolumeType::Prism:
      return CreatePrism(row, origin, angle);
    case VolumeType::Sphere:
      return std::make_unique<CollisionSphere>(origin, radius);
    case VolumeType::Cylinder:
      return std::make_unique<CollisionCylinder>(origin, row.GetFloat(Columns::Height), radius);
    case VolumeType::Unknown:
      break;
  }
  Debug::LogErrorFormat("Volume type {0} not implemented", EnumTable<VolumeType>::GetName(type));
  return nullptr;
}

}  // namespace Vantor
