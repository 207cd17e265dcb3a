#pragma once

#include <span>

#include "combat/health/formula_evaluator.h"
#include "shared_support/formula/formula_method.h"

namespace Vantor {

namespace TarvoShared {
struct CharacterData;
}

/// The object "character" in formulas: the level and upgrades of the formula's source.
struct FormulaCharacter {
  static std::span<const Portway::FormulaMethod> GetFormulaMethods();

  const TarvoShared::CharacterData* Data = nullptr;

 private:
  template <int slot>
  int32_t GetTier() const;
  template <auto member>
  int32_t GetValue() const;
};

/// The object "entity" in formulas: the present state of the formula's source and target. For a
/// destroyed entity, health and distance are 0, but the ratings of its weapon, armour and abilities
/// are still available.
struct FormulaEntity {
  static std::span<const Portway::FormulaMethod> GetFormulaMethods();

  FormulaVariables Variables;

 private:
  using Party = Pellix::InstanceId FormulaVariables::*;

  template <Party party, auto ask>
  int32_t GetHealth() const;
  template <Party party, int slot>
  int32_t GetRating() const;
  template <auto compute>
  int32_t GetEnvironmentalDamage() const;
  int32_t IsTargetCovered() const;
  /// The distance from source to target, in thousandths of a unit.
  int32_t GetDistanceToTarget() const;
  /// How far the attack was charged, from 0 to 100.
  int32_t GetChargePct() const;
};

}  // namespace Vantor
