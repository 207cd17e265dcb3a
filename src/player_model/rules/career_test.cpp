#include <gtest/gtest.h>

#include <functional>
#include <random>
#include <set>

#include "backend/json/generic_serializer.h"
#include "content/schema/characters_sheets.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/account_rules.h"
#include "player_model/rules/arena_rules.h"
#include "player_model/rules/campaign_rules.h"
#include "player_model/rules/character_rules.h"
#include "player_model/rules/operation_rules.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/purchase_rules.h"
#include "player_model/rules/resource_rules.h"
#include "player_model/rules/rest_rules.h"
#include "player_model/rules/team_rules.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

/// Plays an account as players do and as they should not, and looks after each action at what must
/// always hold.
class Career {
 public:
  explicit Career(uint32_t seed) : random_(seed) {
    account_.Context.EventManager.AddListener(OperationTrackingEvent::GROUP,
                                              std::make_shared<OperationTrackingManager>());
    // These players buy a lot; leave room for what grows.
    account_.SetConstant("ENERGY_CURRENCY_MAX", "60");
    account_.AddCharacter("charRook");
    account_.AddCharacter("charEmber");
    for (const char* item : {"item_cur_soft", "item_cur_hard"}) AddResource(player_, item, 500);
  }

  /// Returns what has become of the account.
  std::string Play(int actions) {
    for (int i = 0; i < actions && !testing::Test::HasFailure(); i++) {
      if (Draw(10) == 0) Wait();
      Action& action = actions_[Draw(actions_.size())];
      SCOPED_TRACE(std::to_string(i) + " " + action.Name);
      Try(action);
    }
    return account_.GetJson();
  }

  /// By name; not those that were only refused.
  std::set<std::string> GetDone() const {
    std::set<std::string> done;
    for (const Action& action : actions_) {
      if (action.WasDone) done.insert(action.Name);
    }
    return done;
  }
  size_t GetActionCount() const { return actions_.size(); }

 private:
  struct Action {
    const char* Name;
    std::function<void()> Do;
    /// What it gives must not be had twice.
    bool IsClaim = false;
    bool WasDone = false;
  };

  /// Clocks of devices are set back at times.
  void Wait() { account_.PassSeconds(static_cast<int64_t>(Draw(40'000)) - 500); }
  size_t Draw(size_t count) { return random_() % count; }
  bool Toss() { return Draw(2) == 0; }
  /// A row of a sheet, or now and then something that is none.
  std::string Pick(SheetId sheet) {
    const auto& rows = account_.Content.GetRows(sheet);
    return Draw(20) == 0 ? "nonsense" : std::string(rows[Draw(rows.size())].GetUid());
  }
  std::string PickCharacter() {
    if (Draw(10) == 0) return Pick(SheetId::Characters);
    auto character = player_.Characters.begin();
    for (size_t i = Draw(player_.Characters.GetCount()); i > 0; i--) ++character;
    return character->first;
  }
  static std::string PickOperation(const OperationProgressGroup& group, size_t number) {
    for (const auto& [uid, progress] : group.OperationTaskList) {
      if (number-- == 0) return uid;
    }
    return "nonsense";
  }

  void Try(Action& action) {
    const std::string before = account_.GetJson();
    const std::mt19937 choices = random_;
    try {
      action.Do();
      action.WasDone |= account_.GetJson() != before;
      account_.Context.EventManager.Flush();
    } catch (const std::exception& e) {
      EXPECT_EQ(account_.GetJson(), before) << e.what();
      return;
    }
    Check();
    if (!action.IsClaim) return;
    const std::string after = account_.GetJson();
    random_ = choices;
    try {
      action.Do();
      account_.Context.EventManager.Flush();
    } catch (const std::exception&) {
    }
    EXPECT_EQ(account_.GetJson(), after) << "claimed twice";
  }

  void Check() {
    for (const auto& [uid, item] : player_.Inventory->Items) EXPECT_GE(item->Quantity, 0) << uid;
    for (const auto& [uid, character] : player_.Characters) {
      EXPECT_GE(character->Xp, 0) << uid;
      for (int slot = 0; slot < CharacterData::SLOT_COUNT; slot++) {
        EXPECT_LE(character->GetSlotTier(slot), character->Level) << uid;
      }
    }
    using Corvane::Tarvo::GenericDeserializer;
    using Corvane::Tarvo::GenericSerializer;
    const std::string text = account_.GetJson();
    EXPECT_EQ(GenericSerializer::GetJson(GenericDeserializer::Deserialize<PlayerModel>(text)),
              text);
  }

  void FinishAMission() {
    BattleResult battle;
    battle.MissionUid = Pick(SheetId::StoryMissions);
    battle.Stars = static_cast<int32_t>(Draw(5));
    FinishMission(player_, View(battle.MissionUid), battle);
  }

  void BuyAnItem() {
    const std::string store = Pick(SheetId::Stores);
    const auto offers = LookupAllStoreItems(player_, store);
    const StoreItem& offer = *offers[Draw(offers.size())];
    const int32_t hard = GetHardCurrency(player_);
    PurchaseItem(player_, store, offer.ItemUid, offer.Quantity,
                 Toss() ? offer.StoreIndex : static_cast<int32_t>(Draw(9)) - 1, Draw(4) == 0);
    EXPECT_GE(hard, 0);
  }

  void GrowEnergy() {
    const int32_t limit =
        std::max(ConstantUtils::Get(GameConstants::ENERGY_CURRENCY_MAX), GetEnergy(player_));
    if (player_.LastEnergyRewardsRedeemedTimestamp > 0) TryClaimEnergyReward(player_);
    EXPECT_LE(GetEnergy(player_), limit);
  }

  void FightInTheArena() {
    const bool did_win = Toss();
    ProcessArenaRewards(player_, did_win, Toss(), static_cast<int32_t>(Draw(4)));
    FinishArenaMatch(player_, did_win);
    if (did_win) player_.Arena->IncrementWins();
  }

  void EndTheEvent() {
    const auto results = std::make_shared<ArenaEventResults>();
    results->EventId = Pick(SheetId::Events);
    results->RankRewards = {std::make_shared<Loot>(Loot{.Uid = "item_cur_hard", .Quantity = 10})};
    results->MilestoneRewards = TextList{Pick(SheetId::EventMilestone)};
    player_.Arena->PreviousEventResults = results;
  }

  void UpgradeASlot() {
    const std::string character = PickCharacter();
    const int slot = static_cast<int>(Draw(7)) - 1;
    const std::string item(GetOwnedCharacterUpgradeItem(player_, character, slot));
    UpgradeCharacterSlot(player_, character, slot, item);
  }

  TestAccount account_;
  PlayerModel& player_ = *account_.Player;
  std::mt19937 random_;
  std::vector<Action> actions_ = {
      {"finish mission", [this] { FinishAMission(); }},
      {"simulate", [this] { SimulateMission(player_, Pick(SheetId::StoryMissions)); }, true},
      {"heal", [this] { HealCharacter(player_, PickCharacter()); }},
      {"refresh heals", [this] { RefreshCharactersEnergyCost(player_); }},
      {"grow energy", [this] { GrowEnergy(); }, true},
      {"unlock", [this] { UnlockCharacter(player_, Pick(SheetId::Characters)); }},
      {"rank up", [this] { RankUpCharacter(player_, PickCharacter()); }},
      {"learn",
       [this] {
         ApplyXpItemsToCharacter(player_, PickCharacter(), static_cast<int32_t>(Draw(9)) - 1);
       }},
      {"upgrade slot", [this] { UpgradeASlot(); }},
      {"buy item", [this] { BuyAnItem(); }},
      {"buy bundle",
       [this] { PurchaseBundle(player_, Pick(SheetId::Stores), Pick(SheetId::StoreBundles), -1); }},
      {"convert", [this] { ConvertHardToSoftCurrency(player_, static_cast<int32_t>(Draw(900))); }},
      {"daily crate", [this] { TryClaimDailyCrate(account_.Player); }, true},
      {"choose operations", [this] { RefreshOperations(player_); }, true},
      {"claim daily",
       [this] { ClaimDailyOperation(player_, PickOperation(*player_.DailyOperations, Draw(9))); }},
      {"claim persistent",
       [this] {
         ClaimPersistentOperation(player_, PickOperation(*player_.PersistentOperations, Draw(9)));
       }},
      {"arena", [this] { FightInTheArena(); }},
      {"claim milestones",
       [this] {
         const auto event = ArenaUtils::GetEvent(account_.Context.Time);
         ClaimMilestoneRewards(player_, event ? event->EventId : "");
       },
       true},
      {"end event", [this] { EndTheEvent(); }},
      {"claim event", [this] { ClaimPreviousEventRewards(player_); }, true},
      {"choose team",
       [this] {
         UpdateCharacterSelection(player_, {PickCharacter(), PickCharacter()});
       }},
  };
};

TEST(Career, KeepsTheAccountSoundWhateverPlayersTry) {
  std::set<std::string> done;
  size_t action_count = 0;
  for (const uint32_t seed : {1U, 2U, 3U, 4U}) {
    SCOPED_TRACE(seed);
    std::string account;
    {
      Career career(seed);
      account = career.Play(2000);
      done.merge(career.GetDone());
      action_count = career.GetActionCount();
    }
    // Client and backend come to the same.
    EXPECT_TRUE(Career(seed).Play(2000) == account);
  }
  EXPECT_EQ(done.size(), action_count);
}

}  // namespace
}  // namespace Vantor::TarvoShared
