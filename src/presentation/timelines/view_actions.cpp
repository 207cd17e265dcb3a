#include "presentation/timelines/view_actions.h"

#include "battle/entity_utils.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "core/logging/debug.h"
#include "entities/characters/model_locator_component.h"
#include "entities/characters/vfx_attachment.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "loaders/environment_object_mapping_utils.h"
#include "presentation/audio/audio_payloads.h"

namespace Vantor {
namespace {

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

void ActionAudio::Trigger(Entity& entity, std::string_view action_id, const TimelineParameters&) {
  SendClientEvent(EventId::ActionAudioTriggered,
                  AudioEventInfo(action_id, EntityUtils::GetEntitySceneObject(entity)));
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
