#pragma once

#include <cstdint>

#include "backend/args/player_id_args.h"
#include "backend/json/json_value.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

// Commands about the account. Those whose comment names no command are for tests and tools,
// here and in the other families.

/// Of "player.login".
struct LoginArgs : PlayerIdArgs {
  OptionalText Locale;
  OptionalText DeviceToken;
  /// "a" for all clients.
  OptionalText DeviceType;
  /// In hours east of UTC.
  double TimeZoneOffset = 0;

  JSON_RECORD(Locale, DeviceToken, DeviceType, TimeZoneOffset, MembersOf<PlayerIdArgs>());
};

/// Of "account.update".
struct AccountSettingsArgs : PlayerIdChecksumArgs {
  /// Missing or empty keeps the old one; so does the avatar.
  OptionalText Name;
  OptionalText Avatar;

  JSON_RECORD(Name, Avatar, MembersOf<PlayerIdChecksumArgs>());
};

/// Of "askToRateTheGame".
struct AskToRateTheGameArgs : PlayerIdChecksumArgs {
  bool SaidYes = false;

  JSON_RECORD(SaidYes, MembersOf<PlayerIdChecksumArgs>());
};

/// Of "markSeen".
struct SeenArgs : PlayerIdChecksumArgs {
  OptionalText Seeable;
  bool IsSeen = false;

  JSON_RECORD(Seeable, IsSeen, MembersOf<PlayerIdChecksumArgs>());
};

/// Of "tutorial.complete".
struct TutorialArgs : PlayerIdChecksumArgs {
  OptionalText TutorialUid;

  JSON_RECORD(TutorialUid, MembersOf<PlayerIdChecksumArgs>());
};

/// Of "getPublicPlayers".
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
  /// Below 0 both keep their value.
  int32_t ConsecutiveDays = 0;
  int32_t MonthlyDays = 0;

  JSON_RECORD(ConsecutiveDays, MonthlyDays, MembersOf<PlayerIdChecksumArgs>());
};

/// Of "social.network.getPlayerId" and "social.network.associate".
struct SocialAccountArgs : PlayerIdArgs {
  /// The `NetworkKey` of the device's game services.
  static constexpr const char* GAME_SERVICES = "googlePlay";

  OptionalText NetworkKey;
  std::optional<Corvane::Tarvo::JsonObject> NetworkCredentials;

  JSON_RECORD(NetworkKey, NetworkCredentials, MembersOf<PlayerIdArgs>());
};

/// Of "social.network.reassociate".
struct ReassociateSocialArgs : SocialAccountArgs {
  OptionalText OtherPlayerId;

  JSON_RECORD(OtherPlayerId, MembersOf<SocialAccountArgs>());
};

/// Of "social.network.disassociate".
struct SocialDisasscoiateArgs : PlayerIdArgs {
  OptionalText NetworkKey;

  JSON_RECORD(NetworkKey, MembersOf<PlayerIdArgs>());
};

}  // namespace Vantor::TarvoShared
