#pragma once

#include <cstdint>

#include "backend/args/player_id_args.h"
#include "backend/json/json_value.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

// Commands about the account. In this folder, the game never sends a struct that has no comment
// above it.

/// Arguments of "player.login".
struct LoginArgs : PlayerIdArgs {
  OptionalText Locale;
  OptionalText DeviceToken;
  /// "a" for all clients.
  OptionalText DeviceType;
  /// In hours east of UTC.
  double TimeZoneOffset = 0;

  JSON_RECORD(Locale, DeviceToken, DeviceType, TimeZoneOffset, MembersOf<PlayerIdArgs>());
};

/// Arguments of "player.account.update".
struct AccountSettingsArgs : PlayerIdChecksumArgs {
  /// A missing or empty name or avatar leaves the old one.
  OptionalText Name;
  OptionalText Avatar;

  JSON_RECORD(Name, Avatar, MembersOf<PlayerIdChecksumArgs>());
};

/// Arguments of "player.askToRateTheGame".
struct AskToRateTheGameArgs : PlayerIdChecksumArgs {
  bool SaidYes = false;

  JSON_RECORD(SaidYes, MembersOf<PlayerIdChecksumArgs>());
};

/// Arguments of "player.markSeen".
struct SeenArgs : PlayerIdChecksumArgs {
  OptionalText Seeable;
  bool IsSeen = false;

  JSON_RECORD(Seeable, IsSeen, MembersOf<PlayerIdChecksumArgs>());
};

/// Arguments of "player.tutorial.complete".
struct TutorialArgs : PlayerIdChecksumArgs {
  OptionalText TutorialUid;

  JSON_RECORD(TutorialUid, MembersOf<PlayerIdChecksumArgs>());
};

/// Arguments of "player.getPublicPlayers".
struct PublicPlayersArgs : PlayerIdArgs {
  std::optional<TextList> PublicPlayerIds;

  JSON_RECORD(PublicPlayerIds, MembersOf<PlayerIdArgs>());
};

struct MessageArgs : PlayerIdArgs {
  OptionalText Message;

  JSON_RECORD(Message, MembersOf<PlayerIdArgs>());
};

struct GetClientSettingsArgs : PlayerIdArgs {
  JSON_RECORD(MembersOf<PlayerIdArgs>());
};

struct SetTimeOffsetArgs : PlayerIdChecksumArgs {
  int32_t OffsetSeconds = 0;

  JSON_RECORD(OffsetSeconds, MembersOf<PlayerIdChecksumArgs>());
};

struct LoginDaysSetArgs : PlayerIdChecksumArgs {
  /// Here and in `MonthlyDays`, a negative number keeps the old value.
  int32_t ConsecutiveDays = 0;
  int32_t MonthlyDays = 0;

  JSON_RECORD(ConsecutiveDays, MonthlyDays, MembersOf<PlayerIdChecksumArgs>());
};

/// Arguments of "player.social.network.getPlayerId" and "player.social.network.associate".
struct SocialAccountArgs : PlayerIdArgs {
  /// The `NetworkKey` of the device's game services.
  static constexpr const char* GAME_SERVICES = "googlePlay";

  OptionalText NetworkKey;
  std::optional<Corvane::Tarvo::JsonObject> NetworkCredentials;

  JSON_RECORD(NetworkKey, NetworkCredentials, MembersOf<PlayerIdArgs>());
};

/// Arguments of "player.social.network.reassociate".
struct ReassociateSocialArgs : SocialAccountArgs {
  OptionalText OtherPlayerId;

  JSON_RECORD(OtherPlayerId, MembersOf<SocialAccountArgs>());
};

/// Arguments of "player.social.network.disassociate".
struct SocialDisasscoiateArgs : PlayerIdArgs {
  OptionalText NetworkKey;

  JSON_RECORD(NetworkKey, MembersOf<PlayerIdArgs>());
};

}  // namespace Vantor::TarvoShared
