#pragma once

#include <cstdint>
#include <memory>
#include <random>
#include <vector>

#include "core/vantor.h"
#include "network/transport/network_transport.h"

namespace Vantor {

/// The quality of a connection. Times are in seconds.
struct TestLine {
  /// About how long a `DatagramHost` waits on a lossy connection before it first resends a message.
  /// It waits longer before further attempts.
  static constexpr double REPEAT_WAIT = 0.065;

  double Delay = 0;
  /// The largest random change of a packet's delay, up or down.
  double Jitter = 0;
  /// The share of lost packets, less than 1. Reliable ones are resent, and arrive later.
  double Loss = 0;
  uint32_t Seed = 1;
};

/// A room of the relay in memory, with a manual clock.
class TestRoom {
 public:
  static constexpr int SERVER_ID = 1;

  explicit TestRoom(const TestLine& line = {}) : line_(line), random_(line.Seed) {}
  ~TestRoom();

  /// The first to join is the server.
  std::shared_ptr<INetworkTransport> Join();
  /// Notifies the other members.
  void Leave(int player_id);
  void Step(double seconds) { now_ += seconds; }

  /// Null if no member has that number.
  std::shared_ptr<INetworkTransport> GetMember(int player_id) const;
  /// Bytes sent to a member so far, without lost packets.
  int64_t GetBytesTo(int player_id) const;

 private:
  class Member;
  struct Packet {
    int Sender;
    bool HasLeft;
    std::vector<uint8_t> Bytes;
    double Due;
    uint64_t Number;
    bool IsReliable;
  };

  void Send(int sender, int receiver, std::span<const uint8_t> bytes, bool is_reliable);
  double Draw() { return std::uniform_real_distribution<double>(0, 1)(random_); }

  TestLine line_;
  std::mt19937 random_;
  double now_ = 0;
  uint64_t next_number_ = 1;
  int next_id_ = SERVER_ID;
  std::vector<std::shared_ptr<Member>> members_;
};

}  // namespace Vantor
