#pragma once

#include <netinet/in.h>

#include <cstdint>
#include <map>
#include <memory>
#include <random>
#include <string>
#include <thread>
#include <unordered_map>

#include "platform/system/bytes.h"

namespace Pellix::inline Platform {

/// Applied to each datagram, in either direction. With differing delays, later datagrams may
/// overtake earlier ones.
struct Disturbance {
  int LossPercent = 0;
  int DelayMs = 0;
  /// Each datagram's delay is up to this much shorter or longer.
  int JitterMs = 0;
  uint32_t Seed = 1;

  bool IsNone() const { return LossPercent == 0 && DelayMs == 0 && JitterMs == 0; }
};

/// A proxy that loses, delays and reorders the datagrams of a server on the same machine. Runs on a
/// thread of its own until it is destroyed.
class BadNetwork {
 public:
  /// Clients use `port` instead of `server_port`. Throws `NetworkError`.
  BadNetwork(const std::string& address, int port, int server_port, const Disturbance& disturbance);
  BadNetwork(const BadNetwork&) = delete;
  BadNetwork& operator=(const BadNetwork&) = delete;
  ~BadNetwork();

  int GetPort() const;

 private:
  /// A datagram on its way to a client or to the server.
  struct Datagram {
    int From;
    sockaddr_in To;
    Bytes Content;
  };

  void Work();
  void Receive(int socket);
  void Delay(Datagram datagram);

  const Disturbance disturbance_;
  std::mt19937 random_;
  sockaddr_in server_ = {};
  int front_ = -1;
  /// An `eventfd` that ends the thread.
  int stop_ = -1;
  /// For each client, by address and port, its socket towards the server.
  std::map<std::pair<uint32_t, uint16_t>, int> clients_;
  std::unordered_map<int, sockaddr_in> clients_by_socket_;
  /// Delayed datagrams, by the time at which to forward them, in milliseconds.
  std::multimap<int64_t, Datagram> under_way_;
  std::thread thread_;
};

}  // namespace Pellix::inline Platform
