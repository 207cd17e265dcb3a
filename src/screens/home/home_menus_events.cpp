// Handlers for the events of the home's screens.

#include "analytics/analytics.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "game/payloads/menu_payloads.h"
#include "screens/arena/pvp_transition_screen.h"
#include "screens/base/tooltip_screen.h"
#include "screens/campaign/campaign_screen.h"
#include "screens/campaign/mission_details_screen.h"
#include "screens/campaign/mission_select_screen.h"
#include "screens/characters/character_details_screen.h"
#include "screens/home/home_menus_manager.h"
#include "screens/home/home_routes.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

void HomeMenusManager::RegisterEvents() {
  for (const HomeRoute& route : GetHomeRoutes()) {
    events_.OnClient(route.Event, [this, &route](Object* payload) { Follow(route, payload); });
  }

  On(EventId::HomeButtonClicked, [this] { NavigateHome(); });
  On(EventId::BackButtonClicked, [this] { NavigateBack(); });
  On(EventId::TeamSelectPvPPlayMissionButtonClicked, [this] { NavigateBack(); });
  events_.OnClient(EventId::ArenaFindMatchCancellationSucceeded, [this] {
    if (GetTop() != ScreenTypes::ArenaMatchmaking) return;
    ClearPendingEvent();
    NavigateBack();
  });

  // The navigation bar
  On(EventId::CharacterTeamSelectionPopupOpened, [this] { HideNavBar(/*immediately=*/false); });
  On(EventId::CharacterTeamSelectionPopupClosed, [this] { ShowNavBar(); });
  On(EventId::LoginRewardsPopupDisplayed, [this] { KeepNavBarAway(true); });
  On(EventId::LoginRewardsPopupClosed, [this] { KeepNavBarAway(false); });
  events_.OnClient(EventId::MissionSimulateButtonClicked,
                   [this] { HideNavBar(/*immediately=*/true); });
  events_.OnClient(EventId::ArenaEventRewardsPopupToggled, [this](Object* shown_popup) {
    ClearPendingEvent();
    KeepNavBarAway(shown_popup);
  });

  // Alliances
  events_.OnClient(EventId::AllianceButtonClicked, [this] { TryOpenAllianceMenu(); });
  for (const EventId id : {EventId::AllianceCreated, EventId::AllianceJoined, EventId::AllianceLeft,
                           EventId::AllianceUpdated}) {
    events_.OnClient(id, [this] { UpdateAllianceMenu(); });
  }

  // Celebrations and crates
  On(EventId::CharacterUnlockScreenDismissed, [this] { ShowNavBar(); });
  On(EventId::CharacterUpgradedScreenDismissed, [this] {
    ShowNavBar();
    NavigateBack();
  });
  On(EventId::ChestRedeemScreenLoaded, [this] {
    HideAllScreens(ScreenTypes::ChestRedeem);
    OpenScreen(ScreenTypes::ChestRedeem, /*show_nav_bar=*/false);
  });
  On(EventId::ChestRedeemFinished, [this] { NavigateBack(); });

  events_.OnClient(EventId::TooltipRequested, [this](const TooltipEventInfo& info) {
    ClearPendingEvent();
    GetScreen<TooltipScreen>(ScreenTypes::Tooltip)
        ->ShowTooltip(info.CharacterUid, info.Length, info.Position);
  });
  events_.OnClient(EventId::GameReloadStarted, [this] { pool_filling_ = {}; });
}

void HomeMenusManager::On(EventId id, std::function<void()> act) {
  events_.OnClient(id, [this, act = std::move(act)] {
    ClearPendingEvent();
    act();
  });
}

void HomeMenusManager::Follow(const HomeRoute& route, const Object* payload) {
  ClearPendingEvent();
  if (route.IsOff && route.IsOff()) return;
  const HomeScreenRow* row = FindHomeScreen(route.Screen);
  if (!row) return;
  // Tries again to create a screen that could not be set up before.
  Ref<IScreen> screen = GetScreen(route.Screen);
  if (!screen && !row->IsLent) screen = &AddScreen(*row);
  if (!screen) return;
  if (route.Region != ProfilerRegionId::Invalid) Analytics::BeginRegion(route.Region);
  request_ = std::make_shared<Request>();
  request_->IsShow = row->Way == HomeWay::Crate || row->Way == HomeWay::Celebration;
  if (row->Way == HomeWay::Crate) request_->InputLock = UIUtils::LockUiInput();
  screen->Load([this, row, request = std::weak_ptr(request_),
                set_up = route.SetUp.Prepare(payload)](bool is_loaded) {
    if (request.expired()) return;
    // Keeps the request's input lock until the screen has opened.
    const auto answered = std::exchange(request_, nullptr);
    if (is_loaded) Open(*row, set_up);
  });
}

void HomeMenusManager::Open(const HomeScreenRow& row, const std::function<void(IScreen&)>& set_up) {
  const Ref<IScreen> screen = GetScreen(row.Type);
  ScreenManager& manager = Service::GetScreenManager();
  if (row.Way == HomeWay::Celebration) {
    manager.PreloadAndInstantiateScreen(screen);
    if (!screen) return;
    HideNavBar(/*immediately=*/true);
  }
  if (set_up) set_up(*screen);
  switch (row.Way) {
    case HomeWay::Screen:
      return OpenScreen(row.Type);
    case HomeWay::ScreenWithoutBar:
      return OpenScreen(row.Type, /*show_nav_bar=*/false);
    case HomeWay::Popup:
      return manager.OpenScreen(screen, ScreenMode::Popup);
    case HomeWay::Celebration:
      return;
    case HomeWay::Crate:
      // The crate's screen joins the stack when it sends `ChestRedeemScreenLoaded`.
      if (screen->IsVisible()) return;
      HideNavBar(/*immediately=*/true);
      manager.OpenScreen(screen);
      if (!screen) ShowNavBar();
  }
}

void HomeMenusManager::SetupDeepLinkScreen(ScreenTypes type,
                                           const ScreenDeepLinkInfo::Cookie& cookie,
                                           bool is_target) {
  if (type == ScreenTypes::ArenaMatchmaking) {
    return GetScreen<PvPTransitionScreen>(type)->SetupDeepLink();
  }
  if (const auto* character = std::get_if<std::string>(&cookie)) {
    if (type != ScreenTypes::CharacterDetails) return;
    return GetScreen<CharacterDetailsScreen>(type)->InitializeCharacterDetails(*character);
  }
  const auto* mission = std::get_if<CampaignUtils::AdventureData>(&cookie);
  if (!mission) return;
  if (type == ScreenTypes::Campaign) {
    // Only a link to the campaign screen itself can mean that a new story was unlocked.
    CampaignScreen& campaign = *GetScreen<CampaignScreen>(type);
    is_target ? campaign.OnNewAdventureUnlocked(mission->Adventure)
              : campaign.SetMostRecentAdventure(mission->Adventure);
  } else if (type == ScreenTypes::MissionSelect) {
    GetScreen<MissionSelectScreen>(type)->Setup(mission->Adventure, mission->MissionNumber);
  } else if (type == ScreenTypes::MissionDetails) {
    GetScreen<MissionDetailsScreen>(type)->SetupData(*mission);
  }
}

}  // namespace Vantor
