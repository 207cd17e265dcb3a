#pragma once

#include <memory>

namespace Pellix::inline Platform {

/// Work that ends in a later frame: a load, a transfer. This is only a handle to it; copies watch
/// the same work, and dropping them stops nothing. Routines can wait for it.
class Operation {
 public:
  bool IsDone() const { return state_->is_done; }
  /// True once the work has ended without its result.
  bool HasFailed() const { return state_->has_failed; }

  /// For whoever does the work, on the main thread; the first call counts.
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

}  // namespace Pellix::inline Platform
