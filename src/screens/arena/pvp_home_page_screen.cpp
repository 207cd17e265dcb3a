/*
 * Runs the arena lobby: it builds the sub views for heroes, squad and event when the screen loads,
 * refreshes them whenever the lobby becomes visible, and hands the chosen team to the transition
 * screen that searches for a match. A ticker updates the countdowns while the lobby is shown and
 * notices when the daily map changes. The selection lists open through ShowSelectionGrid and close
 * through CloseSelectionGrid, which keep the tabs, both sub views and the shared elements in step.
 * Loading must come first, since the sub views are optionals that most other methods dereference
 * without a check.
 */
#include "screens/arena/pvp_home_page_screen.h"

#include <algorithm>

#include "analytics/analytics.h"
#include "battle/states/state_transitioner.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/schema/missions_sheets.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "platform/text/text.h"
#include "player_meta/arena_data_manager.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/arena.h"
#include "player_model/model/player_model.h"
#include "player_model/tutorial_ids.h"
#include "screens/arena/pvp_transition_screen.h"
#include "screens/base/alert_screen.h"
#include "screens/tutorial/tutorial_manager.h"
#include "script/script_utils.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

static constexpr size_t kTeamSize = TarvoShared::Arena::ARENA_CHARACTERS_COUNT;
/// The only script that closes the HUD's tutorial screen.
static constexpr const char* kHudTutorial = "Script_tutorial_arena_hud";

void PvPHomePageScreen::OnGameScreenLoaded() {
  const PvpLobbyElements& elements = GetElements();
  team_select_view_.emplace(
      *this, [this] { ShowTeamSelect(); }, [this] { OnCharacterSelectionChanged(); });
  squad_select_view_.emplace(*this, squad_row_template_, squad_card_template_);
  event_view_.emplace(*this);
  // RefreshMap skips the picture until this atlas is loaded, so the callback runs it again. If the
  // lobby is hidden by then, RefreshMap returns at once, and the next opening sets the picture.
  maps_atlas_ =
      GameService::Get().AtlasManager->LoadAtlas(AtlasName::MAPS, [this] { RefreshMap(); });

  elements.GetMessageElement().SetVisible(false);
  elements.GetInstructionLabel().SetText(GetText(StringId::MISSION_TEAM_SELECT_INSTRUCTIONS));
  elements.GetTodaysMapLabel().SetText(GetText(StringId::DAILY_MAP));
  elements.GetMapTitleTopLabel().SetText(GetText(StringId::DAILY_MAP));
  for (const auto& [tab, text, is_squad] :
       {std::tuple(elements.GetTabHeroesTemplate(), std::string_view(StringId::TEAM), false),
        std::tuple(elements.GetTabSquadTemplate(), std::string_view(StringId::SQUAD), true)}) {
    tab.GetInstance().GetTabLabel().SetText(GetText(text));
    tabs_.AddRadioButton(tab.GetInstance().GetTabTemplateButton(), is_squad);
  }
  elements.GetLadderButton().OnClick = [this] {
    Analytics::BeginRegion(ProfilerRegionId::PvpLeaderboardLoad);
    ladder_popup_->Open(ScreenMode::Popup);
    SendClientEvent(EventId::ArenaLadderButtonClicked);
  };
  // The milestone panel consists of three buttons.
  for (IButton* button : {&elements.GetMilestoneButton(), &elements.GetMilestoneRewardButton(),
                          &elements.GetMilestoneProgressButton()}) {
    button->OnClick = [this] {
      milestone_rewards_popup_->Open(ScreenMode::Popup);
      SendClientEvent(EventId::ArenaMilestonesButtonClicked);
    };
  }
  // Shared by two buttons, so that both open the list of heroes and report the same event.
  const auto choose_team = [this] {
    ShowTeamSelect();
    SendClientEvent(EventId::TeamSelectOpenButtonClicked);
  };
  IButton& choose = SetUpButton(elements.GetBtnChangeTeamTemplate(),
                                GetText(StringId::MISSION_TEAM_CHOOSE), choose_team);
  elements.GetOpenTeamSelectButton().OnClick = choose_team;
  elements.GetBtnCloseTemplate().GetInstance().GetBackButton().OnClick = [this] {
    CloseSelectionGrid();
    SendClientEvent(EventId::TeamSelectCloseButtonClicked);
  };
  elements.GetInfoSquadsTemplate().GetInstance().GetPrimaryInfoButton().OnClick = [] {
    SendClientEvent(EventId::SquadSelectInfoClicked);
  };
  IButton& play = SetUpButton(elements.GetBtnPlayTemplate(), GetText(StringId::FIND_MATCH),
                              [this] { OnPlaySelected(); });
  GetMappedElements()->AddScriptableElement("chooseTeam", &choose);
  GetMappedElements()->AddScriptableElement("playButton", &play);

  events_.OnClient(EventId::ScriptSquadSelected, [this](const Boxed<std::string>& squad) {
    squad_select_view_->OverrideSquadSelection(squad.Value);
  });
  events_.OnClient(EventId::CharacterHealed, [this] { UpdateFatigueTimer(); });
  // The data may arrive after the lobby has opened, so the rewards are checked here a second time.
  // A hidden lobby can skip this, because it refreshes the event view and checks the rewards when
  // it opens again.
  events_.OnClient(EventId::ArenaDataRefreshed, [this] {
    if (!IsVisible()) return;
    event_view_->Refresh();
    CheckIfRewardsReceived();
  });
}

// Brings everything up to date that may have changed while the lobby was hidden. The sub views
// come before CloseSelectionGrid and OnCharacterSelectionChanged, because both read the selected
// heroes to decide which buttons are shown or enabled.
void PvPHomePageScreen::OnVisibilityChanged() {
  if (!IsVisible()) return OnHidden();
  RefreshMap();
  RefreshMapTimer();
  event_view_->Refresh();
  team_select_view_->OnVisibilityChanged(true);
  squad_select_view_->OnVisibilityChanged(true);
  CloseSelectionGrid();
  OnCharacterSelectionChanged();
  // The map loads after the lighting, so that it doesn't delay the heroes.
  team_select_view_->LoadLighting([] { GetTransitionScreen()->PrepareBattleAssets(); });
  if (NeedsHudTutorial()) {
    hud_script_ = Service::GetAssets().Load(ScriptUtils::AddScriptToManifest(kHudTutorial), {},
                                            Patience::UntilAnswered);
  }
  seconds_.Start([this](int) { OnViewClockTime(); });
  Analytics::EndRegionDelayed(ProfilerRegionId::PvpLobbyLoad);
  Analytics::EndRegionDelayed(ProfilerRegionId::ReturnFromPvPLoad);
  // Must follow CloseSelectionGrid, which would close the requested list again. The link stays set
  // until the lobby is hidden, and so keeps the popup with the rewards from covering the list
  // during this visit.
  if (deep_link_ != ArenaDeepLinkState::None) {
    const bool is_squad = deep_link_ == ArenaDeepLinkState::Troops;
    ShowSelectionGrid(is_squad);
    if (is_squad) SendClientEvent(EventId::ArenaTeamSelectTabClicked);
  }
  if (IsPvpDisabled()) AlertScreen::ShowModal("", GetText(StringId::PVP_DISABLED_FIREWALL));
}

// Also called on unloading if the ticker still runs. Stopping the ticker here is what prevents a
// second call when the lobby was already hidden before it is unloaded.
void PvPHomePageScreen::OnHidden() {
  deep_link_ = ArenaDeepLinkState::None;
  seconds_.Stop();
  // At the end of the game the transition screen may already be destroyed.
  if (const auto search = GetTransitionScreen()) search->DropBattleAssets();
  team_select_view_->OnVisibilityChanged(false);
  squad_select_view_->OnVisibilityChanged(false);
  AnnounceClosing();
}

// The view doesn't exist before OnGameScreenLoaded has run, so an earlier call does nothing.
void PvPHomePageScreen::CleanUpExtraMemory() {
  if (team_select_view_) team_select_view_->CleanUpExtraMemory();
}

void PvPHomePageScreen::OnViewClockTime() {
  RefreshMapTimer();
  event_view_->RefreshTimer();
  UpdateFatigueTimer();
  // Checked each second, since an override of the daily map may begin or end at any time.
  if (map_id_ == PlayerMetaUtils::GetCurrentMapId()) return;
  RefreshMap();
  // Before the lighting is ready, the callback given to LoadLighting prepares the battle instead,
  // which keeps the heroes first in the loading order.
  if (team_select_view_->IsLightingReady()) GetTransitionScreen()->PrepareBattleAssets();
}

// Remembers the shown map in map_id_, which OnViewClockTime compares with the current one to
// notice a change. The key of the name is derived from the id: a map with the id "desert" would be
// looked up as "name_desert".
void PvPHomePageScreen::RefreshMap() {
  if (!IsVisible()) return;
  map_id_ = PlayerMetaUtils::GetCurrentMapId();
  const std::string name = Text::ToUpper(GetText("name_" + map_id_));
  GetElements().GetMapNameLabel().SetText(name);
  GetElements().GetMapTitleLabel().SetText(name);
  if (maps_atlas_.IsLoaded()) {
    UIUtils::SetSprite(
        Service::GetContentDatabase().GetString(map_id_, MapsColumnId::ThumbnailAssetName, ""),
        GetElements().GetDailyMapImage());
  }
  SendClientEvent(EventId::DailyMapRefreshed);
}

void PvPHomePageScreen::RefreshMapTimer() const {
  // A newcomer plays on the same map until he has finished a match.
  const bool changes_with_time = PlayerMetaUtils::GetPlayer()->Arena->DidCompleteFUE;
  // Turns milliseconds into whole seconds and drops the rest, so 90500 is formatted as 90 seconds.
  const auto seconds = static_cast<int>(PlayerMetaUtils::GetTimeUntilMapChange() / 1000);
  GetElements().GetMapTimerLabel().SetText(
      changes_with_time
          ? GetText(StringId::NEXT_IN_FORMAT, StringFormatUtils::FormatTimeLeft(seconds))
          : "");
}

// Runs when the lobby opens and again when arena data arrives, so the popup appears at whichever
// moment the rewards are first known. Players who haven't finished the first tutorial don't see
// it.
void PvPHomePageScreen::CheckIfRewardsReceived() const {
  if (GameService::Get().ArenaDataManager->HasSeenArenaRewards ||
      deep_link_ != ArenaDeepLinkState::None || !PlayerMetaUtils::HasCompletedFue() ||
      PlayerMetaUtils::GetPreviousArenaEventRankRewards().empty()) {
    return;
  }
  event_results_popup_->SetupForPreviousEvent();
  event_results_popup_->Open(ScreenMode::Popup);
}

// The selection of heroes and squad

void PvPHomePageScreen::ShowSelectionGrid(bool is_squad) {
  is_squad_shown_ = is_squad;
  // The exchange returns the old flag, so the animation starts only if the grid was closed.
  // Switching between the tabs of an open grid leaves the animator alone.
  if (!std::exchange(is_selection_grid_shown_, true)) {
    // A hide trigger still pending from a quick close could otherwise close the grid right after
    // it opens.
    GetElements().GetUiElement().ResetAnimatorTrigger("HideTeamSelect");
    GetElements().GetUiElement().SetAnimatorTrigger("ShowTeamSelect");
  }
  tabs_.ToggleButton(is_squad);
  // The list that goes away is hidden before the other one is shown, since both views use the same
  // skrim for dragging and shouldn't be active together.
  if (is_squad) {
    team_select_view_->OnHideSelection();
    squad_select_view_->OnShowSelection();
  } else {
    squad_select_view_->OnHideSelection();
    team_select_view_->OnShowSelection();
  }
  UpdateSelectionView();
}

// May be called while the grid is already closed, as on each opening of the lobby. Only the
// animation depends on the old flag; the tabs and both lists are reset in any case.
void PvPHomePageScreen::CloseSelectionGrid() {
  if (std::exchange(is_selection_grid_shown_, false)) {
    GetElements().GetUiElement().SetAnimatorTrigger("HideTeamSelect");
  }
  is_squad_shown_ = false;
  tabs_.UnselectAll();
  team_select_view_->OnHideSelection();
  squad_select_view_->OnHideSelection();
  UpdateSelectionView();
}

// Derives what is visible from the two flags and from whether any hero is selected, so it must run
// after each change of these. With the grid closed and no hero selected, for example, the
// description and the choose button appear; on the squad tab, the squad's slot takes the place of
// the heroes.
void PvPHomePageScreen::UpdateSelectionView() {
  const PvpLobbyElements& elements = GetElements();
  const bool is_empty = team_select_view_->GetSelectedCharacters().empty();
  elements.GetInfoSquadsTemplate().SetVisible(is_squad_shown_);
  elements.GetTeamElement().SetVisible(!is_squad_shown_);
  elements.GetSquadSlotElement().SetVisible(is_squad_shown_);
  elements.GetSlotDescriptionLabel().SetVisible(is_squad_shown_ || is_empty);
  elements.GetSlotDescriptionLabel().SetText(
      GetText(is_squad_shown_ ? StringId::PVP_SELECT_SQUAD_DESCRIPTION
                              : StringId::PVP_SELECT_HEROES_DESCRIPTION));
  elements.GetBtnChangeTeamTemplate().SetVisible(!is_selection_grid_shown_ && is_empty);
  // Shown last, since Escape presses the button that appeared last.
  elements.GetBtnCloseTemplate().SetVisible(is_selection_grid_shown_);
}

// The team's sub view calls this on each change of the selection, so the play button follows at
// once. Of the three heroes needed, two leave it disabled, and so does a connection for which PvP
// is turned off.
void PvPHomePageScreen::OnCharacterSelectionChanged() {
  UpdateSelectionView();
  UpdateFatigueTimer();
  GetButton(GetElements().GetBtnPlayTemplate().GetInstance())
      .SetEnabled(team_select_view_->GetSelectedCharacters().size() == kTeamSize &&
                  !IsPvpDisabled());
}

// The ticker calls this besides the events for healing and selection, so the countdown moves on
// and disappears by itself when the heroes have recovered.
void PvPHomePageScreen::UpdateFatigueTimer() const {
  const bool is_fatigued = team_select_view_->IsAnyCharacterFatigued();
  GetElements().GetFatigueElement().SetVisible(is_fatigued);
  if (!is_fatigued) return;
  GetElements().GetFatigueLabel().SetText(
      GetText(StringId::PVP_HERO_REFRESH_TIMER, UIUtils::GetHeroRefreshDisplayTimerText()));
}

// Starting a match

Ref<PvPTransitionScreen> PvPHomePageScreen::GetTransitionScreen() {
  return As<PvPTransitionScreen>(GameService::Get().StateTransitioner->GetArenaTransitionScreen());
}

// PvP is blocked only if both hold: the relay is set to use websockets, and the game constant
// doesn't allow them. Without websockets the constant isn't read.
bool PvPHomePageScreen::IsPvpDisabled() {
  return Settings::GetInstance().RelayUseWebsocket &&
         !GameUtils::GetGameConstantAsBool("PVP_ALLOW_WEBSOCKET");
}

bool PvPHomePageScreen::NeedsHudTutorial() const {
  constexpr const char* kFormerTutorial = "Script_tutorial_fue_arena";
  if (has_shown_hud_ || PlayerMetaUtils::HasCompletedTutorial(TutorialIds::ARENA_TUTORIAL) ||
      PlayerMetaUtils::HasCompletedTutorial(kFormerTutorial)) {
    return false;
  }
  // The script must be known to the tutorial manager, since it is the script that closes the HUD
  // screen; without it the player would be stuck there. If there is no manager, the list is empty
  // and the match starts without a tutorial.
  const auto& tutorials = GameService::Get().TutorialManager;
  const std::vector<std::string> ids =
      tutorials ? tutorials->GetAllTutorialIds() : std::vector<std::string>();
  return std::ranges::find(ids, kHudTutorial) != ids.end();
}

void PvPHomePageScreen::OnPlaySelected() {
  // Ignores clicks while the tutorial loads. If loading fails, its screen is closed again.
  if (hud_tutorial_ && hud_tutorial_->IsOpen()) return;
  // Copied, since hiding the lobby clears the selection.
  const std::vector<std::string> team = team_select_view_->GetSelectedCharacters();
  std::string squad = squad_select_view_->GetSelectedSquad();
  // An incomplete team takes this path too, and PlayMission then shows an alert instead of
  // searching.
  if (team.size() != kTeamSize || !NeedsHudTutorial()) return BeginMission(team, squad);
  // Set before the screen has loaded, so that after a failed load the next press starts the search
  // directly.
  has_shown_hud_ = true;
  // As a routine of the lobby, this can't start a search once the lobby is destroyed.
  const auto begin_later = [](PvPHomePageScreen& lobby, std::vector<std::string> heroes,
                              std::string troops) -> Routine {
    // Shows the lobby again until the search screen appears.
    lobby.SetVisible(true);
    // The heroes and the squad are parameters by value and therefore live in the coroutine across
    // this wait, even when the tutorial screen that held the callback is gone.
    co_await NextFrame();
    lobby.BeginMission(heroes, troops);
  };
  hud_tutorial_ = CreateScreen<PvPHudTutorialScreen>(
      team, [begin_later, lobby = Ref(this), team, squad = std::move(squad)] {
        // The tutorial screen may also go down together with the lobby, so the lobby is tested
        // before a routine is started on it.
        if (lobby) lobby->StartRoutine(begin_later(*lobby, team, squad));
      });
  // The lobby stays on the screen until the HUD has loaded. Hiding it runs OnHidden, which also
  // drops the battle prepared so far.
  hud_tutorial_->OnLoaded = [this] { SetVisible(false); };
  hud_tutorial_->Open();
}

// Reports the click even if PlayMission returns without starting a search.
void PvPHomePageScreen::BeginMission(const std::vector<std::string>& team,
                                     const std::string& squad) {
  PlayMission(team, squad);
  SendClientEvent(EventId::MissionPlayButtonClicked);
}

void PvPHomePageScreen::PlayMission(const std::vector<std::string>& team,
                                    const std::string& squad) {
  // Ignores a second tap before the search screen appears.
  if (GetTransitionScreen()->IsSearchStarted()) return;
  if (team.size() != kTeamSize) {
    AlertScreen::ShowModal("", GetText(StringId::MISSION_TEAM_SELECT_NOT_READY));
    return;
  }
  Analytics::BeginRegion(ProfilerRegionId::PvPMatchmakingLoad);
  // The selection is stored before the search starts, because the transition screen reads the
  // player's own heroes and squad back from PlayerMetaUtils to show them.
  PlayerMetaUtils::SelectCharacters(team, /*entering_pvp=*/true);
  PlayerMetaUtils::SelectSquad(squad);
  // Marks the search as started, which is what the check at the top relies on to ignore a second
  // tap.
  GetTransitionScreen()->FindMatchAndPlayMission(team, squad);
  SendClientEvent(EventId::ArenaFindMatchButtonClicked);
}

}  // namespace Vantor
