/*
 * Drives the program's web manager, and both caching managers, against a local test server. Each
 * server's handler decides whether a connection is answered, cut off, reset or left hanging, and
 * it runs while the test goes on, so flags that change during a test are atomic. Game time only
 * moves when the framework steps, which lets the tests place retries and outages exactly.
 */
#include "core/web/web_manager.h"

#include <gtest/gtest.h>

#include "core/host/service.h"
#include "platform/bundles/bundle_writer.h"
#include "testing/test_framework.h"
#include "testing/test_server.h"

namespace Pellix {
namespace {

using Connection = TestServer::Connection;

// Records what `OnFetch` gets. `Calls` is counted rather than just flagged, because a fetch must
// call back once at most. The delegate captures `this`, so a result must stay in place until its
// fetch has ended or been stopped.
struct Result {
  int Calls = 0;
  WebAsset Asset;
  std::string Error;

  OnFetchDelegate Receive() {
    return [this](WebAsset asset, const std::string& error, bool) {
      Calls++;
      Asset = std::move(asset);
      Error = error;
    };
  }
};

// Lets game time pass in steps of a quarter second, for example 12 steps for 3 seconds. Waiting
// for answers before each step keeps the game time from running ahead of the real connections.
void Pass(TestFramework& framework, double seconds) {
  for (double left = seconds; left > 0; left -= 0.25) {
    Application::AwaitAnswers(10);
    framework.Step(0.25);
  }
}

TEST(WebManager, DeliversTextsAndBytes) {
  TestFramework framework;
  TestServer server([](Connection& connection) { connection.Answer(200, "body"); });
  Result text;
  Result bytes;
  IWebManager& web = *Service::GetWebManager();
  web.Fetch({.Url = server.GetAddress(),
             .Type = WebAssetType::StandaloneText,
             .OnFetch = text.Receive()});
  // Without a `Type`, the order is for `StandaloneBinary`, so the same body arrives as `Bytes`.
  web.Fetch({.Url = server.GetAddress(), .OnFetch = bytes.Receive()});
  EXPECT_TRUE(web.IsFetching(server.GetAddress()));
  // Both requests are already active before the first step, since `Fetch` starts them at once if
  // nothing makes them wait.
  EXPECT_EQ(web.GetActiveRequestsCount(), 2);
  ASSERT_TRUE(framework.StepUntil([&] { return text.Calls + bytes.Calls == 2; }));
  EXPECT_EQ(std::get<std::string>(text.Asset), "body");
  EXPECT_EQ(std::get<Bytes>(bytes.Asset), ToBytes("body"));
  EXPECT_EQ(text.Error + bytes.Error, "");
  EXPECT_FALSE(web.IsFetching(server.GetAddress()));
}

// Three requests are the first one and `DEFAULT_MAX_RETRIES` = 2 further ones. A 404 is a complete
// response, so it counts as a failure immediately, and the patience for outages plays no part.
TEST(WebManager, TriesThreeTimesAndOmitsTheUrlQueryFromLogs) {
  TestFramework framework;
  TestServer server([](Connection& connection) { connection.Answer(404, ""); });
  Result result;
  Service::GetWebManager()->Fetch(
      {.Url = server.GetAddress("/a?access_token=secret"), .OnFetch = result.Receive()});
  ASSERT_TRUE(framework.StepUntil([&] { return server.GetRequestCount() == 1; }));
  // The server has counted the request, but the client may not have its response yet. The pause
  // only begins when the request is no longer active.
  framework.StepUntil([&] { return !Service::GetWebManager()->GetActiveRequestsCount(); });
  // 0.4 seconds are less than `RETRY_FALLOFF_TIME` = 0.5, and the next step brings the sum to 0.6,
  // so the retry has to start between the two checks.
  framework.Step(0.4);
  EXPECT_EQ(Service::GetWebManager()->GetActiveRequestsCount(), 0);
  framework.Step(0.2);
  EXPECT_EQ(Service::GetWebManager()->GetActiveRequestsCount(), 1) << "again after half a second";
  ASSERT_TRUE(framework.StepUntil([&] {
    // The extra step moves the time along, since the second pause is longer: 0.5 + 0.5 = 1 second.
    framework.Step(0.1);
    return result.Calls == 1;
  }));
  EXPECT_EQ(server.GetRequestCount(), 3);
  EXPECT_EQ(result.Error, "Bad response code: 404");
  const std::string address = server.GetAddress("/a");
  EXPECT_EQ(
      framework.GetErrors(),
      (std::vector<std::string>{
          "EngineWebRequest: Failed to fetch asset " + address + " after 2 retries",
          "EngineWebRequest: Failed to fetch asset " + address + " (Bad response code: 404)"}));
}

TEST(WebManager, WaitsForTheNetworkButNotTwiceForTheSameOutage) {
  TestFramework framework;
  std::atomic<bool> is_away = true;
  TestServer server([&](Connection& connection) {
    is_away ? connection.Reset() : connection.Answer(200, "body");
  });
  const auto fetch = [&](Result& result, Patience patience) {
    Service::GetWebManager()->Fetch(
        {.Url = server.GetAddress(), .Patience = patience, .OnFetch = result.Receive()});
  };
  const auto pass = [&](double seconds) { Pass(framework, seconds); };
  Result usual;
  fetch(usual, Patience::Limited);
  // Within `LONGEST_SILENCE` = 20 seconds, so the lost requests don't count as failures and the
  // fetch goes on.
  pass(15);
  EXPECT_EQ(usual.Calls, 0);
  is_away = false;
  // Pauses are never longer than `LONGEST_PAUSE` = 2 seconds, so 3 seconds are enough for a retry
  // to reach the server.
  pass(3);
  // Joins an empty error and the number of calls, so "1" means one call without an error.
  EXPECT_EQ(usual.Error + std::to_string(usual.Calls), "1");

  is_away = true;
  Result long_waited;
  Result patient;
  fetch(long_waited, Patience::Limited);
  fetch(patient, Patience::UntilAnswered);
  // Outlasts the 20 seconds of silence and leaves time for the counted retries after them. The
  // limited fetch gives up, but the patient one goes on.
  pass(30);
  EXPECT_EQ(long_waited.Calls, 1);
  EXPECT_NE(long_waited.Error, "");
  Result later;
  // The outage is still the same one, as no complete response has come since `silent_since_` was
  // set. The losses of this fetch therefore count from the start, and it ends after pauses of 0.5
  // and 1 second instead of waiting 20 seconds anew.
  fetch(later, Patience::Limited);
  pass(3);
  EXPECT_EQ(later.Calls, 1);
  EXPECT_EQ(patient.Calls, 0);
  is_away = false;
  pass(3);
  EXPECT_EQ(patient.Error + std::to_string(patient.Calls), "1");
}

// The orders have limited patience, but a waiting player extends it until a server responds. Here
// `/cut` gets a response that breaks off, and any other address gets none.
TEST(WebManager, StopsRetryingForAWaitingPlayerOnceTheServerResponds) {
  TestFramework framework;
  TestServer server([](Connection& connection) {
    const bool is_cut = connection.GetRequest().starts_with("GET /cut");
    // Promises 9 bytes but sends 4. Such an attempt is lost, and yet it has a response, which is
    // the difference that this test is about.
    is_cut ? void(connection.Send("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf"))
           : connection.Reset();
  });
  IWebManager& web = *Service::GetWebManager();
  web.SetPlayerWaiting(true);
  Result cut;
  Result refused;
  web.Fetch({.Url = server.GetAddress("/cut"), .OnFetch = cut.Receive()});
  // Twice `LONGEST_SILENCE`. The broken responses prove that there is a server, so this fetch ends
  // although the player is waiting.
  Pass(framework, 40);
  EXPECT_EQ(cut.Calls, 1);
  web.Fetch({.Url = server.GetAddress("/refused"), .OnFetch = refused.Receive()});
  Pass(framework, 40);
  // The same time isn't enough to end a fetch when nothing responds at all.
  EXPECT_EQ(refused.Calls, 0);
  // The broken responses to these fetches raise `response_count_`, which all fetches of the
  // manager share. This ends the extended patience of the refused fetch too, though its own
  // address never responds.
  for (int i = 0; i < 5; i++) {
    web.Fetch({.Url = server.GetAddress("/cut"), .OnFetch = cut.Receive()});
    Pass(framework, 4);
  }
  EXPECT_EQ(refused.Calls, 1) << "the server answers others";
}

TEST(WebManager, ThePlayerDoesNotWaitInVainWhileAResponseIsArriving) {
  TestFramework framework;
  std::atomic<bool> is_away = true;
  std::atomic<bool> may_end = false;
  TestServer server([&](Connection& connection) {
    if (is_away) return connection.Reset();
    // Sends the header and half of the body, then holds the response open until the test sets
    // `may_end`.
    connection.Send("HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nbo");
    while (!may_end) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    connection.Send("dy");
  });
  IWebManager& web = *Service::GetWebManager();
  web.SetPlayerWaiting(true);
  Result result;
  web.Fetch({.Url = server.GetAddress(), .OnFetch = result.Receive()});
  EXPECT_TRUE(framework.StepUntil([&] { return web.IsPlayerWaitingInVain(); }));
  is_away = false;
  EXPECT_TRUE(framework.StepUntil([&] { return !web.IsPlayerWaitingInVain(); }, 0.01));
  // Makes sure that the arriving response ended the vain wait, and not the end of the fetch.
  EXPECT_EQ(result.Calls, 0);
  may_end = true;
  EXPECT_TRUE(framework.StepUntil([&] { return result.Calls == 1; }));
  EXPECT_EQ(result.Error, "");
}

// A bundle from the cache says nothing about the network, so delivering it must not end an outage.
TEST(WebManager, ACachedBundleDoesNotCountAsAResponse) {
  TestFramework framework;
  BundleWriter writer;
  writer.Add("object", ToBytes("data"));
  const std::string bundle(AsText(writer.Write()));
  std::atomic<bool> is_away = false;
  TestServer server([&](Connection& connection) {
    is_away ? connection.Reset() : connection.Answer(200, bundle);
  });
  IWebManager& web = *Service::GetWebManager();
  web.SetPlayerWaiting(true);
  Result cached;
  const auto fetch_bundle = [&] {
    // The version matters: with 0, the bundle would not be cached, and the second fetch would need
    // the server.
    web.Fetch({.Url = server.GetAddress("/hero"),
               .Type = WebAssetType::Bundle,
               .Version = 1,
               .OnFetch = cached.Receive()});
  };
  fetch_bundle();
  ASSERT_TRUE(framework.StepUntil([&] { return cached.Calls == 1; }));
  is_away = true;
  Result lost;
  web.Fetch({.Url = server.GetAddress("/text"), .OnFetch = lost.Receive()});
  ASSERT_TRUE(framework.StepUntil([&] { return web.IsPlayerWaitingInVain(); }));
  // The server resets all connections now, so only the cache can deliver this bundle.
  fetch_bundle();
  ASSERT_TRUE(framework.StepUntil([&] { return cached.Calls == 2; }));
  EXPECT_EQ(cached.Error, "");
  EXPECT_TRUE(web.IsPlayerWaitingInVain());
}

TEST(WebManager, LimitsConnectionsAndAlsoCancelsWaitingFetches) {
  TestFramework framework;
  TestServer* running = nullptr;
  // Holds every connection until the server stops, so that no request finishes by itself. The
  // handler needs the pointer because the server is still being constructed when the lambda is
  // made; it is set before the first fetch.
  TestServer server([&](Connection&) {
    while (!running->IsStopping()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  });
  running = &server;
  Result result;
  IWebManager& web = *Service::GetWebManager();
  for (int i = 0; i < 25; i++) {
    web.Fetch({.Url = server.GetAddress(), .OnFetch = result.Receive()});
  }
  // Of the 25 orders, 20 are active and 5 wait for a connection.
  EXPECT_EQ(web.GetActiveRequestsCount(), WebUtils::MAX_CONNECTIONS);
  {
    // The temporary scope destroys the `OwnedRoutine`, which stops this fetch while it waits,
    // without a callback.
    const OwnedRoutine owned(web.Fetch({.Url = server.GetAddress(), .OnFetch = result.Receive()}));
  }
  web.CancelAll();
  // Five seconds in which a fetch that survived the cancelling could start or call back.
  for (int i = 0; i < 10; i++) framework.Step(0.5);
  EXPECT_EQ(web.GetActiveRequestsCount(), 0);
  EXPECT_EQ(result.Calls, 0);
}

TEST(WebManager, RejectsAnEmptyAddressAtOnce) {
  TestFramework framework;
  Result result;
  Service::GetWebManager()->Fetch({.Url = "", .OnFetch = result.Receive()});
  // No step comes before this check: an invalid order calls back within `Fetch` itself, so callers
  // must be ready for that.
  EXPECT_EQ(result.Calls, 1);
  EXPECT_EQ(result.Error, "Invalid url");
}

// Runs the same test for both caching managers, which differ in their name and priority.
template <typename Manager>
class CachingManager : public testing::Test {};

using CachingManagers = testing::Types<WWWCachingManager, EngineWebRequestCachingManager>;
TYPED_TEST_SUITE(CachingManager, CachingManagers);

TYPED_TEST(CachingManager, StoresABundleOnceWhileOtherFetchesOfItWait) {
  TestFramework framework;
  BundleWriter writer;
  writer.Add("object", ToBytes("data"));
  const std::string bundle(AsText(writer.Write()));
  std::atomic<bool> may_answer = false;
  TestServer server([&](Connection& connection) {
    while (!may_answer) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    connection.Answer(200, bundle);
  });
  WebManager& web = dynamic_cast<WebManager&>(*Service::GetWebManager());
  TypeParam caching(framework.GetHost().Get());
  // From here on, the web manager asks `caching` whether it is fetching an address before it
  // fetches a bundle from there.
  web.SetWebCachingManager(&caching);
  const auto order = [&](WebAssetType type, int version, Result& result) -> FetchOrder {
    return {.Url = server.GetAddress("/hero"),
            .Type = type,
            .Version = version,
            .OnFetch = result.Receive()};
  };
  Result no_bundle;
  Result no_version;
  // Both orders are refused before any request is made: the caching managers only take bundles,
  // and without a version there is nothing to store them under.
  caching.Fetch(order(WebAssetType::StandaloneText, 1, no_bundle));
  caching.Fetch(order(WebAssetType::Bundle, 0, no_version));
  EXPECT_EQ(no_bundle.Error, "Invalid asset type");
  EXPECT_EQ(no_version.Error, "Version number must be provided");

  Result stored;
  Result opened;
  caching.Fetch(order(WebAssetType::Bundle, 1, stored));
  web.Fetch(order(WebAssetType::Bundle, 1, opened));
  EXPECT_EQ(web.GetActiveRequestsCount(), 0) << "waits for the other download";
  may_answer = true;
  ASSERT_TRUE(framework.StepUntil([&] { return opened.Calls == 1; }));
  EXPECT_EQ(stored.Calls, 1);
  // Index 0 is `std::monostate`: the caching manager stores the bundle but delivers nothing.
  EXPECT_EQ(stored.Asset.index(), 0U);
  EXPECT_EQ(stored.Error, "");
  EXPECT_EQ(std::get<Ref<Bundle>>(opened.Asset)->GetMainName(), "object");
  // One request serves both fetches, since the second one waited and then found the bundle in the
  // cache.
  EXPECT_EQ(server.GetRequestCount(), 1);
  // `caching` is destroyed before the framework, and the web manager doesn't own it, so the
  // pointer must not be left behind.
  web.SetWebCachingManager(nullptr);
  // The fetch that stored the bundle ended without an asset, which is no error here because
  // `ExpectsAsset` is false.
  EXPECT_TRUE(framework.GetErrors().empty());
}

}  // namespace
}  // namespace Pellix
