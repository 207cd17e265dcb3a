/*
 * Tests the way from layout tables to live objects by writing small tables, building them and
 * opening the bundles. One group of tests shows a template on a canvas and compares rectangles,
 * components and animations; another breaks a table on purpose and compares the reported problems
 * with their lines. The fixture writes the same two files each time, so a second Build within a
 * test replaces the layout of the first. Names and numbers in the expectations follow from the
 * shared theme table.
 */
#include "ui/ui_builder.h"

#include <gtest/gtest.h>

#include "platform/animation/animator.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"
#include "testing/test_content.h"
#include "ui/bindings/all_bindings.h"
#include "ui/framework/element_info.h"
#include "ui/widgets/vantor_button.h"

namespace Vantor {
namespace {

// "$1" and "$2" take the arguments of a part: framed(red 50%, knob) sets Color a second time, and
// names its last child both "knob" and "mark". Children given to a framed object land in "room",
// which is marked as "inside". The clips run from 0 to 1 second, and only "bob" loops.
constexpr const char* kTheme = R"(
[Colors] | Value
red      | #ff0000

[Strokes: entries] | Shape
dot                | Disc

[Sprites] | Size
dot       | 8 8

[Opacities: entries] | Bone | 0 | 1
fade_out             | .    | 1 | 0

[Clips] | Loops
bob     | true

[Moves: entries] | Bone | 0     | 1
bob              | .    | 0 0 0 | 0 10 0
shift            | .    | 0 0 0 | 40 0 0

[Layout: entries] | Object     | Is                                           | At      | Size
screen            | root       | Canvas(OverridesSorting=true), CanvasGroup
row               | root       | LineLayout(Direction=Horizontal, Spacing=10)
text              | root       | Label(FontSize=$1)
framed            | root       | Image(Sprite=dot, Color=red, Color=$1)       |         | 200 100
                  | . room     | inside                                       | fill 10
                  | . $2+mark  | Image                                        | top     | 20
)";

// Holds an application to step and the content to build, both made anew for each test.
class LayoutTest : public testing::Test {
 protected:
  /// `lines`: the layout's lines, from its root on. Further tables may follow.
  std::vector<std::string> Build(const std::string& name, const std::string& lines) {
    content_.Write("ui/ui_theme/theme.table", kTheme);
    content_.Write("ui/templates/a.table",
                   "[Layout: entries] | Object | Is | At | Size\n" + name + lines);
    return content_.Build();
  }

  /// Shows a template on a canvas of 1334 by 750.
  Ref<SceneObject> Show(const std::string& name) {
    // The theme must be open before the template is shown, as sprites like "dot" are stored in its
    // bundle.
    Open("ui_theme");
    const Ref<SceneObject> canvas = SceneObject::Create("canvas");
    canvas->Add<Canvas>();
    const Ref<SceneObject> root =
        SceneObject::Copy(As<SceneObject>(Open(name)->ReadNow(name)), canvas);
    // One step lets the layout settle before a test measures it.
    application_.Step();
    return root;
  }
  Ref<Bundle> Open(const std::string& name) { return content_.Open(GetBundleFile(name)); }
  void Play(double seconds) {
    // Runs in steps of a tenth of a second, so Play(1.6) makes 16 steps.
    for (int i = 0; i < seconds * 10; i++) application_.Step(0.1);
  }

  /// The rectangle of an element, relative to the middle of the canvas.
  static Rect GetPlace(const Ref<SceneObject>& root, std::string_view name) {
    const Ref<SceneObject> object = root->FindBelow(name);
    // The canvas reaches from -667 to 667 and from -375 to 375, with y pointing up. A Rect holds
    // the left and bottom edge, then width and height.
    return GetBoundsOn(*root->GetParent()->Get<Canvas>(), *object,
                       object->Get<RectTransform>()->GetRect());
  }

  TestApplication application_;
  TestContent content_;
};

// Covers places, margins, shares, parts with arguments and a row in a single template. "free" has
// an "At" of its own and so stays out of the row's flow.
TEST_F(LayoutTest, PlacesObjectsOfTemplatesAndTheirParts) {
  ASSERT_EQ(Build("sampler_a", R"( | RootElement | screen
    | . corner   |                       | top_right -20 -10 | 50% 40
    | . inset    |                       | fill 1 2 3 4
    | . box      | framed(red 50%, knob) | left 100 0
    | . . line   | row
    | . . . one  |                       |                   | 30 20
    | . . . rest |                       |                   | *
    | . . . free |                       | bottom            | 100%-20 4)"),
            std::vector<std::string>());
  const Ref<SceneObject> root = Show("sampler_a");
  // For "corner" the right edge is 667 - 20 = 647 and half the width is 667, so the left edge is
  // -20; the top is 375 - 10 = 365 and the bottom 325. "room" is 180 wide after its margins of 10,
  // so "rest" gets 180 - 30 - 10 = 140 beside "one" and the spacing. "free" takes 180 - 20 = 160
  // and is centred.
  for (const auto& [name, place] : {std::pair("corner", Rect{-20, 325, 667, 40}),
                                    {"inset", {-666, -371, 1330, 744}},
                                    {"box", {-567, -50, 200, 100}},
                                    {"box/knob", {-477, 30, 20, 20}},
                                    {"box/room/line/one", {-557, 20, 30, 20}},
                                    {"rest", {-517, -40, 140, 80}},
                                    {"free", {-547, -40, 160, 4}}}) {
    EXPECT_TRUE(GetPlace(root, name) == place) << name;
  }
  const Ref<Image> image = root->FindBelow("box")->Get<Image>();
  EXPECT_TRUE(image->GetSprite());
  // The argument "red 50%" overrides the plain red of the part, since it is set later.
  EXPECT_EQ(Color32(image->GetColor()), Color32(Color{1, 0, 0, 0.5F}));
  // The box has no component that takes touches, so its image must not catch them.
  EXPECT_FALSE(image->IsRaycastTarget());
}

TEST_F(LayoutTest, EveryElementOfABindingHasAnObject) {
  ASSERT_EQ(Build("btn_template_back", " | RootElement\n | . BackButton+BgImage | framed"),
            std::vector<std::string>());
  const Ref<SceneObject> root = Show("btn_template_back");
  const std::vector<Ref<SceneObject>>& objects = root->Get<ElementInfo>()->Objects;
  ASSERT_EQ(objects.size(), 4U);
  EXPECT_EQ(objects[0], root);
  EXPECT_TRUE(objects[1]->Get<VantorButton>() && objects[1]->Get<Image>()->IsRaycastTarget());
  EXPECT_EQ(objects[2], objects[1]);
  EXPECT_FALSE(objects[3]->IsActive()) << "a spare one that has no place";

  // Bindings without a layout in the test are built as well, and must still have one object per
  // element with none missing.
  for (const TemplateDescription* binding : GetAllBindings()) {
    const std::string name(binding->AssetName);
    const Ref<ElementInfo> info = As<SceneObject>(Open(name)->ReadNow(name))->Get<ElementInfo>();
    EXPECT_EQ(info->Objects.size(), binding->Elements.size()) << name;
    EXPECT_EQ(std::ranges::count(info->Objects, nullptr), 0) << name;
  }
}

// Each case must give exactly one problem, so a mistake may not cause further reports.
TEST_F(LayoutTest, ReportsErrorsWithTheirLine) {
  const std::string sound = " | RootElement\n | . BackButton";
  const std::string own_type = "fonts and their sizes come from a style of the theme";
  const std::string moves =
      sound + "\n\n[Motions: entries] | Animator | When | Plays\nbtn_template_back | ";
  for (const auto& [lines, problem] : {
           std::pair<std::string, std::string>(" | RootElement", "2: BackButton has no place"),
           {sound + "\n | . BackBotton", "4: BtnTemplateBackElements has no element BackBotton"},
           {sound + "\n | . BackButton", "4: BackButton stands twice"},
           {sound + "\n | . . . deep", "4: there are too many dots"},
           {sound + " | plank", "3: there is no part plank"},
           {sound + " | framed(mauve)", "3: there is no colour mauve"},
           {sound + " | Image(Color=1 0 0)", "3: there is no colour 1 0 0"},
           {sound + " | Image(Sprite=blot)", "3: there is no sprite blot"},
           {sound + " | Image(Shade=2)", "3: Image has no Shade"},
           {sound + " | Label(Text=Back)", "3: a layout holds no words: Back"},
           {sound + " | Label(Text=x, ResizeMinSize=9)", "3: " + own_type},
           {sound + " | text(9)", "3: " + own_type},
           {sound + "\n\n[Label] | FontSize\nbtn_template_back/BackButton | 9", "6: " + own_type},
           {sound + " | VantorButton(Text=@word)", "3: there is no object word"},
           {sound + " | | middle | 4", "3: \"middle\" is no place"},
           {sound + " | | top", "3: BackButton needs a size"},
           {sound + " | btn_template_back", "3: btn_template_back is a part of itself"},
           {moves + "RootElement | Show | wobble", "6: there is no clip wobble"},
           {moves + "BackButton | Show | hide(RootElement)",
            "6: there is no object RootElement below the animator"},
           {moves + "RootElement | Show | bob, fade_out",
            "6: a loop needs a line of its own, or a \"then\" before it"},
       }) {
    EXPECT_EQ(Build("btn_template_back", lines), std::vector{"ui/templates/a.table:" + problem});
  }
  EXPECT_EQ(
      Build("ui_confirm",
            " | RootElement\n | . BtnConfirmTemplate\nbtn_template_primary | RootElement | screen")
          .front(),
      "ui/templates/a.table:4: PrimaryButton has no place");
  // Builds the same files again to look at the last problem instead of the first.
  EXPECT_EQ(content_.Build().back(),
            "ui/templates/a.table:3: BtnConfirmTemplate would hold a screen");
}

// Drives one animator with a trigger, an integer and a bool at the same time, to show that their
// motions work side by side and are undone when a condition ends.
TEST_F(LayoutTest, TriggersAndConditionsControlMotions) {
  ASSERT_EQ(Build("sampler_a", R"( | RootElement | screen
    | . box     | framed
    | . . first | Object(Active=false)
    | . . other | Object(Active=false)

[Motions: entries] | Animator | When     | Plays                     | First
sampler_a          | box      | Show     | shift then bob
                   | box      | Hide     | fade_out                  | true
                   | box      | kind = 1 | only(first)
                   | box      | kind = 2 | only(other), size(box, 300 100)
                   | box      | if calm  | shift(mark) then hide(mark))"),
            std::vector<std::string>());
  const Ref<SceneObject> root = Show("sampler_a");
  const Ref<SceneObject> box = root->FindBelow("box");
  Animator& animator = *box->Get<Animator>();
  const auto is_on = [&](const char* name) { return root->FindBelow(name)->IsActive(); };
  // "Hide" is marked as first and fades out, so the box starts at the end of that fade, with an
  // opacity of 0.
  EXPECT_EQ(box->Get<CanvasGroup>()->GetAlpha(), 0) << "it begins where the first motion ends";

  animator.SetTrigger("Show");
  animator.SetInteger("kind", 2);
  animator.SetBool("calm", true);
  Play(1.6);
  EXPECT_EQ(box->Get<CanvasGroup>()->GetAlpha(), 1);
  EXPECT_TRUE(is_on("other") && !is_on("first"));
  // The box is 200 wide in its layout and gets 300 from "size" while "shift then bob" moves it.
  EXPECT_NEAR(GetPlace(root, "box").Width, 300, 0.01) << "layers add up";
  Play(2);
  // After 3.6 seconds the hide that follows the shift is long done. If the condition started its
  // motion anew, "mark" would be visible again.
  EXPECT_FALSE(is_on("mark")) << "a condition that still holds does not begin again";

  // 7 fits neither "kind = 1" nor "kind = 2", so "other" returns to inactive and the box to a
  // width of 200. A single step must be enough for this.
  animator.SetInteger("kind", 7);
  animator.SetBool("calm", false);
  Play(0.1);
  EXPECT_TRUE(is_on("mark") && !is_on("other"));
  EXPECT_NEAR(GetPlace(root, "box").Width, 200, 0.01);
}

TEST_F(LayoutTest, ReportsSpritesThatNoAtlasHas) {
  content_.Write("patches/base/a.table", "[Avatars] | AssetName\none | Known\ntwo | Unknown");
  content_.Write("ui/atlas_a/a.table",
                 "[Strokes: entries] | Shape\nKnown | Disc\n\n[Sprites] | Size\nKnown | 4 4");
  EXPECT_EQ(content_.Build(),
            std::vector<std::string>{
                "patches/base/a.table:3: two in Avatars: there is no \"Unknown\" in the atlases"});
}

}  // namespace
}  // namespace Vantor
