#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string_view>

#include "testing/career_moves.h"

namespace Vantor::TarvoShared {

struct TestAccount;

/// Plays an account day by day, with valid and invalid actions, and checks the account's invariants
/// after each of them. The same seed gives the same career.
class Career {
 public:
  struct Outcomes {
    int Done = 0;  // The rule was applied and changed the account.
    int Refused = 0;
  };

  /// Resets the account to that of a new player, and adds arena seasons to its content. `account`
  /// must outlive this; between two days its `Player` may be replaced, such as by one that was
  /// saved and loaded.
  Career(TestAccount& account, uint32_t seed);

  /// Plays three visits; afterwards it is the same hour of the next day. Throws a `CareerFault`,
  /// with day and action, if a rule breaks an invariant.
  void PlayDay();
  void PlayDays(int days);
  /// From now on, the content may be invalid. Rules may fail on unreadable dates and numbers, and
  /// give unknown items; but a rule that fails must still change nothing.
  void DistrustContent() { trusts_content_ = false; }

  /// The outcomes of all moves so far, by the name of the move.
  const std::map<std::string_view, Outcomes>& GetOutcomes() const { return outcomes_; }

 private:
  class EventCounter;

  void Try(const CareerMoves::Move& move);
  /// Applies the action and delivers its events; false if the rules refuse it.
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
