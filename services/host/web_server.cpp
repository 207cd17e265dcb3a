#include "services/host/web_server.h"

#include <httplib.h>

#include <future>
#include <list>

#include "platform/system/exception.h"

namespace Vantor {

namespace {

/// A connection keeps its thread while it is idle, so a fixed pool would let a few players lock
/// out the rest.
class ThreadPerConnection final : public httplib::TaskQueue {
 public:
  void enqueue(std::function<void()> serve) override {
    const auto has_ended = [](const std::future<void>& connection) {
      return connection.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    };
    connections_.remove_if(has_ended);
    while (connections_.size() >= kMaxConnections) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      connections_.remove_if(has_ended);
    }
    connections_.push_back(std::async(std::launch::async, std::move(serve)));
  }
  void shutdown() override { connections_.clear(); }

 private:
  /// The library cannot wait for sockets whose numbers reach 1024.
  static constexpr size_t kMaxConnections = 900;

  std::list<std::future<void>> connections_;
};

}  // namespace

WebServer::WebServer(std::string host, int port)
    : server_(std::make_unique<httplib::Server>()), host_(std::move(host)), port_(port) {
  // The library's own choice would let two servers share a port.
  const auto listener = std::make_shared<socket_t>();
  server_->set_socket_options([listener](socket_t socket) {
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    *listener = socket;
  });
  server_->new_task_queue = [] { return new ThreadPerConnection(); };
  server_->set_tcp_nodelay(true);
  // Stopping waits for idle connections.
  server_->set_keep_alive_timeout(1);
  server_->set_keep_alive_max_count(1000);
  if (port == 0) port_ = server_->bind_to_any_port(host_);
  if (port == 0 ? port_ < 0 : !server_->bind_to_port(host_, port)) {
    throw Pellix::InvalidOperationException("Cannot listen on port " + std::to_string(port));
  }
  // The library lets five connections wait; the sixth would try again a second later.
  listen(*listener, SOMAXCONN);
}

WebServer::~WebServer() { Stop(); }

void WebServer::Start() {
  thread_ = std::thread([this] { server_->listen_after_bind(); });
}

void WebServer::Stop() {
  if (!thread_.joinable()) return;
  is_stopping_ = true;
  is_stopping_.notify_all();
  while (!server_->is_running()) std::this_thread::yield();
  server_->stop();
  thread_.join();
}

std::string WebServer::GetAddress() const {
  return "http://" + host_ + ":" + std::to_string(port_) + "/";
}

bool WebServer::IsFromThisMachine(const httplib::Request& request) const {
  return request.remote_addr == LOOPBACK || request.remote_addr == host_;
}

}  // namespace Vantor
