#pragma once

#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct MHD_Connection;
struct MHD_Daemon;

namespace Vantor {

/// A client's request.
struct HttpRequest {
  /// Without the query.
  std::string Path = {};
  /// The requested part of a file, as "bytes=0-99"; empty for all of it.
  std::string Range = {};
  std::string Body = {};
  /// The client's address.
  std::string Address = {};
  bool IsFromThisMachine = false;
};

struct HttpReply {
  /// A test may want a reply that trickles, or of which half arrives: then the connection ends, or
  /// stays silent.
  enum class Course { Whole, Slow, CutOff, Stalled };

  int Status = 200;
  std::string Body = {};
  /// Sent in the place of the body: `Size` bytes from `Begin` on.
  std::string File = {};
  uint64_t Begin = 0;
  size_t Size = 0;
  std::vector<std::pair<const char*, std::string>> Headers = {};
  Course HowItGoes = Course::Whole;
};

/// An HTTP server on one port for untrusted clients: the size and duration of requests and the
/// number of connections are limited. When all connections are taken, a new one replaces the
/// longest idle one of the address that has the most.
class WebServer {
 public:
  static constexpr const char* LOOPBACK = "127.0.0.1";
  /// The largest body that any client may send. The head of a request may be twice as long.
  static constexpr size_t MAX_BODY = 16 << 10;
  /// The largest body of clients that the route admits. The report of a drifted account contains it
  /// twice.
  static constexpr size_t MAX_LONG_BODY = 4 << 20;

  /// To be called once, at any time and from any thread. Ignored after `Stop`.
  using Responder = std::function<void(HttpReply)>;
  /// Called on one of a few threads, so it must not block.
  using Handler = std::function<void(HttpRequest request, Responder respond)>;
  /// Whether a body that begins like this may be a long one.
  using Admission = std::function<bool(std::string_view beginning)>;

  /// Port 0 takes a free one. Throws if the port is taken.
  WebServer(std::string host, int port);
  WebServer(const WebServer&) = delete;
  WebServer& operator=(const WebServer&) = delete;
  ~WebServer();

  // Before `Start`.

  /// For all paths that begin like this.
  void OnGet(std::string prefix, Handler handler);
  void OnPost(std::string path, Handler handler, Admission may_be_long);

  void Start();
  /// Ends all connections. To be called before anything is destroyed that handlers use.
  void Stop();

  /// With a final "/".
  std::string GetAddress() const;
  int GetPort() const { return port_; }

 private:
  struct Route {
    std::string Path;
    Handler Handle;
    /// None for what is read.
    Admission MayBeLong = {};
  };
  struct Exchange;
  struct Events;

  const Route* FindRoute(std::string_view method, std::string_view path) const;
  void Settle(const std::shared_ptr<Exchange>& exchange, HttpReply reply);
  /// Counts received bytes of a long body. False if they are too many, together with all others of
  /// that address.
  bool CountLongBytes(Exchange& exchange, size_t size);
  /// Marks the connection as active.
  void Hear(MHD_Connection* connection);

  // With the lock.

  /// Suspends it until `Settle` or `Stop`. False if the server is stopping.
  bool Suspend(const std::shared_ptr<Exchange>& exchange);
  void MakeRoom();
  void Remember(MHD_Connection* connection);
  /// False if it has had to make room.
  bool Forget(MHD_Connection* connection);

  const std::string host_;
  int listener_;
  const int port_;
  std::vector<Route> routes_;
  MHD_Daemon* daemon_ = nullptr;

  std::mutex mutex_;
  /// By address.
  std::map<std::string, size_t> long_bytes_;
  bool is_stopping_ = false;
  /// Those that wait for their answers.
  std::set<std::shared_ptr<Exchange>> waiting_;
  /// By address, the longest idle connection first.
  std::map<std::string, std::list<MHD_Connection*>, std::less<>> connections_;
  int connection_count_ = 0;
};

}  // namespace Vantor
