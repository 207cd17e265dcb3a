#pragma once

namespace Vantor {

/// The progress of a battle's loading. Its parts are loaded in any order, and stay loaded.
class BattleLoading {
 public:
  enum Need : unsigned {
    Map = 1,
    /// Those of the map that take part.
    Objects = 2,
    /// The hero that this device's player controls.
    Hero = 4,
    /// All players have reported the rest.
    Players = 8
  };

  void Add(Need need) { there_ |= need; }
  bool Has(Need need) const { return (there_ & need) != 0; }
  bool HasAll() const { return there_ == (OWN | Players); }

  // Each returns true once, when its conditions are met.

  /// This device has loaded.
  bool TryShow() { return TryGoOn(Stage::Loading, Stage::Shown, (there_ & OWN) == OWN); }
  /// The scripts may be let go.
  bool TryBegin() { return TryGoOn(Stage::Shown, Stage::Begun, HasAll()); }

  bool HasBegun() const { return stage_ == Stage::Begun; }

 private:
  enum class Stage { Loading, Shown, Begun };
  static constexpr unsigned OWN = Map | Objects | Hero;

  bool TryGoOn(Stage from, Stage to, bool is_time) {
    if (stage_ != from || !is_time) return false;
    stage_ = to;
    return true;
  }

  unsigned there_ = 0;
  Stage stage_ = Stage::Loading;
};

}  // namespace Vantor
