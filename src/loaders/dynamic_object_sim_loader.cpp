#include "loaders/dynamic_object_sim_loader.h"

#include "combat/destructibles/damageable_sim_component.h"
#include "content/content_database.h"
#include "content/schema/world_sheets.h"
#include "entities/characters/dynamic_object_component.h"
#include "entities/characters/group_component.h"
#include "entities/detach_families.h"
#include "entities/entity_create_info.h"
#include "entities/movement/location.h"
#include "entities/system_manager.h"
#include "game/event_observers.h"
#include "match/loading_sim.h"
#include "script/script_sim_loader.h"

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
  entity.Attach<LoadingSimComponent>();
  Service::GetSim().GetSimSystems().AddEntity(SystemId::LoadingSim, entity);
  entity.Attach<DynamicObjectComponent>().DynamicObjectUid = data.Uid;

  const auto pieces =
      content.GetStringArray(row.GetString(Columns::DamageableComponentDataUid, ""),
                             DamageableComponentDataColumnId::DamageablePieceDataUid);
  if (!pieces.empty()) {
    entity.Attach<DamageableSimComponent>().Initialize(row.GetString(Columns::AssetName, ""),
                                                       data.ObjectName, pieces);
  }
  const std::string_view groups = row.GetString(Columns::GroupComponentDataUid, "");
  if (!groups.empty()) entity.Attach<GroupComponent>().Initialize(groups);

  ScriptSimLoader::LoadGeneralScript(entity, data.Uid, Columns::ScriptComponentDataUid);
  SendSimEvent(EventId::DynamicObjectCreated, EntityCreateInfo(&entity, data.Uid));
}

void DynamicObjectSimLoader::FinishSetupDynamicObject(Entity& entity) {
  SendSimEvent(EventId::DynamicObjectSetupFinished, entity);
}

void DynamicObjectSimLoader::TearDownDynamicObject(Entity& entity) {
  const EntityHandle handle(&entity);
  SendSimEvent(EventId::DynamicObjectDestroyed, entity);
  DetachFamilies<DynamicObjectComponent, InteractableSimComponent, LoadingSimComponent,
                 DamageableSimComponent, GroupComponent, LocationSimComponent>(handle);
  if (handle) Service::GetSim().GetSimSystems().RemoveEntity(entity);
}

}  // namespace Vantor
