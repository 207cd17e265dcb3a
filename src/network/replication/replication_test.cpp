/*
 * Runs a server and a client in one process, joined by a simulated room, and checks what reaches
 * the client's copies of entities. LampManager builds the lamps and also gives each player one. A
 * typical test calls Start, changes a lamp on the server, lets Step run the frames in which
 * messages travel, and then looks up the copy by its net id. Ids follow the order of spawning, so
 * a lamp spawned before the first Step gets id 1, ahead of the player's own lamp.
 */
#include <gtest/gtest.h>

#include <functional>
#include <memory>

#include "core/host/service.h"
#include "entities/characters/character_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "network/behaviors/movement_network_behavior.h"
#include "network/behaviors/network_transform.h"
#include "network/replication/declared_behavior.h"
#include "network/replication/network_client.h"
#include "network/replication/network_component.h"
#include "network/replication/network_manager.h"
#include "network/replication/network_server.h"
#include "network/replication/network_start_position.h"
#include "network/replication/sync_list.h"
#include "testing/test_framework.h"
#include "testing/test_peer.h"
#include "testing/test_room.h"

namespace Vantor {
namespace {

/// Replicates a lamp. The client that controls the lamp can switch it on, and the server informs
/// all clients that may see the lamp.
class LampNetworkBehavior final : public DeclaredBehavior<LampNetworkBehavior> {
 public:
  static constexpr uint32_t ON_DIRTY_BIT = 1;
  static constexpr auto GetCalls() {
    using Self = LampNetworkBehavior;
    return std::tuple{NetworkCall<&Self::CmdSwitch>{NetworkInvokeType::Command, "SWITCH_COMMAND"},
                      NetworkCall<&Self::OnFlicker>{NetworkInvokeType::SyncEvent, "FLICKER"},
                      NetworkCall<&Self::OnMoths>{NetworkInvokeType::SyncList, "MOTHS"}};
  }
  static constexpr auto GetFields() {
    // Both fields belong to the complete state that a new observer receives. The list has no dirty
    // bit, so later changes to it reach the clients through SendChange, while a change of IsOn is
    // marked by SetSyncVar.
    return std::tuple{SyncField{&LampNetworkBehavior::IsOn, ON_DIRTY_BIT},
                      SyncField{&LampNetworkBehavior::Moths}};
  }
  // The server asks this while it rebuilds observers. After changing IsHidden on a spawned lamp, a
  // test must therefore call RebuildObservers.
  bool OnCheckObserver(const NetworkConnection&) const override { return !IsHidden; }
  void Update() override {
    if (OnFrame) OnFrame();
  }

  void AskFor(bool is_on) { Call<&LampNetworkBehavior::CmdSwitch>(is_on); }
  void Switch(bool is_on) { SetSyncVar(IsOn, is_on, ON_DIRTY_BIT); }
  void Flicker(int times) { Call<&LampNetworkBehavior::OnFlicker>(times); }
  void SendChange(const SyncList<std::string>::Change& change) {
    Call<&LampNetworkBehavior::OnMoths>(change);
  }

  bool IsOn = false;
  bool IsHidden = false;
  int Flickers = 0;
  SyncList<std::string> Moths;
  std::function<void()> OnFrame;

 private:
  void OnFlicker(int times) { Flickers += times; }
  void OnMoths(const SyncList<std::string>::Change& change) { Moths.Apply(change); }
  // Runs on the server. Because it goes through Switch, the new value is replicated back, and
  // tests can check the result on the client's copy.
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
    // The spawn message carries this id, and GetBlueprint turns it back into the lamp's blueprint.
    network.Identity.AssetId = blueprint.GetAssetId();
    network.AddBehavior<LampNetworkBehavior>();
    network.AddBehavior<NetworkTransform>();
    network.AddBehavior<MovementNetworkBehavior>();
    return &entity;
  }
  void Destroy(bool, Entity& entity) override { Service::GetAssetManager().DestroyEntity(entity); }
  std::optional<NetworkBlueprint> GetBlueprint(const NetworkHash& asset_id) override {
    return asset_id == Lamp.GetAssetId() ? std::optional(Lamp) : std::nullopt;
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
    // Each peer needs its own member of the room, so the transport is replaced between the two
    // starts. The server joins first; the tests then address the client's device as member 2.
    NetworkTransport::SetNetTransport(room_.Join());
    manager_.StartServer();
    NetworkTransport::SetNetTransport(room_.Join());
    manager_.StartClient();
  }
  void Step(int frames = 1) {
    for (; frames > 0; frames--) {
      // The room advances before the peers do. A command and the update that answers it need
      // several frames, which is why tests wait for up to four.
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

  // The transport is set globally, outside the fixture. This body runs before the members are
  // destroyed, so the transport is shut down while the room still exists.
  ~ReplicationTest() override { NetworkTransport::Shutdown(); }

  TestFramework framework_;
  TestRoom room_;
  LampManager manager_;
};

}  // namespace

TEST_F(ReplicationTest, EntitiesAreSpawnedWithTheirStateAndThenUpdated) {
  Start();
  Entity& lamp = *manager_.Instantiate(true, manager_.Lamp, {}, {});
  // Switched on before the spawn, so this value must arrive with the spawn message and not as a
  // later change.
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

TEST_F(ReplicationTest, ThePositionAndDestinationOfAnEntityAreReplicated) {
  Start();
  Entity& lamp = *manager_.Instantiate(true, manager_.Lamp, {}, {});
  manager_.GetServer()->Spawn(lamp);
  Step(3);
  Entity& copy = *FindOnClient({1});
  lamp.Get<LocationSimComponent>()->MoveTo({1, 2, 3});
  lamp.Get<MovementSimComponent>()->StartMovingTo({1, 2, 3}, {5, 2, 3});
  // Calls the network behaviours' simulation step directly, here so that they notice the movement,
  // and below so that the copy takes over what it has received.
  lamp.Get<NetworkComponent>()->FixedUpdate(0.05F);
  Step(3);
  copy.Get<NetworkComponent>()->FixedUpdate(0.05F);
  EXPECT_EQ(copy.Get<LocationSimComponent>()->GetPosition(), (Vector3{1, 2, 3}));
  EXPECT_EQ(copy.Get<MovementSimComponent>()->GetLeg().GetDestination(), (Vector3{5, 2, 3}));
}

TEST_F(ReplicationTest, TheServerAcceptsCommandsOnlyFromTheClientThatControlsTheEntity) {
  Start();
  Entity& others = *manager_.Instantiate(true, manager_.Lamp, {}, {});
  manager_.GetServer()->Spawn(others);
  Step(4);
  NetworkComponent* own = manager_.GetClient()->GetScene().GetLocalPlayer();
  ASSERT_TRUE(own);
  GetLamp(own->GetAttachedEntity()).AskFor(true);
  // The client has a replica of this lamp but was not made its owner, so the server refuses the
  // command.
  GetLamp(FindOnClient({1})).AskFor(true);
  Step(4);
  EXPECT_TRUE(GetLamp(own->GetAttachedEntity()).IsOn);
  EXPECT_FALSE(GetLamp(FindOnClient({1})).IsOn);
}

TEST_F(ReplicationTest, ClientsReceiveAllChangesOfEntitiesThatTheyMaySee) {
  Start();
  Entity& lamp = *manager_.Instantiate(true, manager_.Lamp, {}, {});
  GetLamp(&lamp).IsHidden = true;
  manager_.GetServer()->Spawn(lamp);
  Entity& secret = *manager_.Instantiate(true, manager_.Lamp, {}, {});
  secret.Get<NetworkComponent>()->Identity.ServerOnly = true;
  manager_.GetServer()->Spawn(secret);
  // No client observes the lamp yet, so this change is sent to nobody. The client can learn of Ada
  // only from the complete state in the later spawn message.
  GetLamp(&lamp).SendChange(GetLamp(&lamp).Moths.Add("Ada"));
  Step(4);
  EXPECT_FALSE(FindOnClient({1}) || FindOnClient({2}));

  GetLamp(&lamp).IsHidden = false;
  GetLamp(&lamp).Switch(true);
  // From here on the client is an observer. The changes below arrive one by one and must be
  // applied on top of the list in the spawn message.
  manager_.GetServer()->RebuildObservers(lamp);
  GetLamp(&lamp).SendChange(GetLamp(&lamp).Moths.Add("Bo"));
  GetLamp(&lamp).SendChange(GetLamp(&lamp).Moths.Insert(1, "Cy"));
  GetLamp(&lamp).SendChange(GetLamp(&lamp).Moths.Set(0, "Di"));
  // The list goes from Ada to Ada, Bo, then Ada, Cy, Bo, then Di, Cy, Bo, and ends as Di, Cy. A
  // change that was lost, repeated or applied out of order would give another result.
  GetLamp(&lamp).SendChange(GetLamp(&lamp).Moths.RemoveAt(2));
  GetLamp(&lamp).Flicker(3);
  Step(4);
  ASSERT_TRUE(FindOnClient({1}));
  EXPECT_TRUE(GetLamp(FindOnClient({1})).IsOn);
  EXPECT_EQ(GetLamp(FindOnClient({1})).Moths.GetItems(), (std::vector<std::string>{"Di", "Cy"}));
  EXPECT_EQ(GetLamp(FindOnClient({1})).Flickers, 3);

  GetLamp(&lamp).IsHidden = true;
  manager_.GetServer()->RebuildObservers(lamp);
  Step(2);
  EXPECT_FALSE(FindOnClient({1}));
}

TEST_F(ReplicationTest, AClientHasNoEntitiesWhileItIsNotReady) {
  Start();
  Step(4);
  NetworkServer& server = *manager_.GetServer();
  ClientScene& scene = manager_.GetClient()->GetScene();
  ASSERT_TRUE(scene.GetLocalPlayer());
  server.SetClientNotReady(server.GetConnections()[0]);
  Step(2);
  EXPECT_FALSE(scene.GetReadyConnection() || scene.GetLocalPlayer() || FindOnClient({1}));
  // The server kept the player's lamp, which has id 1 because nothing else was spawned. Being
  // ready again brings back the replica along with the message that makes it the local player.
  scene.Ready(manager_.GetClient()->GetConnection());
  Step(4);
  ASSERT_TRUE(scene.GetLocalPlayer());
  // The replica alone would not prove that control was restored; a command that takes effect does.
  GetLamp(FindOnClient({1})).AskFor(true);
  Step(4);
  EXPECT_TRUE(GetLamp(FindOnClient({1})).IsOn);
}

TEST_F(ReplicationTest, OnlyTheServerDecidesWhichClientControlsAnEntity) {
  Start();
  Entity& lamp = *manager_.Instantiate(true, manager_.Lamp, {}, {});
  manager_.GetServer()->Spawn(lamp);
  Step(4);
  TestPeer device(room_.GetMember(2));
  const auto claim = [&](bool is_on) {
    // Speaks to the server directly through the client's member of the room, so that no check on
    // the client's side can hold the messages back.
    device.Say(TestRoom::SERVER_ID, MsgType::LocalClientAuthority, InstanceId{1}, true);
    device.Call(TestRoom::SERVER_ID, MsgType::Command, "SWITCH_COMMAND", {1}, is_on);
    Step(4);
  };
  claim(true);
  EXPECT_FALSE(GetLamp(&lamp).IsOn);
  manager_.GetServer()->SetClientOwner(lamp, manager_.GetServer()->GetConnections()[0]);
  Step(2);
  GetLamp(FindOnClient({1})).AskFor(true);
  Step(2);
  EXPECT_TRUE(GetLamp(&lamp).IsOn);
  manager_.GetServer()->SetClientOwner(lamp, nullptr);
  // The lamp is on by now, so the attempt must be to switch it off: an accepted command to switch
  // it on would change nothing and go unnoticed.
  claim(false);
  EXPECT_TRUE(GetLamp(&lamp).IsOn);
}

TEST_F(ReplicationTest, PlayersStartAtTheScenesSpawnPointsInTurn) {
  EXPECT_FALSE(manager_.GetStartPosition());
  std::vector<Ref<SceneObject>> places;
  for (const char* name : {"A", "B", "C"}) {
    places.push_back(SceneObject::Create(name));
    places.back()->Add<NetworkStartPosition>();
  }
  // The default method may choose any of the three, so the test only requires that the result is
  // one of them.
  EXPECT_EQ(std::ranges::count(places, manager_.GetStartPosition()), 1);
  manager_.SetPlayerSpawnMethod(PlayerSpawnMethod::RoundRobin);
  // Destroying B takes it out of the manager's list. The turns then go to A and C and start over
  // at A, which are the indices 0, 2 and 0.
  places[1]->Destroy();
  for (const int place : {0, 2, 0}) EXPECT_EQ(manager_.GetStartPosition(), places[place]);
}

TEST_F(ReplicationTest, ADestroyedEntitysBehavioursAreFreedEvenAfterAnException) {
  Entity& entity = *manager_.Instantiate(true, manager_.Lamp, {}, {});
  const auto held = std::make_shared<int>();
  GetLamp(&entity).OnFrame = [held] { throw Exception("burnt out"); };
  EXPECT_THROW(entity.Get<NetworkComponent>()->Update(), Exception);
  Service::GetAssetManager().DestroyEntity(entity);
  // The function in OnFrame holds a second reference. The count falls back to 1 only if the
  // behaviour was really freed, although its Update was left by an exception.
  EXPECT_EQ(held.use_count(), 1);
}

TEST_F(ReplicationTest, AClientInTheServersProcessNeedsNoTransport) {
  // Start is not called, so no transport is set, and the messages pass through the inboxes of the
  // two local connections.
  manager_.StartHost();
  Step(3);
  NetworkComponent* own = manager_.GetClient()->GetScene().GetLocalPlayer();
  ASSERT_TRUE(own);
  GetLamp(own->GetAttachedEntity()).AskFor(true);
  Step(4);
  EXPECT_TRUE(GetLamp(own->GetAttachedEntity()).IsOn);
}

TEST_F(ReplicationTest, TheServerDisconnectsPeersThatSendMalformedPackets) {
  Start();
  const auto stranger = room_.Join();
  const uint8_t cut_off[] = {200, 0, 5, 0, 1};
  stranger->SendTransport(TestRoom::SERVER_ID, cut_off, true);
  Step(2);
  EXPECT_EQ(manager_.LostPlayers, 1);
  const uint8_t ready[] = {0, 0, 35, 0};
  // Without the ban, this packet would open a new connection for the stranger. The server must
  // ignore it, so the stranger receives nothing, while the other client keeps its player.
  stranger->SendTransport(TestRoom::SERVER_ID, ready, true);
  Step(4);
  EXPECT_FALSE(stranger->ReceiveTransport());
  EXPECT_TRUE(manager_.GetClient()->GetScene().GetLocalPlayer());
}

TEST_F(ReplicationTest, AClientIsNotifiedWhenItsConnectionToTheServerEnds) {
  Start();
  Step(2);
  room_.Leave(TestRoom::SERVER_ID);
  Step(2);
  // Exactly one notification is expected, even though frames continue after the server has left.
  EXPECT_EQ(manager_.LostServers, 1);
}

}  // namespace Vantor
