#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "backend/args/player_id_args.h"
#include "backend/client/command_status_code.h"
#include "backend/xrq_json_adapter.h"
#include "player_model/rule_exception.h"
#include "services/command_server/account.h"
#include "services/command_server/backend.h"

namespace Vantor {

/// Who may send a command.
enum class Sender {
  Anybody,
  /// A device with the token of the player that the arguments name.
  Device,
  /// The same after a login, unless another device has logged in since. The player's account is
  /// open, and is stored afterwards.
  Player,
  /// With the shared secret.
  BattleServer,
  /// With the shared secret, from the same machine.
  Tester,
};

/// Ends a command with a status that the client itself knows. Those of the game are thrown as a
/// `RuleException`. Either way, nothing that the command has stored stays.
class Refusal : public Exception {
 public:
  Refusal(Corvane::Tarvo::CommandStatusCode status, const std::string& reason)
      : Exception(reason), Status(status) {}

  Corvane::Tarvo::CommandStatusCode Status;
};

/// Refuses the command unless it is met.
inline void Require(bool is_met, TarvoShared::GameStatus status, const std::string& reason) {
  if (!is_met) throw TarvoShared::ModelException(status, reason);
}

/// Refuses what was typed by hand if a name in it is misspelt.
void RequireKnownKeys(const Corvane::Tarvo::JsonText& args, const Corvane::Tarvo::MetaModel& model);

/// One command while it runs.
struct Call {
  /// Adds a message for the game to the reply.
  void AddMessage(std::string_view channel, Corvane::Tarvo::JsonObject message);
  TarvoShared::PlayerModel& GetPlayer() { return *Account->Player; }
  /// Refuses the device if another one has logged in since it did.
  void RequireLatestLogin(const struct Account& account) const;

  struct Backend& Backend;
  /// The backend's time. The rules may run at an earlier one: that of the game's prediction.
  int64_t Now = 0;
  std::string SenderAddress = {};
  /// From the same machine.
  bool IsLocal = false;
  /// Time of the device's login; none before it.
  std::optional<int64_t> LoginTime = {};
  /// Proven, for a device or a player; else empty.
  std::string PlayerId = {};
  /// For a player.
  std::optional<OpenAccount> Account = {};
  /// By channel.
  std::map<std::string, Corvane::Tarvo::JsonArray, std::less<>> Messages = {};
};

/// A row of a list of commands.
struct Command {
  /// The game has run the command's rule already, and sends the checksum of what came of it; or it
  /// waits for the answer, and sends that of the account as it was. Others than players send none.
  enum class Checksum { None, After, Before };

  /// `run` is a function of `Call&` and the record of the arguments. It returns its result, or
  /// nothing.
  template <class Result, class Args>
  Command(std::string_view name, Sender sender, Result (*run)(Call&, const Args&),
          Checksum checksum = std::is_base_of_v<TarvoShared::PlayerIdChecksumArgs, Args>
                                  ? Checksum::After
                                  : Checksum::None)
      : Name(name), From(sender), Compares(sender == Sender::Player ? checksum : Checksum::None) {
    using Json = Tarvo::XRQJsonAdapter;
    Run = [run, sender](Call& call, const Corvane::Tarvo::JsonText& text) -> Writer {
      if (sender == Sender::Tester) {
        RequireKnownKeys(text, Corvane::Tarvo::MetaModel::Of<Args>());
      }
      const auto args = Json::FromInternalRep<Args>(text);
      if constexpr (std::is_void_v<Result>) {
        run(call, args);
        return [] { return std::string("{}"); };
      } else {
        return [result = run(call, args)] { return Json::SerializeToString(result); };
      }
    };
  }

  /// Writes the result as JSON, later, since it may share records with the account, which changes
  /// until it is stored.
  using Writer = std::function<std::string()>;

  std::string_view Name;
  Sender From;
  Checksum Compares;
  std::function<Writer(Call&, const Corvane::Tarvo::JsonText& args)> Run;
};

using Commands = std::vector<Command>;

/// Null if there is none of this name. All lists are named in `command.cpp`.
const Command* FindCommand(std::string_view name);

Commands GetLoginCommands();
Commands GetPlayerCommands();
Commands GetSocialCommands();
Commands GetStoreCommands();
Commands GetArenaCommands();
Commands GetMatchCommands();
Commands GetAllianceCommands();
Commands GetLoggerCommands();
Commands GetLocalCommands();

}  // namespace Vantor
