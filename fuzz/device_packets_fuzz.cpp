#include <cstdlib>
#include <memory>

#include "core/logging/debug.h"
#include "core/logging/engine_log_appender.h"
#include "fuzz.h"
#include "testing/test_match.h"
#include "testing/test_peer.h"

namespace Vantor {
namespace {

constexpr std::string_view kCalls[] = {
    "NODE_MOVE_RPC",     "LOOK_RPC",    "TRANSITION_TO_IDLE_RPC",    "TRANSITION_TO_READY_RPC",
    "WEAPON_ATTACK_RPC", "ABILITY_RPC", "TRANSITION_TO_DEFLECT_RPC", "WEAPON_RELEASE_RPC",
    "INTERACTABLE_RPC",  "LOADING_RPC"};

}  // namespace
}  // namespace Vantor

/// The input lists messages of a broken server, each as its kind, entity, length and body. The
/// device must survive them.
void Pellix::Fuzz(ByteView input) {
  using namespace Vantor;
  constexpr int kDevice = TestRoom::SERVER_ID + 1;
  static auto& match = *new std::unique_ptr<TestMatch>();
  static int inputs_left = 0;
  if (inputs_left-- == 0) {
    match.reset();
    match = std::make_unique<TestMatch>();
    Debug::RemoveLogAppender(EngineLogAppender::GetInstance());
    match->Step(20);
    inputs_left = 20;
  }
  // Destroys `match` at exit, before the statics that it uses.
  static const int kCleansUp = std::atexit([] { match.reset(); });
  static_cast<void>(kCleansUp);
  TestPeer server(match->GetRoom().GetMember(TestRoom::SERVER_ID));

  // The game survives exceptions in a step. Here, the next input gets a new match.
  const auto step = [](int steps) {
    try {
      match->Step(steps);
      return true;
    } catch (const Exception&) {
      inputs_left = 0;
      return false;
    }
  };
  while (input.size() >= 3) {
    const uint8_t kind = input[0];
    const InstanceId net_id = {input[1]};
    const RawBytes body = {input.subspan(3, std::min<size_t>(input[2], input.size() - 3))};
    input = input.subspan(3 + body.Bytes.size());
    if (kind < std::size(kCalls)) {
      server.Call(kDevice, MsgType::Rpc, kCalls[kind], net_id, body);
    } else if (kind < 0xF0) {
      server.Say(kDevice, MsgType{static_cast<int16_t>(kind - std::size(kCalls))}, net_id, body);
    } else {
      server.SayBytes(kDevice, body.Bytes);
    }
    if (kind % 2 == 0 && !step(1)) return;
  }
  step(5);
}
