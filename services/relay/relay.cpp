/*
 * Serves network events and hands them to a RelayDesk on one background thread. The desk is a
 * parameter of Work, so other threads can't reach it and it needs no lock. They pass requests
 * through rooms_to_close_, guarded by mutex_, and the atomic is_stopping_.
 */
#include "services/relay/relay.h"

#include <utility>

#include "platform/system/clock.h"
#include "platform/text/format.h"

namespace Vantor {

// The header declares server_ before regions_ because GetAddress needs its port, and thread_ last
// because Work uses the other members.
Relay::Relay(const RelayOptions& options, RelayAuthority& authority)
    : host_(options.Host),
      server_(options.Host, options.Port,
              {.MaxConnections = 1000, .MaxStrangers = 64, .MaxMessageBytes = 16 << 10},
              options.Network),
      regions_(options.Regions.empty()
                   ? RoomClient::Regions{{RoomClient::DEFAULT_REGION, GetAddress()}}
                   : options.Regions),
      thread_([this, &authority] { Work(RelayDesk(regions_, authority)); }) {}

Relay::~Relay() {
  is_stopping_ = true;
  thread_.join();
}

std::string Relay::GetAddress() const { return Format("{0}:{1}", host_, server_.GetPort()); }

std::string Relay::GetServerAddress() const {
  return Format("{0}:{1}", host_, server_.GetDirectPort());
}

void Relay::CloseRoom(const std::string& name) {
  const std::lock_guard lock(mutex_);
  rooms_to_close_.push_back(name);
}

void Relay::Work(RelayDesk desk) {
  constexpr int kInterval = 20;
  int64_t next_check = 0;
  while (!is_stopping_) {
    int64_t now = Clock::GetSteadyMilliseconds();
    server_.Serve(kInterval, [&](const RealtimeEvent& event) { desk.OnEvent(event, now); });
    now = Clock::GetSteadyMilliseconds();
    if (now < next_check) continue;
    {
      const std::lock_guard lock(mutex_);
      // The exchange empties the list, so each request is handled once.
      for (const std::string& room : std::exchange(rooms_to_close_, {})) desk.CloseRoom(room);
    }
    desk.CheckClients(now);
    next_check = now + kInterval;
  }
}

}  // namespace Vantor
