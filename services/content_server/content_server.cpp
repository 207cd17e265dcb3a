#include "content_server.h"

#include <httplib.h>
#include <zlib.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <functional>

#include "platform/system/files.h"
#include "services/host/web_server.h"

namespace Vantor {

namespace {

using Pellix::Bytes;
using namespace std::chrono_literals;

/// Larger files would keep the client waiting for the first byte.
constexpr size_t kMaxCompressedBytes = 8 << 20;

/// Without the version, and empty if it leads out of the folder.
std::string GetFilePath(std::string path) {
  const size_t slash = path.find('/');
  const bool has_version =
      slash != std::string::npos && path.find_first_not_of("0123456789") == slash;
  if (has_version) path.erase(0, slash + 1);
  return path.find("..") == std::string::npos ? path : "";
}

Bytes Gzip(Bytes content) {
  constexpr int kWindowWithGzipHeader = 15 + 16;
  z_stream stream{};
  deflateInit2(&stream, Z_BEST_SPEED, Z_DEFLATED, kWindowWithGzipHeader, 8, Z_DEFAULT_STRATEGY);
  Bytes packed(deflateBound(&stream, content.size()));
  stream.next_in = content.data();
  stream.avail_in = static_cast<uInt>(content.size());
  stream.next_out = packed.data();
  stream.avail_out = static_cast<uInt>(packed.size());
  deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return packed;
}

/// Cuts the range to the file, which the library would not do. False if nothing is left.
bool Fit(httplib::Range& range, ssize_t size) {
  auto& [first, last] = range;  // -1 where it is left out; `last` alone counts from the end.
  last = std::min(last, first < 0 ? size : size - 1);
  return first < 0 ? last > 0 : first < size;
}

}  // namespace

ContentServer::ContentServer(std::string folder, int port)
    : folder_(std::move(folder)),
      own_server_(std::make_unique<WebServer>(WebServer::LOOPBACK, port)),
      server_(*own_server_) {
  AddRoute("");
  server_.Start();
}

ContentServer::ContentServer(std::string folder, WebServer& server, const std::string& prefix)
    : folder_(std::move(folder)), server_(server) {
  AddRoute(prefix);
}

ContentServer::~ContentServer() = default;

void ContentServer::AddRoute(const std::string& prefix) {
  server_.GetRoutes().Get(prefix + "/(.*)", std::bind_front(&ContentServer::Answer, this));
}

std::string ContentServer::GetAddress() const { return server_.GetAddress(); }

void ContentServer::SetFault(ContentFault fault, int count, std::string text) {
  const std::lock_guard lock(fault_mutex_);
  fault_ = fault;
  faults_left_ = count;
  answer_count_ = 0;
  fault_text_ = std::move(text);
}

ContentFault ContentServer::TakeFault(const std::string& path) {
  const std::lock_guard lock(fault_mutex_);
  if (path.find(fault_text_) == std::string::npos) return ContentFault::None;
  answer_count_++;
  if (faults_left_ <= 0) return ContentFault::None;
  faults_left_--;
  return fault_;
}

void ContentServer::Answer(const httplib::Request& request, httplib::Response& response) {
  using enum ContentFault;
  const ContentFault fault = TakeFault(request.path);
  const std::string file = folder_ + "/" + GetFilePath(request.matches[1]);
  std::error_code ignored;
  if (fault == ServerError || fault == NotFound ||
      !std::filesystem::is_regular_file(file, ignored)) {
    response.status = fault == ServerError ? 500 : 404;
    return;
  }

  Bytes content = Pellix::Files::ReadAll(file);
  if (fault == WrongSize) content.resize(content.size() / 2);
  // The library takes the ranges from the request again when it writes the answer.
  auto& ranges = const_cast<httplib::Ranges&>(request.ranges);
  if (!std::ranges::all_of(ranges, [&](auto& range) { return Fit(range, std::ssize(content)); })) {
    ranges.clear();
    response.status = 416;
    return;
  }
  response.set_header("Accept-Ranges", "bytes");
  if (content.empty()) return;
  if (ranges.empty() && content.size() <= kMaxCompressedBytes &&
      request.get_header_value("Accept-Encoding").find("gzip") != std::string::npos) {
    content = Gzip(std::move(content));
    response.set_header("Content-Encoding", "gzip");
  }

  const auto body = std::make_shared<const Bytes>(std::move(content));
  const auto send = [this, fault, body](size_t offset, size_t length, httplib::DataSink& sink) {
    const size_t end = fault == CutOff || fault == Stall ? body->size() / 2 : body->size();
    if (offset >= end) {
      if (fault == Stall) server_.AwaitStop();
      return false;
    }
    if (fault == Slow) std::this_thread::sleep_for(50ms);
    const size_t part = std::min({length, end - offset, fault == Slow ? 4096 : body->size()});
    return sink.write(reinterpret_cast<const char*>(body->data()) + offset, part);
  };
  response.set_content_provider(body->size(), "application/octet-stream", send);
}

}  // namespace Vantor
