#pragma once

#include <memory>
#include <typeinfo>
#include <utility>

#include "platform/system/exception.h"
#include "platform/text/format.h"

namespace Corvane::Tarvo::inline Client {

/// One shared object of each type for the whole process.
class ServiceLocator {
 public:
  template <class T>
  static const std::shared_ptr<T>& Set(std::shared_ptr<T> service) {
    return instance_<T> = std::move(service);
  }
  template <class T>
  static T* GetOrReturnNull() {
    return instance_<T>.get();
  }
  template <class T>
  static T& Get() {
    if (instance_<T>) return *instance_<T>;
    throw Pellix::InvalidOperationException(
        Pellix::Format("Instance of {0} may not be null", typeid(T).name()));
  }

 private:
  template <class T>
  static inline std::shared_ptr<T> instance_;
};

}  // namespace Corvane::Tarvo::inline Client
