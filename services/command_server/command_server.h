#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "backend/records/batch_records.h"
#include "services/command_server/local_args.h"
#include "services/command_server/replies.h"

namespace Vantor {

struct Backend;
class Keys;

/// The HTTP response to a request.
struct Answer {
  std::string Body = {};
  int HttpStatus = 200;
  /// A connection fault that is simulated for tests.
  FaultKind Fault = FaultKind::None;
};

/// The state of a request with several commands. Commands of other requests may run between them.
struct Batch {
  Corvane::Tarvo::JsonRequest Request = {};
  std::string SenderAddress = {};
  /// Whether the sender is on the same machine.
  bool IsLocal = false;

  std::vector<Corvane::Tarvo::JsonCommandResponse> Responses = {};
  /// The ids (`JsonCommand::Token`) of those commands that the player's game has already applied to
  /// its copy of the account. Each id is surrounded by spaces.
  std::string Actions = {};
  /// Whether the reply already has a "desync" message. Each reply has at most one, because it
  /// contains the whole account, which is large.
  bool HasShownDrift = false;
  /// Simulates that the reply is lost, for tests.
  bool LosesReply = false;
};

/// Runs the commands of all players. Stores all changes before it replies. If a command arrives
/// again and its reply was stored, only sends this reply. Not thread-safe, except for the static
/// functions.
class CommandServer {
 public:
  static constexpr size_t MAX_BATCH_SIZE = 100;

  /// `backend` must outlive this object.
  explicit CommandServer(Backend& backend);

  /// Answers the first request of a game. The reply contains the URL for commands, the relay's
  /// address, and whether the game is under maintenance or must be updated.
  Answer AnswerDirector();

  /// Parses a request. Throws if the body is invalid or too large.
  static Batch ReadBatch(std::string_view body);
  /// Whether the beginning of a request contains a token or secret that this backend has issued,
  /// even an expired one. Other requests usually may not be long.
  static bool IsKnown(const Keys& keys, std::string_view beginning);

  /// Runs the next command of the batch. After the last command, returns the reply.
  std::optional<Answer> RunNext(Batch& batch);
  /// Parses a request and runs all its commands. `address`: see `Batch::SenderAddress`.
  Answer AnswerBatch(std::string_view body, bool is_local, std::string address = "");

 private:
  using JsonCommand = Corvane::Tarvo::JsonCommand;
  using Response = Corvane::Tarvo::JsonCommandResponse;

  struct Fault {
    FaultKind Kind = FaultKind::None;
    int32_t Status = 0;
  };

  Fault TakeFault(std::string_view action);
  Answer Finish(Batch& batch) const;
  /// Runs a command, or returns its stored reply. Never throws; failures are returned as a status.
  Response Respond(Batch& batch, const JsonCommand& sent, Fault fault);
  Response RunOnce(Batch& batch, const JsonCommand& sent, Fault fault);
  /// Records a command that the player's game has already applied to its copy of the account.
  /// `time`: the time of the command; 0 if the game has sent it before.
  void NoteAction(Batch& batch, std::string_view player, std::string_view token, int64_t time);

  Backend& backend_;
  Replies replies_;
};

}  // namespace Vantor
