/*
 * Starts the whole program on built content and checks what it finds there: rows in the sheets,
 * texts in two languages, and edits to the sources after a rebuild. The tests start the game
 * through RunningGame, whose constructor loads the main scene, steps until the game has started
 * and expects neither errors nor warnings. After that, a test can ask the global services for
 * content, which it does only while its RunningGame is alive.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <string_view>

#include "app/main_scene.h"
#include "camera_input/input_manager.h"
#include "content/configs/constants.h"
#include "content/configs/pref_constants.h"
#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/characters_sheets.h"
#include "content/string_id.h"
#include "content_builder.h"
#include "core/host/service.h"
#include "platform/scenes/scene.h"
#include "platform/system/files.h"
#include "platform/system/preferences.h"
#include "testing/project_folders.h"
#include "testing/test_application.h"
#include "testing/test_services.h"

namespace Vantor {
namespace {

using Pellix::Files;
using Pellix::Service;

/// The whole program, started with built content.
class RunningGame {
 public:
  explicit RunningGame(Pellix::ApplicationOptions options, const char* locale = "en-US")
      : application_(std::move(options)) {
    // Comes before the scene is loaded, so that the start already finds the chosen locale.
    Pellix::Preferences::SetText(PrefConstants::PREF_LOCALE, locale);
    RegisterScenes();
    Pellix::Scene::Load("MainScene");
    application_.Step();
    EXPECT_TRUE(application_.StepUntil(TestServices::HasGameStarted));
    // Compares with an empty list instead of asking for emptiness, so that a failure prints the
    // messages.
    EXPECT_EQ(application_.GetErrors(), std::vector<std::string>());
    EXPECT_EQ(application_.GetWarnings(), std::vector<std::string>());
  }

 private:
  Pellix::TestApplication application_;
};

TEST(SampleContent, HasRowsInEverySheetThatTheGameReads) {
  // Sheets that may stay empty. A new sheet fails this test until the sample content has a row for
  // it or it is listed here.
  constexpr SheetId kUnread[] = {
      SheetId::ArenaEvents,  SheetId::ArenaMilestone,         SheetId::ArenaRewards,
      SheetId::Formula,      SheetId::LeaderboardRange,       SheetId::MapsDaily,
      SheetId::Music,        SheetId::MatchmakingQueueConfig, SheetId::PerformanceScoring,
      SheetId::StartItemSet,
  };
  const RunningGame game({.ShippedFolder = Pellix::GetSampleContent()});
  for (const SheetId sheet : Pellix::EnumTable<SheetId>::GetValues()) {
    if (std::ranges::count(kUnread, sheet) > 0) continue;
    EXPECT_FALSE(Service::GetContentDatabase().GetRows(sheet).empty())
        << Pellix::EnumTable<SheetId>::GetName(sheet);
  }
  for (const char* hero : Constants::PLAYER_CHARACTERS) {
    EXPECT_TRUE(Service::GetContentDatabase().GetBool(hero, CharactersColumnId::IsCollectible));
  }
}

TEST(SampleContent, HasEveryTextThatTheGameAsksForInEachLanguage) {
  for (const char* locale : {"en-US", "de-DE"}) {
    const RunningGame game({.ShippedFolder = Pellix::GetSampleContent()}, locale);
    // Without this, a game that settled on another language could pass the loop below.
    EXPECT_EQ(Service::GetLang().GetLocale(), locale);
    for (const std::string_view id : StringId::ALL_IDS) {
      if (id.ends_with("_URL")) continue;  // The content has no URLs.
      EXPECT_TRUE(Service::GetLang().GetOptional(id)) << locale << " lacks " << id;
    }
  }
}

TEST(SampleContent, ChangedSourcesTakeEffectAtTheNextStart) {
  // Declared first, so that the folder outlives everything that uses its paths.
  const Pellix::TemporaryFolder folder;
  const std::string source = folder.GetPath() + "/source";
  const std::string shipped = folder.GetPath() + "/shipped";
  std::filesystem::copy(Pellix::GetSourceFolder() + "/content", source,
                        std::filesystem::copy_options::recursive);
  // Fonts and shaders come with the program, not with its content.
  Files::CreateFolder(shipped + "/resources");
  for (const char* kind : {"/resources/fonts", "/resources/shaders"}) {
    std::filesystem::create_directory_symlink(Pellix::GetSampleContent() + kind, shipped + kind);
  }
  // Builds the sources, plays the result and joins a cell and a text, as in "77: Faster!". Both
  // calls use the same folders, so the second start also meets what the first one left behind.
  const auto play = [&] {
    {
      // The block ends this application before RunningGame makes its own.
      const Pellix::TestApplication application({.ShippedFolder = shipped});
      Problems problems;
      BuildContent(source, shipped, problems);
      EXPECT_EQ(problems.GetTexts(), std::vector<std::string>());
    }
    const RunningGame game({.DataFolder = folder.GetPath() + "/data", .ShippedFolder = shipped});
    const Pellix::ContentDatabase& content = Service::GetContentDatabase();
    return Pellix::Format("{0}: {1}", content.GetFloat("charRook", CharactersColumnId::AimSpeed),
                          Service::GetLang().Get("boast"));
  };
  const auto write = [&](const std::string& path, std::string_view text) {
    Files::WriteAll(source + "/" + path, Pellix::AsBytes(text));
  };

  // Proves that the sources don't hold the expected values yet; otherwise the last line would
  // prove nothing.
  EXPECT_NE(play(), "77: Faster!");
  // The patch "loot" is applied over "base", where Rook is defined.
  write("patches/loot/tuning.table", "[Characters] | AimSpeed\ncharRook | 77\n");
  write("strings/en-US/tuning.table", "[Strings] | Text\nboast | Faster!\n");
  write("strings/de-DE/tuning.table", "[Strings] | Text\nboast | Schneller!\n");
  EXPECT_EQ(play(), "77: Faster!");
}

}  // namespace
}  // namespace Vantor
