#include "assets/asset_manager.h"

#include <gtest/gtest.h>

#include "core/host/service.h"
#include "platform/bundle.h"
#include "platform/bundle_writer.h"
#include "platform/files.h"
#include "platform/folders.h"
#include "testing/test_framework.h"
#include "testing/test_server.h"

namespace Pellix {
namespace {

constexpr auto kShipped = WebAssetLocation::StreamingAssets;

/// Shipped bundles, and a log of what has been loaded.
class AssetManagerTest : public testing::Test {
 protected:
  void Ship(const std::string& file, const std::map<std::string, std::string>& objects) {
    BundleWriter bundle;
    for (const auto& [name, text] : objects) bundle.Add(name, ToBytes(text));
    Files::CreateFolder(Folders::GetShipped());
    Files::WriteAll(Folders::GetShipped() + "/" + file, bundle.Write());
  }

  OnAssetLoaded Note(const std::string& name) {
    return [this, name](const Ref<EngineObject>& asset) {
      const auto text = As<TextAsset>(asset);
      log_ += name + ":" + (text ? std::string(text->GetText()) : asset ? "yes" : "no") + " ";
    };
  }
  AssetHandle Load(const std::string& name) { return assets_.Load(name, Note(name)); }
  bool WaitFor(const std::string& log) {
    return framework_.StepUntil([&] { return log_ == log; });
  }

  TestFramework framework_;
  AssetManager assets_{Service::GetWebManager(), &Service::GetTrueTime()};
  std::string log_;
};

TEST_F(AssetManagerTest, LoadsObjectsOnceAndKeepsTheirBundleAsLongAsSomebodyHoldsOne) {
  Ship("food.assetbundle", {{"apple", "red"}, {"pear.bytes", "green"}});
  assets_.AddToManifest("apple", "Food.assetbundle", WebAssetType::BundledText, kShipped);
  assets_.AddToManifest("pear", "Food.assetbundle", WebAssetType::BundledBinary, kShipped);
  AssetHandle apple = Load("apple");
  AssetHandle same = Load("APPLE");
  EXPECT_EQ(log_, "") << "never within the call";
  ASSERT_TRUE(WaitFor("apple:red APPLE:red "));
  AssetHandle pear = Load("pear");
  ASSERT_TRUE(WaitFor("apple:red APPLE:red pear:green "));

  const Ref<EngineObject> asset = apple.Get();
  apple = {};
  pear = {};
  EXPECT_TRUE(asset);
  const AssetHandle bundle = assets_.Load("food.assetbundle");
  same = {};
  EXPECT_TRUE(asset);
  framework_.Step();
  ASSERT_TRUE(framework_.StepUntil([&] { return bundle.Get() != nullptr; }));
}

TEST_F(AssetManagerTest, CallsNobodyBackWhoseHandleHasGone) {
  Ship("food.assetbundle", {{"apple", "red"}});
  assets_.AddToManifest("apple", "food.assetbundle", WebAssetType::BundledText, kShipped);
  const AssetHandle kept = Load("apple");
  static_cast<void>(Load("apple"));
  ASSERT_TRUE(WaitFor("apple:red "));
  AssetHandle dropped = Load("apple");
  dropped = {};
  for (int i = 0; i < 5; i++) framework_.Step(0.1);
  EXPECT_EQ(log_, "apple:red ");
}

TEST_F(AssetManagerTest, TriesAFailedLoadAgainOnceNobodyHoldsIt) {
  Ship("food.assetbundle", {{"apple", "red"}});
  assets_.AddToManifest("pear", "food.assetbundle", WebAssetType::BundledText, kShipped);
  AssetHandle first = Load("pear");
  ASSERT_TRUE(WaitFor("pear:no "));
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

TEST_F(AssetManagerTest, OpensWhatABundleNeedsEvenInACircle) {
  Ship("manifest", {{AssetManager::MANIFEST_ASSET_NAME, "a b\nb c\nc a\nd missing\n"}});
  for (const char* name : {"a", "b", "c", "d"}) Ship(name, {{name, name}});
  bool is_done = false;
  assets_.LoadAssetDependencyManifest("manifest", "", kShipped, [&] { is_done = true; });
  ASSERT_TRUE(framework_.StepUntil([&] { return is_done; }));
  ASSERT_EQ(assets_.GetDependencyBundleNames("b").size(), 1U);

  AssetHandle a = Load("a");
  const AssetHandle d = Load("d");
  ASSERT_TRUE(framework_.StepUntil([&] {
    return log_.size() == std::string("a:yes d:yes ").size();
  })) << log_
      << "a missing one stops nothing";
}

TEST_F(AssetManagerTest, CompletesSeveralLoadsAfterTheLastOfThem) {
  Ship("food.assetbundle", {{"apple", "red"}});
  assets_.AddToManifest("apple", "food.assetbundle", WebAssetType::BundledText, kShipped);
  const auto handles = assets_.MultiLoad({{"apple", Note("1")}, {"plum", Note("2")}, {"apple"}},
                                         [&] { log_ += "all"; });
  ASSERT_TRUE(framework_.StepUntil([&] { return log_.ends_with("all"); }));
  EXPECT_EQ(log_.size(), std::string("1:red 2:no all").size());
}

TEST_F(AssetManagerTest, SpreadsCallbacksOverFrames) {
  std::vector<AssetHandle> handles;
  int calls = 0;
  for (int i = 0; i < 25; i++) {
    handles.push_back(assets_.Load("unknown", [&](const Ref<EngineObject>&) { calls++; }));
  }
  framework_.Step();
  EXPECT_EQ(calls, 10);
  framework_.Step();
  framework_.Step();
  EXPECT_EQ(calls, 25);
}

TEST_F(AssetManagerTest, ForgetsEverythingOnReleaseWhoeverStillHoldsIt) {
  Ship("food.assetbundle", {{"apple", "red"}, {"pear", "green"}});
  assets_.AddToManifest("apple", "food.assetbundle", WebAssetType::BundledText, kShipped);
  assets_.AddToManifest("pear", "food.assetbundle", WebAssetType::BundledText, kShipped);
  AssetHandle apple = Load("apple");
  ASSERT_TRUE(WaitFor("apple:red "));
  const Ref<EngineObject> asset = apple.Get();
  const AssetHandle pear = Load("pear");
  assets_.ReleaseAll();
  EXPECT_FALSE(asset);
  EXPECT_EQ(assets_.GetManifestEntry("apple"), nullptr);
  for (int i = 0; i < 10; i++) framework_.Step(0.1);
  EXPECT_EQ(log_, "apple:red ");
  apple = {};
}

}  // namespace
}  // namespace Pellix
