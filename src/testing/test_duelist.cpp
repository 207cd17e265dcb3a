/*
 * Plays one hero by calling the same sim components that carry out orders: look, stance, ability,
 * weapon, swap and node movement. `Act` runs once per step, aims at a target and then either waits
 * in cover, chooses a next deed or fires, with the patience counter timing each phase. Its random
 * choices come from the generator seeded in the constructor, so the same seed in the same fight
 * repeats them.
 */
#include "testing/test_duelist.h"

#include <span>
#include <utility>

#include "combat/abilities/ability_sim_component.h"
#include "combat/entity_utils.h"
#include "combat/health/health_sim_component.h"
#include "combat/motion/node_movement_system.h"
#include "combat/weapons/weapon_sim_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "game/game_service.h"
#include "match/battle_context.h"
#include "teams/character_utils.h"
#include "teams/player_manager_component.h"
#include "teams/tag_team_swap_component.h"

namespace Vantor {

// A hero on a link can only go along it or back, so the order names the link's own type and marks
// the opposite way as reversed. On a link of type Right, Left becomes Direction Right with
// IsReversed set. Without a link, the direction is passed on as it is.
void TestDuelist::Dash(Entity& hero, NodeLinkType direction) {
  const auto& nodes = *hero.Get<NodeMovementComponent>();
  if (!nodes.IsDirectionAvailable(direction)) return;
  NodeLink* link = nodes.GetCurrentLink();
  NodeMovementSystem::OrderNodeMoveTo(hero, {.Direction = link ? link->Type : direction,
                                             .IsReversed = link && link->Type != direction,
                                             .StartLink = link,
                                             .StartNode = nodes.GetCurrentNode()});
}

const Entity* TestDuelist::ChooseTarget(const Entity& hero) {
  constexpr int kStepsPerTarget = 60;
  // Counts the calls with a valid hero: 0 to 59 go after troops, 60 to 179 after heroes, and from
  // 180 it begins again.
  const bool is_after_troops = steps_++ / kStepsPerTarget % 3 == 0;
  const BattleContext& battle = *GameService::GetSim().BattleContext;
  const Vector3 own_place = hero.Get<LocationSimComponent>()->GetPosition();
  const Entity* nearest = nullptr;
  float distance = 0;
  const auto consider = [&](std::span<const EntityHandle> others) {
    for (const EntityHandle& other : others) {
      if (!other || !CharacterUtils::IsCharacterValid(*other.Get()) ||
          !CharacterUtils::IsCharacterAnEnemy(*other.Get(), hero)) {
        continue;
      }
      const float to_him = Length(other.Find<LocationSimComponent>()->GetPosition() - own_place);
      if (!nearest || to_him < distance) nearest = other.Get(), distance = to_him;
    }
  };
  if (is_after_troops) consider(battle.GetNonPlayerCharacters());
  // Also the fallback of the troop phase, when no valid enemy troop is left. The hero phase
  // doesn't look at troops, so the result can be null while some still live.
  if (!nearest) consider(battle.GetPlayerCharacters());
  return nearest;
}

void TestDuelist::Act(Entity* leader) {
  if (!leader || !CharacterUtils::IsCharacterValid(*leader)) {
    // A player couldn't react in the same step in which the next hero appears.
    is_peeking_ = is_trigger_held_ = false, patience_ = 6;
    return;
  }
  Entity& hero = *leader;
  if (const Entity* target = ChooseTarget(hero)) {
    hero.Get<LookSimComponent>()->CommandLookAt(target->Get<LocationSimComponent>()->GetPosition() +
                                                Vector3::Up() * 1.2F);
  }
  const auto& health = *hero.Get<HealthSimComponent>();
  // Stores the new health and compares it with that of the last call. With a maximum of 1200, a
  // drop from 900 to 799 counts as a hit, but one to 800 doesn't.
  const int before = std::exchange(last_health_, health.GetCurrentHealth());
  const bool is_hurt = last_health_ < before - health.GetMaxHealth() / 12;
  // Counted before the check for movement, so a dash uses up patience too.
  patience_--;
  if (EntityUtils::IsMoving(hero)) return;
  if (!is_peeking_) {
    if (patience_ <= 0) Choose(hero);
  } else if (patience_ <= 0 || (is_hurt && Draw(2) == 0)) {
    Duck(hero);
  } else {
    Fire(hero);
  }
}

void TestDuelist::Choose(Entity& hero) {
  // Of twelve equally likely draws, 0 to 2 dash, 3 uses the ability, 4 tries to swap and 5 to 11
  // peek. Below 30% health, the draws from 5 on try to swap too. A refused swap falls through to
  // peeking.
  const uint32_t what = Draw(12);
  // The pause after a dash, ability or swap; peeking replaces it with 30 to 69 steps.
  patience_ = 10;
  if (what < 3) {
    hero.Get<StanceSimComponent>()->CommandSwitchToIdle();
    return Dash(hero, Draw(2) == 0 ? NodeLinkType::Right : NodeLinkType::Left);
  }
  if (what == 3) {
    hero.Get<AbilitySimComponent>()->TryActivateAbility();
    return;
  }
  const bool is_weak = hero.Get<HealthSimComponent>()->GetPercentHealth() < 0.3F;
  if ((what == 4 || is_weak) && TrySwap(hero)) return;
  hero.Get<StanceSimComponent>()->CommandSwitchToReady();
  is_peeking_ = true;
  patience_ = 30 + static_cast<int>(Draw(40));
}

bool TestDuelist::TrySwap(Entity& hero) {
  TagTeamInfo& team = PlayerManagerComponent::Of(&hero)->TagTeamInfo;
  auto& swap = *hero.Get<TagTeamSwapComponent>();
  const int next = team.GetNextIndex(true);
  // Refuses without a next hero, during the cooldown, or while the desired hero differs from the
  // active one, so that requests don't pile up.
  if (next < 0 || swap.IsOnCooldown() || swap.GetDesiredCharacterIndex() != team.ActiveIndex) {
    return false;
  }
  swap.CommandSwapRequest(team, next);
  return true;
}

void TestDuelist::Duck(Entity& hero) {
  // Clears the flag and releases the trigger only if it was held, so a second call releases
  // nothing.
  if (std::exchange(is_trigger_held_, false)) hero.Get<WeaponSimComponent>()->OnWeaponReleased();
  if (EntityUtils::CanUseCover(hero)) hero.Get<StanceSimComponent>()->CommandSwitchToIdle();
  is_peeking_ = false;
  patience_ = 8 + static_cast<int>(Draw(20));
}

void TestDuelist::Fire(Entity& hero) {
  auto& weapon = *hero.Get<WeaponSimComponent>();
  // A charged shot leaves on release, so the trigger is held until the charge is full and pressed
  // again in a later step. Other weapons keep it held until they cool or the duelist ducks.
  if (weapon.IsChargingUp() && weapon.GetChargePct() >= 1) {
    weapon.OnWeaponReleased();
    is_trigger_held_ = false;
  } else if (weapon.IsCoolingFromHeat()) {
    Duck(hero);
  } else if (!weapon.IsTriggerHeld()) {
    weapon.OnTriggerWeapon();
    is_trigger_held_ = true;
  }
}

}  // namespace Vantor
