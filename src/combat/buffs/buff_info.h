#pragma once

#include <span>
#include <string>
#include <string_view>

#include "content/schema/combat_words.h"
#include "core/vantor.h"
#include "entities/instance_id.h"

namespace Vantor {

/// The data of one row of the content sheet `Buffs`, shared by all buffs that this row defines. The
/// strings are valid as long as the content is loaded. Times are milliseconds.
struct BuffInfo {
  using Texts = std::span<const std::string_view>;

  /// The value of `CalculateProcChance` that means 100 %.
  static constexpr int PROC_CHANCE_MAX = 10000;

  /// For an unknown uid, logs an error; such a buff has no effect and ends in the next step.
  explicit BuffInfo(std::string_view buff_uid);

  // The following functions evaluate formulas of the buff's row. `source` has caused the buff,
  // `target` is the buff's owner. An empty formula results in 0, except in `CalculateProcChance`.

  /// The value of a single stack.
  int CalculateValue(InstanceId source, InstanceId target) const;
  /// Negative for a buff that never ends.
  int CalculateDuration(InstanceId source, InstanceId target) const;
  /// The maximum number of stacks. 0 means no limit; if the number is negative, no stack can be
  /// added.
  int CalculateMaxStack(InstanceId source, InstanceId target) const;
  /// The chance that the buff affects a hit, from 0 to `PROC_CHANCE_MAX`. Without a formula it is
  /// `PROC_CHANCE_MAX`.
  int CalculateProcChance(InstanceId source, InstanceId target) const;

  std::string Uid;
  /// The index that stands for the row in network messages; -1 if there is no such row.
  int NetworkIndex = -1;

  BuffModifier Modifier = {};
  BuffApplyAs ApplyValueAs = {};
  std::string_view ValueFormula;
  std::string_view DurationFormula;
  std::string_view MaxStackFormula;
  std::string_view ProcChanceFormula;
  /// Whether each application restarts the duration. It always restarts if the buff has only one
  /// stack afterwards.
  bool IsRefreshOnStack = false;

  // For buffs that periodically deal damage or heal: the delay before the first effect, and the
  // delay between two effects. If `FirstProcDelay` is negative, `ProcDelay` is used instead. If
  // `ProcDelay` is negative, the effect happens once, or never if both are negative.
  int FirstProcDelay = 0;
  int ProcDelay = 0;

  /// The tags of this buff and of the damage that it deals.
  Texts Tags;
  /// Applying this buff removes the owner's buffs with another uid and one of these tags.
  Texts CancelTags;
  /// While this buff is active, no buff that has one of these tags can be applied to the owner.
  Texts PreventTags;
  /// The owner must have all these tags, or no stack is added.
  Texts ApplyRestrictions;
  /// The buff affects a hit only if each of these tags belongs to the damage or to the owner's
  /// opponent.
  Texts TargetValidators;
  /// Tags that the owner has as long as the buff lasts.
  Texts GrantTags;
  /// How severely the buff impairs its owner. Above 0 an animation plays, and humanoids don't turn.
  int StatusEffect = 0;

  /// The timeline that is played each time the buff is applied.
  std::string_view ApplyTimeline;
  /// The script that runs on the owner as long as the buff lasts.
  std::string_view ApplyScriptId;

  // The following fields are only used to display the buff.
  BuffCategory Category = {};
  bool IsPositive = false;
  std::string_view IconAsset;
  std::string_view SpawnVfx;
  std::string_view KillVfx;
};

}  // namespace Vantor
