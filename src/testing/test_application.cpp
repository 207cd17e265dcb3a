#include "testing/test_application.h"

#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <functional>
#include <thread>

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
  // Tests go their own ways, unless their own arguments ask for the tutorial.
  options.Arguments.insert(options.Arguments.begin() + 1, "IsTutorialDisabled=true");
  // Pictures show the game at its best, even though they are drawn by software.
  if (options.ShownOn == Display::Memory &&
      options.DeviceModel == ApplicationOptions().DeviceModel) {
    options.DeviceModel = "linux workstation";
  }
  if (options.DataFolder.empty()) options.DataFolder = folder + "/data";
  if (options.ShippedFolder.empty()) options.ShippedFolder = folder + "/shipped";
  options.HasManualClock = true;
  return options;
}

static bool IsInTest() { return testing::UnitTest::GetInstance()->current_test_info(); }

/// Whose complaints nobody would see if the process died.
static const TestApplication* complaining = nullptr;

TestApplication::TestApplication(ApplicationOptions options, Vantor::TestServices* services)
    : options_(Complete(std::move(options), temporary_folder_.GetPath())),
      services_(services),
      has_muted_console_(IsInTest() && ShowsComplaints),
      silence_(std::bind_front(&TestApplication::EndSilence, this)),
      console_(Console::Subscribe(std::bind_front(&TestApplication::OnLogLine, this))),
      application_(options_) {
  if (!has_muted_console_) return;
  Console::SetMuted(true);
  complaining = this;
  std::signal(SIGABRT, [](int) {
    if (complaining) complaining->ShowComplaints();
  });
}

TestApplication::~TestApplication() = default;

void TestApplication::EndSilence() const {
  if (!has_muted_console_) return;
  complaining = nullptr;
  Console::SetMuted(false);
  if (testing::Test::HasFailure() || std::uncaught_exceptions() > 0) ShowComplaints();
}

void TestApplication::OnLogLine(const std::string& message, const std::string& trace,
                                ConsoleType type) {
  if (type >= ConsoleType::Assertion) errors_.push_back(message);
  if (type == ConsoleType::Warning) warnings_.push_back(message);
  if (!has_muted_console_) return;
  if (type == ConsoleType::Plain) {
    std::puts(message.c_str());
  } else {
    complaints_ += Format("{0}: {1}{2}\n", type, message, trace);
  }
}

void TestApplication::ShowComplaints() const { std::fputs(complaints_.c_str(), stderr); }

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
  // A connection asks the director in the frame after its making.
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
