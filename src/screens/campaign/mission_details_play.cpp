// How missions are started, or simulated without a battle.

#include "analytics/analytics.h"
#include "battle/states/battle_state.h"
#include "battle/states/state_transitioner.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "match/battle_settings.h"
#include "player_meta/player_meta_utils.h"
#include "screens/base/flyover_text_screen.h"
#include "screens/campaign/mission_details_screen.h"
#include "screens/home/home_menus_manager.h"
#include "screens/results/battle_end_pve_screen.h"

namespace Vantor {

// Reports a refusal twice: `reason` goes out with `event`, and the text of `message_id` is shown
// to the player. It stops nothing, so the caller must return by itself.
static void DenyMission(EventId event, std::string reason, std::string_view message_id) {
  SendClientEvent(event, Boxed(std::move(reason)));
  FlyoverTextScreen::ShowMessage(Service::GetLang().Get(message_id));
}

void MissionDetailsScreen::PrepareBattleAssets() {
  // Without the lighting nothing is prepared, and nothing here tries again later. `PlayMission`
  // can do without, since it creates a missing state itself.
  if (!team_select_view_->IsLightingReady()) return;
  battle_preparation_.StartBattlePreparation(
      [uid = current_mission_uid_] { return BattleState::CreateForMission(uid); });
}

void MissionDetailsScreen::PlayMission() {
  GameService& game = GameService::Get();
  // The team is checked last because that check may show a message. A click during a transition or
  // on a locked mission is dropped silently.
  if (game.StateTransitioner->IsTransitioning() ||
      !PlayerMetaUtils::IsMissionUnlocked(current_mission_uid_) || !CheckIsValidTeam(false)) {
    return;
  }
  const std::vector<std::string> team = team_select_view_->GetSelectedCharacters();
  game.BattleSettings->CampaignCharacters = team;
  PlayerMetaUtils::SelectCharacters(team, /*entering_pvp=*/false);
  // Where the home opens after the battle, unless the results screen sets another link.
  game.HomeMenusManager->SetDeepLink(ScreenTypes::MissionSelect, adventure_data_,
                                     /*show_nav_bar=*/true);

  // The prepared state may be missing, or belong to a mission that was selected before. If it was
  // made for mission 3 and the player now starts 4, it is replaced, so the wrong battle can't
  // begin.
  std::shared_ptr<BattleState> state = battle_preparation_.TakeBattleState();
  if (!state || state->GetMissionUid() != current_mission_uid_) {
    state = BattleState::CreateForMission(current_mission_uid_);
  }
  game.StateTransitioner->TransitionToState(std::move(state));
}

// The rules are the same for playing and simulating; `is_sim` only picks the event. An invalid
// selection is refused without a message from here, a tired team with one.
bool MissionDetailsScreen::CheckIsValidTeam(bool is_sim) {
  if (!team_select_view_->CheckIfSelectionIsValid()) return false;
  if (!team_select_view_->IsAnyCharacterFatigued()) return true;
  DenyMission(is_sim ? EventId::MissionSimDenied : EventId::MissionPlayDenied, "character_fatigued",
              StringId::MISSION_TEAM_SELECT_NOT_READY);
  return false;
}

// Hides the button if simulation is unavailable or the team is empty. If it is locked or used up
// for today, the button stays in view and only looks disabled, so a click can still get the reason
// from `OnSimulateSelected`.
void MissionDetailsScreen::SetupSimVisualState() const {
  const std::string& uid = current_mission_uid_;
  const auto slot = GetElements().GetBtnSimTemplate();
  slot.SetVisible(PlayerMetaUtils::IsMissionSimulationAvailable(uid) &&
                  !team_select_view_->GetSelectedCharacters().empty());
  slot.GetInstance().GetBattleButton().ToggleVisuallyDisabledState(
      !PlayerMetaUtils::IsMissionSimulationUnlocked(uid) ||
      !PlayerMetaUtils::IsMissionSimulationPlayableToday(uid));
}

void MissionDetailsScreen::OnSimulateSelected() {
  // Otherwise a double click would show the message that today's simulation is done.
  if (sim_end_screen_) return;
  const std::string& uid = current_mission_uid_;
  if (!PlayerMetaUtils::IsMissionSimulationUnlocked(uid)) {
    return DenyMission(EventId::MissionSimDenied, "sim_locked",
                       StringId::MISSION_SIMULATE_NOT_UNLOCKED);
  }
  if (!PlayerMetaUtils::IsMissionSimulationPlayableToday(uid)) {
    return DenyMission(EventId::MissionSimDenied, "daily_sim_done",
                       StringId::MISSION_SIMULATE_MAX_DAILY_DONE);
  }
  if (!CheckIsValidTeam(true)) return;
  // Must come before the simulation, which is given the mission's uid but not the team.
  PlayerMetaUtils::SelectCharacters(team_select_view_->GetSelectedCharacters(), false);
  const auto result = PlayerMetaUtils::SimulateMission(uid);
  // No screen is opened without a result, and `sim_end_screen_` stays empty, so another click can
  // try again.
  if (!result) return;

  const auto screen =
      CreateScreen<BattleEndPveScreen>([this] { OnSimulateDone(); }, nullptr, result,
                                       /*is_sim_mission=*/true);
  // From here on further clicks are ignored, until `OnSimulateDone` resets the reference.
  sim_end_screen_ = Ref<IScreen>(screen);
  screen->TryStartAnimations();
  screen->Open();
  SendClientEvent(EventId::MissionSimulateButtonClicked);
  Analytics::LogKpi(KpiId::EventCountMissionRushedLogObject);
}

void MissionDetailsScreen::OnSimulateDone() {
  sim_end_screen_.Reset();
  GameService::Get().HomeMenusManager->NavigateBack();
}

}  // namespace Vantor
