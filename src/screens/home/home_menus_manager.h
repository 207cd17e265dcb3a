#pragma once

#include <functional>
#include <map>
#include <string>
#include <variant>
#include <vector>

#include "battle/campaign_utils.h"
#include "core/host/timers.h"
#include "game/event_observers.h"
#include "platform/text/enum_table.h"
#include "ui/framework/screen_manager.h"
#include "ui/widgets/atlas_manager.h"

namespace Vantor {

class NavigationBarScreen;

/// Content names them in the sheet `UIDeepLinkNavStack`.
PELLIX_ENUM(ScreenTypes, Invalid, MainMenu, Campaign, MissionSelect, MissionDetails, Arena,
            ArenaMatchmaking, CharacterCollection, CharacterDetails, Shop, CharacterUpgraded,
            CharacterUnlocked, ChestRedeem, ShopHardCurrencyPopup, ShopSoftCurrencyPopup,
            ShopEnergyCurrencyPopup, ShopItemInfoPopup, SettingsPopup, Tooltip, Operations,
            LoginRewardsCalendar, CharacterRoleInfoPopup, Alliance, AllianceJoin, InfoPopup,
            InfoTextPopup);

/// Where the home opens next, in place of the main menu.
struct ScreenDeepLinkInfo {
  /// A mission for the campaign's screens, or a character's uid.
  using Cookie = std::variant<std::monostate, CampaignUtils::AdventureData, std::string>;

  ScreenTypes DeepLinkChoice = ScreenTypes::Invalid;
  Cookie DeepLinkCookie = {};
  bool ShowNavBar = true;
};

/// Owns the screens between battles, and the way that the player has taken through them. Screens do
/// not know each other: they send events, which `home_menus_routes.cpp` turns into steps.
class HomeMenusManager {
 public:
  /// Keeps the screens during battles if the device has the memory.
  HomeMenusManager();
  explicit HomeMenusManager(bool can_cache_ui);
  HomeMenusManager(const HomeMenusManager&) = delete;
  HomeMenusManager& operator=(const HomeMenusManager&) = delete;
  ~HomeMenusManager();

  /// Whether the game has such a screen; buttons to others are not shown.
  static bool HasScreen(ScreenTypes type);

  /// Opens the home. Calls back at once if the screens were kept from the last visit.
  void LoadAllMenus(std::function<void()> menus_loaded);
  void UnloadAllMenus();
  bool IsLoaded() const { return is_loaded_; }
  bool CanCacheUI() const { return can_cache_ui_; }

  /// Holds until the home is next opened.
  void SetDeepLink(ScreenTypes screen, ScreenDeepLinkInfo::Cookie cookie, bool show_nav_bar) {
    deep_link_ = {screen, std::move(cookie), show_nav_bar};
  }
  void ClearDeepLink() { deep_link_ = {}; }
  void NavigateBack();

 private:
  // Loading, in home_menus_manager.cpp.
  void LoadAtlases();
  void LoadMenus();
  /// Counts one more load that the home waits for, and gives its callback.
  std::function<void(bool is_loaded)> AwaitLoad();
  void SetupAndOpenBaseScreen();

  // The stack, in home_menus_stack.cpp.
  void OpenScreen(ScreenTypes type, bool show_nav_bar = true);
  void OpenBaseScreen();
  void AddNavStackForDeepLinkScreen(const ScreenDeepLinkInfo& link);
  void NavigateHome();
  void CloseTopScreen();
  void ShowNavBar();
  void HideNavBar(bool immediately);
  bool HandleDeviceBackButtonPress();

  // In home_menus_routes.cpp.
  void RegisterEvents();
  void SetupDeepLinkScreen(ScreenTypes type, const ScreenDeepLinkInfo::Cookie& cookie,
                           bool is_target);

  template <class T = IScreen>
  Ref<T> GetScreen(ScreenTypes type) const {
    return As<T>(Ref<IScreen>(screens_.at(type)));
  }

  const bool can_cache_ui_;
  bool is_loaded_ = false;
  int loads_awaited_ = 0;
  std::function<void()> menus_loaded_;
  TrueTimer next_step_;
  std::vector<AtlasHold> atlases_;
  std::map<ScreenTypes, OwnedScreen<IScreen>> screens_;
  OwnedScreen<NavigationBarScreen> nav_bar_;
  /// The last is the one that the player sees. Popups are not in it.
  std::vector<ScreenTypes> navigation_stack_;
  ScreenDeepLinkInfo deep_link_;
  EventObservers events_;
  Subscription back_button_;
};

}  // namespace Vantor
