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
  /// The path of the game's program. If it is empty, no battle servers can be started.
  std::string Program = {};
  /// Contains the folders of the battle servers. New battle servers reuse the folders of ended
  /// ones, including the downloaded content.
  std::string Folder = {};
  std::string SecretsFile = {};
  /// Additional command-line arguments for every battle server.
  std::vector<std::string> Arguments = {};
  size_t MaxServers = 100;
  /// Battle servers that run longer than this are killed. No match takes that long.
  int MaxSeconds = 900;
};

/// Starts a separate battle server for each match. A battle server is the game's program in server
/// mode. All battle servers are ended when this object is destroyed.
class BattleServers {
 public:
  /// `on_end` is called on a separate thread whenever a battle server has ended. `how`: a text such
  /// as "ended with code 3".
  BattleServers(BattleServersOptions options,
                std::function<void(const std::string& room, const std::string& how)> on_end);
  BattleServers(const BattleServers&) = delete;
  BattleServers& operator=(const BattleServers&) = delete;
  ~BattleServers() { Stop(); }

  /// Whether another server can be started now. False for a minute after one has failed to start or
  /// had a fatal error, so that players get bots instead of matches that can't begin.
  bool HasRoom();
  /// Returns false if `HasRoom` does. Throws if the program can't be started.
  bool Start(const BattleServerOrder& order);
  /// Ends all battle servers, and starts no more. Waits until they have ended; kills those that
  /// take longer than a few seconds.
  void Stop();

 private:
  struct Server {
    pid_t Process = 0;
    std::string Room = {};
    size_t Slot = 0;
    int64_t End = 0;
  };

  std::vector<std::string> GetCommandLine(const BattleServerOrder& order,
                                          const std::string& folder) const;
  /// `mutex_` must be locked.
  bool CanStart() const;
  void Watch();
  /// How the process has ended, such as "ended with code 3"; empty while it is running.
  std::string Look(const Server& server);

  const BattleServersOptions options_;
  const std::function<void(const std::string&, const std::string&)> on_end_;
  std::mutex mutex_;
  std::condition_variable wake_;
  std::vector<Server> servers_;
  /// When servers can be started again after one has failed, in seconds of the steady clock.
  int64_t end_of_pause_ = 0;
  bool is_stopping_ = false;
  std::thread thread_;
};

}  // namespace Vantor
