#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "platform/system/exception.h"

namespace Quendry::Platform {

/// One service of each class, for plug-ins that do not know the game's locator.
class Service {
 public:
  /// Throws while another service of the class is set.
  template <class T>
  static void Set(T* instance) {
    if (IsSet<T>()) {
      throw Pellix::InvalidOperationException(
          "An instance of this service class has already been set!");
    }
    instance_of<T> = instance;
    resets_.push_back([] { instance_of<T> = nullptr; });
  }
  /// Null if none is set.
  template <class T>
  static T* Get() {
    return instance_of<T>;
  }
  template <class T>
  static bool IsSet() {
    return instance_of<T> != nullptr;
  }
  /// Resets the services, the last one first.
  static void ResetAll() {
    while (!resets_.empty()) {
      resets_.back()();
      resets_.pop_back();
    }
  }

 private:
  template <class T>
  static inline T* instance_of = nullptr;
  static inline std::vector<void (*)()> resets_;
};

}  // namespace Quendry::Platform
