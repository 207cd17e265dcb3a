#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string_view>

#include "testing/career_moves.h"

namespace Vantor::TarvoShared {

struct TestAccount;

/// Plays an account day by day, as players do and as they should not, and looks after each action
/// at what must always hold. The same seed gives the same career.
class Career {
 public:
  struct Outcomes {
    int Done = 0;  // And changed the account.
    int Refused = 0;
  };

  /// Makes the account that of a new player, and adds seasons of the arena to its content. It must
  /// outlive this; between two days its `Player` may be replaced, say by one that was saved and
  /// loaded.
  Career(TestAccount& account, uint32_t seed);

  /// Three visits, after which the clock stands at the same hour of the next day. Throws
  /// `CareerFault`, with day and action, when the rules break a promise.
  void PlayDay();
  void PlayDays(int days);
  /// From now on content may be invalid. Rules may then fail on unreadable dates and numbers, and
  /// give unknown items; but a rule that fails must still change nothing.
  void DistrustContent() { trusts_content_ = false; }

  /// By the names of all moves.
  const std::map<std::string_view, Outcomes>& GetOutcomes() const { return outcomes_; }

 private:
  class EventCounter;

  void Try(const CareerMoves::Move& move);
  /// False if the rules refuse.
  bool Apply(const CareerMoves::Action& action);
  void CheckAccount() const;

  TestAccount& account_;
  CareerMoves moves_;
  std::shared_ptr<EventCounter> events_;
  std::map<std::string_view, Outcomes> outcomes_;
  int day_ = 0;
  bool trusts_content_ = true;
};

}  // namespace Vantor::TarvoShared
