#pragma once

#include <string_view>

#include "platform/rendering/shader.h"

namespace Pellix::inline Platform {

/// A syntax error in a shader; the message names the line.
class ShaderError : public Exception {
 public:
  using Exception::Exception;
};

/// Throws `ShaderError`.
ShaderSource ParseShader(std::string_view text);

}  // namespace Pellix::inline Platform
