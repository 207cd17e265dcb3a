/*
 * Writes small tables and pictures as source files, builds the content from them and checks what
 * the platform's classes make of the bundles. Except in the last test, Build must return no
 * problems before Open reads a bundle. Animations advance by Step with chosen times, so that they
 * can be checked at known moments. The last test expects problems instead and compares their text.
 */
#include "art/art_builder.h"

#include <gtest/gtest.h>

#include "content/content_database.h"
#include "content/schema/game_schema.h"
#include "content/schema/manifest_sheets.h"
#include "platform/animation/animator.h"
#include "platform/rendering/skinned_mesh_renderer.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/slider.h"
#include "testing/test_content.h"

namespace Vantor {
namespace {

class ArtBuilderTest : public testing::Test, protected TestContent {
 protected:
  // Tables of a lamp with two bones, a model at scale 2 and a controller without transitions. On
  // its own it has to build without problems, which the test of errors relies on. The empty line
  // at the end lets a test append further tables.
  static constexpr std::string_view kLamp =
      "[Bones: entries] | Bone | Parent | Position\n"
      "lamp             | foot\n"
      "                 | neck | foot   | 0 0.5 0\n"
      "\n"
      "[Shapes: entries] | Bone | Shape   | Size        | Color\n"
      "lamp              | foot | Box     | 0.2 0.6 0.2 | iron\n"
      "                  | neck | Capsule | 0.2 0.4 0.2 | glass\n"
      "\n"
      "[Colors] | Value\n"
      "iron     | 0.2 0.2 0.2\n"
      "glass    | 1 1 1\n"
      "\n"
      "[Materials] | Shader\n"
      "paint       | Pellix/Lit\n"
      "\n"
      "[Models] | Body | Material | Scale | glass\n"
      "red_lamp | lamp | paint    | 2     | 1 0 0\n"
      "\n"
      "[Parameters: entries] | Parameter | Type\n"
      "sleeper               | Tired     | Trigger\n"
      "\n"
      "[States: entries] | State | Clip\n"
      "sleeper           | awake\n"
      "                  | nod   | nod\n"
      "\n"
      "[Turns: entries] | Bone | 0     | 0.5\n"
      "nod              | neck | 0 0 0 | 80 0 0\n"
      "\n";

  Pellix::TestApplication application_;
};

TEST_F(ArtBuilderTest, BuildsAnimatedFigures) {
  Write("art/lamps/lamp.table", std::string(kLamp) +
                                    "[Animator] | Controller\n"
                                    "red_lamp   | sleeper\n"
                                    "\n"
                                    "[Objects]           | Position\n"
                                    "red_lamp/neck/moths | 0 0.2 0\n"
                                    "\n"
                                    "[Transitions: entries] | From  | To  | When\n"
                                    "sleeper                | awake | nod | Tired\n"
                                    "\n"
                                    "[Copies]  | Of\n"
                                    "blue_lamp | red_lamp\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  Pellix::ContentDatabase manifest(GetAssetManifestSchema());
  ASSERT_TRUE(
      manifest.ApplyPatch(ReadSheets("assets/assetbundles/android/asset_manifest.json.qvy")));
  EXPECT_EQ(manifest.GetString("blue_lamp", ManifestColumnId::BundleName), "lamps");

  const auto bundle = Open("content/assets/assetbundles/android/lamps.hd.assetbundle");
  const auto lamp =
      Pellix::SceneObject::Copy(Pellix::As<Pellix::SceneObject>(bundle->ReadNow("blue_lamp")));
  const auto moths = lamp->FindBelow("moths");
  // The model's scale of 2 moves the neck from 0.5 to 1, while the 0.2 of the object below it is
  // not scaled: 1 + 0.2 = 1.2.
  EXPECT_EQ(moths->GetPosition(), (Pellix::Vector3{0, 1.2F, 0}));
  const auto mesh = lamp->Get<Pellix::SkinnedMeshRenderer>()->GetSharedMesh();
  // The column glass in Models replaces the white of Colors for this model; the last vertex
  // belongs to the glass capsule.
  EXPECT_EQ(mesh->GetColors().back(), Pellix::Color32(255, 0, 0));
  // The foot reaches from -0.3 to 0.3 and the neck from 0.3 to 0.7, together a height of 1. Scale
  // 2 makes it 2, and half of that is 1.
  EXPECT_EQ(mesh->GetBounds().HalfSize, (Pellix::Vector3{0.2F, 1, 0.2F}));
  lamp->Get<Pellix::Animator>()->SetTrigger("Tired");
  application_.Step(1);
  // The turn to 80 degrees is reached at 0.5 seconds. It swings the moths, 0.2 above the neck,
  // forward by 0.2 * sin(80°), about 0.197.
  EXPECT_GT(moths->GetPosition().Z, 0.15F);
}

TEST_F(ArtBuilderTest, BuildsScreensAndTheirSprites) {
  // The Image table says ui_note/knob for ui_note/volume/knob, as names in between can be left
  // out. The sprite plate lists no strokes and so uses those called plate.
  Write("ui/ui_note/note.table",
        "[Strokes: entries] | Shape   | Points           | Rounding | Color\n"
        "plate              | Box     |                  | 8        | face\n"
        "arrow              | Polygon | -6 8, 8 0, -6 -8 |          | 0 0 1\n"
        "\n"
        "[Sprites] | Size  | Border  | Strokes      | face\n"
        "plate     | 40 24 | 8 8 8 8 |              | 1 0 0\n"
        "go        | 32 32 |         | plate, arrow | 0 1 0\n"
        "\n"
        "[Rects]             | AnchorMin | AnchorMax | SizeDelta | Active\n"
        "ui_note             |           |           | 400 200\n"
        "ui_note/volume      | 0 0.5     | 1 0.5     | -100 20\n"
        "ui_note/volume/knob |           |           | 20 20     | false\n"
        "\n"
        "[Image]        | Sprite\n"
        "ui_note/volume | plate\n"
        "ui_note/knob   | go\n"
        "\n"
        "[Slider]       | Handle | Max | PressedColor\n"
        "ui_note/volume | ./knob | 10  | 1 0 0\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  const auto bundle = Open("ui_note.assetbundle");
  const auto note =
      Pellix::SceneObject::Copy(Pellix::As<Pellix::SceneObject>(bundle->ReadNow("ui_note")));
  bundle->Destroy();
  application_.Step();

  const auto slider = note->FindBelow("volume")->Get<Pellix::Slider>();
  EXPECT_EQ(slider->GetColors().Pressed.G, 0);
  slider->SetValue(10);
  // The slider is 400 - 100 = 300 wide and centered on 0, so at its Max of 10 the handle is at the
  // right end, 150.
  EXPECT_EQ(note->FindBelow("knob")->GetPosition().X, 150);

  const auto plate = note->FindBelow("volume")->Get<Pellix::Image>()->GetSprite();
  const auto go = note->FindBelow("knob")->Get<Pellix::Image>()->GetSprite();
  EXPECT_EQ(plate->GetTexture(), go->GetTexture());
  EXPECT_EQ(plate->GetBorder().Top, 8);
  const auto get_pixel = [](const Pellix::Sprite& sprite, int x, int y) {
    return Pellix::As<Pellix::Texture2D>(sprite.GetTexture())
        ->GetPixel(static_cast<int>(sprite.GetPart().X) + x,
                   static_cast<int>(sprite.GetPart().Y) + y);
  };
  EXPECT_EQ(get_pixel(*plate, 20, 12), Pellix::Color32(255, 0, 0));
  // The clear corner still has the red of the plate, so that blending neighboring pixels brings in
  // no other color at the rim.
  EXPECT_EQ(get_pixel(*plate, 0, 0), Pellix::Color32(255, 0, 0, 0)) << "round, without a fringe";
  // Pixel 16, 16 is the sprite's center, inside the arrow. At 6 pixels right of it the arrow
  // reaches only about 1.1 above its axis, so 22, 22 shows the plate, in the green that this
  // sprite gives to face.
  EXPECT_EQ(get_pixel(*go, 16, 16), Pellix::Color32(0, 0, 255));
  EXPECT_EQ(get_pixel(*go, 22, 22), Pellix::Color32(0, 255, 0));

  // This handle does not keep the texture alive, so it tests false once the last object that shows
  // the texture is gone.
  const auto texture = go->GetTexture();
  Destroy(note);
  application_.Step();
  EXPECT_FALSE(texture) << "nothing shows it any more";
}

TEST_F(ArtBuilderTest, BuildsAnimatedScreens) {
  // Within one second the clip show moves the frame by 20 and adds 10 30 to its size. The Fade of
  // 0 lets the clip apply in full from its start.
  Write("ui/ui_note/note.table",
        "[Rects]       | AnchorMin | AnchorMax | SizeDelta\n"
        "ui_note       |           |           | 400 200\n"
        "ui_note/frame | 1 0.5     | 1 0.5     | 50 50\n"
        "\n"
        "[CanvasGroup] | Alpha\nui_note | 1\n\n"
        "[Animator] | Controller\nui_note | note\n\n"
        "[Parameters: entries] | Parameter | Type\nnote | Show | Trigger\n\n"
        "[States: entries] | State | Clip\nnote | wait\n | show | show\n\n"
        "[Transitions: entries] | To | When | Fade\nnote | show | Show | 0\n\n"
        "[Opacities: entries] | Bone  | 0   | 1\nshow | .     | 0     | 1\n\n"
        "[Moves: entries]     | Bone  | 0   | 1\nshow | frame | 0 0 0 | 20 0 0\n\n"
        "[Growths: entries]   | Bone  | 0   | 1\nshow | frame | 0 0   | 10 30\n\n"
        "[Stretches: entries] | Bone  | 0\nshow | frame | 2 2 1\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  const auto bundle = Open("ui_note.assetbundle");
  const auto note =
      Pellix::SceneObject::Copy(Pellix::As<Pellix::SceneObject>(bundle->ReadNow("ui_note")));
  const auto group = note->Get<Pellix::CanvasGroup>();
  const auto frame = note->FindBelow("frame");
  note->Get<Pellix::Animator>()->SetTrigger("Show");
  application_.Step(0.25);
  application_.Step(0.25);
  // Half a second in, the opacity and the move are halfway: alpha is 0.5, and the frame stands 10
  // to the right of its anchor at 400 / 2 = 200.
  EXPECT_EQ(group->GetAlpha(), 0.5F);
  EXPECT_EQ(frame->GetPosition().X, 210);
  EXPECT_EQ(frame->GetLocalScale().X, 2);

  note->Get<Pellix::RectTransform>()->SetSizeDelta({600, 200});
  for (int i = 0; i < 3; i++) application_.Step(0.25);
  // After 1.25 seconds the clip is past its end and its last values hold: 600 / 2 + 20 = 320, and
  // a size of 50 + 10 by 50 + 30.
  EXPECT_EQ(frame->GetPosition().X, 320) << "it keeps to its anchor";
  EXPECT_EQ(frame->Get<Pellix::RectTransform>()->GetSizeDelta(), (Pellix::Vector2{60, 80}));
  group->SetAlpha(0);
  application_.Step(0.25);
  EXPECT_EQ(group->GetAlpha(), 0) << "a clip that has ended leaves it to the game";

  // Switching the note off and on takes the frame back to its state before the clip: at its
  // anchor, 600 / 2 = 300, and in its own size.
  note->SetActive(false);
  note->SetActive(true);
  EXPECT_EQ(frame->GetPosition().X, 300);
  EXPECT_EQ(frame->Get<Pellix::RectTransform>()->GetSizeDelta(), (Pellix::Vector2{50, 50}));
}

TEST_F(ArtBuilderTest, MergesNestedBodiesIntoOneSubMeshPerMaterial) {
  // For a nested body Size is a factor: the post, with 2 of box and 1 of roof, becomes 6 high. The
  // box has no color and takes oak from the fence, while the roof keeps tin.
  Write("art/yard/yard.table",
        "[Shapes: entries] | Shape | Size  | Center | Color | Count | Step\n"
        "post              | Box   | 1 2 1 | 0 1 0\n"
        "                  | Roof  | 1 1 1 | 0 2.5 0 | tin\n"
        "fence             | post  | 1 2 1 |        | oak   | 3     | 4 0 0\n"
        "\n"
        "[Colors] | Value | Material\n"
        "oak      | 1 0 0 | boards\n"
        "tin      | 0 0 1\n"
        "\n"
        "[Materials] | Shader\n"
        "paint       | Pellix/Lit\n"
        "boards      | Pellix/Lit\n"
        "\n"
        "[Models] | Body  | Material\n"
        "fence    | fence | paint\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  const auto fence = Pellix::As<Pellix::SceneObject>(
      Open("content/assets/assetbundles/android/yard.hd.assetbundle")->ReadNow("fence"));
  const auto mesh = fence->Get<Pellix::MeshFilter>()->GetSharedMesh();
  // Three posts of width 1 at 0, 4 and 8 reach from -0.5 to 8.5, a width of 9.
  EXPECT_EQ(mesh->GetBounds().HalfSize, (Pellix::Vector3{4.5F, 3, 0.5F}));
  const auto materials = fence->Get<Pellix::MeshRenderer>()->GetSharedMaterials();
  ASSERT_EQ(materials.size(), 2U);
  // The color oak names its own material, while tin falls back on the model's paint. All three
  // posts share the two sub-meshes.
  EXPECT_EQ(materials[0]->GetName(), "boards");
  EXPECT_EQ(mesh->GetColors()[mesh->GetTriangles(0).back()], Pellix::Color32(255, 0, 0));
  EXPECT_EQ(mesh->GetColors()[mesh->GetTriangles(1).back()], Pellix::Color32(0, 0, 255));
}

TEST_F(ArtBuilderTest, ReadsColorLookupsFromPictures) {
  // The left half has no blue, and the upper row, which comes last, no green.
  Pellix::Picture slices = {4, 2, {}};
  for (const uint8_t green : {255, 0}) {
    for (const uint8_t blue : {0, 255}) {
      for (const uint8_t red : {0, 255}) slices.Pixels.emplace_back(red, green, blue);
    }
  }
  const Pellix::Bytes png = slices.ToPng();
  // The length is given because PNG data contains zero bytes, at which a string made from the
  // pointer alone would end.
  Write("art/light/graded.png", {reinterpret_cast<const char*>(png.data()), png.size()});
  Write("art/light/light.table", "[ColorLookups] | Picture\nlookup | graded");
  ASSERT_EQ(Build(), std::vector<std::string>());
  const auto bundle = Open("content/assets/assetbundles/android/light.hd.assetbundle");
  const auto lookup = Pellix::As<Pellix::Texture3D>(bundle->ReadNow("lookup"));
  ASSERT_TRUE(lookup);
  // The 8 pixels make a cube of 2 by 2 by 2, with red along x, green along y and blue along z. The
  // lower row of the picture, with full green, ends up at y = 1.
  EXPECT_EQ(lookup->GetPixel(0, 1, 0), Pellix::Color32(0, 255, 0));
  EXPECT_EQ(lookup->GetPixel(1, 0, 1), Pellix::Color32(255, 0, 255));
}

TEST_F(ArtBuilderTest, ReportsErrorsInTables) {
  const struct {
    std::string Table;
    std::string Problem;
  } kCases[] = {
      {"[Bones: entries] | Bone | Parent\nlamp | hat | head",
       "b.table:2: there is no bone head above"},
      {"[Shapes: entries] | Bone | Shape | Color\nlamp | neck | Blob | glass",
       "b.table:2: there is no body \"Blob\""},
      {"[Shapes: entries] | Bone | Shape\nlamp | neck | lamp",
       "b.table:2: lamp is a part of itself"},
      {"[Shapes: entries] | Bone | Color\nlamp | arm | glass",
       "b.table:2: there is no bone \"arm\""},
      {"[Shapes: entries] | Bone | Color\nlamp | neck | tin",
       "b.table:2: there is no color \"tin\""},
      {"[Models] | Body\nghost | sheet", "b.table:2: there is no body \"sheet\""},
      {"[Wings] | Size\nred_lamp | 2",
       "b.table:1: neither a sheet nor a component is called Wings"},
      {"[Animator] | Controller\nred_lamp/arm | sleeper",
       "b.table:2: there is no object red_lamp/arm"},
      {"[Animator] | Controller\nred_lamp | dance",
       ": red_lamp: Animator cannot have \"dance\" as Controller"},
      {"[Turns: entries] | Bone | soon\nnod | neck | 1 0 0", "b.table:2: \"soon\" is no time"},
      {"[States: entries] | State | Clip\nsleeper | shake | shake",
       ": sleeper lacks the clip shake"},
      {"[Transitions: entries] | To | When\nsleeper | nod | Angry",
       "b.table:2: \"Angry\" is no condition"},
      {"[Sounds: entries] | Notes\nbell | C5 H5", "b.table:2: \"H5\" is no note"},
      {"[Sounds: entries] | Notes | Volume\nbell | C5 | 1.3", "b.table:2: the sound is too loud"},
      {"[Scores: entries] | 1\nreel | C5", "b.table:2: there is no song reel"},
      {"[Sprites] | Size\nstar | 8 8", "b.table:2: there are no strokes star"},
      {"[Sprites] | Size\nstar | 0 8", "b.table:2: a sprite needs a size of 1 to 4096 pixels"},
      {"[Rects] | Width\nsign | 3", ": sign: RectTransform has no Width"},
      {"[Slider] | Handle\nred_lamp | ./neck",
       ": red_lamp: Slider cannot have \"./neck\" as Handle"},
  };
  Write("art/lamps/a.table", kLamp);
  for (const auto& [table, problem] : kCases) {
    Write("art/lamps/b.table", table);
    const std::string folder = problem.starts_with(':') ? "art/lamps" : "art/lamps/";
    // Each round overwrites b.table, so one fault is present at a time, and comparing the whole
    // list shows that it causes no further reports.
    EXPECT_EQ(Build(), std::vector{folder + problem});
  }
}

}  // namespace
}  // namespace Vantor
