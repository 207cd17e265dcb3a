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

/// Fights as a player does: the mouse aims, and keys do all else.
class Hands {
 public:
  explicit Hands(ScriptedPlayer& player) : player_(player) {}

  /// Waits for the start-up, and starts a mission from the home.
  void Begin(const std::vector<std::string>& heroes = {"charRook", "charEmber"},
             const char* mission = "mission_bell_1");
  /// Closes the briefing of a mission that is starting, and begins the drag that aims.
  void TakeUpArms();

  /// One frame: turns toward the enemy nearest to the reticle, and fires when the reticle is on an
  /// enemy.
  void Fight();
  void Aim();
  /// Turns part of the way toward a position. `beside`: an offset from it, in the units of
  /// `GetWayOnScreen`.
  void AimAt(const Vector3& place, Vector2 beside = {});
  /// Offset from the reticle, in heights of the screen; none for positions behind the camera.
  static std::optional<Vector2> GetWayOnScreen(const Vector3& place);
  void HoldTrigger(bool hold);
  /// To be called in each frame: fires if `is_wanted`, as the hero's weapon requires.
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
