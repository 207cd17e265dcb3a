/*
 * Holds the data of the player's alliance, the ranks of its members, the texts that name its
 * notifications, and the length limits for its name and description.
 */
#pragma once

#include <string_view>

#include "platform/text/date_time.h"
#include "platform/text/enum_table.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

/// The player's alliance at login. Without a `GuildId`, the player has only asked to join one.
struct GuildInfo {
  OptionalText GuildId;
  OptionalText GuildName;
  OptionalText Tag;
  OptionalText Icon;
  // A date object, unlike the times in the account's records, which are counts of milliseconds.
  Pellix::DateTime JoinDate;
  bool PlayerHasOutstandingJoinRequest = false;

  JSON_RECORD(GuildId, GuildName, Tag, Icon, JoinDate, PlayerHasOutstandingJoinRequest);
};

/// From the lowest rank to the highest.
PELLIX_ENUM(GuildRole, Member, Officer, General, Leader);

struct GuildNotificationType {
  static constexpr std::string_view CREATED = "created";
  static constexpr std::string_view JOIN = "join";
  static constexpr std::string_view JOIN_REQUEST = "joinRequest";
  static constexpr std::string_view JOIN_REQUEST_ACCEPTED = "joinRequestAccepted";
  static constexpr std::string_view JOIN_REQUEST_REJECTED = "joinRequestRejected";
  static constexpr std::string_view INVITE_ACCEPTED = "inviteAccepted";
  static constexpr std::string_view LEAVE = "leave";
  static constexpr std::string_view EJECTED = "ejected";
  static constexpr std::string_view PROMOTION = "promotion";
  static constexpr std::string_view DEMOTION = "demotion";
  // The crate notifications resemble the keys in `Seeable`, but those are spelt differently
  // (`guild_crate_event_active`), so the two sets of constants can't replace each other.
  static constexpr std::string_view CRATE_EVENT_ACTIVE = "crateEventActive";
  static constexpr std::string_view CRATE_READY = "crateReady";
};

/// Lengths in UTF-16 units.
struct GuildValidationParams {
  // Don't compare these with the `size()` of a UTF-8 string, which counts bytes. An emoji outside
  // the Basic Multilingual Plane takes 2 units, so ten of them make 20.
  static constexpr int GUILD_NAME_LENGTH_MIN = 3;
  static constexpr int GUILD_NAME_LENGTH_MAX = 20;
  static constexpr int GUILD_DESCRIPTION_LENGTH_MAX = 250;
};

}  // namespace Vantor::TarvoShared
