#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "testing/test_account.h"

namespace Vantor::TarvoShared {

/// Searches for ways to gain money without battles, by trying all purchases and exchanges. Each
/// deal is tried at many moments, since random contents depend on the time, and a modified game can
/// wait for the best.
class DealSearch {
 public:
  /// `account` must outlive this. `moments`: at how many successive seconds to try each deal, from
  /// the account's time on.
  DealSearch(TestAccount& account, int moments);

  /// The last deal of a chain by which money grows without limit; empty if there is none.
  const std::string& GetEndlessGain() const { return endless_gain_; }
  /// The value of the account's money in pennies.
  double GetWealth() const;
  /// Makes profitable deals until there are none, but no more than `count`.
  void MakeGains(int count);

 private:
  struct Deal {
    std::string Name;
    std::function<void(PlayerModel&)> Make;
    /// Can be repeated without limit.
    bool IsEndless = false;
  };
  /// How many of each item a deal adds to the account; negative if it takes them.
  using Change = std::map<std::string, int64_t, std::less<>>;

  std::vector<Deal> ListDeals(const PlayerModel& player) const;
  /// Empty if the rules refuse the deal.
  std::optional<Change> Try(const Deal& deal, const PlayerModel& player) const;
  void FindWorths();
  double GetWorth(const Change& change) const;

  TestAccount& account_;
  const int moments_;
  /// The value of each currency in pennies.
  std::map<std::string, double, std::less<>> worths_ = {{"item_cur_soft", 1}};
  std::string endless_gain_;
};

/// Compares two ways to spend one day with the same account, in pennies.
struct MoneyOfADay {
  /// The gain from tasks, gifts, simulated missions, and deals at their best moments.
  double ByClicking = 0;
  /// The gain of a player who fights many battles.
  double ByPlaying = 0;
  std::string EndlessGain;

  /// `days`: days of play before the comparison.
  static MoneyOfADay Compare(int days, int moments);
};

}  // namespace Vantor::TarvoShared
