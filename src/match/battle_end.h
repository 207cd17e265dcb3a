#pragma once

namespace Vantor {

/// How far a battle is over. What ends it comes from many sides, perhaps in the same step: whoever
/// brings it on to a stage first does what belongs to that.
class BattleEnd {
 public:
  /// In this order. Some may be skipped, none is repeated.
  enum Stage {
    /// It can still be won.
    Open,
    /// A script has shown the player his victory, and decides it after a scene.
    Celebrated,
    /// The authoritative simulation has a winner. Scripts are notified, but can't change it.
    Decided,
    /// The player sees the result, or an error.
    Told,
    /// The results have arrived, or will not arrive.
    Booked,
    /// On the way home.
    Left
  };

  bool TryGoOn(Stage to) {
    if (Has(to)) return false;
    stage_ = to;
    return true;
  }
  /// Whether this stage was reached.
  bool Has(Stage stage) const { return stage_ >= stage; }

 private:
  Stage stage_ = Open;
};

}  // namespace Vantor
