#include "screens/hub/main_menu_screen.h"

#include <algorithm>

#include "analytics/analytics.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/client/connection/tarvo_context.h"
#include "camera_input/input_manager.h"
#include "content/content_database.h"
#include "content/schema/sheet_id.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "platform/system/clock.h"
#include "player_meta/alliance_utils.h"
#include "player_meta/arena_data_manager.h"
#include "player_meta/campaign_utils.h"
#include "player_meta/character_data_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/battle_result.h"
#include "screens/arena/pvp_transition_screen.h"
#include "screens/base/flyover_text_screen.h"
#include "screens/home/home_menus_manager.h"
#include "teams/character_utils.h"
#include "ui/framework/screen_manager.h"
#include "ui/widgets/arena_client_utils.h"
#include "ui/widgets/store_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {
namespace {

bool HasFreshStory() {
  return std::ranges::any_of(CampaignUtils::LoadAdventureDetails(), [](const auto& story) {
    const std::string_view first =
        CampaignUtils::GetMissionUid(story.second, 1, MissionDifficulty::Normal);
    return !first.empty() && PlayerMetaUtils::IsMissionUnlocked(first) &&
           PlayerMetaUtils::GetMissionStars(first) == 0;
  });
}

bool CanImproveAnyCharacter() {
  return std::ranges::any_of(
      Service::GetContentDatabase().GetAllUids(SheetId::Characters), [](std::string_view uid) {
        return CharacterUtils::IsPlayerCharacterUid(uid) && CharacterDataUtils::CanImprove(uid);
      });
}

bool HasUnseenArenaRewards() {
  return !GameService::Get().ArenaDataManager->HasSeenArenaRewards &&
         !PlayerMetaUtils::GetPreviousArenaEventRankRewards().empty();
}

bool HasUnseenAllianceCrate() {
  return !PlayerMetaUtils::HasSeenAllianceCrateEventActive() ||
         !PlayerMetaUtils::HasSeenAllianceCrateReady();
}

bool HasNewOffers() { return StoreUtils::GetBadgedShopTab() != ShopTabType::None; }

struct HubButton {
  /// The button's name for scripts.
  std::string_view Id;
  std::string_view LabelId;
  std::string_view Icon;
  ScreenTypes Target;
  EventId Event;
  bool (*IsBadged)();
  /// Null if the button is always unlocked.
  bool (*IsUnlocked)() = nullptr;
  std::string_view LockedMessageId = {};
};

constexpr HubButton kHubButtons[] = {
    {"campaign", StringId::CAMPAIGN, "IconHubCampaign", ScreenTypes::Campaign,
     EventId::CampaignButtonClicked, HasFreshStory},
    {"arena", StringId::ARENA, "IconHubArena", ScreenTypes::Arena, EventId::ArenaButtonClicked,
     HasUnseenArenaRewards},
    {"collection", StringId::COLLECTION, "IconHubHeroes", ScreenTypes::CharacterCollection,
     EventId::CollectionButtonClicked, CanImproveAnyCharacter},
    {"tasks", StringId::ACTIVITIES, "IconHubTasks", ScreenTypes::Operations,
     EventId::OperationsButtonClicked, PlayerMetaUtils::DoesPlayerHaveUnclaimedOperations},
    {"alliance", StringId::ALLIANCE, "IconHubAlliance", ScreenTypes::Alliance,
     EventId::AllianceButtonClicked, HasUnseenAllianceCrate, AllianceUtils::IsAllianceUnlocked,
     StringId::ALLIANCE_UNLOCK_AT},
    {"store", StringId::STORE, "IconHubShop", ScreenTypes::Shop, EventId::ShopButtonClicked,
     HasNewOffers},
};

}  // namespace

void MainMenuScreen::OnGameScreenLoaded() {
  const MainMenuElements& elements = GetElements();
  AddButtons();
  elements.GetSettingsButton().SetVisible(HomeMenusManager::HasScreen(ScreenTypes::SettingsPopup));
  elements.GetSettingsButton().OnClick = [] {
    SendClientEvent(EventId::MainMenuSettingsButtonClicked);
  };
  elements.GetTopLeftButton().OnClick = [this] {
    Analytics::BeginRegion(ProfilerRegionId::EditProfileLoad);
    account_details_popup_->Open(ScreenMode::Popup);
  };
  leave_game_popup_->SetText(GetText(StringId::SETTINGS_LEAVING_THE_GAME),
                             GetText(StringId::SETTINGS_LEAVE_GAME_MESSAGE_1));
  // The hub leads to the other screens, so it must open even if a panel can't be set up.
  Debug::Guard([this] { featured_character_.emplace(*this); });
  Debug::Guard([this] {
    news_.emplace(*this, NewsFeed::Parts{newspaper_template_, page_template_, *leave_game_popup_});
    news_->LoadView();
  });
  offers_.emplace(*this, offer_template_);
  Debug::Guard([this] {
    rival_.emplace(*this, [this] { OpenDailyRivalPopup(); });
    rival_->LoadView();
  });

  for (const EventId id : {EventId::AccountDisplayNameChanged, EventId::AccountAvatarImageChanged,
                           EventId::AccountPlayerLevelChanged}) {
    events_.OnClient(id, [this] { UpdatePlayer(); });
  }
  for (const EventId id :
       {EventId::ArenaRewardStateChanged, EventId::ShopRefreshed, EventId::OperationProgressUpdated,
        EventId::OperationCompleted, EventId::PlayerLoginCompleted}) {
    events_.OnClient(id, [this] { UpdateButtons(); });
  }
  for (const EventId id : {EventId::AllianceUnlocked, EventId::AllianceCrateEventBegan,
                           EventId::AllianceCrateReady, EventId::AllianceMessageReceived}) {
    events_.OnClient(id, [this] {
      has_alliance_news_ = true;
      UpdateButtons();
    });
  }
  events_.OnClient(EventId::AllianceScreenClosed, [this] {
    has_alliance_news_ = false;
    if (!PlayerMetaUtils::HasSeenAllianceCrateEventActive()) {
      PlayerMetaUtils::MarkAllianceCrateEventActiveAsSeen();
    }
    if (!PlayerMetaUtils::HasSeenAllianceCrateReady()) {
      PlayerMetaUtils::MarkAllianceCrateReadyAsSeen();
    }
    UpdateButtons();
  });
}

void MainMenuScreen::OnVisibilityChanged() {
  const bool is_visible = IsVisible();
  const auto tell = [is_visible](auto& panel) {
    if (panel) Debug::Guard([&] { panel->OnVisibilityChanged(is_visible); });
  };
  tell(featured_character_);
  tell(news_);
  tell(rival_);
  if (!is_visible) {
    seconds_.Stop();
    Analytics::EndCapture(ProfilerContextId::MainMenu);
    Analytics::LogKpi(KpiId::FpsUiTitleLogObject);
    return Analytics::MarkBattery(ProfilerMarkerId::MainMenuEndBattery);
  }
  Analytics::BeginCapture(ProfilerContextId::MainMenu);
  Analytics::TakeTotalMemorySnapshotDelayed(ProfilerMarkerId::MainMenuStartMemory);
  Analytics::MarkBattery(ProfilerMarkerId::MainMenuStartBattery);
  UpdateOffers(&FrontPageOffers::PopulateOffers);
  UpdateButtons();
  UpdatePlayer();
  seconds_.Start([this](int) {
    GreetOnNewDay();
    if (news_) news_->UpdateTimers();
    if (rival_) rival_->UpdateTimeRemaining();
    UpdateOffers(&FrontPageOffers::UpdateTimers);
  });
  PvPTransitionScreen::TellOfMissedDefeat();
  DisplayLoginRewards();
}

void MainMenuScreen::AddButtons() {
  for (const HubButton& button : kHubButtons) {
    if (!HomeMenusManager::HasScreen(button.Target)) continue;
    auto& item = GetElements().GetNavListBox().CreateItem(button_template_, true, button.Id);
    item.Tag = &button;
    item.GetBtnLabel().SetText(GetText(button.LabelId));
    UIUtils::SetSprite(button.Icon, item.GetBgImage());
    item.GetMainNavButton().OnClick = [&button] {
      if (button.IsUnlocked && !button.IsUnlocked()) {
        return FlyoverTextScreen::ShowMessage(GetText(button.LockedMessageId));
      }
      if (button.Target == ScreenTypes::Shop) {
        return SendClientEvent(button.Event, Boxed(StoreUtils::GetBadgedShopTab()));
      }
      SendClientEvent(button.Event);
    };
  }
}

void MainMenuScreen::UpdateButtons() const {
  const IListBox& list = GetElements().GetNavListBox();
  for (int i = 0; i < list.GetItemCount(); i++) {
    const auto& item = *list.GetItem<BtnTemplateMainNavElements>(i);
    const HubButton& button = *std::any_cast<const HubButton*>(item.Tag);
    const bool is_unlocked = !button.IsUnlocked || button.IsUnlocked();
    item.GetLockElement().SetVisible(!is_unlocked);
    Debug::Guard([&] {
      item.GetBadgeImage().SetVisible(
          is_unlocked &&
          (button.IsBadged() || (button.Target == ScreenTypes::Alliance && has_alliance_news_)));
    });
  }
}

void MainMenuScreen::UpdatePlayer() const {
  const MainMenuElements& elements = GetElements();
  elements.GetPlayerNameLabel().SetText(PlayerMetaUtils::GetName());
  elements.GetPlayerLevelLabel().SetText(GetText(StringId::LEVEL_NUM, PlayerMetaUtils::GetLevel()));
  elements.GetProfilePicProgressImage().SetFillAmount(0);
  ArenaClientUtils::SetAvatar(PlayerMetaUtils::GetCurrentAvatar(), elements.GetAvatarImage());
}

void MainMenuScreen::UpdateOffers(void (FrontPageOffers::*update)()) {
  Debug::Guard([&] {
    try {
      (*offers_.*update)();
    } catch (const std::exception& error) {
      if (std::exchange(offers_error_, error.what()) != error.what()) throw;
    }
  });
}

void MainMenuScreen::GreetOnNewDay() {
  // Doesn't interrupt a player who has a popup open.
  if (Service::GetScreenManager().GetScreenInFront(ScreenMode::Popup)) return;
  PvPTransitionScreen::TellOfMissedDefeat();
  DisplayLoginRewards();
  // Delayed after a sleep, since the network may not be back yet, and the login disables input
  // until the reply.
  constexpr double kPause = 5;
  if (Clock::GetSecondsAwake() < kPause) return;
  // A blocking command without a reply yet may be this very login.
  if (PlayerMetaUtils::AreLoginRewardsDue() && Service::GetUserInput().IsEnabled() &&
      !TarvoClient::GetInstance()->IsBlocked()) {
    PlayerMetaUtils::LogInAgain();
  }
}

void MainMenuScreen::DisplayLoginRewards() {
  const auto& account = GameService::Get().TarvoContext;
  if (!account || !std::exchange(account->HasLoginRewards, false)) return;
  login_rewards_popup_->OnModalResult = [](bool) {
    SendClientEvent(EventId::LoginRewardsPopupClosed);
  };
  // Sent before opening the popup, which closes at once if it can't be set up.
  SendClientEvent(EventId::LoginRewardsPopupDisplayed);
  login_rewards_popup_->Open(ScreenMode::Popup);
}

void MainMenuScreen::OpenDailyRivalPopup() {
  Analytics::BeginRegion(ProfilerRegionId::PvpDailyRivalLoad);
  rival_popup_->Open(ScreenMode::Popup);
  SendClientEvent(EventId::DailyRivalPopupClicked);
}

}  // namespace Vantor
