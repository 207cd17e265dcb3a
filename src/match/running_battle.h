#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "match/battle_end.h"
#include "match/battle_loading.h"
#include "match/game_mode.h"
#include "match/player_selections.h"
#include "platform/scenes/object.h"

namespace Vantor {

struct BattleMatchInfo;

/// The part of a battle that lower layers may use. `BattleManager` derives from it.
/// `GameService::Battle` is the latest battle.
class RunningBattle : public Pellix::Object {
 public:
  /// The player's present battle; null at home, where `GameService::Battle` is still the last one.
  static const RunningBattle* GetCurrent();

  /// `Invalid` before the battle is entered and after it is left.
  VantorGameMode GetGameMode() const { return game_mode_; }
  const std::shared_ptr<BattleMatchInfo>& GetMatchInfo() const { return match_info_; }
  /// A row of the sheet `Maps`.
  const std::string& GetMapCmsId() const { return map_cms_id_; }
  /// A row of the sheet `StoryMissions`; empty in the arena.
  const std::string& GetMissionUid() const { return mission_uid_; }
  /// Empty until the players' teams are known.
  const PlayerSelections& GetSelectionInfo() const { return selection_info_; }
  bool IsMapLoaded() const { return loading_.Has(BattleLoading::Map); }
  /// Whether the player has seen the result, or an error that has ended the battle.
  bool IsOver() const { return end_.Has(BattleEnd::Told); }

  // These functions ask the current simulation. They also work without a battle.
  static bool HasMissionEnded();
  /// Milliseconds on the battle's clock; negative before it starts.
  static int32_t GetBattleTime();
  /// `GetBattleTime` in seconds.
  static float GetReadyTime();

 protected:
  RunningBattle(std::shared_ptr<BattleMatchInfo> match_info, std::string_view map_cms_id,
                std::string_view mission_uid)
      : match_info_(std::move(match_info)), map_cms_id_(map_cms_id), mission_uid_(mission_uid) {}

  VantorGameMode game_mode_ = VantorGameMode::Invalid;
  const std::shared_ptr<BattleMatchInfo> match_info_;
  std::string map_cms_id_;
  const std::string mission_uid_;
  PlayerSelections selection_info_;
  BattleLoading loading_;
  BattleEnd end_;
};

}  // namespace Vantor
