#pragma once

namespace Vantor {

/// The progress of a battle's loading. Its parts are loaded in any order, and stay loaded.
class BattleLoading {
 public:
  enum Need : unsigned {
    Map = 1,
    /// The map's dynamic objects.
    Objects = 2,
    /// The hero that this device's player controls.
    Hero = 4,
    /// All players have reported that they have loaded, or the wait for them has timed out.
    Players = 8
  };

  void Add(Need need) { there_ |= need; }
  bool Has(Need need) const { return (there_ & need) != 0; }
  bool HasAll() const { return there_ == (OWN | Players); }

  // Each of these functions returns true only once.

  /// True when this device has loaded.
  bool TryShow() { return TryGoOn(Stage::Loading, Stage::Shown, (there_ & OWN) == OWN); }
  /// True when all players have loaded, so that the scripts may begin.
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
