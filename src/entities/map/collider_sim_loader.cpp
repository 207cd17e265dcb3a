/*
 * Turns a content row of parallel lists into colliders: the entries with the same index in the
 * lists of names, types, centres, rotations and sizes describe one shape. `LoadCollider` reads the
 * row, makes an entity for each shape, places the entity's simulation object relative to the
 * asset's root, and leaves the name and the collider itself to `AddShape`.
 */
#include "entities/map/collider_sim_loader.h"

#include <algorithm>

#include "camera_input/camera_layer.h"
#include "content/content_database.h"
#include "content/schema/shape_sheets.h"
#include "core/logging/debug.h"
#include "entities/entity_asset_manager.h"
#include "entities/entity_ref.h"
#include "entities/movement/location.h"
#include "entities/zones/map_colliders.h"
#include "game/game_service.h"
#include "platform/shapes/colliders.h"

namespace Vantor {
namespace {

/// A vector from three lists of coordinates. Empty if a coordinate is missing or not finite.
std::optional<Vector3> ReadEntry(const Row& row, size_t index, Column x, Column y, Column z) {
  const auto xs = row.GetFloatArray(x), ys = row.GetFloatArray(y), zs = row.GetFloatArray(z);
  // The shortest list decides: with 3, 3 and 2 coordinates, index 2 counts as missing although x
  // and y have a value.
  if (index >= std::min({xs.size(), ys.size(), zs.size()})) return std::nullopt;
  const Vector3 entry = {xs[index], ys[index], zs[index]};
  return IsFinite(entry) ? std::optional(entry) : std::nullopt;
}

}  // namespace

std::vector<ColliderData> ColliderSimLoader::ReadColliders(std::string_view asset_name) {
  using Columns = CollidersColumnId;
  const Row& row =
      GameService::Get().AssetSimContentDatabase->GetRow(SimDataSheetId::Colliders, asset_name);
  const auto names = row.GetStringArray(Columns::Name);
  const auto types = row.GetIntArray(Columns::Type);
  std::vector<ColliderData> colliders;
  // The list of types sets the number of colliders. A type without a name is skipped with a
  // warning, while surplus names are ignored.
  for (size_t i = 0; i < types.size(); i++) {
    const auto center = ReadEntry(row, i, Columns::CenterX, Columns::CenterY, Columns::CenterZ);
    const auto rotation =
        ReadEntry(row, i, Columns::RotationX, Columns::RotationY, Columns::RotationZ);
    const auto size = ReadEntry(row, i, Columns::SizeX, Columns::SizeY, Columns::SizeZ);
    if (i < names.size() && center && rotation && size) {
      // The cast accepts numbers outside the enum; `AddShape` deals with them.
      colliders.push_back({names[i], ColliderData::Shape{types[i]}, *center, *rotation, *size});
    } else {
      Debug::LogWarningFormat("Collider {0} of {1} is left out: it lacks a value", i, asset_name);
    }
  }
  return colliders;
}

void ColliderSimLoader::AddShape(SceneObject& object, const ColliderData& data) {
  object.SetName(data.Name);
  // Sizes are full extents, so a capsule of size (1, 2, 1) gets the radius 0.5 and the height 2.
  const float radius = data.Size.X * 0.5F;
  switch (data.Type) {
    case ColliderData::Shape::Box:
      return object.Add<BoxCollider>()->SetSize(data.Size);
    case ColliderData::Shape::Sphere:
      return object.Add<SphereCollider>()->SetRadius(radius);
    case ColliderData::Shape::Capsule: {
      const Ref<CapsuleCollider> capsule = object.Add<CapsuleCollider>();
      capsule->SetRadius(radius);
      return capsule->SetHeight(data.Size.Y);
    }
  }
  // Reached only for a number outside the enum, since each case returns. The object then stays
  // without a collider, and its name shows it.
  Debug::LogErrorFormat("Unsupported collider type for {0}", data.Name);
  object.SetName(object.GetName() + std::string(DEGENERATE_OBJ_SUFFIX));
}

void ColliderSimLoader::LoadCollider(std::string_view asset_name, const Vector3& root_position,
                                     const Vector3& root_rotation, ColliderManager& manager) {
  const Quaternion root_turn = Quaternion::FromEuler(root_rotation);
  for (const ColliderData& data : ReadColliders(asset_name)) {
    Entity& entity = Service::GetAssetManager().CreateEntity();
    manager.Add(entity);
    // Attaching creates the simulation object, so this must come before `GetSimObject`.
    auto& location = entity.Attach<LocationSimComponent>();
    // The centre is turned about the root before the root's position is added. With the root at
    // (10, 0, 0), turned by 180 degrees about y, the centre (1, 0, 0) ends up at (9, 0, 0).
    location.MoveTo(root_position + root_turn * data.Center);
    SceneObject& object = *location.GetSimObject();
    object.Add<EntityRef>(&entity);
    object.SetLayer(CameraLayer::STATICENVIRONMENT);
    // The shape's own rotation applies first, then that of the asset; swapping the factors would
    // give another result.
    object.SetRotation(root_turn * Quaternion::FromEuler(data.Rotation));
    AddShape(object, data);
  }
}

}  // namespace Vantor
