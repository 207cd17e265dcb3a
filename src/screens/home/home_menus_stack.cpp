// The way that the player has taken through the home's screens, and the bar above them.

#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "player_meta/player_meta_utils.h"
#include "screens/home/home_menus_manager.h"
#include "screens/home/navigation_bar_screen.h"

namespace Vantor {

void HomeMenusManager::OpenScreen(ScreenTypes type, bool show_nav_bar) {
  if (!navigation_stack_.empty()) {
    const ScreenTypes top = navigation_stack_.back();
    GetScreen(top)->SetVisible(false);
    if (top == ScreenTypes::MainMenu) SendClientEvent(EventId::MainMenuHidden);
  }
  navigation_stack_.push_back(type);
  Service::GetScreenManager().OpenScreen(GetScreen(type));
  show_nav_bar ? ShowNavBar() : HideNavBar(/*immediately=*/false);
  if (type == ScreenTypes::MainMenu) SendClientEvent(EventId::MainMenuShown);
  SendClientEvent(EventId::UIScreenOpened, Boxed(type));
}

void HomeMenusManager::OpenBaseScreen() {
  const ScreenDeepLinkInfo link = std::exchange(deep_link_, {});
  if (!HasScreen(link.DeepLinkChoice)) return OpenScreen(ScreenTypes::MainMenu);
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
    if (!HasScreen(type)) {
      Debug::LogWarningFormat("The home has no screen {0} to put below a deep link", name);
      continue;
    }
    navigation_stack_.push_back(type);
    SetupDeepLinkScreen(type, link.DeepLinkCookie, /*is_target=*/false);
  }
}

void HomeMenusManager::CloseTopScreen() {
  // Off the stack first: scripts that hear of the closing may navigate.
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
    Service::GetScreenManager().OpenScreen(GetScreen(navigation_stack_.back()));
    ShowNavBar();
  }
  if (navigation_stack_.size() == 1) SendClientEvent(EventId::MainMenuShown);
}

void HomeMenusManager::NavigateHome() {
  while (!navigation_stack_.empty()) CloseTopScreen();
  OpenBaseScreen();
}

void HomeMenusManager::ShowNavBar() { nav_bar_->Show(navigation_stack_.size() > 1); }

void HomeMenusManager::HideNavBar(bool immediately) {
  if (!nav_bar_) return;
  if (immediately) return nav_bar_->HideImmediately();
  nav_bar_->SetVisible(false);
  nav_bar_->ShowBackButton(false);
}

bool HomeMenusManager::HandleDeviceBackButtonPress() {
  const ScreenManager& manager = Service::GetScreenManager();
  // A newcomer must not leave the way on which the tutorial leads him.
  if (!PlayerMetaUtils::HasCompletedFue()) {
    return static_cast<bool>(manager.GetScreenInFront(ScreenMode::Popup));
  }

  const std::vector<Ref<IScreen>> open = manager.GetOpenedScreens();
  for (auto screen = open.rbegin(); screen != open.rend(); ++screen) {
    if ((*screen)->ShouldIgnoreBackButton() || !(*screen)->IsVisible()) continue;
    // Popups, alerts and tooltips answer for themselves.
    if (navigation_stack_.empty() || *screen != GetScreen(navigation_stack_.back())) return false;
    if (!(*screen)->ShouldPreventBackButton()) NavigateBack();
    return true;
  }
  return false;
}

}  // namespace Vantor
