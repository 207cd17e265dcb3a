/*
 * Polls all registered sockets without waiting; an error on a socket or a failed `poll` also
 * counts as not silent.
 */
#include "platform/realtime/awaited_socket.h"

#include <poll.h>

namespace Pellix::inline Platform {

bool AwaitedSocket::AreSilent() {
  std::vector<pollfd> sockets;
  for (const int socket : sockets_) sockets.push_back({socket, POLLIN, 0});
  return !sockets.empty() && poll(sockets.data(), sockets.size(), 0) == 0;
}

}  // namespace Pellix::inline Platform
