#include "services/host/services_client.h"

#include <httplib.h>

#include <utility>

#include "backend/client/batch_request_queue.h"
#include "services/host/local_services.h"

namespace Vantor {

ServicesClient::ServicesClient(const std::string& address)
    : client_(std::make_unique<httplib::Client>(address.substr(0, address.size() - 1))) {
  client_->set_keep_alive(true);
  client_->set_tcp_nodelay(true);
  client_->set_read_timeout(std::chrono::seconds(30));
}

ServicesClient::~ServicesClient() = default;

static ServicesClient::Reply ToReply(httplib::Result result) {
  if (!result) return {};
  return {result->status, std::move(result->body)};
}

ServicesClient::Reply ServicesClient::Get(const std::string& path) {
  return ToReply(client_->Get("/" + path));
}

ServicesClient::Reply ServicesClient::Post(const std::string& body) {
  return ToReply(client_->Post(std::string("/") + LocalServices::COMMANDS_PATH, body,
                               "application/x-www-form-urlencoded"));
}

Corvane::Tarvo::JsonCommandResponse ServicesClient::Send(Corvane::Tarvo::JsonCommand command,
                                                         Corvane::Tarvo::OptionalText auth_key) {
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
  throw Corvane::Tarvo::ServerNotReachableException("The services have not answered " + action);
}

}  // namespace Vantor
