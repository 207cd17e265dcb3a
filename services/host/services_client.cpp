/*
 * Sends HTTP requests to running services with libcurl and waits for each reply. `Get` and `Post`
 * return whatever came back, while `Send` wraps one command in a batch and unpacks its single
 * response.
 */
#include "services/host/services_client.h"

#include <curl/curl.h>

#include <utility>

#include "backend/client/batch_request_queue.h"
#include "services/host/local_services.h"

namespace Vantor {

ServicesClient::ServicesClient(const std::string& address)
    : address_(address), client_(curl_easy_init(), &curl_easy_cleanup) {}

ServicesClient::~ServicesClient() = default;

// libcurl takes any return value other than the number of bytes received as an error and aborts
// the transfer.
static size_t Append(const char* data, size_t, size_t size, void* text) {
  static_cast<std::string*>(text)->append(data, size);
  return size;
}

ServicesClient::Reply ServicesClient::Ask(const std::string& path, const std::string* body) {
  constexpr long kSeconds = 30;
  CURL* const client = client_.get();
  Reply reply;
  curl_easy_setopt(client, CURLOPT_URL, (address_ + path).c_str());
  // Otherwise libcurl would resolve "/../" in the path before sending it.
  curl_easy_setopt(client, CURLOPT_PATH_AS_IS, 1L);
  curl_easy_setopt(client, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(client, CURLOPT_TIMEOUT, kSeconds);
  curl_easy_setopt(client, CURLOPT_WRITEFUNCTION, &Append);
  curl_easy_setopt(client, CURLOPT_WRITEDATA, &reply.Body);
  if (body) {
    // With an explicit size, a body may contain zero bytes. libcurl doesn't copy the body, so it
    // must stay alive until the request is done.
    curl_easy_setopt(client, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body->size()));
    curl_easy_setopt(client, CURLOPT_POSTFIELDS, body->data());
  } else {
    // Options persist on the reused handle, so a GET after a POST must switch the method back.
    curl_easy_setopt(client, CURLOPT_HTTPGET, 1L);
  }
  // Drops a partly received body, so that status 0 comes with an empty one.
  if (curl_easy_perform(client) != CURLE_OK) return {};
  long status = 0;
  curl_easy_getinfo(client, CURLINFO_RESPONSE_CODE, &status);
  reply.HttpStatus = static_cast<int>(status);
  return reply;
}

ServicesClient::Reply ServicesClient::Get(const std::string& path) { return Ask(path, nullptr); }

ServicesClient::Reply ServicesClient::Post(const std::string& body) {
  return Ask(LocalServices::COMMANDS_PATH, &body);
}

Corvane::Tarvo::JsonCommandResponse ServicesClient::Send(Corvane::Tarvo::JsonCommand command,
                                                         Corvane::Tarvo::OptionalText auth_key) {
  // Copied for the error message, because `command` is moved away below.
  const std::string action = command.Action.value_or("");
  Corvane::Tarvo::JsonRequest request;
  request.AuthKey = std::move(auth_key);
  request.Commands = std::vector{std::move(command)};
  const Reply reply = Post(Corvane::Tarvo::BatchRequestQueue::GetBatchRequestData(request));
  if (reply.HttpStatus == 200) {
    auto batch =
        Tarvo::XRQJsonAdapter::DeserializeFromString<Corvane::Tarvo::JsonBatchResponse>(reply.Body);
    if (batch.Data && batch.Data->size() == 1) return std::move(batch.Data->front());
  }
  // Also reached if the status isn't 200 or the batch doesn't hold exactly one response.
  throw Corvane::Tarvo::ServerNotReachableException("The services have not answered " + action);
}

}  // namespace Vantor
