/*
 * Shows destructible objects that consist of pieces, each with its own health, and hides the
 * pieces as they break. `Initialize` builds a view for each simulated piece and, if the quality
 * settings allow it, draws all of them as one merged mesh. The controller receives damage and
 * destruction events for single pieces and finds the view through the piece's root entity.
 * `IsStanding` is the shared state: it decides which pieces still react and which go into the
 * merged mesh.
 */
#include "presentation/bodies/damageable_view_component.h"

#include <algorithm>
#include <utility>

#include "camera_input/rendering/rendering_manager.h"
#include "combat/destructibles/damageable_piece_component.h"
#include "combat/destructibles/damageable_sim_component.h"
#include "combat/entity_utils.h"
#include "content/content_database.h"
#include "content/schema/world_sheets.h"
#include "core/logging/debug.h"
#include "core/utils/engine_utils.h"
#include "entities/asset_components.h"
#include "entities/characters/model_locator_component.h"
#include "entities/movement/location.h"
#include "game/game_service.h"
#include "game/payloads/combat_payloads.h"
#include "platform/rendering/mesh.h"
#include "platform/rendering/mesh_renderer.h"
#include "presentation/timelines/action_factory.h"

namespace Vantor {
namespace {

std::vector<Ref<MeshRenderer>> FindRenderers(const Ref<SceneObject>& object) {
  std::vector<Ref<MeshRenderer>> renderers;
  if (object) object->FindAll(renderers);
  return renderers;
}

Ref<Mesh> GetShownMesh(const MeshRenderer& renderer) {
  const Ref<MeshFilter> filter = renderer.GetObject()->Get<MeshFilter>();
  return filter ? filter->GetSharedMesh() : nullptr;
}

/// A merged mesh has one material, and ignores the position, rotation and scale of its parts.
bool CanMerge(const MeshRenderer& part, const MeshRenderer& first, const SceneObject& model) {
  const Ref<Mesh> mesh = GetShownMesh(part);
  const SceneObject& object = *part.GetObject();
  // The two points reveal different mismatches. A part that is moved differs at the origin
  // already; one at the same place but scaled by 2 agrees there and differs at (1, 1, 1).
  return mesh && mesh->GetSubMeshCount() == 1 &&
         part.GetSharedMaterial() == first.GetSharedMaterial() &&
         object.ToWorld({}) == model.ToWorld({}) &&
         object.ToWorld(Vector3::One()) == model.ToWorld(Vector3::One());
}

// Null if the entity is null or no piece, or if its root has no such view, so callers can pass any
// entity from an event.
DamageableViewComponent* FindViewOfPiece(const Entity* piece) {
  const auto* part = piece ? piece->Get<DamageablePieceComponent>() : nullptr;
  return part ? part->RootEntity.Find<DamageableViewComponent>() : nullptr;
}

}  // namespace

// Needs the root's model, locators and view location, and must therefore run after those are
// attached. Without the simulation component there are no pieces and nothing happens.
void DamageableViewComponent::Initialize() {
  Entity& entity = *GetAttachedEntity();
  const auto* sim = entity.Get<DamageableSimComponent>();
  if (!sim) return;
  for (const DamageableSimPiece& piece : sim->GetDamageableSimPieceList()) AddPiece(piece);
  const RenderingManager* rendering = GameService::GetView().RenderingManager.Get();
  // A single piece would gain nothing from merging.
  if (pieces_.size() > 1 && rendering && rendering->GetQuality().DamageableBatchingEnabled) {
    InitCompositeMesh(*EntityUtils::GetEntitySceneObject(entity));
  }
}

void DamageableViewComponent::AddPiece(const DamageableSimPiece& piece) {
  Entity* entity = piece.GetEntity();
  if (!entity) return;
  const Entity& root = *GetAttachedEntity();
  const Row& row =
      Service::GetContentDatabase().GetRow(SheetId::DamageablePieceData, piece.GetUid());
  const Ref<SceneObject> object = root.Get<ModelLocatorComponent>()->Get(
      row.GetString(DamageablePieceDataColumnId::LocatorId, ""));
  const auto* health = entity->Get<HealthSimComponent>();
  // The piece is still added after the error. It has nothing to show, and takes the position of
  // the whole object.
  if (!object && health) {
    Debug::LogErrorFormat(
        "[DamageableViewPiece::Error] degenerate damageable piece ({0}). No valid locator = no "
        "health.",
        piece.GetUid());
  }

  EntityAsset asset;
  asset.Name = piece.GetUid();
  asset.Object = object;
  entity->Attach<PrimaryAssetComponent>().SetAsset(std::move(asset));
  entity->Attach<LocationViewComponent>().MoveTo(
      object ? object->GetPosition() : root.Get<LocationViewComponent>()->GetPosition());
  pieces_.push_back({entity, &row, object});
  // A piece that is dead from the start is hidden without its destroyed actions.
  if (health && health->IsDead()) Hide(pieces_.back());
}

void DamageableViewComponent::OnDetached(Entity&) {
  for (const DamageableViewPiece& piece : std::exchange(pieces_, {})) {
    Entity* entity = piece.Entity.Get();
    // A piece's entity may be gone before the root is detached.
    if (!entity) continue;
    entity->Detach<LocationViewComponent>();
    entity->Detach<PrimaryAssetComponent>();
  }
  Pellix::Destroy(std::exchange(composite_, nullptr));
}

void DamageableViewComponent::DamagePiece(Entity& entity) const {
  for (const DamageableViewPiece& piece : pieces_) {
    // A broken piece no longer reacts to damage.
    if (piece.Entity.Get() != &entity || !piece.IsStanding) continue;
    return ActionFactory::TriggerActionListView(
        entity, piece.Data->GetStringArray(DamageablePieceDataColumnId::DamagedActions));
  }
}

void DamageableViewComponent::DestroyPiece(Entity& entity) {
  for (DamageableViewPiece& piece : pieces_) {
    // A second event for the same piece is ignored, so its actions run once.
    if (piece.Entity.Get() != &entity || !piece.IsStanding) continue;
    Hide(piece);
    if (composite_) RebuildCompositeMesh();
    // The actions come last, after the piece is hidden and the mesh rebuilt. Returning at once
    // also means that the loop doesn't touch `pieces_` again, whatever they change.
    return ActionFactory::TriggerActionListView(
        entity, piece.Data->GetStringArray(DamageablePieceDataColumnId::DestroyedActions));
  }
}

/// Leaves the piece's object active, since an inactive one can't play the sound of breaking.
void DamageableViewComponent::Hide(DamageableViewPiece& piece) {
  piece.IsStanding = false;
  for (const Ref<MeshRenderer>& renderer : FindRenderers(piece.ViewObject)) {
    renderer->SetEnabled(false);
  }
}

// Merges everything or nothing: one part with another material leaves all of them drawn
// separately. Pieces without an object contribute no parts.
void DamageableViewComponent::InitCompositeMesh(SceneObject& model) {
  std::vector<Ref<MeshRenderer>> parts;
  for (const DamageableViewPiece& piece : pieces_) {
    if (piece.ViewObject) piece.ViewObject->FindAll(parts);
  }
  const auto can_merge = [&](const Ref<MeshRenderer>& part) {
    return CanMerge(*part, *parts.front(), model);
  };
  // The size is checked first because `can_merge` reads the first part.
  if (parts.size() < 2 || !std::all_of(parts.begin(), parts.end(), can_merge)) return;

  composite_ = EngineUtils::CreateMesh();
  const Ref<SceneObject> whole = model.AddChild("");
  whole->Add<MeshFilter>()->SetSharedMesh(composite_);
  DeepCopyMeshRenderer(*parts.front(), *whole->Add<MeshRenderer>());
  // Only the renderers are switched off. Their mesh filters stay, and each rebuild reads the
  // meshes from them.
  for (const Ref<MeshRenderer>& part : parts) part->SetEnabled(false);
  RebuildCompositeMesh();
}

// Builds the mesh anew from the standing pieces instead of cutting one out: if the second of three
// breaks, the parts of the first and third are combined. `composite_` must exist.
void DamageableViewComponent::RebuildCompositeMesh() const {
  std::vector<CombineEntry> entries;
  for (const DamageableViewPiece& piece : pieces_) {
    if (!piece.IsStanding) continue;
    for (const Ref<MeshRenderer>& part : FindRenderers(piece.ViewObject)) {
      entries.push_back({GetShownMesh(*part)});
    }
  }
  composite_->Combine(entries);
}

DamageableViewController::DamageableViewController() {
  events_.OnClient(EventId::EntityDamaged, [](const EntityDamagedEventInfo& info) {
    // A view is found only for a non-null entity, so `Attacked` can be dereferenced here.
    if (const auto* view = FindViewOfPiece(info.Attacked)) view->DamagePiece(*info.Attacked);
  });
  // Called before scripts, which may remove the whole object.
  events_.OnClient(
      EventId::DamageableDestroyed,
      [](Entity& piece) {
        if (auto* view = FindViewOfPiece(&piece)) view->DestroyPiece(piece);
      },
      EventPriority::BeforeDefault);
}

}  // namespace Vantor
