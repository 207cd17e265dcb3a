/*
 * Builds small maps and scripts out of text tables, then compares either the sheets that come out
 * or the exact list of problems. The fixture writes a map called lock that builds without
 * problems, and each test adds or replaces files before it calls Build. An empty list from Build
 * means success, so a test that reads built sheets first asserts that the list is empty. The
 * expected problems are whole texts with file and mostly line, so a change to a message or to the
 * line it points at fails here.
 */
#include "map_checks.h"

#include <gtest/gtest.h>

#include "content/content_database.h"
#include "content/schema/manifest_sheets.h"
#include "content/schema/map_sheets.h"
#include "testing/test_content.h"

namespace Vantor {
namespace {

class MapBuilderTest : public testing::Test, protected TestContent {
 protected:
  // Each test gets these files anew. They must build without any problem, because the tests
  // compare the full list of problems and expect only those that they cause themselves.
  MapBuilderTest() {
    // The wall needs this row as well as the one in art below: level objects refer to Colliders,
    // and each collider needs an entry of the same name in the art.
    Write("shapes/all.table", "[Colliders: entries] | Name\nwall | stones\n");
    Write("art/lock/all.table", "[Objects]\nwall\n");
    Write("scripts/all.table", "[ScriptsManifest]\nflood\ntide\n");
    Write("patches/base/all.table", "[DynamicObjects]\ndoor\n");
    // Rows with an empty first cell continue the lists of the row above. The network is split into
    // two tables since its lists differ in length: four nodes, but three links. Left runs from
    // here through bend to there, and Spot leads from there into the cover.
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
    // The zone water is a triangle with the corners (0, 0), (1, 0) and (1, 1), so it has an area.
    // It belongs to flood, while tide has no objects, which a case below uses to claim water
    // twice.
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

  Pellix::TestApplication application_;
};

TEST_F(MapBuilderTest, WritesNodeNetworksAndListsTheAssetsOfAMap) {
  ASSERT_EQ(Build(), std::vector<std::string>());
  Pellix::ContentDatabase map(GetMapSchema());
  ASSERT_TRUE(map.ApplyPatch(ReadSheets("maps/assetbundles/android/lock.json.qvy")));
  // Index 3 is the fourth node. It comes from a continued row, so this also shows that such rows
  // reach the built list.
  EXPECT_EQ(map.GetStringArray("ways", NetworkColumnId::NodeUids)[3], "cover");
  EXPECT_EQ(map.GetFloatArray("ways", NetworkColumnId::PosX)[3], 4);
  EXPECT_EQ(map.GetFloatArray("ways", NetworkColumnId::PosZ).size(), 4) << "left out, so all are 0";
  EXPECT_EQ(map.GetStringArray("ways", NetworkColumnId::LinkOrigins)[2], "there");

  Pellix::ContentDatabase manifest(GetMapContentsManifestSchema());
  ASSERT_TRUE(
      manifest.ApplyPatch(ReadSheets("maps/assetbundles/android/map_contents_manifest.json.qvy")));
  // wall_1 and wall_2 share the asset wall, which must be listed once, not once for each object.
  EXPECT_EQ(manifest.GetStringArray("lock", MapsManifestColumnId::ArtAssets).size(), 1);
  EXPECT_EQ(manifest.GetStringArray("lock", MapsManifestColumnId::Scripts)[0], "flood");
}

TEST_F(MapBuilderTest, FindsErrorsInMaps) {
  // Each table is added to the valid map, and its lists join those already there. So a second Left
  // from here clashes with the first. Back ends at bend, a PassThrough node, because no link named
  // Back leads on from it, whereas Left goes on to there. The zone line has its corners at (0, 0),
  // (1, 1) and (2, 2), all on one straight line.
  const struct {
    std::string Table;
    // Without file and line, which the loop puts in front.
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
       "half in TriggerZones: these lists must have one length: PosX (3) PosZ (2)"},
      {"[LevelObjects] | MongoId\nart | moon",
       "MongoId of art in LevelObjects: there is no \"moon\" in Colliders"},
      {"[LevelObjects] | Name\nthing | door", "thing needs an asset, or a type in DynamicTypes"},
      {"[DynamicTypes] | DynamicObjects\ndoor | gate", "no level object has the name gate"},
      {"[Scripts] | ScriptedObjects\ntide | water", "water has another script already"},
      {"[Metadata] | Script\n0 | rain",
       "Script of 0 in Metadata: there is no \"rain\" in ScriptsManifest"},
      {"[CamRefs] | PosX\nhome | 1", "the camera needs two points, one at each end of the map"},
  };
  for (const auto& [table, problem] : kCases) {
    // Every case overwrites the same file, so the error of the case before is gone.
    Write("maps/lock/worse.table", table);
    EXPECT_EQ(Build(), std::vector{"maps/lock/worse.table:2: " + problem});
  }
}

TEST_F(MapBuilderTest, ScriptsCanShareNodes) {
  Write("scripts/end.part", "end: FinishNode\n");
  // Both scripts take the node end from the part. Only tide names an input that FinishNode lacks,
  // so flood must stay out of the list.
  Write("scripts/flood.script", "Use end\nbegin: OnAwakeEventNode\n  Awake -> end.Finish\n");
  Write("scripts/tide.script", "Use end\nbegin: OnAwakeEventNode\n  Awake -> end.Begin\n");
  EXPECT_EQ(Build(),
            std::vector<std::string>{
                "scripts/tide.script:3: FinishNode has no input \"Begin\", but \"Success\", "
                "\"Finish\""});
  // With the part itself missing, the problem names the script but no line.
  Write("scripts/tide.script", "Use beginning\n");
  EXPECT_EQ(Build(), std::vector<std::string>{"scripts/tide.script: there is no beginning.part"});
}

TEST_F(MapBuilderTest, FindsUnknownNamesInScripts) {
  // Starts with a line break, so that it can follow a text without one. It goes behind the node a
  // to keep a's line numbers, and triggers it. Cases whose node is an event themselves do without
  // it.
  const std::string begin = "\nbegin: OnAwakeEventNode\n Awake -> a.Trigger";
  Write("strings/en-US/a.table", "[Strings] | Text\nyes | Yes\n");
  Write("embedded_strings/en-US/a.table", "[Strings] | Text\nno | No\n");
  // Sends the event that flood may listen for. It stays in place for all cases, so "high water" is
  // known and "low water" is not.
  Write("scripts/tide.script", "a: SendScriptEventNode\n Event = high water" + begin);
  Write("patches/base/a.table", "[Buffs] | DurationFormula\nwet | 1\n");
  const struct {
    // The map lock uses flood, so node names in it are looked up in lock. No map uses spring, so
    // there a name may come from any map.
    const char* File;
    std::string Text;
    std::string Problem;
  } kCases[] = {
      {"flood", "a: AssignMovementNode\n MovementNode Id = here" + begin, ""},
      {"flood", "a: AssignMovementNode\n MovementNode Id = hare" + begin,
       "2: MovementNode Id of a: there is no \"hare\" in the nodes of Networks of lock"},
      {"spring", "a: AssignMovementNode\n MovementNode Id = hare" + begin,
       "2: MovementNode Id of a: there is no \"hare\" in the nodes of Networks of any map"},
      {"flood", "a: OnScriptEventNode\n Event = high water", ""},
      {"flood", "a: OnScriptEventNode\n Event = low water",
       "2: Event of a: there is no \"low water\" in the events that scripts send"},
      {"flood",
       "a: HudShowNotificationNode\n String Id <- b.Element\nb: GetStringFromListNode\n"
       " List <- c.list\n Index = 1\nc: StringListValueNode(2)\n Value 1 = yes\n Value 2 = "
       "perhaps" +
           begin,
       "8: Value 2 of c: there is no \"perhaps\" in Strings"},
      {"flood", "a: CloseUIScreenNode\n Screen = ShopScreen" + begin, ""},
      {"flood", "a: CloseUIScreenNode\n Screen = BarberScreen" + begin,
       "2: Screen of a: there is no \"BarberScreen\" in the screens of open_screens.cpp"},
      {"flood", "a: OnScreenClosedEventNode\n Expected Screen ID = ui_barber",
       "2: Expected Screen ID of a: there is no \"ui_barber\" in the templates"},
      {"flood", "a: CMSStringValueNode\n Sheet = Buffs\n Column = IconAsset\n Row = wet", ""},
      {"flood", "a: CMSStringValueNode\n Sheet = Buffs\n Column = IconAsset\n Row = dry",
       "4: Row of a: there is no \"dry\" in Buffs"},
      {"flood", "a: CMSStringValueNode\n Sheet = Buffs\n Column = Icon\n Row = wet",
       "3: Column of a: there is no \"Icon\" in the columns of Buffs"},
  };
  for (const auto& [file, text, problem] : kCases) {
    const std::string path = "scripts/" + std::string(file) + ".script";
    Write(path, text);
    EXPECT_EQ(Build(),
              problem.empty() ? std::vector<std::string>() : std::vector{path + ":" + problem});
    // Cases alternate between files, so a faulty spring left behind would add its problem to the
    // later cases of flood.
    Write(path, "");
  }
}

TEST_F(MapBuilderTest, ListsTheContentThatScriptsNeedInABattle) {
  Write("patches/base/more.table",
        "[Buffs] | DurationFormula\nwet | 1\ndry | 1\n\n[ActionVFX]\nact_vfx_spray\n\n"
        "[ActionTimeline] | Times | Actions | TotalTime\nsplash | 0 | act_vfx_spray | 1\n");
  // Names the buff wet directly, but the effect only through the timeline splash, whose action is
  // act_vfx_spray.
  Write("scripts/flood.script",
        "a: ApplyBuffNode\n Buff Uid = wet\n Out -> b.Trigger\n"
        "b: TriggerTimelineNode\n Timeline ID = splash\n"
        "c: OnAwakeEventNode\n Awake -> a.Trigger\n");
  // Replaces the fixture's table, and lists dry by hand, though the script never mentions it.
  Write("scripts/all.table", "[ScriptsManifest] | BuffAssets\nflood | dry\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  Pellix::ContentDatabase manifest(GetScriptContentsManifestSchema());
  ASSERT_TRUE(manifest.ApplyPatch(
      ReadSheets("scripts/assetbundles/android/script_contents_manifest.json.qvy")));
  using Id = ScriptsManifestColumnId;
  const auto buffs = manifest.GetStringArray("flood", Id::BuffAssets);
  // The buff listed by hand must be kept beside the one found in the script.
  EXPECT_EQ(std::vector(buffs.begin(), buffs.end()), (std::vector<std::string_view>{"dry", "wet"}));
  EXPECT_EQ(manifest.GetStringArray("flood", Id::ActionVfxAssets)[0], "act_vfx_spray");
}

// No map places ghost, so this shows that shapes are checked even when unused.
TEST_F(MapBuilderTest, FindsAShapeWithoutArt) {
  Write("shapes/more.table", "[Colliders]\nghost\n");
  EXPECT_EQ(Build(),
            std::vector<std::string>{
                "shapes/more.table:2: ghost in Colliders: there is no \"ghost\" in Manifest"});
}

}  // namespace
}  // namespace Vantor
