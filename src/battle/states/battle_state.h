#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "core/states/state_machine.h"
#include "core/vantor.h"
#include "match/game_mode.h"

namespace Vantor {

class BattleManager;
struct BattleMatchInfo;
class MapLoader;

/// One battle, from before it loads until it is left. It is never entered twice.
class BattleState final : public IState {
 public:
  /// `mission_uid`: a row of the sheet `StoryMissions`; empty in the arena.
  BattleState(VantorGameMode game_mode, std::shared_ptr<BattleMatchInfo> match_info,
              std::string_view mission_uid);
  BattleState(const BattleState&) = delete;
  BattleState& operator=(const BattleState&) = delete;
  ~BattleState() override;

  /// The heroes are those in `BattleSettings::CampaignCharacters` when the battle loads.
  static std::shared_ptr<BattleState> CreateForMission(std::string_view mission_uid);

  VantorGameMode GetGameMode() const { return game_mode_; }
  const std::string& GetMissionUid() const;
  const std::string& GetMapCmsId() const;

  /// Begins to load the map, but no characters. To be called before the state is entered. The state
  /// owns the loaded assets.
  void BeginPreload();

  void OnEnter() override;
  void NotifyWhenReady(std::function<void()> on_ready) override;
  void OnExit(IState* next_state) override;

 private:
  /// Makes this battle's manager and map loader available in `GameService`.
  void SetGlobalBattleManager();

  VantorGameMode game_mode_;
  std::shared_ptr<MapLoader> map_loader_;
  std::shared_ptr<BattleManager> battle_manager_;
};

}  // namespace Vantor
