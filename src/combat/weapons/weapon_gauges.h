#pragma once

#include <algorithm>
#include <utility>

#include "entities/state_hash.h"

namespace Vantor {

/// How hot a weapon is. One that reaches `MAX_HEAT` is overheated until it is quite cold.
struct WeaponHeat {
  static constexpr float MAX_HEAT = 100;

  /// Returns whether that has overheated it. There is no upper limit.
  bool Set(float value) {
    Value = value;
    if (value < MAX_HEAT || IsOverheated) return false;
    IsOverheated = true;
    return true;
  }
  /// Returns whether that has ended an overheat. `dt` is in seconds.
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
  // Including buffs.
  int PerShot = 0;
  int NormalCoolingPerSec = 0;
  int OverheatCoolingPerSec = 0;
};

/// How far a weapon is charged.
struct WeaponCharge {
  /// Both in seconds.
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
