#include "services/host/local_services.h"

#include <httplib.h>

#include <functional>
#include <utility>

#include "content/configs/settings.h"
#include "platform/text/format.h"
#include "services/command_server/alliances.h"
#include "services/command_server/arena_events.h"
#include "services/command_server/matches.h"

namespace Vantor {

static BattleServersOptions GetBattleServersOptions(const std::string& program,
                                                    const ServicesFolder& folder,
                                                    const std::string& address,
                                                    const Relay& relay) {
  const auto set = [](auto setting, const std::string& value) {
    return std::string(Settings::GetName(setting)) + "=" + value;
  };
  return {.Program = program,
          .Folder = folder.GetPath() + "/battles",
          .SecretsFile = folder.GetSecrets(),
          .Arguments = {set(&Settings::TarvoServer, address + LocalServices::DIRECTOR_PATH),
                        set(&Settings::RelayRegionOrMasterServer, relay.GetServerAddress())}};
}

static BackendOptions WithAddresses(BackendOptions options, const std::string& address,
                                    const std::string& chat) {
  options.ChatServer = chat;
  options.CommandsUrl = address + LocalServices::COMMANDS_PATH;
  options.ContentUrl = address + "content/";
  return options;
}

/// Before anybody else can use it.
static Backend& Prepare(Backend& backend) {
  Alliances::FoundFirst(backend);
  ArenaEvents::ForgetStandings(backend);
  // The battle servers of the last run have gone with it.
  Matches::CallOff(backend, "");
  return backend;
}

LocalServices::LocalServices(BackendOptions options, RelayOptions relay,
                             const std::string& battle_program, const std::string& host, int port)
    : web_(host, port),
      // So that games find it again after a restart. Datagrams have ports of their own.
      chat_(ServicesFolder(options.DataFolder), host, web_.GetPort()),
      content_(options.ContentFolder, web_, "/content"),
      backend_(WithAddresses(std::move(options), web_.GetAddress(),
                             Format("{0}:{1}", host, chat_.GetPort()))),
      commands_(Prepare(backend_)),
      authority_(backend_, commands_),
      relay_(std::move(relay), authority_),
      battle_servers_(
          GetBattleServersOptions(battle_program, backend_.Folder, web_.GetAddress(), relay_),
          [this](const std::string& room, const std::string& how) {
            authority_.WriteLog(Format("The server of battle {0} has {1}", room, how));
            authority_.OnServer(room, false);
          }) {
  backend_.Director.RelayNameServer = relay_.GetAddress();
  backend_.StartBattleServer = std::bind_front(&BattleServers::Start, &battle_servers_);
  backend_.EndChatPass = std::bind_front(&ChatService::EndPass, &chat_);
  AddRoutes();
  web_.Start();
}

LocalServices::~LocalServices() { web_.Stop(); }

void LocalServices::AddRoutes() {
  using httplib::Request;
  using httplib::Response;
  httplib::Server& routes = web_.GetRoutes();
  routes.set_payload_max_length(MAX_REQUEST_BYTES);
  // Before it looks for a route, the library would unpack and keep a body of any size.
  routes.set_pre_routing_handler([](const Request& request, Response& response) {
    using enum httplib::Server::HandlerResponse;
    if (request.method == "GET" || request.method == "HEAD" ||
        (request.method == "POST" && request.path == std::string("/") + COMMANDS_PATH)) {
      return Unhandled;
    }
    response.status = 404;
    return Handled;
  });
  routes.Get(std::string("/") + DIRECTOR_PATH, [this](const Request&, Response& response) {
    Send(commands_.AnswerDirector(), response);
  });
  // With a reader of our own, since the library takes no form beyond 8 KB.
  const auto answer_batch = [this](const Request& request, Response& response,
                                   const httplib::ContentReader& read) {
    std::string body;
    const bool is_whole =
        !request.is_multipart_form_data() && read([&](const char* data, size_t size) {
          return body.append(data, size).size() <= MAX_REQUEST_BYTES;
        });
    Send(is_whole ? commands_.AnswerBatch(body, web_.IsFromThisMachine(request))
                  : Answer{.Body = "The request is cut off or too long", .HttpStatus = 400},
         response);
  };
  routes.Post(std::string("/") + COMMANDS_PATH, answer_batch);
}

void LocalServices::Send(Answer answer, httplib::Response& response) const {
  if (answer.Fault == FaultKind::Hang) web_.AwaitStop();
  response.status = answer.HttpStatus;
  if (answer.Fault == FaultKind::Hang || answer.Fault == FaultKind::LoseReply) {
    response.set_content_provider(1, "text/plain", [](size_t, size_t, auto&) { return false; });
    return;
  }
  // Not as JSON, which the library would pack with all its might: that takes longer than the
  // command.
  response.set_header("Content-Type", "application/octet-stream");
  response.body = std::move(answer.Body);
}

}  // namespace Vantor
