#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "backend/args/player_id_args.h"
#include "backend/records/batch_records.h"
#include "backend/results/login_results.h"
#include "backend/xrq_json_adapter.h"

namespace Vantor {

/// A client without a game, which sends any commands to a backend and waits for the replies.
struct TestPlayer {
  using Response = Corvane::Tarvo::JsonCommandResponse;
  /// Sends the body of a request to the backend, and returns the body of the reply.
  using Transport = std::function<std::string(const std::string& body)>;

  /// Creates an account and logs in. Throws if that fails.
  explicit TestPlayer(Transport transport);

  /// Logs in like a starting game: with a new token, even if another device is logged in.
  TarvoShared::LoginResult LogIn();

  /// Builds a command with a new token, but without a time. If `args` have fields for them, sets
  /// the checksum of `Model`, and the player's id unless it is already set.
  Corvane::Tarvo::JsonCommand Make(std::string action, Corvane::Tarvo::AnyRecord args);
  /// Sends the commands in one batch.
  std::vector<Response> Send(std::vector<Corvane::Tarvo::JsonCommand> commands);
  Response Send(std::string action,
                Corvane::Tarvo::AnyRecord args = TarvoShared::PlayerIdChecksumArgs()) {
    return Send({Make(std::move(action), std::move(args))}).at(0);
  }
  /// Sends a command and returns its result. Throws if the command fails.
  template <class Result>
  Result Ask(std::string action, Corvane::Tarvo::AnyRecord args = TarvoShared::PlayerIdArgs()) {
    const Response response = Send(std::move(action), std::move(args));
    if (response.Reason) throw Pellix::Exception(*response.Reason);
    return Tarvo::XRQJsonAdapter::DeserializeFromString<Result>(response.Result.Text);
  }

  Transport Post;
  std::string Id;
  std::string Secret;
  Corvane::Tarvo::OptionalText AuthKey;
  std::optional<int64_t> LoginTime;
  /// The account from the last login, with the test's later changes.
  std::shared_ptr<TarvoShared::PlayerModel> Model;
};

}  // namespace Vantor
