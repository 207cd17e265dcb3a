#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

#include "services/relay/relay.h"

namespace Vantor {

struct Backend;
class CommandServer;

/// Lets into a room whom the backend has called there.
class MatchAuthority final : public RelayAuthority {
 public:
  /// Both must outlive it.
  MatchAuthority(Backend& backend, CommandServer& commands);
  MatchAuthority(const MatchAuthority&) = delete;
  MatchAuthority& operator=(const MatchAuthority&) = delete;
  /// What waits is not done any more.
  ~MatchAuthority() override;

  bool IsBattleServer(const std::string& room, std::string_view proof) const override;
  bool IsPlayer(const std::string& player_id, std::string_view token) const override;
  std::future<bool> IsExpected(const std::string& room, const std::string& player_id) override;
  void OnServer(const std::string& room, bool is_there) override;
  void WriteLog(const std::string& line) override;

 private:
  /// As soon as no command runs, for which the relay cannot wait.
  void Post(std::function<void()> work);
  void Work();

  Backend& backend_;
  CommandServer& commands_;
  std::mutex mutex_;
  std::condition_variable wake_;
  std::deque<std::function<void()>> waiting_;
  bool is_stopping_ = false;
  std::thread thread_;
};

}  // namespace Vantor
