/*
 * Runs the strike of a melee weapon as a timeline and keeps its cooldown. The id of the timeline
 * doubles as the state of the strike: it is 0 while no strike is running. `Strike` sets it, and
 * either `TakeEnd` or `CancelStrike` clears it, so each strike ends once.
 */
#include "combat/melee/melee_weapon.h"

#include "combat/capabilities.h"
#include "combat/entity_rand.h"
#include "combat/timelines/timeline_sim_manager.h"
#include "content/content_database.h"
#include "content/schema/combat_sheets.h"
#include "entities/state_hash.h"
#include "game/game_service.h"
#include "game/game_utils.h"

namespace Vantor {

MeleeWeapon::MeleeWeapon(std::string_view uid) : damage_rng_(MakeEntityRand()) {
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::MeleeWeapons, uid);
  timeline_uid_ = row.GetString(MeleeWeaponsColumnId::TimelineUid, "");
  // The sheet holds milliseconds: 1500 becomes 1.5 seconds.
  cooldown_time_ =
      static_cast<float>(row.GetUint(MeleeWeaponsColumnId::CooldownTime)) * GameUtils::MS_TO_S;
}

void MeleeWeapon::Strike(Entity& owner, TimelineAction::DoneCallback on_done) {
  if (IsStriking()) return;
  TimelineSimManager& timelines = *GameService::GetSim().TimelineManager;
  // The id must be stored before the timeline starts, so that `TakeEnd` recognizes it however
  // early `on_done` is called.
  timeline_id_ = timelines.CreateTimelineAction(owner, timeline_uid_, {.DamageRng = damage_rng_});
  timelines.StartTimelineAction(timeline_id_, std::move(on_done));
}

bool MeleeWeapon::TakeEnd(uint32_t timeline_id) {
  if (timeline_id != timeline_id_) return false;
  timeline_id_ = 0;
  return true;
}

void MeleeWeapon::CancelStrike() {
  // Clears the id before canceling, so a callback for the canceled timeline gets false from
  // `TakeEnd`.
  const uint32_t id = std::exchange(timeline_id_, 0);
  // At the end of a battle the timeline manager may already be destroyed.
  TimelineSimManager* timelines = id != 0 ? GameService::GetSim().TimelineManager.Get() : nullptr;
  if (timelines) timelines->CancelTimeline(id);
}

void MeleeWeapon::AddState(StateHash& hash) const {
  hash.Add(timeline_uid_, cooldown_left_, IsStriking());
  AddRandState(hash, damage_rng_.get());
}

void MeleeWeapon::SetBusy(const EntityHandle& fighter, bool is_busy) {
  using enum Capability;
  for (const Capability held :
       {CoverUsage, Movement, Aim, Ability, Weapon, TagTeamSwap, StanceChanging}) {
    // Checked for each capability, since the event for the previous one may have destroyed the
    // fighter.
    if (fighter) Capabilities::SetDisabled(*fighter.Get(), held, is_busy);
  }
}

}  // namespace Vantor
