/*
 * Finds the `MetaModel` of a record by the full name that the backend gives its type.
 * `MakeMetaModels` fills a table with one call of `Add` for each backend namespace, and `Add`
 * joins that namespace and the short name of the C++ type into the key. `GetMetaModels` builds the
 * table on first use and shares it from then on; `GetMetaModel` looks a name up in it and throws
 * if there is none. The table holds pointers to models that `MetaModel::Of` owns.
 */
#include "backend/json_factory.h"

#include <cassert>

#include "backend/args/account_args.h"
#include "backend/args/arena_args.h"
#include "backend/args/battle_args.h"
#include "backend/args/character_args.h"
#include "backend/args/dev_args.h"
#include "backend/args/director_args.h"
#include "backend/args/guild_args.h"
#include "backend/args/leaderboard_args.h"
#include "backend/args/log_args.h"
#include "backend/args/player_id_args.h"
#include "backend/args/store_args.h"
#include "backend/json/json_conversion.h"
#include "backend/records/auth_records.h"
#include "backend/records/batch_records.h"
#include "backend/records/server_messages.h"
#include "backend/results/battle_results.h"
#include "backend/results/cheat_results.h"
#include "backend/results/daily_rival_results.h"
#include "backend/results/director_result.h"
#include "backend/results/guild_results.h"
#include "backend/results/leaderboard_results.h"
#include "backend/results/login_results.h"
#include "backend/socket_message.h"
#include "platform/scenes/type.h"
#include "player_model/model/player_model.h"

namespace Vantor::Tarvo {
namespace {

using namespace Corvane::Tarvo;
using namespace TarvoShared;

/// `family`: the backend's namespace for the records.
template <Record... Records>
void Add(JsonFactory::MetaModels& models, const std::string& family) {
  // With the short name `StoreArgs` and the family `Vantor.TarvoShared.Actions.Arguments`, the key
  // is `Vantor.TarvoShared.Actions.Arguments.StoreArgs`. Renaming a struct therefore changes the
  // name under which it is found. The address of `model` may be stored because it refers to a
  // static object, not to a temporary.
  const auto add = [&](const Pellix::Type& type, const MetaModel& model) {
    // The insertion stands outside the `assert`, since `NDEBUG` removes the argument of an
    // `assert` and the table would stay empty. The variable is then unused, hence the attribute.
    // It is false if the name was taken, for example by a record listed twice in one family.
    [[maybe_unused]] const bool is_new =
        models.emplace(family + "." + std::string(type.GetShortName()), &model).second;
    assert(is_new);
  };
  (add(Pellix::Type::Of<Records>(), MetaModel::Of<Records>()), ...);
}

// To make a new record known by name, list it under its backend namespace. It needs a
// `JSON_RECORD`, or the `Record` concept rejects it, and a default constructor, because building
// its model creates a sample. All models that don't exist yet are built during this one call.
JsonFactory::MetaModels MakeMetaModels() {
  JsonFactory::MetaModels models;
  Add<DirectorArgs, DirectorResult>(models, "Vantor.Tarvo");
  // The one family here that begins with `Corvane`; with `Vantor` in front, these names would not
  // be found.
  Add<JsonRequest, JsonBatchResponse, JsonCommand, JsonCommandResponse, JsonGeneratePlayerCommand,
      JsonGeneratePlayerResponse, JsonGenPlayerAndGetAuthTokenCommand, JsonGetAuthTokenCommand,
      RequestTokenKey, KeepAliveMessage, KeepAliveEntry, LoginMessage, LoginEntry, GuildMessage,
      GuildEntry>(models, "Corvane.Tarvo.Client");
  // These argument records have a family apart from the long list of arguments below, so moving
  // one between the two changes its full name.
  Add<LogArgs, LogMetricArgs, PlayerIdArgs>(models, "Vantor.Tarvo.Arguments");
  Add<AccountDetails, Arena, ArenaBattleResult, ArenaEventResults, BundleActivity, Campaign,
      CharacterData, ClientSetting, DailyRival, GuildInfo, Inventory, InventoryItem,
      LimitedBundleActivity, Loot, MissionResult, OperationProgress, OperationProgressGroup,
      OperationTimedProgressGroup, PlayerCheat, PlayerModel, Seeable, SquadData, Store,
      StoreActivity, StoreActivityStats, SupportDetails>(models, "Vantor.TarvoShared.Model");
  Add<SocketMessage>(models, "Vantor.Network.Managers");
  // The family decides, not the ending of the name: `BattlePlayerStats` and
  // `MissionEndCharacterUpdates` belong here too.
  Add<AccountSettingsArgs, ArenaEndCharacterUpdates, ArenaOpponentArgs, ArenaRoomSetArgs,
      ArenaStatsArgs, ArenaWinsArgs, AskToRateTheGameArgs, BattleCharacterStats, BattleEndArgs,
      BattleEndCharacterStats, BattleGetAllPlayerSelectionsArgs, BattleInitArgs, BattlePlayerStats,
      BattleRegisterArgs, BundleExpirationArgs, CharacterApplyXpItemsArgs, CharacterArgs,
      CharacterLevelSetArgs, CharacterRankSetArgs, CharacterRefreshEnergyCostArgs,
      CharacterSlotSetArgs, CharacterSlotUpgradeArgs, CharacterXpSetArgs, CharactersAddArgs,
      CharactersSelectArgs, ClaimArenaEventRewardArgs, ClaimEnergyArgs, CurrencyConversionArgs,
      DailyRivalArgs, DailyRivalTimeArgs, DevPatchPermaContentSetVersionArgs, DevPatchesApplyArgs,
      EventRewardsArgs, FindMatchArgs, GetClientSettingsArgs, GuildCrateTimeArgs, GuildIdArgs,
      GuildInfoArgs, GuildJoinRequestActionArgs, GuildJoinRequestArgs, GuildListOpenArgs,
      GuildMemberArgs, GuildNotificationArgs, GuildRoleArgs, GuildSearchArgs, GuildTagArgs,
      InventoryItemSetArgs, LeaderboardCreateArgs, LeaderboardGetAroundMyRankArgs,
      LeaderboardGetInfoArgs, LeaderboardGetRankArgs, LeaderboardGetScoreArgs,
      LeaderboardSetScoreArgs, LeaderboardsGetArgs, LockCharacterArgs, LoginArgs, LoginDaysSetArgs,
      MessageArgs, MissionEndArgs, MissionEndCharacterUpdates, MissionSimulateArgs, OperationArgs,
      PlayerPowerSetArgs, PublicPlayersArgs, ReassociateSocialArgs, RefreshOperationArgs, SeenArgs,
      SetCharacterFullArgs, SetCharacterShardsArgs, SetTimeOffsetArgs, SocialAccountArgs,
      SocialDisasscoiateArgs, SquadArgs, SquadSelectArgs, StoreArgs, StoreBundleArgs, StoreItemArgs,
      TutorialArgs>(models, "Vantor.TarvoShared.Actions.Arguments");
  Add<ArenaEndResult, ArenaRoomResult, ArenaStatsResult, BattleConsolidationInfo,
      BattleConsolidationResult, BattleGetAllPlayerSelectionsResult, BattleGetResultsResult,
      BattleInitResult, BattleResult, CheatListCheatsResult, ClaimDailyRivalRewardResults,
      FindMatchResult, GetClientSettingsResult, GetDailyRivalOpponentResults,
      GetPlayerSelectionResult, GetPlayerTokenResult, GuildChatKeyResult, GuildCrateCollectResult,
      GuildIndexResult, GuildMemberResult, GuildMembershipRestrictionsResult,
      GuildNotificationResult, GuildNotificationResultList, GuildResult, GuildSearchResult,
      LeaderboardCreateResult, LeaderboardGetAroundMyRankResult, LeaderboardGetInfoResult,
      LeaderboardGetRankResult, LeaderboardGetScoreResult, LeaderboardInfo, LeaderboardPlayerInfo,
      LeaderboardRankInfo, LeaderboardScoreInfo, LeaderboardsGetResult, LoginResult, MessageResult,
      MissionEndResult, OpponentMatchmakingInfoResult, PersonalLeaderboardDataResult,
      PlayerLeaderboardData, PlayerLeaderboardItem, PostLoginResult, ProcessArenaEventResult,
      PublicGuildProfileResult, PublicPlayerProfileResult, PublicPlayerProfileResultList,
      SocialAccountPlayerIdResult>(models, "Vantor.TarvoShared.Actions.Results");
  return models;
}

}  // namespace

const JsonFactory::MetaModels& JsonFactory::GetMetaModels() {
  // Initialisation of a local static is thread-safe, and the table is const afterwards, so it can
  // be read from several threads without a lock. If building it threw, the next call would start
  // afresh.
  static const MetaModels kModels = MakeMetaModels();
  return kModels;
}

const MetaModel& JsonFactory::GetMetaModel(std::string_view name) {
  // The name must include the family; `StoreArgs` alone is not a key. Both calls of
  // `GetMetaModels` return the same table, so the iterator may be compared with the `end()` of the
  // second.
  const auto found = GetMetaModels().find(name);
  if (found == GetMetaModels().end()) {
    throw MetaModelNotFoundException(" MetaModel not found: " + std::string(name));
  }
  // The reference stays valid after the call, as the model lives until the program's statics are
  // destroyed.
  return *found->second;
}

}  // namespace Vantor::Tarvo
