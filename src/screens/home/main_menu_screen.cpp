#include "screens/home/main_menu_screen.h"

#include <algorithm>

#include "battle/campaign_utils.h"
#include "battle/character_utils.h"
#include "content/content_database.h"
#include "content/schema/live_sheets.h"
#include "game/game_service.h"
#include "platform/text/text.h"
#include "player_meta/arena_data_manager.h"
#include "player_meta/character_data_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/arena_rules.h"
#include "screens/home/home_menus_manager.h"
#include "ui/widgets/arena_client_utils.h"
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

struct HubButton {
  /// By which scripts find it.
  std::string_view Id;
  std::string_view LabelId;
  ScreenTypes Target;
  EventId Event;
  bool (*IsBadged)();
};

constexpr HubButton kHubButtons[] = {
    {"campaign", StringId::CAMPAIGN, ScreenTypes::Campaign, EventId::CampaignButtonClicked,
     HasFreshStory},
    {"arena", StringId::ARENA, ScreenTypes::Arena, EventId::ArenaButtonClicked,
     HasUnseenArenaRewards},
    {"collection", StringId::COLLECTION, ScreenTypes::CharacterCollection,
     EventId::CollectionButtonClicked, CanImproveAnyCharacter},
    {"tasks", StringId::ACTIVITIES, ScreenTypes::Operations, EventId::OperationsButtonClicked,
     PlayerMetaUtils::DoesPlayerHaveUnclaimedOperations},
};

}  // namespace

void MainMenuScreen::OnGameScreenLoaded() {
  const MainMenuElements& elements = GetElements();
  AddButtons();
  elements.GetSettingsButton().SetVisible(HomeMenusManager::HasScreen(ScreenTypes::SettingsPopup));
  elements.GetSettingsButton().OnClick = [] {
    SendClientEvent(EventId::MainMenuSettingsButtonClicked);
  };
  elements.GetBtnFeaturedLabel().SetText(GetText("ui_featured_battle"));
  elements.GetFeaturedButton().OnClick = [] { SendClientEvent(EventId::ArenaBattleButtonClicked); };

  for (const EventId id : {EventId::AccountDisplayNameChanged, EventId::AccountAvatarImageChanged,
                           EventId::AccountPlayerLevelChanged}) {
    events_.OnClient(id, [this] { UpdatePlayer(); });
  }
  for (const EventId id : {EventId::ArenaRewardStateChanged, EventId::OperationProgressUpdated,
                           EventId::OperationCompleted}) {
    events_.OnClient(id, [this] { UpdateBadges(); });
  }
  events_.OnClient(EventId::ArenaDataRefreshed, [this] { LoadFeaturedCharacter(); });
  RefreshFeaturedCharacter();
}

void MainMenuScreen::OnVisibilityChanged() {
  if (!IsVisible()) return;
  UpdateBadges();
  UpdatePlayer();
  LoadFeaturedCharacter();
}

void MainMenuScreen::AddButtons() {
  for (const HubButton& button : kHubButtons) {
    if (!HomeMenusManager::HasScreen(button.Target)) continue;
    auto& item = GetElements().GetNavListBox().CreateItem(button_template_, true, button.Id);
    item.Tag = &button;
    item.GetBtnLabel().SetText(GetText(button.LabelId));
    item.GetMainNavButton().OnClick = [&button] { SendClientEvent(button.Event); };
  }
}

void MainMenuScreen::UpdateBadges() const {
  const IListBox& list = GetElements().GetNavListBox();
  for (int i = 0; i < list.GetItemCount(); i++) {
    const auto& item = *list.GetItem<BtnTemplateMainNavElements>(i);
    item.GetBadgeImage().SetVisible(std::any_cast<const HubButton*>(item.Tag)->IsBadged());
  }
}

void MainMenuScreen::UpdatePlayer() const {
  const MainMenuElements& elements = GetElements();
  elements.GetPlayerNameLabel().SetText(PlayerMetaUtils::GetName());
  elements.GetPlayerLevelLabel().SetText(GetText(StringId::LEVEL_NUM, PlayerMetaUtils::GetLevel()));
  elements.GetProfilePicProgressImage().SetFillAmount(0);
  ArenaClientUtils::SetAvatar(PlayerMetaUtils::GetCurrentAvatar(), elements.GetAvatarImage());
}

void MainMenuScreen::LoadFeaturedCharacter() {
  const std::optional<TarvoShared::EventResult> event = PlayerMetaUtils::GetArenaEventDetails();
  const std::string event_id = event ? std::string(event->EventId) : "";
  if (event_id == arena_event_id_) return;
  // The old hero goes with his picture; the new one comes with his.
  arena_event_id_.clear();
  RefreshFeaturedCharacter();
  featured_atlas_ = {};
  arena_event_id_ = event_id;
  if (!event) return;
  featured_atlas_ = UIUtils::LoadFeaturedCharacterAtlas(
      UIUtils::GetFeaturedCharacterAtlasName(event_id), [this] { RefreshFeaturedCharacter(); });
}

void MainMenuScreen::RefreshFeaturedCharacter() const {
  const MainMenuElements& elements = GetElements();
  const bool has_event = !arena_event_id_.empty();
  elements.GetFeaturedElement().SetVisible(has_event);
  elements.GetFeaturedButton().SetVisible(HomeMenusManager::HasScreen(ScreenTypes::Arena));
  if (!has_event) return;

  const Row& event = Service::GetContentDatabase().GetRow(SheetId::Events, arena_event_id_);
  elements.GetFeaturedItemLabel().SetText(Text::ToUpper(
      GetText(Format("name_{0}", event.GetString(EventsColumnId::FeaturedChar, "")))));
  elements.GetFeaturedDescriptionLabel().SetText(
      GetText(event.GetString(EventsColumnId::FeaturedCharSourceId, "")));
  UIUtils::SetFeaturedCharacterSprite(arena_event_id_, elements.GetFeaturedCharacterImage());
}

}  // namespace Vantor
