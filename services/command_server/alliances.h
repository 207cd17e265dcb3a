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

/// Stores alliances, their members and the members' arena wins. Times are milliseconds since 1970.
namespace Alliances {

using Record = std::shared_ptr<TarvoShared::GuildResult>;
using Member = std::shared_ptr<TarvoShared::GuildMemberResult>;

/// Null if there is no alliance with this id.
Record Find(Backend& backend, std::string_view id);
/// The player's alliance; null if there is none.
Record FindOf(Backend& backend, std::string_view player_id);
/// The player's alliance or open join request, as sent at the login; null if there is neither.
std::shared_ptr<TarvoShared::GuildInfo> GetInfo(Backend& backend, std::string_view player_id);

/// Creates an alliance with the founder as its leader, and returns the new alliance's id. Uses the
/// name, description, icon, region and restrictions of `alliance`.
std::string Found(Backend& backend, const TarvoShared::GuildResult& alliance,
                  const Account& founder);
/// Adds the player to the alliance, and deletes the player's requests to join alliances. Fails with
/// `GuildIsFull` if there is no free place, or if the player has joined too many alliances
/// recently.
void Join(Backend& backend, const TarvoShared::GuildResult& alliance, const Account& player,
          TarvoShared::GuildRole role = TarvoShared::GuildRole::Member);
/// Removes the member from the alliance. If the leader leaves, the remaining member of the highest
/// rank becomes the leader. If no members remain, the alliance is deleted. `is_ejected`: also
/// deletes the member's chat messages, as for members who leave within a day.
void Leave(Backend& backend, const TarvoShared::GuildResult& alliance, const Member& member,
           bool is_ejected = false);
void SetRole(Backend& backend, const TarvoShared::GuildResult& alliance, const Member& member,
             int32_t role);

/// Removes former members from the chat. Call this after the members' departure was committed to
/// the database. If the chat service fails, the next call of this function tries again.
void RemoveFormerMembersFromChat(Backend& backend);
/// Returns the chat channels of all existing alliances.
std::vector<std::string> ListChatChannels(Backend& backend);
/// The pass with which the member can join the alliance's chat. Valid until the member leaves.
std::string GetChatPass(const Backend& backend, const TarvoShared::GuildResult& alliance,
                        const Member& member);

/// Updates the player's data that other members see, such as name and level.
void UpdateMember(Backend& backend, const Account& account);
/// Records an arena win with the current time, if the player is in an alliance.
void CountWin(Backend& backend, std::string_view player_id);

/// If there are no alliances, creates some with built-in members, so that even the first player can
/// join one.
void FoundFirst(Backend& backend);
/// Creates an alliance that anybody can join, unless there is already one with a free place.
void FoundOpen(Backend& backend);

}  // namespace Alliances

}  // namespace Vantor
