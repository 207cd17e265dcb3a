#pragma once

#include <cstddef>
#include <cstdint>
#include <random>

#include "core/vantor.h"
#include "platform/math/vector.h"

namespace Vantor {

class ScriptedPlayer;

/// Clicks, drags and presses Escape at random.
class RandomPlayer {
 public:
  RandomPlayer(ScriptedPlayer& player, uint32_t seed) : player_(player), random_(seed) {}

  /// Does one random thing, and waits for some frames.
  void Act();
  int GetFrames() const { return frames_; }

  /// Leaves all screens, closes dialogs, and plays a battle to its end.
  void GoHome();

 private:
  int Draw(size_t count) { return static_cast<int>(random_() % count); }
  Vector2 DrawPlace() { return {static_cast<float>(Draw(1334)), static_cast<float>(Draw(750))}; }
  void ClickAnyButton();
  /// Restarts the game if a random action has closed it.
  void StartAgainIfClosed();

  ScriptedPlayer& player_;
  std::mt19937 random_;
  int frames_ = 0;
};

}  // namespace Vantor
