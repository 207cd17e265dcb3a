#include "presentation/haptic_feedback_manager.h"

#include <gtest/gtest.h>

#include "combat/health/health_sim_component.h"
#include "content/configs/pref_constants.h"
#include "content/schema/device_sheets.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "game/payloads/combat_payloads.h"
#include "platform/system/preferences.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

struct VibratingPhone : HapticFeedback {
  bool IsAvailable() const override { return true; }
  void ImpactLight() override { Pulses += "light "; }
  void ImpactHeavy() override { Pulses += "heavy "; }
  void Success() override { Pulses += "success "; }
  void Warning() override { Pulses += "warning "; }

  std::string Pulses;
};

TEST(HapticFeedbackManager, VibratesWhenTheOwnTeamIsHurtAndDuringWarnings) {
  TestWorld world(TestWorld::SAMPLE_CONTENT);
  VibratingPhone phone;
  world.AddRow("linux", {{DeviceLODMapColumnId::FeatureSetEntry, std::string("phone")}});
  EXPECT_FALSE(HapticFeedbackManager(&phone).IsAvailable()) << "its model has no features yet";
  world.AddRow("phone", {{FeatureSetColumnId::HapticSupport, true}});
  const HapticFeedbackManager manager(&phone);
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
  EXPECT_EQ(std::exchange(phone.Pulses, ""), "light heavy ");

  SendClientEvent(EventId::WarningIconDisplayed);
  SendClientEvent(EventId::WarningIconDisplayed);
  GetViewTimers().OnViewFrameTime(1.5F);
  Preferences::SetText(PrefConstants::HAPTIC_BATTLE, "false");
  SendClientEvent(EventId::SettingsHapticCombatChanged, Boxed(false));
  GetViewTimers().OnViewFrameTime(1.5F);
  hurt(partner, 0.2F);
  SendClientEvent(EventId::MatchFound);
  EXPECT_EQ(phone.Pulses, "warning warning success ");
}

}  // namespace
}  // namespace Vantor
