#pragma once

#include <functional>
#include <utility>
#include <vector>

#include "core/logging/debug.h"

namespace Vantor {

/// Begins to load a part of a map when constructed, and notifies callers when that is done.
class MapAuxilliaryLoaderBase {
 public:
  MapAuxilliaryLoaderBase(const MapAuxilliaryLoaderBase&) = delete;
  MapAuxilliaryLoaderBase& operator=(const MapAuxilliaryLoaderBase&) = delete;

  /// Whether the load is over, successful or not.
  bool IsLoaded() const { return is_loaded_; }
  /// Whether any part could not be loaded.
  bool HasFailed() const { return has_failed_; }
  /// Calls `on_ready` when loading is done, perhaps at once. Never if this is destroyed before.
  void NotifyWhenReady(std::function<void()> on_ready) {
    waiters_.push_back(std::move(on_ready));
    if (is_loaded_) TriggerOnReady();
  }

 protected:
  MapAuxilliaryLoaderBase() = default;
  ~MapAuxilliaryLoaderBase() = default;

  void NoteFailure() { has_failed_ = true; }
  void TriggerOnReady() {
    is_loaded_ = true;
    Debug::GuardEach(std::exchange(waiters_, {}));
  }

 private:
  bool is_loaded_ = false;
  bool has_failed_ = false;
  std::vector<std::function<void()>> waiters_;
};

}  // namespace Vantor
