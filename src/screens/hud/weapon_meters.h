#pragma once

#include <array>

#include "core/vantor.h"
#include "ui/framework/elements.h"

// The two arcs beside the reticle. They show heat or charge, depending on the hero's weapon.

namespace Vantor {

class HudElements;

class WeaponHeatMeterView {
 public:
  explicit WeaponHeatMeterView(HudElements& elements) : elements_(elements) {}

  /// Call this once a frame.
  void UpdateHeat();

  /// `heat` and the result: 0 to 1. The first shots hardly show.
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

  /// Call this once a frame.
  void UpdateCharge();

 private:
  void SetFullCharge(bool is_full);

  HudElements& elements_;
  /// Marks on the arcs that show the least charge for a shot.
  std::array<IProgressImage*, 2> minimum_marks_;
  bool is_full_ = false;
};

}  // namespace Vantor
