/*
 * Reads one row of the sheet `Buffs` into a `BuffInfo` and evaluates the row's formulas. The
 * constructor reads the cells once, and most texts stay views into the content. The formulas are
 * kept as text and evaluated anew in each call, because the result depends on the source and the
 * target.
 */
#include "combat/buffs/buff_info.h"

#include "combat/health/formula_evaluator.h"
#include "content/content_database.h"
#include "content/schema/combat_sheets.h"
#include "core/logging/debug.h"
#include "core/utils/string_utils.h"
#include "game/game_service.h"

namespace Vantor {

static int EvaluateBuffFormula(std::string_view formula, InstanceId source, InstanceId target) {
  // An empty duration formula therefore means 0 ms, not an endless buff, which needs a negative
  // number.
  if (formula.empty()) return 0;
  // If a buff has no source, such as the buff of a passive ability, its owner is used as the
  // source.
  if (source.IsEmpty()) source = target;
  return GameService::Get().FormulaEvaluator->EvaluateFormula(formula,
                                                              {.Source = source, .Target = target});
}

BuffInfo::BuffInfo(std::string_view buff_uid) : Uid(buff_uid) {
  using Id = BuffsColumnId;
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::Buffs, buff_uid);
  // The constructor goes on after the error, so callers get an object without effect and needn't
  // handle a missing one.
  if (!row.Exists()) Debug::LogErrorFormat("Buff does not exist! {0}", buff_uid);
  const auto text = [&](Column column) { return row.GetString(column, ""); };

  // `BuffManager` fills its map from the same `GetOrder()`, which lets peers turn this index back
  // into the uid.
  NetworkIndex = row.GetOrder();
  Modifier = StringUtils::ParseEnum<BuffModifier>(text(Id::Modifier));
  ApplyValueAs = StringUtils::ParseEnum<BuffApplyAs>(text(Id::ApplyValueAs));
  ValueFormula = text(Id::ValueFormula);
  DurationFormula = text(Id::DurationFormula);
  MaxStackFormula = text(Id::MaxStackFormula);
  ProcChanceFormula = text(Id::ProcChanceFormula);
  IsRefreshOnStack = row.GetBool(Id::IsRefreshing);
  FirstProcDelay = row.GetInt(Id::FirstProcDelay);
  ProcDelay = row.GetInt(Id::ProcDelay);
  Tags = row.GetStringArray(Id::Tags);
  CancelTags = row.GetStringArray(Id::CancelTags);
  PreventTags = row.GetStringArray(Id::PreventTags);
  ApplyRestrictions = row.GetStringArray(Id::ApplyRestrictions);
  TargetValidators = row.GetStringArray(Id::TargetValidators);
  GrantTags = row.GetStringArray(Id::GrantTags);
  StatusEffect = row.GetInt(Id::StatusEffect);
  ApplyTimeline = text(Id::ApplyTimeline);
  ApplyScriptId = text(Id::ApplyScriptId);
  Category = StringUtils::ParseEnum<BuffCategory>(text(Id::Category));
  IsPositive = row.GetBool(Id::IsPositive);
  IconAsset = text(Id::IconAsset);
  SpawnVfx = text(Id::SpawnVfx);
  KillVfx = text(Id::KillVfx);
}

int BuffInfo::CalculateValue(InstanceId source, InstanceId target) const {
  return EvaluateBuffFormula(ValueFormula, source, target);
}

int BuffInfo::CalculateDuration(InstanceId source, InstanceId target) const {
  return EvaluateBuffFormula(DurationFormula, source, target);
}

int BuffInfo::CalculateMaxStack(InstanceId source, InstanceId target) const {
  return EvaluateBuffFormula(MaxStackFormula, source, target);
}

int BuffInfo::CalculateProcChance(InstanceId source, InstanceId target) const {
  // This case is handled here because `EvaluateBuffFormula` would return 0 for it, and the buff
  // would then never affect a hit instead of always.
  if (ProcChanceFormula.empty()) return PROC_CHANCE_MAX;
  return EvaluateBuffFormula(ProcChanceFormula, source, target);
}

}  // namespace Vantor
