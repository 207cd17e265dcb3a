/*
 * Passes datagrams between clients and a server on one thread. `Work` sleeps until a socket has
 * something to read or a delayed datagram is due; `Receive` finds out where each datagram must go,
 * `Delay` drops or schedules it, and `Work` finally sends it. Each client gets its own socket
 * towards the server, so that the server can tell clients apart and its replies find their way
 * back. Once the thread runs, it alone uses the maps, until the destructor has joined it.
 */
#include "platform/realtime/bad_network.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <utility>
#include <vector>

#include "platform/realtime/host_lookup.h"
#include "platform/system/clock.h"

namespace Pellix::inline Platform {

BadNetwork::BadNetwork(const std::string& address, int port, int server_port,
                       const Disturbance& disturbance)
    : disturbance_(disturbance), random_(disturbance.Seed) {
  server_.sin_family = AF_INET;
  server_.sin_port = htons(static_cast<uint16_t>(server_port));
  sockaddr_in own = server_;
  own.sin_port = htons(static_cast<uint16_t>(port));
  const bool is_address = inet_pton(AF_INET, address.c_str(), &own.sin_addr) == 1;
  server_.sin_addr = own.sin_addr;
  front_ = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  if (!is_address || bind(front_, reinterpret_cast<sockaddr*>(&own), sizeof own) != 0) {
    // The destructor doesn't run for an object whose constructor throws.
    close(front_);
    throw NetworkError("Cannot use port " + std::to_string(port));
  }
  stop_ = eventfd(0, EFD_CLOEXEC);
  // Started last, since the thread uses the other members at once.
  thread_ = std::thread(&BadNetwork::Work, this);
}

BadNetwork::~BadNetwork() {
  eventfd_write(stop_, 1);
  thread_.join();
  for (const auto& [client, socket] : clients_) close(socket);
  close(front_);
  close(stop_);
}

// Asks the socket, because with a `port` of 0 the system has picked a free one.
int BadNetwork::GetPort() const {
  sockaddr_in address = {};
  socklen_t size = sizeof address;
  getsockname(front_, reinterpret_cast<sockaddr*>(&address), &size);
  return ntohs(address.sin_port);
}

void BadNetwork::Work() {
  while (true) {
    std::vector<pollfd> sockets = {{stop_, POLLIN, 0}, {front_, POLLIN, 0}};
    for (const auto& [client, socket] : clients_) sockets.push_back({socket, POLLIN, 0});
    const int64_t now = Clock::GetSteadyMilliseconds();
    // -1 lets `poll` wait without limit; an overdue datagram gives 0, so that it doesn't wait at
    // all.
    const int64_t next =
        under_way_.empty() ? -1 : std::max<int64_t>(under_way_.begin()->first - now, 0);
    poll(sockets.data(), sockets.size(), static_cast<int>(next));
    // Whatever is still under way is discarded.
    if (sockets[0].revents != 0) return;
    for (const pollfd& socket : sockets) {
      if (socket.revents != 0) Receive(socket.fd);
    }
    while (!under_way_.empty() && under_way_.begin()->first <= Clock::GetSteadyMilliseconds()) {
      const auto arriving = under_way_.extract(under_way_.begin());
      const Datagram& datagram = arriving.mapped();
      sendto(datagram.From, datagram.Content.data(), datagram.Content.size(), 0,
             reinterpret_cast<const sockaddr*>(&datagram.To), sizeof datagram.To);
    }
  }
}

void BadNetwork::Receive(int socket) {
  std::array<uint8_t, 65536> buffer;
  sockaddr_in sender = {};
  socklen_t size = sizeof sender;
  ssize_t count = 0;
  // The sockets don't block, so a negative count ends the loop once nothing is left. A count of 0
  // is an empty datagram, which is forwarded, too.
  while ((count = recvfrom(socket, buffer.data(), buffer.size(), 0,
                           reinterpret_cast<sockaddr*>(&sender), &size)) >= 0) {
    Datagram datagram{front_, sender, {buffer.begin(), buffer.begin() + count}};
    if (socket == front_) {
      // -1 marks a client that has just been added and has no socket yet.
      int& way = clients_.try_emplace({sender.sin_addr.s_addr, sender.sin_port}, -1).first->second;
      if (way < 0) {
        way = ::socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
        clients_by_socket_[way] = sender;
      }
      datagram.From = way;
      datagram.To = server_;
    } else {
      datagram.To = clients_by_socket_[socket];
    }
    Delay(std::move(datagram));
  }
}

void BadNetwork::Delay(Datagram datagram) {
  const auto get_random = [&](int below) { return static_cast<int>(random_() % below); };
  const bool is_lost = get_random(100) < disturbance_.LossPercent;
  // With a delay of 100 and a jitter of 20, the random part is 0 to 40, so the result is 80 to
  // 120. Drawn for lost datagrams as well, so that the loss setting doesn't shift the random
  // sequence.
  const int delay =
      disturbance_.DelayMs - disturbance_.JitterMs + get_random(2 * disturbance_.JitterMs + 1);
  if (is_lost) return;
  under_way_.emplace(Clock::GetSteadyMilliseconds() + std::max(delay, 0), std::move(datagram));
}

}  // namespace Pellix::inline Platform
