#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/scenes/operation.h"
#include "platform/system/bytes.h"

namespace Pellix::inline Platform {

/// One exchange with a web server, or the reading of a local file; used once. It runs on a thread
/// of its own and never ends inside `Send`. Retries are the caller's affair. Certificates are
/// checked, redirects followed within the host, and compressed answers unpacked. Destroying the
/// request cancels it.
class WebRequest {
 public:
  enum class Method { Get, Post, Put, Delete };
  using Fields = std::vector<std::pair<std::string, std::string>>;

  /// No answer may be larger, unpacked, and fewer may be chosen.
  static constexpr int64_t MAX_BYTES = 64 << 20;
  static constexpr int MAX_REDIRECTS = 10;

  /// Sends new requests for this host to an IP address, whatever address its name has by then.
  /// Certificates are still checked by the name. Replaces the last such host.
  static void PinHost(const std::string& name, const std::string& ip_address);

  /// `address`: an http or https URL, or a path without scheme.
  WebRequest(Method method, std::string address);
  WebRequest(WebRequest&&) noexcept = default;
  ~WebRequest();

  void SetBody(Bytes body);
  /// Sent as "application/x-www-form-urlencoded" in this order, unless a header names another type.
  void SetForm(const Fields& fields);
  /// The value may be empty. Line breaks are refused: they would begin another header.
  void SetHeader(std::string_view name, std::string_view value);
  /// For the whole exchange. Without it: 10 seconds to connect, and 60 without a byte.
  void SetTimeout(float seconds);
  void SetMaxBytes(int64_t count);
  /// Lets other requests go first: it waits while there are any. The network is asked for the same.
  void SetLowPriority();

  Operation Send();
  void Cancel();

  bool IsDone() const;
  /// Of the answer's bytes, 0 to 1; stays 0 while its length is unknown.
  float GetProgress() const;
  /// Empty exactly when the request has succeeded. HTTP status 400 to 599 is a failure, "Bad
  /// response code: 404"; its body stays readable.
  const std::string& GetError() const;
  /// Whether it has failed because no server has answered, or not to the end.
  bool IsLost() const;
  /// 0 without an answer, 200 for a file.
  int64_t GetStatusCode() const;
  const Bytes& GetBytes() const;
  /// Leaves the request without them.
  Bytes TakeBytes();
  /// Without a leading byte-order mark.
  std::string_view GetText() const;
  /// Exactly as given.
  const std::string& GetAddress() const;

 private:
  friend class Application;
  struct Transfer;
  friend class TransferThread;

  static bool HasUnanswered();
  static void Stop();

  std::shared_ptr<Transfer> transfer_;
};

}  // namespace Pellix::inline Platform
