#pragma once

#include <cstdint>
#include <string_view>

#include "backend/results/guild_results.h"

namespace Vantor {

struct Account;
struct Backend;
struct Call;

/// The history of an alliance, for its members, and notifications that single players get at once.
namespace AllianceFeed {

struct Entry {
  // Sets the player's fields. They point into `player`, which must outlive the entry.
  static Entry About(const Account& player, std::string_view type);
  static Entry About(const TarvoShared::GuildMemberResult& member, std::string_view type);

  /// Of `GuildNotificationType`.
  std::string_view Type;
  // The player that it is about.
  std::string_view Player;
  std::string_view Name;
  std::string_view Avatar = {};
  /// The request that it answers.
  int64_t Answered = 0;
  /// The player who did it.
  std::string_view ByName = {};
  int32_t Role = 0;
};

/// Returns its id.
int64_t Add(Backend& backend, std::string_view alliance_id, const Entry& entry);
/// Those of the seconds after `since`, oldest first. None of the running second: another one of it
/// would be missed the next time.
TarvoShared::GuildNotificationResultList Read(Backend& backend, std::string_view alliance_id,
                                              int64_t since);

/// Notifies the player's game with one of its next replies.
void Tell(Backend& backend, std::string_view player_id, const TarvoShared::GuildResult& alliance,
          std::string_view type);
/// From now on the player's game can be notified, until the next login.
void BeginToListen(Call& call);
/// Adds the notifications that the player has not got yet to the reply.
void AddNews(Call& call);

}  // namespace AllianceFeed

}  // namespace Vantor
