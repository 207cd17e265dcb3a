#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <thread>

namespace httplib {
struct Request;
class Server;
}  // namespace httplib

namespace Vantor {

/// Answers on one port, with a thread for each connection.
class WebServer {
 public:
  static constexpr const char* LOOPBACK = "127.0.0.1";

  /// Port 0 takes a free one. Throws if the port is taken.
  WebServer(std::string host, int port);
  WebServer(const WebServer&) = delete;
  WebServer& operator=(const WebServer&) = delete;
  ~WebServer();

  /// To be filled before `Start`.
  httplib::Server& GetRoutes() { return *server_; }
  void Start();
  /// Returns when all answers have ended. Call it before what they use goes.
  void Stop();

  /// With a final "/".
  std::string GetAddress() const;
  int GetPort() const { return port_; }
  bool IsFromThisMachine(const httplib::Request& request) const;
  /// For an answer that hangs on purpose: returns when the server stops.
  void AwaitStop() const { is_stopping_.wait(false); }

 private:
  const std::unique_ptr<httplib::Server> server_;
  const std::string host_;
  int port_;
  std::atomic<bool> is_stopping_ = false;
  std::thread thread_;
};

}  // namespace Vantor
