/*
 * Tests the device classes with a player, as a server and across a simulated restart. The fixture
 * fixes the locale and collects the console's lines, because for many of these classes a console
 * line is the only visible effect. Each test starts its own `TestApplication`, whose options
 * decide whether there is a player.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "platform/device/browser.h"
#include "platform/device/platform_manager_bridge.h"
#include "platform/device/plugin_activity.h"
#include "platform/device/plugin_receiver.h"
#include "platform/device/system_info.h"
#include "platform/scenes/scene_object.h"
#include "platform/system/clock.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

class DeviceTest : public testing::Test {
 protected:
  // `LC_ALL` takes precedence over `LANG` and the other locale variables, so the machine's own
  // language doesn't matter.
  DeviceTest() { setenv("LC_ALL", "pt_BR.UTF-8", 1); }
  ~DeviceTest() override { unsetenv("LC_ALL"); }

  static void ScheduleNotification() {
    PluginActivity::GetInstance().GetNotificationHandler().ScheduleLocalNotification(
        "crate", "A crate waits", "bell", "1000", "crate", "crate");
  }

  // Declared before `console_` and so destroyed after it: the subscription's callback writes to
  // this list.
  std::vector<std::string> lines_;
  Subscription console_ = Console::Subscribe(
      [&](const std::string& line, const std::string&, ConsoleType) { lines_.push_back(line); });
};

TEST_F(DeviceTest, ReportsTheRealValuesOfTheDevice) {
  // A display in memory makes the application count as one with a player, without a real window.
  const TestApplication application({.ShippedFolder = GetSampleContent(),
                                     .ShownOn = Display::Memory,
                                     .Name = "Game",
                                     .DeviceModel = "phone"});
  EXPECT_EQ(PlatformManagerBridge::GetAppName(), "Game");
  EXPECT_EQ(PlatformManagerBridge::GetLocale(), "pt_BR");
  EXPECT_EQ(PluginActivity::GetModel(), "phone");
  const auto free = static_cast<double>(std::filesystem::space(Folders::GetData()).available >> 20);
  // Other programs may write to the disk between the two measurements, hence the tolerance of 500
  // MB.
  EXPECT_NEAR(PlatformManagerBridge::GetDiskSpaceAvailableMegabytes(), free, 500);
  EXPECT_GT(SystemInfo::GetSystemMemoryMb(), 100);
  EXPECT_TRUE(SystemInfo::GetOperatingSystem().starts_with("Linux "));
  EXPECT_EQ(SystemInfo::GetReachability(), Reachability::ReachableViaLocalAreaNetwork);
  // "C" names no language. The locale must be read anew at each call for this change to show.
  setenv("LC_ALL", "C", 1);
  EXPECT_EQ(PlatformManagerBridge::GetLocale(), std::nullopt);
  // Drops what was logged earlier, so that the comparison sees the notification alone.
  lines_.clear();
  ScheduleNotification();
  EXPECT_EQ(lines_, std::vector<std::string>{"Notification crate for 1000: A crate waits"});
}

TEST_F(DeviceTest, ReportsFixedValuesOnServers) {
  // Without a display the application counts as a server. The name is set nevertheless, to show
  // that `GetAppName` withholds it.
  const TestApplication application({.Name = "Game"});
  EXPECT_EQ(PlatformManagerBridge::GetAppName(), "");
  EXPECT_EQ(PlatformManagerBridge::GetLocale(), std::nullopt);
  EXPECT_EQ(PlatformManagerBridge::GetDiskSpaceAvailableMegabytes(), 2048);
  EXPECT_EQ(PluginActivity::GetModel(), "");
  EXPECT_EQ(PluginActivity::GetInstance().GetBatteryPercent(), 1);
  EXPECT_EQ(SystemInfo::GetDeviceModel(), "linux");
  ScheduleNotification();
  PlatformManagerBridge::ShowAlert("Disk", "It is full", "OK", std::nullopt);
  // The alert is the only line, which proves that scheduling returned before it logged anything.
  EXPECT_EQ(lines_, std::vector<std::string>{"Alert: Disk: It is full [OK]"});
}

TEST_F(DeviceTest, KeepsRemindersAcrossRestarts) {
  const TestApplication application(
      {.ShippedFolder = GetSampleContent(), .ShownOn = Display::Memory});
  const TemporaryFolder folder;
  const auto schedule = [](NotificationHandler& device, const char* id, int64_t seconds) {
    const int64_t due = Clock::GetUtcNow().AddSeconds(seconds).ToUnixMilliseconds();
    // The quotes and the line break in the message would damage the JSON and the line-based file
    // if they weren't escaped.
    device.ScheduleLocalNotification(id, "\"A\"\ncrate", "bell", std::to_string(due), id, id);
  };
  NotificationHandler before;
  before.File = folder.GetPath() + "/notifications";
  // Due a second ago, so it counts as shown at once and the test needn't wait.
  schedule(before, "shown", -1);
  schedule(before, "later", 60);
  // Begins with the other id, so that clearing "later" fails the test if it compares only the
  // start of the keys.
  schedule(before, "later still", 60);
  before.ClearPendingLocalNotification("later", "later");

  // A second handler stands for the restarted game: it shares nothing with the first but the file.
  NotificationHandler after;
  after.File = before.File;
  const std::string shown = after.GetReceivedLocalNotifications();
  EXPECT_TRUE(shown.starts_with(
      R"({"receivedLocalNotifs":[{"notifId":"shown","message":"\"A\" crate","date":")"))
      << shown;
  // "later still" contains "later", so this one search rules out both.
  EXPECT_EQ(shown.find("later"), std::string::npos);
  after.ClearReceivedLocalNotifications();
  EXPECT_EQ(after.GetReceivedLocalNotifications(), "");
  // Clearing the shown reminders has rewritten the file, and the pending one must have survived
  // that.
  EXPECT_NE(AsText(Files::ReadAll(after.File)).find("later still"), std::string::npos);

  // Saving fails, as on a full disk.
  after.File = folder.GetPath() + "/missing/notifications";
  // The folder doesn't exist, so loading finds no entries and writing then fails.
  schedule(after, "lost", 60);
  // Scheduling logs the notification before it saves, so the warning is the last line.
  EXPECT_TRUE(lines_.back().starts_with("Reminders are lost: ")) << lines_.back();
}

TEST_F(DeviceTest, OpensOnlyWebPages) {
  // Without a window even the valid address is only logged, and no browser starts during the test.
  const TestApplication application;
  for (const char* address :
       {"HTTPS://example.com/help?player=7", "market://details?id=7", "file:///bin/sh", "--help"}) {
    OpenUrl(address);
  }
  // The first line keeps the address's capitals but not its query, "?player=7".
  EXPECT_EQ(lines_, (std::vector<std::string>{
                        "Not opened, since there is no browser: HTTPS://example.com/help",
                        "Not opened, since it is no web page: market://details",
                        "Not opened, since it is no web page: file:///bin/sh",
                        "Not opened, since it is no web page: --help"}));
}

TEST_F(DeviceTest, DeliversPluginMessagesInTheNextFrame) {
  struct Listener final : PluginReceiver {
    void OnPluginMessage(const std::string& method, const std::string& text) override {
      Heard += method + " " + text;
    }
    std::string Heard;
  };
  TestApplication application;
  const Ref<Listener> listener = SceneObject::Create("Memory")->Add<Listener>();
  // No object has this name. The message must vanish without an error, which the last line of the
  // test checks.
  PluginReceiver::Send("Nobody", "Warn", "5");
  PluginReceiver::Send("Memory", "Warn", "80");
  // Nothing may arrive during `Send` itself, only in the step that follows.
  EXPECT_EQ(listener->Heard, "");
  application.Step();
  EXPECT_EQ(listener->Heard, "Warn 80");
  EXPECT_TRUE(application.GetErrors().empty());
}

}  // namespace
}  // namespace Pellix
