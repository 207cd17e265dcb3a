#include "services/command_server/command.h"

#include <map>

namespace Vantor {

void Call::AddMessage(std::string_view channel, Corvane::Tarvo::JsonObject message) {
  Corvane::Tarvo::JsonObject entry;
  entry.Add("messageId", std::string(channel));
  entry.Add("messageTime", Now);
  entry.Add("message", std::move(message));
  Messages[std::string(channel)].push_back(std::move(entry));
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
      for (const Command& command : get_list()) commands.emplace(command.Name, command);
    }
    return commands;
  }();
  const auto found = kCommands.find(name);
  return found == kCommands.end() ? nullptr : &found->second;
}

}  // namespace Vantor
