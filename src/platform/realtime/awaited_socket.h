#pragma once

#include <vector>

namespace Pellix::inline Platform {

/// A socket whose next message somebody waits for. Where the clock moves as told, it must stand
/// still meanwhile. For the main thread.
class AwaitedSocket {
 public:
  /// It must stay open for as long as this lives.
  explicit AwaitedSocket(int socket) : socket_(socket) { sockets_.push_back(socket); }
  AwaitedSocket(const AwaitedSocket&) = delete;
  AwaitedSocket& operator=(const AwaitedSocket&) = delete;
  ~AwaitedSocket() { std::erase(sockets_, socket_); }

  /// Whether there are any, and none has something to read.
  static bool AreSilent();

 private:
  static inline std::vector<int> sockets_;
  const int socket_;
};

}  // namespace Pellix::inline Platform
