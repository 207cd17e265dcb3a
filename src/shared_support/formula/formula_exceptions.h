#pragma once

#include "platform/system/exception.h"

namespace Portway {

/// An invalid formula, or one whose names and values do not fit together.
class InvalidExpressionException : public Pellix::Exception {
 public:
  using Exception::Exception;
};

/// A call on an object that the context does not know.
class ContextInformationMissingException : public Pellix::Exception {
 public:
  using Exception::Exception;
};

}  // namespace Portway
