#include "screens/hud/weapon_meters.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "combat/weapons/weapon_sim_component.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "core/host/service.h"
#include "core/utils/easing.h"
#include "platform/math/numbers.h"
#include "platform/rendering/color32.h"
#include "screens/hud/hud_utils.h"
#include "ui/bindings/hud_elements.h"
#include "ui/widgets/ui_colors.h"

namespace Vantor {
namespace {

constexpr float kGlowTriggerRatio = 0.5F;
constexpr Color kMinChargeColor = {0.47F, 0.63F, 0.72F, 0.4F};
constexpr Color kChargeColor = {0.47F, 0.63F, 0.72F, 0.8F};
constexpr Color kFullChargeColor = {0.45F, 0.87F, 0.96F, 0.8F};

void SetArcs(IProgressImage& left, IProgressImage& right, float fill, const Color& color) {
  for (IProgressImage* arc : {&left, &right}) {
    arc->SetFillAmount(fill);
    arc->SetColor(color);
  }
}

}  // namespace

// Heat

float WeaponHeatMeterView::GetDisplayedHeat(float heat) {
  return std::clamp(Easing::SineEaseIn(heat, -0.05F, 1, 1), 0.F, 1.F);
}

Color WeaponHeatMeterView::GetHeatColor(float displayed_heat) {
  using namespace UIUtils;
  if (displayed_heat < 0.5F) {
    return Mix(WEAPON_OVERHEAT_LOW, WEAPON_OVERHEAT_MEDIUM, displayed_heat / 0.5F);
  }
  return Mix(WEAPON_OVERHEAT_HIGH, WEAPON_OVERHEAT_MAX,
             std::max(displayed_heat - 0.75F, 0.F) / 0.25F);
}

void WeaponHeatMeterView::UpdateHeat() {
  const auto* weapon = HudUtils::GetHero().Find<WeaponSimComponent>();
  SetWeaponOverheatMode(weapon && weapon->IsCoolingFromHeat());
  if (weapon && weapon->GetInfo().IsChargeShot) return;

  const float heat = weapon ? std::clamp(weapon->GetHeatPercentage(), 0.F, 1.F) : 0;
  const float shown = is_in_overheat_ ? heat : GetDisplayedHeat(heat);
  SetArcs(elements_.GetHeatLeftImage(), elements_.GetHeatRightImage(), shown,
          GetHeatColor(is_in_overheat_ ? 1 : shown));
  if (!weapon || !is_in_overheat_) return;
  elements_.GetTriggerOverheatImage().SetFillAmount(heat);
  const auto rate = static_cast<float>(std::max(weapon->GetTotalOverheatCoolingPerSec(), 1));
  elements_.GetOverheatCountdownLabel().SetText(
      Numbers::ToText(Numbers::ToInt32(std::ceil(weapon->GetHeatValue() / rate))));
}

void WeaponHeatMeterView::SetWeaponOverheatMode(bool is_overheated) {
  elements_.GetOverheatSymbolImage().SetAnimatorBool("Overheat", is_overheated);
  elements_.GetTriggerButton().SetAnimatorBool("Overheat", is_overheated);
  elements_.GetReticleContainerImage().SetAnimatorBool("overheat_countdown_on", is_overheated);
  elements_.GetReticleContainerImage().SetAnimatorBool("heat_meter_on", is_overheated);
  if (!is_overheated) elements_.GetTriggerOverheatImage().SetFillAmount(0);

  // The message is only set on a change, since another one may have replaced it.
  if (std::exchange(is_in_overheat_, is_overheated) == is_overheated) return;
  elements_.GetWarningElement().SetAnimatorBool("isWarning", is_overheated);
  if (is_overheated) {
    elements_.GetWarningLabel().SetText(Service::GetLang().Get(StringId::WEAPON_OVERHEATED));
  }
}

// Charge

WeaponChargeShotView::WeaponChargeShotView(HudElements& elements)
    : elements_(elements),
      minimum_marks_{&elements.GetHeatLeftImage().CloneProgressImage(),
                     &elements.GetHeatRightImage().CloneProgressImage()} {}

void WeaponChargeShotView::UpdateCharge() {
  const auto* weapon = HudUtils::GetHero().Find<WeaponSimComponent>();
  const bool charges = weapon && weapon->GetInfo().IsChargeShot;
  const bool is_charging = charges && weapon->IsChargingUp() && weapon->IsEnabled();
  const float charge = charges ? weapon->GetChargePct() : 0;
  const float minimum = charges ? weapon->GetInfo().MinChargePct : 0;
  const Color color =
      is_charging && charge >= minimum ? Mix(kChargeColor, kFullChargeColor, charge) : kChargeColor;

  SetArcs(*minimum_marks_[0], *minimum_marks_[1], minimum, kMinChargeColor);
  SetArcs(elements_.GetChargeLeftImage(), elements_.GetChargeRightImage(), charge, color);
  if (charges) SetArcs(elements_.GetHeatLeftImage(), elements_.GetHeatRightImage(), charge, color);
  elements_.GetReticleContainerImage().SetAnimatorBool("charge_glow_on",
                                                       is_charging && charge > kGlowTriggerRatio);
  SetFullCharge(is_charging && charge >= 1);
}

void WeaponChargeShotView::SetFullCharge(bool is_full) {
  if (std::exchange(is_full_, is_full) == is_full) return;
  elements_.GetWarningElement().SetAnimatorBool("ShowCharge", is_full);
  if (!is_full) return;
  elements_.GetWarningLabel().SetText(Service::GetLang().Get(StringId::MAXIMUM_CHARGE));
  elements_.GetReticleContainerImage().SetAnimatorTrigger("show_pulse");
}

}  // namespace Vantor
