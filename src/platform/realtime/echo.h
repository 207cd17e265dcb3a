#pragma once

#include <cstdint>
#include <string>

#include "platform/realtime/host_lookup.h"

namespace Pellix::inline Platform {

/// One datagram to a realtime server and back. It ends by itself, whoever answers.
class Echo {
 public:
  /// The result for a lost one, which is also the time-out.
  static constexpr int LOST_MS = 999;

  /// "host" or "host:port".
  explicit Echo(const std::string& host);
  Echo(const Echo&) = delete;
  Echo& operator=(const Echo&) = delete;
  ~Echo();

  bool IsDone();
  /// Measured by the kernel's time stamps, so it does not matter when this is called. 0 until it
  /// is done.
  int GetTimeMs();

  /// Makes the answer of a request, for a server to send back. That is none itself, or two servers
  /// would go on answering each other. False if the bytes are none.
  static bool TryAnswer(uint8_t* bytes, size_t size);

 private:
  void Send(const sockaddr_in& address);
  void Receive();

  const int64_t start_;
  HostLookup lookup_;
  int socket_ = -1;
  int64_t sent_at_ = 0;
  int time_ = -1;
};

}  // namespace Pellix::inline Platform
