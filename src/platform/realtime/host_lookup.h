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

/// Splits "host:port" or "ws://host:port". A missing port becomes `default_port`, an invalid one 0.
std::pair<std::string, int> SplitAddress(std::string_view address, int default_port = 0);

/// Looks up a host's address in the background.
class HostLookup {
 public:
  HostLookup(const std::string& host, int port);

  bool IsDone() const;
  /// Empty until the lookup is done, and if it has failed.
  std::optional<sockaddr_in> GetAddress() const;

 private:
  struct State;
  std::shared_ptr<State> state_;
};

}  // namespace Pellix::inline Platform
