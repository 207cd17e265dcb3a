#pragma once

#include <span>

#include "player_meta/home_link.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {

/// How a screen of the home opens.
enum class HomeWay {
  /// On the player's way through the home, where the back button leads from one to the last.
  Screen,
  /// The same without the bar above it.
  ScreenWithoutBar,
  /// Beside that way.
  Popup,
  /// A show for one hero. It loads what it needs once it is set up, and then calls
  /// `HomeMenusManager::OpenCelebration`. Nobody can leave before it is over.
  Celebration,
  /// A show that hides all other screens. Input is off until it is set up.
  Crate,
};

enum class HomeLoad {
  /// Loaded with the home; its elements are created when it first opens.
  WithHome,
  /// Loaded with the home, including its elements: for large screens that are opened often.
  WithElements,
  /// Loaded after the home. If requested earlier, it opens as soon as it has loaded.
  Later,
};

struct HomeScreenRow {
  ScreenTypes Type;
  Ref<IScreen> (*Create)();
  HomeWay Way = HomeWay::Screen;
  HomeLoad Load = HomeLoad::WithHome;
  /// Not owned by the home, which doesn't destroy it.
  bool IsLent = false;
  /// Whether this player has it; null if all have.
  bool (*IsAvailable)() = nullptr;
};

/// All that the game has, in the order in which they load.
std::span<const HomeScreenRow> GetHomeScreens();
/// Null if the game or this player has no such screen.
const HomeScreenRow* FindHomeScreen(ScreenTypes type);

}  // namespace Vantor
