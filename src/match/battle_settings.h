#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Vantor {

class Cinematic;

/// Settings for the next battle, made by menus and scripts. Exists as long as the game.
class BattleSettings {
 public:
  /// Rows of the sheet `Characters`: the heroes of the next mission, the leader first. Rewards go
  /// to the heroes selected in the account, even if a script has chosen others here.
  std::vector<std::string> CampaignCharacters;
  /// After the next mission the player does not return home, since a script continues. Reset when
  /// the mission is left.
  bool IsEndTransitionSuppressed = false;
  /// The cinematics that scripts have started, by asset name. None outlives its battle.
  std::map<std::string, std::shared_ptr<Cinematic>, std::less<>> ActiveCinematics;
};

}  // namespace Vantor
