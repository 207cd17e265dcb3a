/*
 * Splits addresses and resolves host names to IPv4 without blocking the caller. The constructor
 * settles invalid input and numeric addresses at once, and starts a detached thread for other
 * names. Both sides share `State`, where `IsDone` guards the other fields.
 */
#include "platform/realtime/host_lookup.h"

#include <arpa/inet.h>
#include <netdb.h>

#include <atomic>
#include <thread>

#include "platform/math/numbers.h"

namespace Pellix::inline Platform {

std::pair<std::string, int> SplitAddress(std::string_view address, int default_port) {
  constexpr std::string_view kScheme = "ws://";
  if (address.starts_with(kScheme)) address.remove_prefix(kScheme.size());
  const size_t colon = address.find(':');
  if (colon == std::string_view::npos) return {std::string(address), default_port};
  int32_t port = 0;
  const bool is_port =
      Numbers::ParseInt32(address.substr(colon + 1), port) == Numbers::ParseResult::Ok &&
      port > 0 && port <= 65535;
  // "host:99999" gives port 0, which `HostLookup` treats as a failed lookup.
  return {std::string(address.substr(0, colon)), is_port ? port : 0};
}

struct HostLookup::State {
  std::atomic<bool> IsDone = false;
  bool IsFound = false;
  sockaddr_in Address = {};
};

HostLookup::HostLookup(const std::string& host, int port) : state_(std::make_shared<State>()) {
  state_->Address.sin_family = AF_INET;
  state_->Address.sin_port = htons(static_cast<uint16_t>(port));
  if (port <= 0 || host.empty()) {
    state_->IsDone = true;
    return;
  }
  if (inet_pton(AF_INET, host.c_str(), &state_->Address.sin_addr) == 1) {
    state_->IsFound = state_->IsDone = true;
    return;
  }
  // The thread shares the state, since this object may be destroyed before there is an answer.
  std::thread([host, state = state_] {
    addrinfo hints = {};
    hints.ai_family = AF_INET;
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), nullptr, &hints, &found) == 0 && found) {
      state->Address.sin_addr = reinterpret_cast<sockaddr_in*>(found->ai_addr)->sin_addr;
      state->IsFound = true;
      freeaddrinfo(found);
    }
    // Set last: a reader that sees `IsDone` may then read `IsFound` and the address, which the
    // thread no longer changes. It is set after a failure too, or the lookup would never end.
    state->IsDone = true;
  }).detach();
}

bool HostLookup::IsDone() const { return state_->IsDone; }

std::optional<sockaddr_in> HostLookup::GetAddress() const {
  if (!state_->IsDone || !state_->IsFound) return std::nullopt;
  return state_->Address;
}

}  // namespace Pellix::inline Platform
