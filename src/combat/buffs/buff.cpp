/*
 * Tracks one buff on one owner: its stacks, its remaining time and the time to its next proc.
 * Adding, removing and clearing stacks all lead to `OnStacksChanged`, which matches the granted
 * tags and blocked capabilities to whether the buff is active, then recomputes what depends on it.
 * `ProcessBuff` advances the timers and ends the buff when its time is up. Modifier results are
 * saturated, so that large values do not wrap around.
 */
#include "combat/buffs/buff.h"

#include <algorithm>

#include "combat/buffs/buff_kinds.h"
#include "combat/buffs/buff_sim_component.h"
#include "combat/health/incapacitated_component.h"
#include "core/utils/math_utils.h"
#include "core/utils/sim_rand.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/state_hash.h"
#include "match/battle_context.h"
#include "script/script_component.h"
#include "shared_support/integers.h"

namespace Vantor {

using Portway::SharedUtils::Saturate;

// The source is part of the key, so the scripts of one buff from two sources have different keys.
static std::string MakeBuffScriptKey(InstanceId source, const BuffInfo& info) {
  if (info.ApplyScriptId.empty()) return "";
  return source.IsEmpty() ? Format("{0}_{1}", ScriptId::BUFF, info.Uid)
                          : Format("{0}_{1}_{2}", ScriptId::BUFF, info.Uid, source.ToText());
}

Buff::Buff(InstanceId source, InstanceId owner, std::shared_ptr<const BuffInfo> info)
    : info_(std::move(info)),
      source_(source),
      script_key_(MakeBuffScriptKey(source, *info_)),
      value_(info_->CalculateValue(source, owner)),
      duration_(info_->CalculateDuration(source, owner)),
      max_stack_(info_->CalculateMaxStack(source, owner)),
      proc_chance_(info_->CalculateProcChance(source, owner)) {}

void Buff::AddStack(Entity& owner) {
  // A `max_stack_` of 0 means no limit. At the limit the count stays, but the timers below can
  // still restart.
  if (max_stack_ == 0 || int64_t{stack_size_} < max_stack_) stack_size_++;
  if (stack_size_ == 1 || info_->IsRefreshOnStack) remaining_time_ = duration_;
  // Until the first proc, each added stack restarts the wait for it; afterwards only refreshing
  // buffs do. If both delays are negative, the timer stays off.
  if (!has_procced_ || info_->IsRefreshOnStack) {
    time_to_next_proc_ = info_->FirstProcDelay < 0 ? info_->ProcDelay : info_->FirstProcDelay;
  }
  OnStacksChanged(owner);
}

void Buff::RemoveStack(Entity& owner) {
  if (stack_size_ == 0) return;
  stack_size_--;
  OnStacksChanged(owner);
}

void Buff::ClearStacks(Entity& owner) {
  // Nothing is left to do if the buff has no stacks, and has released all its granted tags and
  // blocked capabilities.
  if (stack_size_ == 0 && holds_taken_ == 0) return;
  stack_size_ = 0;
  OnStacksChanged(owner);
}

void Buff::OnStacksChanged(Entity& owner) {
  const BuffKind& kind = BuffKind::Of(info_->Modifier);
  const size_t hold_count = info_->GrantTags.size() + kind.Blocks.size();
  // A hold is a tag that the buff grants, or a capability that it blocks. `holds_taken_` must
  // change before `SetHold` is called, because event observers may call this function again.
  while (holds_taken_ != (IsActive() ? hold_count : 0)) {
    // The state is read anew for each hold, so if an observer ends the buff halfway, no more holds
    // are taken and the earlier ones are released. Release runs backwards: with two tags and one
    // block, 2, 1, 0.
    if (IsActive()) {
      SetHold(owner, holds_taken_++, true);
    } else {
      SetHold(owner, --holds_taken_, false);
    }
  }
  if (kind.Recompute) kind.Recompute(owner);
}

void Buff::SetHold(Entity& owner, size_t hold, bool is_held) const {
  const BuffInfo::Texts tags = info_->GrantTags;
  // Tags come first in the numbering: with two tags, hold 2 is the first blocked capability.
  if (hold < tags.size()) {
    owner.Get<BuffSimComponent>()->SetTagGranted(tags[hold], is_held);
  } else {
    const Capability blocked = BuffKind::Of(info_->Modifier).Blocks[hold - tags.size()];
    auto* incapacitated = owner.Get<IncapacitatedComponent>();
    if (incapacitated) incapacitated->SetIncapacitate(blocked, is_held);
  }
}

bool Buff::ProcessBuff(Entity& owner, uint32_t dt) {
  if (!IsActive()) return true;
  int overflow = 0;
  // A negative duration never runs out. With 30 left and a step of 50, `overflow` becomes -20.
  if (duration_ >= 0 && remaining_time_ >= 0) {
    remaining_time_ -= static_cast<int>(dt);
    overflow = std::min(remaining_time_, 0);
  }
  ProcessProc(owner, static_cast<int>(dt) + overflow, overflow);
  // A negative `overflow` means that the buff's time ran out in this step. The remaining time is
  // checked again, because event observers may have restarted the buff in the meantime.
  if (overflow < 0 && remaining_time_ < 0) ClearStacks(owner);
  return !IsActive();
}

void Buff::ProcessProc(Entity& owner, int dt, int overflow) {
  const auto trigger = BuffKind::Of(info_->Modifier).TriggerProc;
  if (!trigger || time_to_next_proc_ < 0) return;
  time_to_next_proc_ -= dt;
  if (time_to_next_proc_ > 0) return;
  const int due = time_to_next_proc_;
  // The delay counts from when the proc was due: being 20 late with a delay of 100 leaves 80. If
  // the lateness exceeds the delay, the result is raised to 0, because a negative time means that
  // no proc follows.
  time_to_next_proc_ = info_->ProcDelay < 0 ? -1 : std::max(due + info_->ProcDelay, 0);
  if (overflow < due) return;
  has_procced_ = true;
  trigger(*this, owner);
}

int Buff::UpgradeTime(int remaining, int old_total, int new_total) {
  if (remaining < 0 || new_total < 0) return new_total;
  // Keeps the elapsed time: with 2000 of 5000 left, a new total of 8000 leaves 5000, and one of
  // 2000 leaves 0.
  return std::max(Saturate(int64_t{remaining} + new_total - old_total), 0);
}

int Buff::ApplyBuffModifier(int value, int max) const {
  // A lower damage rating means more damage, so the value is negated.
  const bool is_negated = info_->Modifier == BuffModifier::DamageRating;
  return ApplyBuffModifier(value, max, is_negated ? Saturate(-int64_t{value_}) : value_,
                           static_cast<int>(stack_size_), info_->ApplyValueAs);
}

int Buff::ApplyBuffModifier(int value, int max, int buff_value, int stack_size,
                            BuffApplyAs apply_as) {
  // Without this, the absolute kinds would turn the value into 0 for a buff without stacks.
  if (stack_size < 1) return value;
  const auto percent_of = [&](int total) {
    return int64_t{MathUtils::GetPercent(buff_value, total)};
  };
  switch (apply_as) {
    case BuffApplyAs::RelativePercent:
      // Percentages of the value compound: 10 percent in two stacks turns 100 into 121.
      // Percentages of `max` add up instead: with a `max` of 200, 100 becomes 140.
      for (int i = 0; i < stack_size; i++) value = Saturate(value + percent_of(value));
      return value;
    case BuffApplyAs::RelativePercentOfMax:
      return Saturate(value + percent_of(max) * stack_size);
    case BuffApplyAs::Relative:
      return Saturate(value + int64_t{buff_value} * stack_size);
    case BuffApplyAs::AbsolutePercent:
      for (int i = 0; i < stack_size; i++) value = Saturate(percent_of(value));
      return value;
    case BuffApplyAs::AbsolutePercentOfMax:
      return Saturate(percent_of(max) * stack_size);
    case BuffApplyAs::Absolute:
      return Saturate(int64_t{buff_value} * stack_size);
  }
  return value;
}

bool Buff::AreAllTagsValidated(const Entity* other, BuffInfo::Texts damage_tags) const {
  // Each tag may come from either place. An empty list passes, and without `other` only the damage
  // tags count.
  return std::ranges::all_of(info_->TargetValidators, [&](std::string_view tag) {
    return (other && EntityTagUtils::HasTag(*other, tag)) ||
           std::ranges::find(damage_tags, tag) != damage_tags.end();
  });
}

bool Buff::RollForProc(SimRand& rng) const {
  // A chance at the maximum takes no number from `rng`, so it does not shift later rolls.
  return proc_chance_ >= BuffInfo::PROC_CHANCE_MAX ||
         rng.Range(0, BuffInfo::PROC_CHANCE_MAX) < proc_chance_;
}

void Buff::AddState(StateHash& hash) const {
  hash.Add(info_->Uid, EntityHandle(BattleContext::FindEntity(source_)), value_, duration_,
           max_stack_, proc_chance_, stack_size_, remaining_time_, holds_taken_, time_to_next_proc_,
           has_procced_, ProcEventInfo.has_value());
}

}  // namespace Vantor
