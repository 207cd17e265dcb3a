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

/// The HTTP response.
struct Answer {
  std::string Body = {};
  int HttpStatus = 200;
  /// Simulated faults of the connection.
  FaultKind Fault = FaultKind::None;
};

/// The commands of one request, which run one at a time, with others' in between.
struct Batch {
  Corvane::Tarvo::JsonRequest Request = {};
  std::string SenderAddress = {};
  /// From the same machine.
  bool IsLocal = false;

  std::vector<Corvane::Tarvo::JsonCommandResponse> Responses = {};
  /// The tokens of those that the player's game has predicted, each between blanks.
  std::string Actions = {};
  /// A drift is shown once: the accounts of a hundred would be a long answer.
  bool HasShownDrift = false;
  /// A fault that a tester wants.
  bool LosesReply = false;
};

/// Runs the commands of all players. A command is answered only when all that it did is stored, and
/// one that comes again gets the same answer without being run. For one thread at a time, except
/// for what is static.
class CommandServer {
 public:
  static constexpr size_t MAX_BATCH_SIZE = 100;

  /// The backend must outlive it.
  explicit CommandServer(Backend& backend);

  Answer AnswerDirector();

  /// Throws if the body holds no batch, or too much.
  static Batch ReadBatch(std::string_view body);
  /// Whether a request that begins like this bears a token or secret of this backend, which may
  /// have expired: only then it may be a long one.
  static bool IsKnown(const Keys& keys, std::string_view beginning);

  /// Runs the next command. Returns the answer once it was the last one.
  std::optional<Answer> RunNext(Batch& batch);
  /// Runs all of them.
  Answer AnswerBatch(std::string_view body, bool is_local);

 private:
  using JsonCommand = Corvane::Tarvo::JsonCommand;
  using Response = Corvane::Tarvo::JsonCommandResponse;

  struct Fault {
    FaultKind Kind = FaultKind::None;
    int32_t Status = 0;
  };

  Fault TakeFault(std::string_view action);
  Answer Finish(Batch& batch) const;
  /// Never throws: a failure is a status.
  Response Respond(Batch& batch, const JsonCommand& sent, Fault fault);
  Response RunOnce(Batch& batch, const JsonCommand& sent, Fault fault);
  /// One that the player's game has predicted. `time`: of its rule; 0 if it does not run again.
  void NoteAction(Batch& batch, std::string_view player, std::string_view token, int64_t time);

  Backend& backend_;
  Replies replies_;
};

}  // namespace Vantor
