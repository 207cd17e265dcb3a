#pragma once

#include <cstdint>
#include <string_view>

#include "backend/json/meta_model.h"
#include "player_model/model/account_details.h"
#include "player_model/model/arena.h"
#include "player_model/model/campaign.h"
#include "player_model/model/character_data.h"
#include "player_model/model/inventory.h"
#include "player_model/model/operation_progress.h"
#include "player_model/model/record_fields.h"
#include "player_model/model/store.h"

namespace Vantor::TarvoShared {

/// Whether the player has looked at something new.
struct Seeable {
  // Keys in `PlayerModel::Seeables`. A store's key is its uid.
  static constexpr std::string_view GUILD_CRATE_EVENT_ACTIVE = "guild_crate_event_active";
  static constexpr std::string_view GUILD_CRATE_READY = "guild_crate_ready";
  static constexpr std::string_view GUILD_MESSAGES = "guild_messages";

  bool IsSeen = false;
  /// When the player looked at it; 0 while it counts as unseen.
  int64_t Timestamp = 0;

  JSON_RECORD(IsSeen, Timestamp);
};

/// A player's whole account: the root of its records. The backend owns it and sends it whole; rules
/// (`player_model/rules`) change the client's copy in the same way. With many commands the client
/// sends a checksum of the copy's JSON text, which must equal the backend's byte for byte.
///
/// Times are milliseconds since 1970, and 0 is never. The fields that point to records are never
/// null: a record may only be replaced by another one.
struct PlayerModel {
  /// Hints that are marked as seen for new players.
  static RecordMap<Seeable> GetInitialSeeables();

  int32_t GetAccountLevel() const { return AccountDetails->Level; }

  /// A deep copy; a plain one would share the records.
  PlayerModel Clone() const;
  /// Whether both have the same JSON text.
  bool operator==(const PlayerModel& other) const;

  std::shared_ptr<struct AccountDetails> AccountDetails = std::make_shared<struct AccountDetails>();
  std::shared_ptr<struct Inventory> Inventory = std::make_shared<struct Inventory>();
  std::shared_ptr<OperationProgressGroup> PersistentOperations =
      std::make_shared<OperationProgressGroup>();
  std::shared_ptr<OperationTimedProgressGroup> DailyOperations =
      std::make_shared<OperationTimedProgressGroup>();
  std::shared_ptr<struct Store> Store = std::make_shared<struct Store>();
  RecordMap<Seeable> Seeables = GetInitialSeeables();
  std::shared_ptr<struct Campaign> Campaign = std::make_shared<struct Campaign>();
  RecordMap<CharacterData> Characters;
  /// The uids of the team's characters.
  TextList CharSelection;
  RecordMap<SquadData> Squads;
  OptionalText SquadSelection;
  /// Added to the hero's level in canon missions. Each defeat in a mission raises it by 1, each
  /// victory halves it.
  int32_t CharLevelBonus = 0;
  /// Added to the power of every team.
  int32_t PowerBonus = 0;
  TextList CompletedTutorials;
  /// In hours east of UTC. Determines when the player's day begins.
  double TimeZoneOffset = 0;
  int64_t TimeZoneChangeTimestamp = 0;
  /// When the price of heals is reset.
  int64_t NextCharacterRefreshTime = 0;
  TextMap<int32_t> StreakBreakCounters;
  std::shared_ptr<class Arena> Arena = std::make_shared<class Arena>();
  std::shared_ptr<struct DailyRival> DailyRival = std::make_shared<struct DailyRival>();
  int64_t LastDailyCrateRedeemedTimestamp = 0;
  int64_t LastDailyLoginRewardTimestamp = 0;
  /// When the wait for the next portion of energy began; 0 or less while no energy accumulates.
  int64_t LastEnergyRewardsRedeemedTimestamp = 0;
  int32_t PlayerMonthRewardStartDay = 0;
  int32_t TimesAskedToRateGameSinceLastYear = 0;
  int64_t LastTimeAskedToRateGame = 0;
  int64_t RatedGameTimestamp = 0;
  int32_t ConsecutiveLiveDays = 0;
  int32_t LiveDaysThisMonth = 0;
  /// Raised by purchases. Added to the rating in matchmaking, up to a limit.
  int32_t SpendMod = 0;

  JSON_RECORD(AccountDetails, Inventory, Named("persistentOperationsGroup", PersistentOperations),
              Named("dailyOperationsGroup", DailyOperations), Store, Seeables, Campaign, Characters,
              CharSelection, Squads, SquadSelection, CharLevelBonus, PowerBonus, CompletedTutorials,
              TimeZoneOffset, TimeZoneChangeTimestamp, NextCharacterRefreshTime,
              StreakBreakCounters, Arena, DailyRival, LastDailyCrateRedeemedTimestamp,
              LastDailyLoginRewardTimestamp, LastEnergyRewardsRedeemedTimestamp,
              PlayerMonthRewardStartDay, TimesAskedToRateGameSinceLastYear, LastTimeAskedToRateGame,
              RatedGameTimestamp, ConsecutiveLiveDays, LiveDaysThisMonth, SpendMod);
};

}  // namespace Vantor::TarvoShared

extern template const Corvane::Tarvo::MetaModel&
Corvane::Tarvo::MetaModel::Of<Vantor::TarvoShared::PlayerModel>();
