#pragma once

#include <functional>
#include <optional>
#include <string>

#include "platform/system/subscription.h"
#include "services/chat/chat_service.h"
#include "services/command_server/backend.h"
#include "services/command_server/command_server.h"
#include "services/command_server/work_queue.h"
#include "services/content_server/content_server.h"
#include "services/host/battle_servers.h"
#include "services/host/match_authority.h"
#include "services/host/web_server.h"
#include "services/relay/relay.h"

namespace Vantor {

/// Runs all backend services as long as this object exists. Games first ask the director for the
/// addresses of the command server and the relay. The relay and the chat have separate ports. The
/// other services share one HTTP port.
class LocalServices {
 public:
  // The URL paths of services, relative to `GetAddress()`.
  static constexpr const char* DIRECTOR_PATH = "config/v1/getClientConfig";
  static constexpr const char* COMMANDS_PATH = "commands";

  /// Port 0 chooses a free port. Throws if this port or the relay's is in use, or if content or
  /// accounts can't be read. `battle_program`: see `BattleServersOptions::Program`.
  LocalServices(BackendOptions options, const RelayOptions& relay,
                const std::string& battle_program, const std::string& host, int port);

  /// The URL of the services; ends with "/".
  std::string GetAddress() const { return web_.GetAddress(); }

 private:
  void AddRoutes();
  void AnswerCommands(const HttpRequest& request, const WebServer::Responder& respond);
  /// Calls `get_answer` repeatedly until it returns an answer, and sends this answer. The queue may
  /// do other work between the calls.
  void Enqueue(const WorkQueue::Owner& sender, std::function<std::optional<Answer>()> get_answer,
               const WebServer::Responder& respond);

  WebServer web_;
  ChatService chat_;
  ContentServer content_;
  Backend backend_;
  CommandServer commands_;
  WorkQueue queue_;
  MatchAuthority authority_;
  Relay relay_;
  BattleServers battle_servers_;
  /// The battle servers end first, because they still send their last messages. Queued work may use
  /// `battle_servers_`, so the queue must stop before they are destroyed.
  Pellix::Subscription stop_{[this] {
    battle_servers_.Stop();
    web_.Stop();
    queue_.Stop();
    backend_.WriteLog("The services have ended");
  }};
};

}  // namespace Vantor
