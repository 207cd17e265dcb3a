#pragma once

#include <span>

#include "combat/capabilities.h"
#include "content/schema/combat_words.h"

namespace Vantor {

class Buff;

/// The behaviour of all buffs with the same `BuffModifier`. All fields except `Modifier` are
/// optional.
struct BuffKind {
  static const BuffKind& Of(BuffModifier modifier);

  BuffModifier Modifier;
  /// Capabilities that are disabled for the owner as long as the buff lasts.
  std::span<const Capability> Blocks = {};
  /// Called after each change of the buff's stacks. Recomputes a stored value that depends on the
  /// buff, such as the owner's speed.
  void (*Recompute)(Entity& owner) = nullptr;
  /// Performs the buff's periodic effect, such as damage.
  void (*TriggerProc)(const Buff& buff, Entity& owner) = nullptr;
  /// Whether the buff's value is a damage rating, which `DamageManager` converts into health
  /// points. Such buffs must use `BuffApplyAs::Relative`.
  bool IsRating = false;
};

}  // namespace Vantor
