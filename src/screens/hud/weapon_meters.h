#pragma once

#include <array>

#include "core/vantor.h"
#include "ui/framework/elements.h"

// The two arcs beside the reticle. The kind of the hero's weapon says which of these has them.

namespace Vantor {

class HudElements;

class WeaponHeatMeterView {
 public:
  explicit WeaponHeatMeterView(HudElements& elements) : elements_(elements) {}

  /// Once a frame.
  void UpdateHeat();

  /// How much of the arcs a heat from 0 to 1 fills: the first shots hardly count.
  static float GetDisplayedHeat(float heat);
  static Color GetHeatColor(float displayed_heat);

 private:
  void SetWeaponOverheatMode(bool is_overheated);

  HudElements& elements_;
  bool is_in_overheat_ = false;
};

class WeaponChargeShotView {
 public:
  explicit WeaponChargeShotView(HudElements& elements);

  /// Once a frame.
  void UpdateCharge();

 private:
  void SetFullCharge(bool is_full);

  HudElements& elements_;
  /// How far a shot must be charged.
  std::array<IProgressImage*, 2> minimum_marks_;
  bool is_full_ = false;
};

}  // namespace Vantor
