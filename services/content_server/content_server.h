#pragma once

#include <atomic>
#include <limits>
#include <memory>
#include <mutex>
#include <string>

#include "platform/text/enum_table.h"

namespace Vantor {

struct HttpReply;
struct HttpRequest;
class WebServer;

/// How answers go wrong. `Slow` ones trickle. Of those that are `CutOff` or that `Stall`, half
/// arrives; then the connection ends, or stays silent. A `WrongSize` is half of the file, sent as
/// if it were all.
PELLIX_ENUM(ContentFault, None, NotFound, ServerError, Slow, CutOff, Stall, WrongSize);

/// Serves the files of a folder, as well or as badly as a test asks for. The first part of a path
/// may be the version of a file, which makes no difference: there is only the newest.
class ContentServer {
 public:
  static constexpr int ALWAYS = std::numeric_limits<int>::max();

  /// On the loopback address. Port 0 takes a free one. Throws if the port is taken.
  explicit ContentServer(std::string folder, int port = 0);
  /// Serves `prefix`, such as "/content". The server must not have started yet, and must be stopped
  /// before this is destroyed.
  ContentServer(std::string folder, WebServer& server, const std::string& prefix);
  ContentServer(const ContentServer&) = delete;
  ContentServer& operator=(const ContentServer&) = delete;
  ~ContentServer();

  /// With a final "/".
  std::string GetAddress() const;
  /// Responses since `SetFault`, failed ones included, for the paths named there.
  int GetAnswerCount() const { return answer_count_; }
  /// Spoils the next `count` answers whose path contains `text`.
  void SetFault(ContentFault fault, int count = ALWAYS, std::string text = "");

 private:
  void AddRoute(const std::string& prefix);
  HttpReply Reply(const HttpRequest& request, const std::string& path);
  ContentFault TakeFault(const std::string& path);

  const std::string folder_;
  std::atomic<int> answer_count_ = 0;

  std::mutex fault_mutex_;
  ContentFault fault_ = ContentFault::None;
  int faults_left_ = 0;
  std::string fault_text_;

  std::unique_ptr<WebServer> own_server_;
  WebServer& server_;
};

}  // namespace Vantor
