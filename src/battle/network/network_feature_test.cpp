/*
 * Checks that a rule may remove all rules of its entity from within its own update, and is
 * destroyed only after that update.
 */
#include "battle/network/network_feature.h"

#include <gtest/gtest.h>

#include "testing/test_world.h"

namespace Vantor {
namespace {

class LastRule final : public NetworkFeature {
 public:
  LastRule(Entity& entity, bool& is_alive) : entity_(entity), is_alive_(is_alive) {}
  ~LastRule() override { is_alive_ = false; }

 private:
  bool Execute() override {
    NetworkFeature::Unload(entity_);
    EXPECT_TRUE(is_alive_);
    return false;
  }

  Entity& entity_;
  bool& is_alive_;
};

TEST(NetworkFeatures, CanBeRemovedDuringTheirOwnUpdate) {
  TestWorld world;
  Entity& entity = world.AddBody({});
  bool is_alive = true;
  // The component gets the only lasting reference, so `Unload` would destroy the rule in the
  // middle of `Execute` if the update held none.
  NetworkFeature::AddFeature(entity, std::make_shared<LastRule>(entity, is_alive));
  entity.Get<NetworkFeatureComponent>()->Update();
  EXPECT_FALSE(is_alive);
}

}  // namespace
}  // namespace Vantor
