#pragma once

#include <string_view>
#include <vector>

namespace Vantor {

class ScriptedPlayer;

/// A screen or popup of the home.
struct HomePlace {
  std::string_view Screen;
  /// The screen on which a click on `Click` opens this place; empty for the hub.
  std::string_view From;
  std::string_view Click;
  /// The tab to open before the click; empty for none.
  std::string_view Tab = {};
};

/// Most of what an experienced player can open; no celebrations or confirmation dialogs.
std::vector<HomePlace> GetHomePlaces(bool is_in_alliance);

/// The player must be at the hub.
void GoTo(ScriptedPlayer& player, const HomePlace& place);
void GoHome(ScriptedPlayer& player);

}  // namespace Vantor
