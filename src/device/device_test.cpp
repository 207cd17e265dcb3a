/*
 * Checks how game events become haptic pulses and achievements, and how messages from the device's
 * music player become client events. Recorders stand in for the receiving side and note what
 * reaches them in order. One comparison at the end thus shows both what was passed on and what was
 * rightly left out.
 */
#include <gtest/gtest.h>

#include "combat/health/health_sim_component.h"
#include "content/configs/pref_constants.h"
#include "content/schema/device_sheets.h"
#include "core/collections/tuples.h"
#include "device/feature_utils.h"
#include "device/platform_controller.h"
#include "game/game_service.h"
#include "game/payloads/combat_payloads.h"
#include "platform/device/plugin_receiver.h"
#include "platform/system/preferences.h"
#include "presentation/haptic_feedback_manager.h"
#include "screens/settings/game_services_controller.h"
#include "testing/test_framework.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

// Writes down each pulse, so that a test can compare their kind and order as one text.
struct TremblingPhone : HapticFeedback {
  bool IsAvailable() const override { return true; }
  void ImpactLight() override { Pulses += "light "; }
  void ImpactHeavy() override { Pulses += "heavy "; }
  void Success() override { Pulses += "success "; }
  void Warning() override { Pulses += "warning "; }

  std::string Pulses;
};

TEST(HapticFeedbackManager, TremblesForTheOwnTeamAndWhileAWarningShows) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  TremblingPhone phone;
  // The lookup has two stages: the device model "linux" names the feature set "phone", whose row
  // is only added after the first check. Until then haptics count as unavailable.
  world.AddRow("linux", {{DeviceLODMapColumnId::FeatureSetEntry, std::string("phone")}});
  EXPECT_FALSE(HapticFeedbackManager(&phone).IsAvailable()) << "its model has no features yet";
  world.AddRow("phone", {{FeatureSetColumnId::HapticSupport, true}});
  const HapticFeedbackManager manager(&phone);
  // The health is set before the event is sent, so that listeners already find the new value in
  // the entity.
  const auto hurt = [](Entity& entity, float health) {
    entity.Get<HealthSimComponent>()->SetPercentHealth(health);
    SendClientEvent(EventId::HealthDecreased, HealthModifierEventInfo(&entity, {}));
  };
  GameService::GetView().LocalPlayerCharacter =
      &world.AddFighter("charRook", 'a', {}, {.PlayerNumber = 0});
  Entity& partner = world.AddFighter("charEmber", 'a', {5, 0, 0}, {.PlayerNumber = 0});
  hurt(partner, 0.4F);
  hurt(world.AddFighter("charVesper", 'b', {0, 0, 9}, {.PlayerNumber = 1}), 0.1F);
  hurt(partner, 0.3F);
  // Three hurts give two pulses, as the one of team `b` adds none. `std::exchange` also empties
  // the record, so the second half is compared by itself.
  EXPECT_EQ(std::exchange(phone.Pulses, ""), "light heavy ");

  SendClientEvent(EventId::WarningIconDisplayed);
  SendClientEvent(EventId::WarningIconDisplayed);
  GetViewTimers().OnViewFrameTime(1.5F);
  // The preference is stored before the event that announces the change.
  Preferences::SetText(PrefConstants::HAPTIC_BATTLE, "false");
  SendClientEvent(EventId::SettingsHapticCombatChanged, Boxed(false));
  GetViewTimers().OnViewFrameTime(1.5F);
  // With the battle setting off, this hurt adds no pulse, but the found match still gives
  // "success".
  hurt(partner, 0.2F);
  SendClientEvent(EventId::MatchFound);
  EXPECT_EQ(phone.Pulses, "warning warning success ");
}

// Three messages are sent but two are heard. The second "playing" comes while no controller
// exists, and it isn't made up for when the next one is created.
TEST(PlatformController, PassesOnWhatTheMusicPlayerDoesWhileThereIsAGame) {
  TestFramework framework;
  std::vector<bool> heard;
  EventObservers events;
  events.OnClient(EventId::DeviceMusicPlayerStateChanged,
                  [&](const Boxed<bool>& plays) { heard.push_back(plays.Value); });
  const auto tell = [&](const char* state) {
    // Messages are addressed by the component's name, not by a pointer, so sending one is possible
    // even without a controller.
    PluginReceiver::Send(PlatformController::COMPONENT_NAME, "PlaybackStateChanged", state);
    framework.Step();
  };
  GameService::Get().DevicePlatformController.Create();
  tell("playing");
  GameService::Get().DevicePlatformController.Reset();
  tell("playing");
  GameService::Get().DevicePlatformController.Create();
  tell("paused");
  EXPECT_EQ(heard, (std::vector<bool>{true, false}));
}

// Of the five events, two reach the services: the completed "task_stars" unlocks an achievement,
// and progress of "task_win_arena" adds its `ProgressDelta` of 2. Progress of the former, the
// completion of "task_hard" and the daily task have no effect.
TEST(GameServices, TakeSomeLastingTasksForAchievements) {
  struct Services final : IGameServicesManager {
    // The controller takes ownership of the services, so the record is kept outside, where the
    // test can read it. It must outlive the controller.
    explicit Services(std::string* told) : Told(told) {}
    void UnlockAchievement(std::string_view id) override { *Told += Format("unlock {0}; ", id); }
    void IncrementAchievement(std::string_view id, int32_t progress) override {
      *Told += Format("{0} +{1}; ", id, progress);
    }
    std::string* Told;
  };
  using TarvoShared::OperationType;
  const TestWorld world(TestWorld::SAMPLE_CONTENT);
  std::string told;
  const GameServicesController controller(std::make_unique<Services>(&told));
  const auto send = [](EventId id, const char* uid, OperationType type) {
    TarvoShared::OperationUpdatedEvent event;
    event.OperationUid = uid;
    event.Type = type;
    event.ProgressDelta = 2;
    SendClientEvent(id, Boxed(event));
  };
  constexpr auto kLasting = OperationType::PersistentOperation;
  send(EventId::OperationCompleted, "task_stars", kLasting);
  send(EventId::OperationProgressUpdated, "task_stars", kLasting);
  send(EventId::OperationProgressUpdated, "task_win_arena", kLasting);
  send(EventId::OperationCompleted, "task_hard", kLasting);
  send(EventId::OperationCompleted, "daily_win_arena", OperationType::DailyOperation);
  EXPECT_EQ(told, "unlock first_three_stars; arena_victor +2; ");
}

}  // namespace
}  // namespace Vantor
