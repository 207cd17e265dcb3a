/*
 * Turns commands into a batch, hands it to `Post` as text and parses the reply before returning.
 * The constructor first obtains an account, whose id and secret `LogIn` trades for a token.
 * `LogIn` then stores the token, the login time and the account model, and later batches and
 * checksums draw on these. So `Make` can fill in a checksum only once `Model` is set.
 */
#include "testing/test_player.h"

#include <atomic>
#include <utility>

#include "backend/args/account_args.h"
#include "backend/client/auth_helper.h"
#include "backend/client/batch_request_queue.h"
#include "backend/player_model_serializer.h"
#include "backend/records/auth_records.h"
#include "backend/records/server_messages.h"
#include "shared_support/hashes.h"

namespace Vantor {

using Corvane::Tarvo::JsonCommand;
using Tarvo::XRQJsonAdapter;

TestPlayer::TestPlayer(Transport transport) : Post(std::move(transport)) {
  const auto identity =
      Ask<Corvane::Tarvo::JsonGeneratePlayerResponse>("auth.preauth.generatePlayer");
  Id = identity.PlayerId.value();
  Secret = identity.Secret.value();
  LogIn();
}

TarvoShared::LoginResult TestPlayer::LogIn() {
  using namespace Corvane::Tarvo;
  // The requests for the token and the login must not carry the time of an earlier login.
  LoginTime.reset();
  AuthKey = Ask<OptionalText>(
      "auth.getAuthToken", JsonGetAuthTokenCommand{Id, AuthUtils::CreateRequestToken(Id, Secret)});
  // Not `Ask`, which returns only the result: the login time comes in a message beside it.
  const Response response = Send("player.login", TarvoShared::LoginArgs());
  const JsonValue& message = std::get<JsonArray>(*response.Messages.value().Find("login")).at(0);
  LoginTime = XRQJsonAdapter::FromInternalRep<LoginMessage>(message).Message->LoginTime;
  auto result = XRQJsonAdapter::FromInternalRep<TarvoShared::LoginResult>(response.Result);
  Model = result.PlayerModel;
  return result;
}

JsonCommand TestPlayer::Make(std::string action, Corvane::Tarvo::AnyRecord args) {
  // Shared by all players of the process, so no two commands get the same id or token. The first
  // has id 1 and token "1".
  static std::atomic<int64_t> last_request_id = 0;
  auto* common = args.As<TarvoShared::PlayerIdArgs>();
  if (common && !common->PlayerId) common->PlayerId = Id;
  // Covers `Model` as it is now; changes made after this call are not in the checksum.
  if (auto* checked = args.As<TarvoShared::PlayerIdChecksumArgs>()) {
    checked->Checksum =
        Portway::SharedUtils::PlayerModelHash(Tarvo::PlayerModelSerializer::Serialize(*Model));
  }
  JsonCommand command;
  command.Time = Pellix::DateTime::FromUnixSeconds(0);
  command.RequestId = ++last_request_id;
  command.Token = std::to_string(command.RequestId);
  command.Action = std::move(action);
  command.Args = std::move(args);
  return command;
}

std::vector<TestPlayer::Response> TestPlayer::Send(std::vector<JsonCommand> commands) {
  const std::string reply = Post(Corvane::Tarvo::BatchRequestQueue::GetBatchRequestData(
      {AuthKey, std::move(commands), LoginTime, {}}));
  return XRQJsonAdapter::DeserializeFromString<Corvane::Tarvo::JsonBatchResponse>(reply)
      .Data.value();
}

}  // namespace Vantor
