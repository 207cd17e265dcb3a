#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <thread>

namespace httplib {
class Server;
}

namespace Vantor {

/// Serves a folder on the loopback address, as well or as badly as a test asks for. The first part
/// of a path may be the version of a file, which makes no difference: there is only the newest.
class ContentServer {
 public:
  enum class Fault { None, NotFound, Broken, Slow, CutOff };

  /// Port 0 takes a free one. Throws if the port is taken.
  explicit ContentServer(std::string folder, int port = 0);
  ContentServer(const ContentServer&) = delete;
  ContentServer& operator=(const ContentServer&) = delete;
  ~ContentServer();

  /// With a final "/".
  std::string GetAddress() const;
  /// Answers, good or bad.
  int GetAnswerCount() const { return answer_count_; }
  /// How every further answer goes wrong.
  void SetFault(Fault fault) { fault_ = fault; }

 private:
  std::string folder_;
  std::atomic<Fault> fault_ = Fault::None;
  std::atomic<int> answer_count_ = 0;
  std::unique_ptr<httplib::Server> server_;
  int port_;
  std::thread thread_;
};

}  // namespace Vantor
