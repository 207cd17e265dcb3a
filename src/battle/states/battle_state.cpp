/*
 * Ties a battle's manager and its map loader to the life of one application state. The constructor
 * picks the manager by game mode and gives it the same loader that BeginPreload uses, so a map
 * that is loaded early serves the battle itself. Entering publishes both objects in GameService
 * and then starts the load; leaving takes measurements and passes the exit on to the manager.
 */
#include "battle/states/battle_state.h"

#include "analytics/analytics.h"
#include "battle/flow/arena_battle_manager.h"
#include "battle/flow/campaign_battle_manager.h"
#include "content/configs/settings.h"
#include "device/platform_controller.h"
#include "game/game_service.h"
#include "match/battle_match_info.h"
#include "presentation/map/map_loader.h"

namespace Vantor {

BattleState::BattleState(VantorGameMode game_mode, std::shared_ptr<BattleMatchInfo> match_info,
                         std::string_view mission_uid)
    : game_mode_(game_mode), map_loader_(std::make_shared<MapLoader>()) {
  Settings& settings = Settings::GetInstance();
  // Set before a manager is built, so that code which runs from its constructor on already finds
  // the view disabled.
  if (settings.IsHeadlessServer) settings.IsViewDisabled = true;
  // Only ArenaPvP gets the arena manager. All other modes, including ArenaPvE, get the campaign
  // manager, and only that one receives the mission.
  if (game_mode == VantorGameMode::ArenaPvP) {
    battle_manager_ = std::make_shared<ArenaBattleManager>(map_loader_, std::move(match_info));
  } else {
    battle_manager_ =
        std::make_shared<CampaignBattleManager>(map_loader_, std::move(match_info), mission_uid);
  }
}

BattleState::~BattleState() = default;

std::shared_ptr<BattleState> BattleState::CreateForMission(std::string_view mission_uid) {
  std::shared_ptr<BattleMatchInfo> match = BattleMatchInfo::CreateBattleDefaults();
  match->Players = 1;
  // The mode ArenaPvE leads the constructor to the campaign manager, which is the one that takes a
  // mission.
  return std::make_shared<BattleState>(VantorGameMode::ArenaPvE, std::move(match), mission_uid);
}

const std::string& BattleState::GetMissionUid() const { return battle_manager_->GetMissionUid(); }
const std::string& BattleState::GetMapCmsId() const { return battle_manager_->GetMapCmsId(); }

// Uses only this state's own loader and leaves GameService alone, so a state can preload while
// another one is still current.
void BattleState::BeginPreload() { map_loader_->BeginPreload(GetMapCmsId()); }

void BattleState::SetGlobalBattleManager() {
  GameService& game = GameService::Get();
  game.Battle = game.BattleManager = battle_manager_;
  game.MapLoader = map_loader_;
}

void BattleState::OnEnter() {
  // Comes first, so that what runs during the load finds this battle's manager and loader and not
  // those of an earlier battle.
  SetGlobalBattleManager();
  Analytics::MarkMemory(ProfilerMarkerId::BattleStartMemory);
  Analytics::MarkBattery(ProfilerMarkerId::BattleStartBattery);
  Analytics::LogKpi(KpiId::MemoryUsageBeginMissionLogObject);
  if (!Settings::GetInstance().IsHeadlessServer) {
    GameService::Get().DevicePlatformController->PreventDeviceFromSleeping();
  }
  battle_manager_->TryLoad([this] { battle_manager_->OnEnter(); });
}

void BattleState::NotifyWhenReady(std::function<void()> on_ready) {
  battle_manager_->TryLoad([&] { battle_manager_->LoadLevel(std::move(on_ready)); });
}

void BattleState::OnExit(IState*) {
  // Measured before the manager's exit, so the numbers still include what the battle holds.
  Analytics::MarkMemory(ProfilerMarkerId::BattleEndMemory);
  Analytics::MarkBattery(ProfilerMarkerId::BattleEndBattery);
  Analytics::LogKpi(KpiId::MemoryUsagePostMissionLogObject);
  Analytics::LogKpi(KpiId::SpaceUsageCachedFilesLogObject);
  battle_manager_->OnExit();
}

}  // namespace Vantor
