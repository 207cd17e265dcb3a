// Which event leads to which screen of the home.

#include "core/collections/tuples.h"
#include "game/payloads/menu_payloads.h"
#include "screens/base/info_popups.h"
#include "screens/base/tooltip_screen.h"
#include "screens/campaign/campaign_screen.h"
#include "screens/campaign/mission_details_screen.h"
#include "screens/campaign/mission_select_screen.h"
#include "screens/home/home_menus_manager.h"

namespace Vantor {
namespace {

struct InfoRow {
  EventId Event;
  std::string_view TitleId;
  std::string_view DescriptionId;
  std::string_view Sprite = {};
};

constexpr InfoRow kInfos[] = {
    {EventId::CharacterLevelInfoClicked, StringId::INFO_LEVEL_TITLE,
     StringId::INFO_LEVEL_DESCRIPTION, InfoPopupScreen::XP_ICON_NAME},
    {EventId::CharacterRankInfoClicked, StringId::INFO_RANK_TITLE, StringId::INFO_RANK_DESCRIPTION,
     InfoPopupScreen::DATATAPE_ICON_NAME},
    {EventId::CharacterAbilityInfoClicked, StringId::INFO_ABILITY_TITLE,
     StringId::INFO_ABILITY_DESCRIPTION},
    {EventId::CharacterRarityInfoClicked, StringId::INFO_QUALITY_TITLE,
     StringId::INFO_QUALITY_DESCRIPTION},
    {EventId::CharacterRivalInfoClicked, StringId::INFO_RIVALS_TITLE,
     StringId::INFO_RIVALS_DESCRIPTION},
    {EventId::MissionSelectInfoClicked, StringId::INFO_ADVENTURES_TITLE,
     StringId::INFO_ADVENTURES_DESCRIPTION},
    {EventId::SquadSelectInfoClicked, StringId::INFO_TROOPS_TITLE,
     StringId::INFO_TROOPS_DESCRIPTION},
    {EventId::ArenaEventInfoClicked, StringId::INFO_EVENTS_TITLE,
     StringId::INFO_EVENTS_DESCRIPTION},
    {EventId::DailyRivalInfoClicked, StringId::INFO_DAILY_RIVAL_TITLE,
     StringId::INFO_DAILY_RIVAL_DESCRIPTION},
};

void ShowInfo(const InfoRow& info, InfoPopupScreen& with_icon, InfoTextPopupScreen& plain) {
  const std::string title = Service::GetLang().Get(info.TitleId);
  const std::string description = Service::GetLang().Get(info.DescriptionId);
  if (info.Sprite.empty()) {
    plain.Setup(title, description);
    plain.Open(ScreenMode::Popup);
  } else {
    with_icon.Setup(title, description, info.Sprite);
    with_icon.Open(ScreenMode::Popup);
  }
}

}  // namespace

void HomeMenusManager::RegisterEvents() {
  events_.OnClient(EventId::HomeButtonClicked, [this] { NavigateHome(); });
  events_.OnClient(EventId::BackButtonClicked, [this] { NavigateBack(); });
  events_.OnClient(EventId::TeamSelectPvPPlayMissionButtonClicked, [this] { NavigateBack(); });
  events_.OnClient(EventId::CharacterTeamSelectionPopupOpened, [this] { HideNavBar(false); });
  events_.OnClient(EventId::CharacterTeamSelectionPopupClosed, [this] { ShowNavBar(); });

  events_.OnClient(EventId::CampaignButtonClicked, [this] { OpenScreen(ScreenTypes::Campaign); });
  events_.OnClient(EventId::MissionSelectButtonClicked,
                   [this](const Boxed<TarvoShared::AdventureModel>& adventure) {
                     GetScreen<MissionSelectScreen>(ScreenTypes::MissionSelect)
                         ->Setup(adventure.Value, MissionSelectScreen::NO_MISSION);
                     OpenScreen(ScreenTypes::MissionSelect);
                   });
  events_.OnClient(
      EventId::MissionDetailsButtonClicked,
      [this](const Boxed<CampaignUtils::AdventureData>& mission) {
        GetScreen<MissionDetailsScreen>(ScreenTypes::MissionDetails)->SetupData(mission.Value);
        OpenScreen(ScreenTypes::MissionDetails);
      });
  events_.OnClient(EventId::MissionSimulateButtonClicked, [this] { HideNavBar(true); });

  events_.OnClient(EventId::TooltipRequested, [this](const TooltipEventInfo& info) {
    GetScreen<TooltipScreen>(ScreenTypes::Tooltip)
        ->ShowTooltip(info.CharacterUid, info.Length, info.Position);
  });
  for (const InfoRow& info : kInfos) {
    events_.OnClient(info.Event, [this, &info] {
      ShowInfo(info, *GetScreen<InfoPopupScreen>(ScreenTypes::InfoPopup),
               *GetScreen<InfoTextPopupScreen>(ScreenTypes::InfoTextPopup));
    });
  }
}

void HomeMenusManager::SetupDeepLinkScreen(ScreenTypes type,
                                           const ScreenDeepLinkInfo::Cookie& cookie,
                                           bool is_target) {
  const auto* mission = std::get_if<CampaignUtils::AdventureData>(&cookie);
  if (!mission) return;
  if (type == ScreenTypes::Campaign) {
    // A story that merely lies on the way back has not been unlocked just now.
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
