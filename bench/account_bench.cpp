#include <algorithm>
#include <random>

#include "compare.h"
#include "player_model/rules/campaign_rules.h"
#include "player_model/rules/purchase_rules.h"
#include "player_model/rules/swear_filter.h"
#include "testing/career.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

/// An account that has been played for four days. Loot and bundles with an end date are still
/// available, so that the rules must read these dates.
struct PlayedAccount : TestAccount {
  PlayedAccount() { Career(*this, 1).PlayDays(4); }
};

void Copy(benchmark::State& state) {
  const PlayedAccount account;
  for ([[maybe_unused]] const auto _ : state) benchmark::DoNotOptimize(account.Player->Clone());
}

/// Applies a rule and delivers its events. Each run has other random numbers.
Pellix::Measured Applying(void (*rule)(PlayerModel&)) {
  return [rule](benchmark::State& state) {
    PlayedAccount account;
    for ([[maybe_unused]] const auto _ : state) {
      account.Context.Time++;
      rule(*account.Player);
      account.Context.EventManager.Flush();
    }
  };
}

void BuyMoney(PlayerModel& player) {
  player.Inventory->AddItem("item_cur_hard", 15);
  PurchaseItem(player, "store_currency", "item_cur_soft", 1000, 0, false);
}

void BuyCrate(PlayerModel& player) {
  player.Inventory->AddItem("item_cur_hard", 60);
  PurchaseItem(player, "store_crates", "crate_iron", 1, 1, false);
}

/// All heroes have rested, and earn rewards.
void WinMission(PlayerModel& player) {
  player.CharSelection = {"charRook", "charEmber", "charRook"};
  for (const auto& [uid, character] : player.Characters) character->NextRewardEligibleTimestamp = 0;
  BattleResult battle;
  battle.MissionUid = "mission_bell_1";
  battle.Stars = 3;
  benchmark::DoNotOptimize(FinishMission(player, "mission_bell_1", battle));
}

void PlayHundredDays(benchmark::State& state) {
  for ([[maybe_unused]] const auto _ : state) {
    TestAccount account;
    Career(account, 1).PlayDays(100);
  }
}

/// Filters the chat of an evening. `words`: the length of the filter's list.
Pellix::Measured FilterWith(int words) {
  return [words](benchmark::State& state) {
    const TestAccount account;
    std::mt19937 random(1);
    const auto make_word = [&] {
      std::string word;
      for (uint32_t i = 0; i < 4 + random() % 6; i++) {
        word += static_cast<char>('a' + random() % 26);
      }
      return word;
    };
    std::vector<std::string> list(words);
    std::ranges::generate(list, make_word);
    std::string talk;
    for (int i = 0; i < 2000; i++) talk += make_word() + ' ';
    const SwearFilter filter(list, "**** ", '*');
    for ([[maybe_unused]] const auto _ : state) benchmark::DoNotOptimize(filter.Filter(talk));
  };
}

}  // namespace
}  // namespace Vantor::TarvoShared

namespace Pellix {

void RegisterAccountBenchmarks() {
  using namespace Vantor::TarvoShared;
  const auto add = [](const std::string& subject, double microseconds, const Measured& measure) {
    Limit(subject, microseconds, measure);
    Compare(subject, measure, "a copy of the account", Copy);
  };
  add("a purchase", 20, Applying(BuyMoney));
  add("a crate, bought and opened", 20, Applying(BuyCrate));
  add("the end of a mission", 20, Applying(WinMission));
  Compare("2,000 words, filtered by a list of 10,000", FilterWith(10'000), "by a list of 100",
          FilterWith(100));
  add("a hundred days of a career", 2'000'000, PlayHundredDays);
}

}  // namespace Pellix
