#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "player_model/context/model_event_manager.h"

namespace Vantor::TarvoShared {

struct PlayerModel;

/// Tasks of operations, as in their column `TaskType`. Types that end with a colon are followed by
/// their subject, such as a role, tag or uid.
struct OperationTypes {
  static constexpr std::string_view APPLY_ABILITY_UPGRADE = "apply_ability_upgrade";
  static constexpr std::string_view REACH_PLAYER_ACCOUNT_LEVEL = "player_account_level";
  static constexpr std::string_view ARENA_PLAY = "play_arena";
  static constexpr std::string_view ARENA_WIN = "win_arena";
  static constexpr std::string_view BEAT_DAILY_RIVAL = "beat_daily_rival";
  static constexpr std::string_view APPLY_VITAGEL_HEAL = "apply_vitagel";
  static constexpr std::string_view COLLECT_ANY_CHARACTER = "collect_any_characters";
  static constexpr std::string_view COLLECT_CHARACTER_ROLE = "collect_character_role:";
  static constexpr std::string_view WIN_PVE_HARD_ADVENTURE = "complete_hard_adventure";
  static constexpr std::string_view OPEN_ANY_CRATE = "open_any_crate";
  static constexpr std::string_view OPEN_CRATE_TAGGED = "open_crate_tagged:";
  static constexpr std::string_view PLAY_PVE_MISSION = "play_adventure_mission";
  static constexpr std::string_view WIN_PVE_MISSION = "win_adventure_mission";
  static constexpr std::string_view RANK_UP_CHARACTER_ROLE = "rank_up_character_role:";
  static constexpr std::string_view COLLECT_RESOURCE = "collect_inv_item:";
  /// Followed by the story and the difficulty, such as "1:Hard".
  static constexpr std::string_view THREE_STAR_MISSION = "three_star_mission:";
  static constexpr std::string_view COMPLETE_ALL_DAILY = "complete_all_daily";
};

/// The player did something that operations may count.
struct OperationTrackingEvent : ModelEvent {
  static constexpr std::string_view GROUP = "track_operation_events";

  std::string_view GetGroup() const override { return GROUP; }

  /// Shared, so that an event that waits for a flush keeps the account alive.
  std::shared_ptr<PlayerModel> Player;
  std::string OperationType;
  int32_t Amount = 1;
  /// Whether `Amount` replaces the progress instead of being added to it.
  bool SetsProgress = false;
};

// These report an action of the player, which operations count at once.

void TrackOperation(PlayerModel& player, std::string_view type, int32_t amount = 1);
/// For a type that ends with a colon; `about` is its subject.
void TrackOperation(PlayerModel& player, std::string_view type, std::string_view about,
                    int32_t amount = 1);
void SetOperationProgress(PlayerModel& player, std::string_view type, int32_t progress);

}  // namespace Vantor::TarvoShared
