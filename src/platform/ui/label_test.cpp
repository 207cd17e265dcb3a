/*
 * Checks labels by their pictures, their measured sizes and their meshes, along with the fonts,
 * line breaks and glyph texture that they rely on. Picture tests draw a canvas and compare it with
 * a stored picture or with an earlier one from the same test. The font's language is global, so
 * tests that use several languages step the application before they switch to the next.
 */
#include "platform/ui/label.h"

#include <gtest/gtest.h>

#include "platform/rendering/back_end.h"
#include "platform/rendering/drawing.h"
#include "platform/scenes/scene_object.h"
#include "platform/system/files.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text/glyph_atlas.h"
#include "platform/ui/text/line_breaks.h"
#include "testing/allocation_counter.h"
#include "testing/picture_application.h"

namespace Pellix {
namespace {

Ref<SceneObject> AddCanvas() {
  const Ref<SceneObject> object = SceneObject::Create("canvas");
  object->Add<Canvas>();
  return object;
}

// `place` counts from the canvas's top left corner downwards. Pivot and anchors are at the top
// left, where Y points up, so Y is negated.
Ref<Label> AddLabel(const Ref<SceneObject>& canvas, const Rect& place, std::string_view text) {
  const Ref<SceneObject> object = SceneObject::Create("label");
  const Ref<Label> label = object->Add<Label>();
  object->SetParent(canvas, Keep::Local);
  const Ref<RectTransform> frame = object->Get<RectTransform>();
  frame->SetPivot({0, 1});
  frame->SetAnchorMin({0, 1});
  frame->SetAnchorMax({0, 1});
  frame->SetAnchoredPosition({place.X, -place.Y});
  frame->SetSizeDelta({place.Width, place.Height});
  label->SetText(text);
  return label;
}

TEST(Label, ShowsAllLanguagesOfTheGame) {
  PictureApplication application;
  const Ref<SceneObject> canvas = AddCanvas();
  const std::pair<const char*, const char*> kTexts[] = {
      {"en-US", "Ready? The “arena” waits…"}, {"es-LA", "¿Listo? ¡Mañana acción!"},
      {"fr-FR", "Prêt ? Ça, c’est l’œuvre"},  {"de-DE", "Größe „für“ Äxte: 5 €"},
      {"it-IT", "Città, perché più così"},    {"pt-BR", "Coração, missões, você"},
      {"ru-RU", "Готов к бою? Ещё №1"},       {"zh-CN", "准备战斗，直到胜利。"},
      {"zh-TW", "準備戰鬥，直到勝利。"},      {"ja-JP", "戦闘準備、直ちにカード"},
      {"ko-KR", "전투 준비 완료, 승리!"}};
  std::vector<std::string> warnings;
  // Collects what the console reports; a character that no font contains would show up there.
  const Subscription console = Console::Subscribe(
      [&](const std::string& line, const std::string&, ConsoleType) { warnings.push_back(line); });
  float y = 1;
  for (const auto& [language, text] : kTexts) {
    Font::SetLanguage(language);
    AddLabel(canvas, {4, y, 60, 20}, language);
    AddLabel(canvas, {70, y, 240, 20}, text);
    // Lays out this row's texts while their language is set. In the next round they would get the
    // glyphs of another language.
    application.Step();
    y += 16;
  }
  EXPECT_EQ(application.Compare("languages"), "");
  EXPECT_EQ(warnings, std::vector<std::string>()) << "no character is missing";
}

TEST(Label, DrawsColouredWrappedAndSelectedTexts) {
  PictureApplication application;
  const Ref<SceneObject> canvas = AddCanvas();
  // The same character in its Chinese and its Japanese form.
  Font::SetLanguage("zh-CN");
  const Ref<Label> chinese = AddLabel(canvas, {190, 2, 60, 40}, "骨");
  chinese->SetFontSize(28);
  // Fixes the Chinese form before the language changes. The label keeps its shaped text, so the
  // switch doesn't affect it later.
  application.Step();
  Font::SetLanguage("ja-JP");
  const Ref<Label> japanese = AddLabel(canvas, {255, 2, 60, 40}, "骨");
  japanese->SetFontSize(28);
  // Both labels show the same character at the same size, so different places in the texture prove
  // that two forms were drawn.
  EXPECT_FALSE(chinese->GetMesh(1).Vertices[0].Coordinate ==
               japanese->GetMesh(1).Vertices[0].Coordinate);

  // The inner colour has an opacity of its own, and its end must return to the outer red, not to
  // the label's colour. The last tag is malformed and stays visible as text.
  AddLabel(canvas, {190, 44, 126, 50},
           "<color=#ff4040>Red <color=#40ff4080>faint</color> red</color> <color=#12>no tag");
  const Ref<Label> wrapped =
      AddLabel(canvas, {4, 98, 150, 70}, "Words that are too many for one line go on below.");
  wrapped->SetAlignment(TextAnchor::MiddleCenter);
  const Ref<Label> fitted = AddLabel(canvas, {165, 98, 150, 36}, "Best fit");
  fitted->SetBestFit(true);
  fitted->SetAlignment(TextAnchor::LowerRight);
  // The middle character is for private use and takes four bytes in UTF-8, but counts as one. The
  // selection of two therefore ends before "b".
  AddLabel(canvas, {165, 140, 150, 30}, "a\U0010ABCDb")
      ->SetSelection(TextSelection{.Anchor = 0, .Caret = 2, .Tint = {0.2F, 0.4F, 0.9F, 1}});
  EXPECT_EQ(application.Compare("labels"), "");
}

TEST(Label, PreferredHeightIncludesWrappedAndEmptyLines) {
  const PictureApplication application;
  const Ref<Label> label = AddLabel(AddCanvas(), {0, 0, 100, 50}, "one two three");
  const float line = label->GetPreferredHeight(1000);
  // 14 is the default font size, which gives a line of about 16.1 units.
  EXPECT_NEAR(line, 14 * 1.15F, 0.1F);
  const float width = label->GetPreferredWidth();
  // A width that is just sufficient must not wrap the text; one unit less moves the last word
  // down.
  EXPECT_EQ(label->GetPreferredHeight(width), line);
  EXPECT_EQ(label->GetPreferredHeight(width - 1), line * 2);
  // The words have 3 + 3 + 5 = 11 letters.
  EXPECT_EQ(label->GetPreferredHeight(0), line * 11) << "a letter on each line, blanks on none";
  label->SetText("one\n\ntwo\n");
  // Four lines: "one", an empty one, "two", and another empty one after the final line break.
  EXPECT_EQ(label->GetPreferredHeight(1000), line * 4);
  label->SetText("");
  EXPECT_EQ(label->GetPreferredHeight(1000), line) << "where the caret stands";
}

TEST(Label, BreaksLinesByTheRulesOfEachLanguage) {
  struct Case {
    char32_t Before, After;
    bool CanBreak;
  };
  // A line may end after a blank but not before it, so blanks stay at the end of their line. A
  // hyphen before a digit may be a minus sign and keeps it. Chinese and Japanese allow a break
  // between two characters, but not before a full stop or after an opening bracket, while Korean
  // syllables stay together.
  for (const Case& c :
       {Case{' ', 'a', true}, Case{'a', ' ', false}, Case{'a', 'b', false}, Case{'-', 'b', true},
        Case{'-', '5', false}, Case{u'\u00A0', 'b', false}, Case{u'戦', u'闘', true},
        Case{u'闘', u'。', false}, Case{u'「', u'戦', false}, Case{u'。', u'戦', true},
        Case{u'투', u'준', false}, Case{'a', u'戦', true}}) {
    EXPECT_EQ(CanBreakBetween(c.Before, c.After), c.CanBreak)
        << static_cast<uint32_t>(c.Before) << " " << static_cast<uint32_t>(c.After);
  }
}

TEST(Label, AllocatesNothingWhenItsTextChangesInEveryFrame) {
  PictureApplication application;
  const Ref<Label> label = AddLabel(AddCanvas(), {0, 0, 200, 50}, "");
  const std::string whole = "The <color=#ff0000>hero</color> enters the arena.";
  const auto type = [&] {
    // Also passes through texts that end within a tag, such as "The <col", which must not allocate
    // either.
    for (size_t length = 0; length <= whole.size(); length++) {
      label->SetText(std::string_view(whole).substr(0, length));
      application.Step();
    }
  };
  // The first round may allocate: it fills the glyph atlas and lets the buffers grow to the
  // longest text. The second must manage with what is there.
  type();
  const AllocationCounter counter;
  type();
  EXPECT_EQ(counter.GetCount(), 0);
}

TEST(Label, LooksTheSameAfterTheGlyphTextureHasOverflowed) {
  PictureApplication application;
  const Ref<SceneObject> canvas = AddCanvas();
  const Ref<Label> first = AddLabel(canvas, {0, 0, 300, 90}, "First");
  first->SetFontSize(60);
  const Picture before = application.TakePicture();
  const uint32_t generation = GlyphAtlas::Get().GetGeneration();
  // Has to lie outside the picture, since the whole pictures are compared below.
  const Ref<Label> many = AddLabel(canvas, {0, 400, 300, 90}, "abcdefghijklmnopqrstuvwxyz");
  // 26 letters in 30 sizes, up to 780 different glyphs, are more than the texture can hold at
  // once.
  for (int size = 100; size < 130; size++) {
    many->SetFontSize(size);
    application.Step();
  }
  // Makes sure that the texture has overflowed; otherwise the comparison would prove nothing.
  EXPECT_GT(GlyphAtlas::Get().GetGeneration(), generation);
  EXPECT_EQ(application.TakePicture().Pixels, before.Pixels);
}

TEST(Font, ReplacesMissingAndDamagedFonts) {
  const TemporaryFolder folder;
  const std::string fonts = "/resources/fonts/";
  const std::string built_in = "LiberationSans-Regular.ttf";
  Files::CreateFolder(folder.GetPath() + fonts);
  // The folder gets one usable font, the built-in one, and one file that is no font at all.
  Files::WriteAll(folder.GetPath() + fonts + built_in,
                  Files::ReadAll(GetSampleContent() + fonts + built_in));
  Files::WriteAll(folder.GetPath() + fonts + "Damaged.ttf", ToBytes("no font"));
  const TestApplication application({.ShippedFolder = folder.GetPath()});
  std::vector<std::string> warnings;
  const Subscription console =
      Console::Subscribe([&](const std::string& message, const std::string&, ConsoleType) {
        warnings.push_back(message);
      });
  const Ref<Label> label = AddLabel(AddCanvas(), {0, 0, 300, 90}, "a");
  // The width in the built-in font, which each of the replaced fonts must match.
  const float width = label->GetPreferredWidth();
  // The last name would lead to an existing file if it were used as a path, but it must be
  // reported as unknown.
  for (const std::string name : {"Lost.ttf", "Damaged.ttf", "../fonts/Damaged.ttf"}) {
    label->SetFont(Font::Find(name));
    EXPECT_EQ(label->GetPreferredWidth(), width);
  }
  EXPECT_EQ(warnings, (std::vector<std::string>{
                          "There is no font named Lost.ttf",
                          "Not a sound font: " + folder.GetPath() + fonts + "Damaged.ttf",
                          "There is no font named ../fonts/Damaged.ttf"}));
}

TEST(Font, ShowsBoxesIfNoFontCanBeRead) {
  TemporaryFolder folder;
  Files::CreateFolder(folder.GetPath() + "/resources/fonts");
  // Here even the built-in font is unreadable, so there is nothing to fall back on. The text must
  // still take up space and produce a mesh.
  Files::WriteAll(folder.GetPath() + "/resources/fonts/LiberationSans-Regular.ttf",
                  ToBytes("no font"));
  TestApplication application({.ShippedFolder = folder.GetPath()});
  const Ref<Label> label = AddLabel(AddCanvas(), {0, 0, 300, 90}, "ab c");
  EXPECT_GT(label->GetPreferredWidth(), 0);
  EXPECT_FALSE(label->GetMesh(1).Vertices.empty());
}

}  // namespace
}  // namespace Pellix
