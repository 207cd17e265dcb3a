#pragma once

#include <cstdint>
#include <functional>
#include <random>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "content/schema.h"

namespace Vantor::TarvoShared {

struct OperationProgressGroup;
struct PlayerModel;
struct TestAccount;

/// Thrown if the rules of the account break an invariant.
class CareerFault : public std::logic_error {
 public:
  using logic_error::logic_error;

  static void Require(bool holds, const char* fault) {
    if (!holds) throw CareerFault(fault);
  }
};

/// The moves of a `Career`. `Choose` picks the arguments, now and then invalid ones, and returns an
/// action, which applies the rule and checks the result.
class CareerMoves {
 public:
  using Action = std::function<void()>;

  struct Move {
    std::string_view Name;
    Action (CareerMoves::*Choose)();
    /// How often the move is chosen, relative to other moves.
    int Weight;
    /// Repeating the action immediately must change nothing.
    bool IsOnce = false;
  };
  /// The weight of moves that client and backend make by themselves at each visit of the player.
  static constexpr int EACH_VISIT = 0;

  /// The account must outlive this.
  CareerMoves(TestAccount& account, uint32_t seed) : account_(account), random_(seed) {}

  static std::span<const Move> GetAll();
  const Move& DrawMove();
  /// A random number from 0 to `count` - 1.
  int32_t Draw(size_t count) { return static_cast<int32_t>(random_() % count); }

 private:
  Action EndTheSeason();
  Action RefreshOperations();
  Action RefreshStores();
  Action RefreshHeals();
  Action GrowEnergy();

  Action FinishMission();
  Action SimulateMission();
  Action FightInTheArena();
  Action ClaimMilestones();
  Action ClaimSeason();
  Action ClaimDailyOperation();
  Action ClaimPersistentOperation();
  Action ClaimDailyCrate();
  Action BuyItem();
  Action BuyBundle();
  Action Convert();
  Action Heal();
  Action Unlock();
  Action RankUp();
  Action Learn();
  Action UpgradeSlot();
  Action ChooseTeam();
  Action ChangeProfile();

  PlayerModel& GetPlayer() const;
  bool TriesNonsense() { return Draw(10) == 0; }
  std::string PickRow(Pellix::SheetIndex sheet);
  std::string PickCharacter();
  std::string PickOperation(const OperationProgressGroup& group);
  /// Records what may happen only once, such as a reward; throws if it was already recorded.
  void RequireFirst(const std::string& grant);

  TestAccount& account_;
  std::mt19937 random_;
  std::set<std::string> grants_;
  std::string season_;
};

}  // namespace Vantor::TarvoShared
