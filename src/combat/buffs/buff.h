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

/// A buff that one entity, its owner, has received from one source. A row of the content sheet
/// `Buffs` defines the buff. The row's formulas are evaluated once, when the buff is created.
///
/// Changes may send events, whose observers may change the buff again or destroy its owner. Times
/// are milliseconds.
class Buff {
 public:
  /// The new buff has no stacks yet.
  Buff(InstanceId source, InstanceId owner, std::shared_ptr<const BuffInfo> info);

  // In all functions below, `owner` is the buff's owner, and must have a `BuffSimComponent`.

  /// Adds a stack, unless the buff already has its maximum number of stacks. The buff's duration
  /// restarts if `BuffInfo::IsRefreshOnStack` is set, or if the buff has only one stack afterwards.
  void AddStack(Entity& owner);
  void RemoveStack(Entity& owner);
  void ClearStacks(Entity& owner);
  /// Runs one simulation step. Returns true when the buff has ended.
  bool ProcessBuff(Entity& owner, uint32_t dt);

  /// Returns `value` as changed by all stacks of the buff. Some buffs add or set a percentage of
  /// `max`, such as the maximum health.
  int ApplyBuffModifier(int value, int max) const;
  static int ApplyBuffModifier(int value, int max, int buff_value, int stack_size,
                               BuffApplyAs apply_as);
  /// Returns a buff's new remaining time after its total duration has changed. The remaining time
  /// changes by the same amount, but not below 0. Negative times mean that the buff never ends.
  static int UpgradeTime(int remaining, int old_total, int new_total);
  /// Whether the buff can affect a hit with these damage tags. The buff's owner either deals or
  /// receives the hit. `other` is the owner's opponent, or null.
  bool AreAllTagsValidated(const Entity* other, BuffInfo::Texts damage_tags) const;
  /// Decides at random whether the buff affects a hit, according to the buff's chance. A chance of
  /// 100 % uses no random number.
  bool RollForProc(SimRand& rng) const;

  const BuffInfo& GetInfo() const { return *info_; }
  /// Empty if the buff has no source.
  InstanceId GetSourceInstanceId() const { return source_; }
  bool IsActive() const { return stack_size_ > 0; }
  uint32_t GetStackSize() const { return stack_size_; }
  int GetValue() const { return value_; }
  /// Negative means that the buff never ends.
  int GetDuration() const { return duration_; }
  int GetRemainingTime() const { return remaining_time_; }
  /// The key of the buff's script in its owner's `ScriptComponent`; empty if it has no script.
  const std::string& GetScriptKey() const { return script_key_; }

  void AddState(StateHash& hash) const;

  /// The attacker and the victim of the latest hit whose damage the buff has changed. Empty if the
  /// buff's script was already notified.
  std::optional<BuffProcEventInfo> ProcEventInfo;

 private:
  void OnStacksChanged(Entity& owner);
  /// Grants a tag to the owner or disables one of its capabilities. Undoes this if `is_held` is
  /// false. `hold` is an index into one list: first the tags that the buff grants, then the
  /// capabilities that it disables.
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
  int time_to_next_proc_ = 0;  // Negative if no periodic effect is pending.
  bool has_procced_ = false;
};

}  // namespace Vantor
