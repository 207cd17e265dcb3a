#include "platform/web/web_request.h"

#include <gtest/gtest.h>

#include "platform/system/exception.h"
#include "platform/system/files.h"
#include "platform/text/format.h"
#include "platform/web/web_address.h"
#include "testing/test_application.h"
#include "testing/test_server.h"

namespace Pellix {
namespace {

using Connection = TestServer::Connection;
using Method = WebRequest::Method;

/// Sends the request and steps frames until it is done, which must not be inside `Send`.
void Finish(TestApplication& application, WebRequest& request) {
  request.Send();
  EXPECT_FALSE(request.IsDone()) << "never inside the call";
  ASSERT_TRUE(application.StepUntil([&] { return request.IsDone(); }));
}

TEST(WebRequest, ReportsEveryKindOfFailure) {
  struct Case {
    const char* name;
    std::function<void(Connection&)> serve;
    const char* error;  // How the error begins; empty for success.
    int64_t status;
    const char* body;
  };
  const Case cases[] = {
      {"text", [](Connection& c) { c.Answer(200, "\xEF\xBB\xBFhello"); }, "", 200, "hello"},
      {"empty body", [](Connection& c) { c.Answer(200, ""); }, "", 200, ""},
      {"not found", [](Connection& c) { c.Answer(404, "gone"); }, "Bad response code: 404", 404,
       "gone"},
      {"too short", [](Connection& c) { c.Send("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nab"); },
       "transfer closed", 200, "ab"},
      {"reset", [](Connection& c) { c.Reset(); }, "Recv failure", 0, ""},
      {"not HTTP", [](Connection& c) { c.Send("\x01\x02\x03 nonsense\r\n\r\n"); },
       "Received HTTP/0.9", 0, ""},
      {"redirect without end", [](Connection& c) { c.Answer(302, "", "Location: /again\r\n"); },
       "Redirected too often", 302, ""},
      {"redirect to a file",
       [](Connection& c) { c.Answer(302, "", "Location: file:///etc/passwd\r\n"); },
       "Redirected to another host", 302, ""},
      {"redirect to another host",
       [](Connection& c) { c.Answer(307, "", "Location: http://127.0.0.2:1/\r\n"); },
       "Redirected to another host: http://127.0.0.2:1/", 307, ""},
      {"redirect within the host",
       [](Connection& c) {
         const bool is_first = c.GetRequest().starts_with("GET / ");
         c.Answer(is_first ? 301 : 200, is_first ? "moved" : "here", "Location: /there\r\n");
       },
       "", 200, "here"},
      {"more than it may be", [](Connection& c) { c.Answer(200, std::string(1001, 'x')); },
       "The answer is too large", 200, ""},
  };
  TestApplication application;
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    TestServer server(c.serve);
    WebRequest request(Method::Get, server.GetAddress());
    request.SetMaxBytes(1000);
    Finish(application, request);
    EXPECT_EQ(request.GetError().substr(0, std::string(c.error).size()), c.error);
    EXPECT_EQ(request.GetError().empty(), std::string(c.error).empty());
    EXPECT_EQ(request.GetStatusCode(), c.status);
    EXPECT_EQ(request.GetText(), c.body);
  }
}

TEST(WebRequest, IgnoresTheProxyForLocalServices) {
  TestApplication application;
  TestServer server([](Connection& connection) { connection.Answer(200, "here"); });
  setenv("http_proxy", "http://127.0.0.1:1", true);
  WebRequest request(Method::Get, server.GetAddress());
  Finish(application, request);
  unsetenv("http_proxy");
  EXPECT_EQ(request.GetText(), "here") << request.GetError();
}

TEST(WebAddress, RecognizesLocalAndPrivateHosts) {
  for (const auto& [host, is_near] : {std::pair("localhost", true),
                                      {"127.1.2.3", true},
                                      {"10.0.0.7", true},
                                      {"172.31.0.7", true},
                                      {"172.32.0.7", false},
                                      {"192.168.1.7", true},
                                      {"192.0.2.1", false},
                                      {"100.64.0.7", true},
                                      {"pier", false}}) {
    EXPECT_EQ(WebAddress::IsNear(Format("http://{0}:1080/", host)), is_near) << host;
  }
}

TEST(WebRequest, ReconnectsIfTheKeptConnectionHasLostItsNetwork) {
  TestApplication application;
  TestServer* running = nullptr;
  TestServer server([&](Connection& connection) {
    if (running->GetRequestCount() > 1) return connection.Answer(200, "again");
    connection.LoseNetwork();
    connection.Send("HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nonce");
    while (!running->IsStopping()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  });
  running = &server;
  for (const char* answer : {"once", "again"}) {
    WebRequest request(Method::Post, server.GetAddress());
    request.SetBody(ToBytes("hello"));
    request.SetTimeout(20);
    Finish(application, request);
    EXPECT_EQ(request.GetText(), answer) << request.GetError();
  }
}

TEST(WebRequest, FailsSoonIfTheNetworkIsLostDuringTheResponse) {
  TestApplication application;
  TestServer* running = nullptr;
  TestServer server([&](Connection& connection) {
    connection.Send("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf");
    // Lets the client acknowledge the sent bytes, which the server would otherwise keep resending.
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    connection.LoseNetwork();
    while (!running->IsStopping()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  });
  running = &server;
  WebRequest request(Method::Get, server.GetAddress());
  request.SetTimeout(30);
  Finish(application, request);
  EXPECT_EQ(request.GetError(), "Recv failure: Connection timed out");
}

TEST(WebRequest, TimesOutIfTheServerNeverAnswersOrNeverStopsSending) {
  TestApplication application;
  TestServer* running = nullptr;
  TestServer server([&](Connection& connection) {
    const bool is_endless = connection.GetRequest().starts_with("GET /endless");
    if (is_endless) connection.Send("HTTP/1.1 200 OK\r\n\r\n");
    while (!running->IsStopping() && (!is_endless || connection.Send(std::string(1000, 'x')))) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  });
  running = &server;
  for (const char* path : {"/hangs", "/endless"}) {
    WebRequest request(Method::Get, server.GetAddress(path));
    request.SetTimeout(0.2F);
    Finish(application, request);
    EXPECT_NE(request.GetError().find("timed out"), std::string::npos) << request.GetError();
  }
}

TEST(WebRequest, ALowPriorityRequestWaitsForOtherRequests) {
  TestApplication application;
  std::atomic<bool> has_urgent_begun = false;
  std::atomic<bool> may_urgent_end = false;
  const auto await = [](const std::atomic<bool>& flag) {
    while (!flag) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  };
  TestServer server([&](Connection& connection) {
    if (connection.GetRequest().starts_with("GET /urgent")) {
      has_urgent_begun = true;
      await(may_urgent_end);
      return connection.Answer(200, "now");
    }
    connection.Send("HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nat");
    await(has_urgent_begun);
    connection.Send("any");
  });
  WebRequest patient(Method::Get, server.GetAddress("/patient"));
  patient.SetLowPriority();
  patient.Send();
  ASSERT_TRUE(application.StepUntil([&] { return patient.GetProgress() > 0; }));
  WebRequest urgent(Method::Get, server.GetAddress("/urgent"));
  urgent.Send();
  int frames = 0;
  ASSERT_TRUE(application.StepUntil([&] { return has_urgent_begun && ++frames == 50; }));
  EXPECT_FALSE(patient.IsDone());
  may_urgent_end = true;
  ASSERT_TRUE(application.StepUntil([&] { return urgent.IsDone() && patient.IsDone(); }));
  EXPECT_EQ(patient.GetText(), "atany");
}

TEST(WebRequest, EndsWhenCancelledOrDestroyed) {
  TestApplication application;
  std::atomic<bool> may_answer = false;
  TestServer server([&](Connection& connection) {
    while (!may_answer) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    connection.Answer(200, "late");
  });
  WebRequest cancelled(Method::Get, server.GetAddress());
  const Operation first = cancelled.Send();
  auto destroyed = std::make_unique<WebRequest>(Method::Get, server.GetAddress());
  const Operation second = destroyed->Send();
  ASSERT_TRUE(application.StepUntil([&] { return server.GetRequestCount() == 2; }));
  cancelled.Cancel();
  destroyed.reset();
  EXPECT_TRUE(first.HasFailed());
  EXPECT_TRUE(second.HasFailed());
  may_answer = true;
  for (int i = 0; i < 20; i++) application.Step(0.01);
  EXPECT_EQ(cancelled.GetText(), "");
}

TEST(WebRequest, SendsFormsAndHeadersAsGiven) {
  TestApplication application;
  TestServer server(
      [](Connection& connection) { connection.Answer(200, connection.GetRequest()); });
  WebRequest request(Method::Post, server.GetAddress());
  request.SetForm({{"b", "1 & 2"}, {"a", "ü+"}});
  request.SetHeader("X-Empty", "");
  request.SetHeader("X-Token", "abc");
  EXPECT_THROW(request.SetHeader("X-Bad", "a\r\nX-Admin: yes"), ArgumentException);
  Finish(application, request);
  const std::string sent(request.GetText());
  EXPECT_TRUE(sent.ends_with("\r\n\r\nb=1+%26+2&a=%C3%BC%2B")) << sent;
  EXPECT_NE(sent.find("Content-Type: application/x-www-form-urlencoded\r\n"), std::string::npos);
  EXPECT_NE(sent.find("X-Empty:\r\nX-Token: abc\r\n"), std::string::npos);
}

TEST(WebRequest, ReadsLocalFiles) {
  TestApplication application;
  const TemporaryFolder folder;
  const std::string path = folder.GetPath() + "/file";
  Files::WriteAll(path, AsBytes("content"));
  WebRequest present(Method::Get, path);
  Finish(application, present);
  EXPECT_EQ(present.GetText(), "content");
  EXPECT_EQ(present.GetStatusCode(), 200);
  WebRequest missing(Method::Get, path + "?");
  Finish(application, missing);
  EXPECT_NE(missing.GetError(), "");
}

}  // namespace
}  // namespace Pellix
