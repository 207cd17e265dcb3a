#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "player_model/model/loot.h"
#include "player_model/model/record_fields.h"

namespace Corvane::Tarvo::inline Client {
class CommandCallResult;
}

namespace Vantor::TarvoShared {
struct BattleResult;
struct CharacterData;
struct EventResult;
struct GetClientSettingsResult;
struct InventoryItem;
struct MissionEndResult;
struct OfferPrice;
struct OperationProgress;
struct OperationProgressGroup;
struct OperationTimedProgressGroup;
struct PlayerModel;
struct SquadData;
struct StoreBundle;
struct StoreItem;
struct StorePurchasable;
}  // namespace Vantor::TarvoShared

/// The client's access to the player's account. Times are milliseconds since 1970.
///
/// Most **queries** of the account throw before the login, and on a battle server. Lists are copied
/// and records shared, since a reply can replace the account while a screen iterates over them.
///
/// **Actions** usually apply their rule at once and send their command without waiting. If the rule
/// refuses, they log why, send nothing and return false or none. Never start one in an observer of
/// the account's events: its command would precede that of the action that sent the event.
///
/// **Fetches** request data from the backend. False means that nothing was sent. A `Callback` may
/// be empty, and runs only after a success; that of `GetArenaEventLeaderboard` after any reply.
namespace Vantor::PlayerMetaUtils {

template <class T>
using RecordList = TarvoShared::RecordList<T>;
using Rewards = std::vector<TarvoShared::Loot>;
using Uid = std::string_view;
using Uids = std::vector<std::string>;
using Callback = std::function<void()>;
using Reply = Corvane::Tarvo::CommandCallResult;

// The core

/// Sets the rules' clock to the backend's time in whole seconds, but at least a second after the
/// last random loot. Does nothing during an action.
void UpdateTime();
/// Calls `UpdateTime` first.
int64_t GetTime();
void FlushEvents();
/// Whether there is a `TarvoClient`, logged in or not.
bool IsTarvoClientAvailable();
/// Whether the player is logged in, so that queries work.
bool HasPlayer();
std::shared_ptr<TarvoShared::PlayerModel> GetPlayer();

// The account

// Unless `raw`, an empty value is replaced by the default.
std::string GetName(bool raw = false);
std::string GetCurrentAvatar(bool raw = false);
Uids GetUnlockedAvatars();
int32_t GetLevel();
int32_t GetXp();
/// Hours east of UTC.
double GetTimeZoneOffset();
/// Whether the player's day has changed since the last login rewards.
bool AreLoginRewardsDue();
/// Logs in again, which starts the player's new day in a game that has stayed open.
bool LogInAgain();
int32_t GetPlayerMonthRewardStartDay();
int32_t GetPlayerConsecutiveLiveDays();
int32_t GetPlayerLiveDaysThisMonth();
int64_t GetPlayerLastDailyCrateRedeemedTimestamp();
int64_t GetPlayerLastEnergyRewardsRedeemedTimestamp();
/// Whether the tutorial won't be shown any more: the player has completed it, or plays without
/// tutorials.
bool HasCompletedTutorial(Uid tutorial);
/// Whether the guided first hour is over, or the player plays without tutorials.
bool HasCompletedFue();
/// False until the player has logged in and the content is loaded.
bool HasCompletedFullTutorial();
bool CanAskToRateGame();
bool HasSeenAllianceCrateEventActive();
bool HasSeenAllianceCrateReady();
/// The time at which the player last saw the alliance's messages; 0 while they count as unseen.
int64_t LastSeenAllianceMessages();

/// The account changes only after the backend has agreed; its answer is sent as an event. An empty
/// text keeps the present value.
bool UpdateAccountDetails(std::string_view display_name, Uid avatar);
/// Waits until all blocking commands are answered, since their replies may change the account.
/// `on_complete` gets this command's reply, or null if the tutorial was already completed.
void CompleteTutorial(Uid tutorial, std::function<void(Reply*)> on_complete = {});
bool AskToRateGame(bool said_yes);
/// `key`: one of `Seeable`, or a store's uid.
bool MarkAsSeen(std::string_view key, bool is_seen);
bool MarkAllianceCrateEventActiveAsSeen();
bool MarkAllianceCrateReadyAsSeen();
bool MarkAllianceMessagesAsSeen(bool is_seen);

bool PostLogin(Callback callback);
bool GetClientSettings(std::function<void(const TarvoShared::GetClientSettingsResult&)> callback);

// Items and the shop

int32_t GetInventoryQuantity(Uid item);
RecordList<TarvoShared::InventoryItem> GetInventoryItems();
int32_t GetEnergy();
int32_t GetHardCurrency();
int32_t GetXpItemAmountOwned();
bool HasEnoughResources(Uid item, int32_t amount);
bool HasEnoughXpItems(int32_t count);
RecordList<TarvoShared::StoreItem> GetStoreItems(Uid store);
std::shared_ptr<TarvoShared::StoreItem> GetStoreItem(Uid store, Uid item, int32_t quantity);
/// Null unless the bundle's own dates allow a sale now.
std::shared_ptr<TarvoShared::StoreBundle> GetStoreBundle(Uid bundle);
RecordList<TarvoShared::StoreBundle> GetAvailableStoreBundles(Uid store);
bool IsStoreItemInStock(Uid store, Uid item, int32_t quantity, int32_t index, int32_t stock,
                        int32_t count);
/// Milliseconds until the offer or its sale (`for_sale`) ends; -1 if it has no times, or is not
/// running.
int64_t GetStorePurchasableTimeRemaining(const TarvoShared::StorePurchasable& offer, bool for_sale);
/// The current price, which may be that of a sale or a restock.
TarvoShared::OfferPrice GetOfferPrice(const TarvoShared::StorePurchasable& offer,
                                      bool is_pack = false);
int32_t GetStoreItemScaledRestockCost(const TarvoShared::StoreItem& item);
/// 0 until the store's first refresh period begins.
int64_t GetStoreLastRefreshTime(Uid store);
/// `refresh_interval` in milliseconds. Negative once the refresh is overdue.
int64_t GetStoreRefreshSecondsRemaining(Uid store, int64_t refresh_interval);
bool IsStoreSeenAfterRefresh(Uid store);

/// `uid` and `reference_data` say, for statistics, what the money is for.
bool ConvertHardToSoftCurrency(int32_t amount, Uid uid, std::string_view reference_data);
bool ConvertHardToEnergyCurrency(int32_t amount);
std::optional<Rewards> StorePurchaseItem(Uid store, Uid item, int32_t quantity, int32_t index,
                                         bool is_pack);
std::optional<Rewards> StorePurchaseBundle(Uid store, Uid bundle, int32_t index);
/// An empty list if no crate is due yet.
std::optional<Rewards> TryClaimDailyCrate();
void TryClaimEnergyReward();
bool UpdateStoreAutoRefresh(Uid store, bool is_seen);
bool MarkStoreAsSeenAfterRefresh(Uid store);
// For loot that the backend has already granted: no command is sent, and failures are thrown.
void CollectLoot(const RecordList<TarvoShared::Loot>& loot);
void SendTrackAnyCrateOperationEvent(int32_t opened);

// Characters and squads

RecordList<TarvoShared::CharacterData> GetCharacters();
int32_t GetCharacterCount();
/// Null unless the player owns the character.
std::shared_ptr<TarvoShared::CharacterData> GetCharacterDataIfUnlocked(Uid character);
bool IsCharacterUnlockable(Uid character);
int32_t ComputeTotalPowerFromCollection();
/// Null unless the player owns the squad.
std::shared_ptr<TarvoShared::SquadData> GetSquadDataIfUnlocked(Uid squad);
RecordList<TarvoShared::SquadData> GetSquads();
Uids GetCharacterSelection();
/// Empty if no squad is selected.
std::string GetSquadSelection();
/// An item that can upgrade this slot; empty if the player has none.
std::string GetOwnedCharacterUpgradeItem(Uid character, int slot);
int32_t GetNumOwnedCharacterUpgradeItems(Uid character, int slot);
int32_t GetCharacterSlotUpgradeCost(Uid character, int slot);
int32_t GetCharLevelBonus();
int32_t GetBonusPower();
/// 0 for a character that is not owned.
int32_t GetTotalMissionCharacterPower(Uid character);
/// Whether the character has rested; false for null.
bool IsCharacterRewardEligible(const TarvoShared::CharacterData* character);

bool UnlockCharacter(Uid character);
bool RankUpCharacter(Uid character);
bool ApplyXPItemsToCharacter(Uid character, int32_t count);
/// `context`: where the player chose to heal, for statistics.
bool HealCharacter(Uid character, std::string_view context);
bool UpgradeCharacterSlot(Uid character, int slot, Uid item);
/// To be called at the hours at which all characters are rested: notifies the screens, and resets
/// the price of healing.
void RefreshCharactersEnergyCost();
bool SelectCharacters(const Uids& characters, bool entering_pvp);
/// An empty `squad` clears the selection.
bool SelectSquad(Uid squad);

// The campaign

bool IsAdventureUnlocked(Uid adventure);
bool IsMissionUnlocked(Uid mission);
bool IsMissionSimulationAvailable(Uid mission);
bool IsMissionSimulationUnlocked(Uid mission);
bool IsMissionSimulationPlayableToday(Uid mission);
bool IsMissionRivalryComplete(Uid mission);
bool IsMissionPowerRequirementMet(Uid mission, int32_t total_power);
int32_t GetMissionStars(Uid mission);

// Null if the action is refused.
std::shared_ptr<TarvoShared::MissionEndResult> SimulateMission(Uid mission);
std::shared_ptr<TarvoShared::MissionEndResult> EndMission(Uid mission,
                                                          const TarvoShared::BattleResult& battle);
bool RegisterBattle(const TarvoShared::BattleResult& battle);

// The arena

int32_t GetArenaRating();
// None if no event runs at that time, or after an error, which is logged.
std::optional<TarvoShared::EventResult> GetArenaEvent(int64_t time);
std::optional<TarvoShared::EventResult> GetArenaEventDetails();
// These describe the finished event whose rewards the player can claim. Without such an event, the
// id and the lists are empty, and the rank is 1.
std::string GetPreviousArenaEventId();
int32_t GetPreviousArenaEventRank();
RecordList<TarvoShared::Loot> GetPreviousArenaEventRankRewards();
Uids GetPreviousArenaEventMilestoneRewards();
/// The arena's map; always the same one until the player has finished an arena match.
std::string GetCurrentMapId();
std::string GetCurrentMapId(int64_t time);
std::string GetDailyMapIdForDay(int64_t start_time, int32_t add_days);
/// In UTC; 0 for Sunday.
int32_t GetDayOfWeek(int64_t start_time, int32_t add_days);
int64_t GetTimeUntilMapChange();

bool ClaimArenaMilestoneRewards();
bool ClaimPreviousArenaEventRewards();
bool NotifyArenaDisconnect(std::string_view opponent_id, std::string_view battle_id);

// The results are sent as events before `callback` runs. The payload of a leaderboard is a
// `Boxed<RecordList<PlayerLeaderboardData>>`, or null if there is none.
bool GetArenaEventLeaderboard(Callback callback);
bool GetPreviousArenaEventLeaderboard(Callback callback);
bool ProcessArenaEvent(Callback callback);
// These pass the whole reply to `handler`, even a refusal.
void GetBattleEndResults(std::function<void(Reply&)> handler);
void ConsolidateBattleResults(std::function<void(Reply&)> handler);

// The daily rival

int32_t GetDailyRivalWins();
int32_t GetDailyRivalPreviousWins();
int32_t GetDailyRivalPreviousOpponentWins();
int64_t GetDailyRivalEndTimestamp();
int32_t GetDailyRivalPreviousStatus();
int64_t GetDailyRivalLastClaimedRewardTimestamp();
int64_t GetDailyRivalPreviousVictoryTimestamp();
int32_t GetDailyRivalReward();

/// The reward is credited when the reply arrives.
bool ClaimDailyRivalRewards();
bool GetDailyRivalOpponent(Callback callback);

// Operations

std::shared_ptr<TarvoShared::OperationTimedProgressGroup> GetDailyOperations();
std::shared_ptr<TarvoShared::OperationProgressGroup> GetPersistentOperations();
// Without operations that are disabled in the content.
TarvoShared::RecordMap<TarvoShared::OperationProgress> GetAvailableDailyOperations();
TarvoShared::RecordMap<TarvoShared::OperationProgress> GetAvailablePersistentOperations();
bool AreAllDailyOperationsClaimed();
bool DoesPlayerHaveUnclaimedDailyOperations();
bool DoesPlayerHaveUnclaimedPersistentOperations();
bool DoesPlayerHaveUnclaimedOperations();
bool IsOperationReadyToCollect(Uid operation);
/// The last goal if `tier` is beyond it; 0 for an operation without goals.
int32_t GetOperationProgressGoal(Uid operation, int32_t tier);
int32_t GetOperationTier(Uid operation);

void ClaimDailyOperations(Uid operation);
void ClaimPersistentOperations(Uid operation);
void RefreshDailyOperations();

}  // namespace Vantor::PlayerMetaUtils
