/*
 * Tests the realtime hosts over the loopback interface, with server and clients in one process and
 * mostly on one thread. Nothing moves unless a test polls, so a test simulates a sleeping or
 * silent peer by not polling it. `Await` drives one client and the server until a condition holds,
 * while `Poll` turns events into the fields of an `End`, which the tests then check. Tests of the
 * fixture `Realtime` run over both protocols, those of its two aliases over one. Proxies and raw
 * sockets stand in for bad networks and misbehaving peers.
 */
#include "platform/realtime/realtime_host.h"

#include <enet/enet.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include "platform/realtime/bad_network.h"
#include "platform/realtime/echo.h"
#include "platform/realtime/strangers.h"
#include "platform/system/clock.h"

namespace Pellix {
namespace {

using enum RealtimeEventKind;

/// A server that records the received messages, and its clients.
struct Realtime : testing::TestWithParam<RealtimeProtocol> {
  // One side of a connection and what it has seen so far. `Connection` is null before `Opened` and
  // again after the last event, because the host may then destroy or reuse the object. `Ended`
  // keeps the kind of that last event until a test resets it.
  struct End {
    std::unique_ptr<RealtimeHost> Host = {};
    RealtimeConnection* Connection = nullptr;
    std::vector<std::string> Heard = {};
    std::optional<RealtimeEventKind> Ended = {};
  };

  Realtime() { Server.Host = RealtimeHost::Listen(GetParam(), "127.0.0.1", 0, Options); }
  // Returns before the connection exists; `Connection` is set by a later `Poll`. The port is a
  // parameter so that a test can lead the client through a proxy instead of straight to the
  // server.
  End Connect(int port) const {
    return {RealtimeHost::Connect(GetParam(), "127.0.0.1:" + std::to_string(port), Options)};
  }
  // Handles events until the host has no more. The text of a message is copied into `Heard` at
  // once, since the event's bytes are valid just until the next poll. An `End` without a host is
  // skipped.
  static void Poll(End& end) {
    RealtimeEvent event;
    while (end.Host && end.Host->Poll(event)) {
      if (event.Kind == Opened) {
        end.Connection = event.Connection;
        EXPECT_NE(event.Connection->GetAddress(), "");
      }
      if (event.Kind == Received) end.Heard.emplace_back(AsText(event.Message));
      if (event.Kind == Closed || event.Kind == Lost) {
        end.Ended = event.Kind;
        end.Connection = nullptr;
      }
    }
  }
  /// Polls `client` and the server until `is_so` returns true. Fails after a minute.
  void Await(End& client, const std::function<bool()>& is_so) {
    const Stopwatch watch;
    while (!is_so()) {
      ASSERT_LT(watch.GetMilliseconds(), 60'000);
      Poll(client);
      Poll(Server);
      // The wait is limited to 1 ms because time-outs and resending need polling even when no
      // packet arrives, and because `is_so` may depend on time alone.
      RealtimeHost::Wait({client.Host.get(), Server.Host.get()}, 1);
    }
  }

  /// With a long time-out, for busy machines.
  RealtimeOptions Options{.ConnectTimeoutMs = 10'000, .MaxMessageBytes = 1000};
  End Server;
};

TEST_P(Realtime, DeliversCompleteMessagesInOrder) {
  End client = Connect(Server.Host->GetPort());
  Await(client, [&] { return client.Connection && Server.Connection; });
  std::vector<std::string> sent;
  // Message `i` is `i` letters and its number, so the lengths differ and a lost, swapped or
  // truncated message shows. The letters alone add up to 0 + 1 + ... + 299 = 44,850 bytes, hence
  // the bound of 40,000 below. The longest message has 302 bytes, well under the limit of 1000.
  for (int i = 0; i < 300; i++) sent.push_back(std::string(i, 'x') + std::to_string(i));
  for (const std::string& message : sent) client.Connection->Send(AsBytes(message), true);
  // An empty message must arrive as an event too.
  Server.Connection->Send({}, true);
  Await(client, [&] { return Server.Heard.size() == sent.size() && client.Heard.size() == 1; });
  EXPECT_EQ(Server.Heard, sent);
  EXPECT_GT(client.Host->GetBytesOut(), 40'000);

  // Closing right after sending must not overtake the message: the server hears it first and then
  // sees `Closed`.
  client.Connection->Send(AsBytes("last words"), true);
  client.Connection->Close();
  Await(client, [&] { return Server.Ended && client.Ended; });
  EXPECT_EQ(Server.Ended, Closed);
  EXPECT_EQ(client.Ended, Closed);
  EXPECT_EQ(Server.Heard.back(), "last words");
}

TEST_P(Realtime, ReportsAFailedConnection) {
  Options.ConnectTimeoutMs = 300;
  const int port = Server.Host->GetPort();
  // Frees the port, so that nobody listens at the first address. The second address lacks a port,
  // and the third has a name that can't be resolved, as the domain "invalid" is reserved. Each
  // failure must come as the event `Lost`, not as an exception.
  Server.Host.reset();
  for (const std::string& address : {"127.0.0.1:" + std::to_string(port), std::string("127.0.0.1"),
                                     std::string("no.invalid:1")}) {
    End client = {RealtimeHost::Connect(GetParam(), address, Options)};
    Await(client, [&] { return client.Ended.has_value(); });
    EXPECT_EQ(client.Ended, Lost) << address;
  }
}

TEST_P(Realtime, ReportsWhenThePeerDisconnects) {
  for (const bool closes_first : {false, true}) {
    SCOPED_TRACE(closes_first);
    Server = {RealtimeHost::Listen(GetParam(), "127.0.0.1", 0, Options)};
    End client = Connect(Server.Host->GetPort());
    Await(client, [&] { return client.Connection && Server.Connection; });
    // Waits until no packet of the handshake is under way.
    const Stopwatch watch;
    Await(client, [&] { return watch.GetMilliseconds() > 100; });
    // In one round the destructor alone has to notify the client. In the other it follows `Close`
    // immediately, before the server is polled again. The client must see `Closed` both times,
    // rather than `Lost` after a time-out.
    if (closes_first) Server.Connection->Close();
    Server.Host.reset();
    Await(client, [&] { return client.Ended.has_value(); });
    EXPECT_EQ(client.Ended, Closed);
  }
}

TEST_P(Realtime, ReceivesPacketsThatArrivedDuringASuspension) {
  // Applies to the client alone, as the server was already created with the default.
  Options.TimeoutMs = 1000;
  End client = Connect(Server.Host->GetPort());
  Await(client, [&] { return client.Connection && Server.Connection; });
  Server.Connection->Send(AsBytes("still here"), true);
  // Puts the message on its way before the thread sleeps, since nothing polls the server
  // afterwards.
  Server.Host->Flush();
  // The client is not polled for 1200 ms, longer than its time-out of 1000 ms. The single `Poll`
  // that follows must read the waiting message before it judges the silence.
  std::this_thread::sleep_for(std::chrono::milliseconds(Options.TimeoutMs + 200));
  Poll(client);
  EXPECT_EQ(client.Heard, std::vector<std::string>{"still here"});
  EXPECT_EQ(client.Ended, std::nullopt);
}

TEST_P(Realtime, DisconnectsAPeerThatSendsATooLongMessage) {
  Options.TimeoutMs = 1500;
  Server.Host = RealtimeHost::Listen(GetParam(), "127.0.0.1", 0, Options);
  // Only the receiver's limit counts. The server was created with 1000 and the client gets 10,000,
  // so 5000 bytes pass from server to client, but end the connection in the other direction.
  Options.MaxMessageBytes = 10'000;
  End client = Connect(Server.Host->GetPort());
  Await(client, [&] { return client.Connection && Server.Connection; });
  Server.Connection->Send(Bytes(5000), true);
  Await(client, [&] { return client.Heard.size() == 1; });
  client.Connection->Send(Bytes(5000), true);
  Await(client, [&] { return Server.Ended && client.Ended; });
  EXPECT_TRUE(Server.Heard.empty());
}

TEST_P(Realtime, NewUntrustedConnectionsReplaceOldUntrustedButNeverTrustedOnes) {
  Options.MaxConnections = 8;
  // With 4, the limit for one address is reached first. With 100, the host's 8 slots run out
  // first. The 20 strangers exceed both bounds, and they share the address of the trusted client.
  for (const size_t most_strangers : {4, 100}) {
    Options.MaxStrangers = most_strangers;
    Server = {RealtimeHost::Listen(GetParam(), "127.0.0.1", 0, Options)};
    End friendly = Connect(Server.Host->GetPort());
    Await(friendly, [&] { return friendly.Connection && Server.Connection; });
    Server.Connection->IsTrusted = true;
    std::vector<End> strangers;
    for (int i = 0; i < 20; i++) {
      End& stranger = strangers.emplace_back(Connect(Server.Host->GetPort()));
      // Each stranger must get in, although its predecessors stay connected and are not polled any
      // more.
      Await(stranger, [&] { return stranger.Connection != nullptr; });
    }
    // A message from the newest stranger and one from the trusted client prove that both survived
    // the replacements.
    strangers.back().Connection->Send(AsBytes("the last"), true);
    Await(strangers.back(), [&] { return Server.Heard.size() == 1; });
    friendly.Connection->Send(AsBytes("still here"), true);
    Await(friendly, [&] { return Server.Heard.size() == 2; });
  }
}

TEST_P(Realtime, RefusesNewConnectionsWhileTrustedOnesFillAllSlots) {
  Options.MaxConnections = 1;
  // Longer than `Await` waits, so that it fails if a newcomer isn't notified.
  Options.TimeoutMs = Options.ConnectTimeoutMs = 600'000;
  Server = {RealtimeHost::Listen(GetParam(), "127.0.0.1", 0, Options)};
  End friendly = Connect(Server.Host->GetPort());
  Await(friendly, [&] { return friendly.Connection && Server.Connection; });
  Server.Connection->IsTrusted = true;
  // The second newcomer gets the slot of the first.
  for (int i = 0; i < 2; i++) {
    // Without this, the second round would start with the `Lost` of the first and its condition
    // would be half met already.
    Server.Ended.reset();
    End newcomer = Connect(Server.Host->GetPort());
    // `Await` polls just the newcomer and the server, so the condition has to keep the trusted
    // client alive itself.
    Await(newcomer, [&] {
      Poll(friendly);
      return Server.Ended && newcomer.Ended;
    });
    EXPECT_EQ(Server.Ended, Lost);
    EXPECT_EQ(newcomer.Ended, Lost);
  }
  friendly.Connection->Send(AsBytes("still here"), true);
  Await(friendly, [&] { return Server.Heard.size() == 1; });
}

TEST(Strangers, TheAddressWithMostUntrustedConnectionsLosesOneWhenTheHostIsFull) {
  // The least that `FindSurplusStranger` needs: an address, a number that grows with each
  // connection, and the trust. The overrides do nothing.
  struct Line final : RealtimeLine {
    Line(uint32_t host, uint64_t number, bool is_trusted = false) {
      Host = host;
      Number = number;
      IsTrusted = is_trusted;
    }
    void Send(ByteView, bool) override {}
    void Close() override {}
    int GetRoundTripMs() const override { return 0; }
    std::string GetAddress() const override { return ""; }
  };
  // Address 2 has the most connections, but they are all trusted and don't count. That leaves
  // address 3 with two strangers and address 1 with one; the newcomer from address 4 is the
  // seventh line.
  std::vector<Line> lines = {{1, 1}, {2, 2, true}, {2, 3, true}, {2, 4, true}, {3, 5}, {3, 6}};
  const Line& newcomer = lines.emplace_back(4, 7);
  const auto find = [&](size_t most) {
    return FindSurplusStranger(lines, std::identity(), newcomer, {.MaxConnections = most});
  };
  EXPECT_EQ(find(7), nullptr);
  // With one line too many, address 3 loses the older of its two, number 5. Once that one is
  // trusted, addresses 1, 3 and 4 have one stranger each, and the lowest number, 1, decides.
  EXPECT_EQ(find(6), &lines[4]);
  lines[4].IsTrusted = true;
  EXPECT_EQ(find(6), &lines[0]) << "the oldest if all addresses have equally many";
}

INSTANTIATE_TEST_SUITE_P(, Realtime, testing::Values(RealtimeProtocol::Udp, RealtimeProtocol::Tcp),
                         [](const auto& protocol) {
                           return protocol.param == RealtimeProtocol::Udp ? "Udp" : "Tcp";
                         });

using RealtimeTcp = Realtime;

// The alias shares the fixture, but its name forms a test suite of its own, which is instantiated
// for TCP alone.
TEST_P(RealtimeTcp, DeliversNoMessagesFromAConnectionThatIsClosing) {
  End client = Connect(Server.Host->GetPort());
  Await(client, [&] { return client.Connection && Server.Connection; });
  for (int i = 0; i < 100; i++) client.Connection->Send(AsBytes("again"), true);
  client.Host->Flush();
  RealtimeEvent event;
  const Stopwatch watch;
  while (!Server.Host->Poll(event)) ASSERT_LT(watch.GetMilliseconds(), 60'000);
  // The server closes on the first of 100 messages, while others may already have been read from
  // the socket. That first event is taken here and not recorded, so `Heard` stays empty only if no
  // later message is delivered.
  event.Connection->Close();
  Await(client, [&] { return client.Ended && Server.Ended; });
  EXPECT_TRUE(Server.Heard.empty());
}

TEST_P(RealtimeTcp, DisconnectsAPeerThatFloodsItWithPings) {
  const int flood = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address = {};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<uint16_t>(Server.Host->GetPort()));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  ASSERT_EQ(connect(flood, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  // The length of the rest in 4 bytes, then the number of `FrameKind::Ping`.
  const Bytes ping = {1, 0, 0, 0, 2};
  Bytes pings;
  // 10,000 pings of 5 bytes make 50,000 bytes. The socket never reads what the server sends back.
  for (int i = 0; i < 10'000; i++) pings.insert(pings.end(), ping.begin(), ping.end());
  ASSERT_EQ(send(flood, pings.data(), pings.size(), 0), std::ssize(pings));
  // Has no host, so `Poll` skips it and `Wait` ignores the null pointer. Just the server is
  // driven.
  End nobody;
  Await(nobody, [&] { return Server.Ended.has_value(); });
  close(flood);
}

INSTANTIATE_TEST_SUITE_P(, RealtimeTcp, testing::Values(RealtimeProtocol::Tcp),
                         [](const auto&) { return "Tcp"; });

using RealtimeUdp = Realtime;

TEST_P(RealtimeUdp, DeliversReliableMessagesThroughABadNetwork) {
  const BadNetwork network("127.0.0.1", 0, Server.Host->GetPort(),
                           {.LossPercent = 20, .DelayMs = 20, .JitterMs = 5, .Seed = 7});
  End client = Connect(network.GetPort());
  Await(client, [&] { return client.Connection && Server.Connection; });
  constexpr size_t kCount = 200;
  std::vector<std::string> reliable;
  for (size_t i = 0; i < kCount; i++) {
    // Starting at 1000 gives every number four digits, so that the alphabetical order checked
    // below is also the order of sending.
    reliable.push_back("r" + std::to_string(1000 + i));
    client.Connection->Send(AsBytes(reliable.back()), true);
    client.Connection->Send(AsBytes("u" + std::to_string(1000 + i)), false);
    Poll(client);
    RealtimeHost::Wait({client.Host.get()}, 1);
  }
  std::vector<std::string> arrived;
  std::vector<std::string> others;
  Await(client, [&] {
    // Taking the messages out of `Heard` makes sure that each is sorted into its list once,
    // however often the condition runs.
    for (const std::string& message : std::exchange(Server.Heard, {})) {
      (message[0] == 'r' ? arrived : others).push_back(message);
    }
    return arrived.size() == kCount;
  });
  EXPECT_EQ(arrived, reliable);
  EXPECT_TRUE(std::is_sorted(others.begin(), others.end()));
  EXPECT_EQ(std::set(others.begin(), others.end()).size(), others.size());
  // Unreliable messages are not resent, so with this loss some of the 200 must be missing, yet
  // more than 50 should arrive. The sorted order and the set above show that none came late or
  // twice.
  EXPECT_LT(others.size(), kCount);
  EXPECT_GT(others.size(), kCount / 4);
  EXPECT_GT(client.Connection->GetRoundTripMs(), 20);
}

TEST_P(RealtimeUdp, StaysConnectedWhenTheMachinesClockIsSet) {
  End client = Connect(Server.Host->GetPort());
  Await(client, [&] { return client.Connection && Server.Connection; });
  constexpr uint32_t kHour = 3'600'000;
  // `0 - kHour` wraps around in 32 bits, so adding it sets the clock back by an hour.
  for (const uint32_t shift : {kHour, 0 - kHour}) {
    client.Connection->Send(AsBytes("hello"), true);
    client.Host->Flush();
    // ENet has one clock per process, so the jump hits both ends. It happens while a message is
    // still unacknowledged, which would look overdue by an hour if the difference were taken at
    // face value.
    enet_time_set(enet_time_get() + shift);
    Poll(client);
    ASSERT_FALSE(client.Ended);
  }
  Await(client, [&] { return Server.Heard.size() == 2; });
}

TEST_P(RealtimeUdp, NoticesSoonAfterASleepThatThePeerHasEndedTheConnection) {
  // The server gives up after 500 ms, so it ends the connection during the sleep, while the
  // client's 4000 ms are long enough that it must find out by itself after waking.
  Options.TimeoutMs = 500;
  Server.Host = RealtimeHost::Listen(GetParam(), "127.0.0.1", 0, Options);
  Options.TimeoutMs = 4000;
  End client = Connect(Server.Host->GetPort());
  Await(client, [&] { return client.Connection && Server.Connection; });
  // Sends enough for the short round trip to be measured.
  constexpr size_t kMessages = 50;
  for (size_t i = 0; i < kMessages; i++) client.Connection->Send(AsBytes("awake"), true);
  Await(client, [&] { return Server.Heard.size() == kMessages; });
  // This packet waits in the client's socket during the sleep. Reading it afterwards must not pass
  // for a sign that the server is still there.
  Server.Connection->Send(AsBytes("sent before the sleep, and read after it"), false);
  const Stopwatch sleep;
  // The client sleeps, as only the server is polled, for at least 3 seconds and until the server
  // has given up.
  while (!Server.Ended || sleep.GetMilliseconds() < 3000) {
    Poll(Server);
    RealtimeHost::Wait({Server.Host.get()}, 10);
  }
  const Stopwatch awake;
  Await(client, [&] { return client.Ended.has_value(); });
  EXPECT_LT(awake.GetMilliseconds(), 6000);
}

/// A proxy for datagrams, which `Pump` forwards or drops.
struct Cable {
  // `Front` faces the client and gets a free port from the kernel, which `GetPort` reads back.
  // `Back` is connected to the server, so it can use `send` and `recv` without an address. Both
  // sockets are opened by their initializers, before this body runs.
  explicit Cable(int server_port) {
    sockaddr_in server = MakeAddress(0);
    bind(Front, reinterpret_cast<sockaddr*>(&server), sizeof server);
    server = MakeAddress(server_port);
    connect(Back, reinterpret_cast<sockaddr*>(&server), sizeof server);
  }
  Cable(const Cable&) = delete;
  Cable& operator=(const Cable&) = delete;
  ~Cable() {
    close(Front);
    close(Back);
  }
  static sockaddr_in MakeAddress(int port) {
    sockaddr_in address = {};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return address;
  }
  int GetPort() const {
    sockaddr_in address = {};
    socklen_t size = sizeof address;
    getsockname(Front, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
  }
  // Forwards what is waiting in both directions, without blocking. `Client` is learned from the
  // datagrams that arrive in front, so the client has to send first. During a cut the datagrams
  // are still read, then dropped; left in the sockets, they would arrive late instead of being
  // lost.
  void Pump(bool is_cut) {
    char data[2000];
    socklen_t size = sizeof Client;
    ssize_t count = 0;
    while ((count = recvfrom(Front, data, sizeof data, MSG_DONTWAIT,
                             reinterpret_cast<sockaddr*>(&Client), &size)) > 0) {
      if (!is_cut) send(Back, data, count, 0);
    }
    while ((count = recv(Back, data, sizeof data, MSG_DONTWAIT)) > 0) {
      if (!is_cut) sendto(Front, data, count, 0, reinterpret_cast<sockaddr*>(&Client), size);
    }
  }

  int Front = socket(AF_INET, SOCK_DGRAM, 0);
  int Back = socket(AF_INET, SOCK_DGRAM, 0);
  sockaddr_in Client = {};
};

TEST_P(RealtimeUdp, TimesOutOnScheduleEvenIfItStartsSendingLate) {
  Options.TimeoutMs = 2000;
  Options.SendAttempts = 7;
  Server.Host = RealtimeHost::Listen(GetParam(), "127.0.0.1", 0, Options);
  End client = Connect(Server.Host->GetPort());
  Await(client, [&] { return client.Connection && Server.Connection; });
  // The server isn't polled after the handshake, so nothing the client sends is acknowledged. The
  // order goes out 1000 ms into this silence, and the client must still give up within 3500 ms of
  // sending it, not after a full series of ever longer waits.
  for (const Stopwatch silence; silence.GetMilliseconds() < 1000;) Poll(client);
  client.Connection->Send(AsBytes("order"), true);
  const Stopwatch watch;
  while (!client.Ended && watch.GetMilliseconds() < 10'000) Poll(client);
  EXPECT_LT(watch.GetMilliseconds(), 3500);
}

TEST_P(RealtimeUdp, SurvivesAnOutageThatIsShorterThanTheTimeOut) {
  Options.TimeoutMs = 6000;
  Server.Host = RealtimeHost::Listen(GetParam(), "127.0.0.1", 0, Options);
  Cable cable(Server.Host->GetPort());
  End client = Connect(cable.GetPort());
  // Each pass sends one unreliable state from the server and then pumps and polls 20 times with
  // waits of up to 2 ms, which makes about 25 states per second.
  const auto run = [&](int milliseconds, bool is_cut) {
    for (const Stopwatch watch; watch.GetMilliseconds() < milliseconds;) {
      if (Server.Connection) Server.Connection->Send(AsBytes("state"), false);
      for (int i = 0; i < 20; i++) {
        cable.Pump(is_cut);
        Poll(client);
        Poll(Server);
        RealtimeHost::Wait({client.Host.get(), Server.Host.get()}, 2);
      }
    }
  };
  run(1000, /*is_cut=*/false);
  ASSERT_TRUE(client.Connection);
  // Sent just before the cut without a poll in between, so the order must be resent after the
  // outage and still arrive exactly once.
  client.Connection->Send(AsBytes("order"), true);
  run(4000, /*is_cut=*/true);
  run(1000, /*is_cut=*/false);
  EXPECT_EQ(Server.Heard, std::vector<std::string>{"order"});
  // By the end, 8 seconds have passed since the cut began, more than the time-out of 6. A side
  // that kept counting from before the outage would have ended by now.
  run(3000, /*is_cut=*/false);
  EXPECT_FALSE(client.Ended);
  EXPECT_FALSE(Server.Ended);
}

TEST_P(RealtimeUdp, AnEchoMeasuresTheRoundTripTimeOrReportsALoss) {
  const BadNetwork network("127.0.0.1", 0, Server.Host->GetPort(), {.DelayMs = 30});
  End nobody;
  // The server answers an `Echo` while it is polled, which `Await` does between the calls of
  // `IsDone`.
  const auto measure = [&](int port) {
    Echo echo("127.0.0.1:" + std::to_string(port));
    Await(nobody, [&] { return echo.IsDone(); });
    return echo.GetTimeMs();
  };
  // A busy machine can make a round trip longer, but never shorter.
  const auto measure_shortest = [&](int port, int enough) {
    int shortest = Echo::LOST_MS;
    // Stops at the first result that is good enough, and after 50 attempts at the latest.
    for (int i = 0; i < 50 && shortest > enough; i++) shortest = std::min(shortest, measure(port));
    return shortest;
  };
  EXPECT_LT(measure_shortest(Server.Host->GetPort(), 10), 30);
  EXPECT_NEAR(measure_shortest(network.GetPort(), 70), 70, 11);
  // No answer is expected from port 1, so this takes the full second after which an `Echo` gives
  // up.
  EXPECT_EQ(measure(1), Echo::LOST_MS);
}

TEST_P(RealtimeUdp, DoesNotReplyToEchoReplies) {
  const int asker = socket(AF_INET, SOCK_DGRAM, 0);
  sockaddr_in address = {};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<uint16_t>(Server.Host->GetPort()));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  ASSERT_EQ(connect(asker, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  // Returns the first reply, which overwrites the question, as both have the same size. A question
  // has the 16 bytes of a request: 8 for the mark and 8 in place of the time.
  const auto ask = [&](std::string question) {
    send(asker, question.data(), question.size(), 0);
    Poll(Server);
    while (recv(asker, question.data(), question.size(), MSG_DONTWAIT) < 0) Poll(Server);
    return question;
  };
  // Sends the server's reply back to it, as another server might. That must get no reply.
  const std::string answer =
      ask("\xff\xff"
          "echo?\nthe-time");
  send(asker, answer.data(), answer.size(), 0);
  // If the server had replied to its own answer, that reply would be read first and end in
  // "the-time". The literal is split after the second "\xff" because the "e" would otherwise count
  // as another hexadecimal digit.
  EXPECT_TRUE(ask("\xff\xff"
                  "echo?\na-while.")
                  .ends_with("a-while."));
  close(asker);
}

TEST_P(RealtimeUdp, HalfOpenConnectionsDoNotBlockNewClients) {
  Options.MaxStrangers = 4;
  Server.Host = RealtimeHost::Listen(GetParam(), "127.0.0.1", 0, Options);
  // ENet takes the host in network byte order, but the port in the machine's own.
  ENetAddress address = {.host = htonl(INADDR_LOOPBACK),
                         .port = static_cast<uint16_t>(Server.Host->GetPort())};
  constexpr size_t kRequests = 100;
  // The flood never reads the answers.
  ENetHost* flood = enet_host_create(nullptr, kRequests, 1, 0, 0);
  // Only queues the requests; the flush sends them. As the flood is never serviced, its handshakes
  // stay half-open, and 100 of them exceed both the 64 slots and the 4 strangers allowed here.
  for (size_t i = 0; i < kRequests; i++) enet_host_connect(flood, &address, 1, 0);
  enet_host_flush(flood);
  RealtimeHost::Wait({Server.Host.get()}, 1000);
  Poll(Server);
  End client = Connect(Server.Host->GetPort());
  // Also stops when the client is refused, so that the test fails at the next line and not after a
  // minute.
  Await(client, [&] { return client.Connection || client.Ended; });
  EXPECT_FALSE(client.Ended);
  enet_host_destroy(flood);
}

TEST_P(RealtimeUdp, ManyClientsStayConnectedThroughABadNetwork) {
  Server.Host = RealtimeHost::Listen(GetParam(), "127.0.0.1", 0, Options);
  const BadNetwork network("127.0.0.1", 0, Server.Host->GetPort(),
                           {.LossPercent = 25, .DelayMs = 150, .JitterMs = 50, .Seed = 7});
  // Set after the server was created, so it applies to the clients. Their handshakes may need many
  // attempts when a quarter of the packets is lost.
  Options.ConnectTimeoutMs = 60'000;
  std::vector<End> clients;
  for (size_t i = 0; i < Options.MaxConnections; i++) clients.push_back(Connect(network.GetPort()));
  std::vector<int64_t> delays;
  const Stopwatch watch;
  // Runs for 15 seconds, longer than the time-out of 10, so that a connection which receives
  // nothing would be lost within the test. `next` advances in steps of 50 ms from its old value,
  // so a slow pass is made up for by the following ones.
  for (int64_t next = 0; watch.GetMilliseconds() < Options.TimeoutMs + 5000;) {
    const bool is_due = watch.GetMilliseconds() >= next;
    if (is_due) next += 50;
    for (End& client : clients) {
      // Each message carries its time of sending. The server's side below subtracts it from the
      // same stopwatch to get the delay.
      const std::string now = std::to_string(watch.GetMilliseconds());
      if (is_due && client.Connection) client.Connection->Send(AsBytes(now), true);
      Poll(client);
    }
    Poll(Server);
    for (const std::string& sent : std::exchange(Server.Heard, {})) {
      delays.push_back(watch.GetMilliseconds() - std::stoll(sent));
    }
    RealtimeHost::Wait({Server.Host.get()}, 5);
  }
  EXPECT_EQ(
      std::ranges::count_if(clients, &std::optional<RealtimeEventKind>::has_value, &End::Ended), 0);
  // Half of the messages would be late if they were only resent when an acknowledgement is overdue.
  const auto late = std::ranges::count_if(delays, [](int64_t delay) { return delay > 600; });
  EXPECT_LT(late, std::ssize(delays) / 3);
}

TEST_P(RealtimeUdp, ResendingDoesNotFloodTheConnection) {
  const BadNetwork network("127.0.0.1", 0, Server.Host->GetPort(),
                           {.LossPercent = 5, .DelayMs = 150, .Seed = 7});
  End client = Connect(network.GetPort());
  Await(client, [&] { return client.Connection && Server.Connection; });
  // How many bytes are sent for each byte of a message.
  const auto talk = [&](bool is_heard) {
    constexpr int kCount = 80;
    const Bytes message(400);
    const int64_t before = Server.Host->GetBytesOut();
    for (int i = 0; i < kCount; i++) {
      Server.Connection->Send(message, true);
      const Stopwatch watch;
      while (watch.GetMilliseconds() < 50) {
        Poll(Server);
        if (is_heard) Poll(client);
        RealtimeHost::Wait({Server.Host.get()}, 5);
      }
    }
    return static_cast<double>(Server.Host->GetBytesOut() - before) / (kCount * message.size());
  };
  EXPECT_LT(talk(/*is_heard=*/true), 1.7);
  EXPECT_LT(talk(/*is_heard=*/false), 6);
}

TEST_P(RealtimeUdp, DisconnectsAPeerThatNeverAcknowledgesAMessage) {
  Options.TimeoutMs = 1000;
  Server.Host = RealtimeHost::Listen(GetParam(), "127.0.0.1", 0, Options);
  const ENetAddress address = {.host = htonl(INADDR_LOOPBACK),
                               .port = static_cast<uint16_t>(Server.Host->GetPort())};
  ENetHost* client = enet_host_create(nullptr, 1, 2, 0, 0);
  // ENet calls this for received datagrams, and 1 makes it discard one. The client thus never
  // acknowledges the message "unheard", but answers the others.
  client->intercept = [](ENetHost* host, ENetEvent*) {
    const std::string_view datagram(reinterpret_cast<char*>(host->receivedData),
                                    host->receivedDataLength);
    return datagram.find("unheard") == std::string_view::npos ? 0 : 1;
  };
  enet_host_connect(client, &address, 2, 0);
  const Stopwatch watch;
  for (bool is_first = true; !Server.Ended && watch.GetMilliseconds() < 20'000;) {
    Poll(Server);
    if (Server.Connection) {
      // Just the first message is "unheard". The later ones keep the client answering, so the
      // server can't rely on silence: one message that stays unacknowledged must be enough to lose
      // the connection.
      Server.Connection->Send(AsBytes(std::exchange(is_first, false) ? "unheard" : "heard"), true);
    }
    Server.Host->Flush();
    ENetEvent event;
    enet_host_service(client, &event, 10);
  }
  EXPECT_EQ(Server.Ended, Lost);
  enet_host_destroy(client);
}

INSTANTIATE_TEST_SUITE_P(, RealtimeUdp, testing::Values(RealtimeProtocol::Udp),
                         [](const auto&) { return "Udp"; });

}  // namespace
}  // namespace Pellix
