#include "battle/flow/campaign_battle_manager.h"

#include "analytics/analytics.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/client/request_queue.h"
#include "battle/cinematics/battle_intro_cinematic_sequence.h"
#include "combat/health/formula_evaluator.h"
#include "content/configs/constants.h"
#include "content/lang.h"
#include "content/records/mission_model.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "game/payloads/mission_payloads.h"
#include "match/battle_settings.h"
#include "platform/scenes/application.h"
#include "player_meta/campaign_utils.h"
#include "player_meta/player_meta_utils.h"
#include "presentation/audio/audio_event_manager.h"
#include "screens/results/battle_end_pve_screen.h"
#include "teams/battle_results_tracker.h"
#include "teams/player_manager_component.h"

namespace Vantor {

CampaignBattleManager::CampaignBattleManager(std::shared_ptr<MapLoader> map_loader,
                                             std::shared_ptr<BattleMatchInfo> match_info,
                                             std::string_view mission_uid)
    : BattleManager(std::move(map_loader), std::move(match_info),
                    CampaignUtils::GetMapIdForMission(mission_uid), mission_uid) {}

CampaignBattleManager::~CampaignBattleManager() = default;

/// The first objective's description, which serves as advice; empty if there is no objective.
static std::string GetAdvice(const MissionModels& missions) {
  if (missions.empty() || missions.front()->Objectives.empty()) return "";
  const MissionObjectiveModel& objective = *missions.front()->Objectives.front();
  return Service::GetLang().Get(objective.ObjectiveDescription, objective.CurrentValue,
                                objective.TargetValue);
}

// Loading

void CampaignBattleManager::OnEnter() {
  Analytics::EndRegion(ProfilerRegionId::BattleClick);
  Analytics::BeginRegion(ProfilerRegionId::BattleLoad);
  Analytics::BeginRegion(ProfilerRegionId::BattleLocalLoad);
  BattleManager::OnEnter();
}

void CampaignBattleManager::LoadLevel(std::function<void()> on_ready) {
  for (const EventId id : {EventId::ApplicationLostFocus, EventId::ApplicationPaused}) {
    events_.OnClient(id, [this] { PauseBattle(); });
  }
  for (const EventId id : {EventId::ApplicationGainedFocus, EventId::ApplicationResumed}) {
    events_.OnClient(id, [this] {
      GameService::Get().TarvoClient->GetRequestQueue()->ForceKeepAlive();
      ResumeIfInControl();
    });
  }
  // The window may have lost the focus before this.
  if (!Application::IsFocused()) PauseBattle();
  events_.OnClient(EventId::ScriptLevelStarted,
                   [this](const MissionBeginEventInfo& info) { OnScriptLevelStarted(info); });
  events_.OnClient(EventId::ScriptLevelCompleted, [this](MissionCompleteEventInfo& info) {
    if (!CompleteMission(info)) return;
    advice_ = GetAdvice(info.Missions);
    BookResult();
  });
  events_.OnClient(EventId::ApplicationQuit, [this] { KeepCelebratedVictory(); });
  BattleManager::LoadLevel(std::move(on_ready));
}

std::optional<std::span<const std::string>> CampaignBattleManager::GetCampaignPlayers() const {
  return GameService::Get().BattleSettings->CampaignCharacters;
}

std::optional<float> CampaignBattleManager::FinishLocalPlayerLoadedProfilerRegion() {
  return Analytics::EndRegion(ProfilerRegionId::BattleLocalLoad);
}

void CampaignBattleManager::StartAllPlayersLoadedProfilerRegion() {
  Analytics::BeginRegion(ProfilerRegionId::BattleWait);
}

std::optional<float> CampaignBattleManager::FinishAllPlayersLoadedProfilerRegion() {
  return Analytics::EndRegion(ProfilerRegionId::BattleWait);
}

void CampaignBattleManager::OnAllPlayersLoaded() {
  BattleManager::OnAllPlayersLoaded();
  Analytics::EndRegion(ProfilerRegionId::BattleLoad);
  Analytics::BeginCapture(ProfilerContextId::PveBattle);
  Analytics::LogKpi(KpiId::LoadTimeCampaignBattleLoadLogObject);
  Analytics::LogKpi(KpiId::EventCountPVEStartLogObject);
}

void CampaignBattleManager::OnScriptLevelStarted(const MissionBeginEventInfo& info) {
  if (end_.Has(BattleEnd::Decided)) return;
  intro_.reset();
  intro_ = std::make_unique<BattleIntroCinematicSequence>(
      info.Missions, [this] { OnBattleStateReady(); },
      BattleIntroOptions{.SuppressAnimations = info.IsIntroAnimationSuppressed,
                         .SuppressIntroScreen = info.IsIntroScreenSuppressed});
  intro_->Trigger();
  SendSimEvent(EventId::GameStateReadied);
}

// Pauses

// These two functions do nothing after the battle, when the prompt to give up may still close.
void CampaignBattleManager::PauseBattle() const {
  if (game_mode_ == VantorGameMode::Invalid) return;
  Service::ScaleTime(0);
  AudioEventManager::HoldEffects();
}

void CampaignBattleManager::ResumeBattle() const {
  if (game_mode_ == VantorGameMode::Invalid) return;
  Service::ScaleTime(1);
  AudioEventManager::ReleaseEffects();
}

/// Resumes only if the player can act. Otherwise the heroes would be shot while the prompt to give
/// up takes all input, or another window has the focus.
void CampaignBattleManager::ResumeIfInControl() const {
  if (!is_quit_prompt_open_ && Application::IsFocused()) ResumeBattle();
}

void CampaignBattleManager::OnQuitBattlePromptShown() {
  is_quit_prompt_open_ = true;
  PauseBattle();
}

void CampaignBattleManager::OnQuitBattlePromptClosed(bool quit) {
  is_quit_prompt_open_ = false;
  ResumeIfInControl();
  if (!quit) return;
  Service::RequestSimCallback(QuitBattle);
}

void CampaignBattleManager::QuitBattle() {
  const PlayerManagerComponent* player = PlayerManagerComponent::GetLocal();
  if (!player) return;
  MissionCompleteEventInfo info;
  info.SetPveQuit(player->GetEnemyTeam());
  SendSimEvent(EventId::ScriptLevelCompleted, info);
}

// The end

void CampaignBattleManager::KeepCelebratedVictory() const {
  if (!end_.Has(BattleEnd::Celebrated)) return;
  MissionCompleteEventInfo info;
  info.WinTeam = Constants::TEAM_A;
  info.SuppressEndSequence = info.SuppressEndScreen = true;
  SendSimEvent(EventId::ScriptLevelCompleted, info);
}

void CampaignBattleManager::ModeOnMissionComplete(char) {
  GameService::Get().FormulaEvaluator->ResetBaseEvaluator();
}

void CampaignBattleManager::BookResult() {
  // Set first, since the player must be able to leave even if the report fails.
  end_.TryGoOn(BattleEnd::Booked);
  const PlayerManagerComponent* player = PlayerManagerComponent::GetLocal();
  if (!player) return Debug::LogError("No player manager on client to report battle results");
  if (GetMissionUid().empty()) {
    Debug::LogError("Unable to report results. Mission uid is undefined!");
  }
  const BattleResultsTracker& tracker = player->GetBattleResultsTracker();
  result_ = tracker.GetBattleResults();
  if (!result_) return Debug::LogError("The mission has ended without results");
  result_->ElapsedTime = tracker.GetTimePlayed();
  mission_results_ = PlayerMetaUtils::EndMission(GetMissionUid(), *result_);
  SendClientEvent(EventId::CampaignMissionRewardsApplied);
}

Ref<IScreen> CampaignBattleManager::InitEndScreen(const std::function<void()>& on_close) {
  Analytics::BeginRegion(ProfilerRegionId::PveBattleResultsLoad);
  return CreateScreen<BattleEndPveScreen>(on_close, result_, mission_results_,
                                          /*is_sim_mission=*/false, advice_);
}

bool CampaignBattleManager::GetIsEndTransitionSuppressed() const {
  return GameService::Get().BattleSettings->IsEndTransitionSuppressed;
}

void CampaignBattleManager::ModeOnExit() {
  // The battle may be left while it is paused.
  ResumeBattle();
}

}  // namespace Vantor
