#include "loaders/character_sim_loader.h"

#include "battle/battle_sim_systems.h"
#include "combat/health_sim_component.h"
#include "combat/targetable_components.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "core/events/event_manager.h"
#include "core/host/service.h"
#include "entities/characters/character_component.h"
#include "entities/characters/cleanup.h"
#include "entities/characters/group_component.h"
#include "entities/characters/tag_sim_component.h"
#include "entities/movement/cover_user_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/rotation_behaviors.h"
#include "entities/movement/rotation_components.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/movement/vertical_motion.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/zones/interactables.h"
#include "entities/zones/trigger_zones.h"
#include "loaders/collider_sim_loader.h"
#include "loaders/entity_create_info.h"

namespace Vantor {
namespace {

using Columns = CharactersColumnId;

std::unique_ptr<BaseRotationSimBehavior> MakeRotationBehavior(CharacterType type, const Row& row) {
  switch (type) {
    case CharacterType::Mechoid:
      return std::make_unique<MechoidRotationSimBehavior>();
    case CharacterType::Humanoid:
      return std::make_unique<HumanoidRotationSimBehavior>(
          row.GetBool(Columns::FaceAimingDirection));
    case CharacterType::Walker:
      return std::make_unique<WalkerRotationSimBehavior>();
    case CharacterType::Ship:
      return std::make_unique<VehicleRotationSimBehavior>();
  }
  return nullptr;
}

void AddBody(Entity& entity, const Row& row, const Vector3& position, const Quaternion& rotation) {
  const CharacterComponent& character = *entity.Get<CharacterComponent>();
  auto& location = entity.Attach<LocationSimComponent>();
  location.MoveTo(position);
  location.GetSimObject()->SetRotation(rotation);
  ColliderSimLoader::AddBodyColliders(entity, row.GetString(Columns::AssetName, ""));

  auto& movement = entity.Attach<MovementSimComponent>();
  movement.SetBaseSpeed(row.GetFloat(Columns::MovementSpeed));
  movement.StopMoving(position);
  entity.Attach<NodeMovementComponent>();
  entity.Attach<RotationSimComponent>().Initialize(
      row.GetFloat(Columns::RotateSpeed), rotation * Vector3::Forward(),
      character.CharacterType != CharacterType::Ship,
      MakeRotationBehavior(character.CharacterType, row));

  if (character.CharacterType != CharacterType::Humanoid) return;
  if (character.UsesCover) {
    entity.Attach<CoverUserComponent>().Initialize(row.GetBool(Columns::HasPersonalCover));
  }
  entity.Attach<LevitationSimComponent>();
  BattleSimSystems::AddEntity(entity, {SystemId::LevitationSim});
}

}  // namespace

void CharacterSimLoader::SetUpCharacter(Entity& entity, std::string_view uid,
                                        const Vector3& position, const Quaternion& rotation) {
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::Characters, uid);
  entity.Attach<CharacterComponent>().Initialize(uid);
  entity.Attach<HealthSimComponent>().SetCurrentHealth(1);
  entity.Attach<CleanupComponent>().Initialize(row.GetUint(Columns::CleanupTime));
  AddBody(entity, row, position, rotation);
  entity.Attach<StanceSimComponent>();
  entity.Attach<TargetableSimComponent>();
  entity.Attach<LookSimComponent>();
  const std::string_view groups = row.GetString(Columns::GroupId, "");
  if (!groups.empty()) entity.Attach<GroupComponent>().Initialize(groups);
  entity.Attach<InteractableSimComponent>();
  entity.Attach<TriggerZoneComponent>();
  // Zones come last: their observers hear at once of somebody who appears in one.
  BattleSimSystems::AddEntity(
      entity, {SystemId::Cleanup, SystemId::MovementSim, SystemId::NodeMovement,
               SystemId::RotationSim, SystemId::InteractableSim, SystemId::TriggerZoneSim});

  EntityCreateInfo info(&entity, uid);
  Service::GetSim().GetEventManager().SendEvent(EventId::CharacterCreated, &info);
}

void CharacterSimLoader::FinishSetupCharacter(Entity& entity, bool is_player) {
  auto& character = *entity.Get<CharacterComponent>();
  const Row& row =
      Service::GetContentDatabase().GetRow(SheetId::Characters, character.CharacterUid);
  character.SetIsPlayer(is_player);
  entity.Get<LookSimComponent>()->Init(entity.Get<LocationSimComponent>()->GetGroundPosition(),
                                       entity.Get<RotationSimComponent>()->GetCurrentFacingRot(),
                                       Vector3::Up() * row.GetFloat(Columns::EyeHeightOffset));
  entity.GetOrAttach<TagSimComponent>().AddTags(row.GetStringArray(Columns::Tags));
  Service::GetSim().GetEventManager().SendEvent(EventId::CharacterSetupFinished, &entity);
}

}  // namespace Vantor
