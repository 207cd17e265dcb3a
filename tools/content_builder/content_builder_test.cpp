#include "content_builder.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "assets/file_manifest.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/economy_sheets.h"
#include "content/schema/game_schema.h"
#include "content/schema/manifest_sheets.h"
#include "content/schema/map_sheets.h"
#include "content/schema/world_sheets.h"
#include "core/utils/string_utils.h"
#include "platform/animation/animator.h"
#include "platform/bundles/bundle.h"
#include "platform/rendering/skinned_mesh_renderer.h"
#include "platform/system/files.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/image.h"
#include "platform/ui/slider.h"
#include "testing/test_application.h"
#include "testing/test_content.h"

namespace Vantor {
namespace {

using Pellix::Files;

class ContentBuilderTest : public testing::Test, protected TestContent {
 protected:
  Pellix::Bytes ReadPacked(const std::string& path) {
    const std::string file = GetOutput() + "/content/" + path + ".assetbundle";
    const auto bundle = Pellix::Bundle::OpenBytes(Files::ReadAll(file), file);
    const auto asset = bundle->ReadNow(path.substr(path.rfind('/') + 1) + ".bytes");
    return Pellix::ToBytes(Pellix::As<Pellix::TextAsset>(asset)->GetText());
  }
};

TEST_F(ContentBuilderTest, MakesSheetsFromTablesThatShareThem) {
  Write("patches/base/heroes.table",
        "\uFEFF# Who fights.\n"
        "[Characters] | Name          | MovementSpeed | Tags\n"
        "rook         | Rook \\| Co.,  | 4.5           | big, slow\\, very\n"
        "             | locks\n"
        "vesper       |               | 6\n"
        "\n"
        "[Characters] | Role | StartingSlotLevels\n"
        "vesper       | tank | 1, -2\r\n"
        "[Interactables: entries] | Tags | NotificationTimes\n"
        "lever                    | gate | 90\n"
        "                         | boot\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  Pellix::ContentDatabase content(GetGameSchema());
  ASSERT_TRUE(content.ApplyPatch(ReadPacked("patches/assetbundles/android/base.json.qvy")));
  using Columns = CharactersColumnId;
  EXPECT_EQ(content.GetString("rook", Columns::Name), "Rook | Co., locks");
  EXPECT_EQ(content.GetStringArray("rook", Columns::Tags)[1], "slow, very");
  EXPECT_EQ(content.GetStringArray("lever", InteractablesColumnId::Tags)[1], "boot");
  EXPECT_EQ(content.GetIntArray("lever", InteractablesColumnId::NotificationTimes)[1], 0);
  EXPECT_EQ(content.GetFloat("vesper", Columns::MovementSpeed), 6);
  EXPECT_EQ(content.GetString("vesper", Columns::Role), "tank");
  EXPECT_EQ(content.GetIntArray("vesper", Columns::StartingSlotLevels)[1], -2);
}

TEST_F(ContentBuilderTest, RepeatsWhatHasAPeriodFrom2025To2045) {
  Write("patches/base/shop.table",
        "[ItemContainers]\nbox\n\n[StoreBundles]\ncoin\njam\n\n"
        "[StoreBundles] | StartTime | EndTime\n"
        "fair | 2026-06-20T00:00:00.000 every 28 days | 2026-06-27T00:00:00.000\n"
        "\n[StoreBundles] | Items\nfair | box\n"
        "\n[Stores: entries] | StoreContent | StorePrice\n"
        "stall | jam | 1\n | fair | 2\n | coin | 3\n"
        "\n[Stores: entries] | LimitedTimeStart\n"
        "stall | 0\n | 2026-06-20T00:00:00.000 every 28 days\n | 0\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  Pellix::ContentDatabase content(GetGameSchema());
  ASSERT_TRUE(content.ApplyPatch(ReadPacked("patches/assetbundles/android/base.json.qvy")));
  using Bundles = StoreBundlesColumnId;
  EXPECT_EQ(content.GetString("fair", Bundles::EndTime), "2026-06-27T00:00:00.000");
  EXPECT_EQ(content.GetString("fair_20260718", Bundles::EndTime), "2026-07-25T00:00:00.000");
  EXPECT_EQ(content.GetString("fair_20260718", Bundles::Items), "box");
  const size_t count = content.GetRows(SheetId::StoreBundles).size();
  EXPECT_EQ(count, 276U);

  // Each time has its place in the store, beside the one that was written.
  const auto offers = content.GetStringArray("stall", StoresColumnId::StoreContent);
  const auto prices = content.GetIntArray("stall", StoresColumnId::StorePrice);
  const auto starts = content.GetStringArray("stall", StoresColumnId::LimitedTimeStart);
  ASSERT_EQ(offers.size(), count);
  EXPECT_EQ(offers[0], "jam");
  EXPECT_EQ(offers[1], "fair");
  EXPECT_EQ(offers.back(), "coin");
  EXPECT_EQ(prices.back(), 3);
  const auto july = std::ranges::find(offers, "fair_20260718") - offers.begin();
  EXPECT_EQ(prices[july], 2);
  EXPECT_EQ(starts[july], "2026-07-18T00:00:00.000");
}

TEST_F(ContentBuilderTest, RepeatsTheVariantsOfLootListsWithTheirGroup) {
  Write("patches/base/loot.table",
        "[ItemContainers]\nbox\n\n[LootListGroups] | StartTime\n"
        "fair | 2026-06-20T00:00:00.000 every 28 days\n"
        "\n[LootLists: entries] | Item | Quantity | Weight\nfair-crate | box | 5 | 1\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  Pellix::ContentDatabase content(GetGameSchema());
  ASSERT_TRUE(content.ApplyPatch(ReadPacked("patches/assetbundles/android/base.json.qvy")));
  EXPECT_TRUE(content.HasUid(SheetId::LootLists, "fair-crate"));
  EXPECT_TRUE(content.HasUid(SheetId::LootLists, "fair_20260718-crate"));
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

TEST_F(ContentBuilderTest, WritesOnlyWhatHasChanged) {
  namespace fs = std::filesystem;
  Write("patches/base/a.table", "[Characters] | Role\nrook | tank\n");
  Write("patches/loot/a.table", "[Characters] | Role\nrook | tank\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  const fs::file_time_type long_ago = fs::file_time_type::clock::now() - std::chrono::hours(1);
  for (const auto& file : fs::recursive_directory_iterator(GetOutput())) {
    fs::last_write_time(file, long_ago);
  }

  Write("patches/base/a.table", "# Only a remark.\n[Characters] | Role\nrook | tank\n");
  Write("patches/loot/a.table", "[Characters] | Role\nrook | scout\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  std::vector<std::string> written;
  for (const auto& file : fs::recursive_directory_iterator(GetOutput())) {
    if (file.path().extension() != ".assetbundle") continue;
    if (file.last_write_time() > long_ago) written.push_back(file.path().filename());
  }
  EXPECT_EQ(written, std::vector<std::string>{"loot.json.qvy.assetbundle"});
}

TEST_F(ContentBuilderTest, LetsArtUseTheBundlesThatItSaysItNeeds) {
  const Pellix::TestApplication application;
  const std::string lamp = "[Objects]\nlamp\n\n[MeshRenderer] | Materials\nlamp | brass\n";
  Write("art/metals/all.table", "[Materials] | Shader\nbrass | Pellix/Lit\n");
  Write("art/lamps/all.table", lamp);
  EXPECT_EQ(Build().size(), 1U);
  Write("art/lamps/all.table", lamp + "\n[Needs]\nmetals\n");
  ASSERT_EQ(Build(), std::vector<std::string>());
  const Pellix::Bytes list =
      Files::ReadAll(GetOutput() + "/content/assets/assetbundles/android/android");
  EXPECT_TRUE(Pellix::AsText(list).ends_with(
      "lamps.hd.assetbundle\tmetals.hd.assetbundle\nmetals.hd.assetbundle\n"));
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
        "[Characters] | Nmae  | UsesCover\n"
        "ember        | Ember | yes\n"
        "\n"
        "rook | Rook\n"
        "\n"
        "[Squads] | Characters\n"
        "geese    | ember\n");
  Write("embedded_bundles", "# Shipped.\nbase\nlost\n");
  Write("embedded_strings/en-US/all.table", "[Strings] | Text\nname_geese | Goose\n");
  Write("strings/en-US/all.table",
        "[Strings]   | Text\n"
        "name_rook   | Rook\n"
        "name_vesper | Vesper of {0}\n"
        "name_geese  | {0} geese\n");
  Write("strings/de-DE/all.table",
        "[Strings]   | Text\n"
        "name_vesper | Vesper\n"
        "name_geese  | {0,2} G\xE4nse\n");
  Write("patches/base/squads.tabel", "");
  Write("patches/base/heroes.table~", "What an editor has left.");
  const std::string table = "patches/base/heroes.table:";
  EXPECT_EQ(
      Build(),
      (std::vector<std::string>{
          table + "4: there are more cells than columns",
          table + "12: a table must begin with the name of its sheet in brackets",
          table + "2: the row has no uid",
          table + "3: MovementSpeed of rook in Characters: \"fast\" is no number",
          table + "4: CharacterType of vesper in Characters: \"Human\" is none of Mechoid, "
                  "Humanoid, Walker, Ship",
          table + "5: MovementSpeed of vesper in Characters: the cell has been set before",
          table + "7: there is no sheet named Heroes",
          table + "9: Characters has no column named Nmae",
          table + "10: UsesCover of ember in Characters: \"yes\" is neither true nor false",
          "strings/de-DE/all.table:3: the text must be UTF-8",
          "strings/en-US/all.table:2: de-DE lacks the text name_rook",
          "strings/en-US/all.table:3: name_vesper takes other arguments than in de-DE",
          "de-DE: the language has strings but no embedded_strings",
          "strings/en-US/all.table:4: name_geese is an embedded text already, which the game "
          "would keep",
          table + "3: Avatar of rook in Characters: there is no \"me\" in Avatars",
          table + "15: geese in Squads: there is no \"description_geese\" in Strings",
          "embedded_bundles: there is no file lost",
          "patches/base/squads.tabel: nothing is built from a file of this kind in this folder"}));
  EXPECT_FALSE(Files::Exists(GetOutput()));
}

TEST_F(ContentBuilderTest, RefusesAFolderThatIsNotThere) {
  EXPECT_EQ(Build(), std::vector{GetSource() + ": there is no such folder"});
}

TEST_F(ContentBuilderTest, FindsWhatIsWrongWithARowOfAPatch) {
  const Pellix::TestApplication application;
  Write("art/effects/a.table", "[Objects]\nfx_star\n");
  Write("audio/audio_main/a.table", "[Objects]\nbank\n\n[AudioEvent] | Event\nbank | sfx/hush\n");
  Write("patches/base/a.table",
        "[ActionVFX] | Vfx\nact_vfx_star | fx_star\n\n[Buffs]\nwarm\n\n"
        "[Audio] | AudioMiddlewareEventName\nhush | sfx/hush\n\n"
        "[LootLists] | Item | Quantity | Weight\nnothing\nsome | nothing, nothing | 1, 1 | 1, 1\n");
  const struct {
    std::string Table;
    std::string Problem;
  } kCases[] = {
      {"[LootLists] | Weight\nsome | 3, 1", ""},
      {"[LootLists] | Weight\nsome | 3",
       "some in LootLists: these lists must have one length: Item (2) Quantity (2) Weight (1)"},
      {"[ItemContainers] | Items\nbox | some",
       "box in ItemContainers: these lists must have one length: ItemQuantity (0) Items (1)"},
      {"[Projectiles] | DamageType | StartRotationAngles\ndart | Scripted | 0, 90",
       "StartRotationAngles of dart in Projectiles: the list must have 3 entries, not 2"},
      {"[Volumes] | VolumeType | Height | PolygonVerts\nline | Prism | 1 | 0, 0, 1, 1",
       "line in Volumes: PolygonVerts must be x and z of three corners or more"},
      {"[StoryMissions] | Rewards\nfirst | gold",
       "Rewards of first in StoryMissions: there is no \"gold\" in InventoryItems or "
       "ItemContainers or LootLists"},
      {"[ActionVFX] | Vfx\nact_vfx_star | fx_moon",
       "Vfx of act_vfx_star in ActionVFX: there is no \"fx_moon\" in Manifest"},
      {"[Audio] | AudioMiddlewareEventName\nhush | sfx/bang",
       "AudioMiddlewareEventName of hush in Audio: there is no \"sfx/bang\" in AudioEvent"},
      {"[ActionVFX]\nact_fx_dart", "act_fx_dart in ActionVFX: the uid must begin with act_vfx_"},
      {"[Buffs] | ValueFormula\nwarm | 1 +",
       "ValueFormula of warm in Buffs: An operand is missing for +"},
      {"[Buffs]\ncold", "cold in Buffs: a new buff belongs in the patch that has the others"},
      {"[Events] | StartTime\nleap | 2031-02-29T00:00:00.000",
       "StartTime of leap in Events: \"2031-02-29T00:00:00.000\" is no date like "
       "2030-12-31T23:59:59.000"},
      {"[AccountLevel] | Xp\n9 | 3000000000",
       "Xp of 9 in AccountLevel: \"3000000000\" does not fit into 32 bits"},
      {"[ActionVFX] | RemoveTime\nact_vfx_star | Infinity",
       "RemoveTime of act_vfx_star in ActionVFX: \"Infinity\" is no number"},
  };
  for (const auto& [table, problem] : kCases) {
    // Read over "base", though its name comes first.
    Write("patches/autumn/a.table", table);
    EXPECT_EQ(Build(), problem.empty() ? std::vector<std::string>()
                                       : std::vector{"patches/autumn/a.table:2: " + problem});
  }
}

TEST_F(ContentBuilderTest, RefusesRowsOfCombatThatWouldFailInSilence) {
  const Pellix::TestApplication application;
  Write("art/things/a.table",
        "[Objects]\nfx_dart\nelf\nelf/locator_bow\n\n[Materials] | Shader\npaint | Pellix/Lit\n\n"
        "[Colors] | Value\nred | 1 0 0\n\n[Shapes: entries] | Shape | Color\nblock | Box | red\n\n"
        "[Pieces] | Body | Material\nhut/roof | block | paint\nhut/wall | block | paint\n");
  Write("shapes/a.table", "[Colliders] | Name\nelf | col_Body\nhut | roof_1, wall_1\n");
  Write("patches/base/a.table",
        "[Projectiles] | ProjectileAssetName | ProjectileSpeed | NoHitDistance | "
        "StandardDamageRankFormula | EnvironmentalMinDamageFormula | "
        "EnvironmentalMaxDamageFormula\ndart | fx_dart | 9 | 9 | 1000 | 1 | 2\n\n"
        "[ActionVFX] | UseLocation\nact_vfx_hit\nact_vfx_there | true\n\n"
        "[ActionFire] | Projectile | LocatorName\nact_fire_dart | dart | bow\n\n"
        "[ActionTimeline] | Times | Actions | TotalTime\nshoot | 200 | act_fire_dart | 200\n\n"
        "[Weapons] | FireAction | Cooldown | Range | ChargeTime | IsChargeShot\n"
        "bow | shoot | 1 | 9\nsling | shoot | 1 | 9 | 1 | true\n\n"
        "[HealthComponentData] | HealthFormula\nhp | 9\n\n"
        "[Characters] | AssetName | WeaponIds | HealthComponentDataUid\nelf | elf | bow | hp\n\n"
        "[DamageablePieceData] | ColliderPrefix | LocatorId | HealthComponentDataUid | "
        "SupportedPieceUid\nroof | roof | roof | hp | wall\nwall | wall | wall | hp\n\n"
        "[DamageableComponentData] | DamageablePieceDataUid\npieces | roof, wall\n\n"
        "[DynamicObjects] | AssetName | DamageableComponentDataUid\nhut | hut | pieces\n");
  ASSERT_EQ(Build(), std::vector<std::string>());

  // A patch is asked about the rows that it names.
  const std::string users =
      "\n\n[ActionFire]\nact_fire_dart\n\n[Characters]\nelf\n\n"
      "[DynamicObjects]\nhut";
  const struct {
    std::string Table;
    std::string Problem;
  } kCases[] = {
      {"[Projectiles]\nblank", "twice the base health"},
      {"[Projectiles] | StandardDamageRankFormula\nblunt | 1", "both environmental formulas"},
      {"[Projectiles] | DamageType\ndart | Aoe", "without AoeVolumeId"},
      {"[Projectiles] | MovementType | HitDelay\ndart | Ellipsoid | 1", "never hits"},
      {"[Projectiles] | HitActions\ndart | act_vfx_hit", "without SeekTarget"},
      {"[Projectiles] | HitActions | SeekTarget\ndart | act_vfx_there | true", "has UseLocation"},
      {"[Projectiles] | GoToGround\ndart | true", "dart has GoToGround"},
      {"[Projectiles] | NoHitDistance\ndart | 0", "dart has no NoHitDistance"},
      {"[Projectiles] | DamageLocation\ndart | Self", "dart is fired at nobody"},
      {"[ActionFire] | VfxKey\nact_fire_dart | hand", "shows neither"},
      {"[ActionFire] | LocatorName\nact_fire_dart | horn", "no \"elf/locator_horn\""},
      {"[ActionProjectileProtection] | Key | Activate\nact_projProtect | k | true", "a VolumeId"},
      {"[ActionTimeline] | TotalTime\nshoot | 150", "never fire"},
      {"[Volumes] | VolumeType | Radius\ncan | Cylinder | 1", "holds nobody"},
      {"[Weapons] | HeatGeneration\nbow | 1", "overheated for ever"},
      {"[Weapons] | Cooldown\nbow | 0.2", "would cancel act_fire_dart"},
      {"[Weapons] | ChargeTime\nsling | 0", "only with a ChargeTime"},
      {"[Characters] | WeaponIds\nelf | bow, sling", "cannot carry the heat"},
      {"[Characters] | AssetName\nelf | hut", "needs a col_Body"},
      {"[DamageablePieceData] | ColliderPrefix\nroof | attic", "nothing can hit roof"},
      {"[DamageablePieceData] | LocatorId\nroof | attic", "no \"hut/locator_attic\""},
      {"[DamageablePieceData] | SupportedPieceUid\nwall | roof", "support itself"},
  };
  for (const auto& [table, problem] : kCases) {
    Write("patches/autumn/a.table", table + users);
    const std::string told = Pellix::StringUtils::ListToString(Build(), "\n");
    EXPECT_NE(told.find(problem), std::string::npos) << table << "\n" << told;
  }
}

class MapBuilderTest : public ContentBuilderTest {
 protected:
  MapBuilderTest() {
    Write("shapes/all.table", "[Colliders: entries] | Name\nwall | stones\n");
    Write("art/lock/all.table", "[Objects]\nwall\n");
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

  Pellix::TestApplication application_;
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
    Write("maps/lock/worse.table", table);
    EXPECT_EQ(Build(), std::vector{"maps/lock/worse.table:2: " + problem});
  }
}

TEST_F(MapBuilderTest, LetsScriptsShareTheirNodes) {
  Write("scripts/end.part", "end: FinishNode\n");
  Write("scripts/flood.script", "Use end\nbegin: OnAwakeEventNode\n  Awake -> end.Finish\n");
  Write("scripts/tide.script", "Use end\nbegin: OnAwakeEventNode\n  Awake -> end.Begin\n");
  EXPECT_EQ(Build(),
            std::vector<std::string>{
                "scripts/tide.script:3: FinishNode has no input \"Begin\", but \"Success\", "
                "\"Finish\""});
  Write("scripts/tide.script", "Use beginning\n");
  EXPECT_EQ(Build(), std::vector<std::string>{"scripts/tide.script: there is no beginning.part"});
}

TEST_F(MapBuilderTest, FindsAShapeWithoutArt) {
  Write("shapes/more.table", "[Colliders]\nghost\n");
  EXPECT_EQ(Build(),
            std::vector<std::string>{
                "shapes/more.table:2: ghost in Colliders: there is no \"ghost\" in Manifest"});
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

TEST_F(ArtBuilderTest, PutsBodiesTogetherFromOthersAndSortsThemByMaterial) {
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
  const std::string file = GetOutput() + "/content/assets/assetbundles/android/yard.hd.assetbundle";
  const auto fence = Pellix::As<Pellix::SceneObject>(
      Pellix::Bundle::OpenBytes(Files::ReadAll(file), file)->ReadNow("fence"));
  const auto mesh = fence->Get<Pellix::MeshFilter>()->GetSharedMesh();
  EXPECT_EQ(mesh->GetBounds().HalfSize, (Pellix::Vector3{4.5F, 3, 0.5F}));
  const auto materials = fence->Get<Pellix::MeshRenderer>()->GetSharedMaterials();
  ASSERT_EQ(materials.size(), 2U);
  EXPECT_EQ(materials[0]->GetName(), "boards");
  EXPECT_EQ(mesh->GetColors()[mesh->GetTriangles(0).back()], Pellix::Color32(255, 0, 0));
  EXPECT_EQ(mesh->GetColors()[mesh->GetTriangles(1).back()], Pellix::Color32(0, 0, 255));
}

TEST_F(ArtBuilderTest, FindsWhatTheGameWouldComplainOf) {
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
