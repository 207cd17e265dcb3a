#include <gtest/gtest.h>

#include <functional>
#include <limits>
#include <random>

#include "battle/cinematics/pause_info.h"
#include "combat/abilities/ability_sim_component.h"
#include "combat/buffs/buff_controller.h"
#include "combat/buffs/buff_sim_component.h"
#include "combat/entity_utils.h"
#include "combat/health/health_sim_component.h"
#include "combat/motion/node_movement_system.h"
#include "combat/weapons/weapon_sim_component.h"
#include "content/configs/constants.h"
#include "content/content_database.h"
#include "content/schema/sheet_id.h"
#include "core/time/sim_time_engine.h"
#include "entities/characters/character_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "entities/nodes/node_network_manager.h"
#include "entities/nodes/node_utils.h"
#include "game/game_service.h"
#include "game/payloads/mission_payloads.h"
#include "match/battle_context.h"
#include "match/mission_component.h"
#include "network/behaviors/change_list.h"
#include "network/replication/network_component.h"
#include "network/replication/network_server.h"
#include "teams/battle_results_tracker.h"
#include "teams/player_manager_component.h"
#include "teams/tag_team_swap_component.h"
#include "testing/allocation_counter.h"
#include "testing/test_duelist.h"
#include "testing/test_match.h"
#include "testing/test_peer.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

/// Lets the hero perform a random action, or none. Used on the client and on the server.
void ActAtRandom(std::mt19937& random, Entity& hero, const Entity& enemy) {
  auto& stance = *hero.Get<StanceSimComponent>();
  auto& weapon = *hero.Get<WeaponSimComponent>();
  hero.Get<LookSimComponent>()->CommandLookAt(enemy.Get<LocationSimComponent>()->GetPosition() +
                                              Vector3::Up());
  switch (random() % 16) {
    case 0:
      return stance.CommandSwitchToIdle();
    case 1:
      return stance.CommandSwitchToReady();
    case 2:
    case 3:
    case 4:
      return static_cast<void>(weapon.OnTriggerWeapon());
    case 5:
    case 6:
      return weapon.OnWeaponReleased();
    case 7:
      return static_cast<void>(hero.Get<AbilitySimComponent>()->TryActivateAbility());
    case 9: {
      auto& team = PlayerManagerComponent::Of(&hero)->TagTeamInfo;
      auto& swap = *hero.Get<TagTeamSwapComponent>();
      return swap.CommandSwapRequest(team, static_cast<int>(random() % team.Characters.size()));
    }
    case 8:
      return TestDuelist::Dash(hero, static_cast<NodeLinkType>(1 + random() % 4));
    default:
      return;
  }
}

/// The number of heroes that the player has defeated, in the current simulation.
int GetHeroesDefeated(int player_number) {
  return PlayerManagerComponent::Find(player_number)
      ->GetBattleResultsTracker()
      .GetDefeated()
      .Heroes;
}

}  // namespace

TEST(Match, TheClientReceivesTheWholeStateOfTheServer) {
  TestMatch match;
  match.Step(60);
  ASSERT_TRUE(match.GetHero());
  EXPECT_EQ(match.Compare(), "");
  EXPECT_TRUE(match.GetErrors().empty());
}

TEST(Match, ShotsOnTheClientAreAlsoFiredOnTheServer) {
  TestMatch match;
  match.Step(60);
  Entity& hero = *match.GetHero();
  Entity& enemy = match.GetClientCopy(match.GetEnemy());
  match.OnServer([&] { match.GetEnemy().Get<StanceSimComponent>()->CommandSwitchToReady(); });
  EventLog shots(EventId::WeaponShotFired);
  const auto server_shots =
      match.OnServer([] { return std::make_unique<EventLog>(EventId::WeaponShotFired); });
  for (int step = 0; step < 200; step++) {
    hero.Get<LookSimComponent>()->CommandLookAt(enemy.Get<LocationSimComponent>()->GetPosition() +
                                                Vector3::Up());
    hero.Get<WeaponSimComponent>()->OnTriggerWeapon();
    match.Step();
  }
  hero.Get<WeaponSimComponent>()->OnWeaponReleased();
  match.Step(60);
  EXPECT_GT(shots.GetCount(), 3);
  EXPECT_EQ(server_shots->GetCount(), shots.GetCount());
  EXPECT_EQ(match.Compare(), "");
}

TEST(Match, ForbiddenMessagesFromAClientHaveNoEffect) {
  TestMatch match({.Heroes = {"charRook", "charMarrow"}, .Enemies = {"charEmber", "charOsric"}});
  match.Step(60);
  TestPeer peer(match.GetRoom().Join());
  peer.Say(TestRoom::SERVER_ID, MsgType::Ready);
  match.Step();
  NetworkServer& server = *match.GetManager().GetServer();
  Entity& own = match.GetEnemy();
  server.AddPlayerForConnection(server.GetConnections().back(), own);
  const InstanceId own_id = NetworkUtils::GetNetId(&own);
  const InstanceId benched_id = {own_id.Value + 1};
  const InstanceId others_id = NetworkUtils::GetNetId(match.GetHero());
  const auto describe = [&] {
    std::string text =
        Format("{0} objects", match.GetManager().GetServer()->GetConnections().size());
    for (const InstanceId id : {own_id, benched_id, others_id}) {
      const Entity& hero = *server.FindLocalObject(id);
      const Vector3& aim = hero.Get<LookSimComponent>()->GetPointOfInterest();
      text += Format("; {0} {1} {2} {3} {4:F2} {5:F2}", hero.Get<CharacterComponent>()->IsActive(),
                     EntityUtils::IsMoving(hero), hero.Get<StanceSimComponent>()->GetReadyState(),
                     hero.Get<WeaponSimComponent>()->GetQueuedAttackVersion(), aim.X, aim.Z);
    }
    return text;
  };
  const std::string before = describe();
  const auto command = [&](std::string_view name, InstanceId id, const auto&... arguments) {
    peer.Call(TestRoom::SERVER_ID, MsgType::Command, name, id, arguments...);
  };
  const float nan = std::numeric_limits<float>::quiet_NaN();
  const PackedUInt32 one(1);
  const std::pair<const char*, std::function<void()>> attempts[] = {
      {"the opponent's hero", [&] { command("TRANSITION_TO_READY_COMMAND", others_id, one); }},
      {"a benched hero", [&] { command("TRANSITION_TO_READY_COMMAND", benched_id, one); }},
      {"an attack from the bench", [&] { command("WEAPON_ATTACK_COMMAND", benched_id, one, one); }},
      {"an aim at nothing",
       [&] {
         command("LOOK_COMMAND", own_id, Vector3(), Vector3{nan, 0, 0});
       }},
      {"a swap with nobody", [&] { command("SWAP_COMMAND", own_id, int32_t{7}); }},
      {"a search for a way",
       [&] { command("NODE_MOVE_COMMAND", own_id, one, one, uint8_t{6}, false, one, one); }},
      {"ways that are not there",
       [&] {
         for (uint8_t direction = 1; direction <= 4; direction++) {
           if (own.Get<NodeMovementComponent>()->IsDirectionAvailable(NodeLinkType{direction}))
             continue;
           const PackedUInt32 here(
               NodeUtils::GetIndexFor(own.Get<NodeMovementComponent>()->GetCurrentNode()));
           command("NODE_MOVE_COMMAND", own_id, PackedUInt32(NodeUtils::NO_MAP), here, direction,
                   false, here, here);
           match.Step(5);
         }
       }},
      {"a way on another network",
       [&] {
         auto& nodes = *own.Get<NodeMovementComponent>();
         const SimScope in_server(true);
         for (NodePoint* point : NodeNetworkManager::GetCurrent()->GetNodePoints()) {
           for (uint8_t direction = 1; direction <= 4; direction++) {
             if (&point->Network == nodes.GetNodeNetwork() ||
                 !nodes.HasWay({.Direction = NodeLinkType{direction}, .StartNode = point})) {
               continue;
             }
             const PackedUInt32 there(point->Index);
             return command("NODE_MOVE_COMMAND", own_id, PackedUInt32(NodeUtils::NO_MAP), there,
                            direction, false, there, there);
           }
         }
         FAIL() << "there is none";
       }},
      {"an unknown hero", [&] { command("TRANSITION_TO_READY_COMMAND", {999}, one); }},
      {"what only the server says",
       [&] { peer.Say(TestRoom::SERVER_ID, MsgType::ObjectDestroy, others_id); }},
      {"that a player has gone", [&] { peer.Say(TestRoom::SERVER_ID, MsgType{38}, int16_t{0}); }},
      {"that it has joined, again",
       [&] { peer.Say(TestRoom::SERVER_ID, MsgType::AddPlayer, int16_t{0}, uint16_t{0}); }},
      {"a word to another device",
       [&] { peer.Say(TestRoom::SERVER_ID + 1, MsgType::ObjectDestroy, others_id); }}};
  for (const auto& [name, attempt] : attempts) {
    SCOPED_TRACE(name);
    attempt();
    match.Step(10);
    EXPECT_EQ(describe(), before);
  }
  // A client that repeats messages must not fill the server's log or memory.
  const auto& weapon = *server.FindLocalObject(own_id)->Get<WeaponSimComponent>();
  const int releases = weapon.GetReleasedAttackVersion();
  for (int i = 0; i < 100; i++) command("WEAPON_RELEASE_COMMAND", own_id, one, one);
  match.Step(10);
  EXPECT_LE(weapon.GetReleasedAttackVersion() - releases, 8);
  for (int i = 0; i < 100; i++) {
    command("NODE_MOVE_COMMAND", own_id, one, one, uint8_t{6}, false, one, one);
    match.Step();
  }
  EXPECT_LT(match.GetWarnings().size(), 10U);
  EXPECT_TRUE(match.GetHero());
  EXPECT_EQ(match.Compare(), "");
  EXPECT_TRUE(match.GetErrors().empty());
}

TEST(Match, TheClientReceivesAllBuffsEvenIfManyChangeAtOnce) {
  TestMatch match;
  match.Step(60);
  match.OnServer([&] {
    BuffController& buffs = *GameService::GetSim().BuffController;
    for (int i = 0; i < 40; i++) {
      buffs.ApplyBuffStack({}, match.GetEnemy(), "buff_catch");
      buffs.RemoveBuffStack({}, match.GetEnemy(), "buff_catch");
    }
    buffs.ApplyBuffStack({}, match.GetEnemy(), "buff_catch");
  });
  match.Step(40);
  EXPECT_TRUE(
      match.GetClientCopy(match.GetEnemy()).Get<BuffSimComponent>()->HasBuff({}, "buff_catch"));
  EXPECT_EQ(match.Compare(), "");
  EXPECT_TRUE(match.GetErrors().empty());
}

TEST(Match, AClientThatJoinsLateGetsAllBuffs) {
  TestMatch match;
  match.OnServer([&] {
    BuffController& buffs = *GameService::GetSim().BuffController;
    for (int i = 0; i < 40; i++) buffs.ApplyBuffStack({}, match.GetEnemy(), "buff_catch");
    for (const Row& buff : Service::GetContentDatabase().GetRows(SheetId::Buffs)) {
      buffs.ApplyBuffStack({}, match.GetEnemy(), buff.GetUid());
    }
  });
  match.Step(20);
  const auto& buffs = match.GetEnemy().Get<BuffSimComponent>()->GetBuffs();
  EXPECT_GT(buffs.size(), ChangeList<int>::MAX_SENT);
  EXPECT_EQ(match.GetClientCopy(match.GetEnemy()).Get<BuffSimComponent>()->GetBuffs().size(),
            buffs.size());
}

TEST(Match, ABuffCanStillBeRemovedAfterTheServerWasShutDown) {
  TestMatch match;
  Entity& enemy = match.GetEnemy();
  match.OnServer(
      [&] { GameService::GetSim().BuffController->ApplyBuffStack({}, enemy, "buff_catch"); });
  match.Step(3);
  match.OnServer([&] {
    enemy.Get<NetworkComponent>()->Identity.GetServer()->Shutdown();
    GameService::GetSim().BuffController->RemoveBuffStack({}, enemy, "buff_catch");
  });
  match.Step(3);
  EXPECT_FALSE(enemy.Get<BuffSimComponent>()->HasBuff({}, "buff_catch"));
}

TEST(Match, ABuffThatAnotherBuffCancelsIsRemovedOnTheClientToo) {
  TestMatch match;
  match.Step(60);
  const auto apply = [&](std::string_view uid) {
    match.OnServer(
        [&] { GameService::GetSim().BuffController->ApplyBuffStack({}, match.GetEnemy(), uid); });
    match.Step(10);
  };
  apply("buff_singed");
  apply("buff_broth");
  EXPECT_EQ(match.Compare(), "");
  EXPECT_TRUE(match.GetErrors().empty());
}

TEST(Match, UpdatingABattleOnTheServerAllocatesNoMemory) {
  TestMatch match({.Heroes = {"charRook", "charMarrow"}, .Enemies = {"charEmber", "charOsric"}});
  match.Step(200);
  int64_t allocations = 0;
  for (int step = 0; step < 100; step++) {
    // Both heroes change their aim in each step, and the server sends the changes.
    const Vector3 point = {static_cast<float>(step), 1, 10};
    match.GetHero()->Get<LookSimComponent>()->CommandLookAt(point);
    match.OnServer([&] {
      match.GetEnemy().Get<LookSimComponent>()->CommandLookAt(point);
      const AllocationCounter counter;
      Service::GetSim().GetSimTime().Step(TestMatch::STEP);
      allocations += counter.GetCount();
    });
    match.Step();
  }
  EXPECT_EQ(allocations, 0);
}

TEST(Match, EntitiesAlreadyHaveTheirHealthWhenTheyAreSpawnedOnTheClient) {
  for (uint32_t seed = 1; seed <= 16; seed++) {
    TestMatch match({.Heroes = {"charRook", "charMarrow"},
                     .Troops = {"charTansy"},
                     .Line = {.Delay = 0.15, .Jitter = 0.05, .Loss = 0.3, .Seed = seed}});
    const EventLog deaths(EventId::CharacterDeathTriggered);
    match.Step(100);
    EXPECT_TRUE(match.GetHero());
    EXPECT_EQ(deaths.GetCount(), 0) << seed;
  }
}

TEST(Match, TheClientIsInformedOfTheDeathThatEndsTheBattle) {
  for (const int left : {0, -1, -20}) {
    SCOPED_TRACE(left);
    TestMatch match({.Line = {.Delay = 0.05}});
    match.Step(60);
    const EventLog deaths(EventId::CharacterDeathTriggered);
    const EventLog successors(EventId::CharacterAutoSwapStarted);
    const auto end =
        match.OnServer([] { return std::make_unique<EventLog>(EventId::CharacterDeathTriggered); });
    end->OnSent = [](Entity&) { MissionComponent::GetCurrent()->HasEnded = true; };
    match.OnServer([&] { match.GetEnemy().Get<HealthSimComponent>()->SetCurrentHealth(left); });
    match.Step(10);
    EXPECT_EQ(deaths.GetCount(), 1);
    EXPECT_EQ(successors.GetCount(), 0) << "nobody follows when it is over";
    EXPECT_EQ(GetHeroesDefeated(0), 1);
  }
}

TEST(Match, ADeviceHasTheRightScoreAndTimeAfterItWasSuspended) {
  TestMatch match;
  match.Step(60);
  auto& ability = *match.GetHero()->Get<AbilitySimComponent>();
  ASSERT_TRUE(ability.TryActivateAbility());
  match.Step(20);
  match.OnServer([&] { match.GetEnemy().Get<HealthSimComponent>()->SetCurrentHealth(0); });
  // The client isn't updated during this loop, in which the enemy dies and is revived.
  for (int step = 0; step < 100; step++) {
    match.StepServer();
    match.GetRoom().Step(TestMatch::SECONDS);
  }
  match.Step(80);
  EXPECT_EQ(match.Compare(), "");
  EXPECT_EQ(GetHeroesDefeated(0), 1);
  const auto get_time = [] { return MissionComponent::GetCurrent()->BattleTime; };
  EXPECT_NEAR(get_time(), match.OnServer(get_time), 100);
  EXPECT_NEAR(
      ability.GetRemainingCooldownTime(),
      match.GetServerCopy(*match.GetHero()).Get<AbilitySimComponent>()->GetRemainingCooldownTime(),
      200);
}

TEST(Match, AnAbilityIsReadyOnTheClientWhenItIsReadyOnTheServer) {
  for (const bool uses_it_before_the_death : {true, false}) {
    SCOPED_TRACE(uses_it_before_the_death);
    TestMatch match({.Heroes = {"charVesper", "charOsric"}, .Line = {.Delay = 0.1}});
    match.Step(60);
    Entity& hero = *match.GetHero();
    const Entity& there = match.GetServerCopy(hero);
    const auto use_ability = [&] {
      EXPECT_TRUE(hero.Get<AbilitySimComponent>()->TryActivateAbility());
      match.Step(20);
    };
    hero.Get<LookSimComponent>()->CommandLookAt(
        match.GetClientCopy(match.GetEnemy()).Get<LocationSimComponent>()->GetPosition() +
        Vector3::Up());
    match.Step(10);
    if (uses_it_before_the_death) use_ability();
    match.OnServer([] {
      auto& player = *PlayerManagerComponent::Find(0);
      // Makes sure that the death of Vesper's teammate ends the cooldown of her ability.
      player.StreakBreakCounters.Set("abl_vesper_destiny", 100);
      player.TagTeamInfo.GetCharacterAt(1)->Get<HealthSimComponent>()->SetCurrentHealth(0);
    });
    match.Step();
    // The client doesn't know of the teammate's death yet.
    if (!uses_it_before_the_death) use_ability();
    match.Step(10);
    const auto is_ready = [](const Entity& vesper) {
      return !vesper.Get<AbilitySimComponent>()->IsInCooldown();
    };
    EXPECT_EQ(is_ready(there), uses_it_before_the_death);
    EXPECT_EQ(is_ready(hero), uses_it_before_the_death);
  }
}

TEST(Match, TheBattleIsADrawWhenBothTeamsDieAtTheSameTime) {
  TestMatch match({.HasRules = true});
  const auto get_mission = [&] {
    return match.OnServer(
        []() -> const MissionProgress& { return *MissionComponent::GetCurrent(); });
  };
  // This is long enough for both heroes to be revived four times.
  for (int step = 0; step < 800 && !get_mission().HasEnded; step++) {
    match.OnServer([&] {
      const BattleContext& battle = *GameService::GetSim().BattleContext;
      for (const EntityHandle& troop : battle.GetNonPlayerCharacters()) {
        troop.Find<HealthSimComponent>()->SetMinimumHealth(1);
      }
      if (step % 140 != 139) return;
      for (const EntityHandle& hero : battle.GetPlayerCharacters()) {
        hero.Find<HealthSimComponent>()->SetCurrentHealth(0);
      }
    });
    match.Step();
  }
  EXPECT_EQ(get_mission().WinningTeam, Constants::DRAW_TEAM);
}

TEST(Match, ClientAndServerAgreeAfterAHeroDiesRightAfterASwap) {
  for (int later = 0; later < 4; later++) {
    SCOPED_TRACE(later);
    TestMatch match({.Enemies = {"charEmber", "charOsric"}, .Line = {.Delay = 0.03}});
    match.Step(201);
    const EventLog deaths(EventId::CharacterDeathTriggered);
    match.OnServer([&] {
      match.GetEnemy().Get<TagTeamSwapComponent>()->MakeSwapRequest(
          PlayerManagerComponent::Find(1)->TagTeamInfo, 1);
      // The new hero dies before the client is informed of the swap.
      for (int i = 0; i <= later; i++) Service::GetSim().GetSimTime().Step(TestMatch::STEP);
      match.GetEnemy().Get<HealthSimComponent>()->SetCurrentHealth(-50);
    });
    match.Step(100);
    EXPECT_EQ(deaths.GetCount(), 1);
    EXPECT_EQ(match.Compare(), "");
  }
}

TEST(Match, ClientsNeverReviveHeroesThemselves) {
  TestMatch match({.Heroes = {"charRook", "charMarrow", "charEmber"}});
  match.Step(60);
  Entity& hero = *match.GetHero();
  auto& team = PlayerManagerComponent::Of(&hero)->TagTeamInfo;
  for (const int fallen : {1, 0}) {
    match.Step(20);
    Entity& there = match.GetServerCopy(*team.GetCharacterAt(fallen));
    match.OnServer([&] { there.Get<HealthSimComponent>()->SetCurrentHealth(0); });
  }
  // The client isn't updated until the server has replaced the dead hero by the only living one.
  for (int step = 0; step < 80; step++) {
    match.StepServer();
    match.GetRoom().Step(TestMatch::SECONDS);
  }
  hero.Get<TagTeamSwapComponent>()->CommandSwapRequest(team, 2);
  match.Step(20);
  EXPECT_EQ(match.Compare(), "");
}

TEST(Match, AHeroWhoseSwapTheClientPredictedStartsAtTheServersPosition) {
  TestMatch match({.Heroes = {"charRook", "charMarrow"}, .Line = {.Delay = 0.1}});
  match.Step(60);
  Entity& fallen = *match.GetHero();
  auto& team = PlayerManagerComponent::Of(&fallen)->TagTeamInfo;
  TestDuelist::Dash(fallen, NodeLinkType::Forward);
  match.Step(100);
  match.OnServer(
      [&] { match.GetServerCopy(fallen).Get<HealthSimComponent>()->SetHealth(0, false); });
  const auto get_active = [] { return PlayerManagerComponent::Find(0)->GetActiveCharacterIndex(); };
  for (int step = 0; step < 200 && match.OnServer(get_active) == 0; step++) match.Step();
  // The server's swap is still on its way to the client.
  ASSERT_EQ(get_active(), 0);
  fallen.Get<TagTeamSwapComponent>()->CommandSwapRequest(team, 1);
  match.Step(10);
  const Entity& successor = *team.GetActiveCharacter();
  const auto get_position = [](const Entity& hero) {
    return hero.Get<LocationSimComponent>()->GetGroundPosition();
  };
  EXPECT_LT(Length(get_position(successor) - get_position(match.GetServerCopy(successor))), 2);
}

TEST(Match, ClientAndServerAgreeAfterAnAiHeroRunsAndIsSwappedInTheSameStep) {
  TestMatch match({.Enemies = {"charEmber", "charOsric"}});
  match.Step(100);
  const bool is_right_open =
      match.GetEnemy().Get<NodeMovementComponent>()->IsDirectionAvailable(NodeLinkType::Right);
  const auto run = [&](bool is_back) {
    TestDuelist::Dash(match.GetEnemy(),
                      is_right_open != is_back ? NodeLinkType::Right : NodeLinkType::Left);
  };
  const auto swap = [&](int index) {
    EXPECT_TRUE(match.GetEnemy().Get<TagTeamSwapComponent>()->MakeSwapRequest(
        PlayerManagerComponent::Find(1)->TagTeamInfo, index));
  };
  const std::function<void()> orders[] = {[&] { run(false); }, [&] { run(true); }, [&] { swap(1); },
                                          [&] { run(false); }, [&] { run(true), swap(0); }};
  for (const auto& order : orders) {
    match.OnServer(order);
    match.Step(150);
    EXPECT_EQ(match.Compare(), "");
  }
}

TEST(Match, AHeroRedirectedByTheServerIsAlsoRedirectedOnTheClient) {
  TestMatch match;
  match.Step(60);
  Entity& hero = *match.GetHero();
  TestDuelist::Dash(hero, NodeLinkType::Forward);
  match.Step(100);
  match.OnServer([&] {
    auto& nodes = *match.GetServerCopy(hero).Get<NodeMovementComponent>();
    nodes.AssignTargetNode(NodeNetworkManager::GetCurrent()->GetPoint("a_back_right"));
    nodes.MoveToAssignedEndpoint(/*should_restore_rotation=*/false);
  });
  match.Step(200);
  EXPECT_EQ(match.Compare(), "");
}

TEST(Match, AHeroDoesNotUseHisAbilityLaterIfTheSwapToHimIsRefused) {
  TestMatch match({.Heroes = {"charRook", "charTansy"}, .Line = {.Delay = 0.1}});
  match.Step(60);
  Entity& fallen = *match.GetHero();
  auto& team = PlayerManagerComponent::Of(&fallen)->TagTeamInfo;
  auto& ability = *team.GetCharacterAt(1)->Get<AbilitySimComponent>();
  match.OnServer(
      [&] { match.GetServerCopy(fallen).Get<HealthSimComponent>()->SetHealth(0, false); });
  match.Step();
  // The client doesn't know yet that the active hero is dead.
  fallen.Get<TagTeamSwapComponent>()->CommandSwapRequest(team, 1);
  ASSERT_TRUE(ability.TryActivateAbility());
  match.Step(20);
  ASSERT_EQ(team.ActiveIndex, 0);
  EXPECT_FALSE(ability.IsInCooldown());
  const auto uses =
      match.OnServer([] { return std::make_unique<EventLog>(EventId::AbilityActivated); });
  match.Step(80);
  EXPECT_EQ(team.ActiveIndex, 1);
  EXPECT_EQ(uses->GetCount(), 0);
}

TEST(Match, AnAbilityUsedJustBeforeARunIsAlsoUsedBeforeItOnTheServer) {
  TestMatch match({.Heroes = {"charVesper"}});
  match.Step(60);
  Entity& hero = *match.GetHero();
  hero.Get<LookSimComponent>()->CommandLookAt(
      match.GetClientCopy(match.GetEnemy()).Get<LocationSimComponent>()->GetPosition() +
      Vector3::Up());
  match.Step(10);
  const auto uses =
      match.OnServer([] { return std::make_unique<EventLog>(EventId::AbilityActivated); });
  ASSERT_TRUE(hero.Get<AbilitySimComponent>()->TryActivateAbility());
  match.StepDevice();
  const bool is_right_open =
      hero.Get<NodeMovementComponent>()->IsDirectionAvailable(NodeLinkType::Right);
  TestDuelist::Dash(hero, is_right_open ? NodeLinkType::Right : NodeLinkType::Left);
  match.StepDevice();
  // The server receives both orders in the same step.
  match.Step(2);
  EXPECT_EQ(uses->GetCount(), 1);
  match.Step(5);
  EXPECT_TRUE(match.GetServerCopy(hero).Is(&MovementSimComponent::IsMoving));
}

TEST(Match, AWeaponThatOverheatsOnTheServerOverheatsOnThePlayersDevice) {
  TestMatch match({.Heroes = {"charEmber"}, .Line = {.Delay = 0.1}});
  match.Step(60);
  const auto& weapon = *match.GetHero()->Get<WeaponSimComponent>();
  auto& there = *match.GetServerCopy(*match.GetHero()).Get<WeaponSimComponent>();
  match.OnServer([&] { there.SetHeatValue(120); });
  match.Step(5);
  EXPECT_TRUE(weapon.IsCoolingFromHeat());
  while (there.IsCoolingFromHeat()) match.Step();
  EXPECT_TRUE(weapon.IsCoolingFromHeat()) << "its first shots would be lost";
  match.Step(10);
  EXPECT_FALSE(weapon.IsCoolingFromHeat());
}

TEST(Match, AnAbilityUsedJustAfterTheDeathOfItsTargetIsNotLogged) {
  TestMatch match({.Heroes = {"charEmber"}, .Line = {.Delay = 0.1}});
  match.Step(60);
  Entity& hero = *match.GetHero();
  hero.Get<LookSimComponent>()->CommandLookAt(
      match.GetClientCopy(match.GetEnemy()).Get<LocationSimComponent>()->GetPosition() +
      Vector3::Up());
  match.Step(10);
  match.OnServer([&] { match.GetEnemy().Get<HealthSimComponent>()->SetHealth(0, false); });
  match.Step();
  // The client doesn't know of the enemy's death yet.
  ASSERT_TRUE(hero.Get<AbilitySimComponent>()->TryActivateAbility());
  match.Step(150);
  EXPECT_TRUE(match.GetWarnings().empty()) << match.GetWarnings().front();
}

TEST(Match, AnAbilityUsedJustAfterTheMatchIsDecidedIsNotLogged) {
  TestMatch match({.Heroes = {"charRook"}, .Line = {.Delay = 0.1}});
  match.Step(60);
  auto& ability = *match.GetHero()->Get<AbilitySimComponent>();
  ASSERT_TRUE(ability.TryActivateAbility());
  while (ability.IsInCooldown()) match.Step();
  match.OnServer([] {
    MissionSimSystem::GetCurrent().EndMission({});
    PauseInfo fighters;
    fighters.PrepareAllForPause();
    fighters.PauseEntities();
  });
  // The client doesn't know of the decision yet.
  ASSERT_TRUE(ability.TryActivateAbility());
  match.Step(60);
  EXPECT_EQ(match.GetWarnings(), std::vector<std::string>());
}

TEST(Match, ClientAndServerAgreeAfterAStunAtTheEndOfARun) {
  for (const int lag : {0, 8, 16, 24}) {
    SCOPED_TRACE(lag);
    TestMatch match({.Heroes = {"charRook"}});
    match.Step(100);
    Entity& hero = *match.GetHero();
    const Entity& there = match.GetServerCopy(hero);
    const bool is_right_open =
        hero.Get<NodeMovementComponent>()->IsDirectionAvailable(NodeLinkType::Right);
    TestDuelist::Dash(hero, is_right_open ? NodeLinkType::Right : NodeLinkType::Left);
    match.Step(10);
    // The client isn't updated for a moment.
    for (int i = 0; i < lag; i++) {
      match.StepServer();
      match.GetRoom().Step(TestMatch::SECONDS);
    }
    while (there.Is(&MovementSimComponent::IsEnrouteToDestination)) match.Step();
    match.OnServer([&] {
      GameService::GetSim().BuffController->ApplyBuffStack({}, match.GetServerCopy(hero),
                                                           "buff_hooked");
    });
    match.Step(200);
    EXPECT_EQ(match.Compare(), "");
  }
}

TEST(Match, AStunEndsTheChargingOfAWeapon) {
  for (int later = 0; later < 4; later++) {
    SCOPED_TRACE(later);
    TestMatch match({.Heroes = {"charVesper"}, .Line = {.Delay = 0.1}});
    match.Step(60);
    Entity& hero = *match.GetHero();
    Entity& there = match.GetServerCopy(hero);
    hero.Get<WeaponSimComponent>()->OnTriggerWeapon();
    match.Step(later);
    match.OnServer(
        [&] { GameService::GetSim().BuffController->ApplyBuffStack({}, there, "buff_dazed"); });
    match.Step(20);
    hero.Get<WeaponSimComponent>()->OnWeaponReleased();
    match.Step(60);
    EXPECT_FALSE(there.Get<WeaponSimComponent>()->IsTriggerHeld());
  }
}

TEST(Match, ASwapDuringAChargeFiresNoShotOnTheServer) {
  TestMatch match({.Heroes = {"charVesper", "charRook"}, .Line = {.Delay = 0.1}});
  match.Step(60);
  Entity& hero = *match.GetHero();
  const auto shots =
      match.OnServer([] { return std::make_unique<EventLog>(EventId::WeaponShotFired); });
  hero.Get<WeaponSimComponent>()->OnTriggerWeapon();
  match.Step(15);
  EXPECT_TRUE(match.GetServerCopy(hero).Get<WeaponSimComponent>()->IsChargingUp());
  hero.Get<TagTeamSwapComponent>()->CommandSwapRequest(
      PlayerManagerComponent::Of(&hero)->TagTeamInfo, 1);
  match.Step(30);
  EXPECT_NE(match.GetHero(), &hero);
  EXPECT_EQ(shots->GetCount(), 0);
}

TEST(Match, ClientAndServerAgreeInTheEndDespitePacketLoss) {
  for (uint32_t seed = 1; seed <= 16; seed++) {
    SCOPED_TRACE(seed);
    TestMatch match({.Heroes = {"charRook", "charMarrow"},
                     .Enemies = {"charEmber", "charOsric"},
                     .Line = {.Delay = 0.15, .Jitter = 0.05, .Loss = 0.1, .Seed = seed}});
    match.Step(60);
    ASSERT_TRUE(match.GetHero());
    std::mt19937 random(seed);
    for (int step = 0; step < 600; step++) {
      Entity& hero = *match.GetHero();
      ActAtRandom(random, hero, match.GetClientCopy(match.GetEnemy()));
      match.OnServer([&] {
        for (Entity* fighter : {&match.GetEnemy(), &match.GetServerCopy(hero)}) {
          auto& health = *fighter->Get<HealthSimComponent>();
          health.SetMinimumHealth(1);
          if (health.GetPercentHealth() < 0.3F) health.SetPercentHealth(1);
        }
        ActAtRandom(random, match.GetEnemy(), match.GetServerCopy(hero));
      });
      match.Step();
    }
    match.GetHero()->Get<WeaponSimComponent>()->OnWeaponReleased();
    match.OnServer([&] { match.GetEnemy().Get<WeaponSimComponent>()->OnWeaponReleased(); });
    match.Step(300);
    EXPECT_EQ(match.Compare(), "");
  }
}

}  // namespace Vantor
