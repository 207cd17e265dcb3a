#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/vantor.h"
#include "platform/math/vector.h"

namespace Vantor {

class ScriptedPlayer;

/// Fights like a player at a computer: aims with the mouse, and fires with a key.
class Hands {
 public:
  explicit Hands(ScriptedPlayer& player) : player_(player) {}

  /// Waits until the home is shown, starts a mission, and calls `TakeUpArms`.
  void Begin(const std::vector<std::string>& heroes = {"charRook", "charEmber"},
             const char* mission = "mission_bell_1");
  /// Closes the briefing of a starting mission, and presses the mouse button to aim by dragging.
  void TakeUpArms();

  /// One frame: turns toward the enemy nearest to the reticle, and fires when the reticle is on an
  /// enemy.
  void Fight();
  void Aim();
  /// Turns part of the way toward a position. `beside`: an offset from this position on the screen,
  /// in heights of the screen.
  void AimAt(const Vector3& place, Vector2 beside = {});
  /// Offset from the reticle, in heights of the screen; none for positions behind the camera.
  static std::optional<Vector2> GetWayOnScreen(const Vector3& place);
  void HoldTrigger(bool hold);
  /// To be called in each frame. If `is_wanted`, holds or taps the key, as the weapon requires.
  void Fire(bool is_wanted);

  void FightUntil(std::string_view what, const std::function<bool()>& condition);
  void FightToTheEnd();

 private:
  static constexpr Vector2 GRIP = {420, 400};

  ScriptedPlayer& player_;
  Vector2 mouse_ = GRIP;
  bool is_trigger_held_ = false;
  int frames_ = 0;
};

}  // namespace Vantor
