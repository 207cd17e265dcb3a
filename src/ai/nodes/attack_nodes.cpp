// Nodes that choose a target, aim at it and attack.

#include <algorithm>

#include "ai/nodes/game_nodes.h"
#include "combat/abilities/ability_sim_component.h"
#include "combat/perception/ai_targeting_component.h"
#include "combat/perception/targeting_utils.h"
#include "combat/perception/vision.h"
#include "combat/player_orders.h"
#include "combat/weapons/weapon_sim_component.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/utils/sim_rand.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/movement/cover_user_component.h"
#include "entities/movement/location.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/presence.h"
#include "teams/character_utils.h"

namespace Vantor {
namespace {

/// With a limited range, chooses the nearest enemy of any kind. Otherwise chooses the nearest one
/// that the other parameters allow, and prefers visible enemies.
bool ChooseTarget(AITargetingComponent& targeting, RangeOption range, bool players, bool npcs,
                  const NodeParameters::Texts& tags) {
  // The component must be attached, since its entity is dereferenced at once.
  const Entity& self = *targeting.GetAttachedEntity();
  const auto* vision = self.Get<VisionComponent>();
  if (!self.Has<LocationSimComponent>()) return false;
  Entity* target = nullptr;
  // Only this branch reads `players`, `npcs` and `tags`; the other two ignore them.
  if (range == RangeOption::Infinite) {
    const auto is_wanted = [&self, &tags](const Entity& other) {
      return CharacterUtils::IsCharacterAnEnemy(self, other) &&
             TargetingUtils::IsTargetValid(other) && EntityTagUtils::HasAllTags(other, tags);
    };
    target = TargetingUtils::GetClosestCharacter(self, players, npcs, is_wanted, true);
  } else if (range == RangeOption::Weapon) {
    target = TargetingUtils::GetTarget(self, 0, CharacterUtils::GetCurrentAttackRange(self));
  } else if (vision) {
    // Without a `VisionComponent` this range finds nobody, and the node fails.
    target = TargetingUtils::GetTarget(self, 0, vision->GetVisionRange());
  }
  // If nobody is found, an earlier focus target stays in place although the node fails.
  if (target) targeting.SetFocusTarget(target);
  return target;
}

// The result tells whether there is a target after the call, not how well the aim fits.
bool AimPerfectly(AITargetingComponent& targeting, bool is_headshot) {
  targeting.PerfectTrackTarget(is_headshot);
  return targeting.GetFocusTarget();
}

// As above, success only means that there is a target. A tree that needs a hit must check more
// than this result.
bool TryToAim(AITargetingComponent& targeting, bool is_force_update) {
  targeting.TryTrackTarget(is_force_update);
  return targeting.GetFocusTarget();
}

void RaiseWeapon(StanceSimComponent& stance) {
  if (!PlayerOrders::IsAllowed(*stance.GetAttachedEntity(), HeroOrder::Fire)) return;
  // While the stance is ready or warming up no command is sent, so a tree may run this on each
  // tick without beginning the switch again.
  if (!stance.IsReady() && !stance.IsWarmingUp()) stance.CommandSwitchToReady();
}

void LowerWeapon(StanceSimComponent& stance) {
  if (!stance.IsIdle()) stance.CommandSwitchToIdle();
}

bool TakeCover(StanceSimComponent& stance) {
  const auto* cover = stance.GetAttachedEntity()->Get<CoverUserComponent>();
  // Doesn't walk anywhere: an earlier node must have brought the entity to its cover.
  if (!cover || !cover->IsAtCover()) return false;
  LowerWeapon(stance);
  return true;
}

/// Presses the trigger unless the weapon is already charging, and releases it once `is_charged`
/// returns true.
ProcessSignal HoldTrigger(WeaponSimComponent& weapon, auto is_charged) {
  // Checked on each tick, so an order that forbids fire also ends a charge that is under way.
  if (!PlayerOrders::IsAllowed(*weapon.GetAttachedEntity(), HeroOrder::Fire)) {
    return ProcessSignal::Failure;
  }
  // Pressing the trigger can set off code that removes the weapon or its whole entity. `presence`
  // is taken before that and asked afterwards, because `is_charged` and the release below use the
  // weapon again.
  const Presence presence(weapon);
  if (!weapon.IsChargingUp()) weapon.OnTriggerWeapon();
  if (!presence) return ProcessSignal::Failure;
  // The trigger stays pressed between ticks, and the next call finds the weapon charging and
  // doesn't press again. If `is_charged` is true at once, press and release fall into the same
  // tick.
  if (!is_charged()) return ProcessSignal::Running;
  weapon.OnWeaponReleased();
  return ProcessSignal::Success;
}

/// Fires one shot with the lowest possible charge. Succeeds without a shot during the cooldown.
ProcessSignal FlagToAttack(WeaponSimComponent& weapon) {
  if (!weapon.IsCooledDown()) return ProcessSignal::Success;
  return HoldTrigger(weapon, [&] {
    // The charge must lie above the minimum, not just reach it. A weapon without charge shots
    // doesn't wait at all.
    return !weapon.GetInfo().IsChargeShot || weapon.GetChargePct() > weapon.GetInfo().MinChargePct;
  });
}

/// Fires one shot, with a random charge between two percentages.
class ChargeUpWeaponNode final : public LeafNode<ChargeUpWeaponNode> {
 public:
  // Bounds outside 0 to 100 are cut off where this leaves a valid range: -10 and 0 become 0 and 0.
  // The minimum has no upper limit of its own, so 120 and 130 give 120 and 100, and the
  // constructor throws.
  ChargeUpWeaponNode(int32_t min_pct, int32_t max_pct)
      : min_pct_(std::max(min_pct, 0)), max_pct_(std::clamp(max_pct, 0, 100)) {
    if (min_pct_ > max_pct_) throw ArgumentException("the minimum lies above the maximum");
  }

 private:
  void OnOpen(FrameContext&) override {
    // Equal bounds draw nothing from the simulation's random numbers. Otherwise the + 1 belongs to
    // the upper bound, so that the maximum itself can be drawn.
    const int32_t pct = min_pct_ == max_pct_
                            ? min_pct_
                            : Service::GetSim().GetSimRand().Range(min_pct_, max_pct_ + 1);
    charge_to_reach_ = static_cast<float>(pct) / 100;
  }
  ProcessSignal OnUpdate(FrameContext& context) override {
    // Looked up on each update, since the entity may have lost its weapon since the last one.
    auto* weapon = context.Entity.Find<WeaponSimComponent>();
    if (!weapon) return ProcessSignal::Failure;
    if (!weapon->IsCooledDown()) return ProcessSignal::Success;
    if (!weapon->GetInfo().IsChargeShot) {
      Debug::LogError("Using ChargeUpWeaponNode on a none ChargeUp weapon.");
      return ProcessSignal::Success;
    }
    return HoldTrigger(*weapon, [&] {
      // The weapon's own minimum still counts if a lower charge was drawn, as with the bounds 0
      // and 0. The charge grows from tick to tick, so the shot may carry slightly more than was
      // asked for.
      return weapon->GetChargePct() >= std::max(charge_to_reach_, weapon->GetInfo().MinChargePct);
    });
  }
  // Without this the trigger would stay pressed after the tree has moved on. The weapon may be
  // gone by now, for example if the character was torn down.
  void OnCancel(FrameContext& context) override {
    if (auto* weapon = context.Entity.Find<WeaponSimComponent>()) weapon->OnWeaponReleased();
  }
  void ClearMemory() override { charge_to_reach_ = 0; }
  // The drawn charge is the only value here that changes while the tree runs; the two bounds are
  // fixed parameters.
  void AddMemory(StateHash& hash) const override { hash.Add(charge_to_reach_); }

  // After the constructor, 0 <= `min_pct_` <= `max_pct_` <= 100 holds.
  int32_t min_pct_;
  int32_t max_pct_;
  float charge_to_reach_ = 0;
};

}  // namespace

void AddAttackNodes(BehaviorNodeTypes& types) {
  using Targeting = AITargetingComponent;
  // A row holds the node's name, its function, the names of the parameters and a text that shows
  // them. The names are separated by blanks and follow the function's parameters after the
  // component; {0} is the first of them.
  const auto add = [&](auto... row) { types.push_back(BehaviorNodeType::Leaf(row...)); };

  add(
      "SetTargetNode",
      [](Targeting& self, RangeOption range) { return ChooseTarget(self, range, true, true, {}); },
      "rangeOption", "Range Option: {0}");
  add("SetTargetWithFilterNode", ChooseTarget,
      "rangeOption shouldIncludePlayers shouldIncludeNpcs filters",
      "Range Option: {0}\nInclude Players: {1}\nInclude Npcs: {2}\nFilters: {3}");

  add("AimAtTargetNode", AimPerfectly, "isHeadshot");
  add("PerfectAimAtTargetNode", [](Targeting& self) { return AimPerfectly(self, true); });
  add("TryAimAtTargetNode", TryToAim, "isForceUpdate", "Is Force Update: {0}");
  add("StopAimingAtTargetNode", [](Targeting& self) { self.StopTracking(); });

  add("FlagToReadyWeaponNode", RaiseWeapon);
  add("FlagToHideWeaponNode", LowerWeapon);
  add("FlagToTakeCoverNode", TakeCover);

  add("FlagToAttackNode", FlagToAttack);
  // A class instead of a function, because the drawn charge must last from one tick to the next.
  // The two types are those of the constructor's parameters.
  types.push_back(BehaviorNodeType::Of<ChargeUpWeaponNode, int32_t, int32_t>("ChargeUpWeaponNode",
                                                                             "minPct maxPct"));
  add("UseAbilityNode", [](AbilitySimComponent& ability) {
    // The order is checked first, so a forbidden ability isn't even tried.
    return PlayerOrders::IsAllowed(*ability.GetAttachedEntity(), HeroOrder::UseAbility) &&
           ability.TryActivateAbility();
  });
  add("UseMeleeAttackNode", [](Entity&) {
    Debug::LogError("UseMeleeAttackNode is deprecated, since melee is triggered through scripts");
  });
  // Has no effect and writes no log, which makes it useful as a filler where a tree needs a node.
  add("DebugLogNode", [](Entity&) {});
}

}  // namespace Vantor
