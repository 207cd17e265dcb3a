#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Corvane::Tarvo::inline Client {
class CommandCallResult;
class RequestQueue;
}  // namespace Corvane::Tarvo::inline Client

namespace Vantor {

namespace TarvoShared {
struct FindMatchResult;
}

/// One search for an arena match. It polls the backend a second after each answer, until an answer
/// names a room or ends the search.
///
/// Hold it by `std::shared_ptr`. Its polls keep it alive, and call back even after `Cleanup`, since
/// the backend may have found an opponent meanwhile: the handlers must hold their owner weakly.
class MatchmakingController : public std::enable_shared_from_this<MatchmakingController> {
 public:
  // In seconds.
  static constexpr int FIND_MATCH_INTERVAL = 1;
  static constexpr int TOO_LONG_TO_MATCH = 60;

  using OnMatchHandler = std::function<void(const TarvoShared::FindMatchResult&)>;

  struct Search {
    int32_t Players = 0;
    std::vector<std::string> Characters = {};
    std::string Squad = {};
    std::string MapId = {};
    /// Called once, with the answer that names a room.
    OnMatchHandler OnMatch = {};
    /// Called with answers that name no room; may be null.
    OnMatchHandler OnGetMatchResult = {};
    /// Returns the ping to a region in milliseconds; may be null.
    std::function<float(std::string_view region)> GetPing = {};
  };

  /// The player must be logged in.
  explicit MatchmakingController(Search search);

  /// Starts polling, but sends nothing within this call.
  void FindMatch();
  /// Cancels the search with the next poll.
  void Cancel();
  /// Cancels the search at once, with an extra poll.
  void Cleanup();

  /// `FindMatchResult::Count` of the last answer; 0 if there was none.
  int32_t GetCount() const { return count_; }

 private:
  void ScheduleFindMatch(int interval);
  void CancelScheduledPoll();
  void CallFindMatch();
  void OnPlayerMatchResult(Corvane::Tarvo::CommandCallResult& result);
  void OnMatchFound(const TarvoShared::FindMatchResult& match);
  void LogRequestInfo(std::string_view message_type) const;
  void CheckAndLogTooLongToMatch();

  const Search search_;
  const std::shared_ptr<Corvane::Tarvo::RequestQueue> queue_;
  const std::string region_;
  int32_t find_match_id_ = 0;
  int32_t match_request_id_ = 0;
  int32_t count_ = 0;
  // Seconds since 1970.
  int64_t time_started_ = 0;
  int64_t time_last_scheduled_ = 0;
  bool is_cancelled_ = false;
  bool did_get_match_ = false;
  bool is_long_match_time_logged_ = false;
};

}  // namespace Vantor
