#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "backend/args/guild_args.h"
#include "backend/client/command.h"

/// Sends the commands about alliances. Handlers must deal with the expected refusals; any other
/// refusal ends the connection after its handler has run. Throws before there is a connection.
namespace Vantor::GuildCommandUtils {

using Handler = Corvane::Tarvo::CommandCallback;

// Answered with a `GuildResult`; `SendGetPublicGuildCommand` with null if the alliance is gone.

void SendGetGuildCommand(Handler handler, bool is_blocking);
void SendGetPublicGuildCommand(std::string_view guild_id, Handler handler);
/// `info` needs no player id.
void SendCreateGuildCommand(TarvoShared::GuildInfoArgs info, Handler handler);
void SendJoinGuildCommand(std::string_view guild_id, Handler handler);

// Answered with a `GuildSearchResult`.

void SendSearchByNameOrTagCommand(std::string_view search_text, Handler handler);
void SendSearchByNameCommand(std::string_view name, Handler handler);
void SendListOpenGuildCommand(Handler handler);

/// Answered with a `GuildResult`, or null if there is no such alliance.
void SendGetGuildByTagCommand(std::string_view tag, Handler handler);
/// Answered with a `GuildMemberResult`.
void SendJoinAcceptMemberCommand(std::string_view member_id, std::string_view notification_id,
                                 Handler handler);
/// Answered with a `GuildNotificationResultList`. `since`: seconds since 1970.
void SendGetNotificationsCommand(int64_t since, Handler handler);
/// Answered with a `GuildCrateCollectResult`.
void SendCollectCrateCommand(Handler handler);
/// Answered with a `GuildChatKeyResult`.
void SendGetGuildChatKeyCommand(Handler handler);

// The backend answers these commands with only a status.

void SendEditGuildCommand(TarvoShared::GuildInfoArgs info, Handler handler);
void SendLeaveGuildCommand(Handler handler);
void SendJoinRequestGuildCommand(std::string_view guild_id, std::string_view message,
                                 Handler handler);
void SendJoinRejectMemberCommand(std::string_view member_id, std::string_view notification_id,
                                 Handler handler);
void SendEjectMemberCommand(std::string_view member_id, Handler handler);
/// `role`: the member's current role. The backend refuses with `NotInGuild` if it has changed.
void SendPromoteMemberCommand(std::string_view member_id, int32_t role, Handler handler);
void SendDemoteMemberCommand(std::string_view member_id, int32_t role, Handler handler);

}  // namespace Vantor::GuildCommandUtils
