#include <cstdlib>
#include <memory>

#include "core/logging/debug.h"
#include "core/logging/engine_log_appender.h"
#include "fuzz.h"
#include "network/replication/network_client.h"
#include "network/replication/network_component.h"
#include "network/replication/network_server.h"
#include "testing/test_match.h"
#include "testing/test_peer.h"

namespace Vantor {
namespace {

constexpr std::string_view kCommands[] = {
    "NODE_MOVE_COMMAND",    "LOOK_COMMAND",           "TRANSITION_TO_IDLE_COMMAND",
    "ABILITY_COMMAND",      "WEAPON_ATTACK_COMMAND",  "TRANSITION_TO_DEFLECT_COMMAND",
    "INTERACTABLE_COMMAND", "WEAPON_RELEASE_COMMAND", "TRANSITION_TO_READY_COMMAND",
    "LOADING_COMMAND",      "SWAP_COMMAND",           "DESYNC_DETECTION_COMMAND"};

/// A match with an honest player, and a hero for the client that sends the input.
struct Ground {
  Ground() {
    Debug::RemoveLogAppender(EngineLogAppender::GetInstance());
    Match.Step(20);
  }

  TestMatch Match;
  int InputsLeft = 200;
};

}  // namespace
}  // namespace Vantor

/// The input lists a client's messages, each as its kind, length and body. The other player must
/// stay in the match.
void Pellix::Fuzz(ByteView input) {
  using namespace Vantor;
  static auto& ground = *new std::unique_ptr<Ground>();
  if (!ground || ground->InputsLeft-- == 0) {
    ground.reset();
    ground = std::make_unique<Ground>();
  }
  // Destroys `ground` at exit, before the statics that it uses.
  static const int kCleansUp = std::atexit([] { ground.reset(); });
  static_cast<void>(kCleansUp);
  TestMatch& match = ground->Match;
  NetworkServer& server = *match.GetManager().GetServer();
  const auto transport = match.GetRoom().Join();
  TestPeer peer(transport);
  peer.Say(TestRoom::SERVER_ID, MsgType::Ready);
  match.Step();
  Entity& hero = match.GetEnemy();
  server.AddPlayerForConnection(server.GetConnections().back(), hero);
  const InstanceId hero_id = NetworkUtils::GetNetId(&hero);

  while (input.size() >= 2) {
    const uint8_t kind = input[0];
    const RawBytes body = {input.subspan(2, std::min<size_t>(input[1], input.size() - 2))};
    input = input.subspan(2 + body.Bytes.size());
    if (kind < std::size(kCommands)) {
      peer.Call(TestRoom::SERVER_ID, MsgType::Command, kCommands[kind], hero_id, body);
    } else if (kind < 0xF0) {
      peer.Say(TestRoom::SERVER_ID, MsgType{kind}, body);
    } else {
      peer.SayBytes(TestRoom::SERVER_ID, body.Bytes);
    }
    if (kind % 2 == 0) match.Step();
  }
  match.Step(5);
  transport->DisconnectTransport();
  match.Step();
  if (!match.GetHero() || server.GetConnections().size() != 1) std::abort();
}
