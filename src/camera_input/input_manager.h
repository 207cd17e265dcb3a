#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "camera_input/gesture.h"
#include "camera_input/input_devices.h"
#include "camera_input/input_observer.h"
#include "core/collections/observer_list.h"
#include "entities/entity.h"
#include "platform/system/subscription.h"

namespace Pellix {

class UICamera;
class WorldCamera;

/// Passes the player's touches to the game. Buttons and lists work without this class, but
/// disabling input also disables those of the main UI camera.
class InputManager final : public EngineObject {
 public:
  /// The cameras find what lies under a finger; either may be null. `tap_tolerance` is in widths of
  /// the screen, `swipe_tolerance` in widths a second.
  InputManager(double game_time, std::unique_ptr<IInputDevice> device, WorldCamera* world_camera,
               UICamera* ui_camera, float tap_tolerance, float swipe_tolerance);

  void OnUpdate(double game_time);

  Subscription RegisterObserver(IInputObserver* observer, InputLayer layer);
  /// The observer is called by `HandleKeyboard`.
  Subscription RegisterObserver(IKeyboardObserver* observer, int key);
  void UnregisterAll();
  /// Notifies the keyboard observers, if the device has a keyboard. To be called once a frame by
  /// code that needs keys.
  void HandleKeyboard();

  // These count the reasons to ignore the player; input is enabled while there are none. Whenever
  // it is enabled or disabled, current touches are forgotten.
  void IncDisable();
  void DecDisable();
  /// Enables the input until the matching `PopEnable`, regardless of `IncDisable`.
  void PushEnable();
  void PopEnable();
  bool IsEnabled() const { return disable_count_ == 0 || enable_count_ > 0; }

  bool IsPressed() const;
  bool IsPressed(int id) const { return slots_.at(id).has_value(); }
  /// The latest position of a finger, which must be down.
  Vector2 GetPosition(int id) const { return slots_.at(id).value().Gesture.GetLast(); }
  void ResetAllTouches();
  /// How many pixels a touch may move and still be a tap.
  float GetTapRadius() const { return GetTolerances().TapRadius; }
  /// Calls `OnRelease` of the observers that come after `observer`. For an `observer` that will eat
  /// the touch's further calls.
  void ReleaseSubordinates(const IInputObserver* observer, InputLayer layer, int id);

 private:
  struct Slot {
    int FingerId;
    InputLayer Layer;
    EntityHandle Target;
    Pellix::Gesture Gesture;
  };
  struct Hit {
    InputLayer Layer;
    Entity* Target;
  };

  void Press(const Pointer& pointer, double time);
  void Drag(int id, Vector2 position, double time);
  void Release(int id, Vector2 position);
  void Hover(Vector2 position);
  void Scroll(float delta);
  /// -1 if the finger has no slot.
  int FindSlot(int finger_id) const;
  Hit RaycastAllLayers(InputLayer highest, Vector2 position) const;
  Gesture::Tolerances GetTolerances() const;
  /// Returns whether an observer has eaten the call.
  bool Dispatch(InputLayer layer, auto call);
  void MakeUICameraInteractable(bool interactable);

  std::unique_ptr<IInputDevice> device_;
  Ref<WorldCamera> world_camera_;
  Ref<UICamera> ui_camera_;
  float tap_tolerance_;
  float swipe_tolerance_;
  double time_last_;
  int disable_count_ = 0;
  int enable_count_ = 0;
  std::vector<Pointer> pointers_;
  std::vector<std::optional<Slot>> slots_;
  Vector2 last_position_ = {-1, -1};
  float scrolled_ = 0;
  ObserverList<IInputObserver> observers_[2];
  std::map<int, ObserverList<IKeyboardObserver>> key_observers_;
};

}  // namespace Pellix
