/*
 * Answers the relay's questions about who may enter, and passes on who has come or gone. Proofs
 * and tokens are checked directly on the caller's thread, whereas everything that concerns matches
 * becomes a step on the work queue. The reports return at once, and `IsExpected` returns a future.
 */
#include "services/host/match_authority.h"

#include <memory>
#include <string>

#include "match/relay/battle_server_proof.h"
#include "services/command_server/backend.h"
#include "services/command_server/matches.h"
#include "services/command_server/work_queue.h"

namespace Vantor {

/// Calls `work` and logs its exceptions. An error such as a full disk must not end the services.
static void Survive(Backend& backend, const auto& work) {
  try {
    work();
  } catch (const std::exception& e) {
    backend.ReportError(e.what(), "matches");
  }
}

bool MatchAuthority::IsBattleServer(const std::string& room, std::string_view proof) const {
  return !room.empty() &&
         Keys::AreEqual(proof, GetBattleServerProof(backend_.Keys.GetSharedSecret(), room));
}

bool MatchAuthority::IsPlayer(const std::string& player_id, std::string_view token) const {
  return Keys::AreEqual(token, backend_.Keys.GetBattleToken(player_id));
}

// Don't wait for the result on the queue's own thread: the step that provides it could then never
// run.
std::future<bool> MatchAuthority::IsExpected(const std::string& room,
                                             const std::string& player_id) {
  const auto answer = std::make_shared<std::promise<bool>>();
  queue_.Add({}, [this, answer, room, player_id] {
    // Stays false if `Admit` throws, so an error refuses the player, and the promise is still
    // fulfilled.
    bool is_expected = false;
    Survive(backend_, [&] { is_expected = Matches::Admit(backend_, room, player_id); });
    answer->set_value(is_expected);
    return true;
  });
  return answer->get_future();
}

void MatchAuthority::OnServer(const std::string& room, bool is_there) {
  // Captures `room` by value, because the step may run after the caller's string is gone.
  queue_.Add({}, [this, room, is_there] {
    Survive(backend_, [&] { Matches::OnServer(backend_, room, is_there); });
    return true;
  });
}

void MatchAuthority::OnPlayer(const std::string& room, const std::string& player_id,
                              bool is_there) {
  queue_.Add({}, [this, room, player_id, is_there] {
    Survive(backend_, [&] { Matches::OnPlayer(backend_, room, player_id, is_there); });
    return true;
  });
}

void MatchAuthority::WriteLog(const std::string& line, const std::string& address) {
  backend_.WriteLog(line, "", address);
}

}  // namespace Vantor
