#pragma once

#include "platform/input/input.h"
#include "platform/system/clock.h"

namespace Pellix::inline Platform {

/// The time in which players can't yet react to something that has appeared. Keys pressed and
/// touches begun before its end were meant for what was there before.
class ReactionTime {
 public:
  /// To be called when it appears.
  void Start() { end_ = Clock::GetPreciseRealTime() + SECONDS; }
  bool IsOver() const { return Clock::GetPreciseRealTime() >= end_; }
  /// Whether it was over when the latest touch began. For what a touch anywhere closes.
  bool WasOverAtTouch() const { return Input::GetTouchTime() >= end_; }
  /// Like `WasOverAtTouch`, for what costs something: an early touch starts the time again, so that
  /// a series of quick clicks buys nothing, however long it is.
  bool AcceptTouch() {
    const bool is_accepted = WasOverAtTouch();
    if (!is_accepted) Start();
    return is_accepted;
  }

 private:
  static constexpr double SECONDS = 0.4;

  double end_ = 0;  // On the clock `GetPreciseRealTime`.
};

}  // namespace Pellix::inline Platform
