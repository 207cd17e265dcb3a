#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "backend/results/guild_results.h"
#include "platform/text/date_time.h"

namespace Vantor::TarvoShared {

PELLIX_ENUM(AllianceEnrollmentType, Open, Request, Closed);

/// The rules of alliances, the same for client and backend. A null member has no permissions.
namespace AllianceRules {

using Member = std::shared_ptr<GuildMemberResult>;

/// Null if the player is not a member, or there is no alliance.
Member GetMemberFromAlliance(const std::shared_ptr<GuildResult>& alliance,
                             std::string_view player_id);

// The backend stores an `AllianceEnrollmentType` as two flags.

struct Enrollment {
  bool IsLocked = false;
  bool IsOpen = false;
};
Enrollment GetParamsBasedOnType(AllianceEnrollmentType type);
AllianceEnrollmentType GetTypeBasedOnParams(bool is_locked, bool is_open);

// What members may do.

bool IsHigherRole(const Member& acting, const Member& other);
bool CanMemberEditInfo(const Member& member);
/// Whether the member may accept or reject requests to join.
bool CanMemberAcceptOtherMembers(const Member& member);
bool CanMemberEjectOtherMember(const Member& acting, const Member& other);
bool CanMemberChangeOtherMemberRole(const Member& acting, const Member& other);
/// Also false if `other` already has the lowest rank.
bool CanMemberDemoteOtherMember(const Member& acting, const Member& other);

// Validation of players' texts. Lengths are in UTF-16 units.

/// Whether the name has a valid length, is legible, and contains no white space, `/` or `\`.
bool IsAllianceNameValid(std::string_view name);
bool IsAllianceDescriptionValid(std::string_view description);

// The crate that an alliance fills each week.

/// The crate's tier for a number of wins, and the next tier.
struct CrateTier {
  /// The reached row of `AllianceCrates`; empty below the first tier.
  std::string_view Uid;
  int32_t Level = 0;
  int32_t WinsRequired = 0;
  /// The next row of `AllianceCrates`; empty at the top tier.
  std::string_view NextUid;
  int32_t NextWinsRequired = 0;
  int32_t TopLevel = 0;

  bool IsTop() const { return Level > 0 && Level == TopLevel; }
};
CrateTier GetCrateTier(int32_t wins);

/// The row of `AllianceRewards` for a player of this level; empty if there is none.
std::string_view GetCrateRewardUid(std::string_view crate_uid, int32_t player_level);

/// Only players who were members when the week began have a share in its crate.
bool IsMemberEligibleForCrate(const Member& member, Pellix::DateTime start);
bool IsMemberEligibleForCrate(const Member& member, const GuildResult& alliance);
/// Whether the alliance has reached a crate, and the member has a share in it and won a match this
/// week.
bool HasMemberContributed(const Member& member, const GuildResult& alliance);
/// Whether the member can open the alliance's crate now. A crate of the top tier can be opened
/// while wins still count.
bool CanMemberCollectCrate(const Member& member, const GuildResult& alliance);

/// Sorted by wins since `event_start`, then level, then role, highest first. Members who joined
/// after `event_start` come last.
RecordList<GuildMemberResult> GetSortedMemberList(RecordList<GuildMemberResult> members,
                                                  Pellix::DateTime event_start);

}  // namespace AllianceRules
}  // namespace Vantor::TarvoShared
