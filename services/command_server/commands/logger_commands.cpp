#include "backend/args/arena_args.h"
#include "backend/args/battle_args.h"
#include "backend/args/log_args.h"
#include "platform/text/format.h"
#include "services/command_server/command.h"

namespace Vantor {

namespace {

using namespace TarvoShared;

void LogLine(Call& call, const LogArgs& args) {
  call.Backend.WriteLog(Format("{0}{1} {2}: {3}", call.PlayerId.empty() ? "server " : "",
                               View(args.Severity), View(args.Channel), View(args.Message)),
                        call.PlayerId);
}

void LogMetric(Call& call, const LogMetricArgs& args) {
  call.Backend.WriteLog(Format("METRIC {0} {1}.{2}: {3}", View(args.MetricCategory),
                               View(args.MetricType), View(args.MetricName), args.MetricValue),
                        call.PlayerId);
}

void LogDisconnect(Call& call, const ArenaOpponentArgs& args) {
  call.Backend.WriteLog(Format("lost the connection in battle {0} against {1}", View(args.BattleId),
                               View(args.OpponentId)),
                        call.PlayerId);
}

/// Only logs the end of a mission. The mission's rewards are granted by the command "mission.end".
void LogBattle(Call& call, const BattleRegisterArgs& args) {
  call.Backend.WriteLog(
      Format("ended a battle of {0} with {1} stars", View(args.MissionUid), args.Stars),
      call.PlayerId);
}

}  // namespace

Commands GetLoggerCommands() {
  using enum Sender;
  return {
      {"player.log", Device, LogLine},
      {"player.logMetric", Device, LogMetric},
      {"player.arena.notifyDisconnect", Device, LogDisconnect},
      {"player.battle.register", Device, LogBattle},
      {"external2.log", BattleServer, LogLine},
  };
}

}  // namespace Vantor
