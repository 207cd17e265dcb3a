/*
 * Changes characters during a battle: sets up their simulation objects and aim assist, gives them
 * ranks and levels, and brings them into play or takes them to the bench. Activation and
 * deactivation mirror each other: each sets the active flag, switches the colliders, joins or
 * leaves the systems and finally sends an event. In between, the entity is held by a handle,
 * because a system or component may destroy it on the way.
 */
#include "ai/mind_systems.h"
#include "ai/perception/ai_targeting_component.h"
#include "battle/character_utils.h"
#include "camera_input/camera_layer.h"
#include "combat/limbs/aim_assist_component.h"
#include "combat/limbs/character_body.h"
#include "combat/limbs/character_limb_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "entities/asset_components.h"
#include "entities/characters/character_component.h"
#include "entities/entity_ref.h"
#include "entities/movement/location.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/system_manager.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "player_model/model/character_data.h"
#include "player_model/rules/character_stats.h"
#include "presentation/timelines/timeline_sim_manager.h"

namespace Vantor {
namespace {

// They step a character only while it is in play; the last ones only if it has a mind.
constexpr SystemId kSystemsInPlay[] = {SystemId::MovementSim, SystemId::NodeMovement,
                                       SystemId::RotationSim, SystemId::TriggerZoneSim,
                                       SystemId::Vision,      SystemId::ArenaTargetingSim,
                                       SystemId::MeleeSim,    SystemId::InteractableSim};

/// A character that was never on the bench is in them already.
void JoinSystems(const EntityHandle& entity, std::span<const SystemId> ids) {
  for (const SystemId id : ids) {
    // A system may not be registered, in which case the id is skipped. The handle is tested anew
    // for each id, as joining one system can end the entity before the next.
    SimSystem* system = Service::GetSim().GetSimSystems().GetSimSystem(id);
    if (system && entity && !system->ContainsEntity(*entity.Get())) {
      system->AddEntity(*entity.Get());
    }
  }
}

void LeaveSystems(const EntityHandle& entity, std::span<const SystemId> ids) {
  for (const SystemId id : ids) {
    // Removal goes by id through the manager, so unlike joining it needs no lookup of the system
    // first.
    if (entity) Service::GetSim().GetSimSystems().RemoveEntity(id, *entity.Get());
  }
}

}  // namespace

// The entity must already have its location, with a simulation object, and its character
// component; the latter's uid chooses the limbs.
void CharacterUtils::SetUpCharacterSimObject(Entity& entity) {
  SceneObject& object = *entity.Get<LocationSimComponent>()->GetSimObject();
  object.SetName(CHARACTER_SIM_OBJECT_NAME);
  object.SetLayer(CameraLayer::GetSimLayer());
  // Leads from the scene object back to its entity, so that whoever finds the object can find the
  // character.
  object.Add<EntityRef>(&entity);
  entity.Attach<CharacterLimbSimComponent>().Initialize(
      GameService::Get().CharacterColliderFactory->GetCharacterLimbs(
          entity.Get<CharacterComponent>()->CharacterUid));
}

void CharacterUtils::SetUpCharacterAimAssist(Entity& entity) {
  const Ref<SceneObject> model = PrimaryAssetComponent::FindObject(entity);
  // Without a model there is nothing to aim at yet. The call can be repeated once the model
  // exists, as the component is then reused or attached.
  if (!model) return;
  entity.GetOrAttach<AimAssistComponent>().SetUp(*model);
}

void CharacterUtils::UpdateCharacterColliders(Entity& entity) {
  CharacterBody::UpdateCharacterColliders(entity);
}

void CharacterUtils::EnableCharacterColliders(Entity& entity, bool is_enabled) {
  CharacterBody::EnableCharacterColliders(entity, is_enabled);
}

void CharacterUtils::SetCharacterRankLevelUpgrades(Entity& character, int rank, int level,
                                                   int upgrades) {
  namespace Stats = TarvoShared::CharacterStatsUtils;
  auto* component = character.Get<CharacterComponent>();
  if (!component) return;
  // Replaces the data with a new object instead of changing the old one, so others who share the
  // old one keep its values. Fields not set here go back to their defaults.
  auto data = std::make_shared<TarvoShared::CharacterData>();
  data->Uid = component->CharacterUid;
  data->Rank = rank;
  data->Level = level;
  // The first three slots get the upgrades at any level; the fourth and fifth stay at 0 until the
  // level reaches their unlock. With 2 upgrades and only the passive unlocked, the tiers are 2, 2,
  // 2, 2, 0.
  data->SlotTiers = {upgrades, upgrades, upgrades,
                     level >= Stats::PASSIVE_LEVEL_UNLOCK ? upgrades : 0,
                     level >= Stats::DESTINY_LEVEL_UNLOCK ? upgrades : 0};
  component->Data = std::move(data);
}

void CharacterUtils::PlayActivationTimeline(Entity& entity, std::string_view uid, bool is_active) {
  const std::string_view timeline = Service::GetContentDatabase().GetString(
      uid,
      is_active ? CharactersColumnId::OnActiveTimeline : CharactersColumnId::OnDeactivateTimeline,
      "");
  // Timelines are optional for either change, so a character without one just skips it.
  if (timeline.empty()) return;
  GameService::GetSim().TimelineManager->TriggerTimelineAction(entity, timeline);
}

void CharacterUtils::ActivateCharacter(Entity& entity) {
  // Set before joining the systems, so that they already see the character as active when it is
  // added.
  if (auto* character = entity.Get<CharacterComponent>()) character->IsActive = true;
  EnableCharacterColliders(entity, true);
  const EntityHandle handle(&entity);
  JoinSystems(handle, kSystemsInPlay);
  // Characters without AI targeting have no mind and stay out of these systems.
  if (handle.Find<AITargetingComponent>()) JoinSystems(handle, kMindSystems);
  if (handle) SendSimEvent(EventId::CharacterActivated, entity);
}

void CharacterUtils::DeactivateCharacter(Entity& entity) {
  if (auto* character = entity.Get<CharacterComponent>()) character->IsActive = false;
  EnableCharacterColliders(entity, false);
  // From here on the entity is reached only through the handle: leaving a system or releasing a
  // weapon could destroy it, and the reference would then dangle.
  const EntityHandle handle(&entity);
  LeaveSystems(handle, kSystemsInPlay);
  // Unlike on activation there is no check for a mind; the ids are simply all removed.
  LeaveSystems(handle, kMindSystems);
  // Gives up the spot, so that the benched character doesn't keep holding it.
  if (auto* nodes = handle.Find<NodeMovementComponent>()) nodes->SetSpot(nullptr);
  if (auto* weapon = handle.Find<WeaponSimComponent>()) weapon->CancelWeapon();
  // Looked up again because cancelling may have removed the component or the entity. The release
  // comes after the cancelling, so that the trigger doesn't count as held when the character
  // returns.
  if (auto* weapon = handle.Find<WeaponSimComponent>()) weapon->OnWeaponReleased();
  if (auto* stance = handle.Find<StanceSimComponent>()) stance->TransitionToIdle();
  // Sent last, so that listeners find the character already out of play, and not at all if it was
  // destroyed on the way.
  if (handle) SendSimEvent(EventId::CharacterDeactivated, entity);
}

}  // namespace Vantor
