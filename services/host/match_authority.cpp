#include "services/host/match_authority.h"

#include "network/relay/battle_server_proof.h"
#include "services/command_server/backend.h"
#include "services/command_server/command_server.h"
#include "services/command_server/matches.h"

namespace Vantor {

bool MatchAuthority::IsBattleServer(const std::string& room, std::string_view proof) const {
  return !room.empty() &&
         Keys::AreEqual(proof, GetBattleServerProof(backend_.Keys.GetSharedSecret(), room));
}

bool MatchAuthority::IsPlayer(const std::string& player_id, std::string_view token) const {
  return Keys::AreEqual(token, backend_.Keys.GetBattleToken(player_id));
}

std::future<bool> MatchAuthority::IsExpected(const std::string& room,
                                             const std::string& player_id) {
  // A command may be running.
  return std::async(std::launch::async, [this, room, player_id] {
    return commands_.Run([&] { return Matches::IsExpected(backend_, room, player_id); });
  });
}

void MatchAuthority::OnServer(const std::string& room, bool is_there) {
  backend_.WaitingServers.Set(room, is_there);
}

void MatchAuthority::WriteLog(const std::string& line) { backend_.WriteLog(line); }

}  // namespace Vantor
