#include "services/host/web_server.h"

#include <fcntl.h>
#include <microhttpd.h>
#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <optional>
#include <thread>

#include "platform/realtime/strangers.h"
#include "platform/system/exception.h"
#include "platform/text/format.h"

namespace Vantor {

namespace {

constexpr size_t kMaxConnections = 500;
constexpr auto kMaxUpload = std::chrono::seconds(30);
/// How much memory the long requests of one client address may use, in bytes. A request is long if
/// its body exceeds `WebServer::MAX_BODY`.
constexpr size_t kMaxLongBytes = 4 * WebServer::MAX_LONG_BODY;

std::string_view GetHeader(MHD_Connection* connection, const char* name) {
  const char* value = MHD_lookup_connection_value(connection, MHD_HEADER_KIND, name);
  return value ? value : "";
}

std::string GetSender(MHD_Connection* connection) {
  const sockaddr* address =
      MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CLIENT_ADDRESS)->client_addr;
  char text[NI_MAXHOST] = "";
  const socklen_t size =
      address->sa_family == AF_INET6 ? sizeof(sockaddr_in6) : sizeof(sockaddr_in);
  getnameinfo(address, size, text, sizeof text, nullptr, 0, NI_NUMERICHOST);
  return text;
}

MHD_Result Refuse(MHD_Connection* connection, int status) {
  MHD_Response* response = MHD_create_response_from_buffer(0, nullptr, MHD_RESPMEM_PERSISTENT);
  const MHD_Result result = MHD_queue_response(connection, status, response);
  MHD_destroy_response(response);
  return result;
}

/// Whether the client is on this machine, even if it has connected to the machine's public address.
bool IsFromThisMachine(MHD_Connection* connection) {
  const auto get_info = [&](MHD_ConnectionInfoType type) {
    return MHD_get_connection_info(connection, type);
  };
  const auto* sender = reinterpret_cast<const sockaddr_in*>(
      get_info(MHD_CONNECTION_INFO_CLIENT_ADDRESS)->client_addr);
  sockaddr_in own{};
  socklen_t size = sizeof own;
  getsockname(get_info(MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd,
              reinterpret_cast<sockaddr*>(&own), &size);
  return sender->sin_family == AF_INET && own.sin_family == AF_INET &&
         sender->sin_addr.s_addr == own.sin_addr.s_addr;
}

/// A hint for the operator if the server can't listen at an address.
std::string GetAdvice(const std::string& host, bool is_own) {
  if (is_own) return "\"ss -ltnp\" names the programs that listen";
  return Pellix::Format(
      "This machine has no address \"{0}\"; \"hostname -I\" names its own. Where players come by a "
      "router's, let that pass on the ports, and name one of this machine here",
      host);
}

/// Opens the listening socket. Throws if that fails, for instance because the port is in use.
int Listen(const std::string& host, int port) {
  addrinfo hints{};
  hints.ai_socktype = SOCK_STREAM;
  hints.ai_flags = AI_PASSIVE;
  addrinfo* found = nullptr;
  int listener = -1;
  errno = EADDRNOTAVAIL;
  if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found) == 0) {
    listener = socket(found->ai_family, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    const int yes = 1;
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    // Limits the buffers of each connection. By default the system would buffer megabytes for each
    // slow client.
    const int buffer = 256 << 10;
    setsockopt(listener, SOL_SOCKET, SO_SNDBUF, &buffer, sizeof buffer);
    setsockopt(listener, SOL_SOCKET, SO_RCVBUF, &buffer, sizeof buffer);
    if (bind(listener, found->ai_addr, found->ai_addrlen) != 0 ||
        listen(listener, SOMAXCONN) != 0) {
      const int reason = errno;
      close(listener);
      errno = reason;
      listener = -1;
    }
    freeaddrinfo(found);
  }
  if (listener < 0) {
    const int reason = errno;
    throw Pellix::InvalidOperationException(
        Pellix::Format("Cannot listen on {0}:{1}: {2}. {3}", host, port, std::strerror(reason),
                       GetAdvice(host, reason != EADDRNOTAVAIL)));
  }
  return listener;
}

int GetPortOf(int listener) {
  sockaddr_storage address{};
  socklen_t size = sizeof address;
  getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
  // The port is at the same offset in IPv4 and IPv6 addresses.
  return ntohs(reinterpret_cast<const sockaddr_in&>(address).sin_port);
}

}  // namespace

/// A request and its response. All callbacks of the HTTP library for this request share this
/// object.
struct WebServer::Exchange {
  ~Exchange() {
    if (LongBytes > 0) Server.CountLongBytes(*this, 0);
  }

  WebServer& Server;
  const WebServer::Route& Route;
  MHD_Connection* Connection;
  size_t Size;
  std::string Sender;
  HttpRequest Request;
  std::chrono::steady_clock::time_point Begin = std::chrono::steady_clock::now();
  /// How many bytes this request has added to the server's `long_bytes_`.
  size_t LongBytes = 0;
  bool IsHandled = false;
  /// Stays empty if the server closes the connection before there is a reply.
  std::optional<HttpReply> Reply = {};
  /// See `Responder::Attach`.
  Pellix::Subscription Work = {};
};

/// The functions that the HTTP library calls.
struct WebServer::Events {
  using Held = std::shared_ptr<Exchange>;

  static MHD_Result OnRequest(void* context, MHD_Connection* connection, const char* path,
                              const char* method, const char*, const char* data, size_t* size,
                              void** state) {
    if (!*state) return Begin(*static_cast<WebServer*>(context), connection, path, method, state);
    Held& exchange = *static_cast<Held*>(*state);
    if (*size > 0) return Take(*exchange, {data, std::exchange(*size, 0)});
    if (!std::exchange(exchange->IsHandled, true) && Handle(exchange)) return MHD_YES;
    return exchange->Reply ? Send(exchange) : MHD_NO;
  }

  static MHD_Result Begin(WebServer& server, MHD_Connection* connection, const char* path,
                          std::string_view method, void** state) {
    const Route* route = server.FindRoute(method == "HEAD" ? "GET" : method, path);
    if (!route) return Refuse(connection, 404);
    // Refuses compressed and chunked bodies, because games never send them.
    if (!GetHeader(connection, "Content-Encoding").empty() ||
        !GetHeader(connection, "Transfer-Encoding").empty()) {
      return Refuse(connection, 415);
    }
    const std::string length(GetHeader(connection, "Content-Length"));
    const size_t size = std::strtoull(length.c_str(), nullptr, 10);
    if (size > (route->MayBeLong ? MAX_LONG_BODY : 0)) return Refuse(connection, 413);
    std::string sender = GetSender(connection);
    const bool is_local = sender == LOOPBACK || IsFromThisMachine(connection);
    *state = new Held(new Exchange{server, *route, connection, size, sender,
                                   HttpRequest{.Path = path,
                                               .Range = std::string(GetHeader(connection, "Range")),
                                               .Address = std::move(sender),
                                               .IsFromThisMachine = is_local}});
    return MHD_YES;
  }

  /// Receives a part of the body. Closes the connection if the body is too long or arrives too
  /// slowly.
  static MHD_Result Take(Exchange& exchange, std::string_view data) {
    std::string& body = exchange.Request.Body;
    body += data;
    if (body.size() > MAX_BODY) {
      if (exchange.LongBytes == 0) {
        if (!exchange.Route.MayBeLong(body)) return MHD_NO;
        body.reserve(exchange.Size);
      }
      if (!exchange.Server.CountLongBytes(exchange, body.size())) return MHD_NO;
    }
    return std::chrono::steady_clock::now() - exchange.Begin < kMaxUpload ? MHD_YES : MHD_NO;
  }

  /// Calls the handler. Returns true if the connection was suspended to wait for the response.
  static bool Handle(const Held& exchange) {
    WebServer& server = exchange->Server;
    server.MarkActive(exchange->Connection);
    exchange->Route.Handle(std::move(exchange->Request), Responder(exchange));
    const std::lock_guard lock(server.mutex_);
    return !exchange->Reply && server.Suspend(*exchange);
  }

  static MHD_Result Send(Held& exchange) {
    const HttpReply& reply = *exchange->Reply;
    MHD_Response* response = nullptr;
    if (reply.HowItGoes != HttpReply::Course::Whole) {
      constexpr size_t kPart = 4096;
      response = MHD_create_response_from_callback(reply.Body.size(), kPart, &SendBadly, &exchange,
                                                   nullptr);
    } else if (reply.File.empty()) {
      // The body isn't copied. The exchange keeps it alive until the response has been sent.
      response = MHD_create_response_from_buffer(
          reply.Body.size(), const_cast<char*>(reply.Body.data()), MHD_RESPMEM_PERSISTENT);
    } else {
      // The library closes the file when it destroys the response.
      const int file = open(reply.File.c_str(), O_RDONLY | O_CLOEXEC);
      if (file >= 0) {
        response = MHD_create_response_from_fd_at_offset64(reply.Size, file, reply.Begin);
      }
    }
    if (!response) return Refuse(exchange->Connection, MHD_HTTP_SERVICE_UNAVAILABLE);
    for (const auto& [name, value] : reply.Headers) {
      MHD_add_response_header(response, name, value.c_str());
    }
    const MHD_Result result = MHD_queue_response(exchange->Connection, reply.Status, response);
    MHD_destroy_response(response);
    return result;
  }

  static ssize_t SendBadly(void* context, uint64_t position, char* buffer, size_t size) {
    using enum HttpReply::Course;
    const Held& exchange = *static_cast<Held*>(context);
    const auto& [course, body] = std::tie(exchange->Reply->HowItGoes, exchange->Reply->Body);
    // Simulates a slow connection. Only for tests, because it delays all requests on this thread.
    if (course == Slow) std::this_thread::sleep_for(std::chrono::milliseconds(50));
    const size_t end = course == Slow ? body.size() : body.size() / 2;
    if (position >= end) {
      const std::lock_guard lock(exchange->Server.mutex_);
      return course == Stalled && exchange->Server.Suspend(*exchange)
                 ? 0
                 : MHD_CONTENT_READER_END_WITH_ERROR;
    }
    return static_cast<ssize_t>(
        body.copy(buffer, std::min<size_t>(size, end - position), position));
  }

  static void OnEnd(void*, MHD_Connection*, void** state, MHD_RequestTerminationCode) {
    const std::unique_ptr<Held> exchange(static_cast<Held*>(*state));
    if (exchange) (*exchange)->Work.End();
  }

  static void OnConnection(void* context, MHD_Connection* connection, void**,
                           MHD_ConnectionNotificationCode what) {
    auto& server = *static_cast<WebServer*>(context);
    const std::lock_guard lock(server.mutex_);
    if (what != MHD_CONNECTION_NOTIFY_STARTED) {
      server.connections_.erase(connection);
    } else if (!server.is_stopping_) {
      server.MakeRoom();
      server.connections_[connection] = {GetSender(connection), ++server.last_number_};
    }
  }
};

void WebServer::Responder::operator()(HttpReply reply) const {
  exchange_->Server.Settle(*exchange_, std::move(reply));
}

void WebServer::Responder::Attach(Pellix::Subscription work) const {
  exchange_->Work = std::move(work);
}

WebServer::WebServer(std::string host, int port)
    : host_(std::move(host)), listener_(Listen(host_, port)), port_(GetPortOf(listener_)) {}

WebServer::~WebServer() {
  Stop();
  if (listener_ >= 0) close(listener_);
}

void WebServer::OnGet(std::string prefix, Handler handler) {
  routes_.push_back({std::move(prefix), std::move(handler)});
}

void WebServer::OnPost(std::string path, Handler handler, Admission may_be_long) {
  routes_.push_back({std::move(path), std::move(handler), std::move(may_be_long)});
}

const WebServer::Route* WebServer::FindRoute(std::string_view method, std::string_view path) const {
  const auto found = std::ranges::find_if(routes_, [&](const Route& route) {
    return route.MayBeLong ? method == "POST" && path == route.Path
                           : method == "GET" && path.starts_with(route.Path);
  });
  return found == routes_.end() ? nullptr : &*found;
}

void WebServer::Start() {
  constexpr int kThreads = 4;
  constexpr int kMaxSilence = 30;  // In seconds.
  MHD_OptionItem options[] = {
      {MHD_OPTION_LISTEN_SOCKET, std::exchange(listener_, -1), nullptr},
      {MHD_OPTION_THREAD_POOL_SIZE, kThreads, nullptr},
      {MHD_OPTION_CONNECTION_TIMEOUT, kMaxSilence, nullptr},
      // Higher than `kMaxConnections`, because a connection that is shut down to make room for a
      // new one still counts here until it is closed.
      {MHD_OPTION_CONNECTION_LIMIT, 2 * kMaxConnections, nullptr},
      {MHD_OPTION_NOTIFY_COMPLETED, reinterpret_cast<intptr_t>(&Events::OnEnd), this},
      {MHD_OPTION_NOTIFY_CONNECTION, reinterpret_cast<intptr_t>(&Events::OnConnection), this},
      {MHD_OPTION_END, 0, nullptr}};
  daemon_ = MHD_start_daemon(MHD_USE_EPOLL_INTERNAL_THREAD | MHD_ALLOW_SUSPEND_RESUME, 0, nullptr,
                             nullptr, &Events::OnRequest, this, MHD_OPTION_ARRAY, options,
                             MHD_OPTION_END);
  if (!daemon_) throw Pellix::InvalidOperationException("Cannot serve the web");
}

void WebServer::Stop() {
  if (!daemon_) return;
  {
    const std::lock_guard lock(mutex_);
    is_stopping_ = true;
    for (const auto& [connection, line] : connections_) {
      if (line.Waiting) MHD_resume_connection(connection);
    }
    connections_.clear();
  }
  MHD_stop_daemon(std::exchange(daemon_, nullptr));
}

bool WebServer::Suspend(const Exchange& exchange) {
  const auto found = connections_.find(exchange.Connection);
  if (found == connections_.end()) return false;
  MHD_suspend_connection(exchange.Connection);
  found->second.Waiting = &exchange;
  return true;
}

void WebServer::Settle(Exchange& exchange, HttpReply reply) {
  const std::lock_guard lock(mutex_);
  const auto found = connections_.find(exchange.Connection);
  if (found == connections_.end()) return;
  exchange.Reply = std::move(reply);
  // After the connection was closed, a new one may have the same pointer.
  if (found->second.Waiting != &exchange) return;
  found->second.Waiting = nullptr;
  MHD_resume_connection(exchange.Connection);
}

bool WebServer::CountLongBytes(Exchange& exchange, size_t size) {
  const std::lock_guard lock(mutex_);
  const auto of_sender = long_bytes_.try_emplace(exchange.Sender).first;
  of_sender->second += size - std::exchange(exchange.LongBytes, size);
  const bool is_modest = of_sender->second <= kMaxLongBytes;
  if (of_sender->second == 0) long_bytes_.erase(of_sender);
  return is_modest;
}

void WebServer::MarkActive(MHD_Connection* connection) {
  const std::lock_guard lock(mutex_);
  const auto found = connections_.find(connection);
  if (found != connections_.end()) found->second.Number = ++last_number_;
}

void WebServer::MakeRoom() {
  if (connections_.size() < kMaxConnections) return;
  const auto surplus =
      Pellix::FindSurplus(connections_, [](auto& entry) -> Line& { return entry.second; });
  // The library notices the shutdown and closes the connection. The socket is still valid, because
  // `connections_` only contains open connections.
  shutdown(MHD_get_connection_info(surplus->first, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd,
           SHUT_RDWR);
  // The library only closes a suspended connection after it was resumed.
  if (surplus->second.Waiting) MHD_resume_connection(surplus->first);
  connections_.erase(surplus);
}

std::string WebServer::GetAddress() const {
  return "http://" + host_ + ":" + std::to_string(port_) + "/";
}

}  // namespace Vantor
