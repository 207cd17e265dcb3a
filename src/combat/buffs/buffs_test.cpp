#include <gtest/gtest.h>

#include "combat/abilities/ability_sim_component.h"
#include "combat/buffs/buff_controller.h"
#include "combat/buffs/buff_manager.h"
#include "combat/buffs/buff_sim_component.h"
#include "combat/health/damage_manager.h"
#include "combat/health/health_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "core/utils/sim_rand.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "match/battle_network_context.h"
#include "script/script_component.h"
#include "testing/allocation_counter.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

using Id = BuffsColumnId;
using Texts = std::vector<std::string>;

TEST(BuffArithmetic, ApplyBuffModifierSupportsEachValueOfBuffApplyAs) {
  struct Case {
    BuffApplyAs As;
    int Value, Max, BuffValue, Stacks, Result;
  };
  using enum BuffApplyAs;
  for (const Case& c : {
           Case{RelativePercent, 1000, 0, 20, 2, 1440},
           Case{RelativePercent, 50, 0, -7, 1, 47},
           Case{RelativePercentOfMax, 1000, 500, 10, 3, 1150},
           Case{RelativePercentOfMax, 1000, 0, 10, 3, 1000},
           Case{Relative, 1000, 0, -100, 3, 700},
           Case{Relative, 1000, 0, 2'000'000'000, 2, INT32_MAX},
           Case{AbsolutePercent, 1000, 0, 50, 2, 250},
           Case{AbsolutePercentOfMax, 1000, 400, 50, 3, 600},
           Case{Absolute, 1000, 0, 7, 2, 14},
           Case{Absolute, 1000, 0, 7, 0, 1000},
       }) {
    EXPECT_EQ(Buff::ApplyBuffModifier(c.Value, c.Max, c.BuffValue, c.Stacks, c.As), c.Result)
        << EnumTable<BuffApplyAs>::GetName(c.As) << " of " << c.BuffValue;
  }
}

TEST(BuffArithmetic, RemainingTimeChangesByTheSameAmountAsTheDuration) {
  EXPECT_EQ(Buff::UpgradeTime(300, 1000, 1200), 500);
  EXPECT_EQ(Buff::UpgradeTime(300, 1000, 500), 0);
  for (const auto& [left, total] : {std::pair(-1, 500), std::pair(300, -1)}) {
    EXPECT_EQ(Buff::UpgradeTime(left, 1000, total), total);
  }
}

/// Most of these tests apply buffs to `owner`, some of them with `enemy` as the source.
class Buffs : public testing::Test {
 protected:
  void TearDown() override { EXPECT_EQ(world.GetErrors(), expected_errors); }

  /// Defines a buff that never ends and can have any number of stacks, unless `more` sets other
  /// limits. `more`: further columns of the buff's row.
  static void Define(std::string_view uid, const char* modifier, const char* apply_as,
                     const char* value, TestWorld::Cells more = {}) {
    TestWorld::AddRow(uid, {{Id::Modifier, modifier},
                            {Id::ApplyValueAs, apply_as},
                            {Id::ValueFormula, value},
                            {Id::DurationFormula, "-1"}});
    TestWorld::AddRow(uid, more);
  }
  static void Define(std::string_view uid, TestWorld::Cells cells) {
    Define(uid, "None", "Relative", "0", cells);
  }
  void Apply(std::string_view uid, const Entity* source = nullptr) {
    controller.ApplyBuffStack(source ? source->GetInstanceId() : InstanceId(), owner, uid);
  }
  uint32_t Count(std::string_view uid) const { return buffs.GetTotalStacks({}, uid); }

  Texts expected_errors;
  TestWorld world{TestWorld::SAMPLE_CONTENT};
  BuffController& controller = *GameService::GetSim().BuffController;
  Entity& owner = world.AddFighter("charEmber", 'a', {});
  Entity& enemy = world.AddFighter("charEmber", 'b', {0, 0, 10});
  BuffSimComponent& buffs = *owner.Get<BuffSimComponent>();
  EventObservers events;
};

TEST_F(Buffs, TheContentRowDefinesTheMaximumStacksAndTheDuration) {
  struct Case {
    const char* Name;
    const char* Limit;
    bool IsRefreshing;
    /// The number of stacks after three applications of the buff, 10 steps apart.
    uint32_t Stacks;
    /// How many steps the buff lasts after it was applied for the third time.
    int StepsLeft;
  };
  for (const Case& c : {
           Case{"no limit", "0", false, 3, 0},
           Case{"refreshing", "2", true, 2, 20},
           Case{"single", "1", false, 1, 20},
       }) {
    SCOPED_TRACE(c.Name);
    Define(c.Name, {{Id::MaxStackFormula, c.Limit},
                    {Id::IsRefreshing, c.IsRefreshing},
                    {Id::DurationFormula, "1000"}});
    for (int i = 0; i < 3; i++) {
      world.Step(10);
      Apply(c.Name);
    }
    world.Step(c.StepsLeft);
    EXPECT_EQ(Count(c.Name), c.Stacks);
    world.Step();
    EXPECT_FALSE(buffs.HasBuff({}, c.Name));
  }
  Define("never", {{Id::MaxStackFormula, "-1"}});
  Apply("never");
  EXPECT_FALSE(buffs.HasBuff({}, "never"));
}

TEST_F(Buffs, CanDamageOrHealTheOwnerPeriodically) {
  struct Case {
    const char* Modifier;
    const char* ApplyAs;
    const char* Value;
    int32_t FirstDelay, Delay;
    /// The change of health immediately after two stacks were added, and the total change at the
    /// buff's end. At the beginning, the health is 500 of 1000.
    int AtOnce, InAll;
  };
  auto& health = *owner.Get<HealthSimComponent>();
  health.SetMaxHealthFormula("1000");
  health.ComputeMaxHealth();
  int number = 0;
  for (const Case& c : {
           Case{"DamageOverTime", "Relative", "60000", 1000, 1000, 0, -3 * 17},
           Case{"DamageOverTime", "Relative", "60000", -1, 1400, 0, -2 * 17},
           Case{"HealingOverTime", "Relative", "20000", 0, 1000, 50, 4 * 50},
           Case{"HealingOverTime", "Relative", "20000", 100, -1, 0, 50},
           Case{"HealingOverTime", "Relative", "20000", 3020, 1000, 0, 0},
           Case{"Health", "RelativePercentOfMax", "-5", 500, -1, 0, -100},
           Case{"Health", "RelativePercent", "10", 500, -1, 0, 105},
       }) {
    const std::string uid = "periodic" + std::to_string(number++);
    SCOPED_TRACE(uid);
    Define(uid, c.Modifier, c.ApplyAs, c.Value,
           {{Id::DurationFormula, "3000"},
            {Id::FirstProcDelay, c.FirstDelay},
            {Id::ProcDelay, c.Delay}});
    health.SetCurrentHealth(500);
    Apply(uid);
    Apply(uid);
    EXPECT_EQ(world.GetHealth(owner), 500 + c.AtOnce);
    world.Step(80);
    EXPECT_EQ(world.GetHealth(owner), 500 + c.InAll);
  }
}

TEST_F(Buffs, ApplyPercentagesToDamageBeforeFixedAmounts) {
  Define("flat", "Damage", "Relative", "10");
  Define("half more", "Damage", "RelativePercent", "50");
  Define("on fire", "Damage", "RelativePercent", "100",
         {{Id::TargetValidators, Texts{"fire", "tagLocal"}}});
  Define("sharp", "DamageRating", "RelativePercent", "20");
  Define("coat", "Defense", "Relative", "-30");
  Define("plate", "DefenseRating", "Relative", "2000");
  for (const char* uid : {"flat", "half more", "on fire", "sharp"}) Apply(uid);
  controller.ApplyBuffStack({}, enemy, "coat");

  DamageCause cause{.Source = owner.GetInstanceId()};
  EXPECT_EQ(DamageManager::DamageEntity(100, enemy, cause), 100 * 3 / 2 + 10 - 30);
  EXPECT_EQ(DamageManager::DamageEntity(2, enemy, cause), 0);
  constexpr std::string_view kFire[] = {"fire"};
  cause.Tags = kFire;
  EXPECT_EQ(DamageManager::DamageEntity(100, enemy, cause), 100 * 2 * 3 / 2 + 10 - 30);

  const DamageManager& damage = *GameService::Get().DamageManager;
  EXPECT_EQ(damage.CalculateBaseDamage(10000, &enemy, cause), 125);
  controller.ApplyBuffStack({}, enemy, "plate");
  EXPECT_EQ(damage.CalculateBaseDamage(10000, &enemy, cause), 100);
}

TEST_F(Buffs, UseNoRandomNumberIfTheirChanceIs100Percent) {
  Define("sure", "Defense", "Relative", "-1");
  Define("never", "Defense", "Relative", "-10", {{Id::ProcChanceFormula, "0"}});
  Apply("sure");
  SimRand rng;
  EXPECT_EQ(DamageManager::DamageEntity(50, owner, {.Rng = &rng}), 49);
  EXPECT_EQ(rng.Count, 0);
  Apply("never");
  EXPECT_EQ(DamageManager::DamageEntity(50, owner, {.Rng = &rng}), 49);
  EXPECT_EQ(rng.Count, 1);
  EXPECT_EQ(DamageManager::DamageEntity(50, owner, {}), 39);
}

TEST_F(Buffs, CanChangeSpeedAndWeaponHeatAndAbilityCooldown) {
  const auto& weapon = *owner.Get<WeaponSimComponent>();
  const auto& ability = *owner.Get<AbilitySimComponent>();
  const std::pair<const char*, std::function<int()>> cases[] = {
      {"Movement", [&] { return owner.Get<MovementSimComponent>()->GetTotalSpeed() * 1000; }},
      {"AbilityCooldown", [&] { return ability.GetTotalAbilityCooldown(); }},
      {"WeaponHeatGeneration", [&] { return weapon.GetTotalHeatPerShot(); }},
      {"WeaponNormalCooling", [&] { return weapon.GetTotalNormalCoolingPerSec(); }},
      {"WeaponOverheatCooling", [&] { return weapon.GetTotalOverheatCoolingPerSec(); }},
  };
  for (const auto& [modifier, read] : cases) {
    const int before = read();
    ASSERT_GT(before, 0) << modifier;
    Define(modifier, modifier, "RelativePercentOfMax", "100");
    Apply(modifier);
    Apply(modifier);
    EXPECT_EQ(read(), 3 * before) << modifier;
    controller.RemoveBuffStack({}, owner, modifier);
    EXPECT_EQ(read(), 2 * before) << modifier;
  }
}

TEST_F(Buffs, DisableCapabilitiesAndGrantTagsUntilTheLastSuchBuffEnds) {
  Define("stun", "IncapacitateAll", "Relative", "0",
         {{Id::GrantTags, Texts{"dizzy"}}, {Id::StatusEffect, 2}});
  Define("dust", "IncapacitateAim", "Relative", "0",
         {{Id::GrantTags, Texts{"dizzy"}}, {Id::StatusEffect, 1}});
  const auto describe = [&] {
    world.Step();
    return Format("{0} {1} {2} {3}", owner.Get<WeaponSimComponent>()->IsEnabled(),
                  owner.Get<LookSimComponent>()->IsEnabled(),
                  EntityTagUtils::HasTag(owner, "dizzy"), buffs.GetTopStatusEffect());
  };
  for (const char* uid : {"stun", "stun", "dust"}) Apply(uid);
  controller.RemoveBuffStack({}, owner, "stun");
  EXPECT_EQ(describe(), "False False True 2");
  controller.RemoveBuffStack({}, owner, "stun");
  EXPECT_EQ(describe(), "True False True 1");
  controller.RemoveBuffStack({}, owner, "dust");
  EXPECT_EQ(describe(), "True True False 0");
}

TEST_F(Buffs, ChainsOfBuffsAndTagsThatGrantEachOtherAreLimited) {
  constexpr int kLength = 100;
  const auto name = [](const char* kind, int i) { return kind + std::to_string(i); };
  for (int i = 0; i < kLength; i++) {
    Define(name("buff", i), {{Id::GrantTags, Texts{name("tag", i)}}});
    TestWorld::AddRow(name("tag", i), {{TagsColumnId::BuffEffects, Texts{name("buff", i + 1)}}});
  }
  Apply("buff0");
  EXPECT_EQ(Count("buff32"), 1);
  EXPECT_EQ(Count("buff33"), 0);
  controller.RemoveBuffStack({}, owner, "buff0");
  EXPECT_EQ(Count("buff32"), 0);
  const char* error =
      "BuffEffects of tag32 in Tags: buffs and tags grant each other more than 32 times";
  expected_errors = {error, error};
}

TEST_F(Buffs, TagsCanBlockNewBuffsAndRemoveExistingOnes) {
  Define("oil", {{Id::ApplyRestrictions, Texts{"tagClockwork"}}});
  Define("fire", {{Id::Tags, Texts{"hot"}}, {Id::CancelTags, Texts{"hot"}}});
  Define("rain", {{Id::CancelTags, Texts{"hot"}}});
  Define("coat", {{Id::PreventTags, Texts{"hot"}}});
  Apply("oil");
  EXPECT_EQ(Count("oil"), 0U);
  Apply("fire");
  Apply("fire", &enemy);
  Apply("coat");
  Apply("fire");
  EXPECT_EQ(Count("fire"), 2U);
  EXPECT_EQ(buffs.GetTotalStacks(enemy.GetInstanceId(), "fire"), 1U);
  Apply("rain");
  EXPECT_FALSE(buffs.HasBuff({}, "fire"));
}

TEST_F(Buffs, RecordTheirChangesInOrderForClients) {
  GameService::GetSim().BattleNetworkContext.Create().LinkNetworkIdAndInstanceId(
      7, enemy.GetInstanceId());
  buffs.StartChangelist();
  events.OnSim(EventId::BuffUpdated, [&](const BuffUpdateInfo& update) {
    if (update.IsApplied()) buffs.RemoveBuff(update.SourceInstanceId, update.Info->Uid);
  });
  for (int i = 0; i < 10; i++) Apply("buff_singed", &enemy);
  const std::vector<BuffNetworkInfo>& changes = buffs.GetChangelist();
  ASSERT_EQ(changes.size(), 20U);
  EXPECT_EQ(changes[0].UpdateType, BuffNetworkType::AddStack);
  EXPECT_EQ(changes[1].UpdateType, BuffNetworkType::RemoveBuff);
  EXPECT_EQ(changes[1].SourceNetId, 7U);
  EXPECT_EQ(GameService::Get().BuffManager->GetBuffUid(changes[1].BuffUidIndex), "buff_singed");
}

TEST(BuffsOnAClient, AreOnlyAddedAndRemovedByTheServer) {
  TestWorld world(TestWorld::SAMPLE_CONTENT, true);
  Entity& owner = world.AddFighter("charEmber", 'a', {});
  auto& buffs = *owner.Get<BuffSimComponent>();
  BuffController& controller = *GameService::GetSim().BuffController;
  controller.ApplyBuffStack({}, owner, "buff_singed");
  EXPECT_TRUE(buffs.GetBuffs().empty());
  buffs.AddBuffStack({}, controller.GetBuffInfo("buff_singed"));
  world.Step(200);
  EXPECT_TRUE(buffs.HasBuff({}, "buff_singed"));
  EXPECT_EQ(buffs.GetTotalStacks({}, "buff_singed"), 0U);
}

TEST_F(Buffs, TheOwnerCanBeDestroyedDuringAnyEventOfABuff) {
  Define("all", "IncapacitateAll", "Relative", "0",
         {{Id::GrantTags, Texts{"a", "b"}}, {Id::DurationFormula, "100"}});
  Define("burn", "DamageOverTime", "Relative", "60000", {{Id::DurationFormula, "100"}});
  using enum EventId;
  for (const EventId id : {TagAdded, TagRemoved, IncapacitateStateChanged, AimEnabledOrDisabled,
                           BuffUpdated, EntityDamaged}) {
    for (const int fatal_time : {1, 2}) {
      const EntityHandle doomed = &world.AddFighter("charEmber", 'a', {});
      Entity* heir = nullptr;
      int times = 0;
      events.OnSim(id, [&] {
        if (++times != fatal_time) return;
        world.Destroy(*doomed.Get());
        heir = &world.AddFighter("charTollClerk", 'a', {});
      });
      for (const char* uid : {"all", "burn"}) {
        if (doomed) controller.ApplyBuffStack({}, *doomed.Get(), uid);
      }
      world.Step(5);
      events.Clear();
      SCOPED_TRACE(EnumTable<EventId>::GetName(id));
      ASSERT_TRUE(heir);
      EXPECT_TRUE(heir->Get<LookSimComponent>()->IsEnabled());
      EXPECT_FALSE(EntityTagUtils::HasAnyTag(*heir, Texts{"a", "b"}));
      EXPECT_EQ(world.GetHealth(*heir), heir->Get<HealthSimComponent>()->GetMaxHealth());
      world.Destroy(*heir);
    }
  }
}

TEST_F(Buffs, RunASeparateScriptForEachSource) {
  TestScript::Provide("script_glow", "n: OnEnabledEventNode");
  Define("glow", {{Id::ApplyScriptId, "script_glow"}});
  Apply("glow");
  Apply("glow", &enemy);
  world.Step();
  const auto& scripts = *owner.Get<ScriptComponent>();
  const std::string key = "BUFF_glow_" + enemy.GetInstanceId().ToText();
  EXPECT_TRUE(scripts.IsRunning(key));
  buffs.RemoveBuff(enemy.GetInstanceId(), "glow");
  EXPECT_FALSE(scripts.HasLoaded(key));
  EXPECT_TRUE(scripts.IsRunning("BUFF_glow"));
}

TEST_F(Buffs, NeedNoMemoryAllocationsAfterTheFirstUse) {
  Define("blink", "IncapacitateAim", "Relative", "0",
         {{Id::GrantTags, Texts{"dizzy"}}, {Id::DurationFormula, "100"}});
  const auto run = [&] {
    Apply("buff_singed", &enemy);
    Apply("blink");
    world.Step(100);
  };
  run();
  const AllocationCounter allocations;
  run();
  EXPECT_EQ(allocations.GetCount(), 0);
}

}  // namespace
}  // namespace Vantor
