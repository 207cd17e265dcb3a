// The stack of screens that the player has opened in the home, and the navigation bar.

#include <algorithm>
#include <utility>

#include "analytics/analytics.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/fatal_error.h"
#include "game/game_service.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/player_meta_utils.h"
#include "screens/base/popup_screen.h"
#include "screens/home/home_menus_manager.h"
#include "screens/home/navigation_bar_screen.h"

namespace Vantor {

bool HomeMenusManager::IsAllianceMenu(ScreenTypes type) {
  return type == ScreenTypes::Alliance || type == ScreenTypes::AllianceJoin;
}

ScreenTypes HomeMenusManager::GetTop() const {
  return navigation_stack_.empty() ? ScreenTypes::Invalid : navigation_stack_.back();
}

void HomeMenusManager::OpenScreen(ScreenTypes type, bool show_nav_bar) {
  const ScreenTypes top = GetTop();
  if (top != type || type != ScreenTypes::ChestRedeem) {
    if (const auto screen = GetScreen(top)) screen->SetVisible(false);
    if (top == ScreenTypes::MainMenu) SendClientEvent(EventId::MainMenuHidden);
    navigation_stack_.push_back(type);
  }
  Service::GetScreenManager().OpenScreen(GetScreen(type));
  if (!GetScreen(type)) return LeaveLostScreen();
  show_nav_bar ? ShowNavBar() : HideNavBar(/*immediately=*/false);
  if (type == ScreenTypes::MainMenu) SendClientEvent(EventId::MainMenuShown);
  SendClientEvent(EventId::UIScreenOpened, Boxed(type));
}

void HomeMenusManager::OpenCelebration(ScreenTypes type) {
  // Ignored once the player has left the home.
  if (navigation_stack_.empty() || !GetScreen(type)) return;
  OpenScreen(type, /*show_nav_bar=*/false);
  Service::GetScreenManager().BringToFront(GetScreen(type));
}

void HomeMenusManager::OpenBaseScreen() {
  const ScreenDeepLinkInfo link = std::exchange(deep_link_, {});
  if (!GetScreen(link.DeepLinkChoice)) return OpenScreen(ScreenTypes::MainMenu);
  AddNavStackForDeepLinkScreen(link);
  SetupDeepLinkScreen(link.DeepLinkChoice, link.DeepLinkCookie, /*is_target=*/true);
  OpenScreen(link.DeepLinkChoice, link.ShowNavBar);
}

void HomeMenusManager::AddNavStackForDeepLinkScreen(const ScreenDeepLinkInfo& link) {
  using Names = EnumTable<ScreenTypes>;
  if (navigation_stack_.empty()) navigation_stack_.push_back(ScreenTypes::MainMenu);
  for (const std::string_view name : Service::GetContentDatabase().GetStringArray(
           Names::GetName(link.DeepLinkChoice), UIDeepLinkNavStackColumnId::OrderedMenuNavList)) {
    const ScreenTypes type = Names::Find(name).value_or(ScreenTypes::Invalid);
    if (!GetScreen(type)) {
      Debug::LogWarningFormat("The home has no screen {0} to put below a deep link", name);
      continue;
    }
    navigation_stack_.push_back(type);
    SetupDeepLinkScreen(type, link.DeepLinkCookie, /*is_target=*/false);
  }
}

void HomeMenusManager::CloseTopScreen() {
  // Removed from the stack first, since scripts that react to the closing may navigate.
  const ScreenTypes top = navigation_stack_.back();
  navigation_stack_.pop_back();
  Service::GetScreenManager().CloseScreen(GetScreen(top), /*destroy=*/false);
}

void HomeMenusManager::NavigateBack() {
  if (navigation_stack_.empty()) return;
  CloseTopScreen();
  if (navigation_stack_.empty()) {
    OpenBaseScreen();
  } else {
    Service::GetScreenManager().OpenScreen(GetScreen(GetTop()));
    if (!GetScreen(GetTop())) return LeaveLostScreen();
    GetTop() == ScreenTypes::ChestRedeem ? HideNavBar(/*immediately=*/true) : ShowNavBar();
  }
  if (navigation_stack_.size() == 1) SendClientEvent(EventId::MainMenuShown);
}

void HomeMenusManager::LeaveLostScreen() {
  if (GetTop() != ScreenTypes::MainMenu) return NavigateBack();
  FailFatally(FatalErrorEnum::StartupTask, "The hub could not be set up");
}

void HomeMenusManager::NavigateHome() {
  while (!navigation_stack_.empty()) CloseTopScreen();
  OpenBaseScreen();
}

void HomeMenusManager::ClosePopups() {
  for (const Ref<IScreen>& screen : Service::GetScreenManager().GetOpenedScreens()) {
    if (const Ref<PopupScreenBase> popup = As<PopupScreenBase>(screen)) popup->ClosePopup();
  }
}

ScreenTypes HomeMenusManager::GetAllianceMenu() {
  return GameService::Get().AllianceManager->IsInAlliance() ? ScreenTypes::Alliance
                                                            : ScreenTypes::AllianceJoin;
}

void HomeMenusManager::TryOpenAllianceMenu() {
  const ScreenTypes wanted = GetAllianceMenu();
  if (!GetScreen(wanted) || GetTop() == wanted) return;
  Analytics::BeginRegion(wanted == ScreenTypes::Alliance ? ProfilerRegionId::AllianceLoad
                                                         : ProfilerRegionId::AllianceJoinLoad);
  if (IsAllianceMenu(GetTop())) {
    // The old screen's popups would stay open behind the new one, and return after the next popup.
    ClosePopups();
    CloseTopScreen();
  }
  ClearPendingEvent();
  OpenScreen(wanted);
}

void HomeMenusManager::UpdateAllianceMenu() {
  if (IsAllianceMenu(GetTop())) return TryOpenAllianceMenu();
  // Replaces a covered alliance screen, to which the player will return.
  const auto covered = std::ranges::find_if(navigation_stack_, IsAllianceMenu);
  if (covered == navigation_stack_.end() || *covered == GetAllianceMenu()) return;
  const Ref<IScreen> previous = GetScreen(std::exchange(*covered, GetAllianceMenu()));
  Service::GetScreenManager().CloseScreen(previous, /*destroy=*/false);
}

void HomeMenusManager::KeepNavBarAway(bool is_away) {
  is_nav_bar_away_ = is_away;
  is_away ? HideNavBar(/*immediately=*/true) : ShowNavBar();
}

void HomeMenusManager::ShowNavBar() {
  // The crate's screen has no navigation bar, even after a hero was celebrated on top of it.
  if (GetTop() == ScreenTypes::ChestRedeem || is_nav_bar_away_) return;
  if (nav_bar_) nav_bar_->Show(navigation_stack_.size() > 1);
  if (!nav_bar_) FailFatally(FatalErrorEnum::StartupTask, "The way back could not be set up");
}

void HomeMenusManager::HideNavBar(bool immediately) {
  if (!nav_bar_) return;
  if (immediately) return nav_bar_->HideImmediately();
  nav_bar_->SetVisible(false);
  nav_bar_->ShowBackButton(false);
}

void HomeMenusManager::HideAllScreens(ScreenTypes screen_to_keep) {
  if (nav_bar_ && nav_bar_->IsVisible()) HideNavBar(/*immediately=*/false);
  for (const auto& [type, screen] : std::map(screens_)) {
    if (type == screen_to_keep || !screen || !screen->IsVisible()) continue;
    Service::GetScreenManager().CloseScreen(screen, /*destroy=*/false);
  }
}

bool HomeMenusManager::HandleDeviceBackButtonPress() const {
  // After the first tutorials, Escape clicks the back arrow. If the arrow can't be clicked, the key
  // must neither lead back nor quit the game.
  return (request_ && request_->IsShow) ||
         (PlayerMetaUtils::HasCompletedFue() && navigation_stack_.size() > 1);
}

}  // namespace Vantor
