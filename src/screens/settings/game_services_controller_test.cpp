/*
 * Sends task events to a controller with a recording manager and compares the calls that come out,
 * in their order.
 */
#include "screens/settings/game_services_controller.h"

#include <gtest/gtest.h>

#include "core/collections/tuples.h"
#include "game/event_observers.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

TEST(GameServices, ReportOnlyTasksThatHaveAchievements) {
  // Records two kinds of calls. The rest, including `SetAchievementSteps`, fall back to the base
  // class and leave no trace in the text.
  struct Services final : IGameServicesManager {
    explicit Services(std::string* told) : Told(told) {}
    void UnlockAchievement(std::string_view id) override { *Told += Format("unlock {0}; ", id); }
    void IncrementAchievement(std::string_view id, int32_t progress) override {
      *Told += Format("{0} +{1}; ", id, progress);
    }
    std::string* Told;
  };
  using TarvoShared::OperationType;
  const TestWorld world(TestWorld::SAMPLE_CONTENT);
  // Declared before the controller, whose manager writes to it, so that it is destroyed later.
  std::string told;
  const GameServicesController controller(std::make_unique<Services>(&told));
  const auto send = [](EventId id, const char* uid, OperationType type) {
    TarvoShared::OperationUpdatedEvent event;
    event.OperationUid = uid;
    event.Type = type;
    // Comes back as "+2" in the expected text.
    event.ProgressDelta = 2;
    SendClientEvent(id, Boxed(event));
  };
  constexpr auto kLasting = OperationType::PersistentOperation;
  send(EventId::OperationCompleted, "task_stars", kLasting);
  // Progress in a task without steps must stay silent; its completion above has already unlocked
  // the achievement.
  send(EventId::OperationProgressUpdated, "task_stars", kLasting);
  send(EventId::OperationProgressUpdated, "task_win_arena", kLasting);
  send(EventId::OperationCompleted, "task_hard", kLasting);
  // Turned away by its type before the content is searched for an achievement.
  send(EventId::OperationCompleted, "daily_win_arena", OperationType::DailyOperation);
  EXPECT_EQ(told, "unlock first_three_stars; arena_victor +2; ");
}

}  // namespace
}  // namespace Vantor
