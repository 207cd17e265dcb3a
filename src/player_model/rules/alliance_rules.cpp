/*
 * Answers questions about alliances without changing them or keeping state: who may do what, which
 * texts are valid, how far the crate is filled and who may open it. Permissions combine two tests,
 * a minimum role and a strict comparison of two roles, where a larger number is a higher role. The
 * crate's questions build on each other: collecting requires a contribution, which in turn
 * requires early membership, a win in the current period and a reached tier.
 */
#include "player_model/rules/alliance_rules.h"

#include <algorithm>
#include <limits>
#include <tuple>

#include "content/content_database.h"
#include "content/schema/live_sheets.h"
#include "platform/text/text.h"
#include "player_model/context/shared_context.h"
#include "player_model/model/guild_info.h"
#include "player_model/rules/name_rules.h"

namespace Vantor::TarvoShared::AllianceRules {

using Pellix::Row;
using Pellix::Text;

Member GetMemberFromAlliance(const std::shared_ptr<GuildResult>& alliance,
                             std::string_view player_id) {
  if (!alliance) return nullptr;
  // A missing list becomes an empty view, so the loop ends at once. Null entries in the list are
  // skipped.
  for (const Member& member : View(alliance->Members)) {
    if (member && member->PlayerId == player_id) return member;
  }
  return nullptr;
}

Enrollment GetParamsBasedOnType(AllianceEnrollmentType type) {
  // `Closed` gives locked and open, `Open` only open, and `Request` neither.
  return {.IsLocked = type == AllianceEnrollmentType::Closed,
          .IsOpen = type != AllianceEnrollmentType::Request};
}

AllianceEnrollmentType GetTypeBasedOnParams(bool is_locked, bool is_open) {
  // The lock decides first, so `is_open` has no meaning for a closed alliance.
  if (is_locked) return AllianceEnrollmentType::Closed;
  return is_open ? AllianceEnrollmentType::Open : AllianceEnrollmentType::Request;
}

static bool HasRole(const Member& member, GuildRole role) {
  // Higher roles include the rights of the lower ones.
  return member && member->Role >= static_cast<int32_t>(role);
}

bool IsHigherRole(const Member& acting, const Member& other) {
  // Equal roles don't suffice: an officer can't eject another officer, nor can members act on
  // themselves.
  return acting && other && acting->Role > other->Role;
}

bool CanMemberEditInfo(const Member& member) { return HasRole(member, GuildRole::General); }

bool CanMemberAcceptOtherMembers(const Member& member) {
  return HasRole(member, GuildRole::Officer);
}

bool CanMemberEjectOtherMember(const Member& acting, const Member& other) {
  return HasRole(acting, GuildRole::Officer) && IsHigherRole(acting, other);
}

bool CanMemberChangeOtherMemberRole(const Member& acting, const Member& other) {
  return HasRole(acting, GuildRole::General) && IsHigherRole(acting, other);
}

bool CanMemberDemoteOtherMember(const Member& acting, const Member& other) {
  // `Officer` is the lowest role from which a member can be demoted.
  return HasRole(other, GuildRole::Officer) && CanMemberChangeOtherMemberRole(acting, other);
}

bool IsAllianceNameValid(std::string_view name) {
  const auto length = static_cast<int64_t>(Text::Utf16Length(name));
  if (length < GuildValidationParams::GUILD_NAME_LENGTH_MIN ||
      length > GuildValidationParams::GUILD_NAME_LENGTH_MAX || !MetadataUtils::IsLegible(name)) {
    return false;
  }
  while (!name.empty()) {
    // Takes the character off the front of the view, which is what ends the loop. The view is a
    // copy, so the caller's stays whole.
    const char32_t symbol = Text::TakeCharacter(name);
    if (symbol == '/' || symbol == '\\' || Text::IsWhiteSpace(symbol)) return false;
  }
  return true;
}

bool IsAllianceDescriptionValid(std::string_view description) {
  // Unlike a name, a description is not tested here for a minimum length, white space or slashes.
  return Text::Utf16Length(description) <= GuildValidationParams::GUILD_DESCRIPTION_LENGTH_MAX &&
         MetadataUtils::IsLegible(description);
}

CrateTier GetCrateTier(int32_t wins) {
  CrateTier tier;
  // One pass finds both tiers, in whatever order the rows come. With tiers at 10, 25 and 50 wins,
  // 30 wins give the tier at 25 as reached and the one at 50 as next.
  for (const Row& row : GetContent().GetRows(SheetId::AllianceCrates)) {
    const int32_t required = row.GetInt(AllianceCratesColumnId::WinRequired);
    const int32_t level = row.GetInt(AllianceCratesColumnId::CrateLevel);
    // Taken from every row, reached or not, since `IsTop` compares with it.
    tier.TopLevel = std::max(tier.TopLevel, level);
    if (required > wins) {
      // Keeps the nearest tier out of reach; of equal ones, the first row.
      if (!tier.NextUid.empty() && required >= tier.NextWinsRequired) continue;
      tier.NextUid = row.GetUid();
      tier.NextWinsRequired = required;
    } else if (required > tier.WinsRequired) {
      tier.Uid = row.GetUid();
      tier.WinsRequired = required;
      tier.Level = level;
    }
  }
  return tier;
}

std::string_view GetCrateRewardUid(std::string_view crate_uid, int32_t player_level) {
  std::string_view best;
  int32_t best_level = std::numeric_limits<int32_t>::max();
  for (const std::string_view uid :
       GetContent().GetStringArray(crate_uid, AllianceCratesColumnId::Rewards)) {
    const int32_t level = GetContent().GetInt(uid, AllianceRewardsColumnId::Level);
    // Finds the lowest reward level that is not below the player's. With rewards for levels 10, 20
    // and 30, a player of level 12 gets the one for 20, and a player of level 35 gets none.
    if (level < player_level || (!best.empty() && level >= best_level)) continue;
    best = uid;
    best_level = level;
  }
  return best;
}

bool IsMemberEligibleForCrate(const Member& member, Pellix::DateTime start) {
  // Joining at the very moment of the start is too late.
  return member && member->JoinDate < start;
}

bool IsMemberEligibleForCrate(const Member& member, const GuildResult& alliance) {
  return IsMemberEligibleForCrate(member, alliance.WinAccumulationStartDate);
}

bool HasMemberContributed(const Member& member, const GuildResult& alliance) {
  // Eligibility comes first because it also rules out a null member. `Wins` alone isn't enough: it
  // counts only if the last win falls in the current period.
  return IsMemberEligibleForCrate(member, alliance) && member->Wins >= 1 &&
         member->LastWin >= alliance.WinAccumulationStartDate &&
         GetCrateTier(alliance.TotalWins).Level >= 1;
}

bool CanMemberCollectCrate(const Member& member, const GuildResult& alliance) {
  return HasMemberContributed(member, alliance) &&
         member->LastCrateCollection < alliance.WinAccumulationStartDate &&
         (!alliance.AccumulatingWins || GetCrateTier(alliance.TotalWins).IsTop());
}

RecordList<GuildMemberResult> GetSortedMemberList(RecordList<GuildMemberResult> members,
                                                  Pellix::DateTime event_start) {
  const auto get_rank = [&](const Member& member) {
    const int32_t wins = member->LastWin >= event_start ? member->Wins : 0;
    // The -1 places members who joined too late below eligible ones without a win.
    return std::tuple(IsMemberEligibleForCrate(member, event_start) ? wins : -1,
                      member->PlayerLevel, member->Role);
  };
  // Must precede the sort, since `get_rank` dereferences each member.
  std::erase(members, nullptr);
  // Members of equal rank keep the order in which they came.
  std::stable_sort(members.begin(), members.end(),
                   [&](const Member& a, const Member& b) { return get_rank(a) > get_rank(b); });
  return members;
}

}  // namespace Vantor::TarvoShared::AllianceRules
