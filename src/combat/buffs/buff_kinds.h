#pragma once

#include <span>

#include "combat/capabilities.h"
#include "content/schema/combat_words.h"

namespace Vantor {

class Buff;

/// What sets the buffs of one `BuffModifier` apart. A kind with none of these only changes a number
/// when somebody asks the `BuffController` for it.
struct BuffKind {
  static const BuffKind& Of(BuffModifier modifier);

  BuffModifier Modifier;
  /// What the owner cannot do while it lasts.
  std::span<const Capability> Blocks = {};
  /// Lets a component that keeps the changed number take it anew, after each change of the stacks.
  void (*Recompute)(Entity& owner) = nullptr;
  /// What it does now and then.
  void (*TriggerProc)(const Buff& buff, Entity& owner) = nullptr;
  /// Its value is a rating, so only `BuffApplyAs::Relative` makes sense.
  bool IsRating = false;
};

}  // namespace Vantor
