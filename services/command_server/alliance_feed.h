#pragma once

#include <cstdint>
#include <string_view>

#include "backend/results/guild_results.h"

namespace Vantor {

struct Account;
struct Backend;
struct Call;

/// The news feed of an alliance, and notifications for individual players.
namespace AllianceFeed {

struct Entry {
  // These create an entry about a player. The arguments must outlive the entry, which doesn't copy
  // their texts.
  static Entry About(const Account& player, std::string_view type);
  static Entry About(const TarvoShared::GuildMemberResult& member, std::string_view type);

  /// One of the `GuildNotificationType` constants.
  std::string_view Type;
  // The player whom the entry is about.
  std::string_view Player;
  std::string_view Name;
  std::string_view Avatar = {};
  /// If this entry is the answer to a request to join, the id of the request's entry; otherwise 0.
  int64_t Answered = 0;
  /// The name of the member who accepted, rejected or ejected the player. Empty for other entries.
  std::string_view ByName = {};
  int32_t Role = 0;
};

/// Adds an entry to the alliance's feed, and returns the entry's id.
int64_t Add(Backend& backend, std::string_view alliance_id, const Entry& entry);
/// Returns entries after `since` (in seconds since 1970), oldest first: open join requests, and the
/// latest others. Leaves out the current second, because more entries may be added to it.
TarvoShared::GuildNotificationResultList Read(Backend& backend, std::string_view alliance_id,
                                              int64_t since);

/// Stores a notification for the player, until `AddNews` adds it to a reply.
void Notify(Backend& backend, std::string_view player_id, const TarvoShared::GuildResult& alliance,
            std::string_view type);
/// Records that the player's game is ready to receive notifications. Until this is called,
/// `AddNews` does nothing. Each login requires a new call.
void BeginToListen(Call& call);
/// Adds all stored notifications for the player to the reply, and deletes them.
void AddNews(Call& call);

}  // namespace AllianceFeed

}  // namespace Vantor
