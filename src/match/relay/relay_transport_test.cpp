#include "match/relay/relay_transport.h"

#include <gtest/gtest.h>

#include "match/relay/ping_service.h"
#include "platform/system/clock.h"
#include "services/relay/relay.h"
#include "testing/test_application.h"
#include "testing/test_authority.h"

namespace Vantor {
namespace {

struct OpenAuthority final : TestAuthority {
  bool IsBattleServer(const std::string&, std::string_view proof) const override {
    return proof == "server";
  }
  bool IsPlayer(const std::string&, std::string_view token) const override {
    return token == "token";
  }
};

struct RelayTransportTest : testing::Test {
  struct End {
    std::shared_ptr<RelayTransport> Transport;
    std::string MapId = {};
    int Disconnects = 0;
  };

  void Join(End& end, const std::string& id, const std::string& proof) const {
    const bool is_server = id.empty();
    end.Transport = std::make_shared<RelayTransport>(
        Service.GetAddress(), "app", RealtimeProtocol::Udp,
        RelayTransport::Match{.RoomName = "room",
                              .IsServer = is_server,
                              .MapId = is_server ? "quay" : "cellar",
                              .PlayerName = id});
    end.Transport->Auth.Parameters = {{"room", "room"}, {is_server ? "proof" : "token", proof}};
    if (!is_server) end.Transport->Auth.Parameters["playerId"] = id;
    end.Transport->OnConnect = [&end](const std::string& map_id) { end.MapId = map_id; };
    end.Transport->OnDisconnect = [&end] { end.Disconnects++; };
    end.Transport->Connect();
  }
  static void Await(std::initializer_list<End*> ends, const std::function<bool()>& is_so) {
    for (const Stopwatch watch; !is_so();) {
      ASSERT_LT(watch.GetMilliseconds(), 300'000);
      for (End* end : ends) end->Transport->UpdateTransport();
      RealtimeHost::Wait({}, 1);
    }
  }

  TestApplication Application;
  OpenAuthority Authority;
  Relay Service{{.Port = 0}, Authority};
};

TEST_F(RelayTransportTest, ConnectsADeviceToAServerThatJoinsLater) {
  End device;
  End server;
  Join(device, "ann", "token");
  Await({&device}, [&] { return device.Transport->IsTransportReady(); });
  EXPECT_EQ(device.MapId, "");
  Join(server, "", "server");
  Await({&device, &server}, [&] { return !device.MapId.empty() && !server.MapId.empty(); });
  EXPECT_EQ(device.MapId, "quay");
  const int server_id = device.Transport->GetServerPlayerId();
  EXPECT_EQ(server.Transport->GetServerPlayerId(), server_id);
  EXPECT_FALSE(device.Transport->IsServer());

  const Bytes packet = {1, 2, 3};
  device.Transport->SendTransport(server_id, packet, true);
  std::optional<ReceivedPacket> received;
  Await({&device, &server},
        [&] { return (received = server.Transport->ReceiveTransport()).has_value(); });
  EXPECT_EQ(Bytes(received->Bytes.begin(), received->Bytes.end()), packet);
  EXPECT_EQ(server.Transport->GetProvenId(received->PlayerId), "ann");

  device.Transport->SendMessage(server_id, "Hello");
  std::optional<ReceivedMessage> message;
  Await({&device, &server},
        [&] { return (message = server.Transport->ReceiveMessage()).has_value(); });
  EXPECT_EQ(message->Text, "Hello");
  EXPECT_EQ(message->PlayerId, received->PlayerId);

  EXPECT_EQ(server.Transport->GetPeerCount(), 1);
  device.Transport->DisconnectTransport();
  Await({&server}, [&] { return (received = server.Transport->ReceiveTransport()).has_value(); });
  EXPECT_TRUE(received->HasLeft);
  EXPECT_EQ(server.Transport->GetPeerCount(), 0);
  EXPECT_EQ(device.Disconnects, 0);
}

TEST_F(RelayTransportTest, CallsOnDisconnectOnlyOnce) {
  End stranger;
  Join(stranger, "ann", "guess");
  Await({&stranger}, [&] { return stranger.Disconnects > 0; });

  End first;
  End second;
  Join(first, "ann", "token");
  Await({&first}, [&] { return first.Transport->IsTransportReady(); });
  Join(second, "ann", "token");
  Await({&first, &second}, [&] { return first.Disconnects > 0; });
  first.Transport->UpdateTransport();
  EXPECT_EQ(first.Disconnects, 1);
  EXPECT_EQ(second.Disconnects, 0);
}

TEST_F(RelayTransportTest, PingServerReturnsTheAverageRoundTripTime) {
  PingService pings;
  float average = -1;
  const Stopwatch watch;
  pings.PingServer(
      Service.GetAddress(), [&](float ping) { average = ping; }, 3);
  Await({}, [&] {
    pings.Update();
    return !pings.IsPingInProgress();
  });
  EXPECT_GE(average, 0);
  EXPECT_LE(average * 3, watch.GetMilliseconds() + 3) << "in whole milliseconds each";
}

}  // namespace
}  // namespace Vantor
