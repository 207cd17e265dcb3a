/*
 * Looks up commands by name, and holds checks and message handling that commands share while they
 * run. The first lookup builds the table from the lists of all command groups; later ones only
 * search it.
 */
#include "services/command_server/command.h"

#include <algorithm>
#include <map>

namespace Vantor {

void RequireKnownKeys(const Corvane::Tarvo::JsonText& args,
                      const Corvane::Tarvo::MetaModel& model) {
  const std::optional<Corvane::Tarvo::JsonObject> values =
      Tarvo::XRQJsonAdapter::ToDictionary(args.Text);
  // Without a dictionary there are no names to check. `Command::Run` parses the same text next.
  if (!values) return;
  for (const Corvane::Tarvo::JsonMember& value : *values) {
    const auto is_it = [&](const auto& property) { return property.GetJsonName() == value.Key; };
    Require(std::ranges::any_of(model.GetProperties(), is_it),
            TarvoShared::GameStatus::InvalidArgument, Format("There is no \"{0}\"", value.Key));
  }
}

void Call::AddMessage(std::string_view channel, Corvane::Tarvo::JsonObject message) {
  Corvane::Tarvo::JsonObject entry;
  entry.Add("messageId", std::string(channel));
  entry.Add("messageTime", Now);
  entry.Add("message", std::move(message));
  Messages[std::string(channel)].push_back(std::move(entry));
}

void Call::RequireLatestLogin(const struct Account& account) const {
  // A sender without a login time passes. Otherwise the times must be equal, so an earlier stored
  // login is refused too.
  if (!LoginTime || *LoginTime == account.LoginTime) return;
  throw Refusal(Corvane::Tarvo::CommandStatusCode::LoginTimeMismatch,
                "The player has logged in elsewhere");
}

const Command* FindCommand(std::string_view name) {
  static const std::map<std::string_view, Command> kCommands = [] {
    std::map<std::string_view, Command> commands;
    for (const auto get_list : {
             GetLoginCommands,
             GetPlayerCommands,
             GetSocialCommands,
             GetStoreCommands,
             GetArenaCommands,
             GetMatchCommands,
             GetAllianceCommands,
             GetLoggerCommands,
             GetLocalCommands,
         }) {
      // Of two commands with the same name, `emplace` keeps the first. The key is only a view, so
      // the name's characters must outlive this temporary list.
      for (const Command& command : get_list()) commands.emplace(command.Name, command);
    }
    return commands;
  }();
  const auto found = kCommands.find(name);
  return found == kCommands.end() ? nullptr : &found->second;
}

}  // namespace Vantor
