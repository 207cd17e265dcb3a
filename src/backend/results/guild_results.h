/*
 * Holds the backend's answers about guilds: a guild with its members, short entries for searches,
 * notifications, rewards from crates and the keys of the chat. A guild is described twice, in full
 * by `GuildResult` and flat by `GuildIndexResult`, and the two differ in names and types of
 * fields. Lists are optional, so code must check for a value before it loops over them.
 */
#pragma once

#include <cstdint>

#include "platform/text/date_time.h"
#include "player_model/model/loot.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

struct GuildMembershipRestrictionsResult {
  // If both flags are true, enrollment is closed. By default both are false, so a default object
  // is neither open nor locked.
  bool OpenEnrollment = false;
  /// Overrides `OpenEnrollment`.
  bool LockedEnrollment = false;
  int32_t MinLevelAtEnrollment = 0;

  JSON_RECORD(OpenEnrollment, LockedEnrollment, MinLevelAtEnrollment);
};

struct GuildMemberResult {
  OptionalText PlayerId;
  OptionalText Name;
  OptionalText Avatar;
  /// A `GuildRole`.
  int32_t Role = 0;
  // The dates here cannot be null. One that the reply lacks keeps the initial value of `DateTime`,
  // so check for that before showing it or computing with it.
  Pellix::DateTime JoinDate;
  int32_t Rank = 0;
  int64_t Score = 0;
  Pellix::DateTime LastUpdated;
  Pellix::DateTime LastLogin;
  int32_t PlayerLevel = 0;
  Pellix::DateTime LastWin;
  Pellix::DateTime LastCrateCollection;
  int32_t Wins = 0;

  JSON_RECORD(PlayerId, Name, Avatar, Role, JoinDate, Rank, Score, LastUpdated, LastLogin,
              PlayerLevel, LastWin, LastCrateCollection, Wins);
};

/// Answers "guild.get", "guild.get.public", "guild.get.public.byTag", "guild.create", "guild.join".
struct GuildResult {
  /// The default restrictions if the backend has sent none.
  GuildMembershipRestrictionsResult GetMembershipRestrictions() const {
    // Returns a copy, so changing the result does not change the guild. Callers need no check for
    // null.
    return MembershipRestrictions ? *MembershipRestrictions : GuildMembershipRestrictionsResult();
  }

  OptionalText Id;
  OptionalText Tag;
  OptionalText Name;
  OptionalText Icon;
  OptionalText Description;
  Pellix::DateTime Created;
  int64_t Score = 0;
  int64_t Rank = 0;
  // Sent separately from `Members`, so the count can be known while the list has no value.
  int32_t MemberCount = 0;
  int32_t ActiveMemberCount = 0;
  // Null if the reply has none; `GetMembershipRestrictions` covers that case.
  std::shared_ptr<GuildMembershipRestrictionsResult> MembershipRestrictions;
  std::optional<RecordList<GuildMemberResult>> Members;
  OptionalText Region;
  int32_t TotalWins = 0;
  bool AccumulatingWins = false;
  Pellix::DateTime WinAccumulationStartDate;
  Pellix::DateTime CrateCollectionEndDate;
  Pellix::DateTime CrateCollectionStartDate;

  JSON_RECORD(Id, Tag, Name, Icon, Description, Created, Score, Rank, MemberCount,
              ActiveMemberCount, MembershipRestrictions, Members, Region, TotalWins,
              AccumulatingWins, WinAccumulationStartDate, CrateCollectionEndDate,
              CrateCollectionStartDate);
};

// One entry of a `GuildSearchResult`. The restrictions are fields of the entry itself, not a
// nested record as in `GuildResult`, so the two texts cannot be read into each other's type.
struct GuildIndexResult {
  int64_t Score = 0;
  int64_t Rank = 0;
  OptionalText Tag;
  OptionalText Name;
  OptionalText NameLowerCase;
  OptionalText GuildId;
  // A number here, whereas `GuildResult::Members` is the list of members.
  int64_t Members = 0;
  int64_t ActiveMemberCount = 0;
  bool OpenEnrollment = false;
  bool LockedEnrollment = false;
  Pellix::DateTime Created;
  int64_t MinLevel = 0;
  OptionalText Icon;
  // A whole number despite its name: the reader refuses a fraction such as 0.5 for this type.
  int64_t ActivityRatio = 0;
  Pellix::DateTime ActiveDate;
  OptionalText Region;

  JSON_RECORD(Score, Rank, Tag, Name, NameLowerCase, GuildId, Members, ActiveMemberCount,
              OpenEnrollment, LockedEnrollment, Created, MinLevel, Icon, ActivityRatio, ActiveDate,
              Region);
};

/// Answers "guild.list.open", "guild.search.byNameOrTag" and "guild.search.byName".
struct GuildSearchResult {
  // No value means that the reply had no list; a search without matches can also give an empty
  // one.
  std::optional<RecordList<GuildIndexResult>> GuildIndexResults;

  JSON_RECORD(GuildIndexResults);
};

struct GuildNotificationResult {
  OptionalText Id;
  /// The notification that this one answers.
  OptionalText RespondingToId;
  /// One of `GuildNotificationType`.
  OptionalText Type;
  OptionalText PlayerId;
  OptionalText Name;
  Pellix::DateTime Date;
  OptionalText Message;
  // An entry may exist without a text, so finding the key is not enough.
  std::optional<TextMap<OptionalText>> Data;
  OptionalText Avatar;

  JSON_RECORD(Id, RespondingToId, Type, PlayerId, Name, Date, Message, Data, Avatar);
};

/// Answers "guild.notifications.get".
struct GuildNotificationResultList {
  std::optional<RecordList<GuildNotificationResult>> Notifications;

  JSON_RECORD(Notifications);
};

/// Answers "guild.crate.collect".
struct GuildCrateCollectResult {
  OptionalText CrateUid;
  // May have no value even when `CrateUid` is set, since the reader requires neither key.
  std::optional<RecordList<Loot>> Rewards;

  JSON_RECORD(CrateUid, Rewards);
};

/// Answers "guild.get.chatKey".
struct GuildChatKeyResult {
  /// Secret: never logged.
  OptionalText ChatKey;
  /// Secret: never logged. Lets the player into the alliance's channel of the chat service.
  OptionalText ChatPass;

  JSON_RECORD(ChatKey, ChatPass);
};

}  // namespace Vantor::TarvoShared
