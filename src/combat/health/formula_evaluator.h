#pragma once

#include <memory>
#include <string_view>

#include "entities/instance_id.h"

namespace Vantor {

struct ProjectileInfo;

/// The variables of a combat formula.
struct FormulaVariables {
  Pellix::InstanceId Source = {};
  Pellix::InstanceId Target = {};
  const ProjectileInfo* Projectile = nullptr;
  /// From 0 to 1, which also stands for what has no charge.
  float ChargePct = 1;
};

/// Evaluates the formulas of health, damage and buffs in the current simulation. They can name
/// "const", some of the game's constants; "character", what the source has been trained to; and
/// "entity", how things stand between source and target.
class FormulaEvaluator {
 public:
  /// The content must be loaded: the constants are read once.
  FormulaEvaluator();
  ~FormulaEvaluator();

  /// 0, with an error in the log, for a formula that is empty or fails. Formulas may nest.
  int EvaluateFormula(std::string_view formula, const FormulaVariables& variables);
  /// Forgets the formulas that it has read.
  void ResetBaseEvaluator();

 private:
  struct Context;

  std::unique_ptr<Context> context_;
};

}  // namespace Vantor
