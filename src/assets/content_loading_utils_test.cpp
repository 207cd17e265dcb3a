/*
 * Pins down the exact names under which bundles are requested, where one differing character would
 * ask for another file. Data files are checked by folder and name through a table, art and audio
 * bundles by their whole path.
 */
#include "assets/content_loading_utils.h"

#include <gtest/gtest.h>

namespace Vantor {
namespace {

using Utils = ContentLoadingUtils;

// Script names gain `-formatted` unless they already end in it, here even in upper case. The
// manifest's own name is exempt only in its exact spelling.
TEST(ContentLoadingUtils, NamesDataFilesAsTheContentServerDoes) {
  const struct {
    Utils::DataFile file;
    std::string folder;
    std::string name;
  } cases[] = {
      {Utils::GetMapAssetPath("quay"), "maps", "quay"},
      {Utils::GetBehaviorTreePath("bot"), "behaviors", "bot"},
      {Utils::GetPlatformQvyBundlePath("asset_manifest"), "assets", "asset_manifest"},
      {Utils::GetScriptPath("s"), "scripts", "s-formatted"},
      {Utils::GetScriptPath("s-FORMATTED"), "scripts", "s-FORMATTED"},
      {Utils::GetScriptPath("script_contents_manifest"), "scripts", "script_contents_manifest"},
      {Utils::GetScriptPath("Script_Contents_Manifest"), "scripts",
       "Script_Contents_Manifest-formatted"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(c.file.Name, c.name + ".json.qvy");
    EXPECT_EQ(c.file.BundlePath,
              c.folder + "/assetbundles/android/" + c.name + ".json.qvy.assetbundle");
  }
}

TEST(ContentLoadingUtils, NamesArtAndAudioBundlesAsTheContentServerDoes) {
  // A true flag gives the bare file name, a false one the same name behind the asset folder.
  EXPECT_EQ(Utils::GetQualityBundlePath("57a3", true), "57a3.hd.assetbundle");
  EXPECT_EQ(Utils::GetQualityBundlePath("57a3", false),
            "assets/assetbundles/android/57a3.hd.assetbundle");
  EXPECT_EQ(Utils::GetAudioPath("main"), "audio/assetbundles/android/main.assetbundle");
  EXPECT_EQ(Utils::GetEngineBinaryManifestPath("android"), "assets/assetbundles/android/android");
}

}  // namespace
}  // namespace Vantor
