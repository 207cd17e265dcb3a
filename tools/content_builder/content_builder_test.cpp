#include "content_builder.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "assets/file_manifest.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/game_schema.h"
#include "content/schema/manifest_sheets.h"
#include "content/schema/map_sheets.h"
#include "platform/animation/animator.h"
#include "platform/bundle.h"
#include "platform/files.h"
#include "platform/rendering/skinned_mesh_renderer.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/slider.h"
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
        "rook         | Rook \\| Co.,  | 4.5           | big, slow\\, very\n"
        "             | locks\n"
        "vesper       |               | 6\n"
        "\n"
        "[Characters] | Role | StartingSlotLevels\n"
        "vesper       | tank | 1, -2\n"
        "\n"
        "[Characters: entries] | AttachmentAssetsUI | UiSlotRotations\n"
        "rook                  | gate               | 90\n"
        "                      | boot\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  Pellix::ContentDatabase content(GetGameSchema());
  ASSERT_TRUE(content.ApplyPatch(ReadPacked("patches/assetbundles/android/base.json.qvy")));
  using Columns = CharactersColumnId;
  EXPECT_EQ(content.GetString("rook", Columns::Name), "Rook | Co., locks");
  EXPECT_EQ(content.GetStringArray("rook", Columns::Tags)[1], "slow, very");
  EXPECT_EQ(content.GetStringArray("rook", Columns::AttachmentAssetsUI)[1], "boot");
  EXPECT_EQ(content.GetFloatArray("rook", Columns::UiSlotRotations)[1], 0);
  EXPECT_EQ(content.GetFloat("vesper", Columns::MovementSpeed), 6);
  EXPECT_EQ(content.GetString("vesper", Columns::Role), "tank");
  EXPECT_EQ(content.GetIntArray("vesper", Columns::StartingSlotLevels)[1], -2);
}

TEST_F(ContentBuilderTest, ChangesTheVersionOfWhatHasChangedEvenInAFreshBuild) {
  const auto get_versions = [&] {
    std::filesystem::remove_all(GetOutput());
    EXPECT_EQ(Build(), std::vector<std::string>());
    const std::string folder = GetOutput() + "/content/";
    const auto manifest = Pellix::IFileManifest::Parse(Files::ReadAll(folder + "manifest.json"));
    const auto get = [&](const std::string& name) {
      return manifest->Find("patches/assetbundles/android/" + name + ".json.qvy.assetbundle")
          ->Version;
    };
    return std::tuple(Files::ReadAll(folder + "version"), get("base"), get("loot"));
  };
  Write("patches/base/a.table", "[Characters] | Role\nrook | tank\n");
  Write("patches/loot/a.table", "[Characters] | Role\nrook | tank\n");
  const auto [old_whole, old_base, old_loot] = get_versions();
  Write("patches/loot/a.table", "[Characters] | Role\nrook | scout\n");
  const auto [whole, base, loot] = get_versions();
  EXPECT_NE(whole, old_whole);
  EXPECT_EQ(base, old_base);
  EXPECT_NE(loot, old_loot);
}

TEST_F(ContentBuilderTest, TellsAllProblemsAtOnceAndWritesNothing) {
  Write("patches/base/heroes.table",
        "[Characters] | MovementSpeed | CharacterType | Avatar | DisplayNameStringId\n"
        "             | 1\n"
        "rook         | fast          | Humanoid      | me     | name_rook\n"
        "vesper       | 1             | Human         |        | name_vesper | more\n"
        "vesper       | 2\n"
        "\n"
        "[Heroes] | Name\n"
        "\n"
        "[Characters] | Nmae\n"
        "\n"
        "rook | Rook\n"
        "\n"
        "[Characters] | ReleaseTime\n"
        "rook | tomorrow\n"
        "\n"
        "[ItemContainers] | Items | ItemQuantity\n"
        "box | a, b | 1\n"
        "\n"
        "[Squads] | Characters\n"
        "geese | vesper\n"
        "\n"
        "[Buffs] | ValueFormula\n"
        "warm | 1 + \n");
  Write("embedded_bundles", "# Shipped.\nbase\nlost\n");
  Write("strings/en-US/all.table",
        "[Strings]   | Text\n"
        "name_rook   | Rook\n"
        "name_vesper | Vesper of {0}\n"
        "name_geese  | Geese\n");
  Write("strings/de-DE/all.table",
        "[Strings]   | Text\n"
        "name_vesper | Vesper\n"
        "name_geese  | Gänse\n");
  const std::string table = "patches/base/heroes.table:";
  EXPECT_EQ(
      Build(),
      (std::vector<std::string>{
          table + "4: there are more cells than columns",
          table + "11: a table must begin with the name of its sheet in brackets",
          table + "2: the row has no uid",
          table + "3: MovementSpeed of rook: \"fast\" is no number",
          table +
              "4: CharacterType of vesper: \"Human\" is none of Mechoid, Humanoid, Walker, Ship",
          table + "5: MovementSpeed of vesper has been set before",
          table + "7: there is no sheet named Heroes",
          table + "9: Characters has no column named Nmae",
          table + "14: ReleaseTime of rook: \"tomorrow\" is no date like 2030-12-31T23:59:59.000",
          table + "23: ValueFormula of warm: An operand is missing for +",
          table + "17: the lists of box must have one length: ItemQuantity (1) Items (2)",
          "strings/en-US/all.table:2: de-DE lacks the text name_rook",
          "strings/en-US/all.table:3: name_vesper takes other arguments than in de-DE",
          table + "3: Avatar of rook: Avatars has no row \"me\"",
          table + "17: Items of box: InventoryItems, ItemContainers, LootLists has no row \"a\"",
          table + "17: Items of box: InventoryItems, ItemContainers, LootLists has no row \"b\"",
          table + "20: geese: Strings has no row \"description_geese\"",
          "embedded_bundles: there is no file lost"}));
  EXPECT_FALSE(Files::Exists(GetOutput()));
}

class MapBuilderTest : public ContentBuilderTest {
 protected:
  MapBuilderTest() {
    Write("shapes/all.table", "[Colliders: entries] | Name\nwall | stones\n");
    Write("scripts/all.table", "[ScriptsManifest]\nflood\ntide\n");
    Write("patches/base/all.table", "[DynamicObjects]\ndoor\n");
    Write("maps/lock/ways.table",
          "[Networks: entries] | NodeUids | NodeTypes      | PosX\n"
          "ways                | here     | Endpoint       | 1\n"
          "                    | bend     | PassThrough    | 2\n"
          "                    | there    | Endpoint       | 3\n"
          "                    | cover    | CoverCrouching | 4\n"
          "\n"
          "[Networks: entries] | LinkNames | LinkOrigins | LinkDestinations\n"
          "ways                | Left      | here        | bend\n"
          "                    | Left      | bend        | there\n"
          "                    | Spot      | there       | cover\n");
    Write("maps/lock/places.table",
          "[LevelObjects] | MongoId\n"
          "wall_1         | wall\n"
          "wall_2         | wall\n"
          "\n"
          "[TriggerZones] | PosX    | PosZ\n"
          "water          | 0, 1, 1 | 0, 0, 1\n"
          "\n"
          "[Scripts] | ScriptedObjects\n"
          "flood     | water\n");
  }
};

TEST_F(MapBuilderTest, GathersNetworksAndListsWhatAMapNeeds) {
  ASSERT_EQ(Build(), std::vector<std::string>());
  Pellix::ContentDatabase map(GetMapSchema());
  ASSERT_TRUE(map.ApplyPatch(ReadPacked("maps/assetbundles/android/lock.json.qvy")));
  EXPECT_EQ(map.GetStringArray("ways", NetworkColumnId::NodeUids)[3], "cover");
  EXPECT_EQ(map.GetFloatArray("ways", NetworkColumnId::PosX)[3], 4);
  EXPECT_EQ(map.GetFloatArray("ways", NetworkColumnId::PosZ).size(), 4) << "left out, so all are 0";
  EXPECT_EQ(map.GetStringArray("ways", NetworkColumnId::LinkOrigins)[2], "there");

  Pellix::ContentDatabase manifest(GetMapContentsManifestSchema());
  ASSERT_TRUE(
      manifest.ApplyPatch(ReadPacked("maps/assetbundles/android/map_contents_manifest.json.qvy")));
  EXPECT_EQ(manifest.GetStringArray("lock", MapsManifestColumnId::ArtAssets).size(), 1);
  EXPECT_EQ(manifest.GetStringArray("lock", MapsManifestColumnId::Scripts)[0], "flood");
}

TEST_F(MapBuilderTest, FindsWhatWouldGoWrongInAMatch) {
  const struct {
    std::string Table;
    std::string Problem;
  } kCases[] = {
      {"[Networks: entries] | LinkNames | LinkOrigins | LinkDestinations\nways | Back | there | "
       "sea",
       "there is no node sea in this network"},
      {"[Networks: entries] | LinkNames | LinkOrigins | LinkDestinations\nways | Left | here | "
       "there",
       "another Left from here comes first, so nobody takes this one"},
      {"[Networks: entries] | LinkNames | LinkOrigins | LinkDestinations\nways | Back | there | "
       "bend",
       "the way Back ends at bend, where nobody can stop"},
      {"[Networks: entries] | LinkNames | LinkOrigins | LinkDestinations\nways | Back | there | "
       "cover",
       "links to cover, and only these, must be of type Spot"},
      {"[Networks: entries] | NodeUids | NodeTypes | PosX\nways | island | Endpoint | 5",
       "no link leads to or from island"},
      {"[TriggerZones] | PosX | PosZ\nline | 0, 1, 2 | 0, 1, 2", "line has no area"},
      {"[TriggerZones] | PosX | PosZ\nhalf | 0, 1, 1 | 0, 1",
       "the lists of half must have one length: PosX (3) PosZ (2)"},
      {"[LevelObjects] | MongoId\nart | moon", "MongoId of art: Colliders has no row \"moon\""},
      {"[LevelObjects] | Name\nthing | door", "thing needs an asset, or a type in DynamicTypes"},
      {"[DynamicTypes] | DynamicObjects\ndoor | gate", "no level object has the name gate"},
      {"[Scripts] | ScriptedObjects\ntide | water", "water has another script already"},
      {"[Metadata] | Script\n0 | rain", "Script of 0: ScriptsManifest has no row \"rain\""},
      {"[CamRefs] | PosX\nhome | 1", "the camera needs two points, one at each end of the map"},
  };
  for (const auto& [table, problem] : kCases) {
    Write("maps/lock/worse.table", table);
    EXPECT_EQ(Build(), std::vector{"maps/lock/worse.table:2: " + problem});
  }
}

class ArtBuilderTest : public ContentBuilderTest {
 protected:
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

TEST_F(ArtBuilderTest, MakesFiguresThatMove) {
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
      manifest.ApplyPatch(ReadPacked("assets/assetbundles/android/asset_manifest.json.qvy")));
  EXPECT_EQ(manifest.GetString("blue_lamp", ManifestColumnId::BundleName), "lamps");

  const std::string file =
      GetOutput() + "/content/assets/assetbundles/android/lamps.hd.assetbundle";
  const auto bundle = Pellix::Bundle::OpenBytes(Files::ReadAll(file), file);
  const auto lamp =
      Pellix::SceneObject::Copy(Pellix::As<Pellix::SceneObject>(bundle->ReadNow("blue_lamp")));
  const auto moths = lamp->FindBelow("moths");
  EXPECT_EQ(moths->GetPosition(), (Pellix::Vector3{0, 1.2F, 0}));
  const auto mesh = lamp->Get<Pellix::SkinnedMeshRenderer>()->GetSharedMesh();
  EXPECT_EQ(mesh->GetColors().back(), Pellix::Color32(255, 0, 0));
  EXPECT_EQ(mesh->GetBounds().HalfSize, (Pellix::Vector3{0.2F, 1, 0.2F}));
  lamp->Get<Pellix::Animator>()->SetTrigger("Tired");
  application_.Step(1);
  EXPECT_GT(moths->GetPosition().Z, 0.15F);
}

TEST_F(ArtBuilderTest, MakesScreensWithTheirSprites) {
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
  const std::string file = GetOutput() + "/ui_note.assetbundle";
  const auto bundle = Pellix::Bundle::OpenBytes(Files::ReadAll(file), file);
  const auto note =
      Pellix::SceneObject::Copy(Pellix::As<Pellix::SceneObject>(bundle->ReadNow("ui_note")));
  bundle->Destroy();
  application_.Step();

  const auto slider = note->FindBelow("volume")->Get<Pellix::Slider>();
  EXPECT_EQ(slider->GetColors().Pressed.G, 0);
  slider->SetValue(10);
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
  EXPECT_EQ(get_pixel(*plate, 0, 0), Pellix::Color32(255, 0, 0, 0)) << "round, without a fringe";
  EXPECT_EQ(get_pixel(*go, 16, 16), Pellix::Color32(0, 0, 255));
  EXPECT_EQ(get_pixel(*go, 22, 22), Pellix::Color32(0, 255, 0));

  const auto texture = go->GetTexture();
  Destroy(note);
  application_.Step();
  EXPECT_FALSE(texture) << "nothing shows it any more";
}

TEST_F(ArtBuilderTest, MakesScreensThatMove) {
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
  const std::string file = GetOutput() + "/ui_note.assetbundle";
  const auto bundle = Pellix::Bundle::OpenBytes(Files::ReadAll(file), file);
  const auto note =
      Pellix::SceneObject::Copy(Pellix::As<Pellix::SceneObject>(bundle->ReadNow("ui_note")));
  const auto group = note->Get<Pellix::CanvasGroup>();
  const auto frame = note->FindBelow("frame");
  note->Get<Pellix::Animator>()->SetTrigger("Show");
  application_.Step(0.25);
  application_.Step(0.25);
  EXPECT_EQ(group->GetAlpha(), 0.5F);
  EXPECT_EQ(frame->GetPosition().X, 210);
  EXPECT_EQ(frame->GetLocalScale().X, 2);

  note->Get<Pellix::RectTransform>()->SetSizeDelta({600, 200});
  for (int i = 0; i < 3; i++) application_.Step(0.25);
  EXPECT_EQ(frame->GetPosition().X, 320) << "it keeps to its anchor";
  EXPECT_EQ(frame->Get<Pellix::RectTransform>()->GetSizeDelta(), (Pellix::Vector2{60, 80}));
  group->SetAlpha(0);
  application_.Step(0.25);
  EXPECT_EQ(group->GetAlpha(), 0) << "a clip that has ended leaves it to the game";

  note->SetActive(false);
  note->SetActive(true);
  EXPECT_EQ(frame->GetPosition().X, 300);
  EXPECT_EQ(frame->Get<Pellix::RectTransform>()->GetSizeDelta(), (Pellix::Vector2{50, 50}));
}

TEST_F(ArtBuilderTest, FindsWhatTheGameWouldComplainOf) {
  const struct {
    std::string Table;
    std::string Problem;
  } kCases[] = {
      {"[Bones: entries] | Bone | Parent\nlamp | hat | head",
       "b.table:2: there is no bone head above"},
      {"[Shapes: entries] | Bone | Shape | Color\nlamp | neck | Blob | glass",
       "b.table:2: \"Blob\" cannot be Shape"},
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
    EXPECT_EQ(Build(), std::vector{folder + problem});
  }
}

}  // namespace
}  // namespace Vantor
