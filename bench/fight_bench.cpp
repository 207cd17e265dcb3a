#include <algorithm>
#include <chrono>
#include <vector>

#include "combat/projectiles/projectile_manager.h"
#include "compare.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "game/game_service.h"
#include "testing/test_fight.h"

namespace Vantor {
namespace {

/// A fight that has run for a while and never ends: 12 fighters with their behaviour trees, buffs
/// and scripts, and 40 projectiles in the air.
class Brawl {
 public:
  /// Begins one fight on a map.
  Brawl() : fight_(TestFight::GetBrawl()) { WarmUp(); }
  /// Begins `count` fights side by side, outside of the map, which has no room for them.
  explicit Brawl(int count) : fight_(FightSetup()) {
    const FightSetup setup = TestFight::GetBrawl();
    for (int i = 1; i <= count; i++) {
      AddLine(setup.A, 'a', {100 * static_cast<float>(i), 0, -8});
      AddLine(setup.B, 'b', {100 * static_cast<float>(i), 0, 8});
    }
    WarmUp();
  }

  /// Does the program's work between steps, such as freeing memory. Call this now and then.
  void FinishFrame() { fight_.FinishFrame(); }

  /// Steps the fight, and returns how many seconds that took.
  double Step() {
    TopUpProjectiles();
    const auto start = std::chrono::steady_clock::now();
    fight_.StepUndying();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  }

 private:
  static constexpr size_t FIGHTERS = 12;
  static constexpr size_t PROJECTILES = 40;

  void AddLine(const FightSide& side, char team, Vector3 place) {
    for (const auto* uids : {&side.Heroes, &side.Troops}) {
      for (const std::string& uid : *uids) {
        fight_.AddTroop(uid, team, place).Get<MovementSimComponent>()->SetBaseSpeed(0);
        place.X += 3;
      }
    }
  }

  void WarmUp() {
    for (int i = 0; i < 400; i++) Step();
  }

  /// Adds projectiles toward the other side, since the fighters alone keep fewer in the air.
  void TopUpProjectiles() {
    ProjectileManager& manager = *GameService::Get().ProjectileManager;
    const std::vector<EntityHandle>& fighters = fight_.GetFighters();
    const auto wanted = static_cast<int>(fighters.size() / FIGHTERS * PROJECTILES);
    for (int missing = wanted - manager.GetLiveCount(); missing > 0; missing--, shots_++) {
      const size_t index = shots_ % fighters.size();
      const EntityHandle& source = fighters[index];
      const EntityHandle& target =
          fighters[index - index % FIGHTERS + (index + FIGHTERS / 2) % FIGHTERS];
      manager.ShootProjectile("proj_flare",
                              {.StartPosition = source.Find<LocationSimComponent>()->GetPosition(),
                               .EndPosition = target.Find<LocationSimComponent>()->GetPosition(),
                               .Source = source.Get(),
                               .Target = target.Get()});
    }
  }

  TestFight fight_;
  size_t shots_ = 0;
};

template <int... count>
void StepBrawl(benchmark::State& state) {
  Brawl brawl{count...};
  int steps = 0;
  for ([[maybe_unused]] const auto _ : state) {
    brawl.Step();
    constexpr int kStepsWithoutFrame = 50;
    if (++steps % kStepsWithoutFrame != 0) continue;
    state.PauseTiming();
    brawl.FinishFrame();
    state.ResumeTiming();
  }
}

double GetSlowStepOfBrawl() {
  Brawl brawl;
  std::vector<double> seconds(5000);
  std::ranges::generate(seconds, [&] {
    brawl.FinishFrame();
    return brawl.Step();
  });
  std::ranges::sort(seconds);
  return seconds[seconds.size() * 99 / 100];
}

}  // namespace
}  // namespace Vantor

namespace Pellix {

void RegisterFightBenchmarks() {
  Limit("a step of 12 fighters and 40 projectiles", 150, Vantor::StepBrawl<>);
  LimitLongest("the same in 99 of 100", 600, Vantor::GetSlowStepOfBrawl);
  Compare("a step of 120 fighters and 400 projectiles", Vantor::StepBrawl<10>, "a tenth of them",
          Vantor::StepBrawl<1>);
}

}  // namespace Pellix
