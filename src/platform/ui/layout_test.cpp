#include <gtest/gtest.h>

#include "platform/ui/button.h"
#include "platform/ui/label.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/mask.h"
#include "platform/ui/scroll_view.h"
#include "testing/test_canvas.h"

namespace Pellix {
namespace {

/// The object's upper left corner, measured from that of its parent.
Vector2 GetCorner(const Ref<SceneObject>& object) {
  const Rect& rect = object->Get<RectTransform>()->GetRect();
  const Rect& parent = object->GetParent()->Get<RectTransform>()->GetRect();
  const Vector3& position = object->GetLocalPosition();
  return {position.X + rect.X - parent.X, parent.GetTop() - position.Y - rect.GetTop()};
}

TEST(GridLayout, PlacesActiveChildrenInTheirOrder) {
  using Constraint = GridConstraint;
  struct Case {
    const char* Name;
    Axis Start;
    Constraint Limit;
    int Count;
    Vector2 Third, Fifth;
  };
  for (const Case& c : {
           Case{"as many as fit", Axis::Horizontal, Constraint::Flexible, 0, {125, 10}, {65, 45}},
           Case{"downwards", Axis::Vertical, Constraint::Flexible, 0, {65, 10}, {125, 10}},
           Case{"two columns", Axis::Horizontal, Constraint::FixedColumns, 2, {5, 45}, {5, 80}},
           Case{"two rows, downwards",
                Axis::Vertical,
                Constraint::FixedRows,
                2,
                {65, 10},
                {125, 10}},
       }) {
    SCOPED_TRACE(c.Name);
    TestCanvas canvas;
    const Ref<SceneObject> object = canvas.Add({0, 0, 190, 90});
    const Ref<GridLayout> grid = object->Add<GridLayout>();
    grid->CellSize = {50, 30};
    grid->Spacing = {10, 5};
    grid->Margins = {.Left = 5, .Top = 10};
    grid->StartAxis = c.Start;
    grid->Constraint = c.Limit;
    grid->ConstraintCount = c.Count;
    std::vector<Ref<SceneObject>> children;
    for (int i = 0; i < 6; i++) children.push_back(canvas.Add({0, 0, 10, 10}, object));
    children[1]->SetActive(false);
    children.erase(children.begin() + 1);
    EXPECT_EQ(children[0]->Get<RectTransform>()->GetRect().Width, 10) << "until the next frame";
    canvas.Step();
    EXPECT_EQ(children[0]->Get<RectTransform>()->GetRect().Width, 50);
    EXPECT_EQ(GetCorner(children[0]), (Vector2{5, 10}));
    EXPECT_EQ(GetCorner(children[2]), c.Third);
    EXPECT_EQ(GetCorner(children[4]), c.Fifth);
  }
}

TEST(LineLayout, GivesLabelsTheHeightOfTheirTexts) {
  TestCanvas canvas;
  const Ref<SceneObject> object = canvas.Add({0, 0, 200, 400});
  object->Add<LineLayout>()->Spacing = 3;
  const Ref<SceneObject> text = SceneObject::Create("text");
  const Ref<Label> label = text->Add<Label>();
  text->SetParent(object, Keep::Local);
  const Ref<SceneObject> image = canvas.Add({0, 0, 20, 30}, object);
  const Ref<SceneObject> inner = canvas.Add({0, 0, 20, 30}, object);
  inner->Add<LineLayout>(Axis::Horizontal);
  canvas.Add({0, 0, 70, 40}, inner);
  const Ref<SceneObject> last = canvas.Add({0, 0, 70, 10}, object);
  for (const char* words : {"short", "a text that needs several lines at this width"}) {
    label->SetText(words);
    canvas.Step();
    const float height = label->GetPreferredHeight(100);
    EXPECT_EQ(text->Get<RectTransform>()->GetRect().Height, height);
    EXPECT_EQ(GetCorner(image), (Vector2{0, height + 3}));
    EXPECT_EQ(GetCorner(last), (Vector2{0, height + 3 + 30 + 3 + 40 + 3}));
  }
}

/// A list with ten rows of 50 units, in a window of 200 units.
struct List {
  TestCanvas Canvas;
  Ref<SceneObject> Object = Canvas.Add({0, 0, 100, 200});
  Ref<ScrollView> View = Object->Add<ScrollView>();
  Ref<SceneObject> Window = Canvas.Add({0, 0, 100, 200}, Object);
  Ref<SceneObject> Rows = Canvas.Add({0, 0, 100, 200}, Window);

  List() {
    Window->Add<Mask>();
    View->SetHorizontal(false);
    Rows->Add<GridLayout>()->CellSize = {100, 50};
    for (int i = 0; i < 10; i++) AddRow();
    Canvas.Step();
  }
  Ref<SceneObject> AddRow() { return Canvas.Add({0, 0, 10, 10}, Rows); }
};

TEST(ScrollView, KeepsANewPositionThroughTheNextLayout) {
  List list;
  EXPECT_EQ(list.View->GetNormalizedPosition(), (Vector2{0, 1}));
  EXPECT_EQ(GetCorner(list.Rows), (Vector2{0, 0}));
  const Ref<SceneObject> added = list.AddRow();
  list.View->SetNormalizedPosition({0, 0});
  list.Canvas.Step();
  EXPECT_EQ(GetCorner(list.Rows), (Vector2{0, -350}));
  EXPECT_EQ(GetCorner(added), (Vector2{0, 500}));
  EXPECT_EQ(list.View->GetNormalizedPosition(), (Vector2{0, 0}));
}

TEST(ScrollView, KeepsItsPositionWhileLocked) {
  List list;
  list.View->SetNormalizedPosition({0, 0.5F});
  list.Canvas.Step();
  list.View->SetVertical(false);
  for (int i = 0; i < 10; i++) list.Canvas.Step();
  EXPECT_EQ(GetCorner(list.Rows), (Vector2{0, -150}));
}

TEST(ScrollView, FollowsOneFingerAtATime) {
  List list;
  list.Canvas.Press({0, -80}, 1);
  list.Canvas.Move({0, -60}, 1);
  list.Canvas.Press({0, 80}, 2);
  list.Canvas.Move({0, 0}, 2);
  list.Canvas.Lift({0, 0}, 2);
  list.Canvas.Move({0, 40}, 1);
  EXPECT_EQ(GetCorner(list.Rows).Y, -100);
}

TEST(ScrollView, DraggingOverAButtonScrollsInsteadOfClicking) {
  List list;
  const Ref<SceneObject> row = list.Rows->GetChild(1);
  const Ref<Button> button = row->Add<Button>();
  const Ref<ScrollView> idle = row->Add<ScrollView>();  // Leaves touches to the view around it.
  idle->SetHorizontal(false);
  idle->SetVertical(false);
  int clicks = 0;
  const Subscription subscription = button->OnClick.Subscribe([&] { clicks++; });
  list.Canvas.Press({0, 25});
  list.Canvas.Move({0, 30});
  list.Canvas.Lift({0, 30});
  EXPECT_EQ(clicks, 1) << "a finger that trembles";
  EXPECT_EQ(GetCorner(list.Rows).Y, 0);

  list.Canvas.Press({0, 25});
  list.Canvas.Move({0, 45});
  list.Canvas.Move({0, 75});
  EXPECT_EQ(GetCorner(list.Rows).Y, -30);
  EXPECT_GT(list.View->GetVelocity().Y, 0);
  list.Canvas.Lift({0, 75});
  EXPECT_EQ(clicks, 1);
  for (int i = 0; i < 200; i++) list.Canvas.Step();
  EXPECT_LT(GetCorner(list.Rows).Y, -30) << "it glides on";
  EXPECT_EQ(list.View->GetVelocity().Y, 0);

  list.Canvas.Press({0, 25});
  list.Canvas.Move({0, -100});
  list.Canvas.Move({0, -600});
  EXPECT_GT(GetCorner(list.Rows).Y, 0) << "beyond its edge";
  list.Canvas.Lift({0, -600});
  for (int i = 0; i < 100; i++) list.Canvas.Step();
  EXPECT_EQ(GetCorner(list.Rows).Y, 0);

  InputEvents::MoveMouse({500, 250});
  InputEvents::TurnWheel(-1);
  list.Canvas.Step();
  EXPECT_EQ(GetCorner(list.Rows).Y, -60);
}

TEST(LineLayout, AlignsItemsAndShrinksLongTexts) {
  TestCanvas canvas;
  const Ref<SceneObject> object = canvas.Add({0, 0, 300, 60});
  const Ref<LineLayout> row = object->Add<LineLayout>(Axis::Horizontal);
  row->Alignment = TextAnchor::MiddleCenter;
  const Ref<SceneObject> icon = canvas.Add({0, 0, 40, 20}, object);
  const auto get_width = [](const Ref<SceneObject>& of) {
    return of->Get<RectTransform>()->GetRect().Width;
  };
  canvas.Step();
  EXPECT_EQ(GetCorner(icon), (Vector2{130, 20}));

  const Ref<SceneObject> words = object->AddChild("words");
  words->Add<Label>()->SetText(std::string(200, 'm'));
  const Ref<LayoutItem> item = words->Add<LayoutItem>();
  item->Width = item->Height = Extent::Fit;
  canvas.Step();
  EXPECT_EQ(GetCorner(icon).X, 0);
  EXPECT_NEAR(get_width(words), 260, 0.01);

  row->FitsHeight = true;
  canvas.Step();
  EXPECT_EQ(object->Get<RectTransform>()->GetRect().Height,
            words->Get<Label>()->GetPreferredHeight(260));

  row->FitsWidth = true;
  canvas.Step();
  EXPECT_NEAR(get_width(object), 40 + words->Get<Label>()->GetPreferredWidth(), 0.01);
}

}  // namespace
}  // namespace Pellix
