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
#include "platform/text/text.h"
#include "player_model/rules/date_time_utils.h"
#include "services/command_server/alliance_feed.h"
#include "services/command_server/alliances.h"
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

/// The broken reply for a simulated fault; empty if the fault doesn't replace the reply.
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

/// Limits the complexity of a request before it is parsed, because parsed records need up to a
/// hundred times as much memory.
void RequireModest(std::string_view text) {
  constexpr size_t kMaxDetail = 16 << 10;
  size_t count = 0;
  Corvane::Tarvo::JsonReader reader(text);
  reader.BeginObject();
  for (std::string_view key; reader.NextKey(key);) {
    if (reader.PeekKind() != JsonKind::Array) {
      if (reader.SkipValue().size() > kMaxDetail) throw ArgumentException("Too long");
      continue;
    }
    for (reader.BeginArray(); reader.NextElement(); reader.SkipValue()) {
      if (++count > CommandServer::MAX_BATCH_SIZE) throw ArgumentException("Too many commands");
    }
  }
}

/// Limits the size of a command's arguments, because long lists take too much time to process. Only
/// log messages may be long, since they contain error reports.
void RequireModest(const Command& command, const JsonCommand& sent, const JsonText& args) {
  constexpr size_t kMaxToken = 100;
  constexpr size_t kMaxArgs = 64 << 10;
  Require(
      View(sent.Token).size() <= kMaxToken && (command.HasLogText || args.Text.size() <= kMaxArgs),
      GameStatus::InvalidArgument, "The command is too long");
}

/// Authenticates the sender, and sets the player of the call. Throws if the sender isn't allowed to
/// use the command.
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
  call.Backend.LatestPlayers.Note(call.PlayerId, call.Now);
}

/// The tolerated difference between the clocks of game and backend, in milliseconds.
constexpr int64_t kTolerance = 60'000;

/// Returns the time that the game has sent with the command; the current time if there is none.
/// Random loot depends on it, so game and backend must use the same time.
///
/// Throws if the time is too early or too late. Otherwise players could repeatedly collect rewards
/// that accumulate over time.
int64_t GetTimeOfRule(const Call& call, const Account& account, const JsonCommand& sent) {
  // The maximum age of a command. It is long, because a device may be suspended for some time
  // before it sends a command.
  constexpr int64_t kLongestWay = TarvoShared::DateTimeUtils::ONE_DAY_MS;
  const int64_t time = sent.Time.ToUnixMilliseconds();
  if (time == 0) return call.Now;
  const int64_t last_action = call.Backend.Database.GetInt(
      "SELECT time FROM latest_actions WHERE player = ?", {account.Id});
  const BackendClock::Shift shift = call.Backend.Clock.GetShift();
  const int64_t longest_ago = call.Now - kLongestWay - shift.Forward;
  // If the system clock was set back, games may still use the later time. This is only allowed on
  // this machine, because modified games could claim tomorrow's rewards after each login.
  const int64_t latest = call.Now + (call.IsLocal ? shift.Back : 0);
  // If a tester has set the clock back, the last login or action may lie in the future. The current
  // time is then the earliest allowed time.
  const int64_t earliest =
      std::min(std::max({account.LoginTime, last_action, longest_ago}), call.Now);
  Require(time <= latest + kTolerance && time >= earliest - kTolerance, GameStatus::InvalidArgument,
          "The command's time lies ahead, before the last action or too far back");
  return time;
}

/// The seed of random loot depends on the time that the game sends with the command. Throws if the
/// player has already used the same second or a later one as a seed. Otherwise a modified game
/// could open all crates with the best seed.
void RequireNewLoot(const Call& call) {
  const int64_t second = call.Account->GetLootTime() / 1000;
  if (second == 0) return;
  // Ignores a stored second that is in the future, because a tester may have set the clock back.
  const auto drawn = call.Backend.Database.Run(
      "INSERT INTO loot_seconds (player, second) VALUES (?1, ?2) "
      "ON CONFLICT DO UPDATE SET second = ?2 WHERE second < ?2 OR second > ?3 RETURNING second",
      {call.PlayerId, second, (call.Now + kTolerance) / 1000});
  Require(!drawn.empty(), GameStatus::InvalidArgument, "This second's loot has been drawn");
}

/// Limits how many bytes each player, and each address, can make the backend store in an hour. A
/// busy unmodified game needs 50 MB, and a whole party may play behind one address.
void RequireShareOfDisk(const Call& call, const Command& command,
                        const JsonCommandResponse& response) {
  constexpr int64_t kMaxOfPlayer = 256 << 20;
  constexpr int64_t kMaxOfAddress = 8 * kMaxOfPlayer;
  // Added for each command, because the database writes whole pages even for the shortest reply.
  constexpr size_t kLeast = 16 << 10;
  if (call.IsLocal || call.PlayerId.empty()) return;
  HourlyCounts& counts =
      command.IsPredicted() ? call.Backend.BytesOfActions : call.Backend.BytesOfOtherCommands;
  const auto amount = static_cast<int64_t>(kLeast + response.Result.Text.size() +
                                           (call.Account ? call.Account->GetSavedBytes() : 0));
  Require(counts.TryCount(call.PlayerId, kMaxOfPlayer, call.Now, amount) &&
              counts.TryCount(call.SenderAddress, kMaxOfAddress, call.Now, amount),
          GameStatus::InvalidArgument, "Nobody sends so many commands");
}

void OpenPlayer(Call& call, const Command& command, const JsonCommand& sent) {
  std::optional<Account> account = Account::Find(call.Backend, call.PlayerId);
  if (!account || account->LoginTime == 0) {
    throw Refusal(CommandStatusCode::SecurityNotLoggedIn, "The player has not logged in");
  }
  call.RequireLatestLogin(*account);
  const int64_t time = command.IsPredicted() ? GetTimeOfRule(call, *account, sent) : call.Now;
  call.Account.emplace(call.Backend, std::move(*account), time);
}

/// Runs the command. `drift`: receives the serialized account if the game's copy has a different
/// checksum.
JsonCommandResponse Execute(Call& call, const Command& command, const JsonText& args,
                            int64_t checksum, std::string& drift) {
  using enum Command::Checksum;
  std::string compared;
  if (command.Compares == Before) {
    compared = Tarvo::PlayerModelSerializer::Serialize(call.GetPlayer());
  }
  const Command::Writer write_result = command.Run(call, args);
  if (call.Account) {
    AllianceFeed::AddNews(call);
    std::string model = call.Account->Save();
    if (command.IsPredicted()) compared = std::move(model);
  }

  JsonCommandResponse response;
  response.Result.Text = write_result();
  if (!compared.empty() && Portway::SharedUtils::PlayerModelHash(compared) != checksum) {
    Require(command.Compares != AfterPayment || call.Backend.IsUpToDate(call.PlayerId),
            GameStatus::OldContent, "The game may have shown an old price");
    response.Status = static_cast<int32_t>(GameStatus::Unsynchronized);
    drift = std::move(compared);
  }
  response.Messages.emplace();
  for (auto& [channel, messages] : call.Messages) {
    response.Messages->Add(channel, std::move(messages));
  }
  return response;
}

/// Adds the backend's version of the account to the reply, so that the game can report the
/// differences.
void ShowDrift(Call& call, const std::string& account, JsonCommandResponse& response) {
  Corvane::Tarvo::JsonObject message;
  message.Add("serverPlayer", Corvane::Tarvo::JsonParser::Parse(account));
  call.AddMessage("desync", std::move(message));
  response.Messages->Add("desync", std::move(call.Messages["desync"]));
}

/// Whether the reply is full, so that no more commands may be run. This limits the memory that
/// replies can use.
bool AreLong(const std::vector<JsonCommandResponse>& responses) {
  constexpr size_t kMaxBytes = 128 << 10;
  size_t size = 0;
  for (const JsonCommandResponse& response : responses) size += response.Result.Text.size();
  return size > kMaxBytes;
}

/// Whether a command that ends with this status also ends its request. Games then ignore all later
/// results, so the remaining commands aren't run.
bool EndsBatch(int32_t status) {
  const auto game_status = static_cast<GameStatus>(status);
  return game_status != GameStatus::Ok && game_status != GameStatus::Unsynchronized;
}

}  // namespace

CommandServer::CommandServer(Backend& backend)
    : backend_(backend), replies_(backend.Database, backend.Keys) {}

CommandServer::Fault CommandServer::TakeFault(std::string_view action) {
  const auto found = backend_.Faults.find(action);
  if (found == backend_.Faults.end() || found->second.Count <= 0) return {};
  FailArgs& fault = found->second;
  fault.Count--;
  return {EnumTable<FaultKind>::Find(View(fault.Kind)).value_or(FaultKind::None), fault.Status};
}

Answer CommandServer::AnswerDirector() {
  const FaultKind fault = TakeFault("director").Kind;
  return GetSpoiltAnswer(fault).value_or(
      Answer{.Body = XRQJsonAdapter::SerializeToString(backend_.Director), .Fault = fault});
}

Batch CommandServer::ReadBatch(std::string_view body) {
  constexpr std::string_view kField = "batch=";
  if (!body.starts_with(kField)) throw ArgumentException("There is no batch");
  const std::string text =
      Corvane::Tarvo::RequestUtils::UnescapeDataString(body.substr(kField.size()));
  RequireModest(text);
  return {.Request = XRQJsonAdapter::DeserializeFromString<JsonRequest>(text)};
}

bool CommandServer::IsKnown(const Keys& keys, std::string_view beginning) {
  const std::string text = Corvane::Tarvo::RequestUtils::UnescapeDataString(beginning);
  const auto find = [&](std::string_view key) {
    const size_t found = text.find(key);
    std::string_view rest = text;
    rest.remove_prefix(found == std::string::npos ? text.size() : found + key.size());
    return Text::TakeUpTo(rest, '"');
  };
  return keys.ReadAuthToken(find(R"("authKey":")"), 0) ||
         Keys::AreEqual(find(R"("secret":")"), keys.GetSharedSecret());
}

Answer CommandServer::AnswerBatch(std::string_view body, bool is_local, std::string address) {
  try {
    Batch batch = ReadBatch(body);
    batch.SenderAddress = std::move(address);
    batch.IsLocal = is_local;
    while (true) {
      if (std::optional<Answer> answer = RunNext(batch)) return std::move(*answer);
    }
  } catch (const Exception& e) {
    return {.Body = e.what(), .HttpStatus = 400};
  }
}

std::optional<Answer> CommandServer::RunNext(Batch& batch) {
  const auto& commands = View(batch.Request.Commands);
  std::vector<Response>& responses = batch.Responses;
  if (responses.size() == commands.size()) return Finish(batch);
  backend_.RefreshContent();
  // The game rules use this context when no account is open.
  TarvoShared::SharedContext context("", backend_.Content, backend_.Clock.GetNow());
  TarvoShared::ContextLocator::SetContext(&context);

  const JsonCommand& sent = commands[responses.size()];
  if (!responses.empty() && EndsBatch(responses.back().Status)) {
    responses.push_back(GetFailure(responses.back().Status, "An earlier command has failed"));
  } else if (AreLong(responses)) {
    // The reply is full, so the command isn't run. This status makes the game send the command
    // again within seconds.
    responses.push_back(GetFailure(CommandStatusCode::L2CacheTimeout, "The answer is long enough"));
  } else {
    const Fault fault = TakeFault(View(sent.Action));
    if (std::optional<Answer> spoilt = GetSpoiltAnswer(fault.Kind)) return spoilt;
    if (fault.Kind == FaultKind::TooFewResults) return Finish(batch);
    responses.push_back(Respond(batch, sent, fault));
    if (fault.Kind == FaultKind::DieAfterStoring) raise(SIGKILL);
    if (fault.Kind == FaultKind::LoseReply) batch.LosesReply = true;
  }
  responses.back().RequestId = static_cast<int32_t>(sent.RequestId);
  return responses.size() == commands.size() ? std::optional(Finish(batch)) : std::nullopt;
}

Answer CommandServer::Finish(Batch& batch) const {
  const DateTime now = DateTime::FromUnixMilliseconds(backend_.Clock.GetNow());
  return {.Body = XRQJsonAdapter::SerializeToString(Corvane::Tarvo::JsonBatchResponse{
              1, std::move(batch.Responses), now.Format("yyyy-MM-ddTHH:mm:ss"), now}),
          .Fault = batch.LosesReply ? FaultKind::LoseReply : FaultKind::None};
}

JsonCommandResponse CommandServer::Respond(Batch& batch, const JsonCommand& sent, Fault fault) {
  if (fault.Kind == FaultKind::Status) return GetFailure(fault.Status, "Failed on request");
  const auto where = [&] {
    return Format("{0} from {1}", View(sent.Action).substr(0, 100), batch.SenderAddress);
  };
  try {
    return RunOnce(batch, sent, fault);
  } catch (const Refusal& e) {
    return GetFailure(e.Status, e.what());
  } catch (const TarvoShared::RuleException& e) {
    if (e.GetStatus() == GameStatus::InvalidArgument) backend_.ReportBadInput(e.what(), where());
    return GetFailure(e.GetStatus(), e.what());
  } catch (const JsonDeserializationException& e) {
    backend_.ReportBadInput(e.what(), where());
    return GetFailure(GameStatus::InvalidArgument, e.what());
  } catch (const std::exception& e) {
    backend_.ReportError(e.what(), where());
    // The message may contain file paths, so it is only sent to local clients.
    return GetFailure(GameStatus::GenericError,
                      batch.IsLocal ? e.what() : "The backend has failed");
  }
}

void CommandServer::NoteAction(Batch& batch, std::string_view player, std::string_view token,
                               int64_t time) {
  batch.Actions += Format(" {0} ", token);
  replies_.SetLastActions(player, batch.Actions, time);
}

JsonCommandResponse CommandServer::RunOnce(Batch& batch, const JsonCommand& sent, Fault fault) {
  const Command* command = FindCommand(View(sent.Action));
  if (!command) {
    // Games expect the status Ok and no result for an unknown command, so the error is logged.
    backend_.ReportError("Unknown command", Format("{0} from {1}", View(sent.Action).substr(0, 100),
                                                   batch.SenderAddress));
    return GetFailure(GameStatus::Ok, "There is no such command");
  }
  const JsonText& args = std::get<JsonText>(sent.Args);
  RequireModest(*command, sent, args);
  const auto common = XRQJsonAdapter::FromInternalRep<TarvoShared::PlayerIdChecksumArgs>(args);
  Call call{.Backend = backend_,
            .Now = backend_.Clock.GetNow(),
            .SenderAddress = batch.SenderAddress,
            .IsLocal = batch.IsLocal,
            .LoginTime = batch.Request.LastLoginTime};
  Admit(call, command->From, batch.Request, sent, common);

  // Battle servers have no id, so their commands are told apart by a hash of the arguments.
  const std::string sender =
      command->From == Sender::BattleServer
          ? Format("{0} {1}", command->Name, Crypto::ToHex(Crypto::Sha256(AsBytes(args.Text))))
          : call.PlayerId;
  const bool is_remembered = sent.Token && !sender.empty() && !command->IsOnlyLogged;
  const bool is_action = command->IsPredicted();
  if (is_remembered) {
    if (std::optional<Response> known = replies_.Find(sender, *sent.Token)) {
      if (is_action) NoteAction(batch, sender, *sent.Token, 0);
      return *known;
    }
  }

  Database& database = backend_.Database;
  Database::Transaction transaction(database);
  if (command->From == Sender::Player) OpenPlayer(call, *command, sent);
  std::string drift;
  Response response = Execute(call, *command, args, common.Checksum, drift);
  if (is_remembered) replies_.Keep(sender, *sent.Token, response);
  if (!command->IsOnlyLogged) RequireShareOfDisk(call, *command, response);
  if (is_action) {
    RequireNewLoot(call);
    if (batch.Actions.empty()) replies_.ForgetLastActions(sender);
    // Must happen while the account is open. Only then does `GetNow` return the time of the
    // command.
    NoteAction(batch, sender, View(sent.Token), TarvoShared::GetNow());
  }
  if (command->From == Sender::Tester && call.Account) {
    database.Run("INSERT INTO cheats (player, command, time) VALUES (?, ?, ?)",
                 {call.Account->Id, command->Name, call.Now});
  }
  if (fault.Kind == FaultKind::DieBeforeStoring) raise(SIGKILL);
  transaction.Commit();
  Alliances::RemoveFormerMembersFromChat(backend_);
  if (!drift.empty() && !std::exchange(batch.HasShownDrift, true)) ShowDrift(call, drift, response);
  return response;
}

}  // namespace Vantor
