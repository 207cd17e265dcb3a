#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <string_view>

#include "combat/timelines/timeline_action.h"

namespace Vantor {

/// The common part of attack and defense: a row of the sheet `MeleeWeapons`, whose timeline is the
/// strike, and a cooldown. Times are seconds.
class MeleeWeapon {
 public:
  MeleeWeapon() = default;
  explicit MeleeWeapon(std::string_view uid);

  /// Starts the timeline, unless it runs. `on_done` must ask `TakeEnd`.
  void Strike(Entity& owner, TimelineAction::DoneCallback on_done);
  /// Whether that is the timeline of the present blow, which is over then.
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

  /// Keeps the fighter from all else, or lets him again. Observers may end him meanwhile.
  static void SetBusy(const EntityHandle& fighter, bool is_busy);

 private:
  std::string_view timeline_uid_;
  float cooldown_time_ = 0;
  float cooldown_left_ = 0;
  uint32_t timeline_id_ = 0;
  std::shared_ptr<SimRand> damage_rng_;
};

}  // namespace Vantor
