#include "content_server.h"

#include <httplib.h>

#include <chrono>

#include "platform/exception.h"
#include "platform/files.h"

namespace Vantor {

namespace {

using Pellix::Bytes;
using Pellix::Files;

/// Without the version, and empty if it leads out of the folder.
std::string GetFilePath(std::string path) {
  path.erase(0, 1);
  const size_t slash = path.find('/');
  const bool has_version =
      slash != std::string::npos && path.find_first_not_of("0123456789") == slash;
  if (has_version) path.erase(0, slash + 1);
  return path.find("..") == std::string::npos ? path : "";
}

}  // namespace

ContentServer::ContentServer(std::string folder, int port)
    : folder_(std::move(folder)), server_(std::make_unique<httplib::Server>()), port_(port) {
  server_->Get(".*", [this](const httplib::Request& request, httplib::Response& response) {
    answer_count_++;
    const std::string path = GetFilePath(request.path);
    const std::string file = folder_ + "/" + path;
    if (fault_ == Fault::Broken) {
      response.status = 500;
      return;
    }
    if (fault_ == Fault::NotFound || path.empty() || !Files::Exists(file)) {
      response.status = 404;
      return;
    }
    const auto content = std::make_shared<Bytes>(Files::ReadAll(file));
    response.set_content_provider(
        content->size(), "application/octet-stream",
        [this, content](size_t offset, size_t length, httplib::DataSink& sink) {
          if (fault_ == Fault::CutOff && offset >= content->size() / 2) return false;
          if (fault_ == Fault::Slow) std::this_thread::sleep_for(std::chrono::milliseconds(50));
          const size_t part = std::min<size_t>(length, fault_ == Fault::None ? 1 << 20 : 100);
          return sink.write(reinterpret_cast<const char*>(content->data()) + offset, part);
        });
  });
  if (port_ == 0) {
    port_ = server_->bind_to_any_port("127.0.0.1");
  } else if (!server_->bind_to_port("127.0.0.1", port_)) {
    throw Pellix::InvalidOperationException("Port " + std::to_string(port_) + " is taken");
  }
  thread_ = std::thread([this] { server_->listen_after_bind(); });
}

ContentServer::~ContentServer() {
  while (!server_->is_running()) std::this_thread::yield();
  server_->stop();
  thread_.join();
}

std::string ContentServer::GetAddress() const {
  return "http://127.0.0.1:" + std::to_string(port_) + "/";
}

}  // namespace Vantor
