#pragma once

#include <cstdint>

#include "backend/args/player_id_args.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

// Commands about alliances.

/// Arguments of "guild.get.public" and "guild.join".
struct GuildIdArgs : PlayerIdArgs {
  OptionalText GuildId;

  JSON_RECORD(GuildId, MembersOf<PlayerIdArgs>());
};

/// Arguments of "guild.create" and "guild.edit".
struct GuildInfoArgs : PlayerIdArgs {
  OptionalText Name;
  OptionalText Description;
  OptionalText Icon;
  bool OpenEnrollment = false;
  /// Overrides `OpenEnrollment`.
  bool LockedEnrollment = false;
  int32_t MinLevelAtEnrollment = 0;
  OptionalText Region;

  JSON_RECORD(Name, Description, Icon, OpenEnrollment, LockedEnrollment, MinLevelAtEnrollment,
              Region, MembersOf<PlayerIdArgs>());
};

/// Arguments of "guild.join.request".
struct GuildJoinRequestArgs : PlayerIdArgs {
  OptionalText GuildId;
  OptionalText Message;

  JSON_RECORD(GuildId, Message, MembersOf<PlayerIdArgs>());
};

/// Arguments of "guild.eject".
struct GuildMemberArgs : PlayerIdArgs {
  OptionalText MemberId;

  JSON_RECORD(MemberId, MembersOf<PlayerIdArgs>());
};

/// Arguments of "guild.promote" and "guild.demote".
struct GuildRoleArgs : GuildMemberArgs {
  /// The member's current role, as far as the caller knows; -1 if not given.
  int32_t Role = -1;

  JSON_RECORD(Role, MembersOf<GuildMemberArgs>());
};

/// Arguments of "guild.join.accept" and "guild.join.reject".
struct GuildJoinRequestActionArgs : GuildMemberArgs {
  OptionalText RespondingToId;

  JSON_RECORD(RespondingToId, MembersOf<GuildMemberArgs>());
};

/// Arguments of "guild.notifications.get".
struct GuildNotificationArgs : PlayerIdArgs {
  /// In seconds since 1970.
  int64_t Since = 0;

  JSON_RECORD(Since, MembersOf<PlayerIdArgs>());
};

/// Arguments of "guild.search.byNameOrTag" and "guild.search.byName".
struct GuildSearchArgs : PlayerIdArgs {
  OptionalText SearchTerm;

  JSON_RECORD(SearchTerm, MembersOf<PlayerIdArgs>());
};

/// Arguments of "guild.get.public.byTag".
struct GuildTagArgs : PlayerIdArgs {
  OptionalText Tag;

  JSON_RECORD(Tag, MembersOf<PlayerIdArgs>());
};

struct GuildListOpenArgs : PlayerIdArgs {
  OptionalText Region;

  JSON_RECORD(Region, MembersOf<PlayerIdArgs>());
};

struct GuildCrateTimeArgs : PlayerIdArgs {
  int32_t AccumulateStartDow = 0;
  int32_t CollectStartDow = 0;
  OptionalText AccumulateStartTime;
  OptionalText CollectStartTime;

  JSON_RECORD(AccumulateStartDow, CollectStartDow, AccumulateStartTime, CollectStartTime,
              MembersOf<PlayerIdArgs>());
};

}  // namespace Vantor::TarvoShared
