/*
 * Flies the visible side of a projectile and plays its actions on the way. `Initialize` sets the
 * shot up, `Launch` shows it and registers the entity for updates, `Update` moves it each frame,
 * and `Deactivate` hides it and gives its effect back. The state goes from `Spawned` through one
 * of the two reached states to `PostFX`, in which the shot no longer moves. A deflection calls
 * `UpdateData` again, which starts a new flight from the current position.
 */
#include "presentation/projectiles/projectile_view_component.h"

#include "combat/entity_utils.h"
#include "combat/health/health_sim_component.h"
#include "combat/perception/targeting_utils.h"
#include "combat/projectiles/projectile_info.h"
#include "combat/projectiles/projectile_protection.h"
#include "combat/weapons/target_sim_component.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "content/schema/world_sheets.h"
#include "entities/asset_components.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "game/game_service.h"
#include "game/payloads/combat_payloads.h"
#include "platform/animation/trail_renderer.h"
#include "presentation/timelines/action_factory.h"

namespace Vantor {
namespace {

std::span<const std::string_view> GetActions(const ProjectileInfo& info, Column column) {
  return Service::GetContentDatabase().GetStringArray(info.ProjectileId, column);
}

// Visits the whole tree below the object, since trails may sit on children at any depth.
void SetTrailTimes(const SceneObject& object, float seconds) {
  if (const auto trail = object.Get<TrailRenderer>()) trail->SetTime(seconds);
  for (int i = 0; i < object.GetChildCount(); i++) SetTrailTimes(*object.GetChild(i), seconds);
}

}  // namespace

// Attachments are looked up by name on each call, so names without a loaded object are passed over
// and nothing is cached.
void ProjectileViewComponent::ForEachAttachment(auto&& visit) const {
  const auto* assets = GetAttachedEntity()->Get<SecondaryAssetsComponent>();
  if (!assets) return;
  for (const std::string_view name : info_->ProjectileAttachment) {
    if (const Ref<SceneObject> attachment = assets->GetObject(name)) visit(*attachment);
  }
}

void ProjectileViewComponent::Initialize(const ProjectileInfo& info, const Flight& flight,
                                         const std::optional<VFXObject>& vfx) {
  const ContentDatabase& content = Service::GetContentDatabase();
  // Keeps a pointer, so `info` must outlive the component's use of it. It has to be set before
  // `UpdateData`, which reads it.
  info_ = &info;
  movement_ = ProjectileMovement(info, true);
  should_face_direction_ =
      content.GetBool(info.ProjectileId, ProjectilesColumnId::AlwaysFaceDirection);
  rotate_speed_ = content.GetFloat(info.ProjectileId, ProjectilesColumnId::ProjectileRotateSpeed);
  vfx_ = vfx;
  if (vfx) {
    // Makes the effect's object the entity's primary asset, so that the effect can serve as the
    // body that the other methods look up.
    EntityAsset body;
    body.Object = vfx->VfxSceneObject;
    GetAttachedEntity()->GetOrAttach<PrimaryAssetComponent>().SetAsset(std::move(body));
  }
  UpdateData(flight);
}

void ProjectileViewComponent::UpdateData(const Flight& flight) {
  // A shot that doesn't follow its target forgets it here and flies to the fixed end position.
  target_ = info_->Follows(flight.Target) ? flight.Target : nullptr;
  end_position_ = flight.EndPosition;
  // Kept apart from the end position, because `GetTargetPosition` adds it anew to wherever the
  // target has moved.
  hit_offset_ = flight.HitOffset;
  course_.Begin(*info_, flight.StartPosition, flight.EndPosition + flight.HitOffset);
  state_ = ProjectileState::Spawned;
  is_active_ = true;
  is_frozen_ = false;
}

void ProjectileViewComponent::Launch() {
  Entity& entity = *GetAttachedEntity();
  const Ref<SceneObject> body = EntityUtils::GetEntitySceneObject(entity);
  // Without a body nothing starts: the entity isn't registered for updates and the spawn actions
  // don't play.
  if (!body) return;
  const auto start = [this](SceneObject& object, bool faces_end) {
    object.SetPosition(course_.StartPosition);
    if (faces_end) object.LookAt(course_.EndPosition);
    SetTrailTimes(object, course_.MovementTime);
    // A shot with a lifetime of 0 is hidden from the start.
    object.SetActive(course_.LifeTime != 0);
  };
  start(*body, should_face_direction_);
  ForEachAttachment([&](SceneObject& attachment) { start(attachment, true); });
  // The start angles are added to the present rotation, so a relaunch that still has its rotation
  // object must not apply them again.
  if (!rotation_object_) FindRotationObject(*body);
  EntityUtils::AddToViewSystem(SystemId::ProjectileView, entity);
  Play(GetActions(*info_, ProjectilesColumnId::SpawnActions));
}

void ProjectileViewComponent::FindRotationObject(const SceneObject& body) {
  rotation_object_ = body.FindChild(ROTATION_GO_NAME);
  const std::span<const float> angles = Service::GetContentDatabase().GetFloatArray(
      info_->ProjectileId, ProjectilesColumnId::StartRotationAngles);
  // Angles count just as a full set of three; otherwise the object keeps its rotation. Each turn
  // is about an axis already moved by the previous one, so x, y, z is a fixed order.
  if (!rotation_object_ || angles.size() != 3) return;
  rotation_object_->RotateLocal(Vector3::Right(), angles[0]);
  rotation_object_->RotateLocal(Vector3::Up(), angles[1]);
  rotation_object_->RotateLocal(Vector3::Forward(), angles[2]);
}

void ProjectileViewComponent::Deactivate() {
  Entity& entity = *GetAttachedEntity();
  // Clears the flag while testing it, so a second call does nothing and the effect isn't returned
  // twice.
  if (!std::exchange(is_active_, false)) return;
  // Must come before `ReturnVFX`, which detaches the asset through which the body is found.
  if (const auto body = EntityUtils::GetEntitySceneObject(entity)) body->SetActive(false);
  ForEachAttachment([](SceneObject& attachment) { attachment.SetActive(false); });
  ReturnVFX(entity);
  EntityUtils::RemoveFromViewSystem(SystemId::ProjectileView, entity);
}

void ProjectileViewComponent::ReturnVFX(Entity& entity) {
  const std::optional<VFXObject> vfx = std::exchange(vfx_, std::nullopt);
  if (!vfx) return;
  // Takes the effect from the entity, which would destroy it with its other assets.
  if (auto* asset = entity.Get<PrimaryAssetComponent>()) asset->TakeAsset().Object = nullptr;
  entity.Detach<PrimaryAssetComponent>();
  if (auto* effects = GameService::GetView().VFXManager.Get()) {
    effects->ReturnVFX(vfx->VFXHandle, 0);
  }
  // The rotation object is a child of the returned effect, so the next launch has to search again.
  rotation_object_ = nullptr;
}

void ProjectileViewComponent::OnDetached(Entity&) {
  is_active_ = IsLoading = false;
  vfx_.reset();
  rotation_object_ = nullptr;
}

void ProjectileViewComponent::Update(float dt) {
  const Ref<SceneObject> body = EntityUtils::GetEntitySceneObject(*GetAttachedEntity());
  if (!body) return;
  target_ = TargetingUtils::GetActiveCharacterFromTargetTagTeam(target_.Get());

  if (is_frozen_ || state_ == ProjectileState::PostFX) {
    // The shot stays where it is.
  } else if (state_ != ProjectileState::ReachedTarget) {
    UpdateProjectile(*body, dt);
  } else if ((course_.Age += dt) >= course_.LifeTime) {
    body->SetActive(false);
    state_ = ProjectileState::PostFX;
    TriggerHit();
  }

  // Runs in every state, also while frozen, so attachments vanish in the same frame as the body.
  ForEachAttachment([&](SceneObject& attachment) {
    attachment.SetActive(body->IsActive());
    attachment.SetPosition(body->GetPosition());
    attachment.SetRotation(body->GetRotation());
    attachment.SetLocalScale(body->GetLocalScale());
  });
}

// While the target lives, its position is stored as the new end. Once it is dead or gone, the last
// stored position remains the aim. A target without a health component counts as alive, and shots
// to the ground ignore the hit offset.
ProjectileMovement::Aim ProjectileViewComponent::GetTargetPosition() {
  const auto* health = target_.Find<HealthSimComponent>();
  const bool is_valid = target_ && !(health && health->IsDead());
  if (const auto* location = target_.Find<LocationSimComponent>(); location && is_valid) {
    end_position_ = info_->IsToGround ? location->GetGroundPosition() : location->GetPosition();
  }
  return {info_->IsToGround ? end_position_ : end_position_ + hit_offset_, is_valid};
}

void ProjectileViewComponent::UpdateProjectile(SceneObject& body, float dt) {
  const ProjectileMovement::Aim aim = GetTargetPosition();
  course_.EndPosition = aim.Position;
  const ProjectileMovement::Step step =
      movement_.UpdatePosition(body.GetPosition(), course_, aim, dt);
  if (should_face_direction_) body.SetForward(step.Direction);
  body.SetPosition(step.Position);
  if (rotate_speed_ > 0 && rotation_object_) {
    // The speed is per second: 360 with a frame of 0.05 turns the object by 18.
    rotation_object_->RotateLocal(Vector3::Right(), rotate_speed_ * dt);
  }
  course_.Age += dt;

  // Must be tested before the next branch. The hit was triggered on entering this state, so the
  // end of the path just hides the shot.
  if (step.IsOver && state_ == ProjectileState::ReachedTargetKeepMoving) {
    body.SetActive(false);
    state_ = ProjectileState::PostFX;
  } else if (step.IsOver || step.HasHit) {
    state_ =
        step.IsOver ? ProjectileState::ReachedTarget : ProjectileState::ReachedTargetKeepMoving;
    Play(GetActions(*info_, ProjectilesColumnId::ReachedActions));
    if (!step.IsOver) TriggerHit();
  }
}

void ProjectileViewComponent::TriggerHit() {
  // Hit actions need a target or an area of effect, but the event below is sent even if the shot
  // has neither.
  if (target_ || !info_->AoeVolumeId.empty()) {
    Play(GetActions(*info_, ProjectilesColumnId::HitActions));
  }
  SendClientEvent(EventId::ProjectileViewHit, *this);
}

void ProjectileViewComponent::Play(std::span<const std::string_view> actions) const {
  ActionFactory::TriggerActionListView(*GetAttachedEntity(), actions);
}

void ProjectileViewComponent::SetFrozen(bool is_frozen) {
  is_frozen_ = is_frozen;
  // Unfreezing doesn't bring the target back, so the shot then continues to the last stored end
  // position.
  if (is_frozen) target_ = nullptr;
}

void ProjectileViewComponent::ProcessDeflection(const ProjectileProtectionEventCookie& cookie) {
  const Ref<SceneObject> body = EntityUtils::GetEntitySceneObject(*GetAttachedEntity());
  const ProjectileProtectionVolume& volume = cookie.ProtectionVolume;
  Entity* owner = volume.OwnerEntity.Get();
  // If the body or the volume's owner is gone, the shot keeps its old course and no event is sent.
  if (!body || !owner) return;

  const Vector3 position = body->GetPosition();
  UpdateData({.StartPosition = position,
              .EndPosition = cookie.EndPosition,
              .HitOffset = cookie.HitOffset,
              .Target = cookie.Target});
  // Starts the movement afresh, so that nothing from the old path carries over into the new
  // course.
  movement_ = ProjectileMovement(*info_, true);
  // The shot may have arrived already, a frame ahead of the simulation, and be hidden.
  body->SetActive(true);

  // These actions belong to the protection volume and run on its owner, at the point of
  // deflection, not on the projectile.
  for (const std::string_view action : Service::GetContentDatabase().GetStringArray(
           volume.Uid, ActionProjectileProtectionColumnId::OnViewCollideActions)) {
    ActionFactory::OnViewActionTriggered(*owner, action, {.Location = position});
  }
  SendClientEvent(EventId::ProjectileDeflectedView,
                  ProjectileProtectionEventData(owner, volume.Key, position));
}

void ProjectileViewComponent::SendDamagedEvent(EntityDamagedEventInfo& info) const {
  // Writes into the caller's event data. The position is passed without the hit offset, which
  // travels in its own field.
  info.ViewHitPosition = end_position_;
  info.ViewHitOffset = hit_offset_;
  info.HitDirection = course_.Direction;
  SendClientEvent(EventId::ProjectileViewEntityDamaged, info);
}

}  // namespace Vantor
