/*
 * Builds the authentication commands and runs them on the request queue. `AuthHelper` checks that
 * it has an identity where one is needed, lets `AuthUtils` build the command, and wraps the
 * caller's callback with a step that parses the reply. That step writes the id, secret or auth key
 * into the queue before the caller hears of the outcome, so a callback can rely on the queue being
 * up to date after a success.
 */
#include "backend/client/auth_helper.h"

#include <utility>

#include "backend/client/request_queue.h"
#include "backend/records/auth_records.h"
#include "platform/system/clock.h"
#include "platform/system/crypto.h"

namespace Corvane::Tarvo::inline Client {

using Pellix::AsBytes;
using Pellix::Crypto;

static CommandDescriptor MakeAuthCommand(const char* name, AnyRecord args,
                                         CommandCallback callback) {
  return CommandDescriptor()
      .SetCommandName(name)
      .SetArgs(std::move(args))
      .SetCallback(std::move(callback))
      .DisableReplays();
}

CommandDescriptor AuthUtils::GeneratePlayer(CommandCallback callback) {
  return MakeAuthCommand(AUTH_GENERATE_PLAYER_END_POINT, JsonGeneratePlayerCommand(),
                         std::move(callback));
}

CommandDescriptor AuthUtils::RegisterPlayerAndGetAuthToken(const std::string& player_id,
                                                           const std::string& player_secret,
                                                           CommandCallback callback) {
  // Registration carries the secret itself beside the token derived from it, whereas
  // `GetAuthToken` sends only the token.
  return MakeAuthCommand(
      AUTH_REGISTER_PLAYER_END_POINT,
      JsonGenPlayerAndGetAuthTokenCommand{player_id, player_secret,
                                          CreateRequestToken(player_id, player_secret)},
      std::move(callback));
}

CommandDescriptor AuthUtils::GetAuthToken(const std::string& player_id,
                                          const std::string& player_secret,
                                          CommandCallback callback) {
  return MakeAuthCommand(
      AUTH_GET_TOKEN_END_POINT,
      JsonGetAuthTokenCommand{player_id, CreateRequestToken(player_id, player_secret)},
      std::move(callback));
}

std::string AuthUtils::CreateRequestToken(const std::string& player_id,
                                          std::string_view player_secret) {
  // Serialized once, because the signature covers these exact bytes: building the payload again
  // for sending could pick up a later second and no longer match.
  const std::string payload = TypeSerializer::SerializeToString(
      RequestTokenKey{player_id, Pellix::Clock::GetUtcNow().ToUnixSeconds()});
  // The hex signature can't contain a dot, so the first dot marks where the payload begins.
  return Crypto::ToBase64(AsBytes(Sign(payload, player_secret) + "." + payload));
}

std::string AuthUtils::Sign(std::string_view payload, std::string_view player_secret) {
  // The secret's text is used as the key byte for byte, without decoding. The 32 bytes of the HMAC
  // become 64 hex digits.
  return Crypto::ToHex(Crypto::HmacSha256(AsBytes(player_secret), AsBytes(payload)));
}

std::string AuthUtils::ConsumeToken(CommandCallResult& result) {
  const JsonValue value = JsonParser::Parse(result.Consume().Text);
  // The reply must be a bare JSON string; an object, a number or null gives a null pointer here
  // and is refused like an empty token.
  const auto* token = std::get_if<std::string>(&value);
  if (!token || token->empty()) throw ProtocolException("The backend has sent no auth token.");
  return *token;
}

/// Reports to the callback whether `store` accepted the result.
static CommandCallback Completion(CommandCallback store, AuthHelper::AuthHelperCallback callback) {
  return [store = std::move(store), callback = std::move(callback)](CommandCallResult& result) {
    std::exception_ptr error;
    try {
      // Throws if the command failed or its reply is unusable. Either way the exception is kept
      // for the callback instead of leaving this function.
      store(result);
    } catch (const std::exception&) {
      error = std::current_exception();
    }
    // A failed command is skipped before the callback runs, so the failure reaches the caller only
    // through `error`.
    if (result.HasFailed()) result.Skip();
    callback(error);
  };
}

AuthHelper::AuthHelper(RequestQueue& queue, std::string player_id, std::string player_secret)
    : queue_(queue), player_id_(std::move(player_id)), player_secret_(std::move(player_secret)) {}

void AuthHelper::RequireIdentity(std::string_view operation) const {
  if (!player_id_.empty() && !player_secret_.empty()) return;
  throw Pellix::InvalidOperationException(Pellix::Format(
      "Can't {0} without a valid player {1}.", operation, player_id_.empty() ? "id" : "secret"));
}

void AuthHelper::GeneratePlayer(AuthHelperCallback callback) {
  // Captures the queue itself and not `this`, since the helper may be gone when the reply arrives.
  const auto store = [&queue = queue_](CommandCallResult& result) {
    const auto identity = result.Consume<JsonGeneratePlayerResponse>();
    // Missing and empty values count alike, and both are checked before either is stored, so the
    // queue never gets a new id without its secret.
    if (!identity || identity->PlayerId.value_or("").empty() ||
        identity->Secret.value_or("").empty()) {
      throw ProtocolException("The backend has sent no player id and secret.");
    }
    queue.SetPlayerId(*identity->PlayerId);
    queue.SetPlayerSecret(*identity->Secret);
  };
  queue_.CallCommand(AuthUtils::GeneratePlayer(Completion(store, std::move(callback))));
}

void AuthHelper::RegisterPlayer(AuthHelperCallback callback) {
  // Throws before anything is queued; the callback is not called in that case.
  RequireIdentity("register player");
  // Copies the helper, because its id and secret are needed once more when the reply arrives. The
  // copy refers to the same queue.
  const auto store = [helper = *this](CommandCallResult& result) {
    // Comes first: if there is no token, this throws and the queue keeps its former id and secret.
    helper.queue_.SetAuthKey(AuthUtils::ConsumeToken(result));
    helper.queue_.SetPlayerId(helper.player_id_);
    helper.queue_.SetPlayerSecret(helper.player_secret_);
  };
  queue_.CallCommand(AuthUtils::RegisterPlayerAndGetAuthToken(
      player_id_, player_secret_, Completion(store, std::move(callback))));
}

void AuthHelper::UpdateAuthToken(AuthHelperCallback callback) {
  RequireIdentity("update auth token");
  const auto store = [&queue = queue_](CommandCallResult& result) {
    queue.SetAuthKey(AuthUtils::ConsumeToken(result));
  };
  queue_.CallCommand(
      AuthUtils::GetAuthToken(player_id_, player_secret_, Completion(store, std::move(callback))));
}

}  // namespace Corvane::Tarvo::inline Client
