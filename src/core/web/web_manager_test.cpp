#include "core/web/web_manager.h"

#include <gtest/gtest.h>

#include "core/host/service.h"
#include "testing/test_framework.h"
#include "testing/test_server.h"

namespace Pellix {
namespace {

using Connection = TestServer::Connection;

struct Result {
  int Calls = 0;
  WebAsset Asset;
  std::string Error;

  OnFetchDelegate Receive() {
    return [this](WebAsset asset, const std::string& error) {
      Calls++;
      Asset = std::move(asset);
      Error = error;
    };
  }
};

TEST(WebManager, DeliversTextsAndBytes) {
  TestFramework framework;
  TestServer server([](Connection& connection) { connection.Answer(200, "body"); });
  Result text;
  Result bytes;
  IWebManager& web = *Service::GetWebManager();
  web.Fetch({.Url = server.GetAddress(),
             .Type = WebAssetType::StandaloneText,
             .OnFetch = text.Receive()});
  web.Fetch({.Url = server.GetAddress(), .OnFetch = bytes.Receive()});
  EXPECT_TRUE(web.IsFetching(server.GetAddress()));
  EXPECT_EQ(web.GetActiveRequestsCount(), 2);
  ASSERT_TRUE(framework.StepUntil([&] { return text.Calls + bytes.Calls == 2; }));
  EXPECT_EQ(std::get<std::string>(text.Asset), "body");
  EXPECT_EQ(std::get<Bytes>(bytes.Asset), ToBytes("body"));
  EXPECT_EQ(text.Error + bytes.Error, "");
  EXPECT_FALSE(web.IsFetching(server.GetAddress()));
}

TEST(WebManager, TriesThreeTimesAndNeverLogsTheQuery) {
  TestFramework framework;
  TestServer server([](Connection& connection) { connection.Answer(404, ""); });
  Result result;
  Service::GetWebManager()->Fetch(
      {.Url = server.GetAddress("/a?access_token=secret"), .OnFetch = result.Receive()});
  ASSERT_TRUE(framework.StepUntil([&] { return server.GetRequestCount() == 1; }));
  framework.StepUntil([&] { return !Service::GetWebManager()->GetActiveRequestsCount(); });
  framework.Step(0.4);
  EXPECT_EQ(Service::GetWebManager()->GetActiveRequestsCount(), 0);
  framework.Step(0.2);
  EXPECT_EQ(Service::GetWebManager()->GetActiveRequestsCount(), 1) << "again after half a second";
  ASSERT_TRUE(framework.StepUntil([&] {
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

TEST(WebManager, LimitsConnectionsAndCancelsTheWaitingToo) {
  TestFramework framework;
  TestServer* running = nullptr;
  TestServer server([&](Connection&) {
    while (!running->IsStopping()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  });
  running = &server;
  Result result;
  IWebManager& web = *Service::GetWebManager();
  for (int i = 0; i < 25; i++) {
    web.Fetch({.Url = server.GetAddress(), .OnFetch = result.Receive()});
  }
  EXPECT_EQ(web.GetActiveRequestsCount(), WebUtils::MAX_CONNECTIONS);
  const OwnedRoutine* owned =
      new OwnedRoutine(web.Fetch({.Url = server.GetAddress(), .OnFetch = result.Receive()}));
  delete owned;
  web.CancelAll();
  for (int i = 0; i < 10; i++) framework.Step(0.5);
  EXPECT_EQ(web.GetActiveRequestsCount(), 0);
  EXPECT_EQ(result.Calls, 0);
}

TEST(WebManager, RefusesEmptyAddressesAtOnce) {
  TestFramework framework;
  Result result;
  Service::GetWebManager()->Fetch({.Url = "", .OnFetch = result.Receive()});
  EXPECT_EQ(result.Calls, 1);
  EXPECT_EQ(result.Error, "Invalid url");
}

}  // namespace
}  // namespace Pellix
