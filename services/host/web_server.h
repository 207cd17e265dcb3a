#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "platform/system/subscription.h"

struct MHD_Connection;
struct MHD_Daemon;

namespace Vantor {

/// An HTTP request.
struct HttpRequest {
  /// The path without the query string.
  std::string Path = {};
  /// The Range header, such as "bytes=0-99". Empty if the client requests the whole file.
  std::string Range = {};
  std::string Body = {};
  /// The client's IP address.
  std::string Address = {};
  bool IsFromThisMachine = false;
};

struct HttpReply {
  /// How the response is sent. All values except `Whole` simulate faults. `Slow`: very slowly.
  /// `CutOff`: sends half of it, then disconnects. `Stalled`: sends half of it, then nothing more.
  enum class Course { Whole, Slow, CutOff, Stalled };

  int Status = 200;
  std::string Body = {};
  /// If this path is set, a part of the file is sent instead of `Body`: `Size` bytes, starting at
  /// `Begin`. Ignored if the response simulates a fault.
  std::string File = {};
  uint64_t Begin = 0;
  size_t Size = 0;
  std::vector<std::pair<const char*, std::string>> Headers = {};
  Course HowItGoes = Course::Whole;
};

/// An HTTP server for untrusted clients. It limits requests and connections. If there are too many
/// connections, it closes the longest idle one of the client address with the most connections.
class WebServer {
  struct Exchange;

 public:
  static constexpr const char* LOOPBACK = "127.0.0.1";
  /// The maximum size of a request's body, in bytes. An `Admission` function can allow longer
  /// bodies.
  static constexpr size_t MAX_BODY = 16 << 10;
  /// The maximum size of bodies that an `Admission` function allows, in bytes. The longest bodies
  /// are error reports, which contain two copies of an account.
  static constexpr size_t MAX_LONG_BODY = 4 << 20;

  /// Sends the response, for which the client waits. Can be used at any time and on any thread.
  class Responder {
   public:
    explicit Responder(std::shared_ptr<Exchange> exchange) : exchange_(std::move(exchange)) {}
    /// Call it only once. Does nothing if the connection was closed.
    void operator()(HttpReply reply) const;
    /// Ends `work` when the response was sent or the server has closed the connection, for instance
    /// to make room for others. A client that hangs up while it waits isn't noticed. Only call it
    /// within the handler.
    void Attach(Pellix::Subscription work) const;

   private:
    std::shared_ptr<Exchange> exchange_;
  };
  /// Handles a request. Must not block for long, since few threads handle all requests.
  using Handler = std::function<void(HttpRequest request, Responder respond)>;
  /// Whether a body that starts with `beginning` may be longer than `MAX_BODY`.
  using Admission = std::function<bool(std::string_view beginning)>;

  /// Port 0 chooses a free port. Throws if the port is in use.
  WebServer(std::string host, int port);
  WebServer(const WebServer&) = delete;
  WebServer& operator=(const WebServer&) = delete;
  ~WebServer();

  // `OnGet` and `OnPost` must be called before `Start`.

  /// Handles GET requests for all paths that start with `prefix`.
  void OnGet(std::string prefix, Handler handler);
  void OnPost(std::string path, Handler handler, Admission may_be_long);

  void Start();
  /// Closes all connections. Call this before destroying objects that the handlers use.
  void Stop();

  /// The server's URL; ends with "/".
  std::string GetAddress() const;
  int GetPort() const { return port_; }

 private:
  struct Route {
    std::string Path;
    Handler Handle;
    /// Decides which requests may have a long body; empty for GET requests.
    Admission MayBeLong = {};
  };
  struct Events;

  const Route* FindRoute(std::string_view method, std::string_view path) const;
  void Settle(Exchange& exchange, HttpReply reply);
  /// Updates the number of bytes received for a long body. Returns false if the limit for the
  /// client's address is exceeded.
  bool CountLongBytes(Exchange& exchange, size_t size);
  /// Records that the connection isn't idle, so that `MakeRoom` closes other connections first.
  void MarkActive(MHD_Connection* connection);

  // The following functions must be called while `mutex_` is locked.

  /// Suspends the connection until its response is ready or the server closes it. Returns false if
  /// the server is already closing it.
  bool Suspend(const Exchange& exchange);
  void MakeRoom();

  const std::string host_;
  int listener_;
  const int port_;
  std::vector<Route> routes_;
  MHD_Daemon* daemon_ = nullptr;

  std::mutex mutex_;
  /// How much memory the long requests of each client address use, in bytes. A request is long if
  /// its body exceeds `MAX_BODY`.
  std::map<std::string, size_t> long_bytes_;
  bool is_stopping_ = false;
  struct Line {
    /// The client's IP address.
    std::string Host;
    /// The connection that has been idle for the longest time has the lowest number.
    uint64_t Number;
    /// The request for which the connection is suspended, or null.
    const Exchange* Waiting = nullptr;
  };
  /// The open connections, except for those that the server is closing.
  std::unordered_map<MHD_Connection*, Line> connections_;
  uint64_t last_number_ = 0;
};

}  // namespace Vantor
