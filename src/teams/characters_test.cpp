#include <gtest/gtest.h>

#include "entities/asset_components.h"
#include "entities/characters/character_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/movement/location.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "match/battle_context.h"
#include "script/script_component.h"
#include "script/script_sim_loader.h"
#include "teams/character_utils.h"
#include "teams/cleanup.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

TEST(Character, IsRemovedWhenTheDelayAfterItsDeathIsOver) {
  for (const bool in_server : {false, true}) {
    TestWorld world(in_server);
    Entity& dead = world.AddCharacter({});
    Entity& alive = world.AddCharacter({});
    for (Entity* entity : {&dead, &alive}) entity->Get<CleanupComponent>()->Initialize(3000);
    EventLog ready(EventId::CharacterReadiedForAuthoritativeDestroy);
    ready.OnSent = [&](Entity& entity) { world.Destroy(entity); };
    world.Step();
    SendSimEvent(EventId::CharacterDeathTriggered, dead);
    world.Step(59);
    EXPECT_EQ(ready.GetCount(), 0);
    world.Step(20);
    EXPECT_EQ(ready.GetCount(), in_server ? 0 : 1) << "without a network the client decides";
  }
}

TEST(Character, IsRemovedFromTheBattleOnlyOnceIfItDespawnsTwice) {
  TestWorld world;
  BattleContext& battle = *GameService::GetSim().BattleContext;
  Entity& entity = world.AddCharacter({});
  battle.AddCharacter(entity);
  entity.Get<CharacterComponent>()->SetIsPlayer(false);
  battle.AddPlayerOrNpcCharacter(entity);
  TestScript::Provide("idle", "");
  GameService::GetSim().ScriptLoader->LoadScript(entity, ScriptId::GENERAL, "idle", true);
  world.Step();
  EventLog deactivations(EventId::CharacterDeactivated);
  SendSimEvent(EventId::CharacterDespawnTriggered, entity);
  SendSimEvent(EventId::CharacterDespawnTriggered, entity);
  EXPECT_EQ(deactivations.GetCount(), 1);
  EXPECT_EQ(battle.GetNPCCount(), 0);
  EXPECT_FALSE(entity.Get<ScriptComponent>()->HasStarted(ScriptId::GENERAL));
  EXPECT_FALSE(entity.Get<CharacterComponent>()->IsActive());

  Entity& doomed = world.AddCharacter({});
  deactivations.OnSent = [&](Entity& e) { world.Destroy(e); };
  SendSimEvent(EventId::CharacterDespawnTriggered, doomed);
  const CharacterComponent& next = *world.AddCharacter({}).Get<CharacterComponent>();
  EXPECT_TRUE(next.IsActive());
  EXPECT_FALSE(next.IsForcedDespawn());
}

TEST(CharacterUtils, IsViewInitializedIsOnlyTrueForCharacters) {
  const TestWorld world;
  Entity& piece = Service::GetAssetManager().CreateEntity();
  EntityAsset wall;
  wall.Object = SceneObject::Create("wall");
  piece.Attach<PrimaryAssetComponent>().SetAsset(std::move(wall));
  piece.Attach<LocationViewComponent>();
  EXPECT_FALSE(CharacterUtils::IsViewInitialized(piece));
  piece.Attach<CharacterComponent>();
  EXPECT_TRUE(CharacterUtils::IsViewInitialized(piece));
}

TEST(CharacterUtils, GetTeamFromTagReturnsTheLetterOfTheTeam) {
  for (const auto& [tag, team] : {std::pair("team_b", 'b'),
                                  {"draw", '='},
                                  {"all_loss", '!'},
                                  {"team_", '\0'},
                                  {"tagBoss", '\0'}}) {
    EXPECT_EQ(CharacterUtils::GetTeamFromTag(tag), team) << tag;
  }
}

}  // namespace
}  // namespace Vantor
