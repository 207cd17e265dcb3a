#include "match/relay/battle_transport_manager.h"

#include <gtest/gtest.h>

#include "content/configs/constants.h"
#include "match/battle_match_info.h"
#include "network/transport/network_transport.h"
#include "testing/test_room.h"

namespace Vantor {
namespace {

TEST(BattleTransportManager, RemovesOnlyItsOwnTransport) {
  TestRoom room;
  const auto transport = room.Join();
  BattleTransportManager::SetServerTransport(transport);
  auto battle = BattleTransportManager::Create(Constants::TRANSPORT_SERVER);
  auto pings = BattleTransportManager::Create(Constants::TRANSPORT_RELAY);
  battle->StartConnect(
      BattleMatchInfo(), [](const std::string&) {}, [] {});
  // The search screen, which measures pings, closes while the battle begins.
  pings.reset();
  EXPECT_EQ(NetworkTransport::GetNetTransport(), transport);
  battle.reset();
  EXPECT_EQ(NetworkTransport::GetNetTransport(), nullptr);
  BattleTransportManager::SetServerTransport(nullptr);
}

TEST(BattleTransportManager, CallsOnDisconnectIfNoServerTransportIsSet) {
  int disconnected = 0;
  BattleTransportManager::Create(Constants::TRANSPORT_SERVER)
      ->StartConnect(
          BattleMatchInfo(), [](const std::string&) { FAIL(); }, [&] { disconnected++; });
  EXPECT_EQ(disconnected, 1);
}

}  // namespace
}  // namespace Vantor
