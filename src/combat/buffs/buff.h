#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "combat/buffs/buff_events.h"
#include "combat/buffs/buff_info.h"

namespace Pellix {
class SimRand;
}

namespace Vantor {

/// One row of `Buffs` from one source on one owner, with its stacks. Its numbers are fixed when it
/// is made; what kind of buff it is stands in `BuffKind`.
///
/// Whatever changes it sends events, whose observers may change it again, or end its owner. Times
/// are milliseconds.
class Buff {
 public:
  /// Without stacks yet.
  Buff(InstanceId source, InstanceId owner, std::shared_ptr<const BuffInfo> info);

  // `owner` needs a `BuffSimComponent`.

  /// At the limit it may still restart the time.
  void AddStack(Entity& owner);
  void RemoveStack(Entity& owner);
  void ClearStacks(Entity& owner);
  /// One step. True when it is over.
  bool ProcessBuff(Entity& owner, uint32_t dt);

  /// Applies its stacks to a value. `max`: the value of which the kinds "of max" take their share.
  int ApplyBuffModifier(int value, int max) const;
  static int ApplyBuffModifier(int value, int max, int buff_value, int stack_size,
                               BuffApplyAs apply_as);
  /// The remaining time after a change of the total: the difference is added completely. Negative
  /// means for ever.
  static int UpgradeTime(int remaining, int old_total, int new_total);
  /// Whether it applies to damage with these tags, between its owner and `other`, who may be null.
  bool AreAllTagsValidated(const Entity* other, BuffInfo::Texts damage_tags) const;
  /// Uses no random number if it can't fail.
  bool RollForProc(SimRand& rng) const;

  const BuffInfo& GetInfo() const { return *info_; }
  /// Empty if it has no source.
  InstanceId GetSourceInstanceId() const { return source_; }
  /// Whether it has a stack.
  bool IsActive() const { return stack_size_ > 0; }
  uint32_t GetStackSize() const { return stack_size_; }
  int GetValue() const { return value_; }
  /// Below 0 it never runs out.
  int GetDuration() const { return duration_; }
  int GetRemainingTime() const { return remaining_time_; }
  /// Under which its owner has its script; empty if it has none.
  const std::string& GetScriptKey() const { return script_key_; }

  void AddState(StateHash& hash) const;

  /// The last damage that it has changed, until its script was notified.
  std::optional<BuffProcEventInfo> ProcEventInfo;

 private:
  void OnStacksChanged(Entity& owner);
  /// Its tags count from 0, then what it blocks.
  void SetHold(Entity& owner, size_t hold, bool is_held) const;
  void ProcessProc(Entity& owner, int dt, int overflow);

  std::shared_ptr<const BuffInfo> info_;
  InstanceId source_;
  std::string script_key_;
  int value_;
  int duration_;
  int max_stack_;
  int proc_chance_;

  uint32_t stack_size_ = 0;
  int remaining_time_ = 0;
  size_t holds_taken_ = 0;
  int time_to_next_proc_ = 0;  // Below 0: never again.
  bool has_procced_ = false;
};

}  // namespace Vantor
