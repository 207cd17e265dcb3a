#include <algorithm>

#include "content/configs/settings.h"
#include "content/lang.h"
#include "content/string_id.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "game/notice.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/alliance/guild_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/game_status.h"
#include "player_model/model/guild_info.h"
#include "player_model/rules/resource_rules.h"

namespace Vantor {

using namespace TarvoShared;

namespace {

/// The message for a refusal, and whether to reload the alliance because the client's data was
/// outdated.
struct Refusal {
  GameStatus Status;
  const char* Text;
  bool ShouldRefresh = false;
};

constexpr Refusal kRefusals[] = {
    {GameStatus::GuildInvalidName, StringId::ALLIANCE_ERROR_NAME},
    {GameStatus::GuildInvalidDescription, StringId::ALLIANCE_ERROR_DESCRIPTION},
    {GameStatus::AlreadyInAGuild, StringId::ALLIANCE_ERROR_ALREADY_IN_ALLIANCE, true},
    {GameStatus::GuildIsFull, StringId::ALLIANCE_ERROR_ALLIANCE_FULL},
    {GameStatus::NotInGuild, nullptr, true},
    {GameStatus::NotEnoughGuildRank, StringId::ALLIANCE_ERROR_NOT_ENOUGH_RANK, true},
    {GameStatus::GuildNotFound, StringId::ALLIANCE_ERROR_NOT_FOUND},
    {GameStatus::GuildIsOpenEnrollment, StringId::ALLIANCE_ERROR_WRONG_ENROLLMENT},
    {GameStatus::GuildIsNotOpenEnrollment, StringId::ALLIANCE_ERROR_WRONG_ENROLLMENT},
    {GameStatus::GuildScoreRequirementNotMet, StringId::ALLIANCE_ERROR_LEVEL_REQUIREMENTS},
    {GameStatus::AlreadyNormalGuildMember, nullptr, true},
    {GameStatus::GuildCrateCannotBeClaimed, nullptr, true},
};

GuildInfoArgs ToArgs(const AllianceInfo& info) {
  const auto [is_locked, is_open] = AllianceUtils::GetParamsBasedOnType(info.Type);
  GuildInfoArgs args;
  args.Name = info.Name;
  args.Description = info.Description;
  args.Icon = info.Icon;
  args.OpenEnrollment = is_open;
  args.LockedEnrollment = is_locked;
  args.MinLevelAtEnrollment = info.MinPlayerLevel;
  return args;
}

void SendMemberEvent(EventId id, AllianceManager::Member member) {
  SendClientEvent(id, Boxed(std::move(member)));
}

}  // namespace

bool AllianceManager::CheckForErrors(const Reply& reply, AllianceCommandType type,
                                     std::string_view alliance_id) {
  const auto status = static_cast<GameStatus>(reply.GetStatus());
  if (status == GameStatus::Ok) return false;
  const auto* refusal = std::ranges::find(kRefusals, status, &Refusal::Status);
  if (refusal == std::end(kRefusals)) {
    Debug::LogErrorFormat("Alliance error: {0}", EnumTable<GameStatus>::GetName(status));
    return true;
  }
  const char* text = refusal->Text;
  bool should_refresh = refusal->ShouldRefresh;
  if (status == GameStatus::AlreadyInAGuild && type == AllianceCommandType::Accept) {
    text = StringId::ALLIANCE_ERROR_OTHER_ALREADY_IN_ALLIANCE;
    should_refresh = false;
  } else if (status == GameStatus::NotInGuild && !alliance_id.empty()) {
    text = StringId::ALLIANCE_ERROR_NOT_IN_ALLIANCE;
    should_refresh = false;
  }
  if (text) ShowNotice(Service::GetLang().Get(text));
  if (should_refresh) UpdateAllianceDataBlocking();
  if (status == GameStatus::GuildIsFull) {
    SendClientEvent(EventId::AllianceFullNotified, Boxed(std::string(alliance_id)));
  }
  return true;
}

Corvane::Tarvo::CommandCallback AllianceManager::OnSuccess(AllianceCommandType type,
                                                           std::string alliance_id,
                                                           std::function<void(Reply&)> act) {
  return lifetime_.Bind(
      [this, type, id = std::move(alliance_id), act = std::move(act)](Reply& reply) {
        if (!CheckForErrors(reply, type, id) && act) act(reply);
      });
}

Corvane::Tarvo::CommandCallback AllianceManager::OnMemberChanged(
    AllianceCommandType type, const std::string& member_id,
    std::function<void(const Member&)> act) {
  return OnSuccess(type, [this, member_id, act = std::move(act)](Reply&) {
    if (const Member member = FindMember(member_id)) {
      act(member);
    } else {
      UpdateAllianceData();
    }
  });
}

// Founding, joining and leaving

void AllianceManager::CreateAlliance(const AllianceInfo& info,
                                     std::function<void()> on_too_expensive) {
  GuildInfoArgs args = ToArgs(info);
  args.Region = Settings::GetInstance().RelaySelectedRegion;
  const auto on_reply = OnSuccess(AllianceCommandType::Create, [this](Reply& reply) {
    DeductResource(*PlayerMetaUtils::GetPlayer(), AllianceUtils::GetCreateCurrency(),
                   AllianceUtils::GetCreateCost());
    PlayerMetaUtils::FlushEvents();
    Replace(reply.Consume<GuildResult>());
    SendClientEvent(EventId::AllianceCreated);
  });
  GuildCommandUtils::SendCreateGuildCommand(
      std::move(args),
      lifetime_.Bind([on_reply, on_too_expensive = std::move(on_too_expensive)](Reply& reply) {
        const bool lacks_money =
            reply.GetStatus() == static_cast<int32_t>(GameStatus::NotEnoughResources);
        if (lacks_money && on_too_expensive) return on_too_expensive();
        on_reply(reply);
      }));
}

void AllianceManager::EditAlliance(const AllianceInfo& info) {
  if (!AllianceUtils::CanMemberEditInfo(current_member_)) return;
  const GuildInfoArgs args = ToArgs(info);
  GuildCommandUtils::SendEditGuildCommand(
      args, OnSuccess(AllianceCommandType::Edit, [this, args](Reply&) {
        if (!alliance_) return;
        alliance_->Name = args.Name;
        alliance_->Description = args.Description;
        alliance_->Icon = args.Icon;
        alliance_->MembershipRestrictions =
            std::make_shared<GuildMembershipRestrictionsResult>(GuildMembershipRestrictionsResult{
                args.OpenEnrollment, args.LockedEnrollment, args.MinLevelAtEnrollment});
        SendClientEvent(EventId::AllianceEdited);
      }));
}

void AllianceManager::LeaveAlliance() {
  departures_++;
  Replace(nullptr);
  GuildCommandUtils::SendLeaveGuildCommand({});
  SendClientEvent(EventId::AllianceLeft);
}

void AllianceManager::JoinAlliance(std::string_view alliance_id) {
  const auto on_joined = [this](Reply& reply) {
    Replace(reply.Consume<GuildResult>());
    SendClientEvent(EventId::AllianceJoined);
  };
  GuildCommandUtils::SendJoinGuildCommand(
      alliance_id, OnSuccess(AllianceCommandType::Join, std::string(alliance_id), on_joined));
}

void AllianceManager::RequestJoinAlliance(std::string_view alliance_id) {
  if (CanRequestToJoin(alliance_id)) requested_alliance_ids_.emplace_back(alliance_id);
  const auto on_reply = [this, id = std::string(alliance_id)](Reply& reply) {
    if (!CheckForErrors(reply, AllianceCommandType::Request, id)) {
      return SendClientEvent(EventId::AllianceJoinRequestSent);
    }
    std::erase(requested_alliance_ids_, id);
    SendClientEvent(EventId::AllianceMemberRejected);
  };
  GuildCommandUtils::SendJoinRequestGuildCommand(alliance_id, "", lifetime_.Bind(on_reply));
}

bool AllianceManager::CanRequestToJoin(std::string_view alliance_id) const {
  return std::ranges::count(requested_alliance_ids_, alliance_id) == 0;
}

// Members

void AllianceManager::PromoteMember(const Member& member) {
  if (!AllianceUtils::CanMemberChangeOtherMemberRole(current_member_, member)) return;
  const auto on_promoted = [this](const Member& promoted) {
    promoted->Role++;
    SendMemberEvent(EventId::AllianceMemberPromoted, promoted);
    // Promoting a member to leader demotes the player.
    if (promoted->Role == static_cast<int32_t>(GuildRole::Leader)) UpdateAllianceData();
  };
  GuildCommandUtils::SendPromoteMemberCommand(
      View(member->PlayerId), member->Role,
      OnMemberChanged(AllianceCommandType::Promote, *member->PlayerId, on_promoted));
}

void AllianceManager::DemoteMember(const Member& member) {
  if (!AllianceUtils::CanMemberChangeOtherMemberRole(current_member_, member)) return;
  const auto on_demoted = [](const Member& demoted) {
    demoted->Role--;
    SendMemberEvent(EventId::AllianceMemberDemoted, demoted);
  };
  GuildCommandUtils::SendDemoteMemberCommand(
      View(member->PlayerId), member->Role,
      OnMemberChanged(AllianceCommandType::Demote, *member->PlayerId, on_demoted));
}

void AllianceManager::EjectMember(const Member& member) {
  if (!AllianceUtils::CanMemberEjectOtherMember(current_member_, member)) return;
  const auto on_ejected = [this](const Member& ejected) {
    std::erase(*alliance_->Members, ejected);
    alliance_->MemberCount--;
    SendClientEvent(EventId::AllianceMemberEjected, Boxed(*ejected->PlayerId));
  };
  GuildCommandUtils::SendEjectMemberCommand(
      View(member->PlayerId),
      OnMemberChanged(AllianceCommandType::Eject, *member->PlayerId, on_ejected));
}

void AllianceManager::AcceptRequest(std::string_view player_id, std::string_view notification_id) {
  if (!AllianceUtils::CanMemberAcceptOtherMembers(current_member_)) return;
  const auto on_reply = [this, alliance_id = *alliance_->Id,
                         message_id = std::string(notification_id)](Reply& reply) {
    const bool is_refused = CheckForErrors(reply, AllianceCommandType::Accept, alliance_id);
    // A full alliance can accept the request later.
    if (reply.GetStatus() != static_cast<int32_t>(GameStatus::GuildIsFull)) {
      SendClientEvent(EventId::AllianceMessageRemove, Boxed(message_id));
    }
    if (is_refused) return;
    const Member member = reply.Consume<GuildMemberResult>();
    if (!alliance_ || !alliance_->Members || !member) return UpdateAllianceData();
    // A refresh may already have added the new member.
    if (!FindMember(View(member->PlayerId))) {
      alliance_->Members->push_back(member);
      alliance_->MemberCount++;
    }
    SendMemberEvent(EventId::AllianceMemberAccepted, member);
  };
  GuildCommandUtils::SendJoinAcceptMemberCommand(player_id, notification_id,
                                                 lifetime_.Bind(on_reply));
}

void AllianceManager::RejectRequest(std::string_view player_id, std::string_view notification_id) {
  if (!AllianceUtils::CanMemberAcceptOtherMembers(current_member_)) return;
  const auto on_rejected = [message_id = std::string(notification_id)](Reply&) {
    SendClientEvent(EventId::AllianceMessageRemove, Boxed(message_id));
  };
  GuildCommandUtils::SendJoinRejectMemberCommand(
      player_id, notification_id, OnSuccess(AllianceCommandType::Reject, {}, on_rejected));
}

// The crate

void AllianceManager::CollectCrate(CrateCallback on_crate_collected) {
  const auto on_collected = [this, tell = std::move(on_crate_collected)](Reply& reply) {
    const auto crate = reply.Consume<GuildCrateCollectResult>();
    if (!crate) return;
    PlayerMetaUtils::CollectLoot(crate->Rewards.value_or(RecordList<Loot>()));
    PlayerMetaUtils::SendTrackAnyCrateOperationEvent(1);
    if (current_member_) {
      current_member_->LastCrateCollection =
          DateTime::FromUnixMilliseconds(PlayerMetaUtils::GetTime());
    } else {
      UpdateAllianceData();
    }
    if (tell) tell(*crate);
  };
  GuildCommandUtils::SendCollectCrateCommand(
      OnSuccess(AllianceCommandType::CollectCrate, on_collected));
}

}  // namespace Vantor
