/*
 * Checks which events the rules send and in which order, and that listeners can't disturb the
 * rules. A listener turns each event into a short text, and the tests compare these texts with
 * expected lists. Tracking events mostly arrive while a rule runs and update events when the event
 * manager is flushed, so a marker between the two phases is part of the expected order. The
 * fixture prepares one well-supplied account per test.
 */
#include <gtest/gtest.h>

#include <functional>

#include "content/schema/economy_sheets.h"
#include "content/schema/missions_sheets.h"
#include "platform/text/format.h"
#include "player_model/context/player_model_updated_event.h"
#include "player_model/rule_exception.h"
#include "player_model/rules/arena_rules.h"
#include "player_model/rules/campaign_rules.h"
#include "player_model/rules/character_rules.h"
#include "player_model/rules/cheats.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/purchase_rules.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/rest_rules.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

using Pellix::Format;
using Texts = std::vector<std::string>;

// Adapts a plain function to the listener interface, so that each test can pass a lambda.
struct Listener : IModelEventListener {
  explicit Listener(std::function<void(const ModelEvent&)> handle) : Handle(std::move(handle)) {}
  void HandleEvent(const ModelEvent& event) override { Handle(event); }

  std::function<void(const ModelEvent&)> Handle;
};

// Gives "Type(Uid)" for an update. A tracked operation ends in "=" and the amount if it sets the
// progress, such as "player_account_level=2", and in "+" and the amount if it adds to it, such as
// "play_arena+1".
std::string Describe(const ModelEvent& event) {
  if (const auto* update = dynamic_cast<const PlayerModelUpdatedEvent*>(&event)) {
    return Format("{0}({1})", update->Type, update->Uid);
  }
  // The cast to a reference throws `std::bad_cast` for an event of any other kind, so an
  // unexpected event can't pass unnoticed.
  const auto& tracked = dynamic_cast<const OperationTrackingEvent&>(event);
  return Format("{0}{1}{2}", tracked.OperationType, tracked.SetsProgress ? "=" : "+",
                tracked.Amount);
}

class EventOrderTest : public testing::Test {
 protected:
  EventOrderTest() {
    account_.AddCharacter("charRook", 4);
    PlayerCheatsUtils::GrantLotsOfEverything(player_);
    // A plain item as the reward keeps the expected events of the mission fixed.
    account_.SetCell("mission_bell_1", StoryMissionsColumnId::Rewards, std::string("item_cur_xp"));
    // Delivers what the setup itself caused before a test adds its listeners, so that those events
    // don't show up in its results.
    events_.Flush();
  }

  void Listen(std::string_view group, std::function<void(const ModelEvent&)> handle) {
    events_.AddListener(group, std::make_shared<Listener>(std::move(handle)));
  }
  MissionEndResult Win(const std::string& mission) {
    BattleResult battle;
    battle.MissionUid = mission;
    battle.Stars = 3;
    return FinishMission(player_, mission, battle);
  }

  // Must stay first: the two references below are bound to parts of it, and members are
  // initialized in the order of their declaration.
  TestAccount account_;
  PlayerModel& player_ = *account_.Player;
  ModelEventManager& events_ = account_.Context.EventManager;
};

// The backend counts operations in the order of these events.
TEST_F(EventOrderTest, EachRuleSendsItsEventsInAFixedOrder) {
  account_.SetConstant("ACCOUNT_XP_EARNED_PER_CHAR", "30");
  // Both crates now hold a plain item instead of random loot, so their events don't depend on a
  // draw.
  for (const char* crate : {"crate_arena", "crate_daily"}) {
    account_.SetCell(crate, InventoryItemsColumnId::ItemRefUid, std::string("item_cur_xp"));
  }
  // The cases share one account and run in this order, so each starts from what the earlier ones
  // left behind. Moving or adding a case can change the events of those after it.
  const struct {
    std::function<void()> rule;
    Texts events;
  } cases[] = {
      {[&] { Win("mission_bell_1"); },
       {"three_star_mission:1:Normal+1", "play_adventure_mission+1", "win_adventure_mission+1",
        "collect_inv_item:item_cur_xp+1", "collect_inv_item:shard_rook+5", "player_account_level=2",
        "flush", "ResourceUpdated(item_cur_xp)", "ResourceUpdated(shard_rook)", "AddedAccountXP()",
        "IncreasedAccountLevel()", "AddedCharacterXP(charRook)"}},
      {[&] { SimulateMission(player_, "mission_bell_1"); },
       {"win_adventure_mission+1", "flush", "AddedCharacterXP(charRook)"}},
      {[&] { HealCharacter(player_, "charRook"); },
       {"apply_vitagel+1", "flush", "ResourceUpdated(item_cur_energy)"}},
      {[&] { ApplyXpItemsToCharacter(player_, "charRook", 5); },
       {"flush", "AddedCharacterXP(charRook)", "IncreasedCharacterLevel(charRook)",
        "CharacterSlotUnlocked(charRook)", "ResourceUpdated(item_cur_xp)"}},
      {[&] { UpgradeCharacterSlot(player_, "charRook", 0, "upgrade_rook"); },
       {"apply_ability_upgrade+1", "flush", "ResourceUpdated(item_cur_soft)",
        "ResourceUpdated(upgrade_rook)", "IncreasedAbilityLevel(charRook)"}},
      {[&] { RankUpCharacter(player_, "charRook"); },
       {"rank_up_character_role:sentinel+1", "flush", "ResourceUpdated(shard_rook)",
        "ResourceUpdated(item_cur_soft)", "RankedUpCharacter(charRook)"}},
      {[&] { UnlockCharacter(player_, "charTansy"); },
       {"collect_any_characters+1", "collect_character_role:operative+1", "flush",
        "ResourceUpdated(shard_tansy)", "ResourceUpdated(item_cur_soft)",
        "UnlockedCharacter(charTansy)"}},
      {[&] { PurchaseItem(player_, "store_crates", "crate_arena", 1, -1, /*is_pack=*/false); },
       {"open_any_crate+1", "open_crate_tagged:arena+1", "collect_inv_item:item_cur_xp+1", "flush",
        "ResourceUpdated(item_cur_pvp)", "ResourceUpdated(item_cur_xp)"}},
      {[&] { TryClaimDailyCrate(account_.Player); },
       {"collect_inv_item:item_cur_xp+1", "flush", "open_any_crate+1",
        "ResourceUpdated(item_cur_xp)"}},
      {[&] { FinishArenaMatch(player_, /*did_win=*/true); },
       {"play_arena+1", "win_arena+1", "flush"}},
      {[&] {
         const auto get_missions = [](const char* difficulty) {
           return GetAllMissionIdsForStoryIdAndDifficulty(1, difficulty);
         };
         // The results of the normal missions are written straight into the model, without going
         // through a rule. Only the hard missions below are completed by the rule under test, and
         // all of them together must count as a single completed hard adventure.
         for (const std::string_view mission : get_missions("Normal")) {
           player_.Campaign->MissionResults.Set(
               mission, std::make_shared<MissionResult>(MissionResult{.Stars = 3}));
         }
         for (const std::string_view mission : get_missions("Hard")) {
           CompleteMission(player_, mission, 1, /*has_completed_rivalry=*/false);
         }
       },
       {"complete_hard_adventure+1", "flush"}},
  };
  // The listeners capture this list by reference, so no event may be sent after the test body has
  // returned.
  Texts heard;
  // Both groups write to the same list, which also fixes their order relative to each other.
  for (const auto group : {OperationTrackingEvent::GROUP, PlayerModelUpdatedEvent::GROUP}) {
    Listen(group, [&](const ModelEvent& event) { heard.push_back(Describe(event)); });
  }
  for (const auto& c : cases) {
    c.rule();
    // Stands between the events sent during the rule and those delivered by `Flush`. The daily
    // crate shows the difference: its "open_any_crate+1" only comes after the marker.
    heard.emplace_back("flush");
    events_.Flush();
    // `std::exchange` also empties the list for the next case.
    EXPECT_EQ(std::exchange(heard, {}), c.events);
  }
}

// The listener changes the selected team while the mission is being finished. The rule has to pay
// the team as it was before its first tracking event, so only charRook may get an update.
TEST_F(EventOrderTest, AMissionPaysTheTeamThatFoughtWhateverListenersDo) {
  account_.AddCharacter("charEmber");
  player_.CharSelection = {"charRook"};
  Listen(OperationTrackingEvent::GROUP, [&](const ModelEvent&) {
    player_.CharSelection = {"charEmber", "charRook"};
  });
  const MissionEndResult result = Win("mission_bell_1");
  // Stops the test if the count is wrong, so that the access below can't go out of range.
  ASSERT_EQ(result.CharacterUpdates->size(), 1U);
  EXPECT_EQ(result.CharacterUpdates->at(0)->CharacterUid, "charRook");
}

// An exception from a tracking listener must neither leave `AddResource` nor undo the grant.
TEST_F(EventOrderTest, AnItemIsGrantedEvenIfTrackingItThrows) {
  Listen(OperationTrackingEvent::GROUP,
         [](const ModelEvent&) { throw ModelException(GameStatus::MetaInconsistent, "No"); });
  AddResource(player_, "crate_wood", 2);
  EXPECT_EQ(player_.Inventory->GetQuantity("crate_wood"), 2);
}

}  // namespace
}  // namespace Vantor::TarvoShared
