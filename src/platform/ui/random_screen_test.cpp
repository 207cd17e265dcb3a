#include <gtest/gtest.h>

#include <functional>
#include <random>

#include "platform/input/input.h"
#include "platform/rendering/back_end.h"
#include "platform/rendering/drawing.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/canvases.h"
#include "platform/ui/event_trigger.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/mask.h"
#include "platform/ui/pointer_input_module.h"
#include "platform/ui/rect_transform.h"
#include "testing/picture_application.h"

namespace Pellix {
namespace {

/// Two canvases that change at random, also in the handlers of touches.
class RandomScreen {
 public:
  explicit RandomScreen(uint32_t seed) : random_(seed) {
    for (int i = 0; i < 2; i++) {
      objects_.push_back(SceneObject::Create("canvas"));
      objects_.back()->Add<Canvas>();
      objects_.back()->Add<GraphicRaycaster>();
    }
    objects_[0]->Add<EventSystem>();
    objects_[0]->Add<PointerInputModule>();
  }

  void Change() {
    std::erase(objects_, nullptr);
    if (objects_.size() < 25) return AddObject();
    SceneObject& object = *objects_[2 + Roll(objects_.size() - 2)];
    RectTransform& frame = *object.Get<RectTransform>();
    const Ref<SceneObject> other = objects_[Roll(objects_.size())];
    const std::function<void()> changes[] = {
        [&] { object.Destroy(); },
        [&] { object.SetActive(Roll(4) > 0); },
        [&] { object.SetSiblingIndex(0); },
        [&] {
          object.SetLocalEulerAngles({0, 0, RollLength()});
        },
        [&] { MoveBelow(object, other); },
        [&] { objects_.push_back(SceneObject::Copy(&object, object.GetParent())); },
        [&] {
          frame.SetAnchoredPosition({RollLength() - 40, RollLength() - 40});
        },
        [&] {
          frame.SetSizeDelta({RollLength(), RollLength()});
        },
        [&] {
          if (const Ref<Graphic> graphic = object.Get<Graphic>()) graphic->SetEnabled(Roll(3) > 0);
        },
        [&] {
          if (const Ref<CanvasGroup> group = object.Get<CanvasGroup>()) {
            group->SetAlpha(RollLength() / 80);
          }
        },
        [&] { Toggle<Mask>(object); },
        [&] { Toggle<LineLayout>(object); },
        [&] { Toggle<CanvasGroup>(object)->SetAlpha(RollLength() / 80); },
        [&] { Toggle<Canvas>(object)->SetOverridesSorting(Roll(2) == 0); },
        [&] { Destroy(object.Get<CanvasPart>()); },
    };
    changes[Roll(std::size(changes))]();
  }

  void Touch() {
    const Vector2 place = {120 + RollLength(), 50 + RollLength()};
    InputEvents::LiftFinger(1, place);
    InputEvents::PressFinger(1, place);
  }

 private:
  size_t Roll(size_t count) { return random_() % count; }
  float RollLength() { return static_cast<float>(Roll(80)); }

  void AddObject() {
    const Ref<SceneObject> object = objects_[Roll(objects_.size())]->AddChild("part");
    objects_.push_back(object);
    object->Add<RectTransform>()->SetAnchoredPosition({RollLength() - 40, RollLength() - 40});
    const size_t kind = Roll(3);
    if (kind == 0) object->Add<Label>()->SetText("Some words");
    if (kind == 1) object->Add<Image>()->SetColor({RollLength() / 80, RollLength() / 80, 1, 0.7F});
    handlers_.push_back(object->Add<EventTrigger>()->OnPointerDown.Subscribe(
        [this](const PointerData&) { Change(); }));
  }

  static void MoveBelow(SceneObject& object, const Ref<SceneObject>& parent) {
    for (Ref<SceneObject> above = parent; above; above = above->GetParent()) {
      if (above.Get() == &object) return;
    }
    object.SetParent(parent, Keep::Local);
  }

  template <class T>
  static Ref<T> Toggle(SceneObject& object) {
    const Ref<T> component = object.Get<T>();
    if (!component) return object.Add<T>();
    component->SetEnabled(!component->IsEnabled());
    return component;
  }

  std::mt19937 random_;
  std::vector<Ref<SceneObject>> objects_;  // The canvases first.
  std::vector<Subscription> handlers_;
};

TEST(Canvas, RandomChangesLookTheSameAsAFullRebuild) {
  PictureApplication application;
  RandomScreen screen(1);
  for (int i = 0; i < 400; i++) {
    for (int j = 0; j <= i % 3; j++) screen.Change();
    if (i % 4 == 0) screen.Touch();
    application.Step();
    application.Step();
    const Picture kept = application.TakePicture();
    for (Canvas* canvas : Canvases::GetShowing()) canvas->GetContent().MarkChanged();
    ASSERT_TRUE(application.TakePicture().Pixels == kept.Pixels) << "in round " << i;
  }
  EXPECT_TRUE(application.GetErrors().empty());
}

TEST(Canvas, UploadsOnlyItsChangedPart) {
  PictureApplication application;
  const Ref<SceneObject> canvas = SceneObject::Create("canvas");
  canvas->Add<Canvas>();
  for (size_t i = 0; i < 5 * CanvasPage::CAPACITY; i++) canvas->AddChild("dot")->Add<Image>();
  application.Step();
  const auto before = Drawing::GetBackEnd()->GetStatistics().Uploads;
  canvas->GetChild(3)->SetActive(false);
  application.Step();
  EXPECT_EQ(Drawing::GetBackEnd()->GetStatistics().Uploads - before, 1);
}

}  // namespace
}  // namespace Pellix
