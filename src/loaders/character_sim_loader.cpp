/*
 * Turns a bare entity into a battle character in two stages, and takes it apart again. The first
 * stage reads the character's sheet row, attaches components through small helpers, enters the
 * entity in the simulation systems and announces it. The spawner then sets what depends on the
 * battle, and the second stage uses this to work out health, passive abilities, tags and AI. The
 * helpers share no state but the entity, and several read components that an earlier step
 * attached, so their order matters. The AI can also be added or removed separately while the
 * character stays in the battle.
 */
#include "loaders/character_sim_loader.h"

#include "ai/behavior_trees/behavior_tree_component.h"
#include "combat/abilities/ability_sim_component.h"
#include "combat/abilities/passive_sim_component.h"
#include "combat/buffs/buff_sim_component.h"
#include "combat/entity_utils.h"
#include "combat/health/health_sim_component.h"
#include "combat/health/incapacitated_component.h"
#include "combat/limbs/character_limb_sim_component.h"
#include "combat/melee/melee_attack_sim_component.h"
#include "combat/melee/melee_defense_sim_component.h"
#include "combat/motion/rotation_behaviors.h"
#include "combat/perception/aggro.h"
#include "combat/perception/ai_systems.h"
#include "combat/perception/ai_targeting_component.h"
#include "combat/perception/vision.h"
#include "combat/weapons/target_sim_component.h"
#include "combat/weapons/targetable_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/missions_sheets.h"
#include "content/schema/world_sheets.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "entities/characters/character_component.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/characters/group_component.h"
#include "entities/characters/tag_sim_component.h"
#include "entities/characters/visible_component.h"
#include "entities/detach_families.h"
#include "entities/entity_create_info.h"
#include "entities/movement/cover_user_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/rotation_components.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/movement/vertical_motion.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/system_manager.h"
#include "entities/zones/interactables.h"
#include "entities/zones/trigger_zones.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "match/battle_match_info.h"
#include "match/loading_sim.h"
#include "match/running_battle.h"
#include "player_meta/campaign_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/passive_abilities.h"
#include "script/script_sim_loader.h"
#include "teams/character_utils.h"
#include "teams/cleanup.h"
#include "teams/tag_team_swap_component.h"

namespace Vantor {
namespace {

using Columns = CharactersColumnId;

// The caller owns the result. Only humanoids take a setting from the row; for the other types the
// type alone decides.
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
  // Reached only if the value matches none of the cases above, so callers get null just for a type
  // that has no behaviour here.
  return nullptr;
}

// Reads the type and the use of cover from `CharacterComponent`, which must therefore be attached
// and initialized before. `position` and `rotation` are where the character spawns.
void AddBody(Entity& entity, const Row& row, const Vector3& position, const Quaternion& rotation) {
  const CharacterComponent& character = *entity.Get<CharacterComponent>();
  auto& location = entity.Attach<LocationSimComponent>();
  location.MoveTo(position);
  location.GetSimObject()->SetRotation(rotation);
  CharacterUtils::SetUpCharacterSimObject(entity);

  auto& movement = entity.Attach<MovementSimComponent>();
  movement.SetBaseSpeed(row.GetFloat(Columns::MovementSpeed));
  movement.StopMoving(position);
  entity.Attach<NodeMovementComponent>();
  // The rotation is applied to the forward vector to get the initial facing direction; an identity
  // rotation gives `Vector3::Forward()` itself. The third argument is false for ships and true for
  // all other types.
  entity.Attach<RotationSimComponent>().Initialize(
      row.GetFloat(Columns::RotateSpeed), rotation * Vector3::Forward(),
      character.CharacterType != CharacterType::Ship,
      MakeRotationBehavior(character.CharacterType, row));

  // Everything below is for humanoids alone. A step that all types need has to go above this line.
  if (character.CharacterType != CharacterType::Humanoid) return;
  if (character.UsesCover) {
    entity.Attach<CoverUserComponent>().Initialize(row.GetBool(Columns::HasPersonalCover));
  }
  // Entered in its system here rather than in the common list of `SetUpCharacter`, because other
  // types don't get this component.
  entity.Attach<LevitationSimComponent>();
  Service::GetSim().GetSimSystems().AddEntity(SystemId::LevitationSim, entity);
}

// Stores only the formula. The maximum is computed in `FinishSetupCharacter`, after the spawner
// has set the level. Without a health row the error is logged and no health component is attached,
// so the later health step is skipped as well.
void AddHealth(Entity& entity, const Row& row, std::string_view uid) {
  const std::string_view health = row.GetString(Columns::HealthComponentDataUid, "");
  if (health.empty()) {
    Debug::LogErrorFormat("Missing health component CMS for {0}", uid);
    return;
  }
  entity.Attach<CharacterHealthSimComponent>().SetMaxHealthFormula(
      Service::GetContentDatabase().GetString(health, HealthComponentDataColumnId::HealthFormula,
                                              ""));
}

// `uid` is the character's id, not that of a weapon: the weapon component is initialized from the
// same row id as the character.
void AddWeapon(Entity& entity, const Row& row, std::string_view uid) {
  entity.Attach<StanceSimComponent>();
  auto& weapon = entity.Attach<WeaponSimComponent>();
  weapon.SetWeaponOffset(Vector3::Up() * row.GetFloat(Columns::WeaponHeightOffset));
  weapon.Initialize(uid);
  // The range comes from the weapon's info, so the weapon must be initialized first.
  entity.Attach<TargetSimComponent>().SetTargetRange(weapon.GetInfo().Range);
}

// Attack and defense are independent. With an empty attack id and a defense id, only the defense
// component is attached, but the entity still joins `MeleeSim`. With both empty, nothing happens.
void AddMelee(Entity& entity, const Row& row) {
  const std::string_view attack = row.GetString(Columns::MeleeWeaponId, "");
  const std::string_view defense = row.GetString(Columns::MeleeDefenseWeaponId, "");
  if (!attack.empty()) entity.Attach<MeleeAttackSimComponent>().Initialize(attack);
  if (!defense.empty()) entity.Attach<MeleeDefenseSimComponent>().Initialize(defense);
  if (!attack.empty() || !defense.empty()) {
    Service::GetSim().GetSimSystems().AddEntity(SystemId::MeleeSim, entity);
  }
}

// Must run after `UseCampaignData`, which may replace `Data`, and after `SetUpCharacter`, which
// attaches the passive component. If `Data` is null, an error is logged and neither ability is
// set.
void ApplyPassiveAbilities(Entity& entity) {
  const auto& character = *entity.Get<CharacterComponent>();
  if (!character.Data) {
    Debug::LogErrorFormat("No character data found for {0}", character.CharacterUid);
    return;
  }
  auto& passives = *entity.Get<PassiveSimComponent>();
  const auto passive =
      TarvoShared::PassiveAbilityUtils::GetCurrentPassiveAbilityUid(*character.Data);
  const auto destiny =
      TarvoShared::PassiveAbilityUtils::GetCurrentDestinyAbilityUid(*character.Data);
  // An empty id means that there is no such ability; the other one is still set.
  if (!passive.empty()) passives.SetPassiveAbility(passive);
  if (!destiny.empty()) passives.SetDestinyAbility(destiny);
}

/// Adds what the character needs to see and to be seen.
void AddSight(Entity& entity, const Row& row) {
  // Only attached here. `FinishSetupCharacter` initializes it with the position and facing that
  // the character has by then.
  entity.Attach<LookSimComponent>();
  entity.Attach<VisionComponent>().SetVisionRange(row.GetFloat(Columns::VisionRange));
  entity.Attach<TargetableSimComponent>();
  auto& visible = entity.Attach<VisibleComponent>();
  // The limb component must already be on the entity at this point, but the lower core limb may be
  // null. The eye point below is added in either case, so there is at least one point to see.
  if (const auto* core = entity.Get<CharacterLimbSimComponent>()->GetLowerCoreLimb()) {
    visible.AddPoint(CharacterUtils::GetLowerCenter(core->GetLimb()));
  }
  visible.AddPoint(Vector3::Up() * row.GetFloat(Columns::EyeHeightOffset));
}

/// In a mission a hero has the strength that he has in the player's account, unless the mission
/// sets it.
void UseCampaignData(Entity& hero) {
  // Outside of a campaign battle, the data that the spawner has set stays as it is.
  const auto& battle = GameService::Get().Battle;
  if (!battle || battle->GetGameMode() != VantorGameMode::ArenaPvE) return;
  const std::string& mission = battle->GetMissionUid();
  // Here the mission dictates the level. With a `CanonCharacterLevel` of 10 and a bonus of 2, the
  // hero gets level 12, whatever his level in the account is.
  if (CampaignUtils::GetMissionDifficulty(mission) == MissionDifficulty::Canon) {
    const int level =
        Service::GetContentDatabase().GetInt(mission, StoryMissionsColumnId::CanonCharacterLevel);
    CharacterUtils::SetCharacterRankLevelUpgrades(hero, 1,
                                                  level + PlayerMetaUtils::GetCharLevelBonus(), 1);
  } else {
    // Replaces the data set so far, even if the result is null; `ApplyPassiveAbilities` then logs
    // an error and sets no abilities.
    auto& character = *hero.Get<CharacterComponent>();
    character.Data = PlayerMetaUtils::GetCharacterDataIfUnlocked(character.CharacterUid);
  }
}

/// In a match against a bot, `ArenaBotManager` sets up the AI of all troops, by the bot's level.
bool IsLedByBotManager(const Entity& entity) {
  // The order of the checks matters, as each pointer is tested before it is used. Without a battle
  // or match info the answer is false, and `FinishSetupCharacter` sets up the AI itself.
  const auto& battle = GameService::Get().Battle;
  return battle && battle->GetMatchInfo() && battle->GetMatchInfo()->IsBotMatch &&
         EntityTagUtils::HasTag(entity, EntityTagUtils::TROOP_TAG);
}

}  // namespace

// `CharacterComponent` comes before `AddBody`, which reads it, and the entity joins the common
// systems only after its components are attached.
void CharacterSimLoader::SetUpCharacter(Entity& entity, std::string_view uid,
                                        const Vector3& position, const Quaternion& rotation) {
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::Characters, uid);
  entity.Attach<LoadingSimComponent>();
  entity.Attach<CharacterComponent>().Initialize(uid);
  AddHealth(entity, row, uid);
  entity.Attach<CleanupComponent>().Initialize(row.GetUint(Columns::CleanupTime));
  AddBody(entity, row, position, rotation);
  entity.Attach<AbilitySimComponent>().Initialize(uid);
  entity.Attach<PassiveSimComponent>();
  AddWeapon(entity, row, uid);
  AddMelee(entity, row);
  AddSight(entity, row);
  // The id is empty for heroes, who get the group of their team later.
  entity.Attach<GroupComponent>().Initialize(row.GetString(Columns::GroupId, ""));
  ScriptSimLoader::LoadGeneralScript(entity, uid, Columns::ScriptComponentDataUid);
  entity.Attach<InteractableSimComponent>();
  entity.Attach<TriggerZoneComponent>();
  entity.Attach<IncapacitatedComponent>();
  entity.Attach<BuffSimComponent>();

  // `TriggerZoneSim` comes last, since it sends events at once if the character spawns in a zone.
  Service::GetSim().GetSimSystems().AddEntity({SystemId::LoadingSim,       //
                                               SystemId::Cleanup,          //
                                               SystemId::MovementSim,      //
                                               SystemId::NodeMovement,     //
                                               SystemId::RotationSim,      //
                                               SystemId::WeaponSim,        //
                                               SystemId::AbilitySim,       //
                                               SystemId::BuffSim,          //
                                               SystemId::Vision,           //
                                               SystemId::InteractableSim,  //
                                               SystemId::TriggerZoneSim},
                                              entity);
  // Observers find the components and systems in place, but no computed health and no AI yet.
  // Events from a trigger zone in which the character spawns can arrive before this one.
  SendSimEvent(EventId::CharacterCreated, EntityCreateInfo(&entity, uid));
}

// Needs the components from `SetUpCharacter`. The order is campaign data, health, passive
// abilities, tags, AI, since later steps use the results of earlier ones.
void CharacterSimLoader::FinishSetupCharacter(Entity& entity, bool is_player) {
  auto& character = *entity.Get<CharacterComponent>();
  const Row& row =
      Service::GetContentDatabase().GetRow(SheetId::Characters, character.CharacterUid);
  character.SetIsPlayer(is_player);
  if (is_player) {
    UseCampaignData(entity);
    entity.Attach<TagTeamSwapComponent>();
  }
  // Takes position and facing from the components, so anything that the spawner has changed since
  // the first stage counts.
  entity.Get<LookSimComponent>()->Init(entity.Get<LocationSimComponent>()->GetGroundPosition(),
                                       entity.Get<RotationSimComponent>()->GetCurrentFacingRot(),
                                       Vector3::Up() * row.GetFloat(Columns::EyeHeightOffset));
  // Health is set before anything adds buffs, since characters without health can't get buffs.
  if (auto* health = entity.Get<HealthSimComponent>()) {
    // The character starts with full health: a computed maximum of 1200 also becomes the current
    // health. A maximum of 0 or less is only logged, and the entity joins `HealthSim` all the
    // same.
    health->ComputeMaxHealth();
    health->SetCurrentHealth(health->GetMaxHealth());
    if (health->GetMaxHealth() <= 0) {
      Debug::LogErrorFormat("{0} comes into the battle without health, by {1}",
                            character.CharacterUid,
                            row.GetString(Columns::HealthComponentDataUid, "no row"));
    }
    Service::GetSim().GetSimSystems().AddEntity(SystemId::HealthSim, entity);
  }
  ApplyPassiveAbilities(entity);
  if (character.IsActive()) {
    Service::GetSim().GetSimSystems().AddEntity(SystemId::ArenaTargetingSim, entity);
  }
  entity.GetOrAttach<TagSimComponent>().AddTags(row.GetStringArray(Columns::Tags));
  const std::string_view behavior = CharacterUtils::GetBehaviorUidToLoad(character.CharacterUid);
  // Players' characters never get an AI here, nor do those without a behaviour. In a bot match, a
  // troop with a behaviour is left to the bot manager, while a character without the troop tag
  // gets its AI at once.
  if (!is_player && !behavior.empty() && !IsLedByBotManager(entity)) SetUpAI(entity, behavior);
  // Sent last, so an AI assigned above has already been announced by `CharacterBehaviorAssigned`.
  SendSimEvent(EventId::CharacterSetupFinished, entity);
}

// May be called again to change the behaviour: existing components are kept, and only the main
// behaviour is replaced.
void CharacterSimLoader::SetUpAI(Entity& entity, std::string_view behavior_uid) {
  entity.GetOrAttach<AIAggroComponent>();
  entity.GetOrAttach<AITargetingComponent>();
  // Has to be read before the next line attaches the component, or it would always be false. The
  // first call gives true and enters an active character in the AI systems; a second call gives
  // false and doesn't enter it again. For a character that is inactive at the first call, later
  // calls don't do it either.
  const bool is_new = !entity.Has<BehaviorTreeComponent>();
  entity.GetOrAttach<BehaviorTreeComponent>().SetMainBehavior(behavior_uid);
  if (is_new && CharacterUtils::IsCharacterActive(entity)) {
    for (const SystemId id : kAISystems) EntityUtils::AddToSimSystem(id, entity);
  }
  SendSimEvent(EventId::CharacterBehaviorAssigned, entity);
}

// The systems let go of the entity before its AI components are detached, so they don't run on an
// entity that lacks them. The handle is taken first because the entity may be gone after
// detaching; the event is then left out.
void CharacterSimLoader::TearDownAI(Entity& entity) {
  const EntityHandle handle(&entity);
  for (const SystemId id : kAISystems) EntityUtils::RemoveFromSimSystem(id, entity);
  DetachFamilies<BehaviorTreeComponent, AITargetingComponent, AIAggroComponent>(handle);
  if (handle) SendSimEvent(EventId::CharacterBehaviorRemoved, entity);
}

// The event goes out first, while observers can still read the components.
void CharacterSimLoader::TearDownCharacter(Entity& entity) {
  const EntityHandle handle(&entity);
  SendSimEvent(EventId::CharacterDestroyed, entity);
  // Covers more than one character has: a ship, for example, has no `CoverUserComponent`, and only
  // players' characters get a `TagTeamSwapComponent` here.
  DetachFamilies<LoadingSimComponent, CharacterComponent, CleanupComponent, CoverUserComponent,
                 GroupComponent, HealthSimComponent, MovementSimComponent, NodeMovementComponent,
                 LevitationSimComponent, RotationSimComponent, TargetSimComponent,
                 TargetableSimComponent, AbilitySimComponent, PassiveSimComponent,
                 InteractableSimComponent, StanceSimComponent, WeaponSimComponent,
                 MeleeAttackSimComponent, MeleeDefenseSimComponent, VisibleComponent,
                 VisionComponent, IncapacitatedComponent, BuffSimComponent, GravitySimComponent,
                 CharacterLimbSimComponent, LocationSimComponent, LookSimComponent,
                 TagTeamSwapComponent, ProjectileProtectionSimComponent>(handle);
  // Asks through the handle, since the entity may not have survived the detaching.
  // `CharacterBehaviorRemoved` thus follows `CharacterDestroyed`.
  if (handle.Find<BehaviorTreeComponent>()) TearDownAI(entity);
  // Checked again because `TearDownAI` also detaches components. No system id is given, so systems
  // that only some characters join, such as `MeleeSim`, need no mention.
  if (handle) Service::GetSim().GetSimSystems().RemoveEntity(entity);
}

}  // namespace Vantor
