#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "backend/results/guild_results.h"
#include "platform/text/date_time.h"

namespace Vantor::TarvoShared {

PELLIX_ENUM(AllianceEnrollmentType, Open, Request, Closed);

/// What alliances allow, alike on both sides. No member (null) may do nothing.
namespace AllianceRules {

using Member = std::shared_ptr<GuildMemberResult>;

/// Null if the player is none of its members, or there is no alliance.
Member GetMemberFromAlliance(const std::shared_ptr<GuildResult>& alliance,
                             std::string_view player_id);

// How the backend writes an `AllianceEnrollmentType`.

struct Enrollment {
  bool IsLocked = false;
  bool IsOpen = false;
};
Enrollment GetParamsBasedOnType(AllianceEnrollmentType type);
AllianceEnrollmentType GetTypeBasedOnParams(bool is_locked, bool is_open);

// Who may do what to whom.

bool IsHigherRole(const Member& acting, const Member& other);
bool CanMemberEditInfo(const Member& member);
/// Or turn them away.
bool CanMemberAcceptOtherMembers(const Member& member);
bool CanMemberEjectOtherMember(const Member& acting, const Member& other);
bool CanMemberChangeOtherMemberRole(const Member& acting, const Member& other);
/// Also false for somebody who has no rank to lose.
bool CanMemberDemoteOtherMember(const Member& acting, const Member& other);

// What players may write. Lengths count 16-bit units.

/// Of the right length, without white space, slashes and characters that cannot be seen.
bool IsAllianceNameValid(std::string_view name);
bool IsAllianceDescriptionValid(std::string_view description);

// The crate that an alliance fills each week.

/// What a number of wins has earned, and what comes next.
struct CrateTier {
  /// A row of `AllianceCrates`; empty below the first.
  std::string_view Uid;
  int32_t Level = 0;
  int32_t WinsRequired = 0;
  /// Empty beyond the last.
  std::string_view NextUid;
  int32_t NextWinsRequired = 0;
  int32_t TopLevel = 0;

  bool IsTop() const { return Level > 0 && Level == TopLevel; }
};
CrateTier GetCrateTier(int32_t wins);

/// The row of `AllianceRewards` for a player of this level; empty if there is none.
std::string_view GetCrateRewardUid(std::string_view crate_uid, int32_t player_level);

/// Only who was a member when the week began has a share in its crate.
bool IsMemberEligibleForCrate(const Member& member, Pellix::DateTime start);
bool IsMemberEligibleForCrate(const Member& member, const GuildResult& alliance);
/// Whether the member has a share, and has won something for it.
bool HasMemberContributed(const Member& member, const GuildResult& alliance);
/// Whether the member can open the alliance's crate now. The best one need not wait for the end of
/// the week.
bool CanMemberCollectCrate(const Member& member, const GuildResult& alliance);

/// By the wins of the week, level and role. Those without a share come last.
RecordList<GuildMemberResult> GetSortedMemberList(RecordList<GuildMemberResult> members,
                                                  Pellix::DateTime event_start);

}  // namespace AllianceRules
}  // namespace Vantor::TarvoShared
