#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "backend/results/guild_results.h"
#include "player_model/model/guild_info.h"

namespace Vantor {

struct Account;
struct Backend;

/// Alliances, with their members and victories. Times are milliseconds since 1970.
namespace Alliances {

using Record = std::shared_ptr<TarvoShared::GuildResult>;
using Member = std::shared_ptr<TarvoShared::GuildMemberResult>;

/// Null if there is none of this id.
Record Find(Backend& backend, std::string_view id);
/// Null for a player without one.
Record FindOf(Backend& backend, std::string_view player_id);
/// The player's alliance, as part of the login's result.
std::shared_ptr<TarvoShared::GuildInfo> GetInfo(Backend& backend, std::string_view player_id);

/// All fields but the members must be set. Returns its id.
std::string Found(Backend& backend, const TarvoShared::GuildResult& alliance,
                  const Account& founder);
/// The player stops waiting for answers of others. Throws `GuildIsFull`.
void Join(Backend& backend, const TarvoShared::GuildResult& alliance, const Account& player,
          TarvoShared::GuildRole role = TarvoShared::GuildRole::Member);
/// If the leader leaves, the remaining member of the highest rank replaces him. Without members the
/// alliance is deleted.
void Leave(Backend& backend, const TarvoShared::GuildResult& alliance, const Member& member);
void SetRole(Backend& backend, const TarvoShared::GuildResult& alliance, const Member& member,
             int32_t role);

/// Removes members who have left from the chat, once that is stored. Failures are retried.
void TellChat(Backend& backend);
/// The channels of all existing alliances.
std::vector<std::string> ListChatChannels(Backend& backend);
/// Valid until the member leaves.
std::string GetChatPass(const Backend& backend, const TarvoShared::GuildResult& alliance,
                        const Member& member);

/// Keeps what others see of a member.
void UpdateMember(Backend& backend, const Account& account);
/// Counts a match that the player has just won.
void CountWin(Backend& backend, std::string_view player_id);

/// If there is none, founds one of each kind, so that the first player does not sail alone.
void FoundFirst(Backend& backend);
/// Founds one that anybody can join, if all others are full or closed.
void FoundOpen(Backend& backend);

}  // namespace Alliances

}  // namespace Vantor
