/*
 * Data records for the replies to login and to the account, profile and message requests around
 * it. Each lists its fields in `JSON_RECORD`, through which the JSON code fills them from a reply.
 * Nested records are held by shared pointers and most start as null, so a part that a reply leaves
 * out must be checked for before use. The login reply also carries the token for battles and the
 * content version and paths.
 */
#pragma once

#include <cstdint>

#include "backend/results/battle_results.h"
#include "backend/results/daily_rival_results.h"
#include "backend/results/leaderboard_results.h"
#include "platform/text/date_time.h"
#include "player_model/model/account_details.h"
#include "player_model/model/guild_info.h"
#include "player_model/model/player_model.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

/// Answers "player.login".
struct LoginResult {
  /// Neither set nor sent.
  OptionalText PlayerId;
  // The `struct` keyword is needed because the member has the same name as its type; without it
  // the name would change its meaning within the class. The same goes for the other members
  // declared this way.
  std::shared_ptr<struct PlayerModel> PlayerModel;
  std::shared_ptr<struct GuildInfo> GuildInfo;
  int32_t ManifestVersion = 0;
  OptionalText ManifestPath;
  OptionalText PlatformManifestPath;
  OptionalText ContentBaseUrl;
  // Entries can be null themselves: `["base",null]` is read as a text followed by an empty
  // optional.
  std::optional<TextList> Patches;
  Pellix::DateTime LastLoginTime;
  int32_t DailyLoginCount = 0;
  /// Secret: never logged.
  OptionalText BattleToken;
  bool HasLoginRewards = false;
  int32_t CommandOffsetSeconds = 0;

  // `PlayerId` is still listed but marked `Unsent`, so that it is kept out of the JSON.
  JSON_RECORD(Unsent(PlayerId), PlayerModel, GuildInfo, ManifestVersion, ManifestPath,
              PlatformManifestPath, ContentBaseUrl, Patches, LastLoginTime, DailyLoginCount,
              BattleToken, HasLoginRewards, CommandOffsetSeconds);
};

/// Answers "player.postLogin".
struct PostLoginResult {
  // This and the three results below are independent of each other, and each stays null until it
  // is set.
  std::shared_ptr<GetDailyRivalOpponentResults> DailyRivalOpponentResults;
  std::shared_ptr<struct ProcessArenaEventResult> ProcessArenaEventResult;
  std::shared_ptr<struct BattleConsolidationResult> BattleConsolidationResult;
  std::shared_ptr<PersonalLeaderboardDataResult> PreviousLeaderboardResult;

  JSON_RECORD(DailyRivalOpponentResults, ProcessArenaEventResult, BattleConsolidationResult,
              PreviousLeaderboardResult);
};

/// Answers "player.getClientSettings".
struct GetClientSettingsResult {
  std::optional<RecordList<ClientSetting>> Settings;

  JSON_RECORD(Settings);
};

/// Answers "player.social.network.getPlayerId".
struct SocialAccountPlayerIdResult {
  OptionalText PlayerId;
  /// Secret: never logged.
  OptionalText PlayerSecret;
  /// Secret: never logged.
  OptionalText PlayerAuthToken;
  // Starts as a default record rather than null, unlike the other nested records here, so its
  // fields can be reached even before anything has been read into it.
  std::shared_ptr<struct AccountDetails> AccountDetails = std::make_shared<struct AccountDetails>();

  JSON_RECORD(PlayerId, PlayerSecret, PlayerAuthToken, AccountDetails);
};

struct GetPlayerTokenResult {
  /// Secret: never logged.
  OptionalText UserToken;

  JSON_RECORD(UserToken);
};

struct MessageResult {
  // Both levels are optional: the whole map can be absent, and a key that is present can have no
  // text.
  std::optional<TextMap<OptionalText>> Message;
  OptionalText MessageId;
  int64_t MessageTime = 0;

  JSON_RECORD(Message, MessageId, MessageTime);
};

struct PublicGuildProfileResult {
  OptionalText Name;
  OptionalText Icon;
  OptionalText Id;
  /// A `GuildRole`.
  int32_t Role = 0;

  JSON_RECORD(Name, Icon, Id, Role);
};

struct PublicPlayerProfileResult {
  OptionalText PlayerId;
  OptionalText Name;
  OptionalText Avatar;
  // Null until set, so check it before showing a guild's name or icon.
  std::shared_ptr<PublicGuildProfileResult> Guild;
  int32_t Score = 0;
  int32_t Level = 0;
  int64_t Wins = 0;
  /// The uid of the character that the player has used most in recent arena matches.
  OptionalText FavChar;
  /// How many characters the player has.
  int32_t CharsUnl = 0;
  std::optional<TextList> LastChars;
  Pellix::DateTime LastLogin;

  JSON_RECORD(PlayerId, Name, Avatar, Guild, Score, Level, Wins, FavChar, CharsUnl, LastChars,
              LastLogin);
};

/// Answers "player.getPublicPlayers".
struct PublicPlayerProfileResultList {
  std::optional<RecordList<PublicPlayerProfileResult>> Profiles;

  JSON_RECORD(Profiles);
};

}  // namespace Vantor::TarvoShared
