#pragma once

#include <cstdint>
#include <string>

#include "platform/realtime/host_lookup.h"

namespace Pellix::inline Platform {

/// Measures the round trip of one datagram to a realtime server. Always finishes, even without an
/// answer.
class Echo {
 public:
  /// The result if no answer arrives in time.
  static constexpr int LOST_MS = 999;

  /// "host" or "host:port".
  explicit Echo(const std::string& host);
  Echo(const Echo&) = delete;
  Echo& operator=(const Echo&) = delete;
  ~Echo();

  bool IsDone();
  /// Exact even if called late, since the kernel records the time of arrival. 0 until `IsDone`.
  int GetTimeMs();

  /// Turns a request into its answer, for a server to send back. False for all other bytes, even
  /// for an answer: otherwise, two servers could answer each other for ever.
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
