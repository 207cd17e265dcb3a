/*
 * Compares the work a relay does for 200 matches with the cost of pushing as many packets through
 * UDP sockets. `CarrySecondOf200Matches` hands events straight to a `RelayDesk` and gives it
 * `NullLine` connections, so no socket takes part. It opens, authenticates and enters all lines
 * first, and times only the packets. `SendThemByDatagrams` uses a local connection and polls both
 * ends from one thread.
 */
#include <string>
#include <vector>

#include "compare.h"
#include "platform/realtime/realtime_host.h"
#include "testing/test_authority.h"

namespace Vantor {
namespace {

/// A connection that discards all messages.
struct NullLine final : RealtimeConnection {
  void Send(ByteView message, bool) override { benchmark::DoNotOptimize(message.data()); }
  void Close() override {}
  int GetRoundTripMs() const override { return 0; }
  std::string GetAddress() const override { return ""; }
};

// The content is 300 bytes under key 29, as long as a datagram of the other benchmark, and the
// fields before it come on top. `target` picks the receiver: 1 for the server, 2 and 3 for the
// devices, in the order in which they enter the room.
Bytes GetPacket(uint8_t target) {
  ContentTable content;
  content[29] = Bytes(300);
  Bytes message;
  WireWriter writer(message);
  writer.Write(RoomRequest::RaiseEvent);
  writer.Write(uint8_t{61});
  writer.Write(uint8_t{1});
  writer.Write(target);
  writer.Write(content);
  return message;
}

/// One second of 200 matches: each server sends 20 packets to each device, and each device 20 to
/// the server.
void CarrySecondOf200Matches(benchmark::State& state) {
  constexpr int kMatches = 200;
  constexpr int kSteps = 20;
  TestAuthority authority;
  RelayDesk desk({}, authority);
  std::vector<NullLine> lines(3 * kMatches);
  int64_t now = 1'000'000;
  const auto say = [&](NullLine& line, const Bytes& message) {
    desk.OnEvent({.Kind = RealtimeEventKind::Received, .Connection = &line, .Message = message},
                 now);
  };
  for (size_t i = 0; i < lines.size(); i++) {
    desk.OnEvent({.Kind = RealtimeEventKind::Opened, .Connection = &lines[i]}, now);
    const std::string room = std::to_string(i / 3);
    Properties parameters = {{"room", room}};
    if (i % 3 > 0) parameters["playerId"] = std::to_string(i);
    Bytes message;
    WireWriter authenticate(message);
    authenticate.Write(RoomRequest::Authenticate);
    for (int text = 0; text < 3; text++) authenticate.Write(std::string_view());
    authenticate.Write(parameters);
    say(lines[i], message);
    desk.CheckClients(now);
    WireWriter enter(message);
    enter.Write(RoomRequest::EnterRoom);
    enter.Write(true);
    enter.Write(std::string_view(room));
    enter.Write(uint8_t{7});
    enter.Write(uint16_t{0});
    enter.Write(Properties());
    enter.Write(Properties{{"server", true}});
    say(lines[i], message);
  }
  const Bytes to_server = GetPacket(1);
  const Bytes to_devices[] = {GetPacket(2), GetPacket(3)};
  for ([[maybe_unused]] const auto _ : state) {
    // A match has four packets in each step: two from the server and one from each device. That
    // makes 200 * 20 * 4 = 16,000 in a pass, the same as `kPackets`, while `now` moves on by 20 *
    // 50 = 1,000 milliseconds.
    for (int step = 0; step < kSteps; step++, now += 50) {
      for (size_t i = 0; i < lines.size(); i += 3) {
        for (const Bytes& packet : to_devices) say(lines[i], packet);
        for (const size_t device : {i + 1, i + 2}) say(lines[device], to_server);
      }
    }
  }
}

/// Sends as many packets as 200 matches in a second, but only once through this machine's sockets.
/// With a relay, each packet goes through them twice.
void SendThemByDatagrams(benchmark::State& state) {
  constexpr int kPackets = 200 * 20 * 4;
  const auto server = RealtimeHost::Listen(RealtimeProtocol::Udp, "127.0.0.1", 0);
  const auto client = RealtimeHost::Connect(RealtimeProtocol::Udp,
                                            "127.0.0.1:" + std::to_string(server->GetPort()));
  RealtimeEvent event;
  RealtimeConnection* line = nullptr;
  // Polls the server too, as both ends share this thread. The connection in the client's event
  // then carries the packets.
  while (!line) {
    server->Poll(event);
    if (client->Poll(event)) line = event.Connection;
  }
  const Bytes packet(300);
  for ([[maybe_unused]] const auto _ : state) {
    for (int sent = 0; sent < kPackets; sent++) {
      line->Send(packet, false);
      client->Flush();
      while (server->Poll(event)) benchmark::DoNotOptimize(event);
    }
    while (client->Poll(event)) benchmark::DoNotOptimize(event);
  }
}

}  // namespace
}  // namespace Vantor

void Pellix::RegisterRelayBenchmarks() {
  using namespace Vantor;
  // `Limit` below registers the same subject again. The report keeps times by name, so both rows
  // show the shorter one.
  Compare("the relay's own work for a second of 200 matches", CarrySecondOf200Matches,
          "sending their packets to another process", SendThemByDatagrams);
  // Low enough for one core to relay 200 matches, including the sockets' work.
  Limit("the relay's own work for a second of 200 matches", 100'000, CarrySecondOf200Matches);
}
