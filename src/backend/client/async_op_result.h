#pragma once

#include <exception>
#include <functional>
#include <utility>

#include "platform/system/exception.h"

namespace Corvane::Tarvo::inline Client {

/// The result of an asynchronous operation, for one reader. Misuse throws
/// `InvalidOperationException`.
template <class T>
class TypedAsyncOpResult {
 public:
  /// The callback runs when the operation has ended, successfully or not.
  explicit TypedAsyncOpResult(std::function<void()> callback = {})
      : callback_(std::move(callback)) {}

  void Complete(T data) { Finish(std::move(data), nullptr); }
  void CompleteError(std::exception_ptr error) { Finish({}, std::move(error)); }
  bool IsCompleted() const { return is_completed_; }

  /// Moves the data out, or throws the error. Can be called once.
  T End() {
    if (!is_completed_) throw Pellix::InvalidOperationException("Operation is not completed.");
    if (std::exchange(is_ended_, true)) {
      throw Pellix::InvalidOperationException("Async object already ended.");
    }
    if (error_) std::rethrow_exception(error_);
    return std::move(data_);
  }

 private:
  void Finish(T data, std::exception_ptr error) {
    if (std::exchange(is_completed_, true)) {
      throw Pellix::InvalidOperationException("Cannot call Complete twice");
    }
    data_ = std::move(data);
    error_ = std::move(error);
    if (callback_) callback_();
  }

  std::function<void()> callback_;
  T data_{};
  std::exception_ptr error_;
  bool is_completed_ = false;
  bool is_ended_ = false;
};

}  // namespace Corvane::Tarvo::inline Client
