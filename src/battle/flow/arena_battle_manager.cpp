#include "battle/flow/arena_battle_manager.h"

#include "analytics/analytics.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/results/battle_results.h"
#include "battle/cinematics/battle_intro_cinematic_sequence.h"
#include "battle/cinematics/pause_info.h"
#include "battle/flow/arena_end_report.h"
#include "battle/network/battle_command_utils.h"
#include "battle/network/battle_network_manager.h"
#include "battle/state_text.h"
#include "battle/states/state_transitioner.h"
#include "content/configs/constants.h"
#include "content/configs/settings.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "game/payloads/mission_payloads.h"
#include "match/battle_context.h"
#include "match/battle_match_info.h"
#include "match/mission_component.h"
#include "network/replication/network_server.h"
#include "network/replication/network_utils.h"
#include "platform/scenes/application.h"
#include "platform/system/clock.h"
#include "player_model/game_status.h"
#include "presentation/map/map_loader.h"
#include "screens/results/battle_end_pvp_screen.h"
#include "teams/battle_results_tracker.h"
#include "teams/character_utils.h"
#include "teams/player_manager_component.h"

namespace Vantor {

static bool IsServer() { return NetworkManager::GetCurrentMode() == NetworkMode::Server; }

ArenaBattleManager::ArenaBattleManager(std::shared_ptr<MapLoader> map_loader,
                                       const std::shared_ptr<BattleMatchInfo>& match_info)
    : BattleManager(std::move(map_loader), match_info, match_info->MapId, "") {}

ArenaBattleManager::~ArenaBattleManager() = default;

// Loading

void ArenaBattleManager::OnEnter() {
  Analytics::BeginRegion(ProfilerRegionId::PvPBattleLoad);
  BattleManager::OnEnter();
  events_.OnClient(EventId::MissionEndSeen,
                   [this](MissionCompleteEventInfo& info) { OnEndSeen(info); });
  events_.OnClient(EventId::MissionEndTimerExpired, [this] { GetResults(); });
  events_.OnClient(EventId::NetworkClientDisconnected,
                   [this](const Boxed<int32_t>& number) { OnClientDisconnected(number.Value); });
  if (Settings::GetInstance().IsHeadlessServer) return;
  events_.OnClient(EventId::ApplicationQuit, [this] { GiveUpHostedMatch(); });
  intro_ = std::make_unique<BattleIntroCinematicSequence>(
      MissionModels(), nullptr,
      BattleIntroOptions{
          .IsMultiplayer = true, .SuppressAnimations = true, .DelayIntroScreen = true});
}

std::optional<float> ArenaBattleManager::FinishLocalPlayerLoadedProfilerRegion() {
  const std::optional<float> seconds = Analytics::EndRegion(ProfilerRegionId::PvPBattleLoad);
  Analytics::LogKpi(KpiId::LoadTimePvpBattleLoadRegionLogObject);
  Analytics::LogKpi(KpiId::EventCountPVPStartLogObject);
  return seconds;
}

void ArenaBattleManager::StartAllPlayersLoadedProfilerRegion() {
  Analytics::BeginRegion(ProfilerRegionId::PvPBattleWaitLoad);
}

std::optional<float> ArenaBattleManager::FinishAllPlayersLoadedProfilerRegion() {
  return Analytics::EndRegion(ProfilerRegionId::PvPBattleWaitLoad);
}

void ArenaBattleManager::OnMapViewReady() {
  OnBattleStateReady();
  Analytics::BeginCapture(ProfilerContextId::PvpBattle);
  SendClientEvent(EventId::OpponentAwaited);
  if (intro_) intro_->Trigger();
}

void ArenaBattleManager::ModeOnReady() {
  if (IsServer()) {
    figures_.emplace();
    // Two steps per frame, since waking up costs more than a step, and a server displays nothing.
    constexpr int kFramesPerSecond = 10;
    Application::SetTargetFrameRate(kFramesPerSecond);
  }
  Service::RequestSimCallback([] {
    if (NetworkUtils::IsAuthoritativeSim()) MissionSimSystem::GetCurrent().StartMission();
  });
  start_of_clock_.Start([this](float) { TryLoad([this] { TryStartMapScripts(); }); });
}

void ArenaBattleManager::TryStartMapScripts() {
  {
    const SimScope scope(IsServer());
    const BattleContext* battle = GameService::GetSim().BattleContext.Get();
    if (!battle || battle->GetBattleTime() < 0) return;
  }
  start_of_clock_.Stop();
  StartMapScripts();
}

void ArenaBattleManager::StartMapScripts() {
  if (GetMatchInfo()->IsBotMatch && NetworkManager::GetCurrentMode() != NetworkMode::Client) {
    bots_.emplace(*GetMatchInfo(), *network_manager_);
  }
  Service::RequestSimCallback([this] {
    if (!NetworkUtils::NeedsSim()) return;
    events_.OnSim(EventId::ScriptLevelCompleted, [this](MissionCompleteEventInfo& info) {
      if (!NetworkUtils::IsAuthoritativeSim()) return;
      // The decision must wait: a player who has just left loses to one who stays.
      if (departures_.IsRunning()) {
        late_decision_ = info;
      } else {
        CompleteMission(info);
      }
    });
    SendSimEvent(EventId::GameStateReadied);
  });
  BattleManager::ModeOnReady();
  if (!intro_) return;
  CloseSearch();
  WatchConnection();
  Analytics::LogMissionFueEvent(5, "battle_start");
  const SimScope scope(/*to_server=*/false);
  intro_->ShowIntroScreen(GameService::GetSim().BattleContext->GetBattleTime());
}

void ArenaBattleManager::CloseSearch() {
  Service::GetScreenManager().CloseScreen(
      GameService::Get().StateTransitioner->GetArenaTransitionScreen(), /*destroy=*/false);
}

// The end

void ArenaBattleManager::OnClientDisconnected(int32_t player_number) {
  if (NetworkManager::GetCurrentMode() == NetworkMode::Client) {
    return Debug::LogError("OnClientDisconnected should only be run in server mode!");
  }
  // If the server's own connection has failed, all players disconnect within moments, and none of
  // them has lost.
  constexpr float kMoment = 2;
  departures_.Start(kMoment, [this, player_number] { EndWithout(player_number); });
}

void ArenaBattleManager::EndWithout(int32_t player_number) {
  const SimScope in_server(true);
  const PlayerManagerComponent* player = PlayerManagerComponent::Find(player_number);
  if (!player) {
    return Debug::LogErrorFormat("[EndWithout] Couldn't get PlayerManagerComponent for player #{0}",
                                 player_number);
  }
  MissionCompleteEventInfo info;
  if (network_manager_->GetPlayers().GetPlayerCount() > 0) {
    info.WinTeam = player->GetEnemyTeam();
    info.HasLoserQuit = true;
  } else if (late_decision_) {
    info = *late_decision_;
  } else {
    // Calls the match off, since nobody is left who could win.
    info.WinTeam = Constants::CANCEL_TEAM;
  }
  CompleteMission(info);
}

void ArenaBattleManager::GiveUpHostedMatch() {
  // Only needed if this device hosts the match. Any other server notices that the device has left.
  if (!bots_) return;
  const SimScope in_server(true);
  MissionCompleteEventInfo info;
  info.WinTeam = TeamUtils::GetEnemyTeam(GameService::GetView().LocalPlayerTeam);
  info.HasLoserQuit = true;
  CompleteMission(info);
}

void ArenaBattleManager::OnEndSeen(MissionCompleteEventInfo& info) {
  if (info.WinTeam == Constants::CANCEL_TEAM) return BreakOff(/*is_disconnected=*/false);
  if (end_.Has(BattleEnd::Told)) return;
  // The opponent may have left while this player still waited for him.
  CloseSearch();
  const PlayerManagerComponent* player = PlayerManagerComponent::GetLocal();
  const bool has_won = player && player->GetPlayerTeam() == info.WinTeam;
  info.SuppressEndSequence =
      has_won ? info.SuppressEndSequenceVictory : info.SuppressEndSequenceDefeat;
  TellEnd(info);
}

void ArenaBattleManager::ModeOnMissionComplete(char winner) {
  map_loader_->CancelLoadViewAssetsCallback();
  if (!NetworkUtils::IsAuthoritativeSim()) return;
  // Delayed until this step was sent to the devices.
  end_of_fight_.Start(0, [this] { StopFight(); });
  // Dead heroes are no longer replaced.
  for (PlayerManagerComponent* player : PlayerManagerComponent::GetAll()) {
    player->KillAutoswapTimer();
  }
  auto report = MakeArenaEndReport(*this, network_manager_->GetPlayers(), winner);
  // Without a report there will be no reply, but the battle must still end.
  if (!report) {
    SetExitCode(ExitCode::NotReported);
    return MissionSimSystem::GetCurrent().CompleteMissionEndCommand();
  }
  const auto go_on = stay_.Bind([](bool is_taken) {
    SetExitCode(is_taken ? ExitCode::Ok : ExitCode::NotReported);
    CompleteMissionEndCommand();
  });
  // The services may fail only for a while, for example because their disk is full. Devices stop
  // waiting earlier, but get a late result with their next search or login. A device that hosts the
  // match only tries twice, since its player waits, and its other commands too.
  const float patience = IsServer() ? MissionComponent::RESULTS_TIMEOUT_DURATION + 10 : 3;
  BattleCommandUtils::SendArenaBattleEndCommand(
      std::move(*report), [go_on, end = Clock::GetRealTime() + patience](auto& result) {
        const bool has_failed =
            result.GetStatus() == static_cast<int32_t>(TarvoShared::GameStatus::GenericError);
        if (has_failed && Clock::GetRealTime() < end) return BattleCommandUtils::Resend(result);
        go_on(BattleCommandUtils::TryConsume(result));
      });
}

void ArenaBattleManager::StopFight() {
  bots_.reset();
  const SimScope in_server(true);
  PauseInfo fighters;
  fighters.PrepareAllForPause();
  fighters.PauseEntities();
}

void ArenaBattleManager::CompleteMissionEndCommand() {
  Service::RequestSimCallback([] {
    if (NetworkUtils::IsAuthoritativeSim() && MissionComponent::GetCurrent()) {
      MissionSimSystem::GetCurrent().CompleteMissionEndCommand();
    }
  });
}

void ArenaBattleManager::GetResults() {
  if (IsServer()) {
    if (figures_) Debug::LogInfo("The match has cost: " + figures_->ToText());
    {
      const SimScope in_server(true);
      Debug::LogInfo("At the end: " + DescribeHeroes());
    }
    return AwaitFarewells();
  }
  const PlayerManagerComponent* player = PlayerManagerComponent::GetLocal();
  const MissionComponent* mission = MissionComponent::GetCurrent();
  const bool has_won = player && mission && player->GetPlayerTeam() == mission->WinningTeam;
  Analytics::LogMissionFueEvent(6, "battle_end", has_won ? "victory" : "defeat");
  // After an outage the match's server may report later than the device asks.
  constexpr int kRetries = 4;
  BattleCommandUtils::GetArenaResult(
      kRetries, stay_.Bind([this](const auto& arena) { TrackEndResults(arena); }));
}

void ArenaBattleManager::AwaitFarewells() {
  constexpr float kPatience = 15;
  farewells_.Start([this, end = Clock::GetRealTime() + kPatience](float) {
    const NetworkServer* server = network_manager_->GetServer();
    if (server && !server->GetConnections().empty() && Clock::GetRealTime() < end) return;
    end_.TryGoOn(BattleEnd::Booked);
    farewells_.Stop();
  });
}

void ArenaBattleManager::TrackEndResults(std::shared_ptr<TarvoShared::ArenaEndResult> results) {
  arena_results_ = std::move(results);
  if (const auto screen = As<BattleEndPvpScreen>(GetEndScreen())) {
    screen->SetArenaResult(arena_results_);
  }
  end_.TryGoOn(BattleEnd::Booked);
}

Ref<IScreen> ArenaBattleManager::InitEndScreen(const std::function<void()>& on_close) {
  Analytics::BeginRegion(ProfilerRegionId::PVPBattleResultsLoad);
  const PlayerManagerComponent* local = PlayerManagerComponent::GetLocal();
  std::shared_ptr<TarvoShared::BattleResult> own, other;
  for (const PlayerManagerComponent* player : PlayerManagerComponent::GetAll()) {
    (player == local ? own : other) = player->GetBattleResultsTracker().GetBattleResults();
  }
  return CreateScreen<BattleEndPvpScreen>(on_close, own, other, GetMatchInfo()->OpponentInfo,
                                          arena_results_);
}

void ArenaBattleManager::ModeOnExit() {
  bots_.reset();
  figures_.reset();
  error_timer_.Stop();
  connection_watch_.Stop();
  departures_.Stop();
  late_decision_.reset();
  end_of_fight_.Stop();
  farewells_.Stop();
  start_of_clock_.Stop();
  arena_results_.reset();
}

}  // namespace Vantor
