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

/// Shows that the sender knows the secret now, without telling it: "signature.payload" in Base64.
std::string CreateRequestToken(const std::string& player_id, std::string_view player_secret);
/// The signature of a request token.
std::string Sign(std::string_view payload, std::string_view player_secret);

/// The result of the two commands that ask for a token. Throws `ProtocolException` if it is none:
/// without one the backend would refuse and the queue ask again, for ever.
std::string ConsumeToken(CommandCallResult& result);

}  // namespace AuthUtils

/// Runs those commands, and gives the queue what they bring.
class AuthHelper {
 public:
  /// Null for a success. After a refusal the queue continues.
  using AuthHelperCallback = std::function<void(const std::exception_ptr& error)>;

  /// The helper may go at once; the queue is used until it calls back.
  explicit AuthHelper(RequestQueue& queue, std::string player_id = "",
                      std::string player_secret = "");

  /// The queue gets a new id and secret.
  void GeneratePlayer(AuthHelperCallback callback);
  // The queue gets an auth key. Both throw `InvalidOperationException` without id or secret.
  /// Makes an account with this id and secret, which the queue gets too.
  void RegisterPlayer(AuthHelperCallback callback);
  void UpdateAuthToken(AuthHelperCallback callback);

 private:
  void RequireIdentity(std::string_view operation) const;

  RequestQueue& queue_;
  std::string player_id_;
  std::string player_secret_;
};

}  // namespace Corvane::Tarvo::inline Client
