#pragma once

#include <functional>
#include <utility>

#include "platform/math/vector.h"
#include "platform/scenes/behaviour.h"

namespace Pellix {

/// Measures a size in each frame while the component's object is active, and reports changes.
class SizeWatcher final : public CopyableComponent<SizeWatcher, Behaviour> {
 public:
  /// `measure` and `on_change` are kept as long as the watcher's object exists.
  SizeWatcher(std::function<Vector2()> measure, std::function<void()> on_change)
      : measure_(std::move(measure)), on_change_(std::move(on_change)), size_(measure_()) {}
  /// In a copied object, the watcher watches nothing.
  SizeWatcher(const SizeWatcher& other) : CopyableComponent(other) {}

 private:
  void OnFrame(float) override {
    if (!measure_) return;
    const Vector2 size = measure_();
    if (!(std::exchange(size_, size) == size)) on_change_();
  }

  std::function<Vector2()> measure_;
  std::function<void()> on_change_;
  Vector2 size_;
};

}  // namespace Pellix
