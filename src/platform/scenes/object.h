#pragma once

#include <string>

namespace Pellix::inline Platform {

/// Base of everything that is passed as "any object", such as event payloads and scene objects.
/// Receivers find out the class with `dynamic_cast`.
class Object {
 public:
  virtual ~Object() = default;

  /// The object's text in logs; by default the full name of its class.
  virtual std::string ToText() const;
};

}  // namespace Pellix::inline Platform
