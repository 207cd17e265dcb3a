#pragma once

#include <cstdint>
#include <map>
#include <random>
#include <string>
#include <string_view>
#include <vector>

#include "testing/test_account.h"

namespace Vantor::TarvoShared {

/// The habits of a simulated player, which are the same at each visit.
struct PlayStyle {
  std::string_view Name;
  /// Hours of the day.
  std::vector<int> VisitHours;
  // Battles at each visit.
  int Missions = 0;
  int Matches = 0;
  int WinPercent = 0;
  /// Whether the player heals tired heroes with broth, and has single heroes simulate missions.
  bool UsesBroth = false;
  /// Skips every `DayOff`th day; 0 for none.
  int DayOff = 0;

  static const PlayStyle BEGINNER;
  static const PlayStyle REGULAR;
  static const PlayStyle EAGER;
};

/// Plays an account for months by the game's rules, but without real battles: results are random,
/// and stronger heroes win more missions. Saves for the upgrade with the most power for its price.
/// The same seed gives the same results.
class SimulatedPlayer {
 public:
  explicit SimulatedPlayer(const PlayStyle& style, uint32_t seed = 1);

  void PlayDay();
  /// From now on the player buys no upgrades and nothing in the shop.
  void BeginToSave() { saves_ = true; }
  int GetDay() const { return day_; }

  TestAccount& GetAccount() { return account_; }
  const PlayerModel& GetPlayer() const { return *account_.Player; }
  int32_t CountHeld(std::string_view item) const;
  /// How many more of an item all heroes can use until nothing is left to improve. 0 unless it is
  /// an experience item, a keepsake or an upgrade.
  int32_t CountUses(std::string_view item) const;
  /// Experience items, keepsakes and upgrades of which the player has over 20 more than the heroes
  /// can use, such as "30 upgrade_weapon".
  std::string DescribeSurplus() const;
  /// How many of a month's gifts the account has no more use for.
  int CountUselessGifts() const;
  /// Days on which, at least once, there was a rested hero but no mission for him.
  int GetDaysStuck() const { return days_stuck_; }
  /// A line of the table that has the headings `GetTitles`.
  std::string Describe() const;
  static std::string GetTitles();

  // Parts of a visit that need no battle.

  void Claim();
  void SendHeroesAlone();

 private:
  PlayerModel& Player() { return *account_.Player; }
  int Draw(int count) { return static_cast<int>(random_() % static_cast<uint32_t>(count)); }
  /// Applies a rule to the account; false if it refuses.
  bool Try(const std::function<void()>& rule);

  void Visit();
  void TakeLoginRewards();
  void FollowSeason();
  void Improve();
  bool BuyBestImprovement();
  void Shop();
  bool WakeHero(std::string& hero);
  void PlayMission();
  void PlayMatch();

  const PlayStyle style_;
  std::mt19937 random_;
  TestAccount account_;
  int64_t begin_;
  int day_ = 0;
  int missions_won_ = 0;
  int days_stuck_ = 0;
  bool is_stuck_ = false;
  bool saves_ = false;
  bool lacks_items_ = false;
  std::string season_;
  bool has_fought_ = false;
};

}  // namespace Vantor::TarvoShared
