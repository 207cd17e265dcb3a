#pragma once

#include <cstdint>
#include <string_view>

#include "backend/results/guild_results.h"

namespace Vantor {

struct Account;
struct Backend;
struct Call;

/// What happens in an alliance, for its members to read, and what single players must hear at once.
namespace AllianceFeed {

struct Entry {
  // With what it says of the player, who is lent until it has been added.
  static Entry About(const Account& player, std::string_view type);
  static Entry About(const TarvoShared::GuildMemberResult& member, std::string_view type);

  /// Of `GuildNotificationType`.
  std::string_view Type;
  // Whom it is about.
  std::string_view Player;
  std::string_view Name;
  std::string_view Avatar = {};
  /// The request that it answers.
  int64_t Answered = 0;
  /// Who did it.
  std::string_view ByName = {};
  int32_t Role = 0;
};

/// Returns its id.
int64_t Add(Backend& backend, std::string_view alliance_id, const Entry& entry);
/// Those of the seconds after `since`, oldest first. None of the running second: another one of it
/// would be missed the next time.
TarvoShared::GuildNotificationResultList Read(Backend& backend, std::string_view alliance_id,
                                              int64_t since);

/// The player's game hears it with one of its next replies.
void Tell(Backend& backend, std::string_view player_id, const TarvoShared::GuildResult& alliance,
          std::string_view type);
/// The player's game listens from now on, until the next login.
void BeginToListen(Call& call);
/// Adds to the reply what the player has not been told yet.
void AddNews(Call& call);

}  // namespace AllianceFeed

}  // namespace Vantor
