#include "screens/home/home_menus_manager.h"

#include <algorithm>

#include "camera_input/back_button_manager.h"
#include "content/content_database.h"
#include "content/schema/sheet_id.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "device/feature_utils.h"
#include "game/fatal_error.h"
#include "game/game_service.h"
#include "platform/scenes/behaviour.h"
#include "screens/home/navigation_bar_screen.h"
#include "teams/character_utils.h"
#include "ui/widgets/element_pool_manager.h"

namespace Vantor {
namespace {

// How many items the pools hold ready for the screens that show dozens of them.
constexpr int kRewardCardCapacity = 59;
constexpr int kRankUpVfxCapacity = 19;
constexpr int kProgressMeterCapacity = 29;
constexpr int kDatatapeCapacity = 29;

constexpr const char* kHomeAtlases[] = {AtlasName::CHARACTERS,
                                        AtlasName::MISSIONS,
                                        AtlasName::SHARED,
                                        AtlasName::SHARED_UNCOMPRESSED,
                                        AtlasName::STATUS_UNCOMPRESSED,
                                        AtlasName::LOOT,
                                        AtlasName::ALLIANCE,
                                        AtlasName::CAMPAIGNS,
                                        AtlasName::NEWSPAPERS};

}  // namespace

HomeMenusManager::HomeMenusManager() : HomeMenusManager(FeatureUtils::CanCacheUI()) {}

HomeMenusManager::HomeMenusManager(bool can_cache_ui) : can_cache_ui_(can_cache_ui) {
  links_.OnClient(EventId::HomeLinkChosen,
                  [this](const Boxed<ScreenDeepLinkInfo>& link) { deep_link_ = link.Value; });
}

HomeMenusManager::~HomeMenusManager() = default;

void HomeMenusManager::LoadAllMenus(std::function<void()> menus_loaded) {
  menus_loaded_ = std::move(menus_loaded);
  if (is_loaded_) return SetupAndOpenBaseScreen();
  // Counts as one more load, so that the home can't open before all loads are requested.
  const std::function<void(bool)> all_asked_for = AwaitLoad();
  LoadAtlases();
  LoadMenus();
  all_asked_for(true);
}

std::function<void(bool)> HomeMenusManager::AwaitLoad() {
  loads_awaited_++;
  return [this, loading = loading_](bool is_loaded) {
    // A screen that is no longer wanted may still finish loading.
    if (loading != loading_) return;
    if (!is_loaded) {
      return FailFatally(FatalErrorEnum::StartupTask, "A screen of the home could not be loaded");
    }
    if (--loads_awaited_ > 0) return;
    // Delayed, since this may be the callback of a screen that is still being set up.
    next_step_.Start(0, [this] {
      is_loaded_ = true;
      SetupAndOpenBaseScreen();
      pool_filling_ =
          OwnedRoutine(Service::GetRoutineFactory().StartRoutine(PopulateItemTemplatePools()));
    });
  };
}

void HomeMenusManager::LoadAtlases() {
  for (const char* name : kHomeAtlases) {
    // A missing atlas doesn't stop the game.
    atlases_.push_back(GameService::Get().AtlasManager->LoadAtlas(
        name, [on_done = AwaitLoad()] { on_done(true); }));
  }
}

IScreen& HomeMenusManager::AddScreen(const HomeScreenRow& row) {
  const Ref<IScreen> screen = row.Create();
  screens_[row.Type] = screen;
  if (!row.IsLent) own_screens_.emplace_back(screen);
  return *screen;
}

void HomeMenusManager::LoadMenus() {
  nav_bar_ = CreateScreen<NavigationBarScreen>();
  nav_bar_->Load(AwaitLoad());
  for (const HomeScreenRow& row : GetHomeScreens()) {
    if (row.Load == HomeLoad::Later || !HasScreen(row.Type)) continue;
    IScreen& screen = AddScreen(row);
    screen.Load([&screen, &row, on_done = AwaitLoad()](bool is_loaded) {
      if (is_loaded && row.Load == HomeLoad::WithElements) {
        Service::GetScreenManager().PreloadAndInstantiateScreen(&screen);
      }
      on_done(is_loaded);
    });
  }
  GameService::Get().ElementPoolManager->VisitPools(
      [this](auto& pool) { pool.LoadItemTemplate(AwaitLoad()); });
}

void HomeMenusManager::LazyLoadMenus() {
  for (const HomeScreenRow& row : GetHomeScreens()) {
    if (row.Load == HomeLoad::Later && HasScreen(row.Type) && !GetScreen(row.Type)) {
      // The home can be used without the screens that load later.
      Debug::Guard([&] { AddScreen(row).Load(); });
    }
  }
}

Routine HomeMenusManager::PopulateItemTemplatePools() {
  const auto characters = static_cast<int>(
      std::ranges::count_if(Service::GetContentDatabase().GetAllUids(SheetId::Characters),
                            CharacterUtils::IsPlayerCharacterUid));
  ElementPoolManager& pools = *GameService::Get().ElementPoolManager;
  const auto grow = [](auto& pool, int capacity) {
    if (pool.GetSize() >= capacity) return false;
    pool.SetCapacity(pool.GetSize() + 1);
    return true;
  };
  // One item per frame, so that no frame takes long.
  while (grow(pools.TemplateCharacterCardElementsPool, characters) ||
         grow(pools.TemplateRewardCardElementsPool, kRewardCardCapacity) ||
         grow(pools.VfxBtnRankUpCardElementsPool, kRankUpVfxCapacity) ||
         grow(pools.TemplateMeterCharElementsPool, kProgressMeterCapacity) ||
         grow(pools.TemplateCharacterDatatapeElementsPool, kDatatapeCapacity)) {
    co_await NextFrame();
  }
}

void HomeMenusManager::SetupAndOpenBaseScreen() {
  RegisterEvents();
  OpenBaseScreen();
  back_button_ = Service::GetDeviceBackButtonManager().RegisterBackButtonHandler(
      [this] { return HandleDeviceBackButtonPress(); });
  LazyLoadMenus();
  if (menus_loaded_) std::exchange(menus_loaded_, nullptr)();
}

void HomeMenusManager::UnloadAllMenus() {
  events_.Clear();
  back_button_.End();
  pool_filling_ = {};
  ClearPendingEvent();
  navigation_stack_.clear();
  menus_loaded_ = nullptr;

  // Hides the screens first, since destroying them doesn't call `OnVisibilityChanged`.
  ScreenManager& manager = Service::GetScreenManager();
  HideNavBar(/*immediately=*/true);
  is_nav_bar_away_ = false;
  manager.CloseScreen(nav_bar_, /*destroy=*/false);
  for (const OwnedScreen<IScreen>& screen : own_screens_) {
    manager.CloseScreen(screen, /*destroy=*/false);
    if (screen) screen->CleanUpExtraMemory();
  }
  if (is_loaded_ && can_cache_ui_) return;

  // The callbacks of loads that are still running are ignored from now on.
  is_loaded_ = false;
  loading_++;
  loads_awaited_ = 0;
  next_step_.Stop();
  screens_.clear();
  own_screens_.clear();
  nav_bar_.Reset();
  GameService::Get().ElementPoolManager->ClearPools();
  atlases_.clear();
}

}  // namespace Vantor
