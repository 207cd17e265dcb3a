/*
 * Tests what the console prints and what its handlers receive, which may differ. The cases cover
 * control characters, lines from other threads, a handler that ends itself while being called, and
 * terse output.
 */
#include "platform/system/console.h"

#include <gtest/gtest.h>

#include <thread>

#include "testing/test_application.h"

namespace Pellix {
namespace {

TEST(Console, ReplacesControlCharactersInPrintedLines) {
  TestApplication application;
  Console::SetMuted(false);
  testing::internal::CaptureStdout();
  // Escape, carriage return and U+009B each become one space, although the last takes two bytes in
  // UTF-8. The line feed stays.
  Console::Write(ConsoleType::Warning, "The host says \x1B[2J\r\u009B1A\nand no more");
  EXPECT_EQ(testing::internal::GetCapturedStdout(),
            "Warning: The host says  [2J  1A\nand no more\n");
}

TEST(Console, HandlersGetNoLinesThatOtherThreadsWroteBeforeTheySubscribed) {
  testing::internal::CaptureStderr();
  std::thread([] { Console::Write(ConsoleType::Error, "from a service"); }).join();
  // Compares only the beginning, since a stack trace may follow an error.
  EXPECT_EQ(testing::internal::GetCapturedStderr().find("Error: from a service"), 0U);
  TestApplication application;
  application.Step();
  EXPECT_TRUE(application.GetErrors().empty());
}

TEST(Console, CallsAllHandlersEvenIfOneUnsubscribesItself) {
  TestApplication application;
  std::string called;
  Subscription first = Console::Subscribe([&](auto&&...) {
    called += 'a';
    // Empties the handler's slot during the call, so the second handler keeps its index: the first
    // line adds "ab", the second "b".
    first.End();
  });
  const Subscription second = Console::Subscribe([&](auto&&...) { called += 'b'; });
  for (int i = 0; i < 2; i++) Console::Write(ConsoleType::Plain, "tide");
  EXPECT_EQ(called, "abb");
}

TEST(Console, TerseOutputOmitsPlainLines) {
  TestApplication application;
  Console::SetMuted(false);
  std::string heard;
  const Subscription handler = Console::Subscribe(
      [&](const std::string& message, const std::string&, ConsoleType) { heard += message + " "; });
  testing::internal::CaptureStdout();
  Console::SetTerse(true);
  Console::Write(ConsoleType::Plain, "tide");
  Console::Write(ConsoleType::Warning, "storm");
  Console::SetTerse(false);
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "Warning: storm\n");
  // Handlers get the plain line too, and the text without the "Warning: " prefix.
  EXPECT_EQ(heard, "tide storm ");
}

}  // namespace
}  // namespace Pellix
