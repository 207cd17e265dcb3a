#include "backend/args/arena_args.h"
#include "backend/args/battle_args.h"
#include "backend/args/log_args.h"
#include "platform/text/format.h"
#include "services/command_server/command.h"

namespace Vantor {

namespace {

using namespace TarvoShared;

/// Writes a line to the operators' log, and counts it toward the sender's limits.
void Write(const Call& call, const std::string& text) {
  // All players on this machine have the same address, and would share its limit.
  call.Backend.WriteLog(text, call.PlayerId, call.IsLocal ? "" : call.SenderAddress);
}

void LogLine(Call& call, const LogArgs& args) {
  Write(call, Format("{0}{1} {2}: {3}", call.PlayerId.empty() ? "server " : "", View(args.Severity),
                     View(args.Channel), View(args.Message)));
}

void LogMetric(Call& call, const LogMetricArgs& args) {
  Write(call, Format("METRIC {0} {1}.{2}: {3}", View(args.MetricCategory), View(args.MetricType),
                     View(args.MetricName), args.MetricValue));
}

void LogDisconnect(Call& call, const ArenaOpponentArgs& args) {
  Write(call, Format("lost the connection in battle {0} against {1}", View(args.BattleId),
                     View(args.OpponentId)));
}

/// Only logs the end of a mission. The command "player.mission.end" grants the rewards.
void LogBattle(Call& call, const BattleRegisterArgs& args) {
  Write(call, Format("ended a battle of {0} with {1} stars", View(args.MissionUid), args.Stars));
}

Command WithLogText(Command command) {
  command.HasLogText = true;
  return command;
}

}  // namespace

Commands GetLoggerCommands() {
  using enum Sender;
  Commands commands = {
      WithLogText({"player.log", Device, LogLine}),
      {"player.logMetric", Device, LogMetric},
      {"player.arena.notifyDisconnect", Device, LogDisconnect},
      {"player.battle.register", Device, LogBattle},
      WithLogText({"external2.log", BattleServer, LogLine}),
  };
  for (Command& command : commands) command.IsOnlyLogged = true;
  return commands;
}

}  // namespace Vantor
