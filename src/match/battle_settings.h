#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Vantor {

class Cinematic;

/// Settings for the next battle, made by menus and scripts. One object for the whole run.
class BattleSettings {
 public:
  /// Rows of the sheet `Characters`: the heroes of the next mission, the leader first. Rewards go
  /// to the heroes selected in the account, who differ if a script has chosen these.
  std::vector<std::string> CampaignCharacters;
  /// The next mission does not return to the home, since a script continues from there. Reset when
  /// the mission is left.
  bool IsEndTransitionSuppressed = false;
  /// The cinematics that scripts have loaded, by id. None outlives its battle.
  std::map<std::string, std::shared_ptr<Cinematic>, std::less<>> ActiveCinematics;
};

}  // namespace Vantor
