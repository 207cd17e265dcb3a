#pragma once

#include <memory>
#include <string>

#include "backend/records/batch_records.h"

namespace Vantor {

/// Talks to running services without the game, and waits for each answer: for tests and tools.
class ServicesClient {
 public:
  struct Reply {
    /// 0 without an answer.
    int HttpStatus = 0;
    std::string Body;
  };

  /// `address` ends with "/".
  explicit ServicesClient(const std::string& address);
  ~ServicesClient();

  Reply Get(const std::string& path);
  /// Posts any body to the command server.
  Reply Post(const std::string& body);
  /// A batch of this one command. Throws if there is no answer to it.
  Corvane::Tarvo::JsonCommandResponse Send(Corvane::Tarvo::JsonCommand command,
                                           Corvane::Tarvo::OptionalText auth_key = {});

 private:
  Reply Ask(const std::string& path, const std::string* body);

  const std::string address_;
  /// Keeps the connection.
  const std::unique_ptr<void, void (*)(void*)> client_;
};

}  // namespace Vantor
