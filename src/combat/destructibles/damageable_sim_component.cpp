#include "combat/destructibles/damageable_sim_component.h"

#include <algorithm>

#include "camera_input/camera_layer.h"
#include "combat/destructibles/damageable_piece_component.h"
#include "content/content_database.h"
#include "content/schema/world_sheets.h"
#include "core/logging/debug.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/entity_asset_manager.h"
#include "entities/entity_ref.h"
#include "entities/map/collider_sim_loader.h"
#include "entities/movement/location.h"
#include "entities/presence.h"
#include "entities/state_hash.h"
#include "entities/system_manager.h"
#include "platform/shapes/collider.h"

namespace Vantor {

DamageableSimPiece::DamageableSimPiece(Entity& root, std::string_view uid,
                                       std::span<const ColliderData> colliders)
    : uid_(uid), entity_(&Service::GetAssetManager().CreateEntity()) {
  using Columns = DamageablePieceDataColumnId;
  const ContentDatabase& content = Service::GetContentDatabase();
  const Row& row = content.GetRow(SheetId::DamageablePieceData, uid);
  const Ref<SceneObject>& root_object = root.Get<LocationSimComponent>()->GetSimObject();
  Entity& entity = *entity_.Get();
  entity.Attach<DamageablePieceComponent>().RootEntity = &root;

  const std::string_view prefix = row.GetString(Columns::ColliderPrefix, "");
  for (const ColliderData& data : colliders) {
    if (!prefix.empty() && data.Name.find(prefix) != std::string_view::npos) {
      CreateCollider(*root_object, data);
    }
  }
  auto& location = entity.Attach<LocationSimComponent>();
  location.MoveTo(AverageColliderPosition());
  location.GetSimObject()->SetName(uid);
  location.GetSimObject()->SetParent(root_object);

  if (const auto health_uid = row.GetString(Columns::HealthComponentDataUid, "");
      !health_uid.empty()) {
    entity.Attach<DamageableHealthSimComponent>().SetMaxHealthFormula(
        content.GetString(health_uid, HealthComponentDataColumnId::HealthFormula, ""));
    auto& health = *entity.Get<HealthSimComponent>();
    health.ComputeMaxHealth();
    health.SetCurrentHealth(health.GetMaxHealth());
    Service::GetSim().GetSimSystems().AddEntity(SystemId::HealthSim, entity);
  }
  EntityTagUtils::AddTag(entity, PIECE_TAG);
}

void DamageableSimPiece::CreateCollider(SceneObject& root, const ColliderData& data) {
  SceneObject& object = *collider_objects_.emplace_back(root.AddChild(data.Name));
  object.SetLocalPosition(data.Center);
  object.SetLocalEulerAngles(data.Rotation);
  object.SetLayer(CameraLayer::GetSimLayer());
  object.Add<EntityRef>(entity_.Get());
  ColliderSimLoader::AddShape(object, data);
}

Vector3 DamageableSimPiece::AverageColliderPosition() const {
  Vector3 sum;
  for (const Ref<SceneObject>& object : collider_objects_) sum += object->GetPosition();
  return sum / static_cast<float>(std::max<size_t>(collider_objects_.size(), 1));
}

void DamageableSimPiece::SetCollidersEnabled(bool is_enabled) {
  are_colliders_enabled_ = is_enabled;
  for (const Ref<SceneObject>& object : collider_objects_) {
    if (const Ref<Collider> collider = object->Get<Collider>()) collider->SetEnabled(is_enabled);
  }
}

void DamageableSimPiece::Destroy() {
  is_destroyed_ = true;
  for (const Ref<SceneObject>& object : collider_objects_) object->SetActive(false);
}

void DamageableSimPiece::TearDown() {
  for (const Ref<SceneObject>& object : collider_objects_) Pellix::Destroy(object);
  collider_objects_.clear();
  if (!entity_) return;
  Service::GetSim().GetSimSystems().RemoveEntity(SystemId::HealthSim, *entity_.Get());
  Service::GetAssetManager().DestroyEntity(*entity_.Get());
}

void DamageableSimPiece::AddState(StateHash& hash) const {
  hash.Add(uid_, entity_, are_colliders_enabled_, is_destroyed_);
}

void DamageableSimComponent::Initialize(std::string_view asset_name, std::string_view object_name,
                                        std::span<const std::string_view> piece_uids) {
  const std::vector<ColliderData> colliders = ColliderSimLoader::ReadColliders(asset_name);
  if (colliders.empty()) {
    Debug::LogError("[DamageableSimComponent::Initialize] Damageable has no associated colliders.");
    return;
  }
  root_object_name_ = object_name;
  for (const std::string_view uid : piece_uids) {
    pieces_.emplace_back(*GetAttachedEntity(), uid, colliders);
  }
  for (const DamageableSimPiece& piece : pieces_) LinkToSupport(piece);
}

void DamageableSimComponent::LinkToSupport(const DamageableSimPiece& piece) const {
  const auto get_support = [](Entity* entity) -> EntityHandle& {
    return entity->Get<DamageablePieceComponent>()->Support;
  };
  Entity* support = FindPiece(Service::GetContentDatabase().GetString(
      piece.GetUid(), DamageablePieceDataColumnId::SupportedPieceUid, ""));
  for (Entity* below = support; below; below = get_support(below).Get()) {
    if (below != piece.GetEntity()) continue;
    Debug::LogErrorFormat("The piece {0} would in the end support itself", piece.GetUid());
    return;
  }
  get_support(piece.GetEntity()) = support;
}

void DamageableSimComponent::DestroyPiece(Entity& piece) {
  const auto found = std::ranges::find(pieces_, &piece, &DamageableSimPiece::GetEntity);
  if (found == pieces_.end()) return;
  const Presence presence(*this);
  SendSimEvent(EventId::DamageablePieceDestroyed,
               DamageablePieceDestroyedData(&piece, GetAttachedEntity()));
  // The code that handles the event may have destroyed this component, and with it the piece.
  if (presence) found->Destroy();
}

void DamageableSimComponent::SetCollidersEnabled(bool is_enabled) {
  for (DamageableSimPiece& piece : pieces_) piece.SetCollidersEnabled(is_enabled);
}

Entity* DamageableSimComponent::FindPiece(std::string_view uid) const {
  const auto found = std::ranges::find(pieces_, uid, &DamageableSimPiece::GetUid);
  return !uid.empty() && found != pieces_.end() ? found->GetEntity() : nullptr;
}

std::vector<Entity*> DamageableSimComponent::GetAllPieces() const {
  std::vector<Entity*> entities;
  for (const DamageableSimPiece& piece : pieces_) entities.push_back(piece.GetEntity());
  return entities;
}

void DamageableSimComponent::AddState(StateHash& hash) const {
  hash.Add(root_object_name_, pieces_);
}

void DamageableSimComponent::OnDetached(Entity&) {
  for (DamageableSimPiece& piece : pieces_) piece.TearDown();
  pieces_.clear();
  root_object_name_.clear();
}

DamageableSimController::DamageableSimController() {
  events_.OnSim(EventId::DamageableDestroyed, [](Entity& entity) {
    const auto* piece = entity.Get<DamageablePieceComponent>();
    auto* object = piece ? piece->RootEntity.Find<DamageableSimComponent>() : nullptr;
    if (object) object->DestroyPiece(entity);
  });
}

}  // namespace Vantor
