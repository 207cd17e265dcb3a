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

/// Players who sail together: who they are, and what they have won. Times are milliseconds since
/// 1970.
namespace Alliances {

using Record = std::shared_ptr<TarvoShared::GuildResult>;
using Member = std::shared_ptr<TarvoShared::GuildMemberResult>;

/// Null if there is none of this id.
Record Find(Backend& backend, std::string_view id);
/// Null for a player without one.
Record FindOf(Backend& backend, std::string_view player_id);
/// As the login tells it.
std::shared_ptr<TarvoShared::GuildInfo> GetInfo(Backend& backend, std::string_view player_id);

/// All fields but the members must be set. Returns its id.
std::string Found(Backend& backend, const TarvoShared::GuildResult& alliance,
                  const Account& founder);
/// The player stops waiting for answers of others. Throws `GuildIsFull`.
void Join(Backend& backend, const TarvoShared::GuildResult& alliance, const Account& player,
          TarvoShared::GuildRole role = TarvoShared::GuildRole::Member);
/// The highest of those who stay follows a leader. Without any the alliance ends.
void Leave(Backend& backend, const TarvoShared::GuildResult& alliance, const Member& member);
void SetRole(Backend& backend, const TarvoShared::GuildResult& alliance, const Member& member,
             int32_t role);

/// Shuts those out of the chat who have left, once that is stored. What fails is tried again.
void TellChat(Backend& backend);
/// Of all alliances that there are.
std::vector<std::string> ListChatChannels(Backend& backend);
/// Valid until the member leaves.
std::string GetChatPass(const Backend& backend, const TarvoShared::GuildResult& alliance,
                        const Member& member);

/// Keeps what others see of a member.
void UpdateMember(Backend& backend, const Account& account);
/// For a match that the player has won now.
void CountWin(Backend& backend, std::string_view player_id);

/// If there is none, founds one of each kind, so that the first player does not sail alone.
void FoundFirst(Backend& backend);
/// Founds one that anybody can join, if all others are full or closed.
void FoundOpen(Backend& backend);

}  // namespace Alliances

}  // namespace Vantor
