#pragma once

#include <algorithm>
#include <utility>

#include "entities/state_hash.h"

namespace Vantor {

/// The heat of a weapon. At `MAX_HEAT` the weapon overheats, and it stays overheated until the heat
/// is 0 again.
struct WeaponHeat {
  static constexpr float MAX_HEAT = 100;

  /// Returns whether this call has overheated the weapon. The value may exceed `MAX_HEAT`.
  bool Set(float value) {
    Value = value;
    if (value < MAX_HEAT || IsOverheated) return false;
    IsOverheated = true;
    return true;
  }
  /// Returns true in the step in which an overheated weapon has cooled down. `dt` is in seconds.
  bool Cool(float dt) {
    if (Value > 0) {
      Value -= static_cast<float>(IsOverheated ? OverheatCoolingPerSec : NormalCoolingPerSec) * dt;
    }
    if (Value > 0) return false;
    Value = 0;
    return std::exchange(IsOverheated, false);
  }

  void AddState(Pellix::StateHash& hash) const {
    hash.Add(Value, IsOverheated, PerShot, NormalCoolingPerSec, OverheatCoolingPerSec);
  }

  float Value = 0;
  bool IsOverheated = false;
  // The heat that each shot adds and the speeds of cooling, including the effect of buffs.
  int PerShot = 0;
  int NormalCoolingPerSec = 0;
  int OverheatCoolingPerSec = 0;
};

/// The charge of a weapon, which grows while the trigger is held.
struct WeaponCharge {
  /// Charges the weapon for the time `dt`. `full_time`: the time for a full charge. Both are in
  /// seconds.
  void Grow(float dt, float full_time) {
    if (Timer >= full_time) return;
    Timer = std::min(Timer + dt, full_time);
    Pct = Timer / full_time;
  }

  void AddState(Pellix::StateHash& hash) const { hash.Add(Timer, Pct); }

  float Timer = 0;
  /// From 0 to 1.
  float Pct = 0;
};

}  // namespace Vantor
