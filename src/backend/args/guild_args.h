#pragma once

#include <cstdint>

#include "backend/args/player_id_args.h"
#include "player_model/model/record_fields.h"

namespace Vantor::TarvoShared {

// Commands about alliances; their names begin with "guild.".

/// Of "get.public" and "join".
struct GuildIdArgs : PlayerIdArgs {
  OptionalText GuildId;

  JSON_RECORD(GuildId, MembersOf<PlayerIdArgs>());
};

/// Of "create" and "edit".
struct GuildInfoArgs : PlayerIdArgs {
  OptionalText Name;
  OptionalText Description;
  OptionalText Icon;
  bool OpenEnrollment = false;
  /// Counts more than `OpenEnrollment`.
  bool LockedEnrollment = false;
  int32_t MinLevelAtEnrollment = 0;
  OptionalText Region;

  JSON_RECORD(Name, Description, Icon, OpenEnrollment, LockedEnrollment, MinLevelAtEnrollment,
              Region, MembersOf<PlayerIdArgs>());
};

/// Of "join.request".
struct GuildJoinRequestArgs : PlayerIdArgs {
  OptionalText GuildId;
  OptionalText Message;

  JSON_RECORD(GuildId, Message, MembersOf<PlayerIdArgs>());
};

/// Of "eject".
struct GuildMemberArgs : PlayerIdArgs {
  OptionalText MemberId;

  JSON_RECORD(MemberId, MembersOf<PlayerIdArgs>());
};

/// Of "promote" and "demote".
struct GuildRoleArgs : GuildMemberArgs {
  /// That the member has, as far as the caller knows; -1 if he doesn't say.
  int32_t Role = -1;

  JSON_RECORD(Role, MembersOf<GuildMemberArgs>());
};

/// Of "join.accept" and "join.reject".
struct GuildJoinRequestActionArgs : GuildMemberArgs {
  OptionalText RespondingToId;

  JSON_RECORD(RespondingToId, MembersOf<GuildMemberArgs>());
};

/// Of "notifications.get".
struct GuildNotificationArgs : PlayerIdArgs {
  /// In seconds since 1970.
  int64_t Since = 0;

  JSON_RECORD(Since, MembersOf<PlayerIdArgs>());
};

/// Of "search.byNameOrTag" and "search.byName".
struct GuildSearchArgs : PlayerIdArgs {
  OptionalText SearchTerm;

  JSON_RECORD(SearchTerm, MembersOf<PlayerIdArgs>());
};

/// Of "get.public.byTag".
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
