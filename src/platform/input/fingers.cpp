/*
 * Queues the events of each finger as they arrive and, once a frame, takes from each queue as much
 * as one touch phase can show. New events are checked against the last queued event, not the shown
 * one, so a finger that was pressed and lifted between two frames already counts as up.
 * `BeginFrame` drops the finished fingers, advances the others and rebuilds the list of touches.
 */
#include "platform/input/fingers.h"

#include <algorithm>
#include <cstddef>

namespace Pellix::inline Platform {

Fingers::Finger* Fingers::FindDown(int finger) {
  const auto found = std::ranges::find(fingers_, finger, &Finger::Id);
  return found != fingers_.end() && found->IsDown() ? &*found : nullptr;
}

void Fingers::Press(int finger, Vector2 position) {
  if (FindDown(finger)) return;
  auto found = std::ranges::find(fingers_, finger, &Finger::Id);
  // A lifted finger whose end hasn't been shown keeps its entry, so that a second tap queues
  // behind the first.
  if (found == fingers_.end()) found = fingers_.insert(found, {finger, {}, {}});
  found->Waiting.push_back({TouchPhase::Began, position});
}

void Fingers::Move(int finger, Vector2 position) {
  if (Finger* down = FindDown(finger)) down->Waiting.push_back({TouchPhase::Moved, position});
}

void Fingers::Lift(int finger, Vector2 position) {
  if (Finger* down = FindDown(finger)) down->Waiting.push_back({TouchPhase::Ended, position});
}

void Fingers::CancelAll() {
  for (Finger& finger : fingers_) {
    if (!finger.IsDown()) continue;
    finger.Waiting.push_back({TouchPhase::Canceled, finger.GetLast().Position});
  }
}

void Fingers::Finger::ShowNext() {
  const Vector2 last_position = Shown.Position;
  Shown.Phase = TouchPhase::Stationary;
  // Merges successive moves, and the end of the touch if it follows them. A press isn't merged, so
  // that it keeps its position.
  size_t taken = 0;
  while (taken < Waiting.size()) {
    const Event& event = Waiting[taken];
    if (event.Phase == TouchPhase::Began && taken > 0) break;
    Shown = event;
    taken++;
    if (event.Phase != TouchPhase::Moved) break;
  }
  Waiting.erase(Waiting.begin(), Waiting.begin() + static_cast<ptrdiff_t>(taken));
  // Moves that lead back to the position of the last frame count as rest.
  if (Shown.Phase == TouchPhase::Moved && Shown.Position == last_position) {
    Shown.Phase = TouchPhase::Stationary;
  }
}

void Fingers::BeginFrame() {
  std::erase_if(fingers_, [](const Finger& finger) { return finger.IsOver(); });
  touches_.clear();
  for (Finger& finger : fingers_) {
    finger.ShowNext();
    touches_.push_back({finger.Id, finger.Shown.Position, finger.Shown.Phase});
  }
}

}  // namespace Pellix::inline Platform
