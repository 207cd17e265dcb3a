#include <gtest/gtest.h>

#include "combat/entity_utils.h"
#include "combat/health/damage_manager.h"
#include "combat/motion/node_movement_system.h"
#include "entities/entity_asset_manager.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/nodes/node_movement_component.h"
#include "entities/zones/action_points.h"
#include "entities/zones/interactables.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "loaders/mission_loader.h"
#include "teams/character_utils.h"
#include "teams/player_manager_component.h"
#include "teams/tag_team_swap_component.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

/// A tag team of three heroes: Rook, who is active, Ember and a second Rook.
class TagTeamTest : public testing::Test {
 protected:
  // The cooldown after a swap, and the delay before a dead hero is replaced, in simulation steps.
  // Both are defined by the sample content.
  static constexpr int COOLDOWN = 160;
  static constexpr int AUTOSWAP = 60;

  void MakeTeam(bool has_auto_revive = false) {
    TestWorld::LoadSampleScriptsAndTrees();
    const Vector3 start =
        TestWorld::GetMap().GetActionPointManager().GetFirstStartPosition("team_a")->GetPosition();
    for (const char* uid : {"charRook", "charEmber", "charRook"}) {
      heroes_.push_back(&TestWorld::AddFighter(uid, 'a', start, {.PlayerNumber = 0}));
    }
    PlayerManagerLoader::SetUpPlayerManager(Service::GetAssetManager().CreateEntity(), 0, "", 'a',
                                            heroes_, "", has_auto_revive);
    world_.Step(40);
  }

  void TearDown() override { EXPECT_EQ(world_.GetErrors(), std::vector<std::string>()); }

  static TagTeamInfo& GetTeam() { return PlayerManagerComponent::Find(0)->TagTeamInfo; }
  static TagTeamSwapComponent& GetSwap() {
    return *GetTeam().GetActiveCharacter()->Get<TagTeamSwapComponent>();
  }
  Vector3 GetPlace(size_t hero) const {
    return heroes_[hero]->Get<LocationSimComponent>()->GetPosition();
  }
  NodeMovementComponent& GetNodes(size_t hero) const {
    return *heroes_[hero]->Get<NodeMovementComponent>();
  }
  void Walk(size_t hero) const {
    const bool is_left_free = GetNodes(hero).IsDirectionAvailable(NodeLinkType::Left);
    NodeMovementSystem::OrderNodeMoveTo(
        *heroes_[hero], {.Direction = is_left_free ? NodeLinkType::Left : NodeLinkType::Right,
                         .StartNode = GetNodes(hero).GetCurrentNode()});
  }
  void Kill(size_t hero) const { DamageManager::DamageEntity(1'000'000, *heroes_[hero], {}); }

  TestWorld world_{"map_quay", {}};
  std::vector<Entity*> heroes_;
};

TEST_F(TagTeamTest, ASwapIsShownImmediatelyAndConfirmedInTheNextStep) {
  MakeTeam();
  Walk(0);
  world_.Step(100);
  const Vector3 place = GetPlace(0);
  const NodePoint* cover = GetNodes(0).GetCurrentNode();
  std::vector<EventId> heard;
  EventObservers events;
  const std::vector ids = {EventId::CharacterSwapStarted, EventId::CharacterSwappedOut,
                           EventId::CharacterSwappedIn, EventId::CharacterSwapped};
  for (const EventId id : ids) events.OnSim(id, [&, id] { heard.push_back(id); });

  GetSwap().CommandSwapRequest(GetTeam(), 1);
  EXPECT_EQ(heard.size(), 3);
  world_.Step(20);
  EXPECT_EQ(heard, ids);
  EXPECT_EQ(GetPlace(1), place);
  EXPECT_EQ(GetNodes(1).GetCurrentNode(), cover);
  EXPECT_TRUE(GetNodes(1).IsEnabled()) << "he has recovered";
}

TEST_F(TagTeamTest, TheNewHeroContinuesThePathOfThePreviousHero) {
  MakeTeam();
  const NodePoint* start = GetNodes(0).GetCurrentNode();
  Walk(0);
  world_.Step(3);
  const Vector3 on_the_way = GetPlace(0);
  GetSwap().CommandSwapRequest(GetTeam(), 2);
  world_.Step(100);
  ASSERT_TRUE(GetNodes(2).GetCurrentNode());
  EXPECT_NE(GetNodes(2).GetCurrentNode(), start);
  EXPECT_GT(Length(GetPlace(2) - on_the_way), 1);
}

TEST_F(TagTeamTest, DuringTheCooldownLocalSwapsAreRefusedAndRemoteSwapsAreDelayed) {
  MakeTeam();
  for (const int nobody : {-1, 3}) EXPECT_FALSE(GetSwap().MakeSwapRequest(GetTeam(), nobody));
  GetSwap().CommandSwapRequest(GetTeam(), 1);
  GetSwap().CommandSwapRequest(GetTeam(), 0);
  GetSwap().ProcessSwapRequest(2);
  world_.Step(COOLDOWN - 2);
  EXPECT_EQ(GetTeam().ActiveIndex, 1);
  world_.Step(4);
  EXPECT_EQ(GetTeam().ActiveIndex, 2);
}

TEST_F(TagTeamTest, ADeadHeroIsReplacedByALivingOneWhoIsBrieflyInvulnerable) {
  MakeTeam();
  Kill(0);
  world_.Step(AUTOSWAP - 2);
  EXPECT_EQ(GetTeam().ActiveIndex, 0);
  world_.Step(4);
  EXPECT_EQ(GetTeam().ActiveIndex, 1);
  Kill(1);
  EXPECT_FALSE(CharacterUtils::IsCharacterDead(*heroes_[1]));
  world_.Step(COOLDOWN);
  EXPECT_FALSE(GetSwap().MakeSwapRequest(GetTeam(), 0));
}

TEST_F(TagTeamTest, ASwapHandsOverTheInteractionButADeathDoesNot) {
  MakeTeam();
  const auto get_wheel = [&](size_t hero) {
    return heroes_[hero]->Get<InteractableSimComponent>()->GetCurrent();
  };
  heroes_[0]->Get<InteractableSimComponent>()->EnterZone("turn_gate_wheel");
  GetSwap().CommandSwapRequest(GetTeam(), 1);
  EXPECT_NE(get_wheel(1), nullptr);
  Kill(1);
  world_.Step(AUTOSWAP + 4);
  ASSERT_EQ(GetTeam().ActiveIndex, 2);
  EXPECT_EQ(get_wheel(2), nullptr) << "he starts elsewhere";
}

TEST_F(TagTeamTest, ThePlayersChoiceAfterADeathReplacesTheAutomaticSwap) {
  MakeTeam();
  GetSwap().CommandSwapRequest(GetTeam(), 1);
  // Hero 1 is active immediately, but dies before the next step confirms the swap.
  Kill(1);
  world_.Step(10);
  GetSwap().CommandSwapRequest(GetTeam(), 0);
  world_.Step(2 * AUTOSWAP);
  EXPECT_EQ(GetTeam().ActiveIndex, 0);
}

class FallenTeamTest : public TagTeamTest, public testing::WithParamInterface<bool> {};

TEST_P(FallenTeamTest, ADeadTeamIsRevivedOnlyIfAutoReviveIsEnabled) {
  MakeTeam(GetParam());
  for (size_t hero = 0; hero < heroes_.size(); hero++) {
    Kill(hero);
    world_.Step(AUTOSWAP + COOLDOWN);
  }
  EXPECT_EQ(GetTeam().ActiveIndex, GetParam() ? 0 : 2);
  EXPECT_EQ(std::ranges::count_if(GetTeam().Characters, TagTeamInfo::IsDead), GetParam() ? 0 : 3);
}

INSTANTIATE_TEST_SUITE_P(AutoRevive, FallenTeamTest, testing::Bool());

}  // namespace
}  // namespace Vantor
