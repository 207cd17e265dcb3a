#include "platform/ui/rect_transform.h"

#include <gtest/gtest.h>

#include "platform/scenes/scene_object.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

Ref<RectTransform> AddFrame(const Ref<SceneObject>& parent) {
  const Ref<SceneObject> object = SceneObject::Create("frame");
  const Ref<RectTransform> frame = object->Add<RectTransform>();
  object->SetParent(parent, Keep::Local);
  return frame;
}

TEST(RectTransform, UpdatesAtOnceWhenItsParentIsResized) {
  const TestApplication application;
  const Ref<RectTransform> parent = AddFrame(nullptr);
  parent->SetSizeDelta({200, 100});
  struct Case {
    const char* Name;
    Vector2 AnchorMin, AnchorMax, Pivot, SizeDelta, Position;
    Vector2 Corner, Size;            // In a parent of 200 × 100.
    Vector2 LaterCorner, LaterSize;  // In a parent of 400 × 200.
  };
  for (const Case& c : {
           Case{"centred",
                {.5, .5},
                {.5, .5},
                {.5, .5},
                {20, 10},
                {0, 0},
                {-10, -5},
                {20, 10},
                {-10, -5},
                {20, 10}},
           Case{"stretched",
                {0, 0},
                {1, 1},
                {.5, .5},
                {0, 0},
                {0, 0},
                {-100, -50},
                {200, 100},
                {-200, -100},
                {400, 200}},
           Case{"upper left corner",
                {0, 1},
                {0, 1},
                {0, 1},
                {30, 20},
                {5, -5},
                {-95, 25},
                {30, 20},
                {-195, 75},
                {30, 20}},
           Case{"right half with a margin",
                {.5, 0},
                {1, 1},
                {0, .5},
                {-10, -10},
                {5, 0},
                {5, -45},
                {90, 90},
                {5, -95},
                {190, 190}},
       }) {
    SCOPED_TRACE(c.Name);
    parent->SetSizeDelta({200, 100});
    const Ref<RectTransform> frame = AddFrame(parent->GetObject());
    frame->SetAnchorMin(c.AnchorMin);
    frame->SetAnchorMax(c.AnchorMax);
    frame->SetPivot(c.Pivot);
    frame->SetSizeDelta(c.SizeDelta);
    frame->SetAnchoredPosition(c.Position);
    const auto get_corner = [&] {
      const Vector3& position = frame->GetObject()->GetLocalPosition();
      return Vector2{position.X + frame->GetRect().X, position.Y + frame->GetRect().Y};
    };
    const auto get_size = [&] { return Vector2{frame->GetRect().Width, frame->GetRect().Height}; };
    EXPECT_EQ(get_corner(), c.Corner);
    EXPECT_EQ(get_size(), c.Size);
    parent->SetSizeDelta({400, 200});
    EXPECT_EQ(get_corner(), c.LaterCorner);
    EXPECT_EQ(get_size(), c.LaterSize);
    EXPECT_EQ(frame->GetAnchoredPosition(), c.Position);
  }
}

TEST(RectTransform, OffsetsMeasureItsCornersFromTheAnchors) {
  const TestApplication application;
  const Ref<RectTransform> parent = AddFrame(nullptr);
  const Ref<RectTransform> frame = AddFrame(parent->GetObject());
  frame->SetAnchorMin({0, 0});
  frame->SetAnchorMax({1, 1});
  frame->SetPivot({0.2F, 0.7F});
  frame->SetOffsetMin({10, 20});
  frame->SetOffsetMax({-30, -5});
  EXPECT_EQ(frame->GetOffsetMin(), (Vector2{10, 20}));
  EXPECT_EQ(frame->GetOffsetMax(), (Vector2{-30, -5}));
  EXPECT_EQ((Vector2{frame->GetRect().Width, frame->GetRect().Height}), (Vector2{60, 75}));
}

TEST(RectTransform, AdaptsItsSizeToANewParent) {
  const TestApplication application;
  const Ref<RectTransform> narrow = AddFrame(nullptr);
  const Ref<RectTransform> wide = AddFrame(nullptr);
  wide->SetSizeDelta({500, 100});
  const Ref<RectTransform> frame = AddFrame(narrow->GetObject());
  frame->SetAnchorMin({0, 0});
  frame->SetAnchorMax({1, 1});
  frame->SetSizeDelta({0, 0});

  frame->GetObject()->SetParent(wide->GetObject(), Keep::Local);
  EXPECT_EQ(frame->GetRect().Width, 500);
  const Ref<SceneObject> copy = SceneObject::Copy(frame->GetObject(), narrow->GetObject());
  EXPECT_EQ(copy->Get<RectTransform>()->GetRect().Width, 100);

  const Ref<RectTransform> held = AddFrame(wide->GetObject());
  held->SetAnchorMin({1, 1});
  held->SetAnchorMax({1, 1});
  const Vector3 place = held->GetObject()->GetPosition();
  held->GetObject()->SetParent(narrow->GetObject());
  EXPECT_EQ(held->GetObject()->GetPosition(), place);
}

}  // namespace
}  // namespace Pellix
