/*
 * Joins the web server, chat, content, commands, relay and battle servers into one running whole.
 * Requests for the director and for commands come in through the web server, become steps on the
 * work queue, and are answered when a step yields an answer. The order of construction matters,
 * because later members need the ports and addresses of earlier ones. Once the queue exists, the
 * constructor finishes setting up the shared backend in a queued step, and only afterwards adds
 * the routes and starts the web server.
 */
#include "services/host/local_services.h"

#include <functional>
#include <future>
#include <memory>
#include <utility>

#include "content/configs/settings.h"
#include "platform/text/format.h"
#include "services/command_server/alliances.h"
#include "services/command_server/arena_events.h"
#include "services/command_server/matches.h"
#include "services/command_server/social_links.h"

namespace Vantor {

static BattleServersOptions GetBattleServersOptions(const std::string& program,
                                                    const ServicesFolder& folder,
                                                    const std::string& address,
                                                    const Relay& relay) {
  // Builds an argument of the form name=value. The name comes from `Settings` itself, so it can't
  // drift from the setting that it sets.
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

/// Initialises the backend before it receives commands.
static Backend& Prepare(Backend& backend) {
  // `queue_` is declared after `commands_`, whose initialiser calls this function, so no queued
  // step can use the backend yet.
  Alliances::FoundFirst(backend);
  ArenaEvents::ForgetStandings(backend);
  // Cancels old matches on battle servers. They can't continue after a restart of the services.
  Matches::CallOff(backend, "");
  // Runs until no alias is left to add. While the services run, `AddSocialAliases` does the same
  // work in separate steps instead.
  while (SocialLinks::AddAlias(backend)) {
  }
  return backend;
}

// Members are initialised in the order in which the class declares them, not in the order written
// here. `options` is moved into `backend_`, so `chat_` and `content_`, which read its folders,
// must be declared before it.
LocalServices::LocalServices(BackendOptions options, const RelayOptions& relay,
                             const std::string& battle_program, const std::string& host, int port)
    : web_(host, port),
      // Prefers the web server's port plus 1, which stays the same after a restart, so that games
      // can reconnect.
      chat_(ServicesFolder(options.DataFolder), host, web_.GetPort() + 1),
      content_(options.ContentFolder, web_, "/content"),
      backend_(WithAddresses(std::move(options), web_.GetAddress(),
                             Format("{0}:{1}", host, chat_.GetPort()))),
      commands_(Prepare(backend_)),
      authority_(backend_, queue_),
      relay_(relay, authority_),
      battle_servers_(
          GetBattleServersOptions(battle_program, backend_.Folder, web_.GetAddress(), relay_),
          [this](const std::string& room, const std::string& how) {
            backend_.WriteLog(Format("The server of battle {0} has {1}", room, how));
            // This only queues a step, so the room may be closed before the match learns that its
            // server is gone.
            authority_.OnServer(room, false);
            // Disconnects the players, so that they don't wait for the ended battle server.
            relay_.CloseRoom(room);
          }) {
  // A packaged task can't be copied, so a shared pointer lets the queued lambda be copied. The
  // task also keeps an exception for its future instead of throwing it on the queue's thread.
  const auto connect = std::make_shared<std::packaged_task<void()>>([this] {
    backend_.Director.RelayNameServer = relay_.GetAddress();
    backend_.Regions = relay_.GetRegions();
    backend_.HasBattleServer = std::bind_front(&BattleServers::HasRoom, &battle_servers_);
    backend_.StartBattleServer = std::bind_front(&BattleServers::Start, &battle_servers_);
    backend_.EndChatPass = std::bind_front(&ChatService::EndPass, &chat_);
    backend_.DeleteTalk = std::bind_front(&ChatService::DeleteTalk, &chat_);
    backend_.AddSocialAliases = [this] {
      // Adds one alias per step, so that other work can run in between.
      queue_.Add({.Player = "links"}, [this] {
        try {
          // The queue repeats a step until it returns true, whereas `AddAlias` returns true when
          // it should be called again. Hence the negation.
          return !SocialLinks::AddAlias(backend_);
        } catch (const std::exception& e) {
          backend_.ReportError(e.what(), "the links to game services");
          // Ends the work after an error. Returning false would repeat the failing step.
          return true;
        }
      });
    };
    Alliances::RemoveFormerMembersFromChat(backend_);
    chat_.KeepOnly(Alliances::ListChatChannels(backend_));
  });
  // `connect` changes the backend. The queue's thread may already be using the backend, so
  // `connect` must run on that thread.
  queue_.Add({}, [connect] {
    (*connect)();
    return true;
  });
  // Waits until the backend is complete, and rethrows an exception of `connect` to the creator of
  // this object.
  connect->get_future().get();
  AddRoutes();
  backend_.WriteLog(Format("The services have started at {0}, with version {1} of the content",
                           GetAddress(), backend_.ManifestVersion));
  web_.Start();
}

static void Send(Answer answer, const WebServer::Responder& respond) {
  // Simulates a server that hangs: never sends a response.
  if (answer.Fault == FaultKind::Hang) return;
  // `LoseReply` begins a response and cuts it off, whereas `Hang` above sends nothing at all.
  respond({.Status = answer.HttpStatus,
           .Body = std::move(answer.Body),
           .HowItGoes = answer.Fault == FaultKind::LoseReply ? HttpReply::Course::CutOff
                                                             : HttpReply::Course::Whole});
}

void LocalServices::AddRoutes() {
  // Decides from the beginning of a body whether it may be longer than usual: the sender must
  // present a known key, unless the options trust IDs.
  const auto may_be_long = [this](std::string_view beginning) {
    return backend_.Options.TrustsIds || CommandServer::IsKnown(backend_.Keys, beginning);
  };
  web_.OnGet(std::string("/") + DIRECTOR_PATH,
             [this](const HttpRequest& request, const WebServer::Responder& respond) {
               Enqueue(
                   {.Address = request.Address},
                   [this] { return std::optional(commands_.AnswerDirector()); }, respond);
             });
  web_.OnPost(std::string("/") + COMMANDS_PATH,
              std::bind_front(&LocalServices::AnswerCommands, this), may_be_long);
}

void LocalServices::AnswerCommands(const HttpRequest& request,
                                   const WebServer::Responder& respond) {
  // The batch is shared because `RunNext` may be called several times for it, and the progress
  // must survive between these steps.
  const auto batch = std::make_shared<Batch>();
  try {
    *batch = CommandServer::ReadBatch(request.Body);
  } catch (const Exception& e) {
    return respond({.Status = 400, .Body = e.what()});
  }
  batch->SenderAddress = request.Address;
  batch->IsLocal = request.IsFromThisMachine;
  // A missing key is read like an empty one. Without a player, the queued work belongs to the
  // address alone.
  const std::optional<std::string> player =
      backend_.Keys.ReadAuthToken(batch->Request.AuthKey.value_or(""), 0);
  Enqueue(
      {request.Address, player.value_or("")}, [this, batch] { return commands_.RunNext(*batch); },
      respond);
}

void LocalServices::Enqueue(const WorkQueue::Owner& sender,
                            std::function<std::optional<Answer>()> get_answer,
                            const WebServer::Responder& respond) {
  // Closing a connection must also remove its request. Otherwise a client could fill the memory by
  // opening more and more connections.
  respond.Attach(queue_.Begin(sender, [this, get_answer = std::move(get_answer), respond] {
    std::optional<Answer> answer;
    try {
      answer = get_answer();
    } catch (const std::exception& e) {
      // An exception becomes an answer with status 500. This completes the step, so the client
      // gets a response and the failing work isn't repeated.
      backend_.ReportError(e.what(), "a request");
      answer = Answer{.HttpStatus = 500};
    }
    if (answer) Send(std::move(*answer), respond);
    // Moving the answer out above doesn't empty the optional, so this is still true after sending.
    // It is also true for `Hang`, which ends the step without a response.
    return answer.has_value();
  }));
}

}  // namespace Vantor
