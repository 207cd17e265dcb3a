#pragma once

#include <memory>
#include <utility>

namespace Pellix::inline Platform {

/// A handle to work that may take several frames, such as a load. Copies refer to the same work,
/// and destroying them doesn't stop it. Routines can wait for it.
class Operation {
 public:
  bool IsDone() const { return state_->is_done; }
  /// False until the work is done.
  bool HasFailed() const { return state_->has_failed; }

  /// Called by the code that does the work, on the main thread; only the first call counts.
  void Finish(bool succeeded) const {
    if (state_->is_done) return;
    state_->is_done = true;
    state_->has_failed = !succeeded;
  }

 private:
  struct State {
    bool is_done = false;
    bool has_failed = false;
  };
  std::shared_ptr<State> state_ = std::make_shared<State>();
};

/// An operation that ends with a value.
template <class T>
class Pending : public Operation {
 public:
  /// A default value until the work has succeeded.
  const T& GetResult() const { return *result_; }

  void FinishWith(T result) const {
    if (IsDone()) return;
    *result_ = std::move(result);
    Finish(true);
  }

 private:
  std::shared_ptr<T> result_ = std::make_shared<T>();
};

}  // namespace Pellix::inline Platform
