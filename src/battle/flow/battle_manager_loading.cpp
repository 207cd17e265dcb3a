// The loading of a battle, from its request to the start of its scripts, in the order of the steps.

#include "analytics/analytics.h"
#include "backend/client/connection/tarvo_client.h"
#include "backend/results/battle_results.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/battle_sim.h"
#include "battle/flow/battle_view.h"
#include "battle/flow/load_time_warnings.h"
#include "battle/network/battle_command_utils.h"
#include "battle/network/battle_network_manager.h"
#include "battle/network/network_feature.h"
#include "battle/states/state_transitioner.h"
#include "combat/entity_utils.h"
#include "content/configs/constants.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/missions_sheets.h"
#include "content/string_id.h"
#include "core/logging/debug.h"
#include "entities/entity_asset_manager.h"
#include "entities/map/shared_map.h"
#include "entities/map/sim_map.h"
#include "game/game_service.h"
#include "game/payloads/loading_payloads.h"
#include "loaders/character_sim_loader.h"
#include "loaders/mission_loader.h"
#include "loaders/spawn_manager.h"
#include "match/battle_context.h"
#include "match/battle_match_info.h"
#include "match/loading_sim.h"
#include "network/replication/network_utils.h"
#include "presentation/map/map_loader.h"
#include "screens/base/alert_screen.h"
#include "teams/character_utils.h"

namespace Vantor {

static TimingCookie DescribeTime(const BattleManager& battle, float seconds) {
  TimingCookie timing;
  timing.Id = battle.GetMatchInfo()->Room;
  timing.ElapsedTime = seconds;
  timing.IsPvP = battle.GetGameMode() == VantorGameMode::ArenaPvP;
  return timing;
}

void BattleManager::TryLoad(const std::function<void()>& step) {
  if (!Debug::Guard(step)) OnCannotLoad();
}

void BattleManager::RunLater(TrueTimer& timer, float seconds, std::function<void()> step) {
  timer.Start(seconds, [this, step = std::move(step)] { TryLoad(step); });
}

void BattleManager::RunAfter(int32_t seconds, std::function<void()> step) {
  if (seconds < 1) return step();
  RunLater(timers_->LoadStep, static_cast<float>(seconds), std::move(step));
}

void BattleManager::LoadLevel(std::function<void()> on_ready) {
  on_ready_ = std::move(on_ready);
  // `OnEnter` may have failed.
  if (end_.Has(BattleEnd::Told)) return OnBattleStateReady();
  events_.OnClient(EventId::AssetLoadNotCached, [this] { is_cache_miss_ = true; });
  // Checks after each of these events, since their order varies. Delayed, since they may be sent
  // within a simulation step.
  for (const EventId id :
       {EventId::CharacterViewLoaded, EventId::CharacterLocalPlayerStarted,
        EventId::DynamicObjectViewLoaded, EventId::DynamicObjectEmptyAssetLoaded}) {
    events_.OnClient(id, [this] {
      if (!IsReady()) RunLater(timers_->CheckViews, 0, [this] { CheckViews(); });
    });
  }
  events_.OnClient(EventId::CharacterLocalPlayerStarted, [](Entity& hero) {
    if (!GameService::GetView().LocalPlayerCharacter) SetLocalPlayerCharacter(&hero);
  });

  RunAfter(Settings::GetInstance().AutomationPreConnectDelay,
           [this] { network_manager_->StartConnect(map_cms_id_); });
}

void BattleManager::OnConnect(std::string_view map_cms_id) {
  Debug::LogFormat("OnConnect mapId:{0}", map_cms_id);
  // If this isn't the expected map, the map loader drops what it has preloaded.
  map_cms_id_ = std::string(map_cms_id);
  TryLoad([this] {
    Service::RequestSimCallback([this] { OnSimCreate(); });
    if (!Settings::GetInstance().IsHeadlessServer) {
      return OnGetPlayerSelections(ProcessPlayerSelectionsUsingMatchInfo(*match_info_));
    }
    RequestPlayerSelections();
  });
}

void BattleManager::RequestPlayerSelections() {
  using Result = TarvoShared::BattleGetAllPlayerSelectionsResult;
  const auto go_on = stay_.Bind([this](const std::shared_ptr<Result>& result) {
    if (!result) return OnCannotLoad();
    TryLoad(
        [&] { OnGetPlayerSelections(ProcessPlayerSelectionUsingResult(*result, *match_info_)); });
  });
  BattleCommandUtils::SendBattleGetAllPlayerSelections(
      match_info_->Room, [go_on](CommandCallResult& reply) { go_on(reply.Consume<Result>()); });
}

void BattleManager::OnGetPlayerSelections(PlayerSelections selections) {
  selection_info_ = std::move(selections);
  if (const auto team = GetCampaignPlayers()) {
    // In a mission, a script may have chosen the team, and there is no squad.
    for (const std::string& uid : *team) map_loader_->RegisterCharacter(uid);
  } else {
    map_loader_->RegisterPreloadPlayerCharacterData(selection_info_);
  }
  Debug::Log("[OnGetPlayerSelections]");
  Debug::LogInfoFormat("LoadMap mapId: {0}", map_cms_id_);
  RunAfter(Settings::GetInstance().AutomationMapLoadDelay, [this] { LoadMapAndSimAssets(); });
}

void BattleManager::LoadMapAndSimAssets() {
  map_loader_->LoadMapAndSimAssets(
      map_cms_id_,
      Service::GetContentDatabase().GetString(map_cms_id_, MapsColumnId::OverrideScriptId, ""),
      [this](bool is_loaded) {
        // Delayed, since the callback may run within `LoadMapAndSimAssets`.
        RunLater(timers_->LoadStep, 0, [this, is_loaded] { OnSimAssetsLoaded(is_loaded); });
      });
  SendClientEvent(EventId::BattleConnected);
}

void BattleManager::OnSimAssetsLoaded(bool is_loaded) {
  // The battle may have ended meanwhile, and its connection with it.
  if (end_.Has(BattleEnd::Told)) return;
  if (!is_loaded) return OnCannotLoad();
  ForEachSim([this](BattleSim&) {
    has_map_dynamic_objects_ = GameService::GetSim().Map->GetDynamicObjectManager().HasSpawnData();
  });
  network_manager_->OnMapLoaded();
  if (end_.Has(BattleEnd::Told)) return;
  RunAfter(Settings::GetInstance().AutomationAssetLoadDelay,
           [this] { FinishSimLoadAndLoadView(); });
}

void BattleManager::OnReadyToSpawn() {
  // From now on, a signal that ends a server's process also ends a match.
  SetExitCode(ExitCode::EndedEarly);
  TryLoad([this] { Spawn(); });
}

void BattleManager::Spawn() {
  SpawnManager& spawner = *GameService::Get().SpawnManager;
  spawner.Initialize();
  bool has_player = true;
  ForEachSim([&](BattleSim&) {
    if (!NetworkUtils::IsAuthoritativeSim()) return;
    if (const auto team = GetCampaignPlayers()) has_player = SpawnPlayer(*team);
    spawner.SpawnGlobalEntities();
    NetworkFeature::Load(*GameService::GetSim().BattleContext->MissionEntity.Get());
    spawner.SpawnDynamicObjects();
    spawner.SpawnMovementNodes();
  });
  has_player ? ModeOnReadyToSpawn() : OnCannotLoad();
}

bool BattleManager::SpawnPlayer(std::span<const std::string> character_uids) {
  const ActionPoint* start =
      GameService::GetSim().Map->GetActionPointManager().GetFirstStartPosition(
          std::string(Constants::TEAM_PREFIX) + Constants::TEAM_A);
  if (!start) {
    Debug::LogError("No available spawn to spawn player from");
    return false;
  }

  const std::string group = std::string(Constants::GROUP_PREFIX) + Constants::TEAM_A;
  std::vector<Entity*> team;
  for (const std::string& uid : character_uids) {
    if (!Service::GetContentDatabase().HasUid(SheetId::Characters, uid)) {
      Debug::LogErrorFormat("There is no character {0} to spawn", uid);
      continue;
    }
    Entity* hero =
        GameService::Get().SpawnManager->SpawnCharacter({.Uid = uid,
                                                         .Position = start->GetPosition(),
                                                         .Rotation = start->GetRotation(),
                                                         .PlayerNumber = SINGLE_PLAYER_NUMBER,
                                                         .GroupId = group});
    if (!hero) continue;
    // The hero gets no behaviour, but a script may assign one.
    CharacterSimLoader::SetUpAI(*hero, "");
    team.push_back(hero);
  }
  if (team.empty()) {
    Debug::LogError("No player character selection to spawn");
    return false;
  }

  PlayerManagerLoader::SetUpPlayerManager(Service::GetAssetManager().CreateEntity(),
                                          SINGLE_PLAYER_NUMBER, "", Constants::TEAM_A, team, "",
                                          /*has_auto_revive=*/false);
  SetLocalPlayerCharacter(team.front());
  return true;
}

void BattleManager::FinishSimLoadAndLoadView() {
  ForEachSim(&BattleSim::StartScripts);
  if (view_) {
    return map_loader_->LoadViewAssets([this] { TryLoad([this] { OnViewAssetsLoaded(); }); });
  }
  map_loader_->DisposeMapDbPreloader();
  OnViewAssetsLoaded();
}

void BattleManager::OnViewAssetsLoaded() {
  loading_.Add(BattleLoading::Map);
  GameService::Get().Map->OnMapLoaded();
  SendClientEvent(EventId::BattleMapAssetsLoaded);
  CheckViews();
}

void BattleManager::CheckViews() {
  // In a match, the server creates the dynamic objects, and a client waits for the first of them.
  if (!view_ || (IsMapLoaded() && view_->AreDynamicObjectsShown() &&
                 (view_->GetDynamicObjectsCreated() > 0 || !has_map_dynamic_objects_))) {
    loading_.Add(BattleLoading::Objects);
  }

  Entity* hero = GameService::GetView().LocalPlayerCharacter.Get();
  if (hero && !loading_.Has(BattleLoading::Hero) && (!view_ || view_->IsCharacterShown(*hero))) {
    OnPlayerSpawned(*hero);
  }
  if (!timers_->PreCheckReady.IsRunning()) CheckReady();
}

void BattleManager::OnPlayerSpawned(Entity& player) {
  SetLocalPlayerCharacter(&player);
  EntityUtils::AddToViewSystem(SystemId::PlayerCamera, player);
  if (view_) view_->StartControls(player);
  ModeOnPlayerSpawned(player);
  SetLocalPlayerLoaded();

  if (const std::optional<float> seconds = FinishLocalPlayerLoadedProfilerRegion()) {
    TimingCookie timing = DescribeTime(*this, *seconds);
    timing.IsCacheMiss = is_cache_miss_;
    SendClientEvent(EventId::BattleLocalPlayerFinishedLoading, timing);
  }
  if (!loading_.Has(BattleLoading::Players)) StartAllPlayersLoadedProfilerRegion();
  if (const int32_t delay = Settings::GetInstance().AutomationBattleStartDelay; delay > 0) {
    RunLater(timers_->PreCheckReady, static_cast<float>(delay), [this] { CheckReady(); });
  }
}

void BattleManager::OnAllPlayersLoaded() {
  if (const std::optional<float> seconds = FinishAllPlayersLoadedProfilerRegion()) {
    Analytics::LogKpi(KpiId::LoadTimePvpBattleWaitLoadRegionLogObject);
    TimingCookie timing = DescribeTime(*this, *seconds);
    timing.Context = GetOpposingPlayerId();
    SendClientEvent(EventId::BattleAllPlayersFinishedLoading, timing);
  }
  SetAllPlayersLoaded();
  CheckReady();
}

void BattleManager::CheckReady() {
  // A player who was waiting may have won meanwhile, because his opponent has left.
  if (end_.Has(BattleEnd::Decided)) return;
  if (loading_.TryShow()) {
    auto* loading = GameService::GetView().LocalPlayerCharacter.Find<LoadingSimComponent>();
    if (loading) loading->SetCurrentProgress(LoadingSimComponent::LOADED);
    OnMapViewReady();
  }
  if (!loading_.TryBegin()) return;
  load_time_warnings_.reset();
  ModeOnReady();
}

void BattleManager::ModeOnReady() {
  // A damaged level script may never begin the mission.
  constexpr float kPatience = 30;
  timers_->Begin.Start(kPatience, [this] {
    if (IsInPvEBattle() && IsWaitedFor()) OnCannotLoad();
  });
  ForEachSim([](BattleSim&) { SendSimEvent(EventId::MapLoaded); });
}

void BattleManager::OnBattleStateReady() {
  // If the battle has ended before it began, loading doesn't continue, so no warnings are needed.
  if (end_.Has(BattleEnd::Told)) load_time_warnings_.reset();
  if (!on_ready_) return;
  std::exchange(on_ready_, nullptr)();
  SendSimEvent(EventId::BattleStateReadied);
}

static void ShowCannotLoadError() {
  const Lang& lang = Service::GetLang();
  AlertScreen::ShowModal(lang.Get(StringId::BATTLE_ERROR_COULD_NOT_LOAD_TITLE),
                         lang.Get(StringId::BATTLE_ERROR_COULD_NOT_LOAD_DESC));
}

void BattleManager::OnCannotLoad() {
  if (!end_.TryGoOn(BattleEnd::Told)) return;
  // The script that was to wipe the loading screen away may never do so.
  GameService::Get().StateTransitioner->SetNextStateTransitionWipeEnabled(true);
  OnBattleStateReady();
  SetExitCode(ExitCode::CannotLoad);
  // If a script continues, the player doesn't return home, where the error would be shown.
  if (GetIsEndTransitionSuppressed()) ShowCannotLoadError();
  LeaveBattleState(ShowCannotLoadError);
}

}  // namespace Vantor
