/*
 * Runs a small HTTP server on the loopback interface for tests. One thread polls the listening
 * socket and starts another for each connection, which reads one request, counts it, passes it to
 * the test's callback and closes the socket. The callback writes its response as raw bytes, so
 * nothing corrects what it sends. Destruction stops the accepting thread first and then waits for
 * the connection threads, so a callback that doesn't return blocks it.
 */
#include "testing/test_server.h"

#include <linux/filter.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdlib>
#include <stdexcept>

namespace Pellix {

bool TestServer::Connection::Send(const std::string& bytes) {
  return send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL) >= 0;
}

void TestServer::Connection::Answer(int status, const std::string& body,
                                    const std::string& headers) {
  Send("HTTP/1.1 " + std::to_string(status) + " Status\r\nContent-Length: " +
       std::to_string(body.size()) + "\r\nConnection: close\r\n" + headers + "\r\n" + body);
}

void TestServer::Connection::Reset() {
  // With lingering on and a timeout of 0, the `close` in `Serve` discards unsent data and sends a
  // reset instead of an orderly end.
  const linger at_once{1, 0};
  setsockopt(socket_, SOL_SOCKET, SO_LINGER, &at_once, sizeof at_once);
}

void TestServer::Connection::LoseNetwork() {
  // The filter's only instruction returns 0, the number of bytes to keep of a packet, so the
  // kernel discards each one before TCP can acknowledge it.
  sock_filter drop_all = BPF_STMT(BPF_RET | BPF_K, 0);
  const sock_fprog program{1, &drop_all};
  setsockopt(socket_, SOL_SOCKET, SO_ATTACH_FILTER, &program, sizeof program);
}

TestServer::TestServer(std::function<void(Connection&)> serve)
    : serve_(std::move(serve)), listener_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  // The port stays 0, so the kernel chooses a free one, which `getsockname` then writes into
  // `address`.
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  if (bind(listener_, reinterpret_cast<sockaddr*>(&address), size) != 0 ||
      listen(listener_, 64) != 0 ||
      getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
    throw std::runtime_error("Cannot open a test server");
  }
  port_ = ntohs(address.sin_port);
  accepting_ = std::thread([this] { Accept(); });
}

TestServer::~TestServer() {
  is_stopping_ = true;
  // Only the accepting thread appends to `connections_`, so it must have ended before the loop
  // below walks through the vector.
  accepting_.join();
  for (std::thread& connection : connections_) connection.join();
  close(listener_);
}

std::string TestServer::GetAddress(const std::string& path) const {
  return "http://127.0.0.1:" + std::to_string(port_) + path;
}

void TestServer::Accept() {
  while (!is_stopping_) {
    pollfd waiting{listener_, POLLIN, 0};
    // Waits at most 20 ms, so that the loop notices `is_stopping_` soon even if no client
    // connects.
    if (poll(&waiting, 1, 20) <= 0) continue;
    const int connection = accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);
    if (connection >= 0) connections_.emplace_back([this, connection] { Serve(connection); });
  }
}

void TestServer::Serve(int socket) {
  const timeval patience{5, 0};
  setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
  std::string request;
  char buffer[4096];
  const auto receive = [&] {
    const ssize_t got = recv(socket, buffer, sizeof buffer, 0);
    if (got > 0) request.append(buffer, static_cast<size_t>(got));
    return got > 0;
  };
  size_t head = std::string::npos;
  // Reading ends early if the client closes or sends nothing for five seconds; the callback then
  // gets what has arrived.
  while ((head = request.find("\r\n\r\n")) == std::string::npos && receive()) {
  }
  const size_t length = request.find("Content-Length: ");
  // 16 is the length of "Content-Length: ". Without that header before the end of the head,
  // `length` isn't less than `head` and the body counts as empty. With "Content-Length: 5", the
  // loop below reads until `head` + 4 + 5 bytes are there.
  const size_t body = length < head ? std::strtoul(request.c_str() + length + 16, nullptr, 10) : 0;
  while (head != std::string::npos && request.size() < head + 4 + body && receive()) {
  }
  request_count_++;
  Connection connection(socket, std::move(request));
  serve_(connection);
  close(socket);
}

}  // namespace Pellix
