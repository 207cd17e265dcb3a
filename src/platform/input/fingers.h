/*
 * Keeps for each finger the event shown in this frame and a queue of those still to be shown, from
 * which `BeginFrame` fills the list of touches.
 */
#pragma once

#include <vector>

#include "platform/input/input.h"

namespace Pellix::inline Platform {

/// Turns the events of each finger into one phase per frame.
class Fingers {
 public:
  void Press(int finger, Vector2 position);
  void Move(int finger, Vector2 position);
  void Lift(int finger, Vector2 position);
  void CancelAll();

  void BeginFrame();
  const std::vector<Touch>& GetTouches() const { return touches_; }

 private:
  struct Event {
    TouchPhase Phase;
    Vector2 Position;
  };
  struct Finger {
    int Id;
    Event Shown;
    std::vector<Event> Waiting;

    const Event& GetLast() const { return Waiting.empty() ? Shown : Waiting.back(); }
    // Whether the finger will be down once all waiting events have been shown.
    bool IsDown() const { return !IsEnd(GetLast().Phase); }
    bool IsOver() const { return Waiting.empty() && IsEnd(Shown.Phase); }
    void ShowNext();
  };

  // Relies on the order of `TouchPhase`, where `Ended` and `Canceled` come last.
  static bool IsEnd(TouchPhase phase) { return phase >= TouchPhase::Ended; }
  Finger* FindDown(int finger);

  std::vector<Finger> fingers_;
  std::vector<Touch> touches_;
};

}  // namespace Pellix::inline Platform
