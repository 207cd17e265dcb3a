/*
 * Measures what the user interface costs: whole frames with unchanged, moving, scrolled or newly
 * worded elements, updates of a canvas alone, and the opening of complete screens. Screenful
 * builds the canvas, and its Measure applies a change and steps a frame in each iteration.
 * ChangeOne calls Merge instead, which leaves the drawing out. OpenLoadedScreen works with real
 * screen classes and stops the clock while they load and close.
 */
#include <string>
#include <vector>

#include "compare.h"
#include "platform/rendering/back_end.h"
#include "platform/rendering/drawing.h"
#include "platform/rendering/screen.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvases.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/mask.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_view.h"
#include "screens/base/game_screen.h"
#include "testing/picture_application.h"
#include "testing/test_screens.h"
#include "ui/bindings/btn_template_primary_elements.h"
#include "ui/bindings/hud_elements.h"
#include "ui/bindings/transition_elements.h"

namespace Pellix {
namespace {

/// A canvas full of buttons side by side, each of them a picture with a text.
class Screenful {
 public:
  // Each pass adds two elements, a picture and its label, so 2,000 elements are 1,000 buttons. At
  // least 2 are needed, as GetLabel takes the first label without a check.
  explicit Screenful(int element_count) {
    canvas_->Add<Canvas>();
    const auto texture = CreateAsset<Texture2D>("atlas", 64, 64);
    const auto sprite = CreateAsset<Sprite>("button", texture, Rect{0, 0, 64, 64});
    for (int i = 0; i < element_count / 2; i++) {
      const Ref<SceneObject> picture = Add<Image>(canvas_, i);
      picture->Get<Image>()->SetSprite(sprite);
      // The place of -1 leaves the label at its default position within its picture.
      labels_.push_back(Add<Label>(picture, -1)->Get<Label>());
      labels_.back()->SetText("Button " + std::to_string(i));
    }
    // A low resolution, since the drawing itself shouldn't count.
    Screen::RequestResolution(16, 9);
    // Work that only the first frames have to do is over before anything is measured.
    for (int i = 0; i < 2; i++) Step();
  }

  /// Makes a list of all elements, of which a hundred can be seen.
  ScrollView& MakeList() {
    const Ref<SceneObject> list = canvas_->AddChild("list");
    const Ref<SceneObject> window = list->AddChild("window");
    const Ref<SceneObject> rows = window->AddChild("rows");
    // With cells of 80 by 18, this window shows 5 columns and 10 rows: 50 pictures with their
    // labels, which are the hundred visible elements.
    window->Add<RectTransform>()->SetSizeDelta({400, 180});
    window->Add<Mask>();
    rows->Add<RectTransform>();
    rows->Add<GridLayout>()->CellSize = {80, 18};
    // A label's parent is its picture, so this moves whole buttons into the grid.
    for (const Ref<Label>& label : labels_) label->GetObject()->GetParent()->SetParent(rows);
    const Ref<ScrollView> view = list->Add<ScrollView>();
    view->SetHorizontal(false);
    Step();
    // The reference outlives the local Ref, so it relies on the list, as a child of the canvas, to
    // keep the view alive.
    return *view;
  }

  void Step() { application_.Step(1 / 60.0); }
  /// Updates the canvases after a change, without drawing them.
  void Merge() {
    for (Canvas* canvas : Canvases::GetShowing()) canvas->GetContent().Merge(*canvas);
  }
  Label& GetLabel() { return *labels_.front(); }

  /// Steps frames, and reports their average number of draw calls and uploads.
  template <class Act>
  void Measure(benchmark::State& state, Act act) {
    // The counters already include the frames stepped earlier, so only the difference across the
    // loop is reported.
    const DrawStatistics before = Drawing::GetBackEnd()->GetStatistics();
    for ([[maybe_unused]] const auto _ : state) {
      act();
      Step();
    }
    const DrawStatistics after = Drawing::GetBackEnd()->GetStatistics();
    state.SetLabel(std::to_string((after.DrawCalls - before.DrawCalls) / state.iterations()) +
                   " draw calls, " +
                   std::to_string((after.Uploads - before.Uploads) / state.iterations()) +
                   " uploads");
  }

 private:
  template <class T>
  static Ref<SceneObject> Add(const Ref<SceneObject>& parent, int place) {
    const Ref<SceneObject> object = SceneObject::Create("element");
    object->Add<T>();
    object->SetParent(parent, Keep::Local);
    // No RectTransform is added by hand here: the component T has to bring it along.
    const Ref<RectTransform> frame = object->Get<RectTransform>();
    frame->SetSizeDelta({80, 18});
    if (place >= 0) {
      // Rows of 20, with gaps of 4 and 2 around elements of 80 by 18. Place 45 is column 5 of row
      // 2, at x = 5 * 84 - 840 = -420 and y = 2 * 20 - 500 = -460. The division is one of
      // integers, which yields the row.
      frame->SetAnchoredPosition(
          {static_cast<float>(place % 20 * 84 - 840), static_cast<float>(place / 20 * 20 - 500)});
    }
    return object;
  }

  // Comes first, so that the application exists before the canvas is created and outlives it.
  PictureApplication application_;
  Ref<SceneObject> canvas_ = SceneObject::Create("canvas");
  std::vector<Ref<Label>> labels_;
};

void ShowUnchanged(benchmark::State& state) {
  Screenful screen(2000);
  screen.Measure(state, [] {});
}

void ShowMoving(benchmark::State& state) {
  Screenful screen(300);
  float angle = 0;
  screen.Measure(state, [&] {
    screen.GetLabel().GetObject()->SetLocalEulerAngles({0, 0, angle += 1});
  });
}

void Scroll(benchmark::State& state) {
  Screenful screen(2000);
  ScrollView& list = screen.MakeList();
  int i = 0;
  screen.Measure(state, [&] {
    // Runs from 0 to 0.99 in steps of 0.01 and then jumps back to 0.
    list.SetNormalizedPosition({0, static_cast<float>(i++ % 100) / 100});
  });
}

template <int ElementCount>
void SetLabel(benchmark::State& state) {
  Screenful screen(ElementCount);
  int i = 0;
  // Two texts take turns, so that each frame finds a text that differs from the last one.
  screen.Measure(state, [&] { screen.GetLabel().SetText(i++ % 2 == 0 ? "Ready" : "Steady"); });
}

// Adds nothing of its own, so the cost is that of the HUD's template and the base class.
class BareHud final : public Vantor::GameScreen<Vantor::HudElements> {};

class ScreenOfButtons final : public Vantor::GameScreen<Vantor::TransitionElements> {
  void OnGameScreenLoaded() override {
    // The number of buttons determines the 200 elements named in RegisterUiBenchmarks, so the two
    // belong together.
    for (int i = 0; i < 28; i++) {
      AddTemplateItem(buttons_, GetElements().GetRootImage()).GetBtnLabel().SetText("Button");
    }
  }

  TemplateLoader<Vantor::BtnTemplatePrimaryElements> buttons_{*this};
};

/// Opens a screen whose template is in memory, and steps its first frame, without the drawing.
template <class Subject>
void OpenLoadedScreen(benchmark::State& state) {
  Vantor::TestScreens screens;
  for ([[maybe_unused]] const auto _ : state) {
    state.PauseTiming();
    const Ref<Subject> screen = CreateScreen<Subject>();
    screen->Load();
    // Loading may take several steps. Waiting here, with the clock stopped, keeps it out of the
    // time for opening.
    screens.WaitFor([&] { return screen->IsLoaded(); });
    state.ResumeTiming();
    screen->Open();
    screens.Step();
    state.PauseTiming();
    // Destroys the screen untimed, so each iteration opens a new one and none pile up.
    screen->Close(/*destroy=*/true);
    state.ResumeTiming();
  }
}

/// Changes an element's text, moves it, and disables and enables it.
template <int ElementCount>
void ChangeOne(benchmark::State& state) {
  Screenful screen(ElementCount);
  SceneObject& object = *screen.GetLabel().GetObject();
  int i = 0;
  for ([[maybe_unused]] const auto _ : state) {
    const bool is_even = i++ % 2 == 0;
    screen.GetLabel().SetText(is_even ? "Ready" : "Steady");
    // A merge follows each change. With a single one at the end, the changes would be handled
    // together, and hiding and showing would cancel out.
    screen.Merge();
    object.SetLocalPosition({is_even ? 1.0F : 0.0F, 0, 0});
    screen.Merge();
    // Ends with true, so the next pass starts with an active element again.
    for (const bool is_active : {false, true}) {
      object.SetActive(is_active);
      screen.Merge();
    }
  }
}

}  // namespace

void RegisterUiBenchmarks() {
  Limit("frame of 2,000 unchanged elements of the user interface", 4000, ShowUnchanged);
  Limit("frame of 300 elements, one of which moves", 3000, ShowMoving);
  Limit("frame of 300 elements with a new text", 3000, SetLabel<300>);
  Limit("frame of 2,000 elements with a new text", 8000, SetLabel<2000>);
  // The same changes on canvases of different size show how far the cost of one change depends on
  // the elements around it.
  Compare("four changes to one of 2,000 elements", ChangeOne<2000>, "to one of 200",
          ChangeOne<200>);
  Limit("frame of a list of 2,000 elements that scrolls", 4000, Scroll);
  Limit("opening a loaded screen of 200 elements", 4000, OpenLoadedScreen<ScreenOfButtons>);
  Limit("opening the loaded HUD, of 375 elements", 8000, OpenLoadedScreen<BareHud>);
}

}  // namespace Pellix
