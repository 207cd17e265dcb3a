#pragma once

#include <atomic>
#include <functional>
#include <string>
#include <thread>
#include <vector>

namespace Pellix {

/// A web server on the loopback address. The test writes the responses, even invalid ones.
class TestServer {
 public:
  /// One accepted connection, whose request head and body have been read.
  class Connection {
   public:
    Connection(int socket, std::string request) : socket_(socket), request_(std::move(request)) {}

    const std::string& GetRequest() const { return request_; }
    /// False if the client is known to have disconnected.
    bool Send(const std::string& bytes);
    /// Sends a complete response with the right length.
    void Answer(int status, const std::string& body, const std::string& headers = "");
    /// Lets the connection end with a reset, once `serve` returns.
    void Reset();
    /// From now on drops the client's packets without a reply, as after a change of the client's
    /// network.
    void LoseNetwork();

   private:
    int socket_;
    std::string request_;
  };

  /// `serve` runs on a thread for each connection. It should return soon once `IsStopping` is true.
  explicit TestServer(std::function<void(Connection&)> serve);
  ~TestServer();

  std::string GetAddress(const std::string& path = "/") const;
  bool IsStopping() const { return is_stopping_; }
  int GetRequestCount() const { return request_count_; }

 private:
  void Accept();
  void Serve(int socket);

  std::function<void(Connection&)> serve_;
  int listener_;
  int port_ = 0;
  std::atomic<bool> is_stopping_ = false;
  std::atomic<int> request_count_ = 0;
  std::vector<std::thread> connections_;
  std::thread accepting_;
};

}  // namespace Pellix
