#include "compare.h"
#include "player_model/rules/campaign_rules.h"
#include "player_model/rules/purchase_rules.h"
#include "testing/career.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

/// An account that has been played for four days: the season's loot and the week's bundle are still
/// on, so that rules have their dates to read.
struct PlayedAccount : TestAccount {
  PlayedAccount() { Career(*this, 1).PlayDays(4); }
};

void Copy(benchmark::State& state) {
  const PlayedAccount account;
  for ([[maybe_unused]] const auto _ : state) benchmark::DoNotOptimize(account.Player->Clone());
}

/// With its operations and events, and each time with other draws.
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

/// All three have rested, and earn.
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
  add("a hundred days of a career", 2'000'000, PlayHundredDays);
}

}  // namespace Pellix
