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

/// Who is allowed to send a command.
enum class Sender {
  Anybody,
  /// A device with a valid token for the player in the arguments.
  Device,
  /// Like `Device`, but refused before the account's first login, and after a later login by
  /// another device. The backend stores the account after the command.
  Player,
  /// A battle server. The command must contain the shared secret.
  BattleServer,
  /// A tester's tool on the same machine, with the shared secret.
  Tester,
};

/// Throw this if the sender isn't allowed to run the command. If the command fails for another
/// reason, throw a `RuleException`. Both undo the command's changes.
class Refusal : public Exception {
 public:
  Refusal(Corvane::Tarvo::CommandStatusCode status, const std::string& reason)
      : Exception(reason), Status(status) {}

  Corvane::Tarvo::CommandStatusCode Status;
};

/// Refuses the command if the condition isn't met.
inline void Require(bool is_met, TarvoShared::GameStatus status, const std::string& reason) {
  if (!is_met) throw TarvoShared::ModelException(status, reason);
}

/// Throws if `args` contains unknown fields. For commands that people type by hand, to detect
/// misspelt names.
void RequireKnownKeys(const Corvane::Tarvo::JsonText& args, const Corvane::Tarvo::MetaModel& model);

/// The context of the command that is running.
struct Call {
  /// Adds a message for the game to the reply.
  void AddMessage(std::string_view channel, Corvane::Tarvo::JsonObject message);
  TarvoShared::PlayerModel& GetPlayer() { return *Account->Player; }
  /// Throws a refusal if another device has logged in to the account since the sender's device did.
  void RequireLatestLogin(const struct Account& account) const;

  struct Backend& Backend;
  /// The backend's current time, in milliseconds since 1970. For some commands,
  /// `TarvoShared::GetNow` differs: it returns the time that the game has sent with the command.
  int64_t Now = 0;
  std::string SenderAddress = {};
  /// Whether the sender is on the same machine.
  bool IsLocal = false;
  /// The time of the device's login; empty if it hasn't logged in.
  std::optional<int64_t> LoginTime = {};
  /// The authenticated player. Only set for commands from `Sender::Device` and `Sender::Player`.
  std::string PlayerId = {};
  /// The account that the command changes. For commands from `Sender::Player`, it is already open.
  /// Other commands, such as the login, can open an account if they need one.
  std::optional<OpenAccount> Account = {};
  /// The messages for the reply, by channel.
  std::map<std::string, Corvane::Tarvo::JsonArray, std::less<>> Messages = {};
};

/// The definition of a command.
struct Command {
  /// Whether the game sends a checksum of its player model from before or after the command.
  /// `After` is for commands that the game has already applied to its own model. With
  /// `AfterPayment`, the command also fails if the checksums differ and the game was started with
  /// older content, because it may have shown an old price.
  enum class Checksum { None, Before, After, AfterPayment };

  /// `run` implements the command. It takes the `Call` and the parsed arguments, and returns the
  /// result or nothing.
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

  /// Serializes the command's result. Call it after storing the account, because storing can still
  /// change the result.
  using Writer = std::function<std::string()>;

  bool IsPredicted() const { return Compares >= Checksum::After; }

  std::string_view Name;
  Sender From;
  Checksum Compares;
  std::function<Writer(Call&, const Corvane::Tarvo::JsonText& args)> Run;
  /// Whether the command only writes to the operators' log. Its reply isn't stored, so a repeated
  /// command is logged again.
  bool IsOnlyLogged = false;
  /// Whether the arguments may be long, because they contain a log message. Other long arguments
  /// would take too much time to parse.
  bool HasLogText = false;
};

using Commands = std::vector<Command>;

/// Returns the command with this name; null if there is none. `command.cpp` must list all
/// functions below. Otherwise their commands aren't found.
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
