#include "content_builder.h"

#include <gtest/gtest.h>

#include "assets/file_manifest.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/game_schema.h"
#include "platform/bundle.h"
#include "platform/files.h"
#include "testing/test_application.h"

namespace Vantor {
namespace {

using Pellix::Files;

class ContentBuilderTest : public testing::Test {
 protected:
  void Write(const std::string& path, std::string_view text) {
    const std::string full_path = folder_.GetPath() + "/in/" + path;
    Files::CreateFolder(full_path.substr(0, full_path.rfind('/')));
    Files::WriteAll(full_path, Pellix::AsBytes(text));
  }

  /// Paths begin at the source folder.
  std::vector<std::string> Build() {
    Problems problems;
    BuildContent(folder_.GetPath() + "/in", GetOutput(), problems);
    std::vector<std::string> texts = problems.GetTexts();
    for (std::string& text : texts) {
      const std::string prefix = folder_.GetPath() + "/in/";
      if (text.starts_with(prefix)) text.erase(0, prefix.size());
    }
    return texts;
  }
  std::string GetOutput() const { return folder_.GetPath() + "/out"; }

  Pellix::Bytes ReadPacked(const std::string& path) {
    const std::string file = GetOutput() + "/content/" + path + ".assetbundle";
    const auto bundle = Pellix::Bundle::OpenBytes(Files::ReadAll(file), file);
    const auto asset = bundle->ReadNow(path.substr(path.rfind('/') + 1) + ".bytes");
    return Pellix::ToBytes(Pellix::As<Pellix::TextAsset>(asset)->GetText());
  }

  Pellix::TemporaryFolder folder_;
};

TEST_F(ContentBuilderTest, MakesSheetsFromTablesThatShareThem) {
  Write("patches/base/heroes.table",
        "# Who fights.\n"
        "[Characters] | Name          | MovementSpeed | Tags\n"
        "rook         | Rook \\| Co.  | 4.5           | big, slow\\, very\n"
        "vesper       |               | 6\n"
        "\n"
        "[Characters] | Role | StartingSlotLevels\n"
        "vesper       | tank | 1, -2\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  Pellix::ContentDatabase content(GetGameSchema());
  ASSERT_TRUE(content.ApplyPatch(ReadPacked("patches/assetbundles/android/base.json.qvy")));
  using Columns = CharactersColumnId;
  EXPECT_EQ(content.GetString("rook", Columns::Name), "Rook | Co.");
  EXPECT_EQ(content.GetStringArray("rook", Columns::Tags)[1], "slow, very");
  EXPECT_EQ(content.GetFloat("vesper", Columns::MovementSpeed), 6);
  EXPECT_EQ(content.GetString("vesper", Columns::Role), "tank");
  EXPECT_EQ(content.GetIntArray("vesper", Columns::StartingSlotLevels)[1], -2);
}

TEST_F(ContentBuilderTest, RaisesTheVersionOfWhatHasChanged) {
  const auto get_versions = [&] {
    EXPECT_EQ(Build(), std::vector<std::string>());
    const auto manifest =
        Pellix::FileManifest::Parse(Files::ReadAll(GetOutput() + "/content/manifest.json"));
    std::string versions =
        std::string(Pellix::AsText(Files::ReadAll(GetOutput() + "/content/version")));
    for (const char* name : {"base", "loot"}) {
      const std::string path = std::string("patches/assetbundles/android/") + name;
      versions += " " + std::to_string(manifest->Find(path + ".json.qvy.assetbundle")->Version);
    }
    return versions;
  };
  Write("patches/base/a.table", "[Characters] | Role\nrook | tank\n");
  Write("patches/loot/a.table", "[Characters] | Role\nrook | tank\n");
  EXPECT_EQ(get_versions(), "1 1 1");
  EXPECT_EQ(get_versions(), "1 1 1");
  Write("patches/loot/a.table", "[Characters] | Role\nrook | scout\n");
  EXPECT_EQ(get_versions(), "2 1 2");
}

TEST_F(ContentBuilderTest, TellsAllProblemsAtOnceAndWritesNothing) {
  Write("patches/base/heroes.table",
        "[Characters] | MovementSpeed | CharacterType | Avatar | DisplayNameStringId\n"
        "rook         | fast          | Humanoid      | me     | name_rook\n"
        "vesper       | 1             | Human         |        | name_vesper\n"
        "vesper       | 2\n"
        "             | 3 | | | | more\n"
        "\n"
        "[Heroes] | Name\n"
        "\n"
        "[Characters] | Nmae\n"
        "\n"
        "rook | Rook\n"
        "\n"
        "[ItemContainers] | Items | ItemQuantity\n"
        "box | a, b | 1\n");
  Write("strings/en-US.table", "[Strings] | Text\nname_rook | Rook\nname_vesper | Vesper\n");
  Write("strings/de-DE.table", "[Strings] | Text\nname_vesper | Vesper\n");
  const std::string table = "patches/base/heroes.table:";
  EXPECT_EQ(Build(),
            (std::vector<std::string>{
                table + "5: there are more cells than columns",
                table + "11: a table must begin with the name of its sheet in brackets",
                table + "2: MovementSpeed of rook: \"fast\" is no number",
                table + "3: CharacterType of vesper: \"Human\" is none of Mechoid, Humanoid, "
                        "Walker, Ship",
                table + "4: MovementSpeed of vesper has been set before",
                table + "5: the row has no uid", table + "7: there is no sheet named Heroes",
                table + "9: Characters has no column named Nmae",
                table + "14: the lists of box must have one length: ItemQuantity (1) Items (2)",
                "strings/de-DE.table: the text \"name_rook\" is missing",
                table + "2: Avatar of rook: Avatars has no row \"me\"",
                table + "14: Items of box: InventoryItems has no row \"a\"",
                table + "14: Items of box: InventoryItems has no row \"b\""}));
  EXPECT_FALSE(Files::Exists(GetOutput()));
}

}  // namespace
}  // namespace Vantor
