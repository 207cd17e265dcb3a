// Whatever happens, the game's copy of the account must equal the backend's.

#include <gtest/gtest.h>

#include "backend/player_model_serializer.h"
#include "camera_input/input_manager.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "platform/text/format.h"
#include "player_meta/arena_data_manager.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_meta/timed_player_update_controller.h"
#include "player_model/model/battle_result.h"
#include "player_model/model/player_model.h"
#include "player_model/rules/store_offers.h"
#include "testing/play/random_actions.h"
#include "testing/play/scripted_player.h"

namespace Vantor {
namespace {

namespace Meta = PlayerMetaUtils;
using Tarvo::PlayerModelSerializer;

constexpr double kHour = 3600;

struct Online : testing::Test {
  void GoHome() {
    Player.WaitForStart();
    StayFor(0);
  }

  /// Lets `seconds` pass, and waits until all due updates are done.
  void StayFor(double seconds) {
    Player.WaitForBackend();
    Player.Step(seconds);
    // After a sleep the new day's login is delayed.
    Player.Pass(6.5);
    Player.WaitForBackend();
  }

  static std::string GetOwnAccount() {
    return PlayerModelSerializer::Serialize(*Meta::GetPlayer());
  }

  std::string GetStoredAccount() const {
    return PlayerModelSerializer::Serialize(
        Player.GetServices().GetAccount(PlayerCommandUtils::GetPlayerId()));
  }

  ScriptedPlayer Player{{.TakesPictures = false}};
};

TEST_F(Online, TwoThousandActionsLeaveGameAndBackendWithTheSameAccount) {
  Player.GetServices().Grow(
      {.Level = 5, .IsRich = true, .Tutorials = {{"Script_tutorial_fue_arena2"}}, .ArenaWins = 30});
  GoHome();
  // The rules may refuse an action. If the accounts differ, that is another error, which ends the
  // play.
  Player.Allow("TarvoShared.FatalException");
  Player.Allow("TarvoShared.ModelException");
  RandomActions actions(1);
  for (int sent = 0; sent < 2000;) {
    Player.WaitFor("the input", [] { return Service::GetUserInput().IsEnabled(); });
    if (actions.Act()) sent++;
    // Most actions follow quickly, with several commands under way; some come hours later.
    if (actions.Draw(2) == 0) Player.Step(actions.Draw(700) / 1000.0);
    if (actions.Draw(40) == 0) StayFor(actions.Draw(8 * 3600));
  }
  for (const auto& [action, count] : actions.GetCounts()) EXPECT_GT(count, 0) << action;
  Player.WaitForBackend();
  EXPECT_EQ(GetOwnAccount(), GetStoredAccount());

  // The first login of a day brings rewards; the next must find the account unchanged.
  Player.Restart();
  GoHome();
  ASSERT_TRUE(Meta::ConvertHardToSoftCurrency(100, "", "test"));
  Player.WaitForBackend();
  const std::string before = GetOwnAccount();
  Player.Restart();
  EXPECT_EQ(GetOwnAccount(), before);
}

/// Buys an item, and records how the account must look before and after.
struct Purchase : Online {
  Purchase() {
    Player.GetServices().Grow({.IsRich = true});
    GoHome();
  }

  void Buy() {
    Before = GetOwnAccount();
    const auto offer = Meta::GetStoreItems("store_crates").at(0);
    ASSERT_TRUE(Meta::StorePurchaseItem("store_crates", offer->ItemUid, offer->Quantity,
                                        offer->StoreIndex, false));
    After = GetOwnAccount();
    IsConfirmed = false;
    Events.Clear();
    Events.OnClient(EventId::ItemPurchaseServerCommandCompleted, [this] { IsConfirmed = true; });
  }

  std::string Before;
  std::string After;
  bool IsConfirmed = false;
  EventObservers Events;
};

TEST_F(Purchase, IsCompleteOrNotMadeWheneverTheGameIsKilled) {
  for (int frames = 0; !IsConfirmed; frames++) {
    SCOPED_TRACE(Format("after {0} frames", frames));
    ASSERT_LT(frames, 10);
    Buy();
    for (int i = 0; i < frames; i++) Player.Step();
    Player.Kill();
    Player.Launch();
    Player.WaitForStart();
    const std::string found = GetOwnAccount();
    EXPECT_TRUE(found == After || (found == Before && !IsConfirmed));
  }
}

TEST_F(Purchase, IsMadeExactlyOnceIfTheBackendDies) {
  using enum FaultKind;
  TestServices& services = Player.GetServices();
  Player.Allow("");  // Errors of broken connections.
  for (const FaultKind fault : {None, DieBeforeStoring, DieAfterStoring, LoseReply}) {
    SCOPED_TRACE(Format("{0}", fault));
    if (fault == None) {
      services.Kill();
    } else {
      services.Fail("player.store.purchaseItem", fault);
    }
    Buy();
    Player.WaitFor("the purchase to be confirmed", [&] {
      if (!IsConfirmed) Player.Pass(0.2);
      if (!services.IsRunning()) services.Restart();
      return IsConfirmed;
    });
    EXPECT_EQ(GetStoredAccount(), After);
    EXPECT_EQ(GetOwnAccount(), After);
  }
}

TEST_F(Online, EnergyAndShopAndTasksAreRefreshedOverTime) {
  Player.GetServices().Grow({.CharacterLevel = 2});
  GoHome();
  int new_tasks = 0;
  EventObservers events;
  events.OnClient(EventId::DailyOperationsRefreshed, [&] { new_tasks++; });
  const auto rook = [] { return Meta::GetCharacterDataIfUnlocked("charRook"); };
  ASSERT_TRUE(Meta::UpdateStoreAutoRefresh("store_featured", true));

  // Rook gets tired and is healed, until some energy is missing.
  TarvoShared::BattleResult defeat;
  defeat.MissionUid = "mission_bell_1";
  while (Meta::GetEnergy() > 7) {
    ASSERT_TRUE(Meta::EndMission("mission_bell_1", defeat));
    ASSERT_TRUE(Meta::HealCharacter("charRook", "test"));
  }
  Player.WaitForBackend();
  const int32_t energy = Meta::GetEnergy();
  StayFor(0.49 * kHour);
  EXPECT_EQ(Meta::GetEnergy(), energy);
  StayFor(0.02 * kHour);
  EXPECT_EQ(Meta::GetEnergy(), energy + 1);
  EXPECT_GT(rook()->EnergyCostAddMod, 0);

  for (int day = 1; day <= 2; day++) {
    for (int hour = 0; hour < 24; hour++) StayFor(kHour);
    EXPECT_EQ(new_tasks, day);
  }
  EXPECT_EQ(Meta::GetEnergy(), 10 + 3) << "coming on the second day brings three more";
  EXPECT_EQ(rook()->EnergyCostAddMod, 0) << "heals are cheap again";

  const auto until_refresh = [] {
    return Meta::GetStoreRefreshSecondsRemaining("store_featured", 24 * 3'600'000);
  };
  EXPECT_GT(until_refresh(), 0) << "the shop fills its shelves by itself";
  EXPECT_FALSE(Meta::IsStoreSeenAfterRefresh("store_featured"));
  Player.WaitForBackend();
  EXPECT_EQ(GetOwnAccount(), GetStoredAccount());
}

}  // namespace
}  // namespace Vantor
