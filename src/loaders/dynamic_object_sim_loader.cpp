#include "loaders/dynamic_object_sim_loader.h"

#include "content/content_database.h"
#include "content/schema/world_sheets.h"
#include "core/events/event_manager.h"
#include "entities/characters/dynamic_object_component.h"
#include "entities/characters/group_component.h"
#include "entities/movement/location.h"
#include "game/event_id.h"
#include "game/game_service.h"
#include "loaders/entity_create_info.h"
#include "loaders/script_sim_loader.h"
#include "script/script_component.h"

namespace Vantor {

void DynamicObjectSimLoader::SetUpDynamicObject(Entity& entity,
                                                const DynamicObjectSpawnData& data) {
  using Columns = DynamicObjectsColumnId;
  const ContentDatabase& content = Service::GetContentDatabase();
  const Row& row = content.GetRow(SheetId::DynamicObjects, data.Uid);

  auto& location = entity.Attach<LocationSimComponent>();
  location.GetSimObject()->SetName(data.Uid);
  location.GetSimObject()->SetEulerAngles(data.Rotation);
  location.MoveTo(data.Position);
  entity.Attach<DynamicObjectComponent>().DynamicObjectUid = data.Uid;

  const std::string_view groups = row.GetString(Columns::GroupComponentDataUid, "");
  if (!groups.empty()) entity.Attach<GroupComponent>().Initialize(groups);

  GameSim& sim = GameService::GetSim();
  const std::string_view script =
      content.GetString(row.GetString(Columns::ScriptComponentDataUid, ""),
                        ScriptComponentDataColumnId::ScriptId, "");
  if (!script.empty() && sim.ScriptLoader) {
    sim.ScriptLoader->LoadScript(entity, ScriptId::GENERAL, script, true);
  }

  EntityCreateInfo info(&entity, data.Uid);
  sim.GetEventManager().SendEvent(EventId::DynamicObjectCreated, &info);
}

void DynamicObjectSimLoader::FinishSetupDynamicObject(Entity& entity) {
  Service::GetSim().GetEventManager().SendEvent(EventId::DynamicObjectSetupFinished, &entity);
}

}  // namespace Vantor
