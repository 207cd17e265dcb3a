#pragma once

#include <string>

namespace Pellix::inline Platform {

/// Root of what travels as "any object": event payloads, scene objects, records held by class.
/// Receivers find out what they got with `dynamic_cast`.
class Object {
 public:
  virtual ~Object() = default;

  /// How logs show the object; the full name of its class unless a class knows better.
  virtual std::string ToText() const;
};

}  // namespace Pellix::inline Platform
