#include "platform/ui/canvas.h"

#include <gtest/gtest.h>

#include "platform/input/input.h"
#include "platform/rendering/back_end.h"
#include "platform/rendering/camera.h"
#include "platform/rendering/drawing.h"
#include "platform/rendering/mesh_renderer.h"
#include "platform/rendering/quality_settings.h"
#include "platform/rendering/screen.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/button.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/mask.h"
#include "platform/ui/mesh_effect.h"
#include "platform/ui/pointer_input_module.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_view.h"
#include "testing/allocation_counter.h"
#include "testing/picture_application.h"

namespace Pellix {
namespace {

constexpr int kUiLayer = 5;

Ref<Camera> AddCamera(const Vector3& position, float depth) {
  const Ref<SceneObject> object = SceneObject::Create("camera");
  object->SetPosition(position);
  object->SetLayer(kUiLayer);
  const Ref<Camera> camera = object->Add<Camera>();
  camera->SetDepth(depth);
  camera->SetCullingMask(1 << kUiLayer);
  camera->SetClearMode(ClearMode::DepthOnly);
  camera->SetOrthographic(true);
  camera->SetOrthographicSize(static_cast<float>(Screen::GetHeight()) / 2);
  camera->SetNearPlane(-camera->GetFarPlane());
  return camera;
}

/// Adds a canvas in front of `camera`, or an overlay if that is null. The screen is 640 units wide.
Ref<Canvas> AddCanvas(const Ref<Camera>& camera) {
  const Ref<SceneObject> object = SceneObject::Create("canvas");
  object->SetLayer(kUiLayer);
  if (camera) object->SetParent(camera->GetObject(), Keep::Local);
  const Ref<Canvas> canvas = object->Add<Canvas>();
  canvas->SetRenderMode(camera ? RenderMode::ScreenCamera : RenderMode::ScreenOverlay);
  canvas->SetCamera(camera);
  object->Add<CanvasScaler>()->SetReferenceResolution({640, 360});
  return canvas;
}

Ref<Image> AddImage(const Ref<SceneObject>& parent, const Rect& place, const Color& color) {
  const Ref<SceneObject> object = SceneObject::Create("image");
  object->SetLayer(kUiLayer);
  const Ref<Image> image = object->Add<Image>();
  object->SetParent(parent, Keep::Local);
  const Ref<RectTransform> frame = object->Get<RectTransform>();
  frame->SetAnchoredPosition({place.X, place.Y});
  frame->SetSizeDelta({place.Width, place.Height});
  image->SetColor(color);
  return image;
}

constexpr Color kRed = {0.9F, 0.2F, 0.2F, 1};
constexpr Color kGreen = {0.2F, 0.8F, 0.3F, 1};
constexpr Color kBlue = {0.2F, 0.3F, 0.9F, 1};

Ref<Label> AddLabel(const Ref<SceneObject>& parent, std::string_view text) {
  const Ref<Label> label = parent->AddChild("label")->Add<Label>();
  label->SetText(text);
  return label;
}

TEST(Canvas, FillsTheViewOfItsCamera) {
  PictureApplication application;
  const Ref<Camera> camera = AddCamera({0, 100, 0}, 0);
  const Ref<Canvas> canvas = AddCanvas(camera);
  const Ref<SceneObject> object = canvas->GetObject();
  EXPECT_EQ(object->GetPosition(), (Vector3{0, 100, 0}));
  EXPECT_EQ(object->GetLocalScale(), Vector3::One() * 0.5F) << "pixels for each unit";
  EXPECT_EQ(object->Get<RectTransform>()->GetRect(), (Rect{-320, -180, 640, 360}));
  const Ref<Canvas> overlay = AddCanvas(nullptr);
  EXPECT_EQ(overlay->GetObject()->GetPosition(), (Vector3{160, 90, 0}));
  overlay->GetObject()->Get<CanvasScaler>()->SetMatch(1);
  EXPECT_EQ(overlay->GetObject()->Get<RectTransform>()->GetRect().Height, 360);

  Screen::RequestResolution(640, 180);
  application.Step();
  EXPECT_EQ(object->GetLocalScale(), Vector3::One());
  EXPECT_EQ(object->Get<RectTransform>()->GetRect().Height, 180);
  EXPECT_EQ(overlay->GetObject()->GetLocalScale(), Vector3::One() * 0.5F);
}

TEST(Canvas, DoesNotFillTheScreenIfItOverridesSorting) {
  TestApplication application;
  const std::unique_ptr<SceneObject> blueprint = SceneObject::CreateBlueprint("screen");
  const Ref<RectTransform> frame = blueprint->Add<RectTransform>();
  frame->SetAnchorMin({0, 0});
  frame->SetAnchorMax({1, 1});
  frame->SetSizeDelta({-40, -20});
  blueprint->Add<Canvas>()->SetOverridesSorting(true);
  const Ref<SceneObject> screen = SceneObject::Copy(Ref(blueprint.get()));
  application.Step();
  screen->SetParent(AddCanvas(nullptr)->GetObject(), Keep::Local);
  EXPECT_EQ(screen->Get<RectTransform>()->GetRect().Width, 600);
}

/// Makes the upper vertices white.
class Dawn final : public MeshEffect {
  void ModifyMesh(MeshBuilder& mesh) override {
    for (GraphicVertex& vertex : mesh.Vertices) {
      if (vertex.Position.Y > 0) vertex.Tint = {255, 255, 255};
    }
  }
};

TEST(Canvas, DrawsGraphicsInTreeOrderUnlessACanvasOverridesSorting) {
  PictureApplication application;
  const Ref<Camera> camera = AddCamera({0, 100, 0}, 0);
  const Ref<SceneObject> canvas = AddCanvas(camera)->GetObject();

  // Children are in front of their parent and of earlier siblings, whatever their depths.
  const Ref<Image> first = AddImage(canvas, {-240, 80, 120, 120}, kRed);
  AddImage(first->GetObject(), {30, -30, 100, 100}, kGreen);
  const Ref<Image> second = AddImage(canvas, {-190, 80, 60, 40}, kBlue);
  second->GetObject()->SetLocalPosition({-190, 80, 500});

  // Two nested masks with an image in the inner one, all half transparent.
  const Ref<Image> mask = AddImage(canvas, {-60, 80, 120, 120}, kBlue);
  mask->GetObject()->Add<Mask>();
  mask->GetObject()->Add<CanvasGroup>()->SetAlpha(0.5F);
  const Ref<Image> inner = AddImage(mask->GetObject(), {40, 0, 80, 80}, kRed);
  inner->GetObject()->Add<Mask>();
  AddImage(inner->GetObject(), {0, 30, 60, 60}, kGreen);

  // The first canvas has the higher sorting order, so it covers the second.
  for (const int order : {2, 1}) {
    const Ref<Image> root =
        AddImage(canvas, {100.0F + 20 * static_cast<float>(order), 80, 100, 100},
                 order == 2 ? kGreen : kRed);
    const Ref<Canvas> screen = root->GetObject()->Add<Canvas>();
    screen->SetOverridesSorting(true);
    screen->SetSortingOrder(order);
  }

  // Images with a bordered sprite, a partial fill, a mesh effect and a tint.
  constexpr int kSide = 20;
  constexpr int kEdge = 8;
  const auto texture =
      CreateAsset<Texture2D>("frame", kSide, kSide, TextureFormat::Rgba32, /*has_mipmaps=*/false);
  std::vector<Color32> pixels;
  for (int i = 0; i < kSide * kSide; i++) {
    const auto is_inside = [](int place) { return place >= kEdge && place < kSide - kEdge; };
    const bool is_middle = is_inside(i % kSide) && is_inside(i / kSide);
    pixels.push_back(is_middle ? Color32(255, 255, 0) : Color32(120, 120, 120));
  }
  texture->SetPixels(pixels);
  texture->SetFilterMode(FilterMode::Point);
  const auto framed =
      CreateAsset<Sprite>("framed", texture, Rect{0, 0, 20, 20}, SpriteBorder{8, 8, 8, 8});
  AddImage(canvas, {-240, -90, 120, 80}, {1, 1, 1, 1})->SetSprite(framed);
  const Ref<Image> filled = AddImage(canvas, {-90, -90, 120, 80}, {1, 1, 1, 1});
  filled->SetSprite(CreateAsset<Sprite>("plain", texture, Rect{0, 0, 20, 20}));
  filled->SetFillAmount(0.6F);
  const Ref<Image> dawn = AddImage(canvas, {60, -90, 120, 80}, kBlue);
  dawn->GetObject()->Add<Dawn>();
  const Ref<Image> tinted = AddImage(canvas, {210, -90, 120, 80}, {1, 1, 1, 1});
  tinted->CrossFadeColor(kRed, 0, /*ignores_time_scale=*/true, /*fades_alpha=*/true);
  EXPECT_EQ(application.Compare("canvas"), "");
}

TEST(Canvas, KeepsImagesSharpAtTheLowestQualityLevel) {
  PictureApplication application;
  const Ref<SceneObject> canvas = AddCanvas(AddCamera({0, 100, 0}, 0))->GetObject();
  const auto stripes = CreateAsset<Texture2D>("stripes", 2, 2);
  const Color32 black(0, 0, 0);
  const Color32 white(255, 255, 255);
  stripes->SetPixels(std::vector{black, white, black, white});
  stripes->SetFilterMode(FilterMode::Point);
  AddImage(canvas, {0, 0, 80, 80}, {1, 1, 1, 1})
      ->SetSprite(CreateAsset<Sprite>("stripes", stripes, Rect{0, 0, 2, 2}));
  const std::vector<Color32> pixels = application.TakePicture().Pixels;
  QualitySettings::SetLevel(0);
  EXPECT_TRUE(application.TakePicture().Pixels == pixels);
}

TEST(Canvas, IsOnlyDrawnByItsOwnCamera) {
  PictureApplication application;
  // Both cameras see the same place and the same layers.
  const Ref<Camera> back = AddCamera({0, 100, 0}, 0);
  const Ref<Camera> front = AddCamera({0, 100, 0}, 1);
  AddImage(AddCanvas(back)->GetObject(), {0, 0, 200, 200}, kRed);
  const Ref<SceneObject> canvas = AddCanvas(front)->GetObject();
  AddImage(canvas, {0, 0, 100, 100}, kBlue);
  const Ref<SceneObject> effect = SceneObject::CreateCube();
  effect->SetLayer(kUiLayer);
  effect->SetParent(canvas, Keep::Local);
  effect->SetLocalScale({40, 40, 40});

  const auto count_calls = [&] {
    const int64_t before = Drawing::GetBackEnd()->GetStatistics().DrawCalls;
    application.Step();
    return Drawing::GetBackEnd()->GetStatistics().DrawCalls - before;
  };
  const auto get_middle = [&] { return application.TakePicture().Pixels[90 * 320 + 140]; };
  EXPECT_EQ(count_calls(), 3);
  EXPECT_EQ(get_middle(), Color32(kBlue));
  front->SetEnabled(false);
  EXPECT_EQ(count_calls(), 1) << "neither the canvas nor the effect";
  EXPECT_EQ(get_middle(), Color32(kRed));
  Destroy(back->GetObject());
  EXPECT_EQ(count_calls(), 0);

  AddImage(AddCanvas(nullptr)->GetObject(), {0, 0, 200, 200}, kGreen);
  EXPECT_EQ(get_middle(), Color32(kGreen));
}

TEST(Canvas, IsShownInTheWorldOrInFrontOfAPerspectiveCamera) {
  PictureApplication application;
  const Ref<Camera> camera = AddCamera({0, 0, -5}, 0);
  camera->SetOrthographic(false);
  camera->SetNearPlane(0.3F);
  camera->GetObject()->SetEulerAngles({0, 90, 0});
  const Ref<Canvas> screen = AddCanvas(camera);
  AddImage(screen->GetObject(), {-310, 170, 20, 20}, kRed);  // In the upper left corner.
  const auto get = [&](int x, int y) {
    return application.TakePicture().Pixels[static_cast<size_t>(y * 320 + x)];
  };
  EXPECT_EQ(get(1, 178), Color32(kRed));
  EXPECT_EQ(get(12, 178), Color32(0, 0, 0));

  const Ref<Canvas> world = AddCanvas(nullptr);
  world->SetRenderMode(RenderMode::World);
  world->GetObject()->SetPosition({4, 0, -5});
  world->GetObject()->SetEulerAngles({0, 90, 0});
  world->GetObject()->SetLocalScale(Vector3::One() * 0.01F);
  AddImage(world->GetObject(), {0, 0, 100, 100}, kBlue);
  EXPECT_EQ(get(160, 90), Color32(kBlue));
  world->GetObject()->SetPosition({-4, 0, -5});
  EXPECT_EQ(get(160, 90), Color32(0, 0, 0)) << "behind the camera";
}

TEST(Canvas, IsRebuiltOnlyAfterAChange) {
  PictureApplication application;
  const Ref<SceneObject> canvas = AddCanvas(AddCamera({0, 100, 0}, 0))->GetObject();
  const Ref<Image> moved = AddImage(canvas, {-100, 0, 50, 50}, kRed);
  const Ref<Image> still = AddImage(canvas, {100, 0, 50, 50}, kBlue);
  application.Step();
  const auto count_uploads = [&] {
    const int64_t before = Drawing::GetBackEnd()->GetStatistics().Uploads;
    application.Step();
    return Drawing::GetBackEnd()->GetStatistics().Uploads - before;
  };
  EXPECT_EQ(count_uploads(), 0);
  const auto show = [&] { return application.TakePicture().Pixels[90 * 320 + 160]; };
  const auto change = [&](const char* name, const std::function<void()>& act, Color32 expected) {
    SCOPED_TRACE(name);
    act();
    EXPECT_EQ(show(), expected);
    EXPECT_EQ(count_uploads(), 0);
  };
  const Color32 nothing = show();
  change(
      "moves",
      [&] {
        moved->GetObject()->SetLocalPosition({0, 0, 0});
      },
      Color32(kRed));
  change(
      "moves over it",
      [&] {
        still->GetObject()->SetLocalPosition({0, 0, 0});
      },
      Color32(kBlue));
  change(
      "changes places", [&] { moved->GetObject()->SetSiblingIndex(1); }, Color32(kRed));
  change(
      "fades",
      [&] {
        moved->SetColor({kRed.R, kRed.G, kRed.B, 0});
      },
      Color32(kBlue));
  change(
      "is recoloured", [&] { moved->SetColor(kGreen); }, Color32(kGreen));
  change(
      "is deactivated", [&] { moved->GetObject()->SetActive(false); }, Color32(kBlue));
  change(
      "shrinks",
      [&] {
        still->GetObject()->Get<RectTransform>()->SetSizeDelta({0, 0});
      },
      nothing);
  change(
      "becomes active", [&] { moved->GetObject()->SetActive(true); }, Color32(kGreen));
  const Ref<CanvasGroup> group = canvas->Add<CanvasGroup>();
  change(
      "is hidden with its group", [&] { group->SetAlpha(0); }, nothing);
  const Ref<SceneObject> other = AddCanvas(AddCamera({0, 100, 0}, 1))->GetObject();
  change(
      "goes to another canvas", [&] { moved->GetObject()->SetParent(other, Keep::Local); },
      Color32(kGreen));
  change(
      "is destroyed", [&] { Destroy(moved->GetObject()); }, nothing);
}

TEST(Canvas, HidesAGraphicThatIsEnabledInAHiddenGroup) {
  PictureApplication application;
  // An object below the canvas, since a change of the canvas itself would update everything.
  const Ref<SceneObject> panel = AddCanvas(nullptr)->GetObject()->AddChild("panel");
  panel->Add<RectTransform>();
  const Ref<Image> image = AddImage(panel, {0, 0, 100, 100}, kRed);
  const Ref<CanvasGroup> group = panel->Add<CanvasGroup>();
  const Picture shown = application.TakePicture();
  image->SetEnabled(false);
  const Picture empty = application.TakePicture();
  EXPECT_FALSE(empty.Pixels == shown.Pixels);
  group->SetAlpha(0);
  application.Step();
  image->SetEnabled(true);
  EXPECT_TRUE(application.TakePicture().Pixels == empty.Pixels);
}

TEST(Canvas, DoesNotTraverseItsTreeForANewText) {
  /// Counts how often its canvas traverses it.
  struct Witness final : CanvasPart {
    void Shape(const Canvas&, CanvasState&) override { Looks++; }
    int Looks = 0;
  };
  PictureApplication application;
  const Ref<SceneObject> canvas = AddCanvas(AddCamera({0, 100, 0}, 0))->GetObject();
  const Ref<Witness> witness = canvas->Add<Witness>();
  const Ref<SceneObject> list = AddImage(canvas, {0, 0, 333.3F, 217.7F}, kBlue)->GetObject();
  const Ref<SceneObject> window = AddImage(list, {0, 0, 333.3F, 217.7F}, kBlue)->GetObject();
  const Ref<SceneObject> rows = AddImage(window, {0, 0, 1, 1}, kBlue)->GetObject();
  list->Add<ScrollView>()->SetHorizontal(false);
  window->Add<Mask>();
  // Sizes whose sums are rounded, which must not count as a change.
  rows->Add<GridLayout>()->CellSize = {301.1F, 47.3F};
  Ref<Label> label;
  for (int i = 0; i < 1000; i++) {
    const Ref<SceneObject> row = AddImage(rows, {0, 0, 1, 1}, kRed)->GetObject();
    row->Add<LineLayout>(Axis::Horizontal);
    label = AddLabel(row, "Row");
  }
  list->Get<ScrollView>()->SetNormalizedPosition({0, 0});
  const auto set_texts = [&] {
    for (const char* text : {"Ready", "Steady"}) {
      label->SetText(text);
      application.Step();
    }
  };
  set_texts();
  set_texts();

  const AllocationCounter counter;
  witness->Looks = 0;
  application.Step();
  application.Step();
  EXPECT_EQ(witness->Looks, 0);
  set_texts();
  EXPECT_EQ(witness->Looks, 0) << "a new text costs only its page";
  EXPECT_EQ(counter.GetCount(), 0);
}

TEST(Canvas, ShowsAPressedButtonInItsPressedColour) {
  PictureApplication application;
  const Ref<Camera> camera = AddCamera({0, 100, 0}, 0);
  camera->GetObject()->Add<EventSystem>();
  camera->GetObject()->Add<PointerInputModule>();
  const Ref<SceneObject> canvas = AddCanvas(camera)->GetObject();
  canvas->Add<GraphicRaycaster>();
  const Ref<SceneObject> object = AddImage(canvas, {160, 90, 240, 100}, {1, 1, 1, 1})->GetObject();
  const Ref<Button> button = object->Add<Button>();
  button->SetColors({.Normal = kBlue, .Pressed = kRed});
  const Ref<Label> label = AddLabel(object, "Fight");
  label->SetFontSize(40);
  label->SetAlignment(TextAnchor::MiddleCenter);
  const Ref<Image> answer = AddImage(canvas, {-160, -90, 100, 100}, kGreen);
  answer->SetEnabled(false);
  const Subscription click = button->OnClick.Subscribe([&] { answer->SetEnabled(true); });
  const auto look = [&](size_t x, size_t y) {
    application.Step();
    application.Step(0.2);  // The fade is over.
    return application.TakePicture().Pixels[y * 320 + x];
  };
  EXPECT_EQ(look(190, 135), Color32(kBlue));

  InputEvents::MoveMouse({240, 135});
  InputEvents::SetMouseButton(0, true);
  EXPECT_EQ(look(190, 135), Color32(kRed));
  EXPECT_EQ(look(80, 45), Color32(0, 0, 0));
  InputEvents::SetMouseButton(0, false);
  EXPECT_EQ(look(190, 135), Color32(kBlue));
  EXPECT_EQ(look(80, 45), Color32(kGreen));
}

TEST(Image, CanBeFilledFromEachSideOrInACircle) {
  PictureApplication application;
  const Ref<SceneObject> canvas = AddCanvas(nullptr)->GetObject();
  // Four colours show which part of the sprite lies where.
  const auto texture = CreateAsset<Texture2D>("quarters", 2, 2);
  texture->SetPixels({{Color32(kRed), Color32(kGreen), Color32(kBlue), Color32()}});
  texture->SetFilterMode(FilterMode::Point);
  const auto sprite = CreateAsset<Sprite>("quarters", texture, Rect{0, 0, 2, 2});
  float x = -250;
  for (const FillMethod method : EnumTable<FillMethod>::GetValues()) {
    float y = 110;
    for (const float amount : {0.2F, 0.7F, 1.0F}) {
      const Ref<Image> image = AddImage(canvas, {x, y, 80, 80}, {1, 1, 1, 1});
      image->SetSprite(sprite);
      image->SetFillMethod(method);
      image->SetFillAmount(amount);
      y -= 110;
    }
    x += 100;
  }
  EXPECT_EQ(application.Compare("fills"), "");
}

TEST(Canvas, ShowsStandInsForDestroyedAssets) {
  PictureApplication application;
  std::vector<std::string> warnings;
  const Subscription console =
      Console::Subscribe([&](const std::string& message, const std::string&, ConsoleType) {
        warnings.push_back(message);
      });
  const Ref<SceneObject> canvas = AddCanvas(nullptr)->GetObject();
  const auto texture = CreateAsset<Texture2D>("lost", 4, 4);
  const Ref<Image> image = AddImage(canvas, {0, 0, 100, 100}, kGreen);
  image->SetSprite(CreateAsset<Sprite>("lost", texture, Rect{0, 0, 4, 4}));
  const auto material = CreateAsset<Material>(nullptr);
  image->SetMaterial(material);
  application.Step();
  warnings.clear();
  Destroy(texture);
  Destroy(material);
  EXPECT_EQ(application.TakePicture().Pixels[90 * 320 + 160], Color32(kGreen));
  const Ref<Image> nowhere = AddImage(canvas, {NAN, 0, 100, 100}, kRed);
  nowhere->GetObject()->SetName("nowhere");
  AddImage(canvas, {0, 0, 0, 0}, kRed);
  AddImage(canvas, {0, 0, -50, 20}, {0, 0, 0, 0});
  EXPECT_EQ(application.TakePicture().Pixels[90 * 320 + 160], Color32(kGreen));
  application.Step();
  EXPECT_EQ(warnings,
            (std::vector<std::string>{"The picture of image has been destroyed",
                                      "nowhere cannot be drawn: its place is not a number"}));
}

TEST(Graphic, AFadeCanIgnoreTheTimeScale) {
  TestApplication application;
  const Ref<Image> image = AddImage(AddCanvas(nullptr)->GetObject(), {0, 0, 50, 50}, kRed);
  application.Step();
  image->CrossFadeAlpha(0, 2, /*ignores_time_scale=*/false);
  application.Step(0.5);
  EXPECT_NEAR(image->GetTint().A, 0.75F, 0.001F);
  image->CrossFadeColor({0, 0, 0, 0}, 1, /*ignores_time_scale=*/true, /*fades_alpha=*/false);
  application.Step(5);
  EXPECT_EQ(image->GetTint().R, 0);
  EXPECT_NEAR(image->GetTint().A, 0.75F, 0.001F);
  EXPECT_EQ(image->GetColor().R, kRed.R) << "the colour itself stays";
}

}  // namespace
}  // namespace Pellix
