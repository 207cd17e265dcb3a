// The end of a battle, from deciding it to leaving it, in the order of the steps.

#include <array>

#include "analytics/analytics.h"
#include "battle/cinematics/battle_end_sequences.h"
#include "battle/cinematics/battle_intro_cinematic_sequence.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/battle_view.h"
#include "battle/network/battle_network_manager.h"
#include "battle/states/state_transitioner.h"
#include "content/configs/constants.h"
#include "content/configs/settings.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "game/payloads/mission_payloads.h"
#include "match/battle_context.h"
#include "match/battle_settings.h"
#include "match/mission_component.h"
#include "network/replication/network_utils.h"
#include "platform/scenes/application.h"
#include "screens/results/battle_end_screen_base.h"
#include "teams/battle_results_tracker.h"
#include "teams/player_manager_component.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {

/// The line for the log about the end of a mission or match.
static std::string EndMissionReport(const MissionCompleteEventInfo& info) {
  const BattleContext* battle = GameService::GetSim().BattleContext.Get();
  const MissionComponent* mission = MissionComponent::GetCurrent();
  if (!battle) {
    Debug::LogWarning("EndMissionReport: battleContext null");
  } else if (!mission) {
    Debug::LogWarning("EndMissionReport: missionEntity null or missing component");
  }

  std::array<int32_t, 2> scores = {-1, -1};
  const std::vector<PlayerManagerComponent*> players = PlayerManagerComponent::GetAll();
  for (size_t i = 0; i < std::min(players.size(), scores.size()); i++) {
    if (const auto& results = players[i]->GetBattleResultsTracker().GetBattleResults()) {
      scores[i] = results->ComputeTotalScore();
    } else {
      Debug::LogWarning("EndMissionReport: playerManager missing results");
    }
  }

  // Without a zero before the point: half a minute is ".5".
  std::string minutes =
      Format("{0:F1}", static_cast<float>(mission ? std::max(mission->BattleTime, 0) : 0) / 60'000);
  if (minutes.starts_with('0')) minutes.erase(0, 1);
  return Format("EndMission called {{ winner: \"{0}\", timer: {1}, score0: {2}, score1: {3} }}",
                std::string(1, info.WinTeam), minutes, scores[0], scores[1]);
}

bool BattleManager::CompleteMission(MissionCompleteEventInfo& info) {
  if (!end_.TryGoOn(BattleEnd::Decided)) return false;
  TellEnd(info);
  Debug::LogInfo(EndMissionReport(info));
  MissionSimSystem::GetCurrent().EndMission(info);
  return true;
}

void BattleManager::TellEnd(MissionCompleteEventInfo& info) {
  SendSimEvent(EventId::MissionCompleted, info);
  ModeOnMissionComplete(info.WinTeam);
  const bool is_shown = NetworkUtils::IsClientSimWhenPossiblyAlsoHost();
  if (!is_shown || !TryTellPlayer()) return;
  // Whatever fails, the player must get home.
  if (!Debug::Guard([&] { ShowEnd(info); })) LeaveBattleState({});
}

bool BattleManager::TryTellPlayer() {
  if (!end_.TryGoOn(BattleEnd::Told)) return false;
  intro_.reset();
  // If the battle ends while loading, the loading screen must close first, since only then the
  // battle can be left.
  OnBattleStateReady();
  return true;
}

/// Reports the battle's end and the device's performance to the analytics.
static void LogEnd(bool is_mission) {
  using enum KpiId;
  constexpr std::array kOfMissions = {FpsCampaignMissionLogObject, FpsFluxCampaignMissionLogObject,
                                      EventCountPVEEndLogObject};
  constexpr std::array kOfMatches = {FpsPvpLogObject, FpsFluxPvpLogObject,
                                     EventCountPVPEndLogObject};
  Analytics::EndCapture(is_mission ? ProfilerContextId::PveBattle : ProfilerContextId::PvpBattle);
  for (const KpiId id : is_mission ? kOfMissions : kOfMatches) Analytics::LogKpi(id);
  Analytics::LogPerformanceBenchmark(is_mission);
}

void BattleManager::ShowEnd(const MissionCompleteEventInfo& info) {
  LogEnd(game_mode_ == VantorGameMode::ArenaPvE);
  const auto show_results = [this, has_screen = !info.SuppressEndScreen] {
    DisplayEndScreen(has_screen);
  };
  if (Settings::GetInstance().IsHeadlessServer) {
    end_sequence_ = std::make_unique<BattleEndEmptySequence>([this] { LeaveBattleState({}); });
  } else if (info.SuppressEndSequence) {
    end_sequence_ = std::make_unique<BattleEndEmptySequence>(show_results);
  } else {
    auto cinematic = std::make_unique<BattleEndCinematicSequence>(game_mode_);
    cinematic->Trigger(show_results, [this] { RunEndBattleTimer(); });
    end_sequence_ = std::move(cinematic);
  }
}

void BattleManager::DisplayEndScreen(bool has_screen) {
  if (has_screen) {
    Debug::Guard([this] { end_screen_ = InitEndScreen([this] { LeaveBattleState({}); }); });
  }
  // Only closed now, since the HUD keeps atlases loaded that the results need, too.
  if (view_) view_->EnsureBattleHudScreenIsClosed();
  if (end_screen_) {
    Service::GetScreenManager().OpenScreen(end_screen_);
    SendClientEvent(EventId::EndBattleUiDisplayed);
  } else {
    RunEndBattleTimer();
    RunEndMissionTimer();
  }
}

bool BattleManager::IsEndScreenLoaded() const {
  return !end_screen_ || end_screen_->IsInstantiated();
}

void BattleManager::OnBattleEndSequenceCompleted() {
  if (const auto screen = As<BattleEndScreen>(GetEndScreen())) {
    screen->TryStartAnimations();
  }
}

void BattleManager::RunEndBattleTimer() {
  if (timers_) timers_->EndBattle.Start(END_BATTLE_DELAY, [this] { EndBattle(); });
}

void BattleManager::RunEndMissionTimer() {
  timers_->EndMission.Start(END_BATTLE_DELAY, [this] { LeaveBattleState({}); });
}

void BattleManager::EndBattle() {
  network_manager_->EndBattle();
  if (view_) view_->StopLooking();
}

void BattleManager::LeaveBattleState(std::function<void()> on_complete) {
  if (!end_.TryGoOn(BattleEnd::Left)) return;
  if (!GameService::Get().StateTransitioner->IsTransitioning()) {
    return Leave(std::move(on_complete));
  }
  // A running transition, such as the one into this battle, must end before the next can begin.
  events_.OnClient(EventId::WipeInFinished, [this, on_complete = std::move(on_complete)] {
    events_.Remove(EventId::WipeInFinished);
    Leave(on_complete);
  });
}

void BattleManager::SetExitCode(ExitCode code) {
  if (Settings::GetInstance().IsHeadlessServer) Application::SetExitCode(static_cast<int>(code));
}

void BattleManager::Leave(std::function<void()> on_complete) {
  GameService& game = GameService::Get();
  // Read before the event, since a script that receives it may start the next mission.
  const bool is_transition_suppressed = GetIsEndTransitionSuppressed();
  if (is_transition_suppressed) game.BattleSettings->IsEndTransitionSuppressed = false;
  SendSimEvent(EventId::BattleManagerReadyToExit);
  Analytics::SetKpiTimerEnabled(true);
  if (Settings::GetInstance().IsHeadlessServer) return Application::Quit();
  if (is_transition_suppressed) return;
  StateTransitioner& transitioner = *game.StateTransitioner;
  if (!transitioner.IsTransitioning()) return transitioner.GoHome(std::move(on_complete));
  // A script that received the event is already returning the player home.
  if (on_complete) on_complete();
}

}  // namespace Vantor
