#pragma once

#include <cstdint>
#include <string>

#include "platform/system/exception.h"

namespace Corvane::Tarvo::inline Client {

/// The backend or a queue has violated the protocol.
class ProtocolException : public Pellix::Exception {
 public:
  using Exception::Exception;
};
class ProtocolVersionMismatchException : public ProtocolException {
 public:
  using ProtocolException::ProtocolException;
};

class SecurityException : public Pellix::Exception {
 public:
  SecurityException(const std::string& message, int32_t status)
      : Exception(message), Status(status) {}

  int32_t Status;
};
class AuthenticationException : public SecurityException {
 public:
  using SecurityException::SecurityException;
};
/// The player is not allowed to run the command.
class AuthorizationException : public AuthenticationException {
 public:
  using AuthenticationException::AuthenticationException;
};
/// The backend refuses to give a new auth token.
class AuthRenewException : public AuthenticationException {
 public:
  using AuthenticationException::AuthenticationException;
};
class NotLoggedInException : public AuthenticationException {
 public:
  using AuthenticationException::AuthenticationException;
};

/// The backend can't be reached, or has refused a command.
class CommunicationException : public Pellix::Exception {
 public:
  using Exception::Exception;
};
class ServerNotReachableException : public CommunicationException {
 public:
  using CommunicationException::CommunicationException;
};
/// A command was answered with a status that it does not expect.
class UnexpectedStatusException : public CommunicationException {
 public:
  UnexpectedStatusException(int32_t status, const std::string& reason)
      : CommunicationException("Response status of: " + std::to_string(status) +
                               " was not expected." + (reason.empty() ? "" : " " + reason)),
        Status(status),
        Reason(reason) {}

  int32_t Status;
  std::string Reason;
};

}  // namespace Corvane::Tarvo::inline Client
