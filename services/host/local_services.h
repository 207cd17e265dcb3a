#pragma once

#include <functional>
#include <optional>
#include <string>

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

/// Director, command server, logger and content behind one address, with the relay, the chat and a
/// battle server for each match. They run as long as this exists.
class LocalServices {
 public:
  // Below the address.
  static constexpr const char* DIRECTOR_PATH = "config/v1/getClientConfig";
  static constexpr const char* COMMANDS_PATH = "commands";

  /// Port 0 takes a free one. Throws if it is taken, or content or accounts cannot be read.
  /// `battle_program`: the game, or nothing.
  LocalServices(BackendOptions options, const RelayOptions& relay,
                const std::string& battle_program, const std::string& host, int port);
  ~LocalServices();

  /// With a final "/".
  std::string GetAddress() const { return web_.GetAddress(); }

 private:
  void AddRoutes();
  void AnswerCommands(const HttpRequest& request, WebServer::Responder respond);
  /// `get_answer` is called until there is one, with others' work in between.
  void Enqueue(const WorkQueue::Owner& sender, std::function<std::optional<Answer>()> get_answer,
               WebServer::Responder respond);

  WebServer web_;
  ChatService chat_;
  ContentServer content_;
  Backend backend_;
  CommandServer commands_;
  WorkQueue queue_;
  MatchAuthority authority_;
  Relay relay_;
  BattleServers battle_servers_;
};

}  // namespace Vantor
