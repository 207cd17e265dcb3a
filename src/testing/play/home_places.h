#pragma once

#include <string_view>
#include <vector>

namespace Vantor {

class ScriptedPlayer;

/// A screen or popup of the home.
struct HomePlace {
  std::string_view Screen;
  /// From which the click leads there; empty for the hub.
  std::string_view From;
  std::string_view Click;
  /// Clicked before that, if need be.
  std::string_view Tab = {};
};

/// All that an experienced player can open, but for celebrations and questions.
std::vector<HomePlace> GetHomePlaces(bool is_in_alliance);

/// The player must be at the hub.
void GoTo(ScriptedPlayer& player, const HomePlace& place);
void GoHome(ScriptedPlayer& player);

}  // namespace Vantor
