/*
 * Runs the asset manager against real files: tests write small bundles into the shipped folder,
 * register asset names, load them and compare a text log of the callbacks with the expected one.
 * Callbacks arrive while the framework is stepped and not within the load call, so a test waits by
 * stepping until its log matches. Tests that need a content server or a dependency list first
 * write one and wait until it is loaded. Handles decide how long assets live, so where a test
 * drops one is as important as what it loads.
 */
#include "assets/asset_manager.h"

#include <gtest/gtest.h>

#include "assets/asset_cache_manager.h"
#include "assets/manifest_writer.h"
#include "assets/unused_assets.h"
#include "core/host/service.h"
#include "platform/bundles/bundle.h"
#include "platform/bundles/bundle_cache.h"
#include "platform/bundles/bundle_writer.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"
#include "testing/error_of.h"
#include "testing/test_framework.h"

namespace Pellix {
namespace {

constexpr auto kShipped = WebAssetLocation::StreamingAssets;
constexpr auto kServer = WebAssetLocation::WebServer;

/// Shipped bundles, and a log of what has been loaded.
class AssetManagerTest : public testing::Test {
 protected:
  // Shipping a file name a second time replaces the bundle, which the retry tests use to make a
  // missing object appear.
  void Ship(const std::string& file, const std::map<std::string, std::string>& objects) {
    BundleWriter bundle;
    for (const auto& [name, text] : objects) bundle.Add(name, ToBytes(text));
    Files::CreateFolder(Folders::GetShipped());
    Files::WriteAll(Folders::GetShipped() + "/" + file, bundle.Write());
  }

  /// Uses a folder as a content server that lists these files with version 5.
  void Serve(const std::map<std::string, uint32_t>& crcs) {
    // Only the manifest is written and not the files it lists, so this server can settle versions
    // and locations but has no content to deliver.
    ManifestWriter manifest;
    for (const auto& [path, crc] : crcs) manifest.Add(path, {.Crc = crc, .Version = 5});
    Files::WriteAll(Folders::GetData() + "/manifest", manifest.WriteBinary());
    auto content = std::make_unique<ContentManager>(
        ContentManagerOptions{.Mode = ContentManagerMode::Remote,
                              .ContentBaseUrl = Folders::GetData() + "/",
                              .ManifestPath = "manifest"});
    const Operation load = content->Load(*Service::GetWebManager());
    ASSERT_TRUE(framework_.StepUntil([&] { return load.IsDone(); }));
    // The content manager is handed over only once its manifest is loaded, because tests ask about
    // versions right afterwards.
    assets_.SetContentManager(std::move(content));
  }

  /// `lines`: for each bundle its name, then its dependencies, separated by tabs.
  void LoadDependencies(const std::string& lines) {
    // The list is itself a text object in a shipped bundle. For example, "a\tb\nb\tc\ta\n" says
    // that a needs b, and that b needs c and a.
    Ship("list", {{AssetManager::MANIFEST_ASSET_NAME, lines}});
    bool is_done = false;
    // The callback writes to a local variable, so this function must not return before it has run.
    // Its result is ignored: tests check the outcome through the manager.
    assets_.LoadAssetDependencyManifest("list", "", kShipped, [&](bool) { is_done = true; });
    ASSERT_TRUE(framework_.StepUntil([&] { return is_done; }));
  }

  // Logs "apple:red " for a text asset, "shop:yes " for another object and "plum:no " for null.
  // The name is captured by value because the callback runs after this call has returned.
  OnAssetLoaded Note(const std::string& name) {
    return [this, name](const Ref<EngineObject>& asset) {
      const auto text = As<TextAsset>(asset);
      log_ += name + ":" + (text ? std::string(text->GetText()) : asset ? "yes" : "no") + " ";
    };
  }
  // The caller must keep the handle until the callback has come, as a destroyed handle gets none.
  AssetHandle Load(const std::string& name) { return assets_.Load(name, Note(name)); }
  // Compares the whole log, so a callback that is out of order, or an extra one before the match,
  // makes the wait fail.
  bool WaitFor(const std::string& log) {
    return framework_.StepUntil([&] { return log_ == log; });
  }

  // Declared first so that it is constructed before the manager, whose initializer already asks
  // `Service` for the web manager, and destroyed after it.
  TestFramework framework_;
  AssetManager assets_{Service::GetWebManager(), &Service::GetTrueTime()};
  std::string log_;
};

TEST_F(AssetManagerTest, LoadsObjectsOnceAndKeepsTheirBundleWhileAnyHandleExists) {
  Ship("food.assetbundle", {{"apple", "red"}, {"pear.bytes", "green"}});
  // The shipped file is "food.assetbundle"; the capital letter here is harmless because an entry
  // lowers the file name of a bundle's path.
  assets_.AddToManifest("apple", "Food.assetbundle", WebAssetType::BundledText, kShipped);
  // The object is stored as "pear.bytes" but registered and loaded as "pear".
  assets_.AddToManifest("pear", "Food.assetbundle", WebAssetType::BundledBinary, kShipped);
  AssetHandle apple = Load("apple");
  AssetHandle same = Load("apple");
  EXPECT_EQ(log_, "") << "never within the call";
  ASSERT_TRUE(WaitFor("apple:red apple:red "));
  AssetHandle pear = Load("pear");
  ASSERT_TRUE(WaitFor("apple:red apple:red pear:green "));

  // A `Ref` does not keep its object alive. It becomes false when the object is unloaded, which
  // makes it the probe for the checks below.
  const Ref<EngineObject> asset = apple.Get();
  apple = {};
  pear = {};
  EXPECT_TRUE(asset);
  // With apple's first handle gone, `same` still holds the bundle. This handle then takes over,
  // using the bundle's own file name, which was registered along with its objects and ignores
  // case.
  AssetHandle bundle = assets_.Load("FOOD.assetbundle");
  same = {};
  EXPECT_TRUE(asset);
  // This was the last handle of any kind on the bundle, so now its objects go too.
  bundle = {};
  EXPECT_FALSE(asset);
}

TEST_F(AssetManagerTest, LoadsWholeBundlesAndStandaloneFilesByName) {
  Ship("shop.assetbundle", {});
  // The file starts with a UTF-8 byte order mark: loading it as text drops the mark, loading it as
  // binary keeps it. Its capital letter stays in the path, since only bundle paths are lowered.
  Files::WriteAll(Folders::GetShipped() + "/Note", AsBytes("\xEF\xBB\xBFhi"));
  assets_.AddToManifest("shop", "Shop.assetbundle", WebAssetType::Bundle, kShipped);
  assets_.AddToManifest("text", "Note", WebAssetType::StandaloneText, kShipped);
  assets_.AddToManifest("bytes", "Note", WebAssetType::StandaloneBinary, kShipped);
  for (const auto& [name, log] :
       {std::pair("shop", "shop:yes "), {"text", "text:hi "}, {"bytes", "bytes:\xEF\xBB\xBFhi "}}) {
    // `WaitFor` compares the whole log, so each case must start with an empty one.
    log_.clear();
    const AssetHandle handle = Load(name);
    EXPECT_TRUE(WaitFor(log)) << log_;
  }
}

TEST_F(AssetManagerTest, ThrowsForInvalidCallsButNotForMissingFiles) {
  EXPECT_EQ(ErrorOf([&] { assets_.AddToManifest("a", "b", WebAssetType::Unknown, kShipped); }),
            "Unknown asset type Unknown for determining whether a is in a bundle");
  // Registering a remote asset works without a content manager; only loading it throws.
  assets_.AddToManifest("far", "far", WebAssetType::BundledText, kServer);
  assets_.AddToManifest("lost", "lost", WebAssetType::StandaloneText, WebAssetLocation::Unknown);
  EXPECT_EQ(ErrorOf([&] { Load("far"); }), "Must set ContentManager to fetch remote asset");
  EXPECT_EQ(ErrorOf([&] { Load("lost"); }), "Unknown asset location to get url: Unknown");
  // Once there is a content manager, even an empty one, the same load reports a null asset through
  // its callback instead of throwing.
  Serve({});
  const AssetHandle far = Load("far");
  EXPECT_TRUE(WaitFor("far:no ")) << "the server has no such file";
}

TEST_F(AssetManagerTest, UsesAShippedCopyUnlessTheServerHasAnotherVersion) {
  Serve({{"art/same", 0xAB}, {"art/newer", 0xCD}});
  // Registers an object named after its bundle, such as "same_object" in "same". The checks below
  // look up the bundle's own entry, "same", which this call creates as well.
  const auto add = [&](const std::string& file, WebAssetLocation location) {
    const std::string path = location == kServer ? "art/" + file : file;
    return assets_.AddToManifest(file + "_object", path, WebAssetType::BundledObject, location);
  };
  // The shipped checksum is 0xAB in all three cases. The server lists "same" with 0xAB, so the
  // shipped copy serves; it lists "newer" with 0xCD, so the server wins; it does not list "gone",
  // so only the shipped copy is left.
  for (const auto& [file, is_shipped] :
       {std::pair("same", true), {"newer", false}, {"gone", true}}) {
    SCOPED_TRACE(file);
    const WebAssetLocation expected = is_shipped ? kShipped : kServer;
    add(file, kServer);
    EXPECT_EQ(assets_.ReclassifyAsEmbedded(file, "000000ab"), is_shipped);
    EXPECT_EQ(assets_.GetManifestEntry(file)->AssetLocation, expected);

    // Empties the manifest, so that the second half starts afresh with the shipped entry first.
    assets_.ReleaseAll();
    // The checksum is in upper case here and in lower case above: both must match the server's
    // number.
    add(file, kShipped)->Crc = "000000AB";
    EXPECT_EQ(add(file, kServer)->AssetLocation, expected) << "in the other order";
  }
  // Without validation a differing checksum no longer matters, so "newer" becomes embedded too. A
  // name without an entry still yields false.
  assets_.SetCrcValidationEnabled(false);
  add("newer", kServer);
  EXPECT_TRUE(assets_.ReclassifyAsEmbedded("newer", "000000AB"));
  EXPECT_FALSE(assets_.ReclassifyAsEmbedded("unknown", ""));
}

TEST_F(AssetManagerTest, KnowsWhichAssetsAndDependenciesAreCached) {
  Serve({{"art/c", 0}});
  assets_.AddToManifest("c", "art/c", WebAssetType::Bundle, kServer);
  // The walk from a reaches c through b, and b also points back to a, so the check has to cope
  // with a cycle.
  LoadDependencies("a\tb\nb\tc\ta\n");
  const AssetCacheManager cache(&assets_);
  EXPECT_FALSE(cache.IsCached("unknown"));
  // The list registers a as shipped, and a shipped bundle counts as cached without an entry in the
  // cache.
  EXPECT_TRUE(cache.IsCached("a"));
  // The server lists version 5. A copy of version 4 satisfies a question about version 4, but not
  // the one about a and everything it needs.
  BundleCache::Write("http://server/4/art/c?token", 4, AsBytes("old"));
  EXPECT_TRUE(cache.IsCached("c", 4));
  EXPECT_FALSE(cache.IsAssetAndDependenciesCached("a"));
  BundleCache::Write("http://server/5/art/c?token", 5, AsBytes("new"));
  EXPECT_TRUE(cache.IsAssetAndDependenciesCached("a"));
}

TEST_F(AssetManagerTest, MakesNoCallbackAfterTheHandlesDestruction) {
  Ship("food.assetbundle", {{"apple", "red"}});
  assets_.AddToManifest("apple", "food.assetbundle", WebAssetType::BundledText, kShipped);
  const AssetHandle kept = Load("apple");
  // The temporary handle dies at the end of this statement, before any frame has run, so only the
  // first request may be logged.
  static_cast<void>(Load("apple"));
  ASSERT_TRUE(WaitFor("apple:red "));
  // Now the asset is loaded already, yet its callback still waits for a frame and is lost with the
  // handle.
  AssetHandle dropped = Load("apple");
  dropped = {};
  for (int i = 0; i < 5; i++) framework_.Step(0.1);
  EXPECT_EQ(log_, "apple:red ");
}

TEST_F(AssetManagerTest, RetriesAMissingObjectAfterAllItsHandlesAreReleased) {
  Ship("food.assetbundle", {{"apple", "red"}});
  assets_.AddToManifest("pear", "food.assetbundle", WebAssetType::BundledText, kShipped);
  AssetHandle first = Load("pear");
  ASSERT_TRUE(WaitFor("pear:no "));
  // The file now has the object, but `first` still holds the earlier result, so the next load
  // reports null again. Only when both handles are gone is the bundle opened anew.
  Ship("food.assetbundle", {{"pear", "green"}});
  AssetHandle second = Load("pear");
  ASSERT_TRUE(WaitFor("pear:no pear:no "));
  first = {};
  second = {};
  const AssetHandle third = Load("pear");
  ASSERT_TRUE(WaitFor("pear:no pear:no pear:green "));
  const AssetHandle unknown = Load("plum");
  ASSERT_TRUE(WaitFor("pear:no pear:no pear:green plum:no "));
}

TEST_F(AssetManagerTest, RetriesAMissingFileEvenIfItHasHandles) {
  for (const char* name : {"apple", "pear"}) {
    assets_.AddToManifest(name, "food.assetbundle", WebAssetType::BundledText, kShipped);
  }
  // Here the bundle file itself is missing, unlike a missing object in an open bundle, and such a
  // failure is not kept for as long as a handle lives.
  const AssetHandle held = Load("apple");
  ASSERT_TRUE(WaitFor("apple:no "));
  Ship("food.assetbundle", {{"apple", "red"}, {"pear", "green"}});
  // Loading another object finds the new file while the failed handle is still held; after that,
  // apple loads as well.
  const AssetHandle other = Load("pear");
  ASSERT_TRUE(WaitFor("apple:no pear:green "));
  const AssetHandle same = Load("apple");
  EXPECT_TRUE(WaitFor("apple:no pear:green apple:red "));
}

TEST_F(AssetManagerTest, OpensDependenciesEvenIfTheyFormACycle) {
  for (const char* name : {"a", "b", "c", "d"}) Ship(name, {});
  // a, b and c form a circle; d needs itself and a bundle that was not shipped.
  LoadDependencies("a\tb\nb\tc\nc\ta\nd\td\tmissing\n");
  AssetHandle a = Load("a");
  ASSERT_TRUE(WaitFor("a:yes "));
  // No frame passes between this load and `Get`: c was opened for a. The temporary handle ends
  // with the statement, so afterwards only a keeps c open.
  const Ref<EngineObject> c = assets_.Load("c").Get();
  EXPECT_TRUE(c) << "it is open already";
  a = {};
  EXPECT_FALSE(c) << "a circle does not hold itself";
  const AssetHandle d = Load("d");
  EXPECT_TRUE(WaitFor("a:yes d:yes ")) << "a missing one stops nothing";
}

TEST_F(AssetManagerTest, CombinesSeveralDependencyManifests) {
  Ship("first", {{AssetManager::MANIFEST_ASSET_NAME, "a\tb\n"}});
  Ship("second", {{AssetManager::MANIFEST_ASSET_NAME, "c\td\n"}});
  bool is_done = false;
  assets_.LoadAssetDependencyManifest("first", "", kShipped, [&](bool) {
    // The second list is requested from within the first one's callback, so the manager must allow
    // a nested request. "art" becomes the folder of the bundles it lists.
    assets_.LoadAssetDependencyManifest("second", "art", kShipped, [&](bool) { is_done = true; });
  });
  ASSERT_TRUE(framework_.StepUntil([&] { return is_done; }));
  EXPECT_EQ(assets_.GetDependencyBundleNames("a").size(), 1U);
  ASSERT_EQ(assets_.GetDependencyBundleNames("c").size(), 1U);
  EXPECT_EQ(assets_.GetManifestEntry("c")->AssetPath, "art/c");
  // One name that leaves the folder spoils the whole list: even the valid line before it registers
  // nothing.
  LoadDependencies("e\n../secret\n");
  EXPECT_EQ(assets_.GetManifestEntry("e"), nullptr);
}

TEST_F(AssetManagerTest, MultiLoadCompletesAfterItsLastCallback) {
  Ship("food.assetbundle", {{"apple", "red"}});
  assets_.AddToManifest("apple", "food.assetbundle", WebAssetType::BundledText, kShipped);
  // An exception from one callback must stop neither the other callbacks nor the final one.
  const auto fail = [](const Ref<EngineObject>&) { throw Exception("A broken callback"); };
  const auto handles =
      assets_.MultiLoad({{"apple", Note("1")}, {"apple", fail}, {"plum", Note("2")}, {"apple"}},
                        [&] { log_ += "all"; });
  ASSERT_TRUE(framework_.StepUntil([&] { return log_.ends_with("all"); }));
  // The order of the two notes is left open, so only the length is compared: 6 + 5 + 3 = 14
  // characters.
  EXPECT_EQ(log_.size(), std::string("1:red 2:no all").size());
}

TEST_F(AssetManagerTest, SpreadsCallbacksOverFrames) {
  std::vector<AssetHandle> handles;
  int calls = 0;
  for (int i = 0; i < 25; i++) {
    // The handles are collected because a dropped one would lose its callback and lower the count.
    handles.push_back(assets_.Load("unknown", [&](const Ref<EngineObject>&) { calls++; }));
  }
  framework_.Step();
  // At most ten callbacks run in a frame, so 25 need three: 10, 20, 25.
  EXPECT_EQ(calls, 10);
  framework_.Step();
  framework_.Step();
  EXPECT_EQ(calls, 25);
}

TEST_F(AssetManagerTest, ReleaseAllUnloadsEvenAssetsWithHandles) {
  Ship("food.assetbundle", {{"apple", "red"}, {"pear", "green"}});
  assets_.AddToManifest("apple", "food.assetbundle", WebAssetType::BundledText, kShipped);
  assets_.AddToManifest("pear", "food.assetbundle", WebAssetType::BundledText, kShipped);
  AssetHandle apple = Load("apple");
  ASSERT_TRUE(WaitFor("apple:red "));
  const Ref<EngineObject> asset = apple.Get();
  // This request is still waiting for its callback when everything is released, and must stay
  // silent although its handle lives on.
  const AssetHandle pear = Load("pear");
  assets_.ReleaseAll();
  EXPECT_FALSE(asset);
  EXPECT_EQ(assets_.GetManifestEntry("apple"), nullptr);
  for (int i = 0; i < 10; i++) framework_.Step(0.1);
  EXPECT_EQ(log_, "apple:red ");
  // Dropping a handle after `ReleaseAll` has to work as well.
  apple = {};
}

// Unloading takes two frames to report back, so the flag must still be false after the first.
TEST(UnusedAssets, UnloadCallsBackAfterTwoFrames) {
  TestFramework framework;
  bool is_done = false;
  UnusedAssets::Unload([&] { is_done = true; });
  framework.Step();
  EXPECT_FALSE(is_done);
  framework.Step();
  EXPECT_TRUE(is_done);
}

}  // namespace
}  // namespace Pellix
