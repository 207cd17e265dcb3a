/*
 * Carries framed messages over non-blocking TCP sockets, for a server with a listener or for a
 * client with one connection, and reports what happens through `Poll`. Readiness reported by epoll
 * puts a connection into `unread_`, where it stays while reading it yields messages. Openings and
 * endings go through `events_`, which must be empty before `Poll` hands out further messages.
 * Sending only appends to a connection's `Out`; `Flush`, which `Poll` also calls, passes that on
 * to the socket. `End` marks a connection as finished, but only `Poll` removes it from `lines_`.
 */
#include "platform/realtime/stream_host.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/epoll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstring>
#include <utility>

#include "platform/realtime/allowance.h"
#include "platform/realtime/strangers.h"
#include "platform/system/clock.h"

namespace Pellix::inline Platform {

namespace {

// These numbers travel in each frame, so both sides must agree on their order. TCP delivers both
// message kinds alike; the kind only lets the receiver fill in `IsReliable`.
enum class FrameKind : uint8_t { Reliable, Unreliable, Ping, Pong, Farewell };
constexpr size_t kLengthBytes = 4;
constexpr size_t kHeaderBytes = kLengthBytes + 1;
constexpr int64_t kPingInterval = 1000;

uint32_t ReadLength(const uint8_t* bytes) {
  // The last byte is cast first because 128 or more, shifted by 24 as an `int`, would reach the
  // sign bit. Example: the bytes 5, 1, 0, 0 give 5 + 256 = 261.
  return bytes[0] | bytes[1] << 8 | bytes[2] << 16 | static_cast<uint32_t>(bytes[3]) << 24;
}

}  // namespace

/// Sent as the length of the rest (4 bytes, the lowest first), the kind (1 byte), and the content.
struct StreamHost::Frame {
  FrameKind Kind;
  ByteView Bytes;
};

// Owns its socket and buffers both directions. The socket stays open until the destructor runs, so
// its number, which is the key in `lines_`, can't be given to another connection while the entry
// exists.
class StreamHost::Line final : public RealtimeLine {
 public:
  explicit Line(int socket) : Socket(socket) {}
  Line(const Line&) = delete;
  Line& operator=(const Line&) = delete;
  ~Line() override { close(Socket); }

  void Send(ByteView message, bool is_reliable) override {
    if (!IsOpen || IsClosing) return;
    Write(is_reliable ? FrameKind::Reliable : FrameKind::Unreliable, message);
  }
  void Close() override {
    // The exchange makes a second call do nothing. Nothing else is written once `IsClosing` is
    // set, so the farewell is the last frame. The socket stays open until the peer closes its side
    // or the time-out passes.
    if (!std::exchange(IsClosing, true)) Write(FrameKind::Farewell, {});
  }
  int GetRoundTripMs() const override { return RoundTripMs; }
  std::string GetAddress() const override {
    sockaddr_in address = {};
    socklen_t size = sizeof address;
    getpeername(Socket, reinterpret_cast<sockaddr*>(&address), &size);
    char text[INET_ADDRSTRLEN] = "";
    inet_ntop(AF_INET, &address.sin_addr, text, sizeof text);
    return text + (":" + std::to_string(ntohs(address.sin_port)));
  }

  void Write(FrameKind kind, ByteView bytes) {
    // The length counts the kind byte but not itself: a message of 3 bytes gets the length 4 and
    // takes 8 bytes in all.
    const auto length = static_cast<uint32_t>(bytes.size() + 1);
    for (int shift = 0; shift < 32; shift += 8) {
      Out.push_back(static_cast<uint8_t>(length >> shift));
    }
    Out.push_back(static_cast<uint8_t>(kind));
    Out.insert(Out.end(), bytes.begin(), bytes.end());
  }
  /// Adds the number of sent bytes to `count`. False if the connection is broken.
  bool SendWaiting(int64_t& count) {
    while (!Out.empty()) {
      // MSG_NOSIGNAL turns a broken connection into an error here instead of a SIGPIPE, which by
      // default ends the process. A full socket buffer is no failure: the rest stays in `Out` for
      // the next `Flush`.
      const ssize_t sent = send(Socket, Out.data(), Out.size(), MSG_NOSIGNAL);
      if (sent < 0) return errno == EAGAIN || errno == EINTR || errno == EINPROGRESS;
      count += sent;
      Out.erase(Out.begin(), Out.begin() + sent);
    }
    return true;
  }

  const int Socket;
  bool IsOpen = false;
  bool HasEnded = false;
  Bytes In;
  /// How many bytes at the start of `In` have already been read.
  size_t Read = 0;
  Bytes Out;
  int RoundTripMs = 0;
  int64_t LastReceived = Clock::GetSteadyMilliseconds();
  /// Limits pings and their answers. One of each is due every second, but networks deliver in
  /// bursts.
  Allowance SignsOfLife{4, 200};
};

StreamHost::StreamHost(const RealtimeOptions& options)
    : options_(options), epoll_(epoll_create1(EPOLL_CLOEXEC)) {
  if (epoll_ < 0) throw NetworkError("Cannot wait for sockets");
}

StreamHost::StreamHost(const std::string& address, int port, const RealtimeOptions& options)
    : StreamHost(options) {
  sockaddr_in own = {};
  own.sin_family = AF_INET;
  own.sin_port = htons(static_cast<uint16_t>(port));
  listener_ = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  const int yes = 1;
  setsockopt(listener_, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  if (inet_pton(AF_INET, address.c_str(), &own.sin_addr) != 1 ||
      bind(listener_, reinterpret_cast<sockaddr*>(&own), sizeof own) != 0 ||
      listen(listener_, SOMAXCONN) != 0) {
    // The delegated constructor has finished, so the destructor still runs after this exception
    // and closes the descriptors.
    throw NetworkError("Cannot listen on " + address + ":" + std::to_string(port) + ": " +
                       std::strerror(errno));
  }
  // Without EPOLLET, epoll reports the listener again while clients are waiting, so `Accept` may
  // stop before it has taken them all.
  epoll_event wanted = {};
  wanted.events = EPOLLIN;
  wanted.data.fd = listener_;
  epoll_ctl(epoll_, EPOLL_CTL_ADD, listener_, &wanted);
}

StreamHost::StreamHost(const std::string& server, const RealtimeOptions& options)
    : StreamHost(options) {
  const auto [name, port] = SplitAddress(server);
  lookup_.emplace(name, port);
}

StreamHost::~StreamHost() {
  for (const auto& [socket, line] : lines_) {
    line->Close();
    line->SendWaiting(bytes_out_);
  }
  if (listener_ >= 0) close(listener_);
  if (epoll_ >= 0) close(epoll_);
}

StreamHost::Line& StreamHost::AddLine(int socket) {
  const int yes = 1;
  setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
  epoll_event wanted = {};
  // Edge-triggered: data that has been reported once isn't reported again just because it is still
  // unread, so `unread_` has to remember the connection. EPOLLOUT also tells when an attempt to
  // connect has succeeded.
  wanted.events = EPOLLIN | EPOLLOUT | EPOLLRDHUP | EPOLLET;
  wanted.data.fd = socket;
  epoll_ctl(epoll_, EPOLL_CTL_ADD, socket, &wanted);
  return *lines_.emplace(socket, std::make_unique<Line>(socket)).first->second;
}

void StreamHost::Accept() {
  // Existing connections get their turn before further ones are accepted.
  constexpr int kMaxAtOnce = 64;
  for (int i = 0; i < kMaxAtOnce; i++) {
    sockaddr_in client = {};
    socklen_t size = sizeof client;
    const int socket = accept4(listener_, reinterpret_cast<sockaddr*>(&client), &size,
                               SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (socket < 0) return;
    Line& line = AddLine(socket);
    line.IsOpen = true;
    line.Host = client.sin_addr.s_addr;
    line.Number = ++last_number_;
    // Queued before the limits are checked, so that even a newcomer that is itself dropped reports
    // `Opened` before `Lost`.
    events_.push_back({.Kind = RealtimeEventKind::Opened, .Connection = &line});
    const auto get_line = [](const auto& entry) -> RealtimeLine& { return *entry.second; };
    if (auto* surplus = FindSurplusStranger(lines_, get_line, line, options_)) {
      End(static_cast<Line&>(*surplus), RealtimeEventKind::Lost);
    }
  }
}

void StreamHost::BeginToConnect() {
  const auto server = std::exchange(lookup_, std::nullopt)->GetAddress();
  // Created even if the lookup found no address, because the event `Lost` needs a connection to
  // refer to. For a non-blocking socket, EINPROGRESS is the usual result of `connect`;
  // `OnSocketReady` notices the outcome.
  Line& line = AddLine(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
  if (!server ||
      (connect(line.Socket, reinterpret_cast<const sockaddr*>(&*server), sizeof *server) != 0 &&
       errno != EINPROGRESS)) {
    End(line, RealtimeEventKind::Lost);
  }
}

// Leaves the line in `lines_`, so that `Flush` and `CheckTimes` can call this while they iterate
// over it.
void StreamHost::End(Line& line, RealtimeEventKind kind) {
  if (std::exchange(line.HasEnded, true)) return;
  line.IsOpen = false;
  line.Host = 0;
  epoll_ctl(epoll_, EPOLL_CTL_DEL, line.Socket, nullptr);
  // A line can be queued more than once, and each of these pointers must be gone before `Poll`
  // destroys it.
  std::erase(unread_, &line);
  events_.push_back({.Kind = kind, .Connection = &line});
}

void StreamHost::OnSocketReady(int socket, uint32_t events) {
  const auto found = lines_.find(socket);
  // `Accept` may have ended this line earlier in the same batch of epoll events.
  if (found == lines_.end() || found->second->HasEnded) return;
  Line& line = *found->second;
  if (!line.IsOpen && (events & EPOLLOUT) != 0 && (events & (EPOLLERR | EPOLLHUP)) == 0) {
    line.IsOpen = true;
    line.LastReceived = Clock::GetSteadyMilliseconds();
    events_.push_back({.Kind = RealtimeEventKind::Opened, .Connection = &line});
  }
  // Connections that are closing are not read any more, so that they can't keep this side busy.
  if (line.IsClosing && (events & (EPOLLERR | EPOLLHUP | EPOLLRDHUP)) != 0) {
    End(line, RealtimeEventKind::Closed);
  } else if ((events & EPOLLIN) != 0) {
    // Comes before the error case so that data sent before the peer closed is still read. A
    // farewell among it makes the end `Closed` rather than `Lost`.
    unread_.push_back(&line);
  } else if ((events & (EPOLLERR | EPOLLHUP)) != 0) {
    End(line, RealtimeEventKind::Lost);
  }
}

void StreamHost::CheckTimes() {
  const int64_t now = Clock::GetSteadyMilliseconds();
  if (now < next_check_) return;
  next_check_ = now + kPingInterval;
  for (const auto& [socket, line] : lines_) {
    if (line->HasEnded) continue;
    if (now - line->LastReceived >
        (line->IsOpen ? options_.TimeoutMs : options_.ConnectTimeoutMs)) {
      // A closing line isn't read, so its `LastReceived` stands still and this ends it even if the
      // peer never closes.
      End(*line, line->IsClosing ? RealtimeEventKind::Closed : RealtimeEventKind::Lost);
    } else if (line->IsOpen && !line->IsClosing) {
      std::array<uint8_t, sizeof now> time;
      // The peer returns these bytes unchanged, so only this side's clock and byte order matter.
      std::memcpy(time.data(), &now, sizeof now);
      line->Write(FrameKind::Ping, time);
    }
  }
  Flush();
}

bool StreamHost::Receive(Line& line) {
  // Erased only now, since the last returned frame pointed into this buffer.
  line.In.erase(line.In.begin(), line.In.begin() + static_cast<ptrdiff_t>(line.Read));
  line.Read = 0;
  std::array<uint8_t, 16384> bytes;
  const ssize_t count = recv(line.Socket, bytes.data(), bytes.size(), 0);
  if (count < 0 && (errno == EAGAIN || errno == EINTR)) return false;
  if (count <= 0) {
    End(line, RealtimeEventKind::Lost);
    return false;
  }
  bytes_in_ += count;
  line.LastReceived = Clock::GetSteadyMilliseconds();
  line.In.insert(line.In.end(), bytes.begin(), bytes.begin() + count);
  return true;
}

std::optional<StreamHost::Frame> StreamHost::TakeFrame(Line& line) {
  const ByteView rest = ByteView(line.In).subspan(line.Read);
  if (rest.size() < kLengthBytes) return std::nullopt;
  const size_t length = ReadLength(rest.data());
  // Checked before the rest has arrived, so that an excessive length isn't buffered first. The 1
  // is for the kind byte, which even an empty message has.
  if (length == 0 || length > options_.MaxMessageBytes + 1) {
    End(line, RealtimeEventKind::Lost);
    return std::nullopt;
  }
  if (rest.size() < kLengthBytes + length) return std::nullopt;
  line.Read += kLengthBytes + length;
  return Frame{static_cast<FrameKind>(rest[kLengthBytes]), rest.subspan(kHeaderBytes, length - 1)};
}

void StreamHost::OnSignOfLife(Line& line, const Frame& frame) {
  const int64_t now = Clock::GetSteadyMilliseconds();
  int64_t sent_at = 0;
  // Pings don't end `ReadNext`, so without a limit they could block all other connections.
  if (!line.SignsOfLife.TryUse(1, now)) {
    End(line, RealtimeEventKind::Lost);
  } else if (frame.Kind == FrameKind::Ping) {
    line.Write(FrameKind::Pong, frame.Bytes);
  } else if (frame.Bytes.size() == sizeof sent_at) {
    std::memcpy(&sent_at, frame.Bytes.data(), sizeof sent_at);
    line.RoundTripMs = static_cast<int>(std::clamp<int64_t>(now - sent_at, 0, options_.TimeoutMs));
  }
}

bool StreamHost::ReadNext(Line& line, RealtimeEvent& event) {
  while (!line.HasEnded && !line.IsClosing) {
    const std::optional<Frame> frame = TakeFrame(line);
    if (!frame) {
      if (line.HasEnded || !Receive(line)) return false;
    } else if (frame->Kind == FrameKind::Ping || frame->Kind == FrameKind::Pong) {
      OnSignOfLife(line, *frame);
    } else if (frame->Kind == FrameKind::Reliable || frame->Kind == FrameKind::Unreliable) {
      event = {.Kind = RealtimeEventKind::Received,
               .Connection = &line,
               .Message = frame->Bytes,
               .IsReliable = frame->Kind == FrameKind::Reliable};
      return true;
    } else {
      End(line, RealtimeEventKind::Closed);
    }
  }
  return false;
}

bool StreamHost::TakeMessage(RealtimeEvent& event) {
  while (!unread_.empty()) {
    Line* line = unread_.front();
    unread_.pop_front();
    if (!ReadNext(*line, event)) continue;
    // Other connections get their turn before this one's next message.
    unread_.push_back(line);
    return true;
  }
  return false;
}

void StreamHost::CheckSockets() {
  std::array<epoll_event, 64> ready;
  const int count = epoll_wait(epoll_, ready.data(), ready.size(), 0);
  for (int i = 0; i < count; i++) {
    if (ready[i].data.fd == listener_) {
      Accept();
    } else {
      OnSocketReady(ready[i].data.fd, ready[i].events);
    }
  }
}

bool StreamHost::Poll(RealtimeEvent& event) {
  ended_.clear();
  if (lookup_ && lookup_->IsDone()) BeginToConnect();
  Flush();
  // Messages wait while events are queued, so a connection's `Opened` is handed out before its
  // first message.
  if (events_.empty() && TakeMessage(event)) return true;
  if (events_.empty()) CheckSockets();
  if (events_.empty() && TakeMessage(event)) return true;
  // Checked last: data that arrived while this process was suspended is a sign of life, too.
  if (events_.empty()) CheckTimes();
  if (events_.empty()) return false;
  event = events_.front();
  events_.pop_front();
  if (event.Kind == RealtimeEventKind::Closed || event.Kind == RealtimeEventKind::Lost) {
    const auto line = lines_.find(static_cast<Line*>(event.Connection)->Socket);
    // Moving the pointer keeps `event.Connection` valid for the caller until the next call clears
    // `ended_`. No later event can refer to this line, since `End` queues its event once and takes
    // the line out of `unread_`.
    ended_.push_back(std::move(line->second));
    lines_.erase(line);
  }
  return true;
}

void StreamHost::Flush() {
  // Also ends connections whose peer doesn't read: the unsent data must not fill the memory.
  for (const auto& [socket, line] : lines_) {
    if (line->HasEnded || !line->IsOpen) continue;
    if (!line->SendWaiting(bytes_out_) || line->Out.size() > options_.MaxWaitingBytes) {
      End(*line, line->IsClosing ? RealtimeEventKind::Closed : RealtimeEventKind::Lost);
    }
  }
}

int StreamHost::GetPort() const {
  sockaddr_in address = {};
  socklen_t size = sizeof address;
  // Also tells which port the system chose if 0 was asked for. Without a listener the call fails,
  // and the result is 0.
  getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
  return ntohs(address.sin_port);
}

}  // namespace Pellix::inline Platform
