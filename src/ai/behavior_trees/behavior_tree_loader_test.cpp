/*
 * Tests the loader with bundle files in a temporary folder, stepping the framework until no
 * request waits any more. The fixture publishes three linked files, and `Ask` collects the answers
 * in `trees_` in the order in which they arrive. The cases cover linked files, a missing file that
 * appears later, requests that throw, and components that change their mind while a tree is
 * loading.
 */
#include "ai/behavior_trees/behavior_tree_loader.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "ai/behavior_trees/behavior_tree_component.h"
#include "assets/content_loading_utils.h"
#include "entities/entity_asset_manager.h"
#include "game/game_service.h"
#include "platform/bundles/bundle_writer.h"
#include "platform/system/files.h"
#include "testing/test_framework.h"
#include "testing/test_tree.h"

namespace Vantor {
namespace {

/// Three trees, not loaded yet: "top" links to "middle", and "middle" to "bottom".
class BehaviorTreeLoaderTest : public testing::Test {
 protected:
  BehaviorTreeLoaderTest() {
    Service::GetAssetManager().SetContentManager(std::make_unique<ContentManager>(
        ContentManagerOptions{.ContentBaseUrl = folder_.GetPath()}));
    GameService::GetSim().BehaviorLoader.Create();
    Publish("top", "InverterNode\n Link middle");
    Publish("middle", "Link bottom");
    Publish("bottom", "TimerNode Permanent 100");
  }

  void Publish(std::string_view uid, std::string_view text) {
    const auto file = ContentLoadingUtils::GetBehaviorTreePath(uid);
    BundleWriter bundle;
    bundle.Add(file.Name + ".bytes", TestTree::WriteFile(uid, text));
    const std::string path = folder_.GetPath() + "/" + file.BundlePath;
    Files::CreateFolder(path.substr(0, path.rfind('/')));
    Files::WriteAll(path, bundle.Write());
  }
  static BehaviorTreeLoader& GetLoader() { return *GameService::GetSim().BehaviorLoader; }
  void Ask(std::string_view uid) {
    GetLoader().LoadBehavior(uid, [this](auto tree) { trees_.push_back(std::move(tree)); });
  }
  void Wait() {
    EXPECT_TRUE(framework_.StepUntil([] { return !GetLoader().IsLoading(); }));
  }

  TemporaryFolder folder_;
  TestFramework framework_;
  Entity& entity_ = Service::GetAssetManager().CreateEntity();
  // Declared last and so destroyed first, while `framework_` still exists.
  std::vector<std::shared_ptr<BehaviorTree>> trees_;
};

TEST_F(BehaviorTreeLoaderTest, GivesEachCallerItsOwnTreeOnceAllLinkedFilesAreLoaded) {
  Ask("top");
  ASSERT_TRUE(framework_.StepUntil([] { return GetLoader().HasPatchedTree("top"); }));
  // The file of "top" is loaded by now, but not all the files it links to, so this request has to
  // wait too.
  Ask("top");
  EXPECT_TRUE(trees_.empty());
  Wait();
  ASSERT_TRUE(trees_.size() == 2 && trees_[0] && trees_[1]);
  // A tick lasts 50 ms: the timer of 100 ms runs, then succeeds, which the inverter turns into a
  // failure.
  for (const auto& tree : trees_) EXPECT_EQ(TestTree::Tick(*tree, entity_, 2), "RF");

  const BehaviorTree* returned = trees_.back().get();
  trees_.pop_back();
  Ask("top");
  Ask("bottom");
  ASSERT_EQ(trees_.size(), 3);
  EXPECT_EQ(trees_[1].get(), returned);
  // A `Permanent` timer that had kept its count would give "FF" here, so "RF" shows that a
  // returned tree is reset.
  EXPECT_EQ(TestTree::Tick(*trees_[1], entity_, 2), "RF");
  EXPECT_TRUE(framework_.GetErrors().empty());
  // `trees_` still holds three trees, which are thus released after their loader.
  GameService::GetSim().BehaviorLoader.Reset();
}

TEST_F(BehaviorTreeLoaderTest, ReturnsNullIfALinkedFileFailsAndRetriesLater) {
  Publish("needy", "Link late");
  Ask("needy");
  Wait();
  Publish("late", "ValueNode Success");
  // Only "late" is requested again: the rows of "needy" are already in the database, and the
  // failed entry was erased.
  Ask("needy");
  Wait();
  ASSERT_EQ(trees_.size(), 2);
  EXPECT_FALSE(trees_[0]);
  EXPECT_TRUE(trees_[1]);
}

TEST_F(BehaviorTreeLoaderTest, AnswersEachRequestEvenIfOthersThrow) {
  for (const char* uid : {"top", "top", "bottom"}) Ask(uid);
  // From now on, requesting a file throws, and "top" still needs that of "middle".
  Service::GetAssetManager().SetContentManager(nullptr);
  Wait();
  ASSERT_EQ(trees_.size(), 3);
  // Both requests for "top" get null, as the file of "middle" can't be requested. "bottom" has no
  // links and gets its tree.
  EXPECT_EQ(std::ranges::count(trees_, nullptr), 2);
}

TEST_F(BehaviorTreeLoaderTest, DropsATreeThatIsNoLongerWanted) {
  auto& behavior = entity_.Attach<BehaviorTreeComponent>();
  behavior.SetOverrideBehavior("top");
  behavior.ClearOverrideBehavior();
  // No file was published for "nothing". Its null answer must not replace the tree that is
  // requested after it.
  behavior.SetMainBehavior("nothing");
  TestTree::Provide("ready", "ValueNode Success");
  behavior.SetMainBehavior("ready");

  Entity& other = Service::GetAssetManager().CreateEntity();
  other.Attach<BehaviorTreeComponent>().SetMainBehavior("top");
  // Detaching unloads the component, which raises its request numbers, so a "top" that arrives
  // later is ignored.
  other.Detach<BehaviorTreeComponent>();
  other.Attach<BehaviorTreeComponent>();
  Wait();
  ASSERT_TRUE(behavior.GetActiveBehavior());
  EXPECT_EQ(behavior.GetActiveBehavior()->GetUid(), "ready");
  EXPECT_FALSE(other.Get<BehaviorTreeComponent>()->GetActiveBehavior());
}

}  // namespace
}  // namespace Vantor
