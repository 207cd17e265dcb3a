// From the decision of a battle to the way home, in the order of the steps.

#include <array>

#include "analytics/analytics.h"
#include "battle/cinematics/battle_end_sequences.h"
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

bool BattleManager::TryCompleteMission(MissionCompleteEventInfo& info) {
  if (HasMissionEnded() || end_.IsBeingDecided || loading_.IsStopped()) return false;
  end_.IsEndSequenceSuppressed = info.SuppressEndSequence;
  end_.IsEndScreenSuppressed = info.SuppressEndScreen;
  end_.IsBeingDecided = true;
  CompleteMission(info);
  end_.IsBeingDecided = false;
  return true;
}

/// For the log.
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

  // Those who read the servers' logs know ".5" for half a minute.
  std::string minutes =
      Format("{0:F1}", static_cast<float>(mission ? std::max(mission->BattleTime, 0) : 0) / 60'000);
  if (minutes.starts_with('0')) minutes.erase(0, 1);
  return Format("EndMission called {{ winner: \"{0}\", timer: {1}, score0: {2}, score1: {3} }}",
                std::string(1, info.WinTeam), minutes, scores[0], scores[1]);
}

void BattleManager::CompleteMission(MissionCompleteEventInfo& info) {
  OnCompleteMission(info);
  if (!NetworkUtils::IsAuthoritativeSim()) return;
  if (!HasMissionEnded()) Debug::LogInfo(EndMissionReport(info));
  MissionSimSystem::GetCurrent().EndMission(info);
}

void BattleManager::OnCompleteMission(MissionCompleteEventInfo& info) {
  Analytics::LogPerformanceBenchmark(game_mode_ == VantorGameMode::ArenaPvE);
  SendSimEvent(EventId::MissionCompleted, info);
  ModeOnMissionComplete(info.WinTeam);
  if (NetworkUtils::IsClientSimWhenPossiblyAlsoHost()) BeginEndSequence();
}

void BattleManager::OnClientDisconnected(int32_t player_number) {
  if (NetworkManager::GetCurrentMode() != NetworkMode::Server) {
    return Debug::LogError("OnClientDisconnected should only be run in server mode!");
  }
  const SimScope in_server(true);
  if (HasMissionEnded()) return;
  const PlayerManagerComponent* player = PlayerManagerComponent::Find(player_number);
  if (!player) {
    return Debug::LogErrorFormat(
        "[OnClientDisconnected] Couldn't get PlayerManagerComponent for player #{0}",
        player_number);
  }
  MissionCompleteEventInfo info;
  // Who has not come yet has not won either.
  const bool has_opponent = PlayerManagerComponent::GetAll().size() > 1;
  info.WinTeam = has_opponent ? player->GetEnemyTeam() : Constants::CANCEL_TEAM;
  info.HasLoserQuit = true;
  TryCompleteMission(info);
}

void BattleManager::BeginEndSequence() {
  if (end_.Sequence) return;
  // A battle that ends while it loads would keep the loading screen up.
  if (IsWaitedFor()) OnBattleStateReady();

  if (Settings::GetInstance().IsHeadlessServer) {
    end_.Sequence = std::make_unique<BattleEndEmptySequence>([this] { EndMission(); });
  } else if (end_.IsEndSequenceSuppressed) {
    end_.Sequence = std::make_unique<BattleEndEmptySequence>([this] { DisplayEndScreen(); });
  } else {
    auto cinematic = std::make_unique<BattleEndCinematicSequence>(game_mode_);
    cinematic->Trigger([this] { DisplayEndScreen(); }, [this] { RunEndBattleTimer(); });
    end_.Sequence = std::move(cinematic);
  }
}

void BattleManager::DisplayEndScreen() {
  if (!end_.IsEndScreenSuppressed) end_.Screen = InitEndScreen([this] { EndMission(); });
  // The results may have taken over some of its sprites.
  if (view_) view_->EnsureBattleHudScreenIsClosed();
  if (end_.Screen) {
    Service::GetScreenManager().OpenScreen(end_.Screen);
    SendClientEvent(EventId::EndBattleUiDisplayed);
  } else {
    RunEndBattleTimer();
    RunEndMissionTimer();
  }
}

bool BattleManager::IsEndScreenLoaded() const {
  return !end_.Screen || end_.Screen->IsInstantiated();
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
  timers_->EndMission.Start(END_BATTLE_DELAY, [this] { EndMission(); });
}

void BattleManager::EndBattle() {
  network_manager_->EndBattle();
  if (view_) view_->StopLooking();
}

void BattleManager::EndMission() {
  if (timers_) LeaveBattleState({});
}

void BattleManager::LeaveBattleState(std::function<void()> on_complete) {
  GameService& game = GameService::Get();
  if (game.StateTransitioner->IsTransitioning()) {
    // That is the way into this battle, which must end before the way out can begin.
    events_.Remove(EventId::WipeInFinished);
    return events_.OnClient(EventId::WipeInFinished, [this, on_complete] {
      events_.Remove(EventId::WipeInFinished);
      LeaveBattleState(on_complete);
    });
  }

  // A script that hears of it may ask for the next mission.
  const bool is_transition_suppressed = GetIsEndTransitionSuppressed();
  if (is_transition_suppressed) game.BattleSettings->IsEndTransitionSuppressed = false;
  SendSimEvent(EventId::BattleManagerReadyToExit);
  Analytics::SetKpiTimerEnabled(true);
  if (Settings::GetInstance().IsHeadlessServer) {
    Application::Quit(static_cast<int>(exit_code_));
  } else if (!is_transition_suppressed) {
    game.StateTransitioner->GoHome(std::move(on_complete));
  }
}

}  // namespace Vantor
