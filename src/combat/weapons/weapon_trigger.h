#pragma once

#include <cstdint>

#include "entities/state_hash.h"

namespace Vantor {

/// The state of a weapon's trigger. Whether the weapon can fire now is decided by the weapon.
class WeaponTrigger {
 public:
  /// Seconds for which a single shot stays queued.
  static constexpr float QUEUED_ATTACK_LIFETIME = 2;

  // A press, by the kind of weapon. Automatic ones get both of the first two.

  /// One shot, even if the release comes before it.
  void Queue() {
    state_ = IsHeld() ? State::HeldAndQueued : State::Queued;
    age_ = 0;
  }
  /// One shot after the other.
  void Hold() { state_ = IsQueued() ? State::HeldAndQueued : State::Held; }
  /// One shot, which the release sets free.
  void Charge() {
    state_ = State::Charging;
    age_ = 0;
  }

  /// Ends a press, whoever it is that lets go. `fires`: the one shot may still come.
  void Release(bool fires) {
    state_ = fires && (IsQueued() || IsCharging()) ? State::Queued : State::Free;
  }

  /// The one shot has been fired, or is given up.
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
  /// Whether only a release ends what it asks for.
  bool IsPressed() const { return IsHeld() || IsCharging(); }
  /// Whether it asks for a shot as soon as there can be one.
  bool WantsShot() const { return IsHeld() || IsQueued(); }

  void AddState(Pellix::StateHash& hash) const { hash.Add(state_, IsQueued() ? age_ : 0); }

 private:
  enum class State : uint8_t { Free, Queued, Held, HeldAndQueued, Charging };

  State state_ = State::Free;
  /// Age of the queued shot, in seconds.
  float age_ = 0;
};

}  // namespace Vantor
