/*
 * Runs the gallery on the game's layouts, which must give no problems, and on a small theme with
 * planted faults, whose reports must match word for word. A third test shows one template through
 * the exhibitor and compares it with a stored picture. The gallery creates its own applications,
 * so the second test ends the one it builds with before it starts the gallery.
 */
#include "gallery/gallery.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "core/utils/string_utils.h"
#include "testing/picture_application.h"
#include "testing/test_content.h"
#include "ui/ui_builder.h"
#include "ui/widgets/vantor_button.h"

namespace Vantor {
namespace {

TEST(Gallery, FindsNothingWrongWithTheGamesLayouts) {
  Problems problems;
  const Gallery gallery(GetSourceFolder() + "/content", GetSampleContent(), &problems);
  const std::vector<std::string> names = gallery.FindLayouts("");
  ASSERT_FALSE(names.empty());
  gallery.Check(names);
  EXPECT_TRUE(problems.IsEmpty()) << StringUtils::ListToString(problems.GetTexts(), "\n");
}

// Each fault needs its own view. `tiny` is 30 high, less than the 44 that a button needs. `lid` is
// inactive until the state Close shows it over `below`. `word` is too narrow for the German text
// alone. The lower edge of `low` is 350 below the middle: half of 750 is 375, but half of 648 is
// 324.
TEST(Gallery, ReportsTextsThatDoNotFitAndButtonsThatCannotBePressed) {
  TestContent content;
  content.Write("strings/en-US/a.table", "[Strings] | Text\nGO | Go");
  content.Write("strings/de-DE/a.table", "[Strings] | Text\nGO | Weitergehen");
  content.Write("embedded_strings/en-US/a.table", "[Strings] | Text\nOK | OK");
  content.Write("embedded_strings/de-DE/a.table", "[Strings] | Text\nOK | OK");
  content.Write("ui/ui_theme/a.table",
                "[Layout: entries] | Object | Is\nbody | root | Label(FontSize=20)");
  content.Write("ui/templates/a.table", R"([Layout: entries] | Object | Is | At | Size | Sample
sampler_a | RootElement | Canvas(OverridesSorting=true), GraphicRaycaster
          | . sound  | VantorButton         | left         | 60
          | . tiny   | VantorButton         | right        | 60 30
          | . low    | VantorButton         | center 0 -320 | 60
          | . word   | body                 | top          | 60 30 | GO
          | . below  | VantorButton         | center       | 60
          | . lid    | Image(RaycastTarget=true), Object(Active=false) | center | 80

[Motions: entries] | Animator | When | Plays
sampler_a | RootElement | Close | show(lid))");
  {
    const TestApplication application;
    ASSERT_EQ(content.Build(), std::vector<std::string>());
  }
  // The test content writes no fonts, so its output borrows those of the sample content for the
  // labels.
  std::filesystem::create_directory_symlink(GetSampleContent() + "/resources/fonts",
                                            content.GetOutput() + "/resources/fonts");
  Problems problems;
  Gallery(content.GetSource(), content.GetOutput(), &problems).Check({"sampler_a"});
  std::vector<std::string> found = problems.GetTexts();
  // Findings are reported at the row of the first node, here row 2 of the table, below the header.
  for (std::string& text : found) {
    StringUtils::RemovePrefix(text, content.GetSource() + "/ui/templates/a.table:2: sampler_a: ");
  }
  // The order is that of the views: English with its states, then German, then the next shapes.
  // `tiny` stays too small in the later views but is listed once.
  EXPECT_EQ(found, (std::vector<std::string>{"tiny is too small for a finger (1334x750, en-US)",
                                             "below is covered by lid (1334x750, en-US, Close)",
                                             "the text of word does not fit (1334x750, de-DE)",
                                             "low reaches beyond the screen (1440x648, en-US)"}));
}

TEST(Theme, LooksLikeItsReferencePicture) {
  // Comes first because the book needs the components of the platform as well as those of the
  // game.
  PictureApplication application(760, 160);
  RegisterGameUiComponents();
  Problems problems;
  SourceTree sources(GetSourceFolder() + "/content", &problems);
  const std::vector<SourceTable> tables = ReadThemeTables(sources);
  const LayoutBook book(tables, &problems);
  Exhibitor exhibitor(&book, GetSampleContent());
  exhibitor.Show("sampler_controls", {});
  for (int i = 0; i < 3; i++) application.Step(0.1);
  EXPECT_EQ(application.Compare("theme"), "");
}

}  // namespace
}  // namespace Vantor
