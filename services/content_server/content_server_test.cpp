#include "content_server.h"

#include <gtest/gtest.h>

#include "app/main_scene.h"
#include "camera_input/input_manager.h"
#include "content/lang.h"
#include "core/host/service.h"
#include "platform/scene.h"
#include "testing/test_application.h"

namespace Vantor {
namespace {

using Pellix::Service;

/// Starts the game on its content and tells whether it gets there; `on_frame` is called meanwhile.
bool Start(const std::string& data_folder, const std::string& address,
           const std::function<void()>& on_frame = {}) {
  Pellix::TestApplication application(
      {.Arguments = {"vantor", "ContentBaseUrl=" + address, "ContentManifestVersion=7"},
       .DataFolder = data_folder,
       .ShippedFolder = Pellix::GetSampleContent()});
  RegisterScenes();
  Pellix::Scene::Load("MainScene");
  application.Step(0.1);
  application.Step(0.1);
  for (int i = 0; i < 2000 && !Service::GetUserInput().IsEnabled(); i++) {
    if (on_frame) on_frame();
    application.Step(0.01);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return Service::GetUserInput().IsEnabled() && Service::GetLang().GetOptional("LANGUAGE");
}

TEST(Content, IsDownloadedOnceAndThenServesWithoutTheServer) {
  const Pellix::TemporaryFolder data;
  const std::string content = Pellix::GetSampleContent() + "/content";
  std::string address;
  {
    ContentServer server(content);
    address = server.GetAddress();
    EXPECT_TRUE(Start(data.GetPath(), address));
    EXPECT_GT(server.GetAnswerCount(), 3);
  }
  EXPECT_TRUE(Start(data.GetPath(), address));
  EXPECT_FALSE(Start(data.GetPath() + "/other", address));
}

TEST(Content, ArrivesInTheEndFromAServerThatFails) {
  for (const auto fault : {ContentServer::Fault::NotFound, ContentServer::Fault::Broken,
                           ContentServer::Fault::Slow, ContentServer::Fault::CutOff}) {
    SCOPED_TRACE(static_cast<int>(fault));
    const Pellix::TemporaryFolder data;
    ContentServer server(Pellix::GetSampleContent() + "/content");
    server.SetFault(fault);
    // Each file is tried three times; the server recovers before the last.
    EXPECT_TRUE(Start(data.GetPath(), server.GetAddress(), [&] {
      if (server.GetAnswerCount() == 2) server.SetFault(ContentServer::Fault::None);
    }));
  }
}

}  // namespace
}  // namespace Vantor
