#pragma once

#include <string_view>

#include "platform/rendering/shader.h"

namespace Pellix::inline Platform {

/// A shader can't be parsed, compiled or linked.
class ShaderError : public Exception {
 public:
  using Exception::Exception;
};

/// Throws `ShaderError`.
ShaderSource ParseShader(std::string_view text);

}  // namespace Pellix::inline Platform
