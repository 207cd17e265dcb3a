#pragma once

#include <span>

#include "combat/capabilities.h"
#include "content/schema/combat_words.h"

namespace Vantor {

class Buff;

/// The special behaviour of the buffs of one `BuffModifier`. A kind with none of these only changes
/// a value when the `BuffController` computes it.
struct BuffKind {
  static const BuffKind& Of(BuffModifier modifier);

  BuffModifier Modifier;
  /// Capabilities that the owner loses while it lasts.
  std::span<const Capability> Blocks = {};
  /// After each change of the stacks, updates a component that stores the changed value.
  void (*Recompute)(Entity& owner) = nullptr;
  /// Its periodic effect.
  void (*TriggerProc)(const Buff& buff, Entity& owner) = nullptr;
  /// Its value is a rating, so only `BuffApplyAs::Relative` makes sense.
  bool IsRating = false;
};

}  // namespace Vantor
