/*
 * Runs small node scripts in a test world and compares their results, as text, with fixed
 * expectations. A script is given as text, with its own entity as an optional second argument.
 * Queries are checked by `Read`; events are sent into the world and show up in `TakeFired` as the
 * node's name, a dot and the output. The tables of cases build a new script for each row, mostly
 * around one node named `n`.
 */
#include <gtest/gtest.h>

#include "combat/abilities/ability_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "core/utils/sim_rand.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/zones/interaction.h"
#include "game/event_observers.h"
#include "game/payloads/combat_payloads.h"
#include "script/script_node.h"
#include "script/value_type.h"
#include "testing/test_script.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

/// The script belongs to the fighter Ember, who aims at an enemy.
TEST(PlainQueries, ReadTheScriptsOwnFighterByDefault) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  // Level, rank and upgrades differ (4, 3 and 2), so a node that read the wrong one would show a
  // wrong number in the table below.
  Entity& ember = world.AddFighter("charEmber", 'a', {1, 0, 2},
                                   {.PlayerNumber = 0, .Level = 4, .Rank = 3, .Upgrades = 2});
  // The clerk stands 10 units from Ember, at the same x and further along z, so the aim expected
  // below points almost purely along z.
  const Entity& clerk = world.AddFighter("charTollClerk", 'b', {1, 0, 12}, {.IsPlayer = false});
  world.AddObject("obj_tollbooth", {40, 0, 0});
  world.Step(12);
  TestWorld::Aim(ember, clerk);
  world.Step();
  struct Case {
    const char* Node;
    const char* Output;
    const char* Value;
  };
  // Lines after a node's name set its inputs. Some values follow from the setup: Ember stands at
  // (1, 0, 2), so the local point (0, 1, 3) becomes (1, 1, 5). A rotation of 90 around y turns
  // forward from z to x. `EntityExistsValueNode` expects False because it is given no entity, and
  // the script's own fighter does not stand in for it.
  for (const Case& c : std::initializer_list<Case>{
           {"IsCharacterNode", "Character", "True"},
           {"IsPlayerCharacterNode", "Player Character", "True"},
           {"IsMeleeCharacterNode", "Has Melee", "False"},
           {"CharacterIDNode", "CharacterID", "charEmber"},
           {"GetCharacterLevelNode", "Character Level", "4"},
           {"GetCharacterRankNode", "Character Rank", "3"},
           {"GetCharacterWeaponValueNode", "Character Weapon Value", "2"},
           {"GetCharacterArmorValueNode", "Character Armor Value", "2"},
           {"GetCharacterActiveAbilityValueNode", "Character Active Ability Value", "2"},
           {"GetCharacterPassiveAbilityValueNode", "Character Passive Ability Value", "0"},
           {"GetCharacterDestinyAbilityValueNode", "Character Destiny Ability Value", "0"},
           {"EntityExistsValueNode", "Entity Exists", "False"},
           {"EntityGroupIdNode", "Group Id", "group_a"},
           {"EntityLocalToWorldSpaceViewNode\n Local Space Position = 0, 1, 3",
            "World Space Position", "(1.0, 1.0, 5.0)"},
           {"AimDirectionNode", "Direction", "(0.0, -0.1, 1.0)"},
           {"LookDirectionNode", "Direction", "(0.0, -0.1, 1.0)"},
           {"GetEyeOffsetNode", "Eye", "(0.0, 1.6, 0.0)"},
           {"CanSeeLocationNode\n Location = 1, 1, 90", "Can See", "True"},
           {"CanSeeLocationNode\n Location = 1, -9, 9", "Can See", "False"},
           {"GetVisibleTargetsNode", "Entities", "[Pellix.Entities.Entity]"},
           {"CalculateBaseDamageNode\n Damage Rating = 2500", "Damage", "400"},
           {"IsAbilityRunningNode", "Is Ability Running", "False"},
           {"GetAbilityCooldownNode", "Pct", "0"},
           {"IsWeaponOverheatedNode", "Is Weapon Overheated", "False"},
           {"IsInCoverNode", "Is In Cover", "False"},
           {"GetDestinationNode", "MovementNode Id", ""},
           {"GetSpotNode", "MovementNode Id", ""},
           {"IsTaggedInNode", "Active", "True"},
           {"IsTaggedOutNode", "Inactive", "False"},
           {"GetPlayerNumberForCharacterNode", "Player Number", "0"},
           {"GetSquadSizeNode", "Squad Size", "0"},
           {"GetNextSquadMemberNode", "Character Uid", ""},
           {"GetMissionLevelNode", "Mission Level", "1"},
           {"GetCurrentMapUidNode", "Map Uid", ""},
           {"IsCameraZoomedInNode", "Is Camera Zoomed In", "False"},
           {"IsDamageablePieceNode", "Damageable", "False"},
           {"ActionPointRotationNode", "Angle", "0"},
           {"CMSBoolValueNode\n Sheet = Characters\n Column = UsesCover\n Row = charEmber", "value",
            "True"},
           {"CMSIntArrayValueNode\n Sheet = ActionTimeline\n Column = Times\n Row = timeline_fall",
            "value", "[0, 0, 600]"},
           {"CMSFloatArrayValueNode\n Sheet = Projectiles\n Column = StartRotationAngles", "value",
            ""},
           {"CurrentHealthNode", "Health", "1250"},
           {"MaxHealthNode", "Max Health", "1250"},
           {"EntityLastTargetedNode", "Hit Offset", "(0.0, 1.0, -0.3)"},
           {"GetLowerCenterOffsetNode", "Lower Center", "(0.0, 1.0, 0.0)"},
           {"GetWeaponHeatPropertiesNode", "Heat Generation", "8"},
           {"GetWeaponHeatPropertiesNode", "Overheat Cooling Rate", "24"},
           {"RotationToDirectionsNode\n Rotation = 0, 90, 0", "Forward", "(1.0, 0.0, 0.0)"},
           {"MovementDirectionValueNode", "Value", "None"},
           {"CMSUidNode\n Sheet = Characters\n Uid = charEmber", "uid", "charEmber"},
       }) {
    TestScript script(std::string("n: ") + c.Node, &ember);
    EXPECT_EQ(script.Read(std::string("n.") + c.Output), c.Value) << c.Node;
  }
  // Empty and default results, such as that of `GetSpotNode`, must also come about without an
  // error in the world's list.
  EXPECT_TRUE(world.GetErrors().empty());
}

/// Nodes such as `OnWeaponDisabledEventNode` must not fire when the weapon is enabled.
TEST(PlainEvents, OutputTheEntityOfTheirEvent) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  // A fighter without an ability, since `AbilityActivated` would start the ability's script.
  Entity& clerk = world.AddFighter("charTollClerk", 'a', {});
  for (const auto& [node, id, output] :
       std::initializer_list<std::tuple<std::string, EventId, std::string>>{
           {"OnCharacterRevivedEventNode", EventId::EntityRevived, "Revived"},
           {"OnAbilityEventNode", EventId::AbilityActivated, "Ability Used"},
           {"OnCoverEnteredEventNode", EventId::EntityEnteredCover, "Entered"},
           {"OnCoverExitedEventNode", EventId::EntityExitedCover, "Exited"},
           {"OnMovedEventNode", EventId::CharacterMoved, "Moved"},
           {"OnTransitionToDeflectEventNode", EventId::StanceTransitionToDeflectStarted, "Deflect"},
           {"OnWeaponCooledEventNode", EventId::WeaponCooled, "Cooled"},
           {"OnWeaponOverheatEventNode", EventId::WeaponOverHeated, "Overheated"},
           {"OnWeaponUsedEventNode", EventId::WeaponShotFired, "WeaponUsed"},
       }) {
    // `who` takes its entity from `n`, so the id read from it proves that the clerk came through.
    // The script is given no entity, so the nodes must fire for one that is not the script's own.
    TestScript script("n: " + node + "\nwho: GetCharacterIdNode\n Entity <- n.Entity");
    SendSimEvent(id, clerk);
    EXPECT_EQ(script.TakeFired(), "n." + output) << node;
    EXPECT_EQ(script.Read("who.Character Id"), "charTollClerk") << node;
  }

  Entity& ember = world.AddFighter("charEmber", 'a', {}, {.PlayerNumber = 0});
  for (const auto& [switched, node, output] :
       std::initializer_list<std::tuple<std::string, std::string, std::string>>{
           {"Ability", "OnAbilityDisabledEventNode", "AbilityDisabled"},
           {"CoverUsage", "OnCoverUsageDisabledEventNode", "CoverUsageDisabled"},
           {"Movement", "OnMovementDisabledEventNode", "MovementDisabled"},
           {"TagTeamUsage", "OnTagTeamUsageDisabledEventNode", "TagTeamUsageDisabled"},
           {"Weapon", "OnWeaponDisabledEventNode", "WeaponDisabled"},
       }) {
    TestScript script(
        "n: " + node + "\noff: Disable" + switched + "Node\non: Enable" + switched + "Node",
        &ember);
    // The event node fires while `off` is still running, so its output comes first, then
    // `off.Out`.
    EXPECT_EQ(script.Fire("off.Trigger"), "n." + output + ", off.Out");
    EXPECT_EQ(script.Fire("on.Trigger"), "on.Out");
  }

  // One script serves both checks, so `TakeFired` has to empty its list in between, or the second
  // check would also show `added.Out`.
  TestScript tags("added: OnTagAddedEventNode\nremoved: OnTagRemovedEventNode");
  EntityTagUtils::AddTag(ember, "wet");
  // The fired output and the tag are joined without a separator: `added.Out` and `wet` give
  // `added.Outwet`.
  EXPECT_EQ(tags.TakeFired() + tags.Read("added.Tag"), "added.Outwet");
  EntityTagUtils::RemoveTag(ember, "wet");
  EXPECT_EQ(tags.TakeFired() + tags.Read("removed.Tag"), "removed.Outwet");
}

/// Each node fires at its own events, and at no others.
TEST(PlainEvents, FireAtEachOfTheirEventsUntilDisabled) {
  const TestWorld world;
  struct Case {
    const char* Node;
    std::vector<EventId> Events;
    const char* Output;
  };
  // A node with several outputs has a row for each: `OnNameChangedNode` appears once for
  // `Succeeded` and once for `Failed`.
  const std::vector<Case> cases = {
      {"OnCameraArrivedEventNode", {EventId::CameraStoppedMoving}, "Arrived"},
      {"OnCameraMovedEventNode", {EventId::CameraHorizontalLookUpdated}, "Moved"},
      {"OnAbilitySlotUpgradedNode",
       {EventId::CharacterAbilitySlotUpgradeServerCommandCompleted},
       "Slot Upgraded"},
      {"OnCharacterRankedUpNode",
       {EventId::CharacterRankUpServerCommandCompleted},
       "Character Ranked Up"},
      {"OnCharacterUnlockedNode",
       {EventId::CharacterUnlockServerCommandCompleted},
       "Character Unlocked"},
      {"OnDailyCrateOpenedNode", {EventId::DailyCrateServerCommandCompleted}, "Crate Opened"},
      {"OnItemPurchasedNode", {EventId::ItemPurchaseServerCommandCompleted}, "Item Purchased"},
      {"OnNameChangedNode", {EventId::AccountDisplayNameChanged}, "Succeeded"},
      {"OnNameChangedNode",
       {EventId::AccountDisplayNameRejected, EventId::AccountDisplayNameRejectedBadWord},
       "Failed"},
  };
  // Every script is sent the events of all rows: 9 rows with 10 events make 90 checks, of which 13
  // expect an output and the others silence.
  for (const Case& c : cases) {
    TestScript script(Format("n: {0}", c.Node));
    std::string fired;
    for (const Case& sent : cases) {
      for (const EventId id : sent.Events) {
        SendClientEvent(id);
        const std::string now = script.TakeFired();
        // Compares node names, not rows, as the script made for `Succeeded` must also fire
        // `Failed` on a rejected name. The `string_view` makes this a comparison of text instead
        // of pointers.
        const bool is_meant = std::string_view(sent.Node) == c.Node;
        EXPECT_EQ(now, is_meant ? Format("n.{0}", sent.Output) : "") << c.Node;
      }
    }
    // While disabled, the node adds nothing but the separator; enabled again, it adds its output.
    // For `OnCameraArrivedEventNode` the text grows from `;` to `;n.Arrived;`.
    for (const char* input : {"n.Disable", "n.Enable"}) {
      script.Fire(input);
      SendClientEvent(c.Events[0]);
      fired += script.TakeFired() + ";";
    }
    EXPECT_EQ(fired, Format(";n.{0};", c.Output));
  }
}

TEST(PlainEvents, ReportTheCharacterAndTheObjectOfAnInteraction) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  Entity& clerk = world.AddFighter("charTollClerk", 'a', {});
  // `node` is only the middle of the type name: `TimerStarted` becomes
  // `OnInteractionTimerStartedEventNode`.
  for (const auto& [node, id, output] :
       std::initializer_list<std::tuple<const char*, EventId, const char*>>{
           {"ActivationStarted", EventId::InteractionActivationStarted, "Activation Started"},
           {"ActivationCompleted", EventId::InteractionActivationCompleted, "Activation Completed"},
           {"TimerStarted", EventId::InteractionTimerStarted, "Timer Started"},
           {"TimerCancelled", EventId::InteractionTimerCancelled, "Timer Cancelled"},
       }) {
    TestScript script(
        Format("n: OnInteraction{0}EventNode\nwho: GetCharacterIdNode\n Entity <- n.Entity", node));
    SendSimEvent(id, InteractionEventInfo(&clerk, "wheel"));
    EXPECT_EQ(script.TakeFired(), Format("n.{0}", output));
    EXPECT_EQ(script.Read("who.Character Id") + " " + script.Read("n.Interaction UID"),
              "charTollClerk wheel");
  }
}

TEST(ObjectQueries, FindThePiecesOfAnObjectByNameAndInOrder) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  Entity& booth = world.AddObject("obj_tollbooth", {});
  // `roof` looks a piece up by its uid and `second` takes an element of the full list by its
  // index, so `same` fires `==` only if both the name and the order are right.
  TestScript script(R"(
roof: DamageablePieceNode
  Piece UID = piece_booth_roof
all: GetAllDamageablePiecesNode
second: GetEntityFromListNode
  List <- all.Piece Entities
  Index = 1
same: EntityComparisonNode
  Entity 1 <- roof.Piece Entity
  Entity 2 <- second.Element
there: EntityExistsFlowNode
  Entity <- roof.Piece Entity
)",
                    &booth);
  // The booth owns the script, but `all` does not fall back to it, so the list stays empty until
  // the root is set.
  EXPECT_EQ(script.Read("all.Piece Entities"), "[]") << "it asks for a thing by name";
  script.Set("all.Root Damageable Object", &booth);
  EXPECT_EQ(script.Fire("there.Trigger"), "there.Entity Exists");
  EXPECT_EQ(script.Fire("same.Trigger"), "same.==");
  script.Set("roof.Piece UID", TextValue("piece_cellar"));
  EXPECT_EQ(script.Fire("there.Trigger"), "there.Entity Does Not Exist");
}

/// The nodes return the generators themselves, not copies.
TEST(RandomQueries, ReturnAFightersOwnRandomGenerators) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  Entity& ember = world.AddFighter("charEmber", 'a', {}, {.PlayerNumber = 0});
  // Builds a script of one node and returns the generator from its output. The shared pointer
  // stays valid after the script is gone at the end of the call.
  const auto read = [](const char* node, Entity* entity) {
    TestScript script(Format("n: {0}", node), entity);
    const auto* output =
        static_cast<const ValueOutputBase*>(script->GetNodes()[0]->FindOutput("Rng"));
    return ValueTraits<std::shared_ptr<SimRand>>::From(output->GetAny());
  };
  // Shared pointers compare by address, so a separate generator in the same state would fail.
  EXPECT_EQ(read("WeaponRngNode", &ember), ember.Get<WeaponSimComponent>()->GetRng());
  EXPECT_EQ(read("AbilityRngNode", &ember), ember.Get<AbilitySimComponent>()->GetRng());
  // With a shared generator, each draw for the weapon would shift the random numbers of the
  // ability.
  EXPECT_NE(read("AbilityRngNode", &ember), read("WeaponRngNode", &ember));
  // A plain body gives null rather than a new generator.
  EXPECT_EQ(read("WeaponRngNode", &world.AddBody({9, 0, 0})), nullptr);
}

}  // namespace
}  // namespace Vantor
