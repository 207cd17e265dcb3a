/*
 * Checks the helpers for texts, random numbers, geometry, easing, object trees and encryption,
 * often with tables whose rows pair an input with its expected result. Tests that create scene
 * objects or count logged errors first create a `TestApplication`. Within a test, steps often
 * build on earlier ones, such as objects that gain components, so their order matters.
 */
#include <gtest/gtest.h>

#include "core/crypto/cipher_utils.h"
#include "core/utils/easing.h"
#include "core/utils/engine_utils.h"
#include "core/utils/math_utils.h"
#include "core/utils/polygon.h"
#include "core/utils/sim_rand.h"
#include "core/utils/string_utils.h"
#include "platform/math/trigonometry.h"
#include "platform/rendering/mesh.h"
#include "platform/system/crypto.h"
#include "platform/ui/layout_group.h"
#include "platform/ui/mask.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_view.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

// "Relative" begins "RelativePercent", which begins "RelativePercentOfMax", so the search for the
// longest name has something to decide. `Absolute` has the value 0, which `ParseEnum` also returns
// on failure.
PELLIX_ENUM(ApplyAs, Absolute, Relative, RelativePercent, RelativePercentOfMax);

TEST(StringUtils, ParseEnumFindsTheLongestMemberThatBeginsTheText) {
  const struct {
    const char* text;
    ApplyAs member;
    int errors;
  } cases[] = {
      {"", ApplyAs::Absolute, 0},
      {"RELATIVE_PERCENT_OF_MAX", ApplyAs::RelativePercentOfMax, 0},
      {"__relative__percent", ApplyAs::RelativePercent, 0},
      {"RelativeX", ApplyAs::Relative, 0},
      {"Relative-Percent", ApplyAs::Absolute, 1},
      {"Relativ", ApplyAs::Absolute, 1},
      {"Rel-ative", ApplyAs::Absolute, 1},
  };
  for (const auto& c : cases) {
    // A new application for each row starts with no errors, so the count is that of this text
    // alone.
    TestApplication application;
    EXPECT_EQ(StringUtils::ParseEnum<ApplyAs>(c.text), c.member) << c.text;
    EXPECT_EQ(application.GetErrors().size(), static_cast<size_t>(c.errors)) << c.text;
  }
  EXPECT_EQ(StringUtils::ParseEnumInt(2, ApplyAs::Absolute), ApplyAs::RelativePercent);
  EXPECT_EQ(StringUtils::ParseEnumInt(9, ApplyAs::Relative), ApplyAs::Relative);
}

TEST(StringUtils, PascalCaseMakesIdentifiers) {
  const struct {
    const char* text;
    const char* name;
  } cases[] = {{"btn_close", "BtnClose"},  {"lbl title (1)", "LblTitle1"}, {"HUD_bar", "HUDBar"},
               {"item2name", "Item2Name"}, {"3dView", "X3DView"},          {"_", ""},
               {"été_1", "Été1"}};
  for (const auto& c : cases) EXPECT_EQ(StringUtils::PascalCase(c.text), c.name);
}

// With "obj_" as the generic prefix, "panel_left" is accepted as it stands, but "lbl_score" isn't,
// since "lbl_" is known. "btn_" is an error because nothing is left after the prefix.
TEST(StringUtils, NamesElementsAfterTheirObjects) {
  TestApplication application;
  const std::vector<std::string> known = {"btn_", "lbl_", "obj_"};
  const Ref<SceneObject> panel = SceneObject::Create("panel");
  const struct {
    const char* object;
    const char* expected_prefix;
    const char* name;
    const char* error;
  } cases[] = {
      {"btn_play_now", "btn_", "PlayNow", ""},
      {"panel_left", "obj_", "PanelLeft", ""},
      {"lbl_score", "obj_", "Score",
       "SceneObject 'panel/lbl_score' was expected to start with obj_"},
      {"icon_star", "btn_", "IconStar",
       "SceneObject 'panel/icon_star' was expected to start with btn_"},
      {"btn_", "btn_", "", "SceneObject 'panel/btn_' was expected to start with btn_"},
  };
  for (const auto& c : cases) {
    const Ref<SceneObject> object = SceneObject::Create(c.object);
    object->SetParent(panel);
    const auto element =
        StringUtils::SceneObjectNameToElementName(*object, c.expected_prefix, "obj_", known, false);
    EXPECT_EQ(element.VariableName, c.name);
    EXPECT_EQ(element.Error, c.error);
  }
}

TEST(StringUtils, ConvertsListsAndBooleansAndRecognisesBase64) {
  using List = StringUtils::List;
  EXPECT_EQ(StringUtils::StringToList("a,,b", ","), (List{"a", "", "b"}));
  EXPECT_EQ(StringUtils::StringToList("", ","), List{""});
  const std::vector<List> lists = {{"a", "b"}, {"c"}};
  EXPECT_EQ(StringUtils::ListOfListToString(lists, "|", ","), "a,b|c");
  EXPECT_EQ(StringUtils::StringToListOfList("a,b|c", "|", ","), lists);
  EXPECT_EQ(StringSet(List{"b", "a", "b"}).GetItems(), (List{"b", "a"}));
  for (const char* text : {"QUJD", "QUI=", " QUI= ", "A===", ""}) {
    EXPECT_TRUE(StringUtils::IsBase64String(text)) << text;
  }
  for (const char* text : {"QUI", "QU I", "====", "QU-_"}) {
    EXPECT_FALSE(StringUtils::IsBase64String(text)) << text;
  }
  for (const char* text : {"TRUE", "On", "t", "1"}) EXPECT_TRUE(StringUtils::ParseBool(text));
  for (const char* text : {"yes", "0", "", " true"}) EXPECT_FALSE(StringUtils::ParseBool(text));
}

TEST(SimRand, GivesTheSameNumbersForTheSameSeed) {
  SimRand random;
  random.SetSeed({1, 1});
  // The first raw value has 36969 in its upper and 18000 in its lower half.
  EXPECT_EQ(random.Range(0, 65536), 18000);
  // The seed is the running state: taking one number has turned the 1 into 36969.
  EXPECT_EQ(random.GetSeed().SimSeedA, 36969U);
  random.SetSeed({0, 0});
  EXPECT_EQ(random.GetSeed().SimSeedB, 1U);
  EXPECT_EQ(random.Range(5, 5), 5);
  EXPECT_EQ(random.Count, 2) << "an empty range also takes a number";
  for (int i = 0; i < 1000; i++) {
    const int32_t value = random.Range(-10, 10);
    EXPECT_TRUE(value >= -10 && value < 10);
  }
  const int32_t lowest = std::numeric_limits<int32_t>::min();
  // The bounds are 4294967295 apart, more than an `int32_t` can hold. The result isn't checked;
  // the call only has to return.
  random.Range(lowest, std::numeric_limits<int32_t>::max());
}

// The first function keeps the sign and leaves 360 itself, so -370 becomes -10 and -190 stays. The
// second brings 270 to 270 - 360 = -90 and -190 to -190 + 360 = 170.
TEST(MathUtils, WrapsAngles) {
  const struct {
    float angle, in360, in180;
  } cases[] = {{720, 0, 0}, {-370, -10, -10}, {360, 360, 0}, {270, 270, -90}, {-190, -190, 170}};
  for (const auto& c : cases) {
    float angle = c.angle;
    MathUtils::AngleBound360(angle);
    EXPECT_EQ(angle, c.in360);
    // Both functions change their argument, so the second needs the row's angle again.
    angle = c.angle;
    MathUtils::AngleBound180(angle);
    EXPECT_EQ(angle, c.in180);
  }
  EXPECT_FLOAT_EQ(MathUtils::CalculateAngleFacingUsingDirection({-1, 5, 0}), -90);
  EXPECT_FLOAT_EQ(MathUtils::CalculateAngleFacingUsingDirection({0, 1, 0}), 90);
}

TEST(MathUtils, FindsIntersectionsOfSegments) {
  // The line enters at z = -2, after 8 of its 20 units, hence the part of 0.4. So the surface is 2
  // from the centre, and the 4 is not the radius.
  const auto through = MathUtils::IntersectLineSphere({0, 0, -10}, {0, 0, 10}, {}, 4);
  EXPECT_TRUE(through.IsHit);
  EXPECT_FLOAT_EQ(through.Part, 0.4F);
  EXPECT_EQ(through.Location, (Vector3{0, 0, -2}));
  EXPECT_FALSE(MathUtils::IntersectLineSphere({}, {0, 0, 10}, {}, 4).IsHit) << "from inside";
  EXPECT_FALSE(MathUtils::IntersectLineSphere({0, 0, -10}, {0, 0, -5}, {}, 4).IsHit);

  // The second segment's line meets the first 0.2 before its own start, which is -0.1 of its
  // length of 2. The last argument, 0.2, lets this count as a hit; with 0 it doesn't.
  const auto cross =
      MathUtils::IntersectLineSegments({-1, 0, 0}, {1, 0, 0}, 0, {0, 0, 0.2F}, {0, 0, 2.2F}, 0.2F);
  EXPECT_TRUE(cross.IsHit);
  EXPECT_FLOAT_EQ(cross.T, 0.5F);
  EXPECT_FLOAT_EQ(cross.U, -0.1F);
  EXPECT_FALSE(
      MathUtils::IntersectLineSegments({-1, 0, 0}, {1, 0, 0}, 0, {0, 0, 0.2F}, {0, 0, 2.2F}, 0)
          .IsHit);
  EXPECT_TRUE(
      MathUtils::IntersectLineSegments({0, 0, -1}, {0, 0, 1}, 0, {-1, 0, 0}, {1, 0, 0}, 0).IsHit);
}

// The angles are radians. The length of `current` is kept whatever that of the target is, a turn
// of 2 stops at the target after PI / 2, and a negative angle turns away from it.
TEST(MathUtils, RotateTowardsTurnsAVectorButNotPastTheTarget) {
  const struct {
    Vector3 current, target;
    float angle;
    Vector3 turned;
  } cases[] = {
      {{2, 0, 0}, {0, 0, 1}, 0.1F, Vector3{Cos(0.1F), 0, Sin(0.1F)} * 2},
      {{2, 0, 0}, {0, 0, 1}, 2, {0, 0, 2}},
      {{1, 0, 0}, {0, 0, 1}, -0.1F, {Cos(0.1F), 0, -Sin(0.1F)}},
      {{0, 0, 1}, {0, 0, -3}, PI / 2, {1, 0, 0}},
      {{0, 0, 1}, {0, 0, 5}, 1, {0, 0, 1}},
  };
  for (const auto& c : cases) {
    const Vector3 turned = MathUtils::RotateTowards(c.current, c.target, c.angle);
    EXPECT_LT(Length(turned - c.turned), 1e-5F) << turned.X << " " << turned.Y << " " << turned.Z;
  }
}

// Three points make two pieces with two control points each. With even spacing on a line, these
// lie at one and two thirds of their piece: X is 1 + 1 / 3 = 4 / 3 for `first[1]`.
TEST(MathUtils, ASplineThroughPointsOnALineIsStraight) {
  const Vector3 points[] = {{0, 0, 0}, {1, 2, 3}, {2, 4, 6}};
  Vector3 first[2];
  Vector3 second[2];
  MathUtils::ComputeBezierSplineControlPoints(points, first, second);
  EXPECT_LT(Length(first[1] - Vector3{4 / 3.0F, 8 / 3.0F, 4}), 1e-5F);
  EXPECT_LT(Length(second[0] - Vector3{2 / 3.0F, 4 / 3.0F, 2}), 1e-5F);
  EXPECT_EQ(MathUtils::CubicBezierCurve(1, points[0], first[0], second[0], points[1]), points[1]);
}

// 2.5 and 3.5 are exact as floats and so true halves. 7 percent of -15 is -1.05, which becomes -1,
// not -2 as rounding down would give.
TEST(MathUtils, RoundsHalvesToEven) {
  EXPECT_EQ(MathUtils::NormalizeValue(2.5F, 1.0F, 1.0F), 2);
  EXPECT_EQ(MathUtils::NormalizeValue(3.5F, 1.0F, 1.0F), 4);
  EXPECT_EQ(MathUtils::NormalizeValue(1, 4, 10), 8);
  EXPECT_EQ(MathUtils::GetPercent(-15, 7), -1);
}

TEST(Polygon, ContainsPointsWithinItsOutline) {
  Polygon square(std::vector<Vector2>{{0, 0}, {1, 0}, {1, 1}, {0, 1}});
  // X and Z of the `Vector3` move the outline's X and Y, and the height of 5 is dropped. The
  // square then spans 2 to 3 both ways.
  square.Move({2, 5, 2});
  EXPECT_EQ(square.GetCenter(), (Vector2{2.5F, 2.5F}));
  EXPECT_TRUE(square.IsPointInside(Vector3{2.5F, 99, 2.5F}));
  // The first four points lie on the outline, which doesn't count as inside. The last is where the
  // square was before `Move`.
  for (const Vector2 outside : {Vector2{3, 2.5F}, {2.5F, 3}, {2, 2.5F}, {2.5F, 2}, {0.5F, 0.5F}}) {
    EXPECT_FALSE(square.IsPointInside(outside)) << outside.X << " " << outside.Y;
  }
  EXPECT_THROW(Polygon(std::vector<Vector2>{}), Exception);
}

TEST(Easing, StartsAndEndsAtTheGivenValues) {
  for (const EaseType type : EnumTable<EaseType>::GetValues()) {
    const EasingDelegate ease = Easing::GetDelegate(type);
    ASSERT_EQ(ease == nullptr, type == EaseType::None || type == EaseType::Custom);
    if (!ease) continue;
    SCOPED_TRACE(EnumTable<EaseType>::GetName(type));
    // The arguments are the time, the start, the change and the duration, so the end is 2 + 3 = 5.
    // The start needs a wider tolerance: `ElasticEaseIn` begins at -1 / 2048 of the change, here
    // about 0.0015 off.
    EXPECT_NEAR(ease(0, 2, 3, 4), 2, 0.005);
    EXPECT_NEAR(ease(4, 2, 3, 4), 5, 1e-5);
  }
  const struct {
    EasingDelegate ease;
    float t, value;
  } cases[] = {
      {&Easing::QuadEaseOut, 0.5F, 0.75F},        {&Easing::CubicEaseInOut, 0.75F, 0.9375F},
      {&Easing::BounceEaseOut, 0.5F, 0.765625F},  {&Easing::BackEaseIn, 0.5F, -0.0876975F},
      {&Easing::QuadEaseOutIn, 0.25F, 0.375F},    {&Easing::QuadEaseOutIn, 0.75F, 0.625F},
      {&Easing::ElasticEaseIn, 0, -1 / 2048.0F},  {&Easing::ElasticEaseOut, 0, 0},
      {&Easing::ElasticEaseInOut, 0, 0.0000848F}, {&Easing::BackEaseInOut, 0.5F, 0.5F},
      {&Easing::BounceEaseInOut, 0.5F, 0.5F},     {&Easing::Linear, 2, 2},
  };
  for (const auto& c : cases) EXPECT_NEAR(c.ease(c.t, 0, 1, 1), c.value, 1e-6);
  // At 1.5, past the end, the target is returned, whereas `Linear` itself goes on to 2 at time 2,
  // as in the last row above.
  EXPECT_EQ(VectorEasing::Ease(EaseType::Linear, Vector3(), Vector3{10, 20, 30}, 1.5F),
            (Vector3{10, 20, 30}));
}

TEST(EngineUtils, TreeFunctionsIncludeTheRootAndAllLevels) {
  TestApplication application;
  const Ref<SceneObject> root = SceneObject::Create("btn_root");
  const Ref<SceneObject> child = SceneObject::Create("btn_on");
  const Ref<SceneObject> leaf = SceneObject::Create("leaf_on");
  child->SetParent(root);
  leaf->SetParent(child);
  EXPECT_EQ(EngineUtils::FindChildWithName(root, "btn_root"), root);
  EXPECT_EQ(EngineUtils::FindChildWithName(root, "leaf_on"), leaf);
  std::vector<Ref<SceneObject>> found;
  // `root` lacks the "_on" and `leaf` the "btn", so `child` alone is found.
  EngineUtils::GetAllChilds(root, "btn", "", "_on", found);
  EXPECT_EQ(found, std::vector<Ref<SceneObject>>{child});
  child->SetLayer(3);
  const int whitelist[] = {0};
  EngineUtils::SetLayerRecursively(root, 7, whitelist);
  // The digits are the layers of the three objects. `child` keeps 3, which isn't in the whitelist,
  // but `leaf` below it still changes from 0 to 7.
  EXPECT_EQ(root->GetLayer() * 100 + child->GetLayer() * 10 + leaf->GetLayer(), 737);
  root->SetLocalScale({0.5F, 1, 3});
  child->SetLocalScale({2, 2, 2});
  EXPECT_EQ(EngineUtils::CalculateAbsoluteScale(child), (Vector3{1, 2, 6}));
}

TEST(EngineUtils, AQuadMeshFacesUp) {
  TestApplication application;
  EXPECT_EQ(EngineUtils::CreateQuadMesh()->GetNormals(), std::vector<Vector3>(4, Vector3::Up()));
}

TEST(EngineUtils, RecognisesListBoxesAndLetsObjectsFillTheirParents) {
  TestApplication application;
  const Ref<SceneObject> list = SceneObject::Create("list");
  list->Add<RectTransform>()->SetSize({300, 200});
  list->Add<LineLayout>();
  // A layout on the object itself is enough while it has no `ScrollView`. With one, a layout below
  // the `Mask` is needed, and once that is there, the masked object must have a `RectTransform`,
  // or the call throws.
  EXPECT_TRUE(EngineUtils::IsListBox(list));
  const Ref<SceneObject> window = list->AddChild("window");
  list->Add<ScrollView>();
  window->Add<Mask>();
  EXPECT_FALSE(EngineUtils::IsListBox(list));
  window->AddChild("grid")->Add<GridLayout>();
  EXPECT_THROW(EngineUtils::IsListBox(list), Exception);
  window->Add<RectTransform>()->SetAnchoredPosition({5, 5});
  EXPECT_TRUE(EngineUtils::IsListBox(list));

  EngineUtils::ResetUIPosition(window);
  EXPECT_EQ(window->Get<RectTransform>()->GetRect().Width, 300);
  EXPECT_EQ(window->GetLocalPosition(), Vector3());
}

// The unit is chosen before rounding: 1048575 is still below a megabyte, and its 1023.999 Kb are
// rounded to 1024. 5000000 / 1048576 is 4.768, which is shown with two decimals.
TEST(EngineUtils, FormatsByteCounts) {
  const struct {
    int64_t bytes;
    const char* text;
  } cases[] = {{0, "0 bytes"},       {1023, "1023 bytes"}, {1024, "1 Kb"},       {1536, "1.5 Kb"},
               {1048575, "1024 Kb"}, {1048576, "1 Mb"},    {5000000, "4.77 Mb"}, {-5, "-5 bytes"}};
  for (const auto& c : cases) EXPECT_EQ(EngineUtils::FormatBytes(c.bytes, "en-US"), c.text);
  EXPECT_EQ(EngineUtils::FormatBytes(5000000, "de-DE"), "4,77 Mb");
}

TEST(CipherUtils, DecryptsWhatItEncrypted) {
  TestApplication application;
  const std::string key = Crypto::ToBase64(Crypto::RandomBytes(32));
  const auto [text, vector] = AES256Utils::GetEncryptedTextWithIV("Grüße, 世界", key);
  EXPECT_NE(AES256Utils::GetEncryptedTextWithIV("Grüße, 世界", key).Text, text);
  EXPECT_EQ(AES256Utils::DecryptTextWithIV(text, vector, key), "Grüße, 世界");
  std::string with_blanks = text;
  // A "+" of Base64 turns into a blank in form decoding, and such a text must still be readable.
  // As the key is random, a run may have no "+" to replace.
  std::ranges::replace(with_blanks, '+', ' ');
  EXPECT_EQ(AES256Utils::DecryptTextWithIV(with_blanks, vector, key), "Grüße, 世界");
  EXPECT_EQ(application.GetErrors().size(), 0U);
  // Four Base64 characters stand for 3 bytes, too few for the 16 of an AES vector or, below, the
  // 32 of an AES-256 key.
  EXPECT_EQ(AES256Utils::DecryptTextWithIV(text, "AAAA", key), "");
  EXPECT_EQ(AES256Utils::DecryptTextWithIV(text, vector, "?"), "");
  EXPECT_EQ(AES256Utils::GetEncryptedTextWithIV("secret", "AAAA").Text, "");
  // `ASSERT` stops the test if the count is wrong, since the next line reads the second error.
  // That error must not contain the text to be encrypted.
  ASSERT_EQ(application.GetErrors().size(), 2U);
  EXPECT_EQ(application.GetErrors()[1].find("secret"), std::string::npos);
  EXPECT_EQ(Hash256Utils::GetSHA256Hash(""), "47DEQpj8HBSa+/TImW+5JCeuQeRkm5NMpJWZG3hSuFU=");
}

}  // namespace
}  // namespace Pellix
