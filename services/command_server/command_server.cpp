#include "services/command_server/command_server.h"

#include <algorithm>
#include <csignal>
#include <optional>
#include <utility>

#include "backend/client/http_url.h"
#include "backend/player_model_serializer.h"
#include "platform/system/clock.h"
#include "platform/system/crypto.h"
#include "platform/text/format.h"
#include "services/command_server/alliance_feed.h"
#include "services/command_server/command.h"
#include "shared_support/hashes.h"

namespace Vantor {

namespace {

using Corvane::Tarvo::CommandStatusCode;
using Corvane::Tarvo::JsonCommand;
using Corvane::Tarvo::JsonCommandResponse;
using Corvane::Tarvo::JsonRequest;
using Corvane::Tarvo::JsonText;
using Tarvo::XRQJsonAdapter;
using TarvoShared::GameStatus;
using TarvoShared::View;

JsonCommandResponse GetFailure(auto status, std::string reason) {
  JsonCommandResponse response;
  response.Status = static_cast<int32_t>(status);
  response.Reason = std::move(reason);
  response.Result.Text = "{}";
  return response;
}

/// None if the fault leaves the answer to the commands.
std::optional<Answer> GetSpoiltAnswer(FaultKind fault) {
  switch (fault) {
    case FaultKind::Hang:
      return Answer{.Fault = fault};
    case FaultKind::ServerError:
      return Answer{.Body = "Failed on request", .HttpStatus = 500};
    case FaultKind::Garbage:
      return Answer{.Body = "<html>Please log in to this network</html>"};
    case FaultKind::Empty:
      return Answer{};
    default:
      return std::nullopt;
  }
}

/// Gives the call its player, or refuses it.
void Admit(Call& call, Sender sender, const JsonRequest& request, const JsonCommand& sent,
           const TarvoShared::PlayerIdArgs& args) {
  using enum CommandStatusCode;
  const Backend& backend = call.Backend;
  if (sender == Sender::Anybody) return;
  if (sender == Sender::BattleServer || sender == Sender::Tester) {
    if (!Keys::AreEqual(View(sent.Secret), backend.Keys.GetSharedSecret()) ||
        (sender == Sender::Tester && !call.IsLocal)) {
      throw Refusal(SecurityAuthorizationFailed, "This command is not for players");
    }
    return;
  }
  std::optional<std::string> owner = backend.Keys.ReadAuthToken(View(request.AuthKey), call.Now);
  if (backend.Options.TrustsIds && call.IsLocal && request.AuthKey == args.PlayerId) {
    owner = args.PlayerId;
  }
  if (!owner) throw Refusal(SecurityAuthenticationFailed, "The token is false or has expired");
  if (owner != args.PlayerId) {
    throw Refusal(SecurityAuthorizationFailed, "The token is another player's");
  }
  call.PlayerId = *owner;
}

/// Loot is drawn by the time, so a rule that the game has predicted must run at the game's. Who
/// could go back and forth in a long session would collect what grows with time again and again.
int64_t GetTimeOfRule(const Call& call, const Account& account, const JsonCommand& sent) {
  constexpr int64_t kTolerance = 60'000;
  const int64_t time = sent.Time.ToUnixMilliseconds();
  if (time == 0) return call.Now;
  const int64_t last_action =
      call.Backend.Database.GetInt("SELECT time FROM last_actions WHERE player = ?", {account.Id});
  // A tester may have set the clock back.
  const int64_t earliest = std::min(std::max(account.LoginTime, last_action), call.Now);
  Require(time <= call.Now + kTolerance && time >= earliest - kTolerance,
          GameStatus::InvalidArgument, "The command's time lies ahead, or before the last action");
  return time;
}

void OpenPlayer(Call& call, const Command& command, const JsonRequest& request,
                const JsonCommand& sent) {
  std::optional<Account> account = Account::Find(call.Backend, call.PlayerId);
  if (!account || account->LoginTime == 0) {
    throw Refusal(CommandStatusCode::SecurityNotLoggedIn, "The player has not logged in");
  }
  if (request.LastLoginTime && *request.LastLoginTime != account->LoginTime) {
    throw Refusal(CommandStatusCode::LoginTimeMismatch, "The player has logged in elsewhere");
  }
  const bool is_predicted = command.Compares == Command::Checksum::After;
  const int64_t time = is_predicted ? GetTimeOfRule(call, *account, sent) : call.Now;
  call.Account.emplace(call.Backend, std::move(*account), time);
}

JsonCommandResponse Execute(Call& call, const Command& command, const JsonText& args,
                            int64_t checksum) {
  using enum Command::Checksum;
  std::string compared;
  if (command.Compares == Before) {
    compared = Tarvo::PlayerModelSerializer::Serialize(call.GetPlayer());
  }
  const Command::Writer write_result = command.Run(call, args);
  if (call.Account) {
    AllianceFeed::AddNews(call);
    std::string model = call.Account->Save();
    if (command.Compares == After) compared = std::move(model);
  }

  JsonCommandResponse response;
  response.Result.Text = write_result();
  if (!compared.empty() && Portway::SharedUtils::PlayerModelHash(compared) != checksum) {
    response.Status = static_cast<int32_t>(GameStatus::Unsynchronized);
    Corvane::Tarvo::JsonObject message;
    message.Add("serverPlayer", Corvane::Tarvo::JsonParser::Parse(compared));
    call.AddMessage("desync", std::move(message));
  }
  response.Messages.emplace();
  for (auto& [channel, messages] : call.Messages) {
    response.Messages->Add(channel, std::move(messages));
  }
  return response;
}

std::optional<JsonCommandResponse> FindReply(Database& database, std::string_view sender,
                                             std::string_view token) {
  const auto known = database.Run(
      "SELECT reply FROM replies WHERE player = ?1 AND token = ?2 UNION ALL "
      "SELECT reply FROM last_actions WHERE player = ?1 AND token = ?2",
      {sender, token});
  if (known.empty()) return std::nullopt;
  return XRQJsonAdapter::DeserializeFromString<JsonCommandResponse>(known[0].GetText(0));
}

void KeepReply(Database& database, std::string_view sender, std::string_view token,
               std::string_view reply) {
  // By the machine's clock: a tester who moves the other one must not end them.
  const int64_t now = Pellix::Clock::GetUtcNow().ToUnixMilliseconds();
  database.Run("DELETE FROM replies WHERE time < ?", {now - CommandServer::REPLY_LIFETIME});
  database.Run("INSERT INTO replies VALUES (?, ?, ?, ?)", {sender, token, now, reply});
}

/// While the account is open at the action's time.
void KeepLastAction(const Call& call, std::string_view token, std::string_view reply) {
  call.Backend.Database.Run(
      "INSERT INTO last_actions VALUES (?1, ?2, nullif(?3, ''), ?4) ON CONFLICT DO UPDATE SET "
      "time = max(time, ?2), token = nullif(?3, ''), reply = ?4",
      {call.PlayerId, TarvoShared::GetNow(), token, reply});
}

/// Whether the client leaves the rest of the reply unread, and sends those commands again or never.
bool EndsBatch(int32_t status) {
  const auto game_status = static_cast<GameStatus>(status);
  return game_status != GameStatus::Ok && game_status != GameStatus::Unsynchronized;
}

}  // namespace

CommandServer::Fault CommandServer::TakeFault(std::string_view action) {
  const auto found = backend_.Faults.find(action);
  if (found == backend_.Faults.end() || found->second.Count <= 0) return {};
  FailArgs& fault = found->second;
  fault.Count--;
  return {EnumTable<FaultKind>::Find(View(fault.Kind)).value_or(FaultKind::None), fault.Status};
}

Answer CommandServer::AnswerDirector() {
  const std::lock_guard lock(mutex_);
  const FaultKind fault = TakeFault("director").Kind;
  return GetSpoiltAnswer(fault).value_or(
      Answer{.Body = XRQJsonAdapter::SerializeToString(backend_.Director), .Fault = fault});
}

Answer CommandServer::AnswerBatch(std::string_view body, bool is_local) {
  constexpr std::string_view kField = "batch=";
  JsonRequest request;
  try {
    if (!body.starts_with(kField)) throw ArgumentException("There is no batch");
    request = XRQJsonAdapter::DeserializeFromString<JsonRequest>(
        Corvane::Tarvo::RequestUtils::UnescapeDataString(body.substr(kField.size())));
    if (View(request.Commands).size() > MAX_BATCH_SIZE) {
      throw ArgumentException("Too many commands");
    }
  } catch (const Exception& e) {
    return {.Body = e.what(), .HttpStatus = 400};
  }
  const std::lock_guard lock(mutex_);
  return RunBatch(request, is_local);
}

Answer CommandServer::RunBatch(const JsonRequest& request, bool is_local) {
  // For the rules that are about no account.
  TarvoShared::SharedContext context("", backend_.Content, backend_.Clock.GetNow());
  TarvoShared::ContextLocator::SetContext(&context);

  Answer answer;
  std::vector<Response> responses;
  for (const JsonCommand& sent : View(request.Commands)) {
    if (!responses.empty() && EndsBatch(responses.back().Status)) {
      responses.push_back(GetFailure(responses.back().Status, "An earlier command has failed"));
    } else {
      const Fault fault = TakeFault(View(sent.Action));
      if (std::optional<Answer> spoilt = GetSpoiltAnswer(fault.Kind)) return *spoilt;
      if (fault.Kind == FaultKind::TooFewResults) break;
      responses.push_back(Respond(request, sent, is_local, fault));
      if (fault.Kind == FaultKind::DieAfterStoring) raise(SIGKILL);
      if (fault.Kind == FaultKind::LoseReply) answer.Fault = fault.Kind;
    }
    responses.back().RequestId = static_cast<int32_t>(sent.RequestId);
  }
  const DateTime now = DateTime::FromUnixMilliseconds(backend_.Clock.GetNow());
  answer.Body = XRQJsonAdapter::SerializeToString(Corvane::Tarvo::JsonBatchResponse{
      1, std::move(responses), now.Format("yyyy-MM-ddTHH:mm:ss"), now});
  return answer;
}

JsonCommandResponse CommandServer::Respond(const JsonRequest& request, const JsonCommand& sent,
                                           bool is_local, Fault fault) {
  if (fault.Kind == FaultKind::Status) return GetFailure(fault.Status, "Failed on request");
  try {
    return RunOnce(request, sent, is_local, fault);
  } catch (const Refusal& e) {
    return GetFailure(e.Status, e.what());
  } catch (const TarvoShared::RuleException& e) {
    return GetFailure(e.GetStatus(), e.what());
  } catch (const JsonDeserializationException& e) {
    return GetFailure(GameStatus::InvalidArgument, e.what());
  } catch (const std::exception& e) {
    return GetFailure(GameStatus::GenericError, e.what());
  }
}

JsonCommandResponse CommandServer::RunOnce(const JsonRequest& request, const JsonCommand& sent,
                                           bool is_local, Fault fault) {
  const Command* command = FindCommand(View(sent.Action));
  if (!command) {
    // Games count on a backend that passes over what it does not know.
    backend_.WriteLog(Format("Unknown command: {0}", View(sent.Action).substr(0, 100)));
    return GetFailure(GameStatus::Ok, "There is no such command");
  }
  const JsonText& args = std::get<JsonText>(sent.Args);
  const auto common = XRQJsonAdapter::FromInternalRep<TarvoShared::PlayerIdChecksumArgs>(args);
  Call call{.Backend = backend_, .Now = backend_.Clock.GetNow(), .IsLocal = is_local};
  Admit(call, command->From, request, sent, common);

  // Battle servers have no id, and the tokens of two may be the same.
  const std::string sender =
      command->From == Sender::BattleServer
          ? Format("{0} {1}", command->Name, Crypto::ToHex(Crypto::Sha256(AsBytes(args.Text))))
          : call.PlayerId;
  const bool is_remembered = sent.Token && !sender.empty();
  Database& database = backend_.Database;
  if (is_remembered) {
    if (std::optional<Response> known = FindReply(database, sender, *sent.Token)) return *known;
  }

  Database::Transaction transaction(database);
  if (command->From == Sender::Player) OpenPlayer(call, *command, request, sent);
  Response response = Execute(call, *command, args, common.Checksum);
  const std::string reply = XRQJsonAdapter::SerializeToString(response);
  if (is_remembered) KeepReply(database, sender, *sent.Token, reply);
  if (command->Compares == Command::Checksum::After) KeepLastAction(call, View(sent.Token), reply);
  if (command->From == Sender::Tester && call.Account) {
    database.Run("INSERT INTO cheats VALUES (?, ?, ?)",
                 {call.Account->Id, command->Name, call.Now});
  }
  if (fault.Kind == FaultKind::DieBeforeStoring) raise(SIGKILL);
  transaction.Commit();
  return response;
}

}  // namespace Vantor
