#pragma once

#include <memory>
#include <string>

#include "backend/records/batch_records.h"

namespace Vantor {

/// Sends commands to running services without the game, for tests and tools. Each call waits for
/// the reply.
class ServicesClient {
 public:
  struct Reply {
    /// 0 if there was no response.
    int HttpStatus = 0;
    std::string Body;
  };

  /// `address` must end with "/".
  explicit ServicesClient(const std::string& address);
  ~ServicesClient();

  Reply Get(const std::string& path);
  /// Sends `body`, which may be malformed, to the command server.
  Reply Post(const std::string& body);
  /// Sends a single command. Throws if there is no response.
  Corvane::Tarvo::JsonCommandResponse Send(Corvane::Tarvo::JsonCommand command,
                                           Corvane::Tarvo::OptionalText auth_key = {});

 private:
  Reply Ask(const std::string& path, const std::string* body);

  const std::string address_;
  /// The CURL handle. Reused for all requests, so that the connection is kept open.
  const std::unique_ptr<void, void (*)(void*)> client_;
};

}  // namespace Vantor
