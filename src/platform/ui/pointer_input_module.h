#pragma once

#include <limits>
#include <map>
#include <vector>

#include "platform/input/reaction_time.h"
#include "platform/ui/event_system.h"

namespace Pellix::inline Platform {

class EventTrigger;
class ScrollView;
class Selectable;
struct Touch;

/// Sends touches to the objects that they hit, and key presses to the controls with these keys.
/// Needs an `EventSystem` on the same object.
class PointerInputModule : public CopyableComponent<PointerInputModule> {
 public:
  PointerInputModule() = default;
  PointerInputModule(const PointerInputModule& other) : CopyableComponent(other) {}

  /// Null if the pointer `id` is new and `create` is false. Valid as long as the module exists.
  PointerData* GetPointerData(int id, bool create);

  /// Whether a control has taken the key until its release, or all keys are ignored for a moment.
  static bool IsKeyTaken(int key);
  /// Call this when a popup appears. Keys are ignored until the player can have noticed it, since
  /// they were meant for the screen below.
  static void IgnoreKeysForAMoment();

 private:
  friend class UserInterface;

  /// A touch or key that is down.
  struct Press {
    Ref<SceneObject> Target = {};  // Null if none was hit, or after a move far enough to scroll.
    Ref<ScrollView> Scroller = {};
    Vector2 Start = {};
    bool IsScrolling = false;
    /// When a control that `TakesHeldPresses` may take it, on the clock `GetPreciseRealTime`. Never
    /// if it was meant for another control.
    double FreeFrom = std::numeric_limits<double>::infinity();
  };

  struct Click {
    Ref<SceneObject> Target;
    Vector2 Position;
    double Time = -1;
  };

  void OnEnable() override;
  void OnDisable() override;

  static void StepCurrent();
  void Step(EventSystem& system);
  void StepKeys(EventSystem& system);
  void PressByKey(EventSystem& system, int key);
  /// Whether `pointer` begins the second half of a double click.
  bool IsRepeated(const EventSystem& system, const PointerData& pointer) const;
  void Begin(EventSystem& system, const PointerData& pointer);
  void Move(EventSystem& system, const PointerData& pointer);
  void End(const EventSystem& system, const PointerData& pointer, bool can_click);
  /// Does nothing if another finger or key still holds the control down.
  void Release(const Ref<SceneObject>& target, const PointerData& pointer) const;
  /// Ends all presses without a click.
  void LetGo();
  /// Whether the finger or key still holds a control. One that `TakesHeldPresses` must be usable.
  bool IsHolding(int id) const;
  void TurnWheel(const EventSystem& system) const;

  std::map<int, PointerData> pointers_;
  std::map<int, Press> presses_;  // By pointer id, which for keys is their negative code.
  std::vector<int> held_keys_;
  /// Keys are ignored until it is over.
  ReactionTime reaction_time_;
  Click last_click_;
};

}  // namespace Pellix::inline Platform
