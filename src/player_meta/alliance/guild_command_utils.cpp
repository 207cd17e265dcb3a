/*
 * Turns each action about alliances into one backend command. The public functions fill in the
 * arguments and pass them to the local `Send` with the command's suffix, the handler, whether
 * input is blocked, and the refusals that the handler copes with. `Send` packs these for
 * `PlayerCommandUtils::Send`; nothing is kept here between calls. When a handler learns to deal
 * with another refusal, its status has to be added to the list here, or the connection still ends.
 */
#include "player_meta/alliance/guild_command_utils.h"

#include <initializer_list>

#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/game_status.h"

namespace Vantor::GuildCommandUtils {

using namespace TarvoShared;
using enum GameStatus;

namespace {

// `Blocked` is for actions whose outcome the player waits for, `Free` for searches and for what
// the game fetches in the background.
enum class Input { Free, Blocked };

// `suffix` lacks the leading "guild.": "join.reject" stands for the command "guild.join.reject".
// If `expected` is left empty, every refusal ends the connection.
void Send(std::string_view suffix, Corvane::Tarvo::AnyRecord args, Handler handler, Input input,
          std::initializer_list<GameStatus> expected = {}) {
  PlayerMetaUtils::UpdateTime();
  Corvane::Tarvo::Statuses statuses;
  for (const GameStatus status : expected) statuses.insert(static_cast<int32_t>(status));
  PlayerCommandUtils::Send({.Suffix = suffix,
                            .Args = std::move(args),
                            .OnReply = std::move(handler),
                            .IsBlocking = input == Input::Blocked,
                            .Expected = std::move(statuses),
                            .IsAboutGuild = true});
}

/// Arguments whose text `field` is `value`.
template <class Args>
Args With(OptionalText Args::*field, std::string_view value) {
  // The type of the record follows from the field: `&GuildTagArgs::Tag` gives a `GuildTagArgs`.
  // The field must be declared in that record itself, since a pointer to an inherited one would
  // yield the base type.
  Args args;
  args.*field = value;
  return args;
}

GuildRoleArgs WithRole(std::string_view member_id, int32_t role) {
  GuildRoleArgs args;
  args.MemberId = member_id;
  args.Role = role;
  return args;
}

// The notification's id tells the backend which request is being answered.
GuildJoinRequestActionArgs Answer(std::string_view member_id, std::string_view notification_id) {
  GuildJoinRequestActionArgs args;
  args.MemberId = member_id;
  args.RespondingToId = notification_id;
  return args;
}

}  // namespace

// `NotInGuild` is expected because the player may have been ejected since the last fetch.
void SendGetGuildCommand(Handler handler, bool is_blocking) {
  Send("get", PlayerIdArgs(), std::move(handler), is_blocking ? Input::Blocked : Input::Free,
       {NotInGuild});
}

// An alliance that is gone is no refusal here but a null result, so no status is listed.
void SendGetPublicGuildCommand(std::string_view guild_id, Handler handler) {
  Send("get.public", With(&GuildIdArgs::GuildId, guild_id), std::move(handler), Input::Blocked);
}

void SendCreateGuildCommand(GuildInfoArgs info, Handler handler) {
  Send("create", std::move(info), std::move(handler), Input::Blocked,
       {AlreadyInAGuild, GuildInvalidName, GuildInvalidDescription, NotEnoughResources,
        GuildIsFull});
}

void SendEditGuildCommand(GuildInfoArgs info, Handler handler) {
  Send("edit", std::move(info), std::move(handler), Input::Blocked,
       {NotInGuild, NotEnoughGuildRank, GuildInvalidName, GuildInvalidDescription});
}

void SendLeaveGuildCommand(Handler handler) {
  Send("leave", PlayerIdArgs(), std::move(handler), Input::Blocked, {NotInGuild});
}

// The alliance may have filled up or changed its conditions since the player saw it, so these
// refusals are ordinary.
void SendJoinGuildCommand(std::string_view guild_id, Handler handler) {
  Send("join", With(&GuildIdArgs::GuildId, guild_id), std::move(handler), Input::Blocked,
       {AlreadyInAGuild, GuildNotFound, GuildIsNotOpenEnrollment, GuildScoreRequirementNotMet,
        GuildIsFull});
}

void SendJoinRequestGuildCommand(std::string_view guild_id, std::string_view message,
                                 Handler handler) {
  auto args = With(&GuildJoinRequestArgs::GuildId, guild_id);
  // An empty message is left out of the arguments instead of being sent as an empty text.
  if (!message.empty()) args.Message = message;
  Send("join.request", std::move(args), std::move(handler), Input::Blocked,
       {GuildNotFound, GuildIsOpenEnrollment, GuildIsFull, GuildScoreRequirementNotMet});
}

// Unlike a rejection, this adds a member, so it can also fail because the alliance is full or the
// player has meanwhile joined one.
void SendJoinAcceptMemberCommand(std::string_view member_id, std::string_view notification_id,
                                 Handler handler) {
  Send("join.accept", Answer(member_id, notification_id), std::move(handler), Input::Blocked,
       {NotInGuild, NotEnoughGuildRank, GuildIsFull, AlreadyInAGuild});
}

void SendJoinRejectMemberCommand(std::string_view member_id, std::string_view notification_id,
                                 Handler handler) {
  Send("join.reject", Answer(member_id, notification_id), std::move(handler), Input::Blocked,
       {NotInGuild, NotEnoughGuildRank});
}

void SendEjectMemberCommand(std::string_view member_id, Handler handler) {
  Send("eject", With(&GuildMemberArgs::MemberId, member_id), std::move(handler), Input::Blocked,
       {CannotEjectSelfFromGuild, NotInGuild, NotEnoughGuildRank});
}

// Sending the role that the client knows prevents a double promotion: if it sends 1 but the member
// already has 2, the backend refuses.
void SendPromoteMemberCommand(std::string_view member_id, int32_t role, Handler handler) {
  Send("promote", WithRole(member_id, role), std::move(handler), Input::Blocked,
       {NotInGuild, NotEnoughGuildRank});
}

// Here too `role` is the present one, not the one wanted. A member of the lowest rank is refused
// with `AlreadyNormalGuildMember`.
void SendDemoteMemberCommand(std::string_view member_id, int32_t role, Handler handler) {
  Send("demote", WithRole(member_id, role), std::move(handler), Input::Blocked,
       {NotInGuild, NotEnoughGuildRank, AlreadyNormalGuildMember});
}

// Input stays free, so the player can start another search before this one is answered.
void SendSearchByNameOrTagCommand(std::string_view search_text, Handler handler) {
  Send("search.byNameOrTag", With(&GuildSearchArgs::SearchTerm, search_text), std::move(handler),
       Input::Free);
}

void SendSearchByNameCommand(std::string_view name, Handler handler) {
  Send("search.byName", With(&GuildSearchArgs::SearchTerm, name), std::move(handler), Input::Free);
}

void SendGetGuildByTagCommand(std::string_view tag, Handler handler) {
  Send("get.public.byTag", With(&GuildTagArgs::Tag, tag), std::move(handler), Input::Free);
}

void SendListOpenGuildCommand(Handler handler) {
  Send("list.open", PlayerIdArgs(), std::move(handler), Input::Free);
}

// `since` is in seconds, while `AllianceMsg::TimeStamp` is in milliseconds: a message at 5000
// corresponds to 5 here.
void SendGetNotificationsCommand(int64_t since, Handler handler) {
  GuildNotificationArgs args;
  args.Since = since;
  Send("notifications.get", std::move(args), std::move(handler), Input::Free, {NotInGuild});
}

void SendCollectCrateCommand(Handler handler) {
  Send("crate.collect", PlayerIdArgs(), std::move(handler), Input::Blocked,
       {NotInGuild, GuildCrateCannotBeClaimed});
}

// Runs in the background when messaging starts. `NotInGuild` is expected, and the message
// controller then simply starts no chat.
void SendGetGuildChatKeyCommand(Handler handler) {
  Send("get.chatKey", PlayerIdArgs(), std::move(handler), Input::Free, {NotInGuild});
}

}  // namespace Vantor::GuildCommandUtils
