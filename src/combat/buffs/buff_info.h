#pragma once

#include <span>
#include <string>
#include <string_view>

#include "content/schema/combat_words.h"
#include "core/vantor.h"
#include "entities/instance_id.h"

namespace Vantor {

/// A row of the sheet `Buffs`, which all buffs made of it share. Its texts live as long as the
/// content; times are milliseconds.
struct BuffInfo {
  using Texts = std::span<const std::string_view>;

  /// A chance that never fails.
  static constexpr int PROC_CHANCE_MAX = 10000;

  /// Without a row it logs an error, has no effect and ends at once.
  explicit BuffInfo(std::string_view buff_uid);

  // Between two entities of the current simulation. An empty formula gives 0.

  /// The value of each stack.
  int CalculateValue(InstanceId source, InstanceId target) const;
  /// Negative for a buff that never ends.
  int CalculateDuration(InstanceId source, InstanceId target) const;
  /// 0 is no limit; below that no stack is ever added.
  int CalculateMaxStack(InstanceId source, InstanceId target) const;
  /// That it works on a blow; certain without a formula.
  int CalculateProcChance(InstanceId source, InstanceId target) const;

  std::string Uid;
  /// The row's number in messages to peers; -1 without a row.
  int NetworkIndex = -1;

  BuffModifier Modifier = {};
  BuffApplyAs ApplyValueAs = {};
  std::string_view ValueFormula;
  std::string_view DurationFormula;
  std::string_view MaxStackFormula;
  std::string_view ProcChanceFormula;
  /// Every stack restarts the time, not only the first.
  bool IsRefreshOnStack = false;

  // For buffs that harm or heal periodically. A negative first delay means the same as the others;
  // if those are negative, it happens only once.
  int FirstProcDelay = 0;
  int ProcDelay = 0;

  /// Its own, by which others cancel and prevent it. The damage that it deals carries them too.
  Texts Tags;
  Texts CancelTags;
  Texts PreventTags;
  /// All of them must be the owner's, or no stack is added.
  Texts ApplyRestrictions;
  /// Each must be the other party's or the damage's, or it leaves a blow as it is.
  Texts TargetValidators;
  /// The owner has them while it lasts.
  Texts GrantTags;
  /// Above 0 the owner is visibly stricken, the higher the worse.
  int StatusEffect = 0;

  /// Plays at each stack.
  std::string_view ApplyTimeline;
  /// Runs on the owner while it is there.
  std::string_view ApplyScriptId;

  // The view
  BuffCategory Category = {};
  bool IsPositive = false;
  std::string_view IconAsset;
  std::string_view SpawnVfx;
  std::string_view KillVfx;
};

}  // namespace Vantor
