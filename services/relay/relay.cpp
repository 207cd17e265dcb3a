#include "services/relay/relay.h"

#include "platform/realtime/host_lookup.h"
#include "platform/system/clock.h"
#include "platform/text/format.h"

namespace Vantor {

Relay::Relay(const RelayOptions& options, RelayAuthority& authority) : host_(options.Host) {
  constexpr int kAttempts = 10;
  for (int attempt = 1; !streams_; attempt++) {
    try {
      Listen(options);
    } catch (const NetworkError&) {
      // The port that was free for streams may be somebody's for datagrams.
      if (options.Port != 0 || attempt == kAttempts) throw;
      streams_.reset();
    }
  }

  RoomClient::Regions regions = options.Regions;
  if (regions.empty()) regions.emplace_back(RoomClient::DEFAULT_REGION, GetAddress());
  thread_ = std::thread([this, regions, &authority] { Work(RelayDesk(regions, authority)); });
}

void Relay::Listen(const RelayOptions& options) {
  const RealtimeOptions realtime = {.MaxConnections = 1000, .MaxMessageBytes = 16 << 10};
  const bool is_disturbed = !options.Network.IsNone();
  streams_ = RealtimeHost::Listen(RealtimeProtocol::Tcp, host_, options.Port, realtime);
  const int port = streams_->GetPort();
  datagrams_ =
      RealtimeHost::Listen(RealtimeProtocol::Udp, host_, is_disturbed ? 0 : port, realtime);
  if (is_disturbed) network_.emplace(host_, port, datagrams_->GetPort(), options.Network);
}

Relay::~Relay() {
  is_stopping_ = true;
  thread_.join();
}

std::string Relay::GetAddress() const { return Format("{0}:{1}", host_, streams_->GetPort()); }

std::string Relay::GetServerAddress() const {
  return Format("{0}:{1}", host_, datagrams_->GetPort());
}

void Relay::Work(RelayDesk desk) {
  constexpr int kInterval = 20;
  // However much arrives, the rest of the work has its turn.
  constexpr int kMaxEvents = 1000;
  int64_t next_check = 0;
  bool is_busy = false;
  while (!is_stopping_) {
    RealtimeHost::Wait({datagrams_.get(), streams_.get()}, is_busy ? 0 : kInterval);
    const int64_t now = Clock::GetSteadyMilliseconds();
    is_busy = false;
    for (RealtimeHost* host : {datagrams_.get(), streams_.get()}) {
      RealtimeEvent event;
      int count = 0;
      while (count < kMaxEvents && host->Poll(event)) {
        desk.OnEvent(event, now);
        count++;
      }
      is_busy |= count == kMaxEvents;
    }
    if (now >= next_check) {
      desk.CheckClients(now);
      next_check = now + kInterval;
    }
    // What came by one of them may go by the other.
    datagrams_->Flush();
    streams_->Flush();
  }
}

}  // namespace Vantor
