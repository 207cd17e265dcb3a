#pragma once

namespace Vantor {

/// How far a battle is over. What ends it comes from many sides, perhaps in the same step: whoever
/// brings it on to a stage first does what belongs to that.
class BattleEnd {
 public:
  /// In their order. Some can be left out, and none comes again.
  enum Stage {
    /// It can still be won.
    Open,
    /// A script has shown the player his victory, and decides it after a scene.
    Celebrated,
    /// The simulation that decides has a winner. Scripts hear of that, and can change nothing.
    Decided,
    /// The player is told how it has ended, or what has gone wrong.
    Told,
    /// The results are in, or will not come.
    Booked,
    /// On the way home.
    Left
  };

  bool TryGoOn(Stage to) {
    if (Has(to)) return false;
    stage_ = to;
    return true;
  }
  /// Whether the end has come to this stage, or further.
  bool Has(Stage stage) const { return stage_ >= stage; }

 private:
  Stage stage_ = Open;
};

}  // namespace Vantor
