#include "platform/realtime/datagram_host.h"

#include <arpa/inet.h>
#include <enet/enet.h>
#include <fcntl.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <ctime>
#include <functional>
#include <span>
#include <utility>

#include "platform/realtime/echo.h"
#include "platform/realtime/strangers.h"

namespace Pellix::inline Platform {

namespace {

/// Two channels, so that lost reliable messages don't delay unreliable ones.
enum Channel : uint8_t { kReliable, kUnreliable, kChannelCount };

/// Sent by `Close` and the destructor; ENet reports a time-out with 0.
constexpr uint32_t kFarewell = 1;

/// Sets ENet's time from a steady clock that includes sleep. Must be called before ENet reads its
/// time: otherwise, changing the machine's date would break all connections.
void KeepTimeSteady() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  enet_time_set(static_cast<uint32_t>(time.tv_sec * 1000 + time.tv_nsec / 1'000'000));
}

/// Compares times of a clock that wraps after 49 days.
bool IsBefore(uint32_t time, uint32_t other) { return static_cast<int32_t>(time - other) < 0; }
uint32_t GetLater(uint32_t time, uint32_t other) { return IsBefore(time, other) ? other : time; }

/// Usually the shortest wait before a message is resent, in milliseconds.
constexpr uint32_t kLeastPatience = 100;

/// ENet doubles the wait before each further attempt, which also delays all later messages: on a
/// connection that loses every tenth datagram, they would arrive seconds late. There is no setting
/// for that, so this changes ENet's own records; if a later version ignored them, a test with a
/// `BadNetwork` would fail. Returns how often the most repeated unacknowledged message was sent.
///
/// Waiting for an acknowledgement before resending costs a whole round trip. A connection that has
/// lost a message will probably lose more, so for a while messages are soon sent a second time.
/// `last_loss`: when the connection last seemed to lose a message; updated here. `waking`: see
/// `SleepWatch::GetWakingTime`. `heard`: when anything last arrived. `most_patience`: limits how
/// much silence lengthens the wait, so that there are enough attempts until the time-out.
int RepeatSteadily(ENetPeer& peer, uint32_t now, std::optional<uint32_t> waking, uint32_t heard,
                   uint32_t most_patience, std::optional<uint32_t>& last_loss) {
  constexpr uint32_t kSoon = 50;
  constexpr uint32_t kWaryTime = 30'000;
  // More unacknowledged bytes than this mean heavy traffic or a queue, which resending worsens.
  constexpr uint32_t kLittle = 1000;
  // Silence may also mean a long queue, so the longer it lasts, the less often messages are resent.
  // Once anything arrives, the usual wait applies again.
  const uint32_t silence = now - heard;
  const uint32_t usual_patience = std::max({peer.roundTripTime + 4 * peer.roundTripTimeVariance,
                                            kLeastPatience, std::min(silence / 2, most_patience)});
  // After a sleep it must soon become clear whether the peer is still there, and the measured round
  // trip may include the sleep.
  constexpr uint32_t kWakingPatience = 250;
  const bool is_waking = waking && IsBefore(heard, *waking);
  const uint32_t patience = is_waking ? kWakingPatience : usual_patience;
  const bool is_wary =
      last_loss && now - *last_loss < kWaryTime && peer.reliableDataInTransit <= kLittle;
  int attempts = 0;
  ENetList& unanswered = peer.sentReliableCommands;
  for (auto* entry = enet_list_begin(&unanswered); entry != enet_list_end(&unanswered);
       entry = enet_list_next(entry)) {
    auto& command = *reinterpret_cast<ENetOutgoingCommand*>(entry);
    command.roundTripTimeout = is_wary && command.sendAttempts == 1 ? kSoon : patience;
    attempts = std::max<int>(attempts, command.sendAttempts);
  }
  // While messages are resent early, a second attempt doesn't prove a loss. The last of these
  // messages are acknowledged soon after `kWaryTime`.
  const bool can_tell = !last_loss || now - *last_loss > kWaryTime + 2 * patience;
  if (attempts > 1 && can_tell) last_loss = now;
  peer.nextTimeout = now;
  return attempts;
}

/// Whether the peer has asked to connect, but not yet acknowledged our answer.
bool IsHalfOpen(const ENetPeer& peer) {
  return peer.state == ENET_PEER_STATE_ACKNOWLEDGING_CONNECT;
}

}  // namespace

class DatagramHost::Line final : public RealtimeLine {
 public:
  void Send(ByteView message, bool is_reliable) override {
    if (!Peer || Peer->state != ENET_PEER_STATE_CONNECTED) return;
    ENetPacket* packet = enet_packet_create(message.data(), message.size(),
                                            is_reliable ? ENET_PACKET_FLAG_RELIABLE : 0);
    // ENet applies the limit for received messages to sent ones, too.
    const size_t taken = std::exchange(Peer->host->maximumPacketSize, message.size());
    if (packet && enet_peer_send(Peer, is_reliable ? kReliable : kUnreliable, packet) != 0) {
      enet_packet_destroy(packet);
    }
    Peer->host->maximumPacketSize = taken;
  }
  void Close() override {
    IsClosing = true;
    if (Peer) enet_peer_disconnect_later(Peer, kFarewell);
  }
  int GetRoundTripMs() const override { return Peer ? static_cast<int>(Peer->roundTripTime) : 0; }
  std::string GetAddress() const override {
    if (!Peer) return "";
    char text[INET_ADDRSTRLEN] = "";
    inet_ntop(AF_INET, &Peer->address.host, text, sizeof text);
    return text + (":" + std::to_string(Peer->address.port));
  }

  ENetPeer* Peer = nullptr;
  /// When the connection was begun, established, or last received anything. ENet only records when
  /// the last acknowledgement arrived; after an outage, the next one can take seconds.
  uint32_t Heard = 0;
  /// ENet's count of received bytes at the last check.
  uint32_t BytesIn = 0;
  /// When the connection last seemed to lose a message.
  std::optional<uint32_t> LastLoss;
};

void DatagramHost::Closer::operator()(ENetHost* host) const { enet_host_destroy(host); }
void DatagramHost::Closer::operator()(ENetPacket* packet) const { enet_packet_destroy(packet); }

DatagramHost::DatagramHost(const std::string& address, int port, const RealtimeOptions& options)
    : options_(options) {
  sockaddr_in own = {};
  if (inet_pton(AF_INET, address.c_str(), &own.sin_addr) != 1) {
    throw NetworkError("Cannot listen on " + address);
  }
  own.sin_port = htons(static_cast<uint16_t>(port));
  // The extra slots are for clients that are still connecting. Requests may have a spoofed address,
  // so they must not replace an established connection.
  Open(&own, options.MaxConnections + options.MaxConnections / 4 + 1);
  host_->intercept = Intercept;
  // For `Intercept`; ENet leaves this pointer to the application.
  host_->peers[0].data = this;
}

DatagramHost::DatagramHost(const std::string& server, const RealtimeOptions& options)
    : options_(options) {
  const auto [name, port] = SplitAddress(server);
  lookup_.emplace(name, port);
  Open(nullptr, 1);
}

DatagramHost::~DatagramHost() {
  // Otherwise, pending disconnects by `Close` might never be sent.
  Flush();
  for (const Line& line : lines_) {
    if (line.Peer) enet_peer_disconnect_now(line.Peer, kFarewell);
  }
}

void DatagramHost::Open(const sockaddr_in* address, size_t max_connections) {
  static const bool is_ready = enet_initialize() == 0;
  ENetAddress own = {};
  if (address) own = {.host = address->sin_addr.s_addr, .port = ntohs(address->sin_port)};
  if (is_ready) {
    host_.reset(enet_host_create(address ? &own : nullptr, max_connections, kChannelCount, 0, 0));
  }
  if (!host_) {
    throw NetworkError("Cannot use port " + std::to_string(own.port) + ": " + std::strerror(errno));
  }
  // Otherwise, child processes would keep the port in use.
  fcntl(host_->socket, F_SETFD, FD_CLOEXEC);
  host_->maximumPacketSize = options_.MaxMessageBytes;
  host_->maximumWaitingData = std::max<size_t>(1 << 20, options_.MaxMessageBytes);
  lines_ = std::vector<Line>(max_connections);
  KeepTimeSteady();
  next_check_ = enet_time_get();
}

void DatagramHost::BeginToConnect(const sockaddr_in& server) {
  const ENetAddress address = {.host = server.sin_addr.s_addr, .port = ntohs(server.sin_port)};
  ENetPeer* peer = enet_host_connect(host_.get(), &address, kChannelCount, 0);
  lines_[0].Peer = peer;
  lines_[0].Heard = enet_time_get();
}

void DatagramHost::Drop(Line& line) {
  enet_peer_reset(std::exchange(line.Peer, nullptr));
  line.Host = 0;
}

DatagramHost::Line* DatagramHost::CheckLines() {
  constexpr uint32_t kInterval = 50;
  // Requests to connect may have a spoofed address, which must not be flooded with answers.
  constexpr int kMaxAnswers = 20;
  // Milliseconds that a peer has to answer after this machine slept longer than the time-out. Few,
  // since a peer that stayed awake has already dropped the connection.
  constexpr int kLastChance = 3000;
  const uint32_t now = enet_time_get();
  sleep_.OnTurn(now);
  const std::optional<uint32_t> waking = sleep_.GetWakingTime();
  // Packets read in the first frames after a sleep may have arrived before it, so they don't prove
  // that the peer is still there.
  constexpr uint32_t kBacklogTime = 500;
  const bool is_fresh = !waking || now - *waking > kBacklogTime;
  if (IsBefore(now, next_check_)) return nullptr;
  for (size_t i = 0; i < lines_.size(); i++) {
    Line& line = lines_[i];
    const uint32_t bytes = host_->peers[i].incomingDataTotal;
    // ENet sets the total back to 0 each second.
    const bool has_spoken = std::exchange(line.BytesIn, bytes) != bytes && bytes != 0;
    if (has_spoken && is_fresh) line.Heard = now;
    // Until a peer first acknowledges a message, `Heard` may be from the slot's previous client.
    const bool is_known = host_->peers[i].lastReceiveTime != 0;
    const int attempts =
        RepeatSteadily(host_->peers[i], now, waking, is_known ? line.Heard : now,
                       options_.TimeoutMs / (options_.SendAttempts + 1), line.LastLoss);
    if (IsHalfOpen(host_->peers[i]) && attempts >= kMaxAnswers) enet_peer_reset(&host_->peers[i]);
    const ENetPeer* peer = line.Peer;
    if (!peer || peer->state == ENET_PEER_STATE_DISCONNECTED) continue;
    uint32_t last = line.Heard;
    const bool is_connecting = peer->state == ENET_PEER_STATE_CONNECTING;
    const int limit = is_connecting ? options_.ConnectTimeoutMs : options_.TimeoutMs;
    if (waking) last = GetLater(last, *waking - std::max(limit - kLastChance, 0));
    const bool is_silent = IsBefore(last, now) && now - last > static_cast<uint32_t>(limit) &&
                           (is_connecting || attempts >= options_.SendAttempts);
    // Otherwise, a message that the peer never acknowledges would be resent for ever while others
    // get through.
    const bool is_refusing =
        !is_connecting && attempts > options_.TimeoutMs / static_cast<int>(kLeastPatience);
    if (is_silent || is_refusing) return &line;
  }
  next_check_ = now + kInterval;
  return nullptr;
}

int DatagramHost::Intercept(ENetHost* host, ENetEvent*) {
  if (!Echo::TryAnswer(host->receivedData, host->receivedDataLength)) {
    static_cast<DatagramHost*>(host->peers[0].data)->LimitHalfOpenConnections();
    return 0;
  }
  ENetBuffer answer = {.data = host->receivedData, .dataLength = host->receivedDataLength};
  enet_socket_send(host->socket, &host->receivedAddress, &answer, 1);
  return 1;
}

// ENet would reserve a slot for half a minute for any request to connect, even from a spoofed
// address that never answers.
void DatagramHost::LimitHalfOpenConnections() {
  struct ConnectRequest {
    ENetProtocolHeader Header;
    ENetProtocolConnect Connect;
  } ENET_PACKED request;
  if (host_->receivedDataLength < sizeof request) return;
  std::memcpy(&request, host_->receivedData, sizeof request);
  constexpr int kNoPeerYet = ENET_PROTOCOL_MAXIMUM_PEER_ID;
  if ((ntohs(request.Header.peerID) & kNoPeerYet) != kNoPeerYet) return;

  const std::span peers(host_->peers, host_->peerCount);
  const ENetAddress& sender = host_->receivedAddress;
  size_t from_same_host = 0;
  bool is_full = true;
  for (const ENetPeer& peer : peers) {
    if (peer.state == ENET_PEER_STATE_DISCONNECTED) is_full = false;
    if (!IsHalfOpen(peer) || peer.address.host != sender.host) continue;
    // The client has only repeated its request.
    if (peer.address.port == sender.port && peer.connectID == request.Connect.connectID) return;
    from_same_host++;
  }
  // The limit is high, so that honest clients behind the same address have time to answer.
  const bool are_too_many = from_same_host >= std::max(options_.MaxStrangers, peers.size() / 2);
  if (!is_full && !are_too_many) return;
  // Round-robin, so that each client has some time to answer before it is dropped.
  for (size_t i = 0; i < peers.size(); i++) {
    ENetPeer& peer = peers[next_half_open_++ % peers.size()];
    if (!IsHalfOpen(peer) || (are_too_many && peer.address.host != sender.host)) continue;
    enet_peer_reset(&peer);
    return;
  }
}

void DatagramHost::OnConnected(Line& line, ENetPeer* peer) {
  line.Peer = peer;
  line.Heard = enet_time_get();
  line.LastLoss.reset();
  line.Host = peer->address.host;
  line.Number = ++last_number_;
  line.IsClosing = line.IsTrusted = false;
  // Doubled, so that `CheckLines` usually decides about time-outs: ENet would decide before reading
  // packets that arrived while this process was suspended.
  enet_peer_timeout(peer, 0, 2 * options_.TimeoutMs, 2 * options_.TimeoutMs);
  // Otherwise, ENet would drop some unreliable messages when the latency rises.
  enet_peer_throttle_configure(peer, ENET_PEER_PACKET_THROTTLE_INTERVAL,
                               ENET_PEER_PACKET_THROTTLE_SCALE, 0);
  displaced_ = static_cast<Line*>(FindSurplusStranger(lines_, std::identity(), line, options_));
}

bool DatagramHost::Poll(RealtimeEvent& event) {
  using enum RealtimeEventKind;
  const auto report = [&](RealtimeEventKind kind, Line& line) {
    event = {.Kind = kind, .Connection = &line};
    return true;
  };
  KeepTimeSteady();
  packet_.reset();
  // Dropped only now, since it may be the connection that the last event was about.
  if (Line* displaced = std::exchange(displaced_, nullptr)) {
    enet_peer_disconnect_now(displaced->Peer, 0);
    Drop(*displaced);
    return report(Lost, *displaced);
  }
  if (lookup_) {
    if (!lookup_->IsDone()) return false;
    const auto server = std::exchange(lookup_, std::nullopt)->GetAddress();
    if (!server) return report(Lost, lines_[0]);
    BeginToConnect(*server);
  }
  ENetEvent received;
  if (enet_host_check_events(host_.get(), &received) <= 0) {
    // Right after its packets were handed out, reading the socket again would rarely find more.
    // Errors are ignored: a single datagram that can't be sent causes one, and a lost connection
    // times out.
    if (std::exchange(has_served_, false) || enet_host_service(host_.get(), &received, 0) <= 0) {
      // Checked after reading, since the socket may have held signs of life.
      Line* lost = CheckLines();
      if (!lost) return false;
      Drop(*lost);
      return report(Lost, *lost);
    }
    has_served_ = true;
  }
  Line& line = lines_[received.peer - host_->peers];
  switch (received.type) {
    case ENET_EVENT_TYPE_CONNECT:
      OnConnected(line, received.peer);
      return report(Opened, line);
    case ENET_EVENT_TYPE_RECEIVE:
      packet_.reset(received.packet);
      event = {.Kind = Received,
               .Connection = &line,
               .Message = {packet_->data, packet_->dataLength},
               .IsReliable = received.channelID == kReliable};
      return true;
    default:
      line.Peer = nullptr;
      line.Host = 0;
      return report(received.data == kFarewell || line.IsClosing ? Closed : Lost, line);
  }
}

void DatagramHost::Flush() {
  KeepTimeSteady();
  enet_host_flush(host_.get());
}
int DatagramHost::GetPort() const {
  ENetAddress address = {};
  enet_socket_get_address(host_->socket, &address);
  return address.port;
}
int64_t DatagramHost::GetBytesIn() const { return host_->totalReceivedData; }
int64_t DatagramHost::GetBytesOut() const { return host_->totalSentData; }
int DatagramHost::GetSocket() const { return host_->socket; }

}  // namespace Pellix::inline Platform
