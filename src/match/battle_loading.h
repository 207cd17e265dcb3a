#pragma once

namespace Vantor {

/// How far a battle has loaded. What it needs comes in any order; what has come stays.
class BattleLoading {
 public:
  enum Need : unsigned {
    Map = 1,
    /// Those of the map that take part.
    Objects = 2,
    /// The one whom the player of this device leads.
    Hero = 4,
    /// All players have reported the rest.
    Players = 8
  };

  void Add(Need need) { there_ |= need; }
  bool Has(Need need) const { return (there_ & need) != 0; }
  bool HasAll() const { return there_ == (OWN | Players); }

  // True once each, when their time has come.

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
