#pragma once

#include "platform/input/input.h"
#include "platform/rendering/camera.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/image.h"
#include "platform/ui/pointer_input_module.h"
#include "platform/ui/rect_transform.h"
#include "testing/test_application.h"

namespace Pellix {

/// A screen of 1000 × 500 pixels, covered by a canvas that can be touched. Positions are relative
/// to the screen's centre.
class TestCanvas {
 public:
  TestCanvas() {
    object_->Add<Canvas>();
    object_->Add<GraphicRaycaster>();
    const Ref<SceneObject> events = SceneObject::Create("events");
    events->Add<EventSystem>();
    events->Add<PointerInputModule>();
  }

  const Ref<SceneObject>& GetObject() const { return object_; }

  /// Adds an image to the canvas or to `parent`. `place`: the image's centre, relative to the
  /// parent's centre, then its size.
  Ref<SceneObject> Add(const Rect& place, const Ref<SceneObject>& parent = nullptr) {
    const Ref<SceneObject> object = SceneObject::Create("image");
    object->Add<Image>();
    object->SetParent(parent ? parent : object_, Keep::Local);
    object->Get<RectTransform>()->SetAnchoredPosition({place.X, place.Y});
    object->Get<RectTransform>()->SetSizeDelta({place.Width, place.Height});
    return object;
  }

  void Press(Vector2 place, int finger = 1) {
    InputEvents::PressFinger(finger, place + kMiddle);
    Step();
  }
  void Move(Vector2 place, int finger = 1) {
    InputEvents::MoveFinger(finger, place + kMiddle);
    Step();
  }
  void Lift(Vector2 place, int finger = 1) {
    InputEvents::LiftFinger(finger, place + kMiddle);
    Step();
  }
  void Tap(Vector2 place) {
    Press(place);
    Lift(place);
  }
  void Step() { application_.Step(0.02); }

  const std::vector<std::string>& GetErrors() const { return application_.GetErrors(); }

 private:
  static constexpr Vector2 kMiddle = {500, 250};

  TestApplication application_{
      {.ShippedFolder = GetSampleContent(), .ScreenWidth = 1000, .ScreenHeight = 500}};
  Ref<SceneObject> object_ = SceneObject::Create("canvas");
};

}  // namespace Pellix
