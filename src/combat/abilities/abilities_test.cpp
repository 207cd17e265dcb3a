#include <gtest/gtest.h>

#include "combat/abilities/ability_sim_component.h"
#include "combat/abilities/passive_sim_component.h"
#include "combat/buffs/buff_controller.h"
#include "combat/buffs/buff_sim_component.h"
#include "combat/weapons/target_sim_component.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "entities/characters/entity_tag_utils.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "platform/math/quaternion.h"
#include "script/script_component.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

class Abilities : public testing::Test {
 protected:
  using Id = AbilitiesColumnId;

  Abilities() {
    TestScript::Provide("script_wait", R"(
start: OnEnabledEventNode
  Enabled -> wait.Trigger
wait: WaitNode
  Time = 1
  End -> end.Finish
end: FinishNode
)");
  }

  /// Adds the hero Ember with a test ability that lasts one second.
  AbilitySimComponent& Make(TestWorld::Cells cells) {
    const std::string uid = "ability" + std::to_string(count_++);
    TestWorld::AddRow(uid, {{Id::AbilityScript, "script_wait"}, {Id::AbilityCooldown, 10000}});
    TestWorld::AddRow(uid, cells);
    TestWorld::AddRow("charEmber", {{CharactersColumnId::AbilityId, uid}});
    return *world.AddFighter("charEmber", 'a', {}).Get<AbilitySimComponent>();
  }

  TestWorld world{TestWorld::SAMPLE_CONTENT};
  int count_ = 0;
};

TEST_F(Abilities, CantStartWhileRunningCoolingDownOrDisabled) {
  AbilitySimComponent& ability = Make({});
  ASSERT_TRUE(ability.TryActivateAbility());
  world.Step(199);
  EXPECT_FALSE(ability.TryActivateAbility());
  world.Step();
  ASSERT_TRUE(ability.TryActivateAbility());
  ability.SetCooldown(0);
  EXPECT_FALSE(ability.TryActivateAbility());
  world.Step(21);

  const EventLog switched(EventId::AbilityEnabledOrDisabled);
  ability.HookToDisable();
  ability.HookToDisable();
  ability.UnhookToEnable();
  EXPECT_FALSE(ability.TryActivateAbility());
  ability.UnhookToEnable();
  EXPECT_TRUE(ability.TryActivateAbility());
  EXPECT_EQ(switched.GetCount(), 2);
  EXPECT_EQ(ability.GetVersion(), 3);
  EXPECT_FALSE(
      world.AddFighter("charTollClerk", 'b', {}).Get<AbilitySimComponent>()->TryActivateAbility());
}

TEST_F(Abilities, RemainingCooldownNeverExceedsTheTotal) {
  AbilitySimComponent& ability = Make({});
  for (const auto& [pct, time] : {std::pair(2.F, 10000U), {-1.F, 0U}, {0.5F, 5000U}}) {
    ability.SetCooldown(pct);
    EXPECT_EQ(ability.GetRemainingCooldownTime(), time);
  }
  TestWorld::AddRow("quick", {{BuffsColumnId::Modifier, "AbilityCooldown"},
                              {BuffsColumnId::ApplyValueAs, "Relative"},
                              {BuffsColumnId::ValueFormula, "-6000"}});
  for (const uint32_t left : {2000U, 0U}) {
    GameService::GetSim().BuffController->ApplyBuffStack({}, *ability.GetAttachedEntity(), "quick");
    EXPECT_EQ(ability.GetRemainingCooldownTime(), left);
    EXPECT_EQ(ability.GetTotalAbilityCooldown(), 2 * left);
  }
}

TEST_F(Abilities, FindATargetOrReportWhyThereIsNone) {
  using enum EventId;
  std::vector<EventId> heard;
  EventObservers events;
  for (const EventId id : {AbilityActivated, AbilityWithoutTarget, AbilityInvalidTarget}) {
    events.OnClient(id, [&heard, event = id] { heard.push_back(event); });
  }
  struct Case {
    const char* Name;
    float Degrees;
    bool NeedsPlace;
    const char* Tag;
    EventId Heard;
    bool HasTarget;
  };
  for (const Case& c : {
           Case{"within the arc", 44, true, "", AbilityActivated, true},
           Case{"beside it", 50, false, "", AbilityActivated, false},
           Case{"beside it, and needed", 50, true, "", AbilityWithoutTarget, false},
           Case{"immune", 0, false, "tagBoss", AbilityInvalidTarget, true},
       }) {
    SCOPED_TRACE(c.Name);
    AbilitySimComponent& ability =
        Make({{Id::UseLatestTarget, true},
              {Id::TargetingArc, 90.F},
              {Id::UseTargetLocation, c.NeedsPlace},
              {Id::RestrictionTags, std::vector<std::string>{"tagBoss"}}});
    const Vector3 place = Quaternion::FromAxis(c.Degrees, Vector3::Up()) * Vector3{0, 0, 10};
    Entity& target = world.AddFighter("charRook", 'b', place);
    EntityTagUtils::AddTag(target, c.Tag);
    ability.GetAttachedEntity()->Get<TargetSimComponent>()->SetLatestTarget(&target);
    const bool starts = c.Heard == AbilityActivated;
    EXPECT_EQ(ability.TryActivateAbility(), starts);
    EXPECT_EQ(ability.IsInCooldown(), starts);
    EXPECT_EQ(std::exchange(heard, {}), std::vector{c.Heard});
    EXPECT_EQ(ability.GetParamTarget(), c.HasTarget ? &target : nullptr);
    if (starts && c.NeedsPlace) {
      EXPECT_EQ(ability.GetParamLocation(), place);
    }
  }
}

TEST_F(Abilities, UnlockedPassiveAbilitiesAreActiveFromTheStart) {
  TestWorld::AddRow("always", {{Id::AbilityClass, "CombatAlways"}, {Id::BuffId, "buff_steady"}});
  TestWorld::AddRow("triggered",
                    {{Id::AbilityClass, "CombatTriggered"}, {Id::AbilityScript, "script_wait"}});
  TestWorld::AddRow("charEmber", {{CharactersColumnId::PassiveAbilityId, "always"},
                                  {CharactersColumnId::DestinyAbilityId, "triggered"}});
  for (const int level : {1, 5, 10}) {
    const Entity& ember = world.AddFighter("charEmber", 'a', {}, {.Level = level});
    world.Step();
    EXPECT_EQ(ember.Get<BuffSimComponent>()->HasBuff({}, "buff_steady"), level >= 5);
    EXPECT_EQ(ember.Get<ScriptComponent>()->IsRunning("PASSIVE_team"), level >= 10);
  }
}

}  // namespace
}  // namespace Vantor
