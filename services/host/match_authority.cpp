#include "services/host/match_authority.h"

#include <cstdio>
#include <utility>

#include "network/relay/battle_server_proof.h"
#include "services/command_server/backend.h"
#include "services/command_server/command_server.h"
#include "services/command_server/matches.h"

namespace Vantor {

/// A full disk, for one, ends neither the relay nor the matches that go on.
static void Survive(const auto& work) {
  try {
    work();
  } catch (const std::exception& e) {
    std::fprintf(stderr, "matches: %s\n", e.what());
  }
}

MatchAuthority::MatchAuthority(Backend& backend, CommandServer& commands)
    : backend_(backend), commands_(commands), thread_(&MatchAuthority::Work, this) {}

MatchAuthority::~MatchAuthority() {
  {
    const std::lock_guard lock(mutex_);
    is_stopping_ = true;
  }
  wake_.notify_one();
  thread_.join();
}

void MatchAuthority::Post(std::function<void()> work) {
  {
    const std::lock_guard lock(mutex_);
    waiting_.push_back(std::move(work));
  }
  wake_.notify_one();
}

void MatchAuthority::Work() {
  std::unique_lock lock(mutex_);
  while (true) {
    wake_.wait(lock, [this] { return is_stopping_ || !waiting_.empty(); });
    if (is_stopping_) return;
    const std::function<void()> work = std::move(waiting_.front());
    waiting_.pop_front();
    lock.unlock();
    Survive([&] { commands_.Run(work); });
    lock.lock();
  }
}

bool MatchAuthority::IsBattleServer(const std::string& room, std::string_view proof) const {
  return !room.empty() &&
         Keys::AreEqual(proof, GetBattleServerProof(backend_.Keys.GetSharedSecret(), room));
}

bool MatchAuthority::IsPlayer(const std::string& player_id, std::string_view token) const {
  return Keys::AreEqual(token, backend_.Keys.GetBattleToken(player_id));
}

std::future<bool> MatchAuthority::IsExpected(const std::string& room,
                                             const std::string& player_id) {
  const auto answer = std::make_shared<std::promise<bool>>();
  Post([this, answer, room, player_id] {
    bool is_expected = false;
    Survive([&] { is_expected = Matches::IsExpected(backend_, room, player_id); });
    answer->set_value(is_expected);
  });
  return answer->get_future();
}

void MatchAuthority::OnServer(const std::string& room, bool is_there) {
  backend_.WaitingServers.Set(room, is_there);
  if (!is_there) Post([this, room] { Matches::CallOff(backend_, room); });
}

void MatchAuthority::WriteLog(const std::string& line) {
  Survive([&] { backend_.WriteLog(line); });
}

}  // namespace Vantor
