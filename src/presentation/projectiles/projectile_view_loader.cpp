#include "presentation/projectiles/projectile_view_loader.h"

#include <memory>
#include <set>

#include "camera_input/camera_layer.h"
#include "combat/entity_utils.h"
#include "combat/projectiles/projectile_actions.h"
#include "combat/projectiles/projectile_entity.h"
#include "combat/weapons/target_sim_component.h"
#include "core/logging/debug.h"
#include "core/utils/engine_utils.h"
#include "entities/asset_components.h"
#include "entities/characters/model_locator_component.h"
#include "entities/entity_asset_manager.h"
#include "game/game_service.h"
#include "presentation/projectiles/projectile_view_component.h"
#include "presentation/vfx_attachment.h"
#include "presentation/vfx_manager.h"

namespace Vantor {
namespace {

void PrepareArt(const Ref<SceneObject>& art) {
  VFXManager::ApplyQualitySettings(art);
  EngineUtils::SetLayerRecursively(art, CameraLayer::WORLD,
                                   CameraLayer::WHITELISTED_CHANGEABLE_LAYERS);
  art->SetActive(false);
}

/// Loads the attachments, and the body unless the entity has one, and then launches a waiting shot.
void LoadArt(Entity& entity, const ProjectileInfo& info, ProjectilePreloadInfo::Callback on_done) {
  struct Progress {
    size_t NumLoadsRemain = 0;
    bool IsAllLoaded = true;
    ProjectilePreloadInfo::Callback OnDone;
  };
  const bool needs_body = !entity.Has<PrimaryAssetComponent>();
  // Content may name an attachment twice, but an entity holds each only once.
  const std::set<std::string_view> attachments(info.ProjectileAttachment.begin(),
                                               info.ProjectileAttachment.end());
  const auto progress = std::make_shared<Progress>(
      Progress{attachments.size() + (needs_body ? 1 : 0), true, std::move(on_done)});
  const auto count = [progress](bool is_loaded, Entity& owner) {
    progress->IsAllLoaded &= is_loaded;
    if (--progress->NumLoadsRemain > 0) return;
    auto& view = *owner.Get<ProjectileViewComponent>();
    view.IsLoading = false;
    if (view.IsActive()) view.Launch();
    if (progress->OnDone) progress->OnDone(progress->IsAllLoaded);
  };

  entity.GetOrAttach<ProjectileViewComponent>().IsLoading = true;
  EntityAssetManager& assets = Service::GetAssetManager();
  if (needs_body) {
    assets.LoadAndInstantiatePrimaryAsset(entity, info.ProjectileAssetName,
                                          [count](bool is_loaded, Entity& owner) {
                                            PrepareArt(EntityUtils::GetEntitySceneObject(owner));
                                            count(is_loaded, owner);
                                          });
  }
  for (const std::string_view name : attachments) {
    assets.LoadAndInstantiateSecondaryAsset(
        entity, name, name, [count, name](bool is_loaded, Entity& owner) {
          PrepareArt(owner.Get<SecondaryAssetsComponent>()->GetObject(name));
          count(is_loaded, owner);
        });
  }
}

bool HasArt(const Entity& entity, const ProjectileInfo& info) {
  return entity.Has<PrimaryAssetComponent>() &&
         (info.ProjectileAttachment.empty() || entity.Has<SecondaryAssetsComponent>());
}

/// Empty if the shooter's model lacks the locator.
std::optional<Vector3> FindMuzzle(const ProjectileShot& shot) {
  const auto* locators = shot.Source ? EntityUtils::GetEntityLocators(*shot.Source) : nullptr;
  if (!locators || shot.LocatorName.empty()) return shot.StartPosition;
  const Ref<SceneObject> locator = locators->Get(shot.LocatorName);
  if (!locator) return std::nullopt;
  if (shot.ActionFireId.empty()) return locator->GetPosition();
  return locator->ToWorld(ActionFire::GetProjectileStartPosOffset(shot.ActionFireId));
}

Vector3 GetViewEnd(const ProjectileInfo& info, const ProjectileShot& shot, const Vector3& start) {
  Vector3 end = shot.EndPosition;
  // A shot without a target must still be seen to fly toward the reticle.
  const auto* aim = shot.Source ? shot.Source->Get<TargetSimComponent>() : nullptr;
  const bool is_lobbed = info.MovementType == ProjectileMovementType::Arc ||
                         info.MovementType == ProjectileMovementType::TargetArc;
  if (aim && !shot.Target && !is_lobbed) {
    const Vector3 direction = Normalized(aim->GetAimDirection());
    end = aim->GetAimOrigin() + direction * Dot(end - start, direction);
  }
  if (!info.IsToGround) end.Y += info.OffsetY;
  if (info.OffsetDir > 0) {
    end += Normalized(Vector3{end.X - start.X, 0, end.Z - start.Z}) * info.OffsetDir;
  }
  return end;
}

std::optional<VFXObject> BorrowEffect(const ProjectileShot& shot) {
  auto* effects = shot.Source ? shot.Source->Get<VFXAttachmentComponent>() : nullptr;
  if (!effects || shot.VFXKey.empty()) return std::nullopt;
  const std::optional<VFXObject> vfx = effects->DetachVFX(shot.VFXKey);
  if (!vfx || !vfx->VfxSceneObject) return std::nullopt;
  vfx->VfxSceneObject->SetParent(nullptr);
  return vfx;
}

void SetUpProjectileView(const ProjectileCreateInfo& created) {
  const ProjectileInfo& info = created.Projectile.GetInfo();
  const ProjectileShot& shot = created.Shot;
  const bool has_asset = !info.ProjectileAssetName.empty();
  if (info.ProjectileSpeed == 0) return;
  if (has_asset && !shot.VFXKey.empty()) {
    return Debug::LogErrorFormat(
        "Projectiles can't have an asset and use a vfx object as main asset. It is one or the "
        "other ({0})",
        info.ProjectileId);
  }
  const std::optional<VFXObject> vfx = BorrowEffect(shot);
  if (!has_asset && !vfx) return;
  const std::optional<Vector3> start = vfx ? vfx->VfxSceneObject->GetPosition() : FindMuzzle(shot);
  if (!start) {
    return Debug::LogErrorFormat("Cannot find locator object ({1}) for projectile ({0})",
                                 info.ProjectileId, shot.LocatorName);
  }

  Entity& entity = created.Projectile.GetEntity();
  auto& view = entity.GetOrAttach<ProjectileViewComponent>();
  const Vector3 end = GetViewEnd(info, shot, *start);
  view.Initialize(
      info,
      {.StartPosition = ProjectileCourse::ShortenStart(info, *start, end + shot.HitOffset),
       .EndPosition = end,
       .HitOffset = shot.HitOffset,
       .Target = shot.Target},
      vfx);
  if (view.IsLoading) {
    Debug::LogWarningFormat("Attempted to load projectile twice! uid:{0}", info.ProjectileId);
  } else if (HasArt(entity, info)) {
    view.Launch();
  } else {
    LoadArt(entity, info, {});
  }
}

}  // namespace

ProjectileViewLoader::ProjectileViewLoader() {
  events_.OnClient(EventId::ProjectileCreated, SetUpProjectileView);
  events_.OnClient(EventId::ProjectilePreloaded, [](const ProjectilePreloadInfo& preload) {
    const ProjectileInfo& info = preload.Projectile.GetInfo();
    if (info.ProjectileSpeed == 0 || info.ProjectileAssetName.empty()) return;
    LoadArt(preload.Projectile.GetEntity(), info, preload.AwaitAnswer());
  });
  // Destroying a pool needs no event here, since the art is destroyed with its entity.
  events_.OnClient(EventId::ProjectileReturnedToPool, [](const ProjectileEntity& projectile) {
    if (auto* view = projectile.GetEntity().Get<ProjectileViewComponent>()) view->Deactivate();
  });
}

}  // namespace Vantor
