#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Vantor {

class Cinematic;

/// What menus and scripts leave for the next battle. There is one for the whole run.
class BattleSettings {
 public:
  /// Rows of the sheet `Characters`: who fights the next mission, the leader first. It pays those
  /// whom the account has selected, who are others if a script has chosen the fighters.
  std::vector<std::string> CampaignCharacters;
  /// The next mission does not lead home: a script says what follows. Leaving it clears this.
  bool IsEndTransitionSuppressed = false;
  /// Those that scripts have loaded, by their ids. None outlives its battle.
  std::map<std::string, std::shared_ptr<Cinematic>, std::less<>> ActiveCinematics;
};

}  // namespace Vantor
