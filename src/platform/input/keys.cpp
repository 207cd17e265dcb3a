/*
 * Counts the changes of each key that are still to be shown, and flips its state by one of them
 * per frame.
 */
#include "platform/input/keys.h"

namespace Pellix::inline Platform {

void Keys::Set(int key, bool is_down) {
  Key& state = keys_[key];
  // Ignores the keyboard's repeats of held keys.
  if (state.IsDown() != is_down) state.WaitingChanges++;
}

void Keys::ReleaseAll() {
  for (auto& [key, state] : keys_) Set(key, false);
}

void Keys::BeginFrame() {
  for (auto& [key, state] : keys_) {
    state.HasChanged = state.WaitingChanges > 0;
    if (!state.HasChanged) continue;
    // A press and release between two frames count 2: held in one frame, released in the next.
    state.WaitingChanges--;
    state.IsHeld = !state.IsHeld;
  }
}

Keys::Key Keys::Get(int key) const {
  const auto found = keys_.find(key);
  return found == keys_.end() ? Key() : found->second;
}

}  // namespace Pellix::inline Platform
