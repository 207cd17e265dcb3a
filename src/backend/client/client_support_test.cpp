/*
 * Tests for the helpers beneath the client: the scheduler, URL and query handling, header
 * collections, calls passed to the main thread, and the service registry. The tests share no
 * fixture, and the expected strings spell out edge cases that callers may depend on.
 */
#include <gtest/gtest.h>

#include <future>

#include "backend/client/basic_scheduler.h"
#include "backend/client/engine_thread_scheduler.h"
#include "backend/client/http_url.h"
#include "backend/client/name_value_collection.h"
#include "backend/client/service_locator.h"
#include "testing/test_framework.h"

namespace Corvane::Tarvo {
namespace {

TEST(BasicScheduler, RunsDueCallbacksInOrderEvenAfterOneHasThrown) {
  using namespace std::chrono_literals;
  BasicScheduler scheduler;
  std::string fired;
  const auto add = [&](TimeSpan delay, char name) {
    return scheduler.Schedule(delay, [&fired, name] { fired += name; });
  };
  add(3h, 'z');
  add(5s, 'b');
  const int32_t cancelled = add(6s, 'x');
  // Runs between `b` and `c`, which are due at the same time. It cancels `x` before its turn, adds
  // `d` during the pass and then throws, yet `c` must still run.
  scheduler.Schedule(5s, [&] {
    scheduler.Cancel(cancelled);
    add(0s, 'd');
    throw std::runtime_error("fault");
  });
  add(5s, 'c');
  add(2s, 'a');
  EXPECT_THROW(scheduler.AdvanceTime(10s), std::runtime_error);
  scheduler.AdvanceTime(0s);
  // `d` is not expected yet, although its delay was zero.
  EXPECT_EQ(fired, "abc");
  scheduler.AdvanceTime(2h - 10s);
  EXPECT_EQ(fired, "abcdz");
}

TEST(HttpUrl, ParsesAndBuildsUrls) {
  // Malformed escapes such as `%4` and `%zz` stay as they are, and `+` is not read as a space. In
  // a query, `c=x=y` keeps only its name, while `b` and `n=` stay distinct. `GetRoot` drops port
  // 443 for https, but port 81 is kept.
  const std::pair<std::string, const char*> kCases[] = {
      {RequestUtils::EscapeDataString("a-_.!~*'() +&=ä"), "a-_.!~*'()%20%2B%26%3D%C3%A4"},
      {RequestUtils::UnescapeDataString("%41+%4%zz%2b%"), "A+%4%zz+%"},
      {HttpUtility::ParseQueryString("?a=1&b&&c=x=y&d=%41+&n=").ToString(), "a=1&b&c&d=A%2B&n="},
      {HttpUrl("/p?x=1?z=3").AppendPathSegment("/a b?/").AddQueryParam("y", "2").ToString(),
       "/p/a%20b%3F?x=1&y=2"},
      {HttpUrl("/p?x=1&X=2&y=3").RemoveQueryParam("x", /*ignore_case=*/true).ToString(), "/p?y=3"},
      {HttpUrl("http://me@host:81/p?x=1").ResetToRoot().ToString(), "http://me@host:81"},
      {HttpUrl::GetRoot("https://host:443/p"), "https://host"}};
  for (const auto& [got, expected] : kCases) EXPECT_EQ(got, expected);
}

TEST(NameValueCollection, JoinsTheValuesOfNamesThatDifferOnlyInCase) {
  NameValueCollection headers;
  headers.Add("First", "0");
  headers.Add("Accept", "gzip");
  headers.Add("ACCEPT", "br");
  // Replaces the value stored as `First`. The entry takes the new spelling and moves to the end.
  headers.Set("first", "1");
  EXPECT_EQ(headers.ToDictionary(), (std::vector<std::pair<std::string, std::string>>{
                                        {"Accept", "gzip,br"}, {"first", "1"}}));
}

TEST(EngineSynchronizationContext, RunsCallsOnTheMainThreadAndReleasesWaitingThreadsWhenDisposed) {
  Pellix::TestFramework framework;
  EngineSynchronizationContext context(*framework.GetHost());
  std::thread::id runner;
  const auto send = [&] { context.Send([&] { runner = std::this_thread::get_id(); }); };
  const std::future<void> first = std::async(std::launch::async, send);
  // `runner` starts as the id of no thread, so this holds only once the call has run on the thread
  // that steps the framework.
  ASSERT_TRUE(framework.StepUntil([&] { return runner == std::this_thread::get_id(); }));
  first.wait();

  const std::future<void> second = std::async(std::launch::async, send);
  // Nobody steps the framework now, so `Send` has to be still waiting.
  EXPECT_EQ(second.wait_for(std::chrono::milliseconds(20)), std::future_status::timeout);
  context.Dispose();
  // Would hang if `Dispose` left the sender blocked.
  second.wait();
}

TEST(ServiceLocator, ReturnsTheLastObjectSetForAType) {
  EXPECT_THROW(ServiceLocator::Get<int>(), Pellix::InvalidOperationException);
  ServiceLocator::Set(std::make_shared<int>(1));
  ServiceLocator::Set(std::make_shared<int>(2));
  EXPECT_EQ(ServiceLocator::Get<int>(), 2);
  // The registry outlives the test, so the object is removed again; a repeated run begins by
  // expecting none.
  ServiceLocator::Set<int>(nullptr);
}

}  // namespace
}  // namespace Corvane::Tarvo
