/*
 * Sends requests and brings their answers back to the main thread. A `WebRequest` fills in a
 * `Transfer`, which `Send` shares with a background task for files or with the one
 * `TransferThread`, where curl runs the web transfers. That thread collects an answer in an
 * `Exchange` and passes it to `Deliver`, which posts it to the main thread, where `End` stores it
 * and finishes the operation. Settings must be complete before `Send`; afterwards the two sides
 * share only constant settings and atomic values.
 */
#include "platform/web/web_request.h"

#include <curl/curl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>

#include <algorithm>
#include <atomic>
#include <mutex>
#include <thread>
#include <unordered_map>
#include <unordered_set>

#include "platform/system/background.h"
#include "platform/system/exception.h"
#include "platform/system/files.h"
#include "platform/system/main_thread.h"
#include "platform/text/text.h"
#include "platform/web/web_address.h"

namespace Pellix::inline Platform {

namespace {

struct Answer {
  std::string Error;
  int64_t Status = 0;
  Bytes Body;
  bool IsLost = false;
};

// Blanks pass the escaping and become '+' afterwards; in the other order the '+' would be escaped
// as well.
std::string EncodeFormText(std::string_view text) {
  std::string encoded = Text::EscapeAllBut("-_.* ", text);
  std::ranges::replace(encoded, ' ', '+');
  return encoded;
}

struct TextListDeleter {
  void operator()(curl_slist* list) const { curl_slist_free_all(list); }
};
using TextList = std::unique_ptr<curl_slist, TextListDeleter>;

// The pinned host as the library expects it: "NAME::ADDRESS:" is for any port. Main thread only.
std::string pinned_host;

// In tests, delivers the responses of web servers; otherwise null. Main thread only.
std::function<void(WebRequest::Delivery)> line;

// The transfers that have been sent and neither answered nor cancelled. Main thread only.
std::unordered_set<const void*> unanswered;

}  // namespace

/// What a request and its thread share. The request's settings are constant once it is sent; the
/// answer is set on the main thread.
struct WebRequest::Transfer {
  WebRequest::Method Method = Method::Get;
  std::string Address;
  // Copied when the request is made, so the transfer thread never touches the global and a later
  // `PinHost` doesn't affect this request.
  std::string PinnedHost = pinned_host;
  Bytes Body;
  std::vector<std::string> Headers;
  bool HasContentType = false;
  bool IsForm = false;
  bool HasLowPriority = false;
  long TimeoutMilliseconds = 0;
  int64_t MaxBytes = MAX_BYTES;

  std::atomic<bool> IsCancelled = false;
  std::atomic<int64_t> ReceivedBytes = 0;
  std::atomic<int64_t> ExpectedBytes = 0;
  /// The status of a response that is still arriving; 0 before it begins.
  std::atomic<int64_t> Status = 0;

  // Main thread only.
  bool IsSent = false;
  Operation Done;
  struct Answer Answer;

  // The first end counts: an answer that arrives after `Cancel` is dropped. The answer must be
  // stored before `Done` finishes, as whoever waits for that may read it at once.
  void End(struct Answer answer) {
    if (Done.IsDone()) return;
    unanswered.erase(this);
    Answer = std::move(answer);
    Done.Finish(Answer.Error.empty());
  }
  /// May be called from any thread.
  static void Deliver(const std::shared_ptr<Transfer>& transfer, struct Answer answer) {
    const auto kept = std::make_shared<struct Answer>(std::move(answer));
    MainThread::Post([transfer, kept] {
      if (!line || transfer->Address.find("://") == std::string::npos) {
        return transfer->End(std::move(*kept));
      }
      // Counts as answered as soon as the line has it, however long the line holds it back.
      unanswered.erase(transfer.get());
      line([transfer, kept](bool is_lost) {
        if (is_lost) *kept = {"Lost on the line", 0, {}, true};
        transfer->End(std::move(*kept));
      });
    });
  }
};

/// Runs all requests to web servers on one thread.
class TransferThread {
 public:
  using Transfer = WebRequest::Transfer;

  TransferThread() : multi_(CreateMulti()), thread_([this] { Run(); }) {}

  // The thread must have ended before the handles are cleaned up, since it uses them without a
  // lock. The wake-up cuts short a poll that could otherwise last a minute. Transfers still under
  // way get no answer.
  ~TransferThread() {
    is_stopping_ = true;
    curl_multi_wakeup(multi_);
    thread_.join();
    for (auto& [easy, exchange] : exchanges_) {
      curl_multi_remove_handle(multi_, easy);
      curl_easy_cleanup(easy);
    }
    curl_multi_cleanup(multi_);
  }

  void Add(std::shared_ptr<Transfer> transfer) {
    {
      const std::lock_guard lock(mutex_);
      added_.push_back(std::move(transfer));
    }
    curl_multi_wakeup(multi_);
  }

  void NoticeCancel() { curl_multi_wakeup(multi_); }

 private:
  // What the thread keeps for a transfer while curl works on it. Curl holds bare pointers to the
  // lists, the error text and the object itself, so it lives behind a `unique_ptr` and must
  // outlast the easy handle.
  struct Exchange {
    std::shared_ptr<WebRequest::Transfer> Transfer;
    TextList Headers;
    TextList PinnedHost;
    struct Answer Answer;
    int Redirects = 0;
    /// The remaining time; 0 without a limit.
    long TimeoutMilliseconds = 0;
    bool IsHeldUp = false;
    char ErrorText[CURL_ERROR_SIZE] = "";
  };

  static CURLM* CreateMulti() {
    // This call isn't safe while other threads use curl's libraries, so `thread_` starts later.
    curl_global_init(CURL_GLOBAL_DEFAULT);
    return curl_multi_init();
  }

  void Run() {
    while (!is_stopping_) {
      std::vector<std::shared_ptr<Transfer>> added;
      {
        const std::lock_guard lock(mutex_);
        added.swap(added_);
      }
      for (const auto& transfer : added) Begin(transfer);
      int running = 0;
      curl_multi_perform(multi_, &running);
      // Must come before `EndFinished`, which takes the final status from the transfer.
      NoteStatus();
      EndFinished();
      DropCancelled();
      LetOthersGoFirst();
      // A new transfer, a cancel or the stop wakes the poll, so an idle thread may sleep for up to
      // a minute.
      curl_multi_poll(multi_, nullptr, 0, exchanges_.empty() ? 60'000 : 1000, nullptr);
    }
  }

  void Begin(const std::shared_ptr<Transfer>& transfer) {
    CURL* easy = curl_easy_init();
    auto exchange = std::make_unique<Exchange>();
    exchange->Transfer = transfer;
    exchange->TimeoutMilliseconds = transfer->TimeoutMilliseconds;
    const auto set = [easy](CURLoption option, auto value) {
      curl_easy_setopt(easy, option, value);
    };
    set(CURLOPT_URL, transfer->Address.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    if (!transfer->PinnedHost.empty()) {
      exchange->PinnedHost.reset(curl_slist_append(nullptr, transfer->PinnedHost.c_str()));
      set(CURLOPT_CONNECT_TO, exchange->PinnedHost.get());
    }
    // A proxy would look for these addresses on its own machine or in its own network.
    if (WebAddress::IsNear(transfer->Address)) set(CURLOPT_PROXY, "");
    set(CURLOPT_ACCEPT_ENCODING, "");
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // Ends without waiting for a silent name server.
    set(CURLOPT_CONNECTTIMEOUT, 10L);
    // If the network is lost during a response, no error arrives, but these probes soon notice it.
    set(CURLOPT_TCP_KEEPALIVE, 1L);
    set(CURLOPT_TCP_KEEPIDLE, 5L);
    set(CURLOPT_TCP_KEEPINTVL, 1L);
    // Without a total limit, a transfer still ends after 60 seconds at under 1 byte per second, so
    // a silent server can't hold it forever.
    if (transfer->TimeoutMilliseconds > 0) {
      set(CURLOPT_TIMEOUT_MS, transfer->TimeoutMilliseconds);
    } else {
      set(CURLOPT_LOW_SPEED_LIMIT, 1L);
      set(CURLOPT_LOW_SPEED_TIME, 60L);
    }
    if (transfer->HasLowPriority) set(CURLOPT_SOCKOPTFUNCTION, &YieldToOthers);

    const bool has_body = transfer->Method == WebRequest::Method::Post ||
                          transfer->Method == WebRequest::Method::Put || !transfer->Body.empty();
    // Curl doesn't copy the data given as `CURLOPT_POSTFIELDS`. The exchange keeps the transfer
    // and so the body alive, and the body must not change once the request is sent.
    if (has_body) {
      set(CURLOPT_POST, 1L);
      set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(transfer->Body.size()));
      set(CURLOPT_POSTFIELDS, reinterpret_cast<const char*>(transfer->Body.data()));
    }
    if (transfer->Method == WebRequest::Method::Put) set(CURLOPT_CUSTOMREQUEST, "PUT");
    if (transfer->Method == WebRequest::Method::Delete) set(CURLOPT_CUSTOMREQUEST, "DELETE");

    const auto add_header = [&](const std::string& header) {
      // Appending to a list returns its old head, so the pointer must be released first; otherwise
      // `reset` would free the list it has just received.
      exchange->Headers.reset(curl_slist_append(exchange->Headers.release(), header.c_str()));
    };
    for (const std::string& header : transfer->Headers) add_header(header);
    // By default curl labels such a body as a form, which is right only after `SetForm`.
    if (has_body && !transfer->IsForm && !transfer->HasContentType) {
      add_header("Content-Type: application/octet-stream");
    }
    add_header("Expect:");  // Sends large bodies without asking first.
    set(CURLOPT_HTTPHEADER, exchange->Headers.get());

    set(CURLOPT_WRITEFUNCTION, &Receive);
    set(CURLOPT_WRITEDATA, exchange.get());
    set(CURLOPT_ERRORBUFFER, exchange->ErrorText);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFOFUNCTION, &NoteProgress);
    set(CURLOPT_XFERINFODATA, exchange.get());
    curl_multi_add_handle(multi_, easy);
    exchanges_.emplace(easy, std::move(exchange));
  }

  /// Pauses transfers of low priority while any of normal priority runs.
  void LetOthersGoFirst() {
    const bool must_wait = std::ranges::any_of(
        exchanges_, [](const auto& entry) { return !entry.second->Transfer->HasLowPriority; });
    for (auto& [easy, exchange] : exchanges_) {
      if (!exchange->Transfer->HasLowPriority || exchange->IsHeldUp == must_wait) continue;
      exchange->IsHeldUp = must_wait;  // Takes effect with the next bytes.
      // Pausing is left to `Receive`, but resuming needs this call. It may pass the held bytes to
      // `Receive` at once, so `IsHeldUp` must be false by now.
      if (!must_wait) curl_easy_pause(easy, CURLPAUSE_CONT);
    }
  }

  static int YieldToOthers(void*, curl_socket_t socket, curlsocktype) {
    // The traffic class takes the upper six bits of the byte, so its value 1 is shifted by two.
    const int lower_effort = 1 << 2;  // RFC 8622
    setsockopt(socket, IPPROTO_IP, IP_TOS, &lower_effort, sizeof lower_effort);
    return CURL_SOCKOPT_OK;
  }

  // Called by curl with the next unpacked bytes; the unnamed size is always 1. Taking fewer bytes
  // than offered ends the transfer with an error. With a limit of 100 and 90 bytes present, 10
  // more are accepted and 11 are refused.
  static size_t Receive(char* data, size_t, size_t size, void* user) {
    auto& exchange = *static_cast<Exchange*>(user);
    if (exchange.IsHeldUp) return CURL_WRITEFUNC_PAUSE;
    Bytes& body = exchange.Answer.Body;
    if (body.size() + size > static_cast<size_t>(exchange.Transfer->MaxBytes)) {
      exchange.Answer.Error = "The answer is too large";
      return 0;
    }
    body.insert(body.end(), data, data + size);
    return size;
  }

  // Curl calls this regularly, even while no data arrives; any result but 0 aborts the transfer.
  // `expected` is 0 while the length is unknown.
  static int NoteProgress(void* user, curl_off_t expected, curl_off_t received, curl_off_t,
                          curl_off_t) {
    Transfer& transfer = *static_cast<Exchange*>(user)->Transfer;
    transfer.ExpectedBytes = expected;
    transfer.ReceivedBytes = received;
    return transfer.IsCancelled ? 1 : 0;
  }

  void NoteStatus() {
    for (const auto& [easy, exchange] : exchanges_) {
      long status = 0;
      curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
      exchange->Transfer->Status = status;
    }
  }

  void EndFinished() {
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi_, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      // The message is only valid until its handle is removed, which `Redirect` and `Drop` do, so
      // its contents are copied first.
      CURL* easy = message->easy_handle;
      const CURLcode result = message->data.result;
      const auto found = exchanges_.find(easy);
      Exchange& exchange = *found->second;
      const int64_t status = exchange.Transfer->Status;
      exchange.Answer.Status = status;
      if (result == CURLE_OK) PrepareForNext(easy);
      if (result == CURLE_OK && Redirect(easy, exchange)) continue;
      // When `Receive` refuses, curl reports a write error as well, so the more precise text must
      // be looked for first.
      if (!exchange.Answer.Error.empty()) {
        // `Receive` or `Redirect` has refused the response.
      } else if (result != CURLE_OK) {
        exchange.Answer.Error =
            exchange.ErrorText[0] ? exchange.ErrorText : curl_easy_strerror(result);
        exchange.Answer.IsLost = true;
      } else if (status >= 400 && status <= 599) {
        // The server did answer, so the body and the status are kept and `IsLost` stays false, for
        // example for a 404.
        exchange.Answer.Error = "Bad response code: " + std::to_string(status);
      }
      Transfer::Deliver(exchange.Transfer, std::move(exchange.Answer));
      // Only now, as `exchange` refers into the entry that is erased.
      Drop(found);
    }
  }

  /// The library keeps the connection. If the network changes meanwhile, the next request gets no
  /// reply at all; after this timeout the library opens a new connection.
  static void PrepareForNext(CURL* easy) {
    curl_socket_t socket = CURL_SOCKET_BAD;
    curl_easy_getinfo(easy, CURLINFO_ACTIVESOCKET, &socket);
    const unsigned int milliseconds = 5000;
    setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &milliseconds, sizeof milliseconds);
  }

  /// Follows a redirect within the host; false if there is none, or it is refused. An untrusted
  /// server could redirect to another host that only this machine can reach.
  bool Redirect(CURL* easy, Exchange& exchange) {
    const char* next = nullptr;
    curl_easy_getinfo(easy, CURLINFO_REDIRECT_URL, &next);
    if (!next) return false;
    const std::string address = next;
    // Compared with the host first asked for; a change from http to https on it is followed.
    if (WebAddress::GetHost(address) != WebAddress::GetHost(exchange.Transfer->Address)) {
      exchange.Answer.Error = "Redirected to another host: " + address;
      return false;
    }
    if (++exchange.Redirects > WebRequest::MAX_REDIRECTS) {
      exchange.Answer.Error = "Redirected too often";
      return false;
    }
    // Discards the body of the redirect response, or the next one would be appended to it.
    exchange.Answer = {};
    // A finished handle runs again only after it has been removed and added anew; its options are
    // changed in between.
    curl_multi_remove_handle(multi_, easy);
    curl_easy_setopt(easy, CURLOPT_URL, address.c_str());
    if (exchange.TimeoutMilliseconds > 0) {
      curl_off_t microseconds = 0;
      // Curl counts the limit anew for each start, so the time used is taken off: 10000 ms minus
      // 2500000 µs leaves 7500 ms. At least 1 remains, as 0 would mean no limit.
      curl_easy_getinfo(easy, CURLINFO_TOTAL_TIME_T, &microseconds);
      exchange.TimeoutMilliseconds -= static_cast<long>(microseconds / 1000);
      exchange.TimeoutMilliseconds = std::max(exchange.TimeoutMilliseconds, 1L);
      curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, exchange.TimeoutMilliseconds);
    }
    curl_multi_add_handle(multi_, easy);
    return true;
  }

  // No delivery here: `Cancel` has already ended these transfers on the main thread.
  void DropCancelled() {
    for (auto i = exchanges_.begin(); i != exchanges_.end();) {
      i = i->second->Transfer->IsCancelled ? Drop(i) : std::next(i);
    }
  }

  using Exchanges = std::unordered_map<CURL*, std::unique_ptr<Exchange>>;
  // Curl must let go of the handle before the exchange is freed, as it holds pointers into it.
  // Returns the next entry, so that `DropCancelled` can go on.
  Exchanges::iterator Drop(Exchanges::iterator exchange) {
    curl_multi_remove_handle(multi_, exchange->first);
    curl_easy_cleanup(exchange->first);
    return exchanges_.erase(exchange);
  }

  CURLM* multi_;
  std::mutex mutex_;
  std::vector<std::shared_ptr<Transfer>> added_;
  Exchanges exchanges_;  // Only used by the thread until it ends.
  std::atomic<bool> is_stopping_ = false;
  // Declared last, so that all other members exist before `Run` starts.
  std::thread thread_;
};

static std::unique_ptr<TransferThread> transfer_thread;

void WebRequest::SetLine(std::function<void(Delivery)> new_line) { line = std::move(new_line); }

void WebRequest::PinHost(const std::string& name, const std::string& ip_address) {
  pinned_host = name + "::" + ip_address + ":";
}

WebRequest::WebRequest(Method method, std::string address)
    : transfer_(std::make_shared<Transfer>()) {
  transfer_->Method = method;
  transfer_->Address = std::move(address);
}

WebRequest::~WebRequest() {
  if (transfer_) Cancel();
}

void WebRequest::SetBody(Bytes body) { transfer_->Body = std::move(body); }

void WebRequest::SetForm(const Fields& fields) {
  std::string text;
  for (const auto& [name, value] : fields) {
    if (!text.empty()) text += '&';
    text += EncodeFormText(name) + '=' + EncodeFormText(value);
  }
  transfer_->Body = ToBytes(text);
  transfer_->IsForm = true;
}

void WebRequest::SetHeader(std::string_view name, std::string_view value) {
  std::string header(name);
  // The library sends a header without a value if its name is followed by ";".
  header += value.empty() ? ";" : ": " + std::string(value);
  // A line break would end the header and turn the rest of the value into another one.
  if (header.find_first_of("\r\n") != std::string::npos) {
    throw ArgumentException("The header " + std::string(name) + " contains a line break");
  }
  std::string lower(name);
  for (char& c : lower) c = static_cast<char>(std::tolower(static_cast<uint8_t>(c)));
  if (lower == "content-type") transfer_->HasContentType = true;
  transfer_->Headers.push_back(std::move(header));
}

void WebRequest::SetTimeout(float seconds) {
  // Fractions of a millisecond are cut off: 2.5 gives 2500, while a positive value below 0.001
  // gives 0 and thus no total limit.
  transfer_->TimeoutMilliseconds = static_cast<long>(seconds * 1000);
}
void WebRequest::SetMaxBytes(int64_t count) { transfer_->MaxBytes = count; }
void WebRequest::SetLowPriority() { transfer_->HasLowPriority = true; }

Operation WebRequest::Send() {
  if (transfer_->IsSent) throw InvalidOperationException("A web request can be sent only once");
  transfer_->IsSent = true;
  unanswered.insert(transfer_.get());
  // An address without a scheme is a path. The file is read in the background and reported with
  // status 200, so callers needn't tell files from web answers.
  if (transfer_->Address.find("://") == std::string::npos) {
    Background::Run([transfer = transfer_] {
      Answer answer;
      try {
        answer.Body = Files::ReadAll(transfer->Address);
        answer.Status = 200;
      } catch (const FileError& e) {
        answer.Error = e.what();
      }
      Transfer::Deliver(transfer, std::move(answer));
    });
  } else {
    if (!transfer_thread) transfer_thread = std::make_unique<TransferThread>();
    transfer_thread->Add(transfer_);
  }
  return transfer_->Done;
}

// Ends the operation at once with the error "Cancelled" and leaves the clean-up to the thread. The
// flag must be set before the wake-up, or the thread could miss it and sleep on.
void WebRequest::Cancel() {
  if (!transfer_->IsSent || transfer_->Done.IsDone()) return;
  transfer_->IsCancelled = true;
  transfer_->End({"Cancelled", 0, {}});
  if (transfer_thread) transfer_thread->NoticeCancel();
}

bool WebRequest::IsDone() const { return transfer_->Done.IsDone(); }

float WebRequest::GetProgress() const {
  if (IsDone()) return 1;
  const int64_t expected = transfer_->ExpectedBytes;
  if (expected <= 0) return 0;
  return static_cast<float>(transfer_->ReceivedBytes) / static_cast<float>(expected);
}

const std::string& WebRequest::GetError() const { return transfer_->Answer.Error; }
bool WebRequest::IsLost() const { return transfer_->Answer.IsLost; }
int64_t WebRequest::GetStatusCode() const {
  return IsDone() ? transfer_->Answer.Status : transfer_->Status.load();
}
const Bytes& WebRequest::GetBytes() const { return transfer_->Answer.Body; }
Bytes WebRequest::TakeBytes() { return std::exchange(transfer_->Answer.Body, {}); }

std::string_view WebRequest::GetText() const {
  std::string_view text = AsText(transfer_->Answer.Body);
  // Skips the UTF-8 byte order mark. The view points into the body, so it must not be used after
  // `TakeBytes` or the end of the request.
  if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
  return text;
}

const std::string& WebRequest::GetAddress() const { return transfer_->Address; }

bool WebRequest::HasUnanswered() { return !unanswered.empty(); }
// Waits for the thread to end; a later `Send` to a web server would start a new one.
void WebRequest::Stop() { transfer_thread.reset(); }

}  // namespace Pellix::inline Platform
