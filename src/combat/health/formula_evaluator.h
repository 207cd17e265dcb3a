#pragma once

#include <memory>
#include <string_view>

#include "entities/instance_id.h"

namespace Vantor {

struct ProjectileInfo;

/// The inputs of a combat formula.
struct FormulaVariables {
  Pellix::InstanceId Source = {};
  Pellix::InstanceId Target = {};
  const ProjectileInfo* Projectile = nullptr;
  /// How far the attack was charged, from 0 to 1. Attacks without a charge use 1.
  float ChargePct = 1;
};

/// Evaluates the formulas for health, damage and buffs in the current simulation. Formulas can use
/// the objects "const" (some of the game's constants), "character" (the source's level and
/// upgrades) and "entity" (the present state of source and target).
class FormulaEvaluator {
 public:
  /// The content must be loaded, since the constants are read here.
  FormulaEvaluator();
  ~FormulaEvaluator();

  /// Logs an error and returns 0 if the formula is empty or fails. This function may be called
  /// recursively, because a formula can use the results of other formulas.
  int EvaluateFormula(std::string_view formula, const FormulaVariables& variables);
  /// Clears the cache of parsed formulas.
  void ResetBaseEvaluator();

 private:
  struct Context;

  std::unique_ptr<Context> context_;
};

}  // namespace Vantor
