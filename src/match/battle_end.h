#pragma once

namespace Vantor {

/// The stages of a battle's end. Several events may end the battle, perhaps in the same step: the
/// code that reaches a stage first does the work of that stage.
class BattleEnd {
 public:
  /// The stages follow in this order. Some may be skipped, none is repeated.
  enum Stage {
    /// The battle can still be won.
    Open,
    /// A script shows the player his victory, and will decide the battle after a cinematic.
    Celebrated,
    /// The authoritative simulation has decided the battle. Scripts can't change this any more.
    Decided,
    /// The player sees the result, or an error.
    Told,
    /// The results have arrived, or will not arrive.
    Booked,
    /// The player is leaving the battle.
    Left
  };

  /// False if the battle's end is already at the stage `to` or a later one.
  bool TryGoOn(Stage to) {
    if (Has(to)) return false;
    stage_ = to;
    return true;
  }
  /// Whether this stage or a later one was reached.
  bool Has(Stage stage) const { return stage_ >= stage; }

 private:
  Stage stage_ = Open;
};

}  // namespace Vantor
