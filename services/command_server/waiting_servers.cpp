#include "services/command_server/waiting_servers.h"

#include <algorithm>
#include <utility>

#include "match/relay/battle_server_proof.h"

namespace Vantor {

void WaitingServers::Set(const std::string& room, bool is_there) {
  // Only the rooms of manually started servers have this prefix. All other servers belong to
  // existing matches.
  if (!room.starts_with(ROOM_BY_HAND)) return;
  const std::lock_guard lock(mutex_);
  if (is_there) {
    rooms_.try_emplace(room);
  } else {
    rooms_.erase(room);
  }
}

std::string WaitingServers::Take(int max_seconds) {
  const std::lock_guard lock(mutex_);
  const auto room = std::ranges::find_if(rooms_, [&](const auto& entry) {
    return entry.second.GetMilliseconds() < max_seconds * 1000;
  });
  return room == rooms_.end() ? "" : std::move(rooms_.extract(room).key());
}

}  // namespace Vantor
