/*
 * Tests the web server in this process, and the services as a separate program. Raw sockets send
 * what a proper HTTP client wouldn't, such as endless headers or bodies that stop halfway, while
 * `ServicesClient` and `TestPlayer` check that ordinary requests still work. Other tests start the
 * program a second time, send it signals or take its ports, and then look at its output, exit code
 * and files. Each test has its own temporary folder or picks free ports, so it doesn't depend on
 * services that already run on the machine.
 */
#include "services/host/local_services.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <future>
#include <mutex>
#include <thread>

#include "backend/args/account_args.h"
#include "backend/args/log_args.h"
#include "platform/system/clock.h"
#include "services/host/services_client.h"
#include "testing/test_application.h"
#include "testing/test_player.h"
#include "testing/test_process.h"
#include "testing/test_services.h"

namespace Vantor {
namespace {

/// Runs the services program on free ports. Returns what it prints, and its exit code unless that
/// is 0.
std::string RunServices(const std::string& arguments) {
  // The shell parses `arguments`, so JSON in them needs quotes. Errors go into the same pipe as
  // normal output, so the result contains both.
  FILE* program =
      popen((GetBuildFolder() + "/vantor_services " + arguments + " --port 0 --relay-port 0 2>&1")
                .c_str(),
            "r");
  std::string output;
  // `c` is an int, because a char couldn't tell the byte 0xFF from EOF.
  for (int c = 0; (c = fgetc(program)) != EOF;) output += static_cast<char>(c);
  // `pclose` waits for the program and returns a wait status, not the exit code. Exit code 1
  // arrives as 256, from which `WEXITSTATUS` gets 1 again.
  if (const int status = pclose(program); status != 0) {
    output += Format("exit {0}\n", WEXITSTATUS(status));
  }
  return output;
}

/// Opens a connection from the IP address `sender`, and sends `text`.
int Connect(const std::string& address, const std::string& text,
            const char* sender = WebServer::LOOPBACK) {
  sockaddr_in own{};
  own.sin_family = AF_INET;
  own.sin_addr.s_addr = inet_addr(sender);
  sockaddr_in peer{};
  peer.sin_family = AF_INET;
  peer.sin_port = htons(std::stoi(address.substr(address.rfind(':') + 1)));
  peer.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  const int connection = socket(AF_INET, SOCK_STREAM, 0);
  // Without this, each connection would need a port that no other socket of the sender uses.
  const int yes = 1;
  setsockopt(connection, IPPROTO_IP, IP_BIND_ADDRESS_NO_PORT, &yes, sizeof yes);
  EXPECT_EQ(bind(connection, reinterpret_cast<const sockaddr*>(&own), sizeof own), 0);
  EXPECT_EQ(connect(connection, reinterpret_cast<const sockaddr*>(&peer), sizeof peer), 0);
  EXPECT_EQ(write(connection, text.data(), text.size()), std::ssize(text));
  return connection;
}

/// Sends `head`, then repeats `text` until the server disconnects or 64 MB were sent. Returns the
/// number of bytes that were sent after `head`.
size_t SendWithoutEnd(const std::string& address, const std::string& head, std::string text) {
  constexpr size_t kEnough = 64 << 20;
  const int connection = Connect(address, head);
  while (text.size() < 50'000) text += text;
  // Doubling repeats `text` only as a whole, so header lines stay intact. The 6 bytes of "A:
  // b\r\n" grow to 49,152, which is still too short, and then to 98,304.
  size_t sent = 0;
  // Without `MSG_NOSIGNAL`, writing after the server has disconnected would raise SIGPIPE and end
  // the test program.
  while (sent < kEnough && send(connection, text.data(), text.size(), MSG_NOSIGNAL) > 0) {
    sent += text.size();
  }
  close(connection);
  return sent;
}

/// Waits until `is_so` returns true. Returns false if that takes too long.
bool Await(const std::function<bool()>& is_so) {
  // `is_so` is called about once per millisecond on this thread. It must take any lock that it
  // needs by itself.
  const Stopwatch stopwatch;
  while (!is_so()) {
    if (stopwatch.GetMilliseconds() > 10'000) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return true;
}

// One address opens three times as many connections as the server allows, between two connections
// from another address. The server must make room by closing connections of the greedy address,
// and both others must still get their responses.
TEST(WebServer, ClosesWaitingConnectionsOfTheAddressWithTheMost) {
  constexpr int kMaxConnections = 500;
  // Guards the two lists and `ended`, which the handler changes on the server's threads.
  std::mutex mutex;
  std::vector<WebServer::Responder> players;
  std::vector<WebServer::Responder> attackers;
  std::ptrdiff_t ended = 0;
  const auto have_come = [&](const auto& senders, int count) {
    const std::lock_guard lock(mutex);
    return std::ssize(senders) >= count;
  };
  // Declared after the variables that its handler refers to, so that it is destroyed before them.
  WebServer server(WebServer::LOOPBACK, 0);
  server.OnGet("/", [&](const HttpRequest& request, const WebServer::Responder& respond) {
    // Counts requests that the server has dropped: the attached function runs when a request ends.
    respond.Attach(Pellix::Subscription([&] {
      const std::lock_guard lock(mutex);
      ended++;
    }));
    {
      // The lock must end with this block. `have_come` locks the same mutex, so waiting for it
      // below while holding the lock would be a deadlock.
      const std::lock_guard lock(mutex);
      (request.Address == WebServer::LOOPBACK ? players : attackers).push_back(respond);
    }
    // The server closes this connection while its request is still being handled.
    if (request.Path == "/slow") Await([&] { return have_come(attackers, kMaxConnections + 50); });
  });
  server.Start();
  const auto request = [&](const std::string& path, const char* sender) {
    return Connect(server.GetAddress(), "GET " + path + " HTTP/1.1\r\nHost: here\r\n\r\n", sender);
  };

  const int early = request("/", WebServer::LOOPBACK);
  // Makes sure that this request is already waiting when the flood begins.
  ASSERT_TRUE(Await([&] { return have_come(players, 1); }));
  for (int i = 0; i < 3 * kMaxConnections; i++) {
    // The first request stays in its handler until 550 have come, more than the limit, so the
    // server has to close connections while a handler is still busy.
    close(request(i == 0 ? "/slow" : "/", "127.0.0.2"));
  }
  const int late = request("/", WebServer::LOOPBACK);
  ASSERT_TRUE(Await([&] { return have_come(players, 2); }));
  // Of the 500 allowed connections, the two players hold 2, which leaves 498 for the other
  // address. If all of its 1,500 requests reached the handler, 1,002 have ended.
  EXPECT_TRUE(Await([&] {
    const std::lock_guard lock(mutex);
    return std::ssize(attackers) - ended == kMaxConnections - std::ssize(players);
  }));
  for (const auto& respond : players) respond({.Status = 204});
  for (const int connection : {early, late}) {
    // Has exactly the length of "HTTP/1.1 204". `MSG_WAITALL` waits for all 12 bytes, even if they
    // arrive in pieces.
    std::string status(12, ' ');
    EXPECT_EQ(recv(connection, status.data(), status.size(), MSG_WAITALL), std::ssize(status));
    EXPECT_EQ(status, "HTTP/1.1 204");
    close(connection);
  }
}

TEST(LocalServices, KeepWorkingDespiteMalformedRequests) {
  const TemporaryFolder folder;
  TestServices services(folder.GetPath());
  const std::string& address = services.GetAddress();
  ServicesClient client(address);
  // An empty body, an empty batch, JSON that breaks off after `{"commands":[{`, and a body without
  // "batch=".
  for (const char* body : {"", "batch=", "batch=%7B%22commands%22%3A%5B%7B", "{}"}) {
    EXPECT_EQ(client.Post(body).HttpStatus, 400) << body;
  }
  EXPECT_EQ(client.Get("content/version").HttpStatus, 200);
  // This tests the server only because the client sends ".." unchanged, see `CURLOPT_PATH_AS_IS`
  // in `ServicesClient`.
  EXPECT_EQ(client.Get("content/../secrets").HttpStatus, 404);

  // Bytes count as sent once they are in a socket buffer, so some go out even after the server
  // stops reading. Fewer than 16 MB, out of the 64 MB that would be sent, shows that the server
  // disconnected.
  constexpr size_t kMostInBuffers = 16 << 20;
  const std::string post = "POST /commands HTTP/1.1\r\n";
  // The three cases never finish the request line, the headers, and the size of the first chunk.
  EXPECT_LT(SendWithoutEnd(address, "GET /", "a"), kMostInBuffers);
  EXPECT_LT(SendWithoutEnd(address, "GET / HTTP/1.1\r\n", "A: b\r\n"), kMostInBuffers);
  EXPECT_LT(SendWithoutEnd(address, post + "Transfer-Encoding: chunked\r\n\r\n", "1"),
            kMostInBuffers);
  // The body is 8 bytes longer than `MAX_BODY`. Status 0 means that the client got no complete
  // response.
  EXPECT_EQ(client.Post("batch={}" + std::string(WebServer::MAX_BODY, ' ')).HttpStatus, 0);

  // Opens more connections than the server allows. The server must still accept new ones.
  std::vector<int> stalled;
  for (int i = 0; i < 700; i++) {
    // Announces 99 bytes but sends only the 6 of "batch=", so the server keeps waiting for the
    // rest.
    stalled.push_back(Connect(address, post + "Content-Length: 99\r\n\r\nbatch="));
  }
  // Covers both the player's requests and the shutdown, so neither may wait long for the stalled
  // connections.
  const Stopwatch stopwatch;
  TestPlayer player([&](const std::string& body) { return client.Post(body).Body; });
  TarvoShared::LogArgs long_line;
  long_line.Message = std::string(100'000, '{');
  EXPECT_EQ(player.Send("player.log", std::move(long_line)).Status, 0);

  // The services must also end quickly while these connections are open.
  const std::vector<pid_t> processes = FindProcesses({"vantor_services", folder.GetPath()});
  ASSERT_EQ(processes.size(), 1U);
  kill(processes[0], SIGTERM);
  while (services.IsRunning()) std::this_thread::yield();
  EXPECT_LT(stopwatch.GetMilliseconds(), 15'000);
  for (const int connection : stalled) close(connection);
}

TEST(LocalServices, StalledLongRequestsDontBlockOthers) {
  const TemporaryFolder folder;
  const TestServices services(folder.GetPath());
  ServicesClient client(services.GetAddress());
  TestPlayer player([&](const std::string& body) { return client.Post(body).Body; });
  std::vector<int> stalled;
  for (int i = 0; i < 20; i++) {
    // The known key at the beginning entitles these requests to a long body. They send more than
    // `MAX_BODY` and then stall, which makes them pass the point where the server has to decide
    // about the length.
    stalled.push_back(
        Connect(services.GetAddress(),
                Format("POST /commands HTTP/1.1\r\nHost: here\r\nContent-Length: {0}\r\n\r\n"
                       "batch={{\"authKey\":\"{1}\"{2}",
                       WebServer::MAX_LONG_BODY, *player.AuthKey,
                       std::string(2 * WebServer::MAX_BODY, ' '))));
  }
  for (int i = 0; i < 20; i++) {
    TarvoShared::LogArgs long_line;
    long_line.Message = std::string(100'000, '{');
    // Each of these requests must be answered while all 20 stalled ones are still open.
    EXPECT_EQ(player.Send("player.log", std::move(long_line)).Status, 0);
  }
  for (const int connection : stalled) close(connection);
}

TEST(LocalServices, RefuseUnexpectedRequestBodies) {
  const TemporaryFolder folder;
  const TestServices services(folder.GetPath());
  const std::pair<std::string, std::string> cases[] = {
      {"POST /content/version HTTP/1.1\r\nTransfer-Encoding: chunked", "404"},
      {"PUT /commands HTTP/1.1\r\nContent-Length: 9", "404"},
      {"GET /content/version HTTP/1.1\r\nContent-Length: 9", "413"},
      {"POST /commands HTTP/1.1\r\nContent-Length: 99999999", "413"},
      {"POST /commands HTTP/1.1\r\nTransfer-Encoding: chunked", "415"},
      {"POST /commands HTTP/1.1\r\nContent-Length: 9\r\nContent-Encoding: gzip", "415"}};
  for (const auto& [head, expected] : cases) {
    // Sends only the head, never the announced body. The server must therefore refuse from the
    // head alone, or `recv` would keep waiting.
    const int connection = Connect(services.GetAddress(), head + "\r\nHost: here\r\n\r\n");
    std::string status(12, ' ');
    EXPECT_EQ(recv(connection, status.data(), status.size(), MSG_WAITALL), std::ssize(status));
    EXPECT_EQ(status, "HTTP/1.1 " + expected) << head;
    close(connection);
  }
}

TEST(LocalServices, ASecondStartInTheSameFolderUsesTheRunningServices) {
  const TemporaryFolder folder;
  const TestServices services(folder.GetPath());
  // The second program prints the director's URL of the running services and exits with 0,
  // otherwise an "exit" line would follow.
  EXPECT_EQ(RunServices(folder.GetPath()),
            services.GetAddress() + LocalServices::DIRECTOR_PATH + "\n");
  EXPECT_TRUE(RunServices(folder.GetPath() + " --listen 127.0.0.2").ends_with("exit 1\n"))
      << "they listen elsewhere";
  EXPECT_EQ(RunServices(folder.GetPath() + R"( --send local.grow '{"level":7}')"), "{}\n");
  ServicesClient client(services.GetAddress());
  const TestPlayer player([&](const std::string& body) { return client.Post(body).Body; });
  // Shows that the command above reached the services that were already running.
  EXPECT_EQ(player.Model->GetAccountLevel(), 7);

  const std::pair<const char*, const char*> slips[] = {
      {R"(local.grow '{"levle":7}')", R"(There is no "levle")"},
      {R"(local.fail '{"action":"player.lgin"}')",
       "A fault needs a command that there is, and a kind"},
      {R"(local.grow '{"items":{"shard_rok":7}}')", R"(There is no item "shard_rok")"}};
  // Misspelt names must be reported with exit code 1, not silently ignored.
  for (const auto& [command, reason] : slips) {
    EXPECT_EQ(RunServices(Format("{0} --send {1}", folder.GetPath(), command)),
              Format("{0}\nexit 1\n", reason));
  }
}

TEST(LocalServices, EndWhenNoProgramUsesThemAnymore) {
  const TemporaryFolder path;
  const ServicesFolder folder(path.GetPath());
  std::optional<FileLock> use(folder.GetUsersLock());
  // Must be held before the program starts, because "--while-used" ends the services when nobody
  // holds this lock.
  use->LockShared();
  // `RunServices` returns only after the program has ended, so it needs a thread of its own here.
  auto program =
      std::async(std::launch::async, [&] { return RunServices(path.GetPath() + " --while-used"); });
  while (!Files::Exists(folder.GetAddress())) {
    // The wait of 1 ms also serves as the pause between two looks at the file. If the program ends
    // early, the test fails and shows its output.
    ASSERT_EQ(program.wait_for(std::chrono::milliseconds(1)), std::future_status::timeout)
        << program.get();
  }
  ServicesClient client(std::string(AsText(Files::ReadAll(folder.GetAddress()))));
  EXPECT_EQ(client.Get(LocalServices::DIRECTOR_PATH).HttpStatus, 200);
  // Doesn't use `TestServices`, because that class treats an unknown command as a failure.
  EXPECT_EQ(RunServices(path.GetPath() + " --send local.grwo '{}'"),
            "There is no such command\nexit 1\n");
  // Gives up the only use of the services. The next line then waits until the program has really
  // ended.
  use.reset();
  program.get();
}

TEST(LocalServices, EndCleanlyOnEachTerminationSignal) {
  const TemporaryFolder folder;
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
    TestServices services(folder.GetPath());
    kill(FindProcesses({"vantor_services", folder.GetPath()}).at(0), signal);
    while (services.IsRunning()) std::this_thread::yield();
    // SQLite deletes its "-wal" file when the last connection to the database closes properly. A
    // remaining file would mean that the program ended without closing it.
    EXPECT_FALSE(Files::Exists(ServicesFolder(folder.GetPath()).GetDatabase() + "-wal")) << signal;
  }
}

TEST(LocalServices, KeepWorkingWhenNobodyReadsTheirOutput) {
  const TemporaryFolder folder;
  int output[2];
  // `O_CLOEXEC` keeps the started program from inheriting the reading end, which would leave the
  // pipe with a reader. The copy that `dup2` makes for the error output is inherited nevertheless.
  ASSERT_EQ(pipe2(output, O_CLOEXEC), 0);
  const int own_errors = dup(STDERR_FILENO);
  dup2(output[1], STDERR_FILENO);
  const TestServices services(folder.GetPath());
  dup2(own_errors, STDERR_FILENO);
  // From here on the pipe has no reader, so whatever the services write to their error output
  // fails.
  for (const int file : {output[0], output[1], own_errors}) close(file);

  ServicesClient client(services.GetAddress());
  TestPlayer player([&](const std::string& body) { return client.Post(body).Body; });
  // Sends two commands, because the first may run on a thread of the web server, where broken pipes
  // do no harm. The second runs on the queue's thread.
  TarvoShared::SeenArgs bad;
  bad.Seeable = std::string(200, 'x');
  const auto log = player.Make("player.log", TarvoShared::LogArgs());
  EXPECT_EQ(player.Send({log, player.Make("player.markSeen", std::move(bad))}).size(), 2U);
  // The refusal must still reach the log file, although the error output is broken.
  EXPECT_NE(services.GetLog().find("REFUSED"), std::string::npos);
}

TEST(LocalServices, EndWithAnErrorWhenTheirPortIsTaken) {
  const TemporaryFolder folder;
  // Uses another folder, because a second start in the same one would find the running services
  // instead of trying the port.
  const TestServices others(folder.GetPath() + "/others");
  const std::string& address = others.GetAddress();
  const std::string port =
      address.substr(address.rfind(':') + 1, address.size() - address.rfind(':') - 2);
  const std::string program = GetBuildFolder() + "/vantor_services " + folder.GetPath();
  // The taken port is appended to each option, so it is tried once for the relay and once for the
  // web server.
  for (const std::string option : {"--port 0 --relay-port ", "--relay-port 0 --port "}) {
    EXPECT_EQ(WEXITSTATUS(std::system((program + " " + option + port).c_str())), 1) << option;
  }
}

}  // namespace
}  // namespace Vantor
