#include "presentation/timelines/view_actions.h"

#include "combat/entity_utils.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "core/host/view.h"
#include "core/logging/debug.h"
#include "core/utils/sim_rand.h"
#include "core/utils/string_utils.h"
#include "entities/characters/model_locator_component.h"
#include "entities/movement/location.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "presentation/animation/animation_component_base.h"
#include "presentation/audio/audio_payloads.h"
#include "presentation/map/environment_object_mapping_utils.h"
#include "presentation/projectiles/projectile_view_component.h"
#include "presentation/vfx_attachment.h"
#include "shared_support/integers.h"

namespace Vantor {
namespace {

int32_t RollInteger(const Row& row) {
  const int32_t least = row.GetInt(ActionAnimationColumnId::Integer);
  const int32_t most = row.GetInt(ActionAnimationColumnId::IntegerMax);
  // Without an upper bound the value is fixed.
  if (most == 0) return least;
  return Service::GetView().GetViewRand().RangeInt(least,
                                                   Portway::SharedUtils::AddSaturated(most, 1));
}

void ShowOnce(Entity& entity, const Row& row, const TimelineParameters& parameters) {
  VFXManager* effects = GameService::GetView().VFXManager.Get();
  if (!effects) return;
  const std::string_view vfx_id = ActionVFX::GetVfxId(row.GetUid());
  const float time = row.GetFloat(ActionVFXColumnId::RemoveTime);
  if (row.GetBool(ActionVFXColumnId::UseLocation)) {
    if (parameters.Location) effects->ShowVFXAt(vfx_id, *parameters.Location, time);
    return;
  }
  const ModelLocatorComponent* locators = EntityUtils::GetEntityLocators(entity);
  Ref<SceneObject> anchor =
      locators ? locators->Get(row.GetString(ActionVFXColumnId::LocatorName, "")) : nullptr;
  if (!anchor) anchor = EntityUtils::GetEntitySceneObject(entity);
  if (anchor) effects->ShowVFXAt(vfx_id, *anchor, time);
}

}  // namespace

void ActionAnimation::Trigger(Entity& entity, std::string_view action_id,
                              const TimelineParameters&) {
  // The model may still be loading.
  if (!EntityUtils::GetEntitySceneObject(entity)) return;
  const auto* animation = entity.Get<AnimationComponentBase>();
  if (!animation || !animation->GetAnimator()) {
    return Debug::LogWarningFormat(
        "Animation {0} failed to play on entity {1} because the entity does not have an animation "
        "component!",
        action_id, entity.GetId());
  }
  using Columns = ActionAnimationColumnId;
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::ActionAnimation, action_id);
  const std::string_view name = row.GetString(Columns::ParamName, "");
  Animator& animator = *animation->GetAnimator();
  switch (StringUtils::ParseEnum<AnimationParamType>(row.GetString(Columns::Type, ""))) {
    case AnimationParamType::Trigger:
      return animator.SetTrigger(name);
    case AnimationParamType::ResetTrigger:
      return animator.ResetTrigger(name);
    case AnimationParamType::Float:
      return animator.SetFloat(name, row.GetFloat(Columns::Float));
    case AnimationParamType::Integer:
      return animator.SetInteger(name, RollInteger(row));
    case AnimationParamType::Boolean:
      return animator.SetBool(name, row.GetBool(Columns::Boolean));
    case AnimationParamType::Unknown:
      return Debug::LogError("ActionAnimation paramType is Unknown");
  }
}

void ActionAudio::Trigger(Entity& entity, std::string_view action_id, const TimelineParameters&) {
  Ref<SceneObject> source = EntityUtils::GetEntitySceneObject(entity);
  // A shot's body may be hidden when it hits, and hidden objects make no sound.
  if (source && !source->IsActive() && entity.Has<ProjectileViewComponent>()) {
    source = entity.Get<LocationSimComponent>()->GetSimObject();
  }
  SendClientEvent(EventId::ActionAudioTriggered, AudioEventInfo(action_id, source));
}

std::string_view ActionVFX::GetVfxId(std::string_view action_id) {
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::ActionVFX, action_id);
  const std::string_view mapping = row.GetString(ActionVFXColumnId::EnvObjectMapping, "");
  const std::string_view mapped =
      mapping.empty() ? ""
                      : EnvironmentObjectMappingUtils::GetObjectAssetNameForCurrentMap(mapping);
  return mapped.empty() ? row.GetString(ActionVFXColumnId::Vfx, "") : mapped;
}

void ActionVFX::Trigger(Entity& entity, std::string_view action_id,
                        const TimelineParameters& parameters) {
  using Columns = ActionVFXColumnId;
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::ActionVFX, action_id);
  const std::string_view type_name = row.GetString(Columns::Type, "");
  const std::optional<VfxActionType> type = EnumTable<VfxActionType>::Find(type_name);
  if (!type) {
    return Debug::LogErrorFormat("Unknown ActionVFX.Type column '{0}' for UID '{1}'", type_name,
                                 action_id);
  }
  const std::string_view locator = row.GetString(Columns::LocatorName, "");
  const std::string_view key = row.GetString(Columns::Key, "");
  const float time = row.GetFloat(Columns::RemoveTime);
  switch (*type) {
    case VfxActionType::Trigger:
      return ShowOnce(entity, row, parameters);
    case VfxActionType::Attach:
      return VFXAttachmentSystem::AttachVFX(
          GetVfxId(action_id), entity,
          {std::string(locator), std::string(key), row.GetBool(Columns::RemainOnDeath)});
    case VfxActionType::Detach:
      return VFXAttachmentSystem::DetachVFX(entity, key, row.GetFloat(Columns::DetachTime), time);
    case VfxActionType::AttachTime:
      return VFXAttachmentSystem::AttachTimeVFX(GetVfxId(action_id), entity, locator, time);
  }
}

}  // namespace Vantor
