#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string_view>

#include "combat/timelines/timeline_action.h"

namespace Vantor {

/// The weapon of a melee attack or defense: a row of the sheet `MeleeWeapons`. Times are seconds.
class MeleeWeapon {
 public:
  MeleeWeapon() = default;
  explicit MeleeWeapon(std::string_view uid);

  /// Starts the strike's timeline, unless it is already running. `on_done` must call `TakeEnd`.
  void Strike(Entity& owner, TimelineAction::DoneCallback on_done);
  /// Marks the current strike as finished if `timeline_id` is the id of the strike's timeline.
  /// Returns false for any other id.
  bool TakeEnd(uint32_t timeline_id);
  void CancelStrike();
  bool IsStriking() const { return timeline_id_ != 0; }

  void StartCooldown() { cooldown_left_ = cooldown_time_; }
  void Cool(float dt) { cooldown_left_ = std::max(cooldown_left_ - dt, 0.F); }
  bool IsInCooldown() const { return cooldown_left_ > 0; }
  float GetCooldownTimeSec() const { return cooldown_time_; }
  float GetCooldownTimeRemainingSec() const { return cooldown_left_; }

  std::string_view GetTimelineUid() const { return timeline_uid_; }
  const std::shared_ptr<SimRand>& GetDamageRng() const { return damage_rng_; }

  void AddState(StateHash& hash) const;

  /// Disables or re-enables all capabilities of the character except for melee. Observers of the
  /// events that this sends may destroy the character.
  static void SetBusy(const EntityHandle& fighter, bool is_busy);

 private:
  std::string_view timeline_uid_;
  float cooldown_time_ = 0;
  float cooldown_left_ = 0;
  uint32_t timeline_id_ = 0;
  std::shared_ptr<SimRand> damage_rng_;
};

}  // namespace Vantor
