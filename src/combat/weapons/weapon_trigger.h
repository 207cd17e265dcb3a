#pragma once

#include <cstdint>

#include "entities/state_hash.h"

namespace Vantor {

/// The state of a weapon's trigger. Whether the weapon can fire is decided by `WeaponSimComponent`.
class WeaponTrigger {
 public:
  /// A queued shot expires after this many seconds.
  static constexpr float QUEUED_ATTACK_LIFETIME = 2;

  // These three functions press the trigger. Weapons that charge use `Charge`, and all others
  // `Queue`. Automatic weapons also use `Hold`.

  /// Requests one shot, which is fired even if the trigger is released first.
  void Queue() {
    state_ = IsHeld() ? State::HeldAndQueued : State::Queued;
    age_ = 0;
  }
  /// Requests shots until the trigger is released.
  void Hold() { state_ = IsQueued() ? State::HeldAndQueued : State::Held; }
  /// Requests one shot, which is fired when the trigger is released.
  void Charge() {
    state_ = State::Charging;
    age_ = 0;
  }

  /// Releases the trigger. `fires`: whether a single requested shot is still fired.
  void Release(bool fires) {
    state_ = fires && (IsQueued() || IsCharging()) ? State::Queued : State::Free;
  }

  /// Removes the request for a single shot after the shot was fired or has expired.
  void Unqueue() {
    if (IsQueued()) state_ = IsHeld() ? State::Held : State::Free;
  }
  void Wait(float dt) {
    if (!IsQueued()) return;
    age_ += dt;
    if (age_ >= QUEUED_ATTACK_LIFETIME) Unqueue();
  }

  bool IsFree() const { return state_ == State::Free; }
  bool IsQueued() const { return state_ == State::Queued || state_ == State::HeldAndQueued; }
  bool IsHeld() const { return state_ == State::Held || state_ == State::HeldAndQueued; }
  bool IsCharging() const { return state_ == State::Charging; }
  /// Whether automatic fire or a charge is active, which ends when the trigger is released.
  bool IsPressed() const { return IsHeld() || IsCharging(); }
  /// Whether a shot should be fired as soon as the weapon is ready.
  bool WantsShot() const { return IsHeld() || IsQueued(); }

  void AddState(Pellix::StateHash& hash) const { hash.Add(state_, IsQueued() ? age_ : 0); }

 private:
  enum class State : uint8_t { Free, Queued, Held, HeldAndQueued, Charging };

  State state_ = State::Free;
  /// Age of the queued shot, in seconds.
  float age_ = 0;
};

}  // namespace Vantor
