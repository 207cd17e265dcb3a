/*
 * Checks what the analytics code sends to the log, running the game in a test framework whose
 * clock moves when a test steps frames. The `Reports` fixture adds a log appender whose hooks
 * store the lines; its tests log KPIs or raise client events, step the time and read the last
 * record back with `Get`. The plain tests near the end drive the performance manager, the frame
 * rate monitor and the crash reporter, each in a framework of its own. Expected numbers follow
 * from the frame lengths passed to `Step`.
 */
#include "analytics/analytics.h"

#include <gtest/gtest.h>

#include "analytics/client_performance_analytics_manager.h"
#include "analytics/crash_reporting_manager.h"
#include "analytics/memory_warnings.h"
#include "analytics/splunk_log_appender.h"
#include "analytics/structured_log_data_manager.h"
#include "analytics/vantor_profiler.h"
#include "content/configs/pref_constants.h"
#include "content/configs/revision_info.h"
#include "content/configs/settings.h"
#include "content/content_database.h"
#include "content/schema/game_schema.h"
#include "content/sheet_writer.h"
#include "core/collections/tuples.h"
#include "game/game_service.h"
#include "platform/device/plugin_receiver.h"
#include "platform/scenes/scene.h"
#include "platform/system/preferences.h"
#include "testing/test_framework.h"

namespace Vantor {
namespace {

/// Stores the game's reports in `Sent` instead of sending them.
struct Reports : testing::Test {
  // The log data manager has to exist first, since the profiler gets a pointer to it. The appender
  // is added last, so lines logged during this setup do not reach `Sent`.
  Reports() {
    GameService& game = GameService::Get();
    game.Profiler.Create(&game.StructuredLogDataManager.Create()).FinishInitialization();
    Debug::AddLogAppender(Appender);
  }
  // The hooks hold `this`, so the appender must leave the log before the members that they read
  // are destroyed.
  ~Reports() override { Debug::RemoveLogAppender(Appender); }

  /// A value of the last record that was sent; empty if it lacks the key.
  std::string Get(const std::string& key) const {
    // Finds quoted values only: for the key `Value` it looks for `"Value":"` and reads up to the
    // next quote, so an escaped quote would cut the value short.
    const std::string opening = "\"" + key + "\":\"";
    const size_t start = Sent.empty() ? std::string::npos : Sent.back().find(opening);
    if (start == std::string::npos) return "";
    const std::string rest = Sent.back().substr(start + opening.size());
    return rest.substr(0, rest.find('"'));
  }

  void Step(int frames, double seconds) {
    for (int i = 0; i < frames; i++) Framework.Step(seconds);
  }

  TestFramework Framework;
  // The hooks read this and `BattleMap` at the time of a call, so a test can change them midway.
  bool IsLoggedIn = true;
  std::string BattleMap;
  std::vector<std::string> Sent;
  std::shared_ptr<SplunkLogAppender> Appender = std::make_shared<SplunkLogAppender>(
      SplunkLogAppender::Hooks{.IsLoggedIn = [this] { return IsLoggedIn; },
                               .Send =
                                   [this](const std::string& level, const std::string& channel,
                                          const std::string& text) {
                                     Sent.push_back(level + " " + channel + " " + text);
                                     // If the appender passed this line on, it would come back to
                                     // this hook and upset the counts that the tests compare.
                                     Debug::LogError("What the sending logs must not be sent.");
                                   },
                               .GetPlayerId = [] { return "p1"; },
                               .GetBattleMapId = [this] { return BattleMap; }});
};

TEST(Analytics, DoNothingWithoutAGame) {
  Analytics::BeginRegion(ProfilerRegionId::ShopLoad);
  Analytics::LogKpi(KpiId::EventCountCreditsUsedLogObject, 5);
  EXPECT_EQ(Analytics::EndRegion(ProfilerRegionId::ShopLoad), std::nullopt);
}

TEST_F(Reports, ContainPlainLinesWithAnIdAndRecordsAsJson) {
  const std::string version = RevisionInfo::APP_VERSION;
  // Returns the one line sent for `line`. Any other number of lines comes back as text, such as `0
  // lines`, so one comparison covers both cases.
  const auto sent_for = [&](const std::string& line) {
    Sent.clear();
    Debug::LogInfo(line);
    return Sent.size() == 1 ? Sent[0] : std::to_string(Sent.size()) + " lines";
  };
  EXPECT_EQ(sent_for("hi"), "INFO ClientLog [PlayerId:p1] [ClientVersion: " + version + "] hi");
  // The text before the colon becomes the channel and is cut from the message.
  EXPECT_EQ(sent_for("UploadLog:abc"), "INFO UploadLog abc");
  // An id without a record yields a warning instead. The prefix counts only at the start of a
  // line, so the line after this one is sent as plain text.
  EXPECT_EQ(sent_for("SplunkLogId:0"), "WARNING ClientLog Failed to log Structure Log Object 0");
  EXPECT_TRUE(sent_for("a SplunkLogId:0").ends_with("] a SplunkLogId:0"));

  Analytics::LogKpi(KpiId::EventCountCreditsUsedLogObject, 12);
  EXPECT_TRUE(Sent.back().starts_with(
      R"(INFO Performance {{"Type":"Performance","Metric":"EventCountCreditsUsed",)"
      R"("Context":"MENU","Value":"12","LogCount":"0","ClientVersion":")" +
      version + R"(","PlayerId":"p1","DeviceModel":"linux",)"))
      << Sent.back();
  EXPECT_TRUE(Sent.back().ends_with("\"}}"));

  // On a headless server lines name the room instead of the player and version, and the failed
  // lookup of a record sends nothing.
  Settings::GetInstance().IsHeadlessServer = true;
  Settings::GetInstance().HeadlessServerRoom = "r1";
  EXPECT_EQ(sent_for("hi"), "INFO ClientLog [Room:r1] hi");
  EXPECT_EQ(sent_for("SplunkLogId:0"), "0 lines");
  Appender->SetLogLevel(LogLevel::Warning);
  EXPECT_EQ(sent_for("hi"), "0 lines");
}

TEST_F(Reports, ContainARepeatedErrorOnceAMinute) {
  // Both errors are logged at 0, 25 and 50 s, and only the first round is sent. As the two
  // alternate, comparing a line with the one before it would not be enough to hold back the
  // repeats.
  for (int i = 0; i < 3; i++) {
    for (const char* error : {"one ticker fails", "another one fails"}) Debug::LogError(error);
    Step(1, 25);
  }
  EXPECT_EQ(Sent.size(), 2U);
  // At 75 s more than a minute has passed since this error was sent, so it goes out again.
  Debug::LogError("one ticker fails");
  EXPECT_EQ(Sent.size(), 3U);
}

TEST_F(Reports, NameTheBattleMapExceptInMemoryRecords) {
  const auto map_of = [&](KpiId kpi) {
    Analytics::LogKpi(kpi);
    return Get("MapName");
  };
  EXPECT_EQ(map_of(KpiId::EventCountPVEEndLogObject), "");
  BattleMap = "quay";
  EXPECT_EQ(map_of(KpiId::EventCountPVEStartLogObject), "quay");
  // The map is still set here, so the empty result comes from the kind of record.
  EXPECT_EQ(map_of(KpiId::MemoryUsageHeapSizeLogObject), "");
}

TEST_F(Reports, LoadTimesExcludeTimeInTheBackground) {
  // Focus is lost at 0 s, and the region begins at 100 s with the game still in the background.
  // The pause must not restart the absence, and of the 130 s away just the 30 s after the region's
  // start may be taken off.
  SendClientEvent(EventId::ApplicationLostFocus);
  Step(1, 100);
  Analytics::BeginRegion(ProfilerRegionId::ShopLoad);
  SendClientEvent(EventId::ApplicationPaused);
  Step(1, 30);
  SendClientEvent(EventId::ApplicationResumed);
  Step(1, 1);
  // The end takes effect some frames later: nothing is sent after the first one, and the result is
  // 1 s plus two frames of 0.25 s.
  Analytics::EndRegionDelayed(ProfilerRegionId::ShopLoad);
  Step(1, 0.25);
  EXPECT_TRUE(Sent.empty());
  Step(2, 0.25);
  EXPECT_EQ(Get("Metric") + " " + Get("Value"), "LoadTimeShopScreen 1.50");

  // Ending the region again returns the same 1.5 s, although the clock has moved on, and sends the
  // second record. The call after it sends none.
  EXPECT_EQ(Analytics::EndRegion(ProfilerRegionId::ShopLoad), 1.5F);
  Analytics::EndRegion(ProfilerRegionId::ShopLoad);
  EXPECT_EQ(Sent.size(), 2U) << "this record is sent twice in a run";
}

TEST_F(Reports, ContainTheFrameRateAndItsVariation) {
  Analytics::BeginCapture(ProfilerContextId::PveBattle);
  Step(1, 5);  // Includes the load, so it is not sampled.
  // A frame of length zero has no rate, so the mean leaves it out: (9 * 8 + 17 * 16) / 26 = 13.2.
  // It still counts as a frame of its second: 10 frames in 1.125 s give 8.9.
  Step(1, 0);
  Step(9, 1 / 8.0);
  Step(17, 1 / 16.0);
  Analytics::EndCapture(ProfilerContextId::PveBattle);
  Analytics::LogKpi(KpiId::FpsCampaignMissionLogObject);
  EXPECT_EQ(Get("Metric") + " " + Get("Value"), "FpsPve 13.2");
  // The variation is the sample standard deviation in percent of the mean: 5.03 / 12.44 gives
  // 40.4.
  Analytics::LogKpi(KpiId::FpsFluxCampaignMissionLogObject);
  EXPECT_EQ(Get("Value"), "40.4") << "of 8.9 and 16 frames in its two seconds";
}

TEST_F(Reports, ScoreTheFrameRateOfTheFirstBattle) {
  using Value = ColumnType::Value;
  // With targets of 32, a rate of 32 normalizes to 1 and a rate of 16 to 0.5, which lie on either
  // side of the threshold of 0.7 below.
  const SheetSource targets{.Name = "PerfBenchmark",
                            .Columns = {{"id"}, {"Target", Value::Float}, {"Weight", Value::Float}},
                            .Rows = {{"UITitleFPS", 32.0F, 0.25F},
                                     {"UICharacterCollectionFPS", 32.0F, 0.25F},
                                     {"CampaignMissionFPS", 32.0F, 0.5F}}};
  const SheetSource constants{.Name = "GameConstants",
                              .Columns = {{"id"}, {"Value"}},
                              .Rows = {{"RESET_QUALITY_SETTINGS_ENABLED", "true"},
                                       {"RESET_QUALITY_SETTINGS_THRESHOLD", "0.7"}}};
  const SheetSource sheets[] = {targets, constants};
  Service::SetContentDatabase(std::make_unique<ContentDatabase>(GetGameSchema()));
  ASSERT_TRUE(Service::GetContentDatabase().ApplyPatch(WriteSheetFile(sheets)));
  const auto play = [&](int fps) {
    for (const auto context : {ProfilerContextId::MainMenu, ProfilerContextId::PveBattle}) {
      Analytics::BeginCapture(context);
      Step(2 * fps, 1.0 / fps);
      Analytics::EndCapture(context);
    }
    Analytics::LogPerformanceBenchmark(/*is_campaign_battle=*/true);
  };
  play(32);
  EXPECT_EQ(Get("Metric") + " " + Get("TotalFpsScore") + " " + Get("NormalizedFpsScore"),
            "PerformanceBenchmark 32 1");
  EXPECT_EQ(Get("BattleType"), "1");
  play(32);
  EXPECT_EQ(Sent.size(), 1U);
  EXPECT_FALSE(Preferences::Has(PrefConstants::PREF_RESET_QUALITY_SETTINGS));

  // A new profiler starts without the earlier captures. The score of 0.5 now stores the
  // preference, but no second record is sent.
  GameService::Get().Profiler.Create(GameService::Get().StructuredLogDataManager.Get());
  play(16);
  EXPECT_EQ(Sent.size(), 1U);
  EXPECT_TRUE(Preferences::Has(PrefConstants::PREF_RESET_QUALITY_SETTINGS));
}

TEST_F(Reports, CountTheDevicesMemoryWarningsByLevel) {
  NativeMemoryCallback::Startup();
  NativeMemoryCallback::Startup();
  const auto metric_for = [&](const char* level) {
    Sent.clear();
    PluginReceiver::Send(NativeMemoryCallback::NATIVE_MEMORY_CALLBACK_OBJECT_NAME,
                         "ReceivedMemoryWarning", level);
    Step(1, 0.1);
    return Sent.empty() ? "nothing" : Get("Metric");
  };
  EXPECT_EQ(metric_for("10"), "MemoryWarningReceived");
  EXPECT_EQ(metric_for("15"), "MemoryCriticalWarningReceived");
  EXPECT_EQ(metric_for("80"), "MemoryCriticalWarningReceived");
  // Zeroed so that the last check proves a new measurement: a level that is not a number sends no
  // record, but the memory is still measured.
  GameService::Get().Profiler->MemoryProfiler.MemoryAtOsWarning = 0;
  EXPECT_EQ(metric_for("low"), "nothing");
  EXPECT_GT(GameService::Get().Profiler->MemoryProfiler.MemoryAtOsWarning, 0);
}

TEST(ClientPerformanceAnalytics, ReportTheFrameRateExceptDuringWipes) {
  struct Metrics : ILogMetrics {
    void LogMetric(const std::string& category, const std::string& type, const std::string& metric,
                   int value) override {
      // The size of the heap varies between runs, so it is reduced to whether there was a value.
      if (type == "Memory") value = value > 0 ? 1 : 0;
      Told += Format("{0} {1} {2} {3}; ", category, type, metric, value);
    }
    std::string Told;
  };
  TestFramework framework;
  Metrics metrics;
  FPSMonitor monitor;
  const ClientPerformanceAnalyticsManager manager(metrics, monitor);
  const auto told_in = [&](int seconds) {
    for (int i = 0; i < seconds * 16; i++) framework.Step(1 / 16.0);
    return std::exchange(metrics.Told, "");
  };
  EXPECT_EQ(told_in(6), "histogram Rendering FPS_Android 16; ");
  SendClientEvent(EventId::WipeOutStarted);
  const std::string memory = told_in(6);
#ifndef __SANITIZE_ADDRESS__  // `GetHeapBytes` can't measure the sanitizer's heap.
  EXPECT_EQ(memory, "histogram Memory Allocated_Android 1; ");
#endif
  SendClientEvent(EventId::WipeInStarted);
  // The wait starts anew with the wipe-in: nothing for 4 s, then a rate within the next 2.
  EXPECT_EQ(told_in(4), "");
  EXPECT_EQ(told_in(2), "histogram Rendering FPS_Android 16; ");
}

TEST(FPSMonitor, ForgetsAnObserverThatThrowsAtItsRegistration) {
  struct Observer : IFPSMonitorObserver {
    void OnFPSUpdate(float, float, int) override {
      // Throws on the first call only, so a later call would show up in the count.
      if (CallCount++ == 0) throw Exception("not ready");
    }
    int CallCount = 0;
  };
  TestFramework framework;
  FPSMonitor monitor;
  Observer observer;
  EXPECT_THROW(monitor.RegisterObserver(&observer), Exception);
  // Registering made the one call itself; a further second of frames must add none.
  for (int i = 0; i < 16; i++) framework.Step(1 / 16.0);
  EXPECT_EQ(observer.CallCount, 1);
}

TEST_F(Reports, ResendTheBatteryRecordUntilThePlayerIsLoggedIn) {
  IsLoggedIn = false;
  Analytics::SetKpiTimerEnabled(true);
  Analytics::LogKpi(KpiId::BatteryUsageLogObject);
  Step(20, 0.5);
  IsLoggedIn = true;
  // The login alone does not send the record: 290 s after it was logged there is still nothing.
  // The retry falls within the 650 s that follow.
  Step(560, 0.5);
  EXPECT_TRUE(Sent.empty());
  Step(1300, 0.5);
  EXPECT_EQ(Sent.size(), 1U);
  EXPECT_EQ(Get("Metric"), "BatteryUsage");
}

TEST(CrashReports, ShareOneReporterAndContainBreadcrumbs) {
  const TestFramework framework;
  std::vector<std::string> lines;
  const Subscription console = Console::Subscribe(
      [&](const std::string& line, const std::string&, ConsoleType) { lines.push_back(line); });
  GameService::Get().CrashReportingManager.Create();
  // Creating the manager a second time must reuse the reporter that is already in the scene.
  GameService::Get().CrashReportingManager.Create().ObserveEvents();
  std::vector<Ref<CrashReporter>> reporters;
  Scene::FindAll(reporters);
  EXPECT_EQ(reporters.size(), 1U);

  SendClientEvent(EventId::UIScreenClosedTutorial, Boxed<std::string>("ui_mission_intro"));
  SendClientEvent(EventId::ButtonPressed);
  Analytics::LogHandledException(Exception("oh"));
  EXPECT_EQ(lines,
            (std::vector<std::string>{"Breadcrumb: UIScreenClosed:ui_mission_intro",
                                      "Breadcrumb: ButtonPressed", "Handled exception: oh"}));
}

}  // namespace
}  // namespace Vantor
