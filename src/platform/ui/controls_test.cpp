/*
 * Drives controls and the event system with simulated fingers and keys, and checks which events
 * come out and in which order. Tests put objects, given as centre and size, on a fresh TestCanvas,
 * where later siblings lie on top. Press, Lift and Tap are followed by their events at once, while
 * input given to InputEvents takes effect at the next Step. Log gathers events as one line of text
 * and Take empties it, so an expectation covers what came since the last Take.
 */
#include <gtest/gtest.h>

#include "platform/input/key_code.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/event_trigger.h"
#include "platform/ui/input_field.h"
#include "platform/ui/mask.h"
#include "platform/ui/pointer_input_module.h"
#include "platform/ui/slider.h"
#include "testing/test_canvas.h"

namespace Pellix {
namespace {

/// Records the names of objects and their events, such as "button down".
class Log {
 public:
  // Add the Button before calling this, or its clicks are not recorded; an object without one logs
  // only down and up. The handlers hold a pointer to this Log, so it must stay where it is.
  void Listen(const std::string& name, const Ref<SceneObject>& object) {
    const Ref<EventTrigger> trigger = object->Add<EventTrigger>();
    subscriptions_.push_back(
        trigger->OnPointerDown.Subscribe([=, this](const PointerData&) { Add(name + " down"); }));
    subscriptions_.push_back(
        trigger->OnPointerUp.Subscribe([=, this](const PointerData&) { Add(name + " up"); }));
    if (const Ref<Button> button = object->Get<Button>()) {
      subscriptions_.push_back(button->OnClick.Subscribe([=, this] { Add(name + " click"); }));
    }
  }
  void Add(const std::string& line) { lines_ += lines_.empty() ? line : ", " + line; }
  std::string Take() { return std::exchange(lines_, ""); }

 private:
  std::string lines_;
  std::vector<Subscription> subscriptions_;
};

TEST(Button, IsClickedWhenReleasedWhereItWasPressed) {
  TestCanvas canvas;
  Log log;
  const Ref<SceneObject> object = canvas.Add({0, 0, 100, 50});
  object->Add<Button>();
  log.Listen("button", object);
  canvas.Add({0, 0, 20, 20}, object);  // An icon passes touches on to its button.

  // The press lands on the icon, which reaches 10 from the centre, and the release at {40, 20} on
  // the button alone, which reaches 50 and 25; both count as the button's.
  canvas.Press({5, 5});
  EXPECT_EQ(log.Take(), "button down");
  EXPECT_EQ(EventSystem::GetCurrent()->GetSelectedObject(), object);
  canvas.Lift({40, 20});
  EXPECT_EQ(log.Take(), "button up, button click");
  EXPECT_EQ(EventSystem::GetCurrent()->GetSelectedObject(), object);

  canvas.Press({0, 0});
  canvas.Lift({200, 0});
  EXPECT_EQ(log.Take(), "button down, button up");
  canvas.Press({0, 0});
  InputEvents::ReleaseAll();
  canvas.Step();
  EXPECT_EQ(log.Take(), "button down, button up") << "the window lost its focus";
  canvas.Tap({300, 0});
  EXPECT_EQ(log.Take(), "");
  EXPECT_FALSE(EventSystem::GetCurrent()->GetSelectedObject());
}

TEST(Button, IgnoresTheSecondClickOfADoubleClickThatUncoveredIt) {
  TestCanvas canvas;
  Log log;
  const Ref<SceneObject> below = canvas.Add({0, 0, 100, 50});
  const Ref<SceneObject> above = canvas.Add({0, 0, 100, 50});
  below->Add<Button>();
  const Subscription opens =
      above->Add<Button>()->OnClick.Subscribe([&] { above->SetActive(false); });
  log.Listen("below", below);

  // The first tap hides the upper button. The second follows at once and only 3 away, so it is
  // taken as part of a double click and the button below hears nothing.
  canvas.Tap({0, 0});
  canvas.Tap({3, 0});
  EXPECT_EQ(log.Take(), "");
  canvas.Tap({40, 0});
  EXPECT_EQ(log.Take(), "below down, below up, below click") << "elsewhere, it is meant";
  canvas.Tap({40, 0});
  EXPECT_EQ(log.Take(), "below down, below up, below click") << "the same button, twice";

  above->SetActive(true);
  canvas.Tap({0, 0});
  // After 20 steps the time for a double click is over; the test of triggers below shows that 10
  // are not enough.
  for (int i = 0; i < 20; i++) canvas.Step();
  canvas.Tap({0, 0});
  EXPECT_EQ(log.Take(), "below down, below up, below click") << "a click of its own";
}

TEST(Button, IsNotClickedWhileItCannotInteract) {
  TestCanvas canvas;
  Log log;
  const Ref<SceneObject> object = canvas.Add({0, 0, 100, 50});
  const Ref<Button> button = object->Add<Button>();
  const Ref<CanvasGroup> group = canvas.GetObject()->Add<CanvasGroup>();
  const Subscription clicks = button->OnClick.Subscribe([&] { log.Add("click"); });
  const Ref<Image> image = object->Get<Image>();

  group->SetInteractable(false);
  canvas.Tap({0, 0});
  EXPECT_EQ(log.Take(), "");
  EXPECT_LT(image->GetTint().A, 1) << "on its way to the disabled look";
  button->SetEnabled(false);
  group->SetInteractable(true);
  button->SetEnabled(true);
  EXPECT_EQ(image->GetTint().A, 1) << "at once";

  // Up is raised before click, so this handler closes the button between the two; whether it can
  // interact must be tested again just before the click.
  const Subscription closes = object->Add<EventTrigger>()->OnPointerUp.Subscribe(
      [&](const PointerData&) { button->SetInteractable(false); });
  canvas.Tap({0, 0});
  EXPECT_EQ(log.Take(), "") << "the same touch closed it";
}

TEST(Button, ATriggerTakesFingersAndKeysThatWereDownBeforeIt) {
  TestCanvas canvas;
  Log log;
  const Ref<SceneObject> screen = canvas.Add({0, 0, 300, 300});
  const Ref<SceneObject> object = canvas.Add({0, 0, 100, 50}, screen);
  object->Add<Button>()->TakesHeldPresses = true;
  object->Get<Button>()->SetKey(' ');
  log.Listen("trigger", object);
  // The group is added once, when the lambda is made. A call shows or hides the screen and returns
  // what two steps logged.
  const auto show_screen = [&, group = screen->Add<CanvasGroup>()](bool is_shown) {
    group->SetInteractable(is_shown);
    group->SetBlocksRaycasts(is_shown);
    canvas.Step();
    canvas.Step();
    return log.Take();
  };
  // The finger or key goes down while the screen is hidden and stays down. Each showing then gives
  // a new down and each hiding an up; only the key clicks, since it does so on the way down.
  for (const bool is_key : {false, true}) {
    SCOPED_TRACE(is_key ? "key" : "finger");
    show_screen(false);
    is_key ? InputEvents::SetKey(' ', true) : canvas.Press({0, 0});
    EXPECT_EQ(show_screen(false), "");
    EXPECT_EQ(show_screen(true), is_key ? "trigger down, trigger click" : "trigger down");
    EXPECT_EQ(show_screen(false), "trigger up");
    EXPECT_EQ(show_screen(true), is_key ? "trigger down, trigger click" : "trigger down");
    is_key ? InputEvents::SetKey(' ', false) : canvas.Lift({200, 0});
    canvas.Step();
    EXPECT_EQ(log.Take(), "trigger up");
  }

  const Ref<SceneObject> other = canvas.Add({0, 0, 100, 50});
  const Subscription closes =
      other->Add<Button>()->OnClick.Subscribe([&] { other->SetActive(false); });
  // The finger goes down on the button above, which then disappears under it. This press already
  // belongs to a button, so the trigger doesn't get it even after 20 steps.
  canvas.Press({0, 0});
  other->SetActive(false);
  for (int i = 0; i < 20; i++) canvas.Step();
  canvas.Lift({0, 0});
  EXPECT_EQ(log.Take(), "") << "it was meant for the other button";

  other->SetActive(true);
  canvas.Tap({0, 0});
  // The tap has hidden the upper button, so this press might be the second half of a double click.
  // The trigger waits: after 10 steps it has nothing, after 20 it takes the finger that is still
  // down.
  canvas.Press({0, 0});
  for (int i = 0; i < 10; i++) canvas.Step();
  EXPECT_EQ(log.Take(), "") << "it may still become a double click";
  for (int i = 0; i < 10; i++) canvas.Step();
  EXPECT_EQ(log.Take(), "trigger down");
}

TEST(Button, IsReleasedWhenTheEventSystemIsDisabled) {
  TestCanvas canvas;
  Log log;
  const Ref<SceneObject> object = canvas.Add({0, 0, 100, 50});
  object->Add<Button>();
  log.Listen("button", object);
  const Ref<EventSystem> system = EventSystem::GetCurrent();
  canvas.Press({0, 0});
  system->SetEnabled(false);
  canvas.Lift({0, 0});
  EXPECT_EQ(log.Take(), "button down, button up");
  system->SetEnabled(true);
  canvas.Tap({0, 0});
  EXPECT_EQ(log.Take(), "button down, button up, button click");
}

TEST(Events, HandlersMayThrowOrDestroyTheButton) {
  struct Case {
    const char* Name;
    std::function<void(const Ref<SceneObject>&)> Act;
  };
  for (const Case& c : {
           Case{"destroys the button", [](const auto& object) { Destroy(object); }},
           Case{"hides it", [](const auto& object) { object->SetActive(false); }},
           Case{"destroys the canvas", [](const auto& object) { Destroy(object->GetParent()); }},
           Case{"ends all input",
                [](const auto&) { Destroy(EventSystem::GetCurrent()->GetObject()); }},
           Case{"throws", [](const auto&) { throw Exception("thrown"); }},
       }) {
    // Five acts at three moments make 15 runs, each on a canvas of its own, since an act may
    // destroy what the next one needs.
    for (const std::string moment : {"down", "up", "click"}) {
      SCOPED_TRACE(c.Name + (" on " + moment));
      TestCanvas canvas;
      const Ref<SceneObject> object = canvas.Add({0, 0, 100, 50});
      const Ref<Button> button = object->Add<Button>();
      const Ref<EventTrigger> trigger = object->Add<EventTrigger>();
      int count = 0;
      const auto act = [&] {
        count++;
        c.Act(object);
      };
      Subscription subscription =
          moment == "click" ? button->OnClick.Subscribe(act)
          : moment == "up"  ? trigger->OnPointerUp.Subscribe([&](const PointerData&) { act(); })
                            : trigger->OnPointerDown.Subscribe([&](const PointerData&) { act(); });
      canvas.Tap({0, 0});
      canvas.Step();
      EXPECT_EQ(count, 1);
      // An exception must end up in the canvas's errors, once, instead of leaving Tap. Converting
      // to a string makes this compare characters, not pointers.
      EXPECT_EQ(canvas.GetErrors().size(), c.Name == std::string("throws") ? 1U : 0U);
    }
  }
}

TEST(EventSystem, FindsGraphicsUnderAPointTopmostFirst) {
  TestCanvas canvas;
  const auto get_hits = [](Vector2 place) {
    // Starts with a null entry that RaycastAll has to clear; if it stayed, GetName would be called
    // on nothing. The offset turns places relative to the canvas centre into screen ones: {0, 0}
    // becomes {500, 250}.
    std::vector<RaycastResult> hits = {{nullptr}};
    EventSystem::GetCurrent()->RaycastAll({0, place + Vector2{500, 250}}, hits);
    std::string names;
    for (const RaycastResult& hit : hits) names += hit.Object->GetName();
    return names;
  };
  const auto add = [&](const char* name, const Ref<SceneObject>& parent = nullptr) {
    const Ref<SceneObject> object = canvas.Add({0, 0, 100, 100}, parent);
    object->SetName(name);
    return object;
  };
  const Ref<SceneObject> a = add("a");
  const Ref<SceneObject> b = add("b", a);
  const Ref<SceneObject> c = add("c");
  // The tree reads a, its child b, then c, and the topmost comes first, hence the reverse. At 51
  // the point is past the edge, which is at 50.
  EXPECT_EQ(get_hits({0, 0}), "cba");
  EXPECT_EQ(get_hits({51, 0}), "");
  a->SetSiblingIndex(1);
  EXPECT_EQ(get_hits({0, 0}), "bac");

  // With its own sorting, c leaves the outer canvas and needs its own raycaster; order 1 then puts
  // it above the others though it is earlier in the tree.
  const Ref<Canvas> screen = c->Add<Canvas>();
  screen->SetOverridesSorting(true);
  screen->SetSortingOrder(1);
  EXPECT_EQ(get_hits({0, 0}), "ba") << "it has no raycaster of its own";
  c->Add<GraphicRaycaster>();
  EXPECT_EQ(get_hits({0, 0}), "cba");

  b->Get<Image>()->SetRaycastTarget(false);
  EXPECT_EQ(get_hits({0, 0}), "ca");
  c->Add<CanvasGroup>()->SetBlocksRaycasts(false);
  EXPECT_EQ(get_hits({0, 0}), "a");
  b->Get<Image>()->SetRaycastTarget(true);
  a->Add<Mask>();
  // Now b spans -20 to 80 but shows only within a, up to 50: 40 hits both, 60 neither.
  b->SetLocalPosition({30, 0, 0});
  EXPECT_EQ(get_hits({40, 0}), "ba");
  EXPECT_EQ(get_hits({60, 0}), "") << "clipped away";

  const Ref<SceneObject> eye = SceneObject::Create("camera");
  const Ref<Camera> camera = eye->Add<Camera>();
  camera->SetOrthographic(true);
  canvas.GetObject()->Get<Canvas>()->SetCamera(camera);
  canvas.GetObject()->Get<Canvas>()->SetRenderMode(RenderMode::ScreenCamera);
  EXPECT_EQ(get_hits({40, 0}), "ba");
  camera->SetEnabled(false);
  EXPECT_EQ(get_hits({40, 0}), "");

  camera->SetEnabled(true);
  camera->SetOrthographic(false);
  canvas.GetObject()->Get<Canvas>()->SetRenderMode(RenderMode::World);
  // Ten units in front. At -10 the line through the point would still cross the canvas, so hits
  // behind the camera must be left out.
  canvas.GetObject()->SetPosition({0, 0, 10});
  EXPECT_EQ(get_hits({0, 0}), "ba");
  canvas.GetObject()->SetPosition({0, 0, -10});
  EXPECT_EQ(get_hits({0, 0}), "") << "behind the camera";
}

TEST(Selectable, FadesBetweenItsColoursOnlyWhileVisible) {
  TestCanvas canvas;
  const Ref<SceneObject> screen = canvas.Add({0, 0, 400, 200});
  const Ref<CanvasGroup> group = screen->Add<CanvasGroup>();
  const Ref<SceneObject> object = canvas.Add({0, 0, 100, 50}, screen);
  const Ref<Button> button = object->Add<Button>();
  const auto get_opacity = [](const Ref<SceneObject>& control) {
    return control->Get<Image>()->GetTint().A;
  };
  const float disabled = button->GetColors().Disabled.A;
  // Without this step the button would count as just made and take the disabled look at once, as
  // the last case below does.
  canvas.Step();
  button->SetInteractable(false);
  EXPECT_EQ(get_opacity(object), 1);
  canvas.Step();
  EXPECT_GT(get_opacity(object), disabled);
  button->SetInteractable(true);

  group->SetInteractable(false);
  group->SetAlpha(0);
  for (int i = 0; i < 9; i++) canvas.Step();
  // No step runs after the group comes back, so the full tint can't come from a fade; a control
  // that returns to view takes its look at once.
  group->SetInteractable(true);
  group->SetAlpha(1);
  EXPECT_EQ(get_opacity(object), 1) << "a screen comes back";
  const Ref<SceneObject> locked = canvas.Add({0, 0, 100, 50}, screen);
  locked->Add<Button>()->SetInteractable(false);
  EXPECT_EQ(get_opacity(locked), disabled) << "it has just been made";
}

TEST(Slider, FollowsTheFinger) {
  TestCanvas canvas;
  const Ref<SceneObject> object = canvas.Add({0, 0, 200, 20});
  const Ref<Slider> slider = object->Add<Slider>();
  const Ref<RectTransform> handle = canvas.Add({0, 0, 10, 10}, object)->Get<RectTransform>();
  slider->SetHandle(handle);
  std::vector<float> values;
  const Subscription changes =
      slider->OnValueChanged.Subscribe([&](float value) { values.push_back(value); });
  slider->SetMax(10);
  slider->SetWholeNumbers(true);
  // The track goes from -100 to 100 for values 0 to 10, so the centre gives 5. 33 gives 6.65 and
  // 34 gives 6.7, both rounded to 7 and so reported once. The height of 300 doesn't matter while
  // the finger is down.
  canvas.Press({0, 0});
  canvas.Move({33, 300});
  canvas.Move({34, 300});
  // The release doesn't move the value to 10. Then -5 is limited to 0, which puts the handle at
  // the left end, -100.
  canvas.Lift({999, 0});
  slider->SetValue(-5);
  EXPECT_EQ(values, (std::vector<float>{5, 7, 0}));
  EXPECT_EQ(handle->GetObject()->GetLocalPosition().X, -100);
}

TEST(Button, IsPressedByItsKeyOnlyIfAFingerCouldPressIt) {
  TestCanvas canvas;
  Log log;
  const Ref<SceneObject> object = canvas.Add({0, 0, 100, 50});
  const Ref<RectTransform> face = canvas.Add({0, 0, 80, 40}, object)->Get<RectTransform>();
  object->Add<Button>()->SetKey('a');
  object->Get<Button>()->SetFace(face);
  log.Listen("button", object);
  const auto set_key = [&](bool is_down) {
    InputEvents::SetKey('a', is_down);
    canvas.Step();
    return log.Take();
  };

  EXPECT_EQ(set_key(true), "button down, button click") << "a fight can't wait for the release";
  EXPECT_EQ(set_key(true), "") << "the keyboard repeats it";
  EXPECT_EQ(Input::GetTouchCount(), 0);
  EXPECT_LT(face->GetAnchoredPosition().Y, 0);
  EXPECT_EQ(set_key(false), "button up");
  EXPECT_EQ(face->GetAnchoredPosition().Y, 0);

  set_key(true);
  // The log was emptied by set_key, so these are the tap's own down and click; the up is held back
  // until the key is released as well.
  canvas.Tap({0, 0});
  EXPECT_EQ(log.Take(), "button down, button click") << "the key still holds it";
  EXPECT_EQ(set_key(false), "button up");

  const auto press_key = [&] {
    const std::string down = set_key(true);
    return down + set_key(false);
  };
  // The veil has no button but lies on top, where a finger would reach it first; so the key does
  // nothing, not even to the veil.
  const Ref<SceneObject> veil = canvas.Add({0, 0, 300, 300});
  log.Listen("veil", veil);
  EXPECT_EQ(press_key(), "");
  veil->SetActive(false);
  object->SetLocalPosition({4000, 0, 0});
  EXPECT_EQ(press_key(), "") << "it waits beside the screen";
  object->SetLocalPosition({});

  const Ref<SceneObject> other = canvas.Add({0, 200, 100, 50});
  other->Add<Button>()->SetKey('a');
  EXPECT_EQ(press_key(), "") << "nobody knows which is meant";
  // Escape presses only the control that got this key last.
  other->Get<Button>()->SetKey(KeyCode::ESCAPE);
  object->Get<Button>()->SetKey(KeyCode::ESCAPE);
  // Unlike the letter, Escape clicks on release, and it counts as taken while it is held.
  InputEvents::SetKey(KeyCode::ESCAPE, true);
  canvas.Step();
  EXPECT_EQ(log.Take(), "button down");
  EXPECT_TRUE(PointerInputModule::IsKeyTaken(KeyCode::ESCAPE));
  InputEvents::SetKey(KeyCode::ESCAPE, false);
  canvas.Step();
  EXPECT_EQ(log.Take(), "button up, button click");
  EXPECT_FALSE(PointerInputModule::IsKeyTaken(KeyCode::ESCAPE));
  object->Get<Button>()->SetKey('a');
  other->Get<Button>()->SetKey('a');
  // A control that can't interact doesn't compete for the key, so the first button has it to
  // itself again.
  other->Get<Button>()->SetInteractable(false);
  EXPECT_EQ(press_key(), "button down, button clickbutton up");

  // Placed beside the button, so it is the active field and not a cover that stops the key.
  canvas.Add({200, 0, 100, 50})->Add<InputField>()->Activate();
  EXPECT_EQ(press_key(), "") << "the player is writing";
}

}  // namespace
}  // namespace Pellix
