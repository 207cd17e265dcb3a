/*
 * Measures a round trip by sending one datagram and comparing the kernel's arrival stamp of its
 * answer with the time of sending. `IsDone` drives the work: it waits for the lookup, calls `Send`
 * once there is an address, and then tries `Receive` until `time_` is no longer negative. No step
 * blocks, so a caller has to keep calling it. The other end answers through `TryAnswer`.
 */
#include "platform/realtime/echo.h"

#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>
#include <ctime>

namespace Pellix::inline Platform {

namespace {

constexpr int kDefaultPort = 5055;

// Sixteen bytes without padding, so `sizeof` and a comparison of raw bytes fit the datagram
// exactly. `SentAt` comes back unchanged and ties an answer to its request.
struct EchoDatagram {
  char Mark[8] = {'\xff', '\xff', 'e', 'c', 'h', 'o', '?', '\n'};
  int64_t SentAt = 0;
};

/// Microseconds, by the clock of the kernel's time stamps for received packets.
int64_t GetNetworkTime() {
  timespec now = {};
  clock_gettime(CLOCK_REALTIME, &now);
  return int64_t{now.tv_sec} * 1'000'000 + now.tv_nsec / 1000;
}

HostLookup LookUp(const std::string& address) {
  const auto [host, port] = SplitAddress(address, kDefaultPort);
  return {host, port};
}

}  // namespace

bool Echo::TryAnswer(uint8_t* bytes, size_t size) {
  constexpr EchoDatagram kRequest;
  if (size != sizeof kRequest || std::memcmp(bytes, kRequest.Mark, sizeof kRequest.Mark) != 0) {
    return false;
  }
  *std::find(bytes, bytes + sizeof kRequest.Mark, '?') = '!';
  return true;
}

// A numeric address needs no lookup, so this first call of `IsDone` already sends the request.
Echo::Echo(const std::string& host) : start_(GetNetworkTime()), lookup_(LookUp(host)) { IsDone(); }

Echo::~Echo() {
  if (socket_ >= 0) close(socket_);
}

bool Echo::IsDone() {
  if (time_ >= 0) return true;
  if (socket_ < 0) {
    if (const auto address = lookup_.GetAddress()) Send(*address);
  }
  if (socket_ >= 0) Receive();
  // The second counts from construction, so a slow lookup uses it up too.
  const int64_t elapsed = GetNetworkTime() - start_;
  // If the clock is set back, the echo must still finish.
  if (time_ < 0 && (elapsed >= 1'000'000 || elapsed < 0)) time_ = LOST_MS;
  return time_ >= 0;
}

int Echo::GetTimeMs() { return IsDone() ? time_ : 0; }

void Echo::Send(const sockaddr_in& address) {
  socket_ = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  if (socket_ < 0) return;
  const int yes = 1;
  setsockopt(socket_, SOL_SOCKET, SO_TIMESTAMPNS, &yes, sizeof yes);
  // Connected, so that nobody else can answer.
  connect(socket_, reinterpret_cast<const sockaddr*>(&address), sizeof address);
  const EchoDatagram request{.SentAt = sent_at_ = GetNetworkTime()};
  send(socket_, &request, sizeof request, 0);
}

void Echo::Receive() {
  EchoDatagram answer;
  iovec part = {.iov_base = &answer, .iov_len = sizeof answer};
  alignas(cmsghdr) char control[CMSG_SPACE(sizeof(timespec))];
  msghdr message = {};
  message.msg_iov = &part;
  message.msg_iovlen = 1;
  message.msg_control = control;
  message.msg_controllen = sizeof control;
  if (recvmsg(socket_, &message, 0) != sizeof answer || answer.SentAt != sent_at_) return;
  int64_t received_at = GetNetworkTime();
  const cmsghdr* header = CMSG_FIRSTHDR(&message);
  if (header && header->cmsg_level == SOL_SOCKET && header->cmsg_type == SCM_TIMESTAMPNS) {
    timespec stamp = {};
    std::memcpy(&stamp, CMSG_DATA(header), sizeof stamp);
    received_at = int64_t{stamp.tv_sec} * 1'000'000 + stamp.tv_nsec / 1000;
  }
  // Adding 500 rounds to the nearest millisecond: 1499 µs give 1, 1500 give 2. The clamp keeps a
  // negative difference from looking like an unfinished measurement.
  const int64_t time = (received_at - sent_at_ + 500) / 1000;
  time_ = static_cast<int>(std::clamp<int64_t>(time, 0, LOST_MS));
}

}  // namespace Pellix::inline Platform
