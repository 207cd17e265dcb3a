#pragma once

#include <sys/types.h>

#include <condition_variable>
#include <cstdint>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "services/command_server/backend.h"

namespace Vantor {

struct BattleServersOptions {
  /// The game. Empty: there are no servers.
  std::string Program = {};
  /// Each process has a folder in it, which later ones use again: content is fetched once.
  std::string Folder = {};
  std::string SecretsFile = {};
  /// Additional arguments for every process.
  std::vector<std::string> Arguments = {};
  size_t MaxServers = 100;
  /// Processes that run longer are killed; any match is over by then.
  int MaxSeconds = 900;
};

/// Starts the game as a referee for each match, and sees to it that no process is left behind.
class BattleServers {
 public:
  /// `on_end` is called on a thread of its own when a room's server has ended, whatever the reason.
  BattleServers(BattleServersOptions options,
                std::function<void(const std::string& room, const std::string& how)> on_end);
  BattleServers(const BattleServers&) = delete;
  BattleServers& operator=(const BattleServers&) = delete;
  /// Ends them all.
  ~BattleServers();

  /// Whether there can be a further one now.
  bool HasRoom();
  /// False if there is no room, or the program does not start.
  bool Start(const BattleServerOrder& order);

 private:
  struct Server {
    pid_t Process = 0;
    std::string Room = {};
    size_t Slot = 0;
    int64_t End = 0;
  };

  std::vector<std::string> GetCommandLine(const BattleServerOrder& order,
                                          const std::string& folder) const;
  void Watch();
  /// How it has ended; empty while it runs.
  static std::string Look(const Server& server);

  const BattleServersOptions options_;
  const std::function<void(const std::string&, const std::string&)> on_end_;
  std::mutex mutex_;
  std::condition_variable wake_;
  std::vector<Server> servers_;
  bool is_stopping_ = false;
  std::thread thread_;
};

}  // namespace Vantor
