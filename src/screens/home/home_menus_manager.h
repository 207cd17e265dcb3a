#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/host/timers.h"
#include "game/event_observers.h"
#include "platform/scenes/routine.h"
#include "platform/system/subscription.h"
#include "screens/home/home_screens.h"
#include "ui/widgets/atlas_manager.h"

namespace Vantor {

class NavigationBarScreen;
struct HomeRoute;

/// Manages the screens between battles, and the stack of those that the player has opened. Screens
/// open others by events; most of these are in `home_routes.cpp`.
class HomeMenusManager {
 public:
  /// Keeps the screens during battles if the device has enough memory.
  HomeMenusManager();
  explicit HomeMenusManager(bool can_cache_ui);
  HomeMenusManager(const HomeMenusManager&) = delete;
  HomeMenusManager& operator=(const HomeMenusManager&) = delete;
  ~HomeMenusManager();

  /// Whether this player has the screen; if not, buttons that lead to it are not shown.
  static bool HasScreen(ScreenTypes type) { return FindHomeScreen(type) != nullptr; }

  /// Opens the home. Calls back at once if the screens were kept from the last visit.
  void LoadAllMenus(std::function<void()> menus_loaded);
  void UnloadAllMenus();
  bool IsLoaded() const { return is_loaded_; }

  /// Chooses the screen with which the home next opens.
  void SetDeepLink(ScreenTypes screen, ScreenDeepLinkInfo::Cookie cookie, bool show_nav_bar) {
    deep_link_ = {screen, std::move(cookie), show_nav_bar};
  }
  void ClearDeepLink() { deep_link_ = {}; }
  void NavigateBack();
  /// Shows a celebration, whose screen must have loaded.
  void OpenCelebration(ScreenTypes type);

  /// Null if the home has not created the screen, or it was destroyed.
  template <class T = IScreen>
  Ref<T> GetScreen(ScreenTypes type) const {
    const auto found = screens_.find(type);
    return found != screens_.end() ? As<T>(found->second) : nullptr;
  }

 private:
  // Loading, in home_menus_manager.cpp.
  void LoadAtlases();
  void LoadMenus();
  void LazyLoadMenus();
  IScreen& AddScreen(const HomeScreenRow& row);
  /// Makes the home wait for one more load, which has to call the returned callback.
  std::function<void(bool is_loaded)> AwaitLoad();
  void SetupAndOpenBaseScreen();
  static Routine PopulateItemTemplatePools();

  // The stack, in home_menus_stack.cpp.
  void OpenScreen(ScreenTypes type, bool show_nav_bar = true);
  void OpenBaseScreen();
  void AddNavStackForDeepLinkScreen(const ScreenDeepLinkInfo& link);
  void NavigateHome();
  void CloseTopScreen();
  /// To be called after the top screen failed to be set up and was destroyed.
  void LeaveLostScreen();
  static void ClosePopups();
  ScreenTypes GetTop() const;
  void ShowNavBar();
  void HideNavBar(bool immediately);
  /// Hides the navigation bar until this is called with false, even if other screens open.
  void KeepNavBarAway(bool is_away);
  static bool IsAllianceMenu(ScreenTypes type);
  static ScreenTypes GetAllianceMenu();
  /// Opens the screen of the player's alliance, or the one to find an alliance, and closes the
  /// other.
  void TryOpenAllianceMenu();
  /// To be called after the player has joined or left an alliance.
  void UpdateAllianceMenu();
  void HideAllScreens(ScreenTypes screen_to_keep);
  bool HandleDeviceBackButtonPress() const;

  // Event handlers, in home_menus_events.cpp.
  void RegisterEvents();
  /// On the event, cancels the opening of a screen that still loads, and calls `act`.
  void On(EventId id, std::function<void()> act);
  void Follow(const HomeRoute& route, const Object* payload);
  void Open(const HomeScreenRow& row, const std::function<void(IScreen&)>& set_up);
  void ClearPendingEvent() { request_.reset(); }
  void SetupDeepLinkScreen(ScreenTypes type, const ScreenDeepLinkInfo::Cookie& cookie,
                           bool is_target);

  const bool can_cache_ui_;
  bool is_loaded_ = false;
  /// Counts unloads, since late callbacks of earlier loads must be ignored.
  int loading_ = 0;
  int loads_awaited_ = 0;
  std::function<void()> menus_loaded_;
  TrueTimer next_step_;
  std::vector<AtlasHold> atlases_;
  std::map<ScreenTypes, Ref<IScreen>> screens_;
  std::vector<OwnedScreen<IScreen>> own_screens_;
  OwnedScreen<NavigationBarScreen> nav_bar_;
  bool is_nav_bar_away_ = false;
  OwnedRoutine pool_filling_;

  /// The last screen is shown. Popups are not included.
  std::vector<ScreenTypes> navigation_stack_;
  ScreenDeepLinkInfo deep_link_;

  struct Request {
    /// Whether a celebration or a crate was requested. While it loads, the device's back button
    /// doesn't offer to quit the game.
    bool IsShow = false;
    /// Held while a crate loads.
    Subscription InputLock;
  };
  /// The last requested screen, while it loads. The screen doesn't open if this is reset.
  std::shared_ptr<Request> request_;
  /// Lets battles choose the screen that the home opens next.
  EventObservers links_;
  EventObservers events_;
  Subscription back_button_;
};

}  // namespace Vantor
