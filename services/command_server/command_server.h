#pragma once

#include <cstdint>
#include <mutex>
#include <string>
#include <string_view>

#include "backend/client/batch_records.h"
#include "services/command_server/local_args.h"

namespace Vantor {

struct Backend;

/// What goes back over the web.
struct Answer {
  std::string Body = {};
  int HttpStatus = 200;
  /// For the faults that only the connection can have.
  FaultKind Fault = FaultKind::None;
};

/// Runs the batches of all players, one at a time, from any thread. A command is answered only when
/// all that it did is stored, and one that comes again gets the same answer without being run.
class CommandServer {
 public:
  /// For how long, in milliseconds, an answer is kept for its command's return. That to a player's
  /// last action stays: a device may sleep for hours before it sends the command again.
  static constexpr int64_t REPLY_LIFETIME = 600'000;
  static constexpr size_t MAX_BATCH_SIZE = 100;

  /// The backend must outlive it.
  explicit CommandServer(Backend& backend) : backend_(backend) {}

  Answer AnswerDirector();
  /// `is_local`: it comes from the same machine.
  Answer AnswerBatch(std::string_view body, bool is_local);
  /// Does something else with the backend while no command runs.
  auto Run(const auto& work) {
    const std::lock_guard lock(mutex_);
    return work();
  }

 private:
  using JsonCommand = Corvane::Tarvo::JsonCommand;
  using JsonRequest = Corvane::Tarvo::JsonRequest;
  using Response = Corvane::Tarvo::JsonCommandResponse;

  struct Fault {
    FaultKind Kind = FaultKind::None;
    int32_t Status = 0;
  };

  Fault TakeFault(std::string_view action);
  Answer RunBatch(const JsonRequest& request, bool is_local);
  /// Never throws: a failure is a status.
  Response Respond(const JsonRequest& request, const JsonCommand& sent, bool is_local, Fault fault);
  Response RunOnce(const JsonRequest& request, const JsonCommand& sent, bool is_local, Fault fault);

  Backend& backend_;
  std::mutex mutex_;
};

}  // namespace Vantor
