/*
 * Evaluates formulas given as text, using one set of names that lasts as long as the evaluator.
 * The constructor fills in the constants and links "entity" to a permanent object. Each evaluation
 * only replaces the contents behind "entity" and "character", computes the value, and then
 * restores the previous contents for a formula that may be waiting outside.
 */
#include "combat/health/formula_evaluator.h"

#include "combat/health/formula_objects.h"
#include "content/configs/constants.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "match/battle_context.h"
#include "player_model/context/game_constants.h"
#include "shared_support/formula/evaluator.h"
#include "shared_support/formula/formula_variable.h"

namespace Vantor {
namespace {

namespace GameConstants = TarvoShared::GameConstants;

// The constants that formulas can use, by their name within "const".
constexpr std::pair<std::string_view, TarvoShared::Constant<int32_t>> kFormulaConstants[] = {
    {"powerRankModifier", GameConstants::POWER_RANK_MODIFIER},
    {"powerUpgradeModifier", GameConstants::POWER_UPGRADE_MODIFIER},
    {"powerLevelModifier", GameConstants::POWER_LEVEL_MODIFIER},
    {"baseHealth", GameConstants::BASE_HEALTH},
    {"baseDamageRating", GameConstants::BASE_DAMAGE_RATING},
    {"baseDamageScale", GameConstants::BASE_DAMAGE_SCALE},
    {"baseDamageRatingPve", GameConstants::BASE_DAMAGE_RATING_PVE},
    {"baseDamageScalePve", GameConstants::BASE_DAMAGE_SCALE_PVE},
};

}  // namespace

// `Names` must come first, because `CharacterName` and `Evaluator` refer to it on construction.
// `Names` in turn points to `Character` and `Entity`, so a context must stay at its address.
struct FormulaEvaluator::Context {
  void SetVariables(const FormulaVariables& variables, const TarvoShared::CharacterData* data) {
    Entity.Variables = variables;
    Character.Data = data;
    // Without data, the name leads to null instead of an object whose methods would dereference a
    // null `Data`.
    CharacterName = static_cast<const FormulaCharacter*>(data ? &Character : nullptr);
  }

  Portway::FormulaVariable Names;
  Portway::FormulaVariable& CharacterName = Names[Constants::VARIABLE_CHARACTER];
  FormulaCharacter Character;
  FormulaEntity Entity;
  Portway::Evaluator Evaluator{Names};
};

FormulaEvaluator::FormulaEvaluator() : context_(std::make_unique<Context>()) {
  for (const auto& [name, constant] : kFormulaConstants) {
    context_->Names[Constants::VARIABLE_CONST][name] =
        TarvoShared::ConstantUtils::Get(Service::GetContentDatabase(), constant);
  }
  context_->Names[Constants::VARIABLE_ENTITY] = &std::as_const(context_->Entity);
}

// Defined here because `Context` must be a complete type when the `unique_ptr` deletes it.
FormulaEvaluator::~FormulaEvaluator() = default;

int FormulaEvaluator::EvaluateFormula(std::string_view formula, const FormulaVariables& variables) {
  const TarvoShared::CharacterData* data = BattleContext::FindCharacterData(variables.Source);
  // A source that is no character is fine and logs nothing. An error is logged only if a character
  // has an entity but no data, and the formula is evaluated even then.
  if (const auto* info = data ? nullptr : BattleContext::FindCharacterInfo(variables.Source);
      info && info->Entity) {
    Debug::LogErrorFormat("Undefined character data! {0}", info->Entity.Get()->ToText());
  }

  // Formulas may be nested, so the variables of the outer formula are restored below.
  const FormulaVariables outer_variables = context_->Entity.Variables;
  const TarvoShared::CharacterData* outer_data = context_->Character.Data;
  context_->SetVariables(variables, data);
  int value = 0;
  // Exceptions must not leave this function, or the outer formula would continue with the
  // variables of the inner one. After a failure, `value` is still 0.
  try {
    value = context_->Evaluator.EvaluateInt(formula);
  } catch (const std::exception& error) {
    Debug::LogErrorFormat("Could not evaluate formula {0} ({1})", formula, error.what());
  }
  context_->SetVariables(outer_variables, outer_data);
  return value;
}

void FormulaEvaluator::ResetBaseEvaluator() { context_->Evaluator.ResetExpressions(); }

}  // namespace Vantor
