#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/scenes/operation.h"
#include "platform/system/bytes.h"

namespace Pellix::inline Platform {

/// A single request to a web server, or for a local file. It runs on another thread, and is never
/// done inside `Send`. Callers must retry themselves. Certificates are checked, redirects followed
/// within the host, and compressed responses unpacked. Destroying the request cancels it.
class WebRequest {
 public:
  enum class Method { Get, Post, Put, Delete };
  using Fields = std::vector<std::pair<std::string, std::string>>;

  /// The limit for unpacked responses, unless `SetMaxBytes` sets another.
  static constexpr int64_t MAX_BYTES = 64 << 20;
  static constexpr int MAX_REDIRECTS = 10;

  /// Sends new requests for the host `name` to `ip_address`, without looking the name up.
  /// Certificates are still checked by the name. Replaces the host that was pinned before.
  static void PinHost(const std::string& name, const std::string& ip_address);

  /// Ends a request with its response, or as if that had been lost.
  using Delivery = std::function<void(bool is_lost)>;
  /// For tests: all responses of web servers go through `line`, which must call each delivery once,
  /// now or later. Null removes the line.
  static void SetLine(std::function<void(Delivery)> line);

  /// `address`: an http or https URL, or a path without scheme.
  WebRequest(Method method, std::string address);
  WebRequest(WebRequest&&) noexcept = default;
  ~WebRequest();

  void SetBody(Bytes body);
  /// Sent as "application/x-www-form-urlencoded" in this order, unless a header names another type.
  void SetForm(const Fields& fields);
  /// The value may be empty. Throws if it has a line break, which would begin another header.
  void SetHeader(std::string_view name, std::string_view value);
  /// Limits the whole exchange. The default is 10 seconds to connect, and 60 without any data.
  void SetTimeout(float seconds);
  void SetMaxBytes(int64_t count);
  /// Pauses while requests of normal priority run, and asks the network for low priority.
  void SetLowPriority();

  Operation Send();
  void Cancel();

  bool IsDone() const;
  /// The share of the response that has arrived; 0 while its length is unknown, 1 when done.
  float GetProgress() const;
  /// Empty before the request is done and after a success. HTTP statuses 400 to 599 are failures,
  /// such as "Bad response code: 404"; the body stays readable.
  const std::string& GetError() const;
  /// Whether the request failed because no response arrived, or not all of it.
  bool IsLost() const;
  /// 0 without a response, 200 for a file.
  int64_t GetStatusCode() const;
  const Bytes& GetBytes() const;
  /// Moves the bytes out of the request.
  Bytes TakeBytes();
  /// Without a leading byte-order mark.
  std::string_view GetText() const;
  /// As passed to the constructor, even after a redirect.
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
