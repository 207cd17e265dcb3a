#include "testing/play/mission_pilot.h"

#include <algorithm>

#include "battle/flow/campaign_battle_manager.h"
#include "battle/states/battle_state.h"
#include "battle/states/state_transitioner.h"
#include "combat/abilities/ability_sim_component.h"
#include "combat/destructibles/damageable_sim_component.h"
#include "combat/health/health_sim_component.h"
#include "combat/limbs/character_limb_sim_component.h"
#include "combat/motion/node_movement_system.h"
#include "combat/perception/targeting_utils.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/zones/interactables.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "match/battle_context.h"
#include "match/battle_settings.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/battle_result.h"
#include "screens/home/home_state.h"
#include "screens/hud/overlays/mission_intro_screen.h"
#include "teams/character_utils.h"
#include "teams/player_manager_component.h"
#include "teams/tag_team_swap_component.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

constexpr uint32_t kStepTime = 50;
constexpr Vector3 kEyeOffset = {0, 1.7F, 0};

float GetHealthShare(const Entity& entity) {
  return entity.Get<HealthSimComponent>()->GetPercentHealth();
}

struct Mark {
  const Entity* Target;
  Vector3 Point;
  /// The mark with the lowest number is shot first.
  float Order;
};

/// Ordinary enemies come first, from the weakest to the healthiest. Bosses follow, from the
/// healthiest to the weakest.
void AddEnemies(std::vector<Mark>& marks, const Entity& hero) {
  const BattleContext& battle = *GameService::GetSim().BattleContext;
  std::vector<EntityHandle> all = battle.GetNonPlayerCharacters();
  all.insert(all.end(), battle.GetPlayerCharacters().begin(), battle.GetPlayerCharacters().end());
  for (const EntityHandle& handle : all) {
    const Entity& enemy = *handle.Get();
    if (!CharacterUtils::IsCharacterValid(enemy)) continue;
    if (!CharacterUtils::IsCharacterAnEnemy(enemy, hero)) continue;
    const float health = GetHealthShare(enemy);
    const float order = EntityTagUtils::HasTag(enemy, "tagBoss") ? 3 - health : health;
    for (const LimbId limb : {LimbId::Body, LimbId::Head}) {
      if (const auto* collider = enemy.Get<CharacterLimbSimComponent>()->GetLimbCollider(limb)) {
        marks.push_back(
            {&enemy,
             enemy.Get<LocationSimComponent>()->GetPosition() + collider->GetColliderCenter(),
             order});
      }
    }
  }
}

const std::string& GetMissionUid() { return GameService::Get().BattleManager->GetMissionUid(); }

/// The arena's server carries out no orders before the countdown is over.
bool IsBeforeMatch() {
  return GameService::Get().BattleManager->GetGameMode() == VantorGameMode::ArenaPvP &&
         BattleManager::GetReadyTime() <= GameUtils::GetGameConstantAsFloat("PVP_TIME_INTRO");
}

/// The tollbooth is shot before any enemy, since enemies are replaced until it is destroyed.
void AddBooth(std::vector<Mark>& marks) {
  for (const EntityHandle& object :
       GameService::GetSim().Map->GetDynamicObjectManager().GetEntities()) {
    const auto* pieces = object.Find<DamageableSimComponent>();
    if (!pieces || pieces->GetRootObjectName() != "tollbooth") continue;
    for (const Entity* piece : pieces->GetAllPieces()) {
      marks.push_back({piece, piece->Get<LocationSimComponent>()->GetPosition(), -1});
    }
  }
}

}  // namespace

MissionPilot::MissionPilot(ScriptedPlayer& player) : player_(player) {
  steps_.StartRepeating(kStepTime, [this] { Act(); });
}

void MissionPilot::Win(std::string_view mission_uid, int stars) {
  TarvoShared::BattleResult battle;
  battle.MissionUid = mission_uid;
  battle.Stars = stars;
  if (!PlayerMetaUtils::EndMission(mission_uid, battle)) throw Exception("A victory was refused");
}

void MissionPilot::WinFirstStory(int stars) {
  for (const char* mission : {"mission_bell_1", "mission_bell_2", "mission_bell_3"}) {
    Win(mission, stars);
  }
}

void MissionPilot::Start(std::string_view mission_uid, const std::vector<std::string>& heroes) {
  GameService& game = GameService::Get();
  if (!heroes.empty()) PlayerMetaUtils::SelectCharacters(heroes, false);
  game.BattleSettings->CampaignCharacters = heroes;
  game.StateTransitioner->TransitionToState(BattleState::CreateForMission(mission_uid));
}

CampaignBattleManager& MissionPilot::GetBattle() {
  return dynamic_cast<CampaignBattleManager&>(*GameService::Get().BattleManager);
}

void MissionPilot::WaitUntilFighting() {
  player_.WaitFor("the first enemy", [] {
    const BattleContext* battle = GameService::GetSim().BattleContext.Get();
    return battle && battle->GetNPCCount() > 0;
  });
}

void MissionPilot::WaitUntilDecided() {
  player_.WaitFor("the mission to be decided", BattleManager::HasMissionEnded, LONGEST_MISSION);
}

void MissionPilot::WaitUntilHome(std::string_view continue_button) {
  const auto is_home = [] {
    return !GameService::Get().StateTransitioner->IsTransitioning() &&
           dynamic_cast<HomeState*>(Service::GetStateMachine()->GetCurrentState()) != nullptr;
  };
  const auto has_arrived = [&] {
    // The results stay visible during the transition that follows them.
    return is_home() || (!GameService::Get().StateTransitioner->IsTransitioning() &&
                         player_.Sees(continue_button));
  };
  player_.WaitFor("the results, or the way home", has_arrived, LONGEST_MISSION);
  if (!is_home()) player_.Click(continue_button);
  player_.WaitFor("the way home", is_home);
}

void MissionPilot::Rest() {
  IsFlying = false;
  Entity& hero = *PlayerManagerComponent::GetLocal()->TagTeamInfo.GetActiveCharacter();
  hero.Get<WeaponSimComponent>()->OnWeaponReleased();
  hero.Get<StanceSimComponent>()->CommandSwitchToIdle();
}

void MissionPilot::Act() {
  // The briefing stays open for 3.5 s, until the camera has come to rest behind the hero.
  constexpr int kBriefingSteps = 70;
  const auto briefing = Service::GetScreenManager().GetScreen<MissionIntroScreen>();
  briefing_steps_ = briefing ? briefing_steps_ + 1 : 0;
  if (briefing_steps_ >= kBriefingSteps) briefing->OnDonePressed();

  PlayerManagerComponent* player = PlayerManagerComponent::GetLocal();
  if (!IsFlying || !player || BattleManager::HasMissionEnded() || IsBeforeMatch()) return;
  Entity& hero = *player->TagTeamInfo.GetActiveCharacter();
  if (CharacterUtils::IsCharacterDead(hero) || hero.Get<MovementSimComponent>()->IsMoving()) return;
  if (IsCareful && TrySwap(hero, player->TagTeamInfo)) return;
  if (KeepsTurningWheel(hero)) return;

  if (const std::optional<Vector3> target = FindTarget(hero)) {
    steps_without_target_ = 0;
    hero.Get<LookSimComponent>()->CommandLookUpdate(kEyeOffset, *target);
    return Shoot(hero);
  }
  hero.Get<WeaponSimComponent>()->OnWeaponReleased();
  if (IsCareful) hero.Get<StanceSimComponent>()->CommandSwitchToIdle();
  constexpr int kPatience = 120;
  if (++steps_without_target_ >= kPatience) Sidestep(hero);
}

bool MissionPilot::TrySwap(Entity& hero, TagTeamInfo& team) {
  const int next = team.GetNextIndex(true);
  if (next < 0 || GetHealthShare(hero) > 0.6F * GetHealthShare(*team.GetCharacterAt(next))) {
    return false;
  }
  hero.Get<TagTeamSwapComponent>()->CommandSwapRequest(team, next);
  return team.ActiveIndex == next;
}

bool MissionPilot::KeepsTurningWheel(Entity& hero) {
  const Interaction* wheel = hero.Get<InteractableSimComponent>()->GetCurrent();
  const bool is_wanted = GetMissionUid().starts_with("mission_demand_1");
  if (!is_wanted || !wheel || !wheel->IsActive()) return false;
  hero.Get<WeaponSimComponent>()->CancelWeapon();
  hero.Get<StanceSimComponent>()->CommandSwitchToIdle();
  return true;
}

std::optional<Vector3> MissionPilot::FindTarget(const Entity& hero) {
  std::vector<Mark> marks;
  AddEnemies(marks, hero);
  if (GetMissionUid().starts_with("mission_bell_2")) AddBooth(marks);
  std::ranges::stable_sort(marks, {}, &Mark::Order);

  const Vector3 eye = hero.Get<LocationSimComponent>()->GetPosition() + kEyeOffset;
  for (const Mark& mark : marks) {
    const auto hit = TargetingUtils::RaycastForTarget(hero, eye, mark.Point - eye);
    if (hit && hit->Entity == mark.Target) return mark.Point;
  }
  return std::nullopt;
}

void MissionPilot::Shoot(Entity& hero) const {
  auto& weapon = *hero.Get<WeaponSimComponent>();
  auto& stance = *hero.Get<StanceSimComponent>();
  if (weapon.IsCoolingFromHeat()) {
    weapon.OnWeaponReleased();
    if (IsCareful) stance.CommandSwitchToIdle();
    return;
  }
  stance.CommandSwitchToReady();
  if (IsCareful && stance.IsReady()) hero.Get<AbilitySimComponent>()->TryActivateAbility();
  if (weapon.IsChargingUp()) {
    if (weapon.GetChargePct() >= 1) weapon.OnWeaponReleased();
  } else if (!weapon.IsTriggerHeld() && !weapon.IsAttacking() && weapon.IsCooledDown()) {
    weapon.OnTriggerWeapon();
  }
}

/// Moves the hero one node to the side, and changes direction at the end of his row.
void MissionPilot::Sidestep(Entity& hero) {
  steps_without_target_ = 0;
  const auto& nodes = *hero.Get<NodeMovementComponent>();
  const auto get_direction = [this] {
    return goes_left_ ? NodeLinkType::Left : NodeLinkType::Right;
  };
  if (!nodes.IsDirectionAvailable(get_direction())) goes_left_ = !goes_left_;
  if (!nodes.IsDirectionAvailable(get_direction())) return;
  NodeMovementSystem::OrderNodeMoveTo(
      hero, {.Direction = get_direction(), .StartNode = nodes.GetCurrentNode()});
}

}  // namespace Vantor
