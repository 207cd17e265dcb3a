/*
 * Runs the loader against a real bundle on disk and checks which hooks the created scripts call,
 * in which simulation and with which launch parameter. The fixture writes the bundle, points the
 * asset manager at it and enters the server's simulation with a started `ScriptSimSystem`.
 * `WitnessNode` appends each hook to the static `Seen`; the tests make requests, let
 * `WaitForFiles` step the framework until none waits, and compare the text.
 */
#include "script/script_sim_loader.h"

#include <gtest/gtest.h>

#include "assets/content_loading_utils.h"
#include "entities/entity_asset_manager.h"
#include "entities/system_manager.h"
#include "game/game_service.h"
#include "platform/bundles/bundle_writer.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"
#include "script/nodes/node_kit.h"
#include "script/script_component.h"
#include "script/script_sim_system.h"
#include "testing/test_framework.h"
#include "testing/test_script.h"

namespace Vantor {
namespace {

/// Records the hooks of its script, the simulation, and the launch parameter.
class WitnessNode final : public ScriptNode {
 public:
  static inline std::string Seen;

 private:
  // With launch parameter 1, a preload on the server adds "server preloads1, ".
  void Note(std::string_view what) const {
    Seen += Format("{0} {1}{2}, ", Service::GetSim().IsServer() ? "server" : "client", what,
                   GetScript().GetParam().ToText());
  }
  void Preload() override { Note("preloads"); }
  void OnGraphStarted() override { Note("starts"); }
  void OnCleanup() override { Note("ends"); }
};

/// The server's simulation, and a file "witness" that has not been loaded yet.
class ScriptSimLoaderTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { NodeTypes::Get().Add<WitnessNode>("Test.WitnessNode"); }

  // The bundle must be on disk before a request for it is made, and the content manager is given
  // the shipped folder as its base, so that it finds the file there.
  ScriptSimLoaderTest() {
    const auto file = ContentLoadingUtils::GetScriptPath("witness");
    BundleWriter bundle;
    bundle.Add(file.Name + ".bytes", TestScript::WriteFile("n: WitnessNode"));
    const std::string path = Folders::GetShipped() + "/" + file.BundlePath;
    Files::CreateFolder(path.substr(0, path.rfind('/')));
    Files::WriteAll(path, bundle.Write());
    Service::GetAssetManager().SetContentManager(std::make_unique<ContentManager>(
        ContentManagerOptions{.ContentBaseUrl = Folders::GetShipped()}));
    // The text is static and would otherwise carry over from the previous test.
    WitnessNode::Seen.clear();
    Service::EnterSim(true).GetSimSystems().AddSimSystem(system_);
    system_.StartScripts();
  }
  // The system is a member of the fixture, so it must leave the simulation's list before it is
  // destroyed.
  ~ScriptSimLoaderTest() override {
    Service::GetSim().GetSimSystems().RemoveSimSystem(system_);
    Service::LeaveSim();
  }

  static Entity& AddEntity() { return Service::GetAssetManager().CreateEntity(); }
  // Files arrive here while no simulation is current. That the hooks still record "server" shows
  // that the loader enters the simulation of the request by itself.
  std::string WaitForFiles() {
    Service::LeaveSim();
    EXPECT_TRUE(framework_.StepUntil([&] { return !loader_.IsLoading(); }));
    Service::EnterSim(true);
    return TakeSeen();
  }
  static std::string TakeSeen() { return std::exchange(WitnessNode::Seen, ""); }

  TestFramework framework_;
  ScriptSimSystem system_;
  ScriptSimLoader loader_;
};

// The requests with 1 and 2 each keep the value they were made with, although `parameters` is
// changed in between. The third asks for "A" again while the first still waits, and loses to it.
TEST_F(ScriptSimLoaderTest, GivesEachScriptItsOwnParameters) {
  Entity& entity = AddEntity();
  ScriptLaunchParameters parameters{.Param = 1};
  loader_.LoadScript(entity, "A", "witness", false, parameters);
  parameters.Param = 2;
  loader_.LoadScript(entity, "B", "witness", false, parameters);
  loader_.LoadScript(entity, "A", "witness", false, {.Param = 3});
  EXPECT_EQ(WaitForFiles(), "server preloads1, server preloads2, ");

  // "B" is taken, so 4 never shows up. "C" is free and the file is loaded by now, so its nodes
  // preload within the call, without waiting.
  loader_.LoadScript(entity, "B", "witness", true, {.Param = 4});
  loader_.LoadScript(entity, "C", "witness", true, {.Param = 5});
  EXPECT_EQ(TakeSeen(), "server preloads5, ");
  // One pass of the system starts the queued "C"; "A" and "B" were added without `starts_at_once`
  // and stay idle.
  system_.OnSimTime(50);
  loader_.UnloadScript(entity, "C");
  EXPECT_EQ(TakeSeen(), "server starts5, server ends5, ");

  // Scripts that never started get their cleanup too.
  loader_.TearDownScript(entity);
  EXPECT_EQ(TakeSeen(), "server ends1, server ends2, ");
  EXPECT_FALSE(entity.Has<ScriptComponent>());
  EXPECT_FALSE(system_.ContainsEntity(entity));
  EXPECT_TRUE(framework_.GetErrors().empty());
}

// Each of the first three entities loses its request in another way: by unloading, by tearing
// down, or by being destroyed, which leaves the request in the queue with an empty handle. Only
// the last entity, with parameter 7, gets a script.
TEST_F(ScriptSimLoaderTest, AScriptUnloadedWhileItLoadsIsNeverCreated) {
  Entity& unloaded = AddEntity();
  Entity& torn_down = AddEntity();
  Entity& destroyed = AddEntity();
  for (Entity* entity : {&unloaded, &torn_down, &destroyed}) {
    loader_.LoadScript(*entity, "A", "witness", true);
  }
  loader_.UnloadScript(unloaded, "A");
  loader_.TearDownScript(torn_down);
  // Gives the entity a new component, but without a script id it makes no request. The one from
  // before the teardown must not come back.
  loader_.LoadScript(torn_down, "A", "", true);
  system_.RemoveEntity(destroyed);
  Service::GetAssetManager().DestroyEntity(destroyed);
  loader_.LoadScript(AddEntity(), "A", "", true);
  loader_.LoadScript(AddEntity(), "A", "witness", true, {.Param = 7});
  EXPECT_EQ(WaitForFiles(), "server preloads7, ");
}

TEST_F(ScriptSimLoaderTest, AddsNoScriptIfItsFileIsMissing) {
  Entity& entity = AddEntity();
  // The second round shows that a failed request is forgotten: the type id is still free, and
  // waiting ends again.
  for (int attempt = 0; attempt < 2; attempt++) {
    loader_.LoadScript(entity, "A", "nothing", true);
    WaitForFiles();
    EXPECT_FALSE(entity.Get<ScriptComponent>()->HasLoaded("A"));
  }
  EXPECT_TRUE(system_.ContainsEntity(entity));
}

}  // namespace
}  // namespace Vantor
