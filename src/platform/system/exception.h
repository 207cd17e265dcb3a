#pragma once

#include <exception>
#include <stdexcept>
#include <string>

namespace Pellix::inline Platform {

/// Base of the program's own exceptions. Logs, players and tests read the message, so its wording
/// is part of an operation's contract.
class Exception : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// Usually an argument that the operation doesn't accept.
class ArgumentException : public Exception {
 public:
  using Exception::Exception;
};

/// The operation makes no sense, usually because of the object's state.
class InvalidOperationException : public Exception {
 public:
  using Exception::Exception;
};

/// The class implements an interface without supporting this operation of it.
class NotSupportedException : public Exception {
 public:
  using Exception::Exception;
};

/// "Type: message", followed by a line for each nested cause. Empty for null.
std::string DescribeException(const std::exception_ptr& exception);

}  // namespace Pellix::inline Platform
