/*
 * Checks how log texts travel from `Debug` to the appenders of their channels, how a logged
 * exception reaches its handler, and what ends up on disk. The channel cases let a
 * `MemoryAppender` record the lines and compare them with the expected text. The file cases work
 * in the data folder and read the files back while the appender is still open, so the order of
 * logging, activating and reading matters there.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/logging/engine_log_appender.h"
#include "core/logging/file_log_appender.h"
#include "platform/system/files.h"
#include "platform/system/folders.h"
#include "testing/test_framework.h"

namespace Pellix {
namespace {

// The letter before each line shows which method was called, so a test can check the level as well
// as the text.
struct MemoryAppender : ILogAppender {
  explicit MemoryAppender(std::string name) : Name(std::move(name)) {}
  void LogDebug(const std::string& message) override { Lines.push_back("D " + message); }
  void LogInfo(const std::string& message) override { Lines.push_back("I " + message); }
  void LogWarning(const std::string& message) override { Lines.push_back("W " + message); }
  void LogError(const std::string& message) override { Lines.push_back("E " + message); }
  std::string GetName() const override { return Name; }

  std::string Name;
  std::vector<std::string> Lines;
};

class DebugTest : public testing::Test {
 protected:
  DebugTest() {
    Debug::Init();
    Debug::RemoveLogAppender(EngineLogAppender::GetInstance());
    Debug::RegisterLogAppender("memory", memory_);
    Debug::AddLogAppender(memory_);
    // Adding the same appender twice must not double its output: the tests expect each line once.
    Debug::AddLogAppender(memory_);
  }
  ~DebugTest() override { LogContext::Set(nullptr); }

  // Initialized before the constructor body runs, which already registers it.
  std::shared_ptr<MemoryAppender> memory_ = std::make_shared<MemoryAppender>("memory");
};

TEST_F(DebugTest, DropsOnlyDebugMessagesOfDisabledChannels) {
  Debug::Log("text");
  Debug::Log(LogChannel::Network, "dropped");
  // Disabling a channel holds back debug messages only. This warning arrives, and without the
  // `[Network]` prefix that the debug message below gets.
  Debug::LogWarning("kept", LogChannel::Network);
  Debug::EnableChannel(LogChannel::Network);
  Debug::Log(LogChannel::Network, "now kept");
  Debug::LogInfoFormat("{0} of {1}", 1, 2);
  // A format that can't be filled in, here with a missing argument and an open brace, must come
  // out unchanged instead of throwing.
  Debug::LogErrorFormat("{7} {", 1);
  EXPECT_EQ(memory_->Lines, (std::vector<std::string>{"D text", "W kept", "D [Network] now kept",
                                                      "I 1 of 2", "E {7} {"}));
}

TEST_F(DebugTest, RestoresTheAppendersOfEachChannelFromText) {
  const auto other = std::make_shared<MemoryAppender>("other");
  Debug::RegisterLogAppender("other", other);
  // A channel can be given by name or by number: 3 is `Automation`, counting from `Default` as 0.
  // The name `unknown` has no registered appender and is skipped. The expected text also lists
  // `ENGINE`, which the input doesn't name.
  Debug::DeserializeAppenders("Default:memory,unknown|3:other");
  const std::string text = Debug::SerializeAppenders();
  EXPECT_TRUE(
      text.starts_with("Default:ENGINE,memory|Asset:ENGINE|Audio:ENGINE|"
                       "Automation:ENGINE,other|"))
      << text;
  memory_->Lines.clear();
  Debug::DeserializeAppenders("Default:memory|nonsense");
  ASSERT_EQ(memory_->Lines.size(), 2U);
  EXPECT_EQ(memory_->Lines[0], "E Deserialization error");
}

TEST_F(DebugTest, PassesLoggedExceptionsToTheHandler) {
  const LoggedException exception("stopped", std::make_exception_ptr(Exception("cause")));
  // Without a handler, the exception is thrown to the caller. With one, the handler gets the inner
  // cause, not the `LoggedException` around it.
  EXPECT_THROW(LoggedException::HandleException(exception), LoggedException);
  std::string cause;
  LoggedException::SetExceptionHandler(
      [&](const std::exception_ptr& e) { cause = DescribeException(e); });
  LoggedException::HandleException(exception);
  EXPECT_EQ(cause, "Pellix.Platform.Exception: cause");
}

/// The content of the first file in the data folder whose name begins with `prefix`.
std::string ReadLog(const std::string& prefix) {
  for (const Files::Entry& file : Files::List(Folders::GetData())) {
    if (file.Name.starts_with(prefix)) {
      return std::string(AsText(Files::ReadAll(Folders::GetData() + "/" + file.Name)));
    }
  }
  // A missing file looks like an empty one, so a test that expects a text to be absent also needs
  // one that must be present.
  return "";
}

TEST(FileLogAppender, WritesCachedLinesWhenActivatedAndRemovesOldFiles) {
  TestFramework framework;
  // Two files more than the limit, so that activation has to remove some.
  for (int i = 0; i < 12; i++) {
    Files::WriteAll(Folders::GetData() + "/log-old-" + std::to_string(i) + ".txt", {});
  }
  const auto appender = FileLogAppender::GetInstance();
  for (int i = 0; i < 40; i++) appender->LogInfo("line " + std::to_string(i));
  ASSERT_TRUE(appender->Activate());
  appender->LogWarning("after\x1B[2J\na blank screen");
  int old_files = 0;
  for (const Files::Entry& file : Files::List(Folders::GetData())) {
    if (!file.Name.starts_with("log-old-")) continue;
    old_files++;
    // The old files must go before `ReadLog("log-")` below, since their names begin with the same
    // prefix and one of them could be read instead.
    Files::Remove(Folders::GetData() + "/" + file.Name);
  }
  // The new process log counts towards the limit of 10, which leaves room for 9 old files.
  EXPECT_EQ(old_files, FileLogAppender::MAX_KEPT_FILES - 1);
  // The lines must be in the file already, since the process could crash now.
  const std::string log = ReadLog("log-");
  EXPECT_NE(log.find("- NEW PROCESS -"), std::string::npos);
  EXPECT_NE(log.find("[INFO] line 31\n"), std::string::npos);
  EXPECT_EQ(log.find("line 32"), std::string::npos);
  // The escape character has become a space, so it can't control a terminal that shows the log,
  // while the line break is kept.
  EXPECT_NE(log.find("[WARNING] after [2J\na blank screen\n"), std::string::npos);
}

TEST(FileLogAppender, WritesOnlyErrorsToTheErrorFile) {
  TestFramework framework;
  // `Activate` isn't called, because the error file must work without an open process log.
  FileLogAppender::GetInstance();
  Debug::LogWarning("a warning");
  Debug::LogError("an error");
  const std::string log = ReadLog("log-error-");
  EXPECT_EQ(log.find("a warning"), std::string::npos);
  EXPECT_NE(log.find(" [Error] Log: an error, StackTrace: "), std::string::npos) << log;
}

TEST(FileLogAppender, CannotBeActivatedWithoutItsFolder) {
  TestFramework framework;
  std::filesystem::remove_all(Folders::GetData());
  EXPECT_FALSE(FileLogAppender::GetInstance()->Activate());
}

TEST(LogFile, AFullFileRefusesLinesAndIsEmptiedWhenReopened) {
  TestFramework framework;
  const std::string path = Folders::GetData() + "/endless.log";
  const std::string line(1 << 20, 'x');
  LogFile file = Files::OpenAppend(path);
  // The bound of 100 ends the loop even if the file never refuses a line. Each line has 1048576
  // characters, so the limit must lie below about 100 MiB.
  int lines = 0;
  while (lines < 100 && file.WriteLine(line)) lines++;
  EXPECT_LT(lines, 100);
  // The first opening finds the full file and empties it. The second finds only `one` and appends
  // to it.
  for (const char* text : {"one", "two"}) Files::OpenAppend(path).WriteLine(text);
  EXPECT_EQ(Files::ReadAll(path), ToBytes("one\ntwo\n"));
}

}  // namespace
}  // namespace Pellix
