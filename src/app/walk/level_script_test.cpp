/*
 * Checks that a change in a level script's text reaches the running game. The fixture copies the
 * sample's sources into a temporary folder; `BuildAndRun` builds them into a second folder, plays
 * the map in a new application and gathers the script's log lines of both simulations. `Change`
 * edits the script between two such runs, and the tests compare how many tolls are paid before the
 * warehouse opens.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "app/main_scene.h"
#include "content_builder.h"
#include "core/vantor.h"
#include "platform/scenes/scene.h"
#include "platform/system/files.h"
#include "testing/project_folders.h"
#include "testing/test_application.h"

namespace Vantor {
namespace {

using Lines = std::vector<std::string>;

/// A copy of the sample game's texts, and a program that keeps its data from run to run.
class LevelScriptTest : public testing::Test {
 protected:
  LevelScriptTest() {
    std::filesystem::copy(Pellix::GetSourceFolder() + "/content", source_,
                          std::filesystem::copy_options::recursive);
    std::filesystem::create_directories(shipped_ + "/resources");
    std::filesystem::create_directory_symlink(GetSampleContent() + "/resources/shaders",
                                              shipped_ + "/resources/shaders");
  }

  // `from` must occur in the script: if it is not found, `replace` gets `npos` as its place and
  // throws. Just its first occurrence is changed.
  void Change(std::string_view from, std::string_view to) const {
    const std::string path = source_ + "/scripts/script_quay.script";
    std::string text(AsText(Files::ReadAll(path)));
    Files::WriteAll(path, ToBytes(text.replace(text.find(from), from.size(), to)));
  }

  /// Builds the content and runs the program until the warehouse has been shut again: what the
  /// level's script has logged, which must be the same in both simulations.
  Lines BuildAndRun() const {
    TestApplication application({.Arguments = {"test", "LogScripts=true", "IsViewDisabled=true"},
                                 .DataFolder = folder_.GetPath() + "/data",
                                 .ShippedFolder = shipped_});
    Problems problems;
    BuildContent(source_, shipped_, problems);
    EXPECT_EQ(problems.GetTexts(), Lines());

    Lines client, server;
    // Declared after the two lists that its callback fills, so that it is gone before they are.
    const Subscription console =
        Console::Subscribe([&](const std::string& line, const std::string&, ConsoleType) {
          constexpr std::string_view kScript = "script_quay: ";
          // Of "… script_quay: Toll number 1, paid by team_a" the list keeps what follows the tag;
          // the whole line is still needed to tell the simulations apart.
          const size_t place = line.find(kScript);
          if (place == line.npos) return;
          (line.find("Server: True") != line.npos ? server : client)
              .push_back(line.substr(place + kScript.size()));
        });
    RegisterScenes();
    Scene::Load("MainScene");
    EXPECT_TRUE(application.StepUntil([&] { return !client.empty(); }));
    // The script says that the warehouse is shut at its start and again after the opening, so the
    // second time ends the run. The limit of 20'000 steps is 1000 seconds of play.
    for (int step = 0; step < 20'000 && std::ranges::count(client, SHUT) < 2; step++) {
      application.Step(0.05);
    }
    EXPECT_EQ(application.GetErrors(), Lines());
    EXPECT_EQ(server, client);
    return client;
  }

  /// -1 if the warehouse never opens.
  static int GetTollsBeforeOpening(const Lines& lines) {
    const auto opening = std::ranges::find(lines, OPEN);
    if (opening == lines.end()) return -1;
    return static_cast<int>(std::count_if(
        lines.begin(), opening, [](const std::string& line) { return line.starts_with("Toll"); }));
  }

  static constexpr std::string_view OPEN = "The warehouse is open";
  static constexpr std::string_view SHUT = "The warehouse is shut";

 private:
  // Comes first because both paths below are made from it.
  const TemporaryFolder folder_;
  const std::string source_ = folder_.GetPath() + "/content";
  const std::string shipped_ = folder_.GetPath() + "/shipped";
};

TEST_F(LevelScriptTest, DrivesTheSampleMapAsItsTextSays) {
  const Lines first = BuildAndRun();
  ASSERT_GE(first.size(), 3U);
  EXPECT_EQ(first.front(), SHUT);
  EXPECT_EQ(first[1], "Toll number 1, paid by team_a");
  EXPECT_EQ(first.back(), SHUT);
  EXPECT_GE(GetTollsBeforeOpening(first), 3);
  EXPECT_LT(GetTollsBeforeOpening(first), 20);

  // The first run has to stay below 20 tolls and this one has to reach them, so one and the same
  // script could not pass both.
  Change("B = 3", "B = 20");
  const Lines second = BuildAndRun();
  EXPECT_GE(GetTollsBeforeOpening(second), 20);
  EXPECT_GT(std::ranges::count(second, "The wheel turns in vain"), 0);
}

}  // namespace
}  // namespace Vantor
