#include "testing/test_application.h"

#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <memory>
#include <thread>
#include <utility>

#include "platform/text/format.h"
#include "testing/test_services.h"

namespace Pellix {

TemporaryFolder::TemporaryFolder()
    : path_((std::filesystem::temp_directory_path() / "vantor-test-XXXXXX").string()) {
  if (!mkdtemp(path_.data())) throw std::runtime_error("Cannot create a temporary folder");
}

TemporaryFolder::~TemporaryFolder() {
  std::error_code ignored;
  std::filesystem::remove_all(path_, ignored);
}

const std::string& GetSampleContent() {
  static const std::string kFolder = GetBuildFolder() + "/shipped";
  return kFolder;
}

static ApplicationOptions Complete(ApplicationOptions options, const std::string& folder) {
  if (options.Arguments.empty()) options.Arguments = {"test"};
  // Tests skip the tutorial, unless their own arguments enable it.
  options.Arguments.insert(options.Arguments.begin() + 1, "IsTutorialDisabled=true");
  // Pictures use the best graphics settings, which a software renderer wouldn't get by default.
  if (options.ShownOn == Display::Memory &&
      options.DeviceModel == ApplicationOptions().DeviceModel) {
    options.DeviceModel = "linux workstation";
  }
  if (options.DataFolder.empty()) options.DataFolder = folder + "/data";
  if (options.ShippedFolder.empty()) options.ShippedFolder = folder + "/shipped";
  options.HasManualClock = true;
  return options;
}

/// Lines of the console that were not shown. Many tests provoke errors, so "./test NAME" shows the
/// lines only if a test fails or aborts; with "--gtest_brief=0" they appear immediately.
static std::string unseen;

static void ShowUnseen() { std::fputs(unseen.c_str(), stderr); }

static void OnSilentLine(const std::string& message, const std::string& trace, ConsoleType type) {
  unseen += Format("{0}: {1}{2}\n", type, message, trace);
}

/// Calls `handler` for each line of the console until the subscription ends.
static Subscription Watch(bool is_silent, Console::Handler handler) {
  const auto watch = std::make_shared<Subscription>(Console::Subscribe(std::move(handler)));
  if (!is_silent) return Subscription([watch] { watch->End(); });
  const auto silence = std::make_shared<Subscription>(Console::Subscribe(OnSilentLine));
  unseen.clear();
  Console::SetMuted(true);
  std::signal(SIGABRT, [](int) { ShowUnseen(); });
  return Subscription([watch, silence] {
    watch->End();
    silence->End();
    Console::SetMuted(false);
    if (testing::Test::HasFailure() || std::uncaught_exceptions() > 0) ShowUnseen();
    unseen.clear();
  });
}

TestApplication::TestApplication(ApplicationOptions options, Vantor::TestServices* services)
    : options_(Complete(std::move(options), temporary_folder_.GetPath())),
      services_(services),
      console_(Watch(
          // Tests that pass `services` write a log of their own.
          /*is_silent=*/!services && GTEST_FLAG_GET(brief),
          [this](const std::string& message, const std::string&, ConsoleType type) {
            if (type >= ConsoleType::Assertion) errors_.push_back(message);
            if (type == ConsoleType::Warning) warnings_.push_back(message);
          })),
      application_(options_) {}

TestApplication::~TestApplication() = default;

Vantor::TestServices& TestApplication::GetServices() {
  if (!services_) {
    own_services_ = std::make_unique<Vantor::TestServices>(
        options_.DataFolder + "/services",
        Vantor::TestServices::Options{.ShippedFolder = options_.ShippedFolder});
    services_ = own_services_.get();
  }
  return *services_;
}

void TestApplication::Step(double seconds) {
  // Early enough: the game's client only reads the address in the frame after its creation.
  if (Vantor::TestServices::AreWantedByGame()) GetServices().ConnectGame();
  if (services_) services_->PassTime(seconds);
  application_.Step(seconds);
}

bool TestApplication::StepUntil(const std::function<bool()>& condition, double seconds_a_frame) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
  while (std::chrono::steady_clock::now() < end) {
    if (condition()) return true;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    Step(seconds_a_frame);
  }
  return condition();
}

}  // namespace Pellix
