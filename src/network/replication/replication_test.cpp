#include <gtest/gtest.h>

#include "core/host/service.h"
#include "entities/characters/character_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "network/behaviors/movement_network_behavior.h"
#include "network/behaviors/network_transform.h"
#include "network/network_manager.h"
#include "network/replication/declared_behavior.h"
#include "network/replication/network_client.h"
#include "network/replication/network_component.h"
#include "network/replication/network_server.h"
#include "testing/test_framework.h"
#include "testing/test_room.h"

namespace Vantor {
namespace {

/// Whoever leads it can switch it on; everybody sees that.
class LampNetworkBehavior final : public DeclaredBehavior<LampNetworkBehavior> {
 public:
  static constexpr uint32_t ON_DIRTY_BIT = 1;
  static constexpr auto GetCalls() {
    return std::tuple{
        NetworkCall<&LampNetworkBehavior::CmdSwitch>{NetworkInvokeType::Command, "SWITCH_COMMAND"}};
  }
  static constexpr auto GetFields() {
    return std::tuple{SyncField{&LampNetworkBehavior::IsOn, ON_DIRTY_BIT}};
  }

  void AskFor(bool is_on) { Call<&LampNetworkBehavior::CmdSwitch>(is_on); }
  void Switch(bool is_on) { SetSyncVar(IsOn, is_on, ON_DIRTY_BIT); }

  bool IsOn = false;

 private:
  void CmdSwitch(bool is_on) { Switch(is_on); }
};

class LampManager final : public NetworkManager {
 public:
  Entity* Instantiate(bool, const NetworkBlueprint& blueprint, const Vector3&,
                      const Quaternion&) override {
    Entity& entity = Service::GetAssetManager().CreateEntity();
    entity.Attach<CharacterComponent>();
    entity.Attach<LocationSimComponent>();
    entity.Attach<MovementSimComponent>().SetBaseSpeed(1);
    auto& network = entity.Attach<NetworkComponent>();
    network.Identity.AssetId = blueprint.GetAssetId();
    network.AddBehavior<LampNetworkBehavior>();
    network.AddBehavior<NetworkTransform>();
    network.AddBehavior<MovementNetworkBehavior>();
    return &entity;
  }
  void Destroy(bool, Entity& entity) override { Service::GetAssetManager().DestroyEntity(entity); }
  const NetworkBlueprint* GetBlueprint(const NetworkHash& asset_id) override {
    return asset_id == Lamp.GetAssetId() ? &Lamp : nullptr;
  }
  void OnServerAddPlayer(const Connection& conn, int) override {
    GetServer()->AddPlayerForConnection(conn, *Instantiate(true, Lamp, {}, {}));
  }
  void OnServerDisconnect(const Connection&) override { LostPlayers++; }
  void OnClientDisconnect(const Connection&) override { LostServers++; }

  NetworkBlueprint Lamp{NetworkSheet::DynamicObject, 7, "lamp"};
  int LostPlayers = 0;
  int LostServers = 0;
};

class ReplicationTest : public testing::Test {
 protected:
  void Start() {
    NetworkTransport::SetNetTransport(room_.Join());
    manager_.StartServer();
    NetworkTransport::SetNetTransport(room_.Join());
    manager_.StartClient();
  }
  void Step(int frames = 1) {
    for (; frames > 0; frames--) {
      room_.Step(0.05);
      framework_.Step(0.05);
    }
  }
  static LampNetworkBehavior& GetLamp(const Entity* entity) {
    return *entity->Get<NetworkComponent>()->GetBehavior<LampNetworkBehavior>();
  }
  Entity* FindOnClient(InstanceId id) const {
    return manager_.GetClient()->GetScene().FindLocalObject(id);
  }

  ~ReplicationTest() override { NetworkTransport::Shutdown(); }

  TestFramework framework_;
  TestRoom room_;
  LampManager manager_;
};

}  // namespace

TEST_F(ReplicationTest, AnEntityAppearsOnAClientWithItsStateAndFollowsIt) {
  Start();
  Entity& lamp = *manager_.Instantiate(true, manager_.Lamp, {}, {});
  GetLamp(&lamp).Switch(true);
  manager_.GetServer()->Spawn(lamp);
  Step(3);
  const Entity* copy = FindOnClient({1});
  ASSERT_TRUE(copy);
  EXPECT_TRUE(GetLamp(copy).IsOn);
  GetLamp(&lamp).Switch(false);
  Step(4);
  EXPECT_FALSE(GetLamp(copy).IsOn);
  manager_.GetServer()->Destroy(lamp);
  Step(2);
  EXPECT_FALSE(FindOnClient({1}));
}

TEST_F(ReplicationTest, WhatDoesNotWalkOnLinksIsWhereTheServerHasItAndGoesWhereThatSendsIt) {
  Start();
  Entity& lamp = *manager_.Instantiate(true, manager_.Lamp, {}, {});
  manager_.GetServer()->Spawn(lamp);
  Step(3);
  Entity& copy = *FindOnClient({1});
  lamp.Get<LocationSimComponent>()->MoveTo({1, 2, 3});
  lamp.Get<MovementSimComponent>()->StartMovingTo({1, 2, 3}, {5, 2, 3});
  lamp.Get<NetworkComponent>()->FixedUpdate(0.05F);
  Step(3);
  copy.Get<NetworkComponent>()->FixedUpdate(0.05F);
  EXPECT_EQ(copy.Get<LocationSimComponent>()->GetPosition(), (Vector3{1, 2, 3}));
  EXPECT_EQ(copy.Get<MovementSimComponent>()->GetLeg().GetDestination(), (Vector3{5, 2, 3}));
}

TEST_F(ReplicationTest, OnlyWhoLeadsAnEntityCommandsIt) {
  Start();
  Entity& others = *manager_.Instantiate(true, manager_.Lamp, {}, {});
  manager_.GetServer()->Spawn(others);
  Step(4);
  NetworkComponent* own = manager_.GetClient()->GetScene().GetLocalPlayer();
  ASSERT_TRUE(own);
  GetLamp(own->GetAttachedEntity()).AskFor(true);
  GetLamp(FindOnClient({1})).AskFor(true);
  Step(4);
  EXPECT_TRUE(GetLamp(own->GetAttachedEntity()).IsOn);
  EXPECT_FALSE(GetLamp(FindOnClient({1})).IsOn);
}

TEST_F(ReplicationTest, AHostsClientNeedsNoTransport) {
  manager_.StartHost();
  Step(3);
  NetworkComponent* own = manager_.GetClient()->GetScene().GetLocalPlayer();
  ASSERT_TRUE(own);
  GetLamp(own->GetAttachedEntity()).AskFor(true);
  Step(4);
  EXPECT_TRUE(GetLamp(own->GetAttachedEntity()).IsOn);
}

TEST_F(ReplicationTest, WhoSendsNonsenseIsHeardNoMore) {
  Start();
  const auto stranger = room_.Join();
  const uint8_t cut_off[] = {200, 0, 5, 0, 1};
  stranger->SendTransport(TestRoom::SERVER_ID, cut_off, true);
  Step(2);
  EXPECT_EQ(manager_.LostPlayers, 1);
  const uint8_t ready[] = {0, 0, 35, 0};
  stranger->SendTransport(TestRoom::SERVER_ID, ready, true);
  Step(4);
  EXPECT_FALSE(stranger->ReceiveTransport());
  EXPECT_TRUE(manager_.GetClient()->GetScene().GetLocalPlayer());
}

TEST_F(ReplicationTest, EachEndHearsWhenTheOtherIsGone) {
  Start();
  Step(2);
  room_.Leave(TestRoom::SERVER_ID);
  Step(2);
  EXPECT_EQ(manager_.LostServers, 1);
}

}  // namespace Vantor
