#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <string_view>
#include <vector>

#include "match/relay/relay_transport.h"
#include "network/wire/network_message.h"
#include "platform/math/vector.h"
#include "testing/test_peer.h"
#include "testing/test_player.h"

namespace Vantor {

class TestServices;

/// A client for real arena matches that runs no game: it creates an account, finds an opponent, and
/// sends the battle server any messages that a test chooses. Requires a `TestApplication`.
class ArenaPeer {
 public:
  /// The message by which a device sends its player's id.
  static constexpr MsgType PLAYER_ID{1000};

  explicit ArenaPeer(const TestServices& services);

  /// Searches for a match, joins it, and reads the server's messages. Call this about once a frame.
  void Update();

  /// Whether the server has given this player a hero.
  bool HasBegun() const { return hero_.Value != 0; }
  /// The hero that this player controls: the one who was swapped in last.
  InstanceId GetHero() const { return hero_; }
  /// The network ids of all entities that the server has spawned so far.
  const std::vector<InstanceId>& GetObjects() const { return objects_; }
  /// The position at which a random entity of the match was spawned.
  Vector3 GetSomePlace(std::mt19937& random) const;
  bool IsConnected() const { return transport_ && !is_lost_; }
  const std::string& GetRoom() const { return room_; }
  const std::string& GetPlayerId() const { return player_.Id; }
  const std::string& GetOpponentId() const { return opponent_id_; }
  int64_t GetBytesIn() const { return bytes_in_; }

  template <class... Values>
  void Say(MsgType type, const Values&... values) {
    peer_->Say(transport_->GetServerPlayerId(), type, values...);
  }
  template <class... Values>
  void Order(std::string_view command, InstanceId object, const Values&... values) {
    peer_->Call(transport_->GetServerPlayerId(), MsgType::Command, command, object, values...);
  }
  /// Sends the aim in an unreliable message, as devices do many times a second.
  void LookAt(const Vector3& point) {
    peer_->IsReliable = false;
    Order("LOOK_COMMAND", hero_, Vector3{0, 1.7F, 0}, point);
    peer_->IsReliable = true;
  }
  void SayBytes(std::span<const uint8_t> packet) {
    peer_->SayBytes(transport_->GetServerPlayerId(), packet);
  }
  void Leave() { transport_->DisconnectTransport(); }

  /// Called when the room has a battle server. By default, identifies the player as devices do.
  std::function<void()> OnConnect = [this] { Introduce(); };

 private:
  void Search();
  void Join(const TarvoShared::FindMatchResult& match);
  void Introduce();
  void Read(std::span<const uint8_t> packet);

  std::string battle_token_;
  std::string relay_;
  TestPlayer player_;
  std::string room_;
  std::string opponent_id_;
  std::shared_ptr<RelayTransport> transport_;
  std::optional<TestPeer> peer_;
  std::vector<InstanceId> objects_;
  std::vector<Vector3> places_;
  InstanceId hero_;
  Stopwatch since_poll_;
  int64_t bytes_in_ = 0;
  bool is_lost_ = false;
};

}  // namespace Vantor
