#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Vantor {

struct BattleMatchInfo;
class MatchmakingController;

namespace TarvoShared {
struct FindMatchResult;
}

/// Searches for an opponent in the arena, and fills in the match from the backend's reply. Hold it
/// by `std::shared_ptr`; no callback runs after its destruction.
class BattleMatchManager : public std::enable_shared_from_this<BattleMatchManager> {
 public:
  using OnResult = std::function<void(const TarvoShared::FindMatchResult&)>;

  BattleMatchManager();

  /// `on_match` is called when an opponent was found, `on_get_result` with replies without a match.
  void StartSearch(std::function<void()> on_match, OnResult on_get_result,
                   std::vector<std::string> characters, std::string squad, std::string map_id);
  /// Cancels the search with the next poll.
  void Stop();
  /// Cancels the search at once, with a last poll.
  void Cleanup();

  int32_t GetNumberOfOpponents() const;
  const std::shared_ptr<BattleMatchInfo>& GetMatchInfo() const { return match_info_; }

 private:
  void Match(const TarvoShared::FindMatchResult& match);

  const std::shared_ptr<BattleMatchInfo> match_info_;
  std::function<void()> on_match_;
  std::shared_ptr<MatchmakingController> controller_;
};

}  // namespace Vantor
