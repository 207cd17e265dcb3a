#include "screens/home/home_menus_manager.h"

#include <algorithm>

#include "camera_input/back_button_manager.h"
#include "content/configs/constants.h"
#include "game/fatal_error.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "platform/device/system_info.h"
#include "screens/base/info_popups.h"
#include "screens/base/tooltip_screen.h"
#include "screens/campaign/campaign_screen.h"
#include "screens/campaign/mission_details_screen.h"
#include "screens/campaign/mission_select_screen.h"
#include "screens/home/main_menu_screen.h"
#include "screens/home/navigation_bar_screen.h"
#include "ui/widgets/element_pool_manager.h"

namespace Vantor {
namespace {

struct HomeScreenRow {
  ScreenTypes Type;
  Ref<IScreen> (*Create)();
};

template <class T>
Ref<IScreen> CreateHomeScreen() {
  return CreateScreen<T>();
}

/// All are loaded with the home, and instantiated when they are first opened.
constexpr HomeScreenRow kHomeScreens[] = {
    {ScreenTypes::MainMenu, CreateHomeScreen<MainMenuScreen>},
    {ScreenTypes::Campaign, CreateHomeScreen<CampaignScreen>},
    {ScreenTypes::MissionSelect, CreateHomeScreen<MissionSelectScreen>},
    {ScreenTypes::MissionDetails, CreateHomeScreen<MissionDetailsScreen>},
    {ScreenTypes::Tooltip, CreateHomeScreen<TooltipScreen>},
    {ScreenTypes::InfoPopup, CreateHomeScreen<InfoPopupScreen>},
    {ScreenTypes::InfoTextPopup, CreateHomeScreen<InfoTextPopupScreen>},
};

constexpr const char* kHomeAtlases[] = {AtlasName::CHARACTERS,
                                        AtlasName::MISSIONS,
                                        AtlasName::SHARED,
                                        AtlasName::SHARED_UNCOMPRESSED,
                                        AtlasName::STATUS_UNCOMPRESSED,
                                        AtlasName::LOOT,
                                        AtlasName::ALLIANCE,
                                        AtlasName::CAMPAIGNS};

}  // namespace

HomeMenusManager::HomeMenusManager()
    : HomeMenusManager(int64_t{SystemInfo::GetSystemMemoryMb()} >=
                       GameUtils::GetGameConstantAsUint(Constants::MINIMUM_MEMORY_FOR_UI_CACHING)) {
}

HomeMenusManager::HomeMenusManager(bool can_cache_ui) : can_cache_ui_(can_cache_ui) {}

HomeMenusManager::~HomeMenusManager() = default;

bool HomeMenusManager::HasScreen(ScreenTypes type) {
  return std::ranges::find(kHomeScreens, type, &HomeScreenRow::Type) != std::end(kHomeScreens);
}

void HomeMenusManager::LoadAllMenus(std::function<void()> menus_loaded) {
  menus_loaded_ = std::move(menus_loaded);
  if (is_loaded_) return SetupAndOpenBaseScreen();
  // Held during the calls, since what is there already answers within them.
  const std::function<void(bool)> all_asked_for = AwaitLoad();
  LoadAtlases();
  LoadMenus();
  all_asked_for(true);
}

std::function<void(bool)> HomeMenusManager::AwaitLoad() {
  loads_awaited_++;
  return [this](bool is_loaded) {
    if (!is_loaded) {
      return FailFatally(FatalErrorEnum::StartupTask, "A screen of the home could not be loaded");
    }
    if (--loads_awaited_ > 0) return;
    // Not from within the callback of a screen that is still being set up.
    next_step_.Start(0, [this] {
      is_loaded_ = true;
      SetupAndOpenBaseScreen();
    });
  };
}

void HomeMenusManager::LoadAtlases() {
  for (const char* name : kHomeAtlases) {
    // One can play without a picture.
    atlases_.push_back(GameService::Get().AtlasManager->LoadAtlas(
        name, [on_done = AwaitLoad()] { on_done(true); }));
  }
}

void HomeMenusManager::LoadMenus() {
  nav_bar_ = CreateScreen<NavigationBarScreen>();
  nav_bar_->Load(AwaitLoad());
  for (const HomeScreenRow& row : kHomeScreens) {
    screens_[row.Type] = row.Create();
    screens_[row.Type]->Load(AwaitLoad());
  }
  GameService::Get().ElementPoolManager->VisitPools(
      [this](auto& pool) { pool.LoadItemTemplate(AwaitLoad()); });
}

void HomeMenusManager::SetupAndOpenBaseScreen() {
  OpenBaseScreen();
  RegisterEvents();
  back_button_ = Service::GetDeviceBackButtonManager().RegisterBackButtonHandler(
      [this] { return HandleDeviceBackButtonPress(); });
  if (menus_loaded_) std::exchange(menus_loaded_, nullptr)();
}

void HomeMenusManager::UnloadAllMenus() {
  events_.Clear();
  back_button_.End();
  navigation_stack_.clear();
  menus_loaded_ = nullptr;

  ScreenManager& manager = Service::GetScreenManager();
  if (is_loaded_ && can_cache_ui_) {
    HideNavBar(/*immediately=*/true);
    manager.CloseScreen(nav_bar_, /*destroy=*/false);
    for (const auto& [type, screen] : screens_) {
      manager.CloseScreen(screen, /*destroy=*/false);
      if (screen) screen->CleanUpExtraMemory();
    }
    return;
  }

  // This also ends loads that are under way.
  is_loaded_ = false;
  loads_awaited_ = 0;
  next_step_.Stop();
  screens_.clear();
  nav_bar_.Reset();
  GameService::Get().ElementPoolManager->ClearPools();
  atlases_.clear();
}

}  // namespace Vantor
