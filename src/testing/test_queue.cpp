/*
 * Gives a real `BatchRequestQueue` executors that send nothing. When the queue executes a request,
 * its executor puts itself at the end of `Unanswered`, and the test then reads or answers the
 * request at the front. `Answer` passes a reply text back through that executor, as if the backend
 * had sent it.
 */
#include "testing/test_queue.h"

#include <utility>

#include "backend/client/http_url.h"

namespace Corvane::Tarvo {

namespace {

class HeldExecutor final : public RequestExecutor {
 public:
  explicit HeldExecutor(TestQueue& test) : test_(test) {}
  void Execute() override { test_.Unanswered.push_back(shared_from_this()); }

 private:
  TestQueue& test_;
};

}  // namespace

TestQueue::TestQueue(RequestQueueSettings settings) {
  settings.BackendUrl = "http://backend/";
  // The queue's callbacks keep `this`, so the object must stay at its address.
  settings.CreateExecutor = [this] { return std::make_shared<HeldExecutor>(*this); };
  settings.ErrorListener = [this](const std::exception_ptr& error) {
    Errors.push_back(Pellix::DescribeException(error));
  };
  Queue = std::make_shared<BatchRequestQueue>(std::move(settings));
}

JsonRequest TestQueue::GetRequest() const {
  const HttpQueryParamCollection form(Unanswered.at(0)->Body);
  return TypeSerializer::DeserializeFromString<JsonRequest>(form.GetValues("batch").at(0));
}

std::string TestQueue::DescribeRequest() const {
  if (Unanswered.empty()) return "";
  std::string text;
  const JsonRequest request = GetRequest();
  for (const JsonCommand& command : *request.Commands) {
    text +=
        Pellix::Format("{0}{1}#{2}", text.empty() ? "" : " ", *command.Action, command.RequestId);
  }
  return text;
}

void TestQueue::Answer(std::string text) {
  const std::shared_ptr<RequestExecutor> executor = Unanswered.at(0);
  // Removed before the reply is delivered, since the queue may react by executing its next
  // request, which changes the list.
  Unanswered.erase(Unanswered.begin());
  executor->ExecuteSuccess(std::move(text));
}

void TestQueue::Answer(std::vector<JsonCommandResponse> responses, int64_t server_seconds) {
  // Refers into the oldest executor, which stays in the list until the last statement.
  const Batch& commands = Unanswered.at(0)->Commands;
  JsonCommandResponse success;
  success.Result.Text = "{}";
  // Fills up or cuts the list to one response per command: with three commands and one response,
  // the second and third succeed.
  responses.resize(commands.size(), success);
  for (size_t i = 0; i < commands.size(); i++) {
    // Overwrites the ids, so callers need not set them.
    responses[i].RequestId = static_cast<int32_t>(commands[i]->GetRequestId());
  }
  Answer(TypeSerializer::SerializeToString(JsonBatchResponse{
      1, std::move(responses), "", Pellix::DateTime::FromUnixSeconds(server_seconds)}));
}

}  // namespace Corvane::Tarvo
