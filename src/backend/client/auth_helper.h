#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "backend/client/command.h"

namespace Corvane::Tarvo::inline Client {

class RequestQueue;

/// The commands by which a device gets an identity and proves it.
namespace AuthUtils {

inline constexpr const char* AUTH_GENERATE_PLAYER_END_POINT = "auth.preauth.generatePlayer";
inline constexpr const char* AUTH_REGISTER_PLAYER_END_POINT =
    "auth.preauth.registerPlayerAndGetAuthToken";
inline constexpr const char* AUTH_GET_TOKEN_END_POINT = "auth.getAuthToken";

CommandDescriptor GeneratePlayer(CommandCallback callback);
CommandDescriptor RegisterPlayerAndGetAuthToken(const std::string& player_id,
                                                const std::string& player_secret,
                                                CommandCallback callback);
CommandDescriptor GetAuthToken(const std::string& player_id, const std::string& player_secret,
                               CommandCallback callback);

/// Proves that the sender knows the secret at this time, without sending it: "signature.payload" in
/// Base64.
std::string CreateRequestToken(const std::string& player_id, std::string_view player_secret);
/// The signature of a request token.
std::string Sign(std::string_view payload, std::string_view player_secret);

/// Reads the token from the result of a command that requests one. Throws `ProtocolException` if
/// there is none: the backend would refuse all commands, and the queue would request tokens for
/// ever.
std::string ConsumeToken(CommandCallResult& result);

}  // namespace AuthUtils

/// Runs the commands of `AuthUtils`, and gives the queue their results.
class AuthHelper {
 public:
  /// `error` is null after a success. Not called if an error stops the queue.
  using AuthHelperCallback = std::function<void(const std::exception_ptr& error)>;

  /// `queue` must outlive the helper, which may be destroyed while its commands are running.
  explicit AuthHelper(RequestQueue& queue, std::string player_id = "",
                      std::string player_secret = "");

  /// Gives the queue a new player id and secret.
  void GeneratePlayer(AuthHelperCallback callback);
  // These give the queue an auth key. They throw `InvalidOperationException` if the helper has no
  // id or secret.

  /// Creates an account with the helper's id and secret, and gives them to the queue.
  void RegisterPlayer(AuthHelperCallback callback);
  void UpdateAuthToken(AuthHelperCallback callback);

 private:
  void RequireIdentity(std::string_view operation) const;

  RequestQueue& queue_;
  std::string player_id_;
  std::string player_secret_;
};

}  // namespace Corvane::Tarvo::inline Client
