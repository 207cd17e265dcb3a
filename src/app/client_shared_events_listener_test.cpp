#include "app/client_shared_events_listener.h"

#include <gtest/gtest.h>

#include "content/schema/game_schema.h"
#include "core/collections/tuples.h"
#include "core/events/event_manager.h"
#include "game/event_id.h"
#include "game/game_service.h"
#include "platform/text/format.h"
#include "player_model/context/player_model_updated_event.h"
#include "player_model/rules/arena_rules.h"
#include "player_model/rules/operation_rules.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/operation_tracking_manager.h"
#include "player_model/rules/resource_rules.h"
#include "testing/sample_files.h"
#include "testing/test_account.h"
#include "testing/test_framework.h"

namespace Vantor::TarvoShared {
namespace {

using Pellix::Boxed;
using Texts = std::vector<std::string>;

class ClientSharedEventsTest : public testing::Test, Pellix::IEventObserver {
 protected:
  ClientSharedEventsTest() {
    ApplySamplePatches(content_);
    GameService::Get().SetSharedContext(std::make_unique<SharedContext>("player", content_, 1000));
    ClientSharedEventsListener::Register();
    GetEvents().AddListener(OperationTrackingEvent::GROUP,
                            std::make_shared<OperationTrackingManager>());
    for (int id = static_cast<int>(EventId::InventoryResourceUpdated);
         id <= static_cast<int>(EventId::OperationCompleted); id++) {
      Service::GetClientEventManager().RegisterObserver(this, id);
    }
  }

  static ModelEventManager& GetEvents() { return ContextLocator::GetContext().EventManager; }

  Pellix::EatResponse OnEvent(int id, Pellix::Object* cookie) override {
    std::string text = Pellix::Format("{0}", static_cast<EventId>(id));
    if (const auto* uid = dynamic_cast<Boxed<std::string>*>(cookie)) text += " " + uid->Value;
    if (const auto* operation = dynamic_cast<Boxed<OperationUpdatedEvent>*>(cookie)) {
      text += " " + operation->Value.OperationUid;
    }
    heard_.push_back(text);
    if (fails_) throw Pellix::Exception("A badge is broken");
    return Pellix::EatResponse::NotEaten;
  }

  Pellix::ContentDatabase content_{GetGameSchema()};
  std::optional<Pellix::TestFramework> framework_{std::in_place};
  PlayerModel player_;
  Texts heard_;
  bool fails_ = false;
};

TEST_F(ClientSharedEventsTest, OperationEventsAreSentAtOnceButOtherEventsOnlyWhenFlushed) {
  RefreshOperations(player_);
  FinishArenaMatch(player_, true);
  AddResource(player_, "invite_geese", 1);
  PostUpdate(PlayerModelUpdateType::AddedAccountXP);
  PostUpdate(PlayerModelUpdateType::Invalid);
  EXPECT_EQ(
      std::exchange(heard_, {}),
      (Texts{"OperationProgressUpdated daily_play_arena", "OperationCompleted task_play_arena",
             "OperationCompleted daily_win_arena", "OperationCompleted task_win_arena"}));
  GetEvents().Flush();
  EXPECT_EQ(heard_, (Texts{"DailyOperationsRefreshed", "InventoryResourceUpdated invite_geese",
                           "SquadUnlocked squad_geese", "AccountXpIncremented"}));
  EXPECT_EQ(framework_->GetErrors(), Texts());
}

TEST_F(ClientSharedEventsTest, ItemsThatPlayersShouldNotHaveAreLogged) {
  AddResource(player_, "junk", 1);
  GetEvents().Flush();
  EXPECT_EQ(heard_, Texts{"InventoryResourceUpdated junk"});
  ASSERT_EQ(framework_->GetErrors().size(), 1U);
  EXPECT_TRUE(framework_->GetErrors()[0].ends_with("account! itemUid:junk devStatus:None"));
}

TEST_F(ClientSharedEventsTest, ExceptionsOfObserversDoNotInterruptARule) {
  fails_ = true;
  RefreshOperations(player_);
  FinishArenaMatch(player_, true);
  EXPECT_EQ(heard_.size(), 4U);
  EXPECT_EQ(framework_->GetErrors().size(), 4U);
  EXPECT_TRUE(ClaimDailyOperation(player_, "daily_win_arena"));
}

TEST_F(ClientSharedEventsTest, TheRulesLoseTheirContextWhenTheGameIsDestroyed) {
  framework_.reset();
  EXPECT_EQ(Pellix::ErrorOf([&] { GetSoftCurrency(player_); }),
            "The account's rules have no context");
}

}  // namespace
}  // namespace Vantor::TarvoShared
