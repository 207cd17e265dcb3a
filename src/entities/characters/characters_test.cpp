/*
 * Checks characters, tags and groups in a small test world. Each test adds the content rows it
 * needs, acts on components, and compares their state, the events sent or the errors logged. Rows
 * that were never added, such as "nobody", show what missing content leads to.
 */
#include <gtest/gtest.h>

#include "combat/buffs/buff_sim_component.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "content/schema/world_sheets.h"
#include "entities/characters/character_component.h"
#include "entities/characters/group_component.h"
#include "entities/characters/tag_sim_component.h"
#include "game/game_service.h"
#include "script/script_component.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

using Texts = std::vector<std::string>;

// Covers the path from a row to the fields and on to a second row, "duck", which names the cover
// script.
TEST(Character, HasTheSettingsOfItsContentRow) {
  TestWorld world;
  world.AddRow("ember", {{CharactersColumnId::CharacterType, "humanoid"},
                         {CharactersColumnId::UsesCover, true},
                         {CharactersColumnId::CoverAbilityId, "duck"}});
  world.AddRow("duck", {{AbilitiesColumnId::AbilityScript, "duck_script"}});
  TestScript::Provide("duck_script", "");
  Entity& entity = world.AddCharacter({});
  auto& character = *entity.Get<CharacterComponent>();
  character.Initialize("ember");
  EXPECT_TRUE(character.UsesCover);
  EXPECT_TRUE(character.CrouchWhenRunning);
  // The script is looked at only after a step of the world. It has then loaded but not started, as
  // `Initialize` asks for.
  world.Step();
  EXPECT_TRUE(entity.Get<ScriptComponent>()->HasLoaded(ScriptId::ABILITY_COVER));
  EXPECT_FALSE(entity.Get<ScriptComponent>()->HasStarted(ScriptId::ABILITY_COVER));

  // A uid without a row resets the type and the cover setting from "ember". `SetIsPlayer` was not
  // called, hence the one error; the missing row itself logs none.
  character.Initialize("nobody");
  EXPECT_EQ(character.CharacterType, CharacterType::Mechoid);
  EXPECT_FALSE(character.UsesCover);
  EXPECT_FALSE(character.IsPlayer());
  EXPECT_EQ(world.GetErrors(), Texts{"IsPlayer has not been set yet uid:nobody"});
}

TEST(Character, BelongsToTheTeamOfItsGroups) {
  TestWorld world;
  world.AddRow("reds", {{GroupComponentDataColumnId::Memberships, Texts{"faction_x", "team_b"}},
                        {GroupComponentDataColumnId::RelationshipEnemy, Texts{"team_a"}}});
  Entity& red = world.AddCharacter({});
  Entity& blue = world.AddCharacter({});
  auto& reds = *red.Get<GroupComponent>();
  auto& blues = *blue.Get<GroupComponent>();
  // "faction_x" becomes a membership only with the next line, so it is not where this 'x' comes
  // from.
  EXPECT_EQ(red.Get<CharacterComponent>()->GetTeam(), 'x');
  reds.Initialize("reds");
  blues.AddMembership("team_a");
  EXPECT_EQ(red.Get<CharacterComponent>()->GetTeam(), 'b');
  EXPECT_EQ(red.Get<CharacterComponent>()->GetEnemyTeam(), 'a');
  // Enmity has a direction: the row "reds" names "team_a" as an enemy, while blue names no
  // enemies.
  EXPECT_TRUE(reds.HasRelationshipTo(GroupRelationship::RelationshipEnemy, blue));
  EXPECT_FALSE(blues.HasRelationshipTo(GroupRelationship::RelationshipEnemy, red));

  // The first `Initialize` does not raise the version, nor does setting the same groups again.
  // Changing to "nobody" does, and it also removes the enemies.
  EXPECT_EQ(reds.GetVersion(), 0);
  reds.Set("reds");
  EXPECT_EQ(reds.GetVersion(), 0);
  reds.Set("nobody");
  EXPECT_EQ(reds.GetVersion(), 1);
  EXPECT_FALSE(reds.HasRelationshipTo(GroupRelationship::RelationshipEnemy, blue));
}

TEST(Tags, ApplyTheirBuffsAndSendEventsOnlyForChanges) {
  TestWorld world;
  world.AddRow("tagBlinded", {{TagsColumnId::BuffEffects, Texts{"dark", "slow"}},
                              {TagsColumnId::TagAspect, "Trait"}});
  for (const char* buff : {"dark", "slow"}) {
    world.AddRow(buff, {{BuffsColumnId::DurationFormula, "-1"}});
  }
  Texts sent;
  EventObservers events;
  for (const EventId id :
       {EventId::TagAdded, EventId::TagRemoved, EventId::CharacterBlindStatusChanged}) {
    // `id` is captured by value because it changes with each turn of the loop, while `sent` is
    // shared by all three observers.
    events.OnSim(id, [&sent, id](Object* cookie) {
      const auto* info = dynamic_cast<TagEventInfo*>(cookie);
      // An event whose cookie is not a `TagEventInfo` is recorded by its name alone.
      sent.push_back(Format("{0}{1}", id, info ? " " + std::string(info->Tag) : ""));
    });
  }
  Entity& body = world.AddBody({});
  const auto& buffs = body.Attach<BuffSimComponent>();
  const auto count_stacks = [&] {
    return buffs.GetTotalStacks({}, "dark") + buffs.GetTotalStacks({}, "slow");
  };
  auto& tags = body.Attach<TagSimComponent>();
  tags.AddTag("tagBlinded");
  // Adding the tag again has no effect: there is still one stack of each of the two buffs, and one
  // pair of events.
  tags.AddTag("tagBlinded");
  EXPECT_EQ(count_stacks(), 2U);
  // Empties `sent`, so that the last comparison sees only the events of the removal.
  EXPECT_EQ(std::exchange(sent, {}), (Texts{"TagAdded tagBlinded", "CharacterBlindStatusChanged"}));
  // The name comes from the component's own list of tags. The second call finds no such tag and
  // sends nothing.
  tags.ClearTag(tags.GetTags().GetItems()[0]);
  tags.ClearTag("tagBlinded");
  EXPECT_EQ(count_stacks(), 0U);
  EXPECT_EQ(sent, (Texts{"TagRemoved tagBlinded", "CharacterBlindStatusChanged"}));
  EXPECT_EQ(TagSimComponent::GetAspect("tagBlinded"), TagAspect::Trait);
  // A tag without a row has the aspect `Tag`.
  EXPECT_EQ(TagSimComponent::GetAspect("unknown"), TagAspect::Tag);
}

TEST(Groups, RaiseTheirVersionWithEachEdit) {
  TestWorld world;
  auto& groups = *world.AddCharacter({}).Get<GroupComponent>();
  groups.SetGroups(StringSet(Texts{"team_a", "local", "team_c"}), StringSet(Texts{"team_b"}));
  groups.RemoveMembership("");
  // Setting up the groups leaves the version at 0, so the final 3 comes from the removals below.
  EXPECT_EQ(groups.GetVersion(), 0);
  // Takes out "team_a" and "team_c" in one call; "local" lacks the prefix and stays.
  groups.RemoveMembershipWhere([](std::string_view group) { return group.starts_with("team_"); });
  groups.RemoveRelationship(GroupRelationship::RelationshipEnemy, "nobody");
  groups.RemoveRelationship(GroupRelationship::RelationshipEnemy, "team_b");
  EXPECT_EQ(groups.GetMemberships().GetItems(), Texts{"local"});
  EXPECT_EQ(groups.GetEnemies().GetItems(), Texts{});
  EXPECT_EQ(groups.GetVersion(), 3);
}

}  // namespace
}  // namespace Vantor
