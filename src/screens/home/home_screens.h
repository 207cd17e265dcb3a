#pragma once

#include <span>

#include "player_meta/home_link.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {

/// How a screen of the home opens.
enum class HomeWay {
  /// Joins the stack of screens, through which the back button leads.
  Screen,
  /// Like `Screen`, but without the navigation bar.
  ScreenWithoutBar,
  /// Doesn't join the stack of screens through which the back button leads.
  Popup,
  /// Celebrates a hero. Its set-up calls `HomeMenusManager::OpenCelebration`. The player can't
  /// leave before it is over.
  Celebration,
  /// Opens a crate, and hides the home's other screens. Input is off until the screen opens.
  Crate,
};

enum class HomeLoad {
  /// Loaded with the home; its elements are created when it first opens.
  WithHome,
  /// Loaded with the home, including its elements, so that it opens without a delay.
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
  /// Whether this player has the screen; null if all players have it.
  bool (*IsAvailable)() = nullptr;
};

/// The screens of the home. Those with the same `HomeLoad` load in this order.
std::span<const HomeScreenRow> GetHomeScreens();
/// Null if the game or this player has no such screen.
const HomeScreenRow* FindHomeScreen(ScreenTypes type);

}  // namespace Vantor
