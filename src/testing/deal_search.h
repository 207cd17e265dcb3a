#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "testing/test_account.h"

namespace Vantor::TarvoShared {

/// Looks for ways to make money without a battle, by trying all that the rules sell and exchange.
/// Each deal is tried at many moments: what is drawn depends on the time, so a changed game can
/// wait for the best.
class DealSearch {
 public:
  /// `account` is lent. `moments`: seconds from its present on.
  DealSearch(TestAccount& account, int moments);

  /// A way by which money grows without end; empty if there is none.
  const std::string& GetEndlessGain() const { return endless_gain_; }
  /// What all money of the account would be in pennies.
  double GetWealth() const;
  /// Makes deals by which that grows until there are none, but no more than `count`.
  void MakeGains(int count);

 private:
  struct Deal {
    std::string Name;
    std::function<void(PlayerModel&)> Make;
    /// Can be made as often as one likes.
    bool IsEndless = false;
  };
  /// What a deal gives and, below 0, takes.
  using Change = std::map<std::string, int64_t, std::less<>>;

  std::vector<Deal> ListDeals(const PlayerModel& player) const;
  /// None if the rules refuse.
  std::optional<Change> Try(const Deal& deal, const PlayerModel& player) const;
  void FindWorths();
  double GetWorth(const Change& change) const;

  TestAccount& account_;
  const int moments_;
  /// In pennies, by currency.
  std::map<std::string, double, std::less<>> worths_ = {{"item_cur_soft", 1}};
  std::string endless_gain_;
};

/// What two owners of the same account make of one day, in pennies.
struct MoneyOfADay {
  /// By all tasks, gifts and deals, each at its luckiest moment, but without a battle.
  double ByClicking = 0;
  /// By playing as somebody does who comes often and wins.
  double ByPlaying = 0;
  std::string EndlessGain;

  /// They part after so many days of play.
  static MoneyOfADay Compare(int days, int moments);
};

}  // namespace Vantor::TarvoShared
