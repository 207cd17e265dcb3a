#pragma once

#include <netinet/in.h>

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "platform/system/exception.h"

namespace Pellix::inline Platform {

class NetworkError : public Exception {
 public:
  using Exception::Exception;
};

/// "host:port", with "ws://" in front or not. Without a port it gets the given one; a port that is
/// none reads as 0.
std::pair<std::string, int> SplitAddress(std::string_view address, int default_port = 0);

/// Finds a host's address without waiting for it.
class HostLookup {
 public:
  HostLookup(const std::string& host, int port);

  bool IsDone() const;
  /// None if there is no such host, or while it is looked for.
  std::optional<sockaddr_in> GetAddress() const;

 private:
  struct State;
  std::shared_ptr<State> state_;
};

}  // namespace Pellix::inline Platform
