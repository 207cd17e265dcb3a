/*
 * Answers GET requests with files of a folder, whole or in part, and falsifies the answers on
 * demand. A request enters through the handler that `AddRoute` registers, which cuts off the
 * prefix. `Reply` then takes a fault, finds the file and works out the requested part.
 * `fault_mutex_` guards the fault settings, which requests use up one by one.
 */
#include "content_server.h"

#include <algorithm>
#include <filesystem>
#include <string_view>

#include "core/vantor.h"
#include "platform/math/numbers.h"
#include "platform/system/files.h"
#include "platform/text/format.h"
#include "services/host/web_server.h"

namespace Vantor {

namespace {

/// Removes the content version from the path of a request. Returns an empty text if the path
/// contains "..", because it could lead outside the served folder.
std::string GetFilePath(std::string path) {
  const size_t slash = path.find('/');
  // True if only digits precede the first slash: "0000000007/art/a" becomes "art/a", while "art/a"
  // stays as it is.
  const bool has_version =
      slash != std::string::npos && path.find_first_not_of("0123456789") == slash;
  if (has_version) path.erase(0, slash + 1);
  // The empty text makes `Reply` look for the folder itself, which isn't a regular file, so the
  // answer is 404.
  return path.find("..") == std::string::npos ? path : "";
}

// The bytes from `Begin` up to, but not including, `End`.
struct FilePart {
  int64_t Begin;
  int64_t End;
};

/// Parses a Range header such as "bytes=10-99". Returns the whole file if the header is missing or
/// can't be parsed. If the range starts beyond the end of the file, the result is empty.
FilePart FindPart(std::string_view range, int64_t size) {
  constexpr std::string_view kUnit = "bytes=";
  const size_t dash = range.find('-');
  if (!range.starts_with(kUnit) || dash == std::string_view::npos) return {0, size};
  const std::string_view first = range.substr(kUnit.size(), dash - kUnit.size());
  const std::string_view last = range.substr(dash + 1);
  int64_t begin = 0;
  int64_t end = size - 1;
  // A missing number is fine and keeps its default, so "bytes=7-" reaches to the last byte.
  const auto is_sound = [](std::string_view text, int64_t& number) {
    return text.empty() || Numbers::ParseInt64(text, number) == Numbers::ParseResult::Ok;
  };
  if (!is_sound(first, begin) || !is_sound(last, end)) return {0, size};
  // "bytes=-10" means the last 10 bytes.
  if (first.empty()) return {std::max(size - end, int64_t{0}), size};
  // The header's last byte is inclusive, but `End` is not. With 10 bytes, "2-4" gives {2, 5},
  // "7-99" gives {7, 10}, and "10-" gives the empty part {10, 10}.
  return {begin, std::min(end, size - 1) + 1};
}

}  // namespace

// `own_server_` is declared before `server_` and thus initialized first, so the reference can be
// bound to it.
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

// Defined here because the header only declares `WebServer`, and `std::unique_ptr` needs the
// complete type to delete it.
ContentServer::~ContentServer() = default;

void ContentServer::AddRoute(const std::string& prefix) {
  // The added 1 is for the slash: with the prefix "/content", 9 characters are skipped and
  // "/content/art/a" becomes "art/a".
  server_.OnGet(prefix + "/", [this, skipped = prefix.size() + 1](
                                  const HttpRequest& request, const WebServer::Responder& respond) {
    respond(Reply(request, request.Path.substr(skipped)));
  });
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
  // Matching requests are counted even when no faults are left.
  answer_count_++;
  if (faults_left_ <= 0) return ContentFault::None;
  faults_left_--;
  return fault_;
}

HttpReply ContentServer::Reply(const HttpRequest& request, const std::string& path) {
  using enum ContentFault;
  const ContentFault fault = TakeFault(request.Path);
  const std::string file = folder_ + "/" + GetFilePath(path);
  std::error_code ignored;
  if (fault == ServerError) return {.Status = 500};
  if (fault == NotFound || !std::filesystem::is_regular_file(file, ignored)) return {.Status = 404};

  const auto size = static_cast<int64_t>(std::filesystem::file_size(file, ignored));
  // `WrongSize` halves the size before the part is chosen. A file of 10 bytes is then sent as 5
  // bytes with status 200.
  const auto [begin, end] = FindPart(request.Range, fault == WrongSize ? size / 2 : size);
  // Without a Range header, an empty file is a normal reply rather than an error.
  if (!request.Range.empty() && (begin < 0 || begin >= end)) return {.Status = 416};
  HttpReply reply{.File = file,
                  .Begin = static_cast<uint64_t>(begin),
                  .Size = static_cast<size_t>(end - begin),
                  .Headers = {{"Accept-Ranges", "bytes"}}};
  if (end - begin < size && fault != WrongSize) {
    reply.Status = 206;
    // The header names the last byte inclusively, hence `end - 1`: {2, 5} of 10 bytes becomes
    // "bytes 2-4/10".
    reply.Headers.emplace_back("Content-Range", Format("bytes {0}-{1}/{2}", begin, end - 1, size));
  }
  if (fault == Slow || fault == CutOff || fault == Stall) {
    reply.Body = AsText(Files::ReadAll(file)).substr(begin, end - begin);
    reply.HowItGoes = fault == Slow     ? HttpReply::Course::Slow
                      : fault == CutOff ? HttpReply::Course::CutOff
                                        : HttpReply::Course::Stalled;
  }
  return reply;
}

}  // namespace Vantor
