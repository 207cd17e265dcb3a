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

/// Simulated faults of downloads. `Slow`: sends the file very slowly. `CutOff`: sends half of the
/// file, then disconnects. `Stall`: sends half of the file, then nothing more. `WrongSize`: sends
/// half of the file as if it were the whole file.
PELLIX_ENUM(ContentFault, None, NotFound, ServerError, Slow, CutOff, Stall, WrongSize);

/// Serves the files of a folder, and can simulate faults for tests. Ignores a content version at
/// the start of a request's path.
class ContentServer {
 public:
  static constexpr int ALWAYS = std::numeric_limits<int>::max();

  /// Listens on the loopback address. Port 0 chooses a free port. Throws if the port is in use.
  explicit ContentServer(std::string folder, int port = 0);
  /// Serves the files through `server`, at paths that start with `prefix`, such as "/content". Call
  /// this before starting the server. Stop the server before destroying this object.
  ContentServer(std::string folder, WebServer& server, const std::string& prefix);
  ContentServer(const ContentServer&) = delete;
  ContentServer& operator=(const ContentServer&) = delete;
  ~ContentServer();

  /// The URL of the web server; ends with "/".
  std::string GetAddress() const;
  /// The number of requests since the latest call of `SetFault`. If that call limited the fault to
  /// certain paths, only requests for these paths are counted.
  int GetAnswerCount() const { return answer_count_; }
  /// Simulates the fault in the next `count` responses whose path contains `text`.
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
