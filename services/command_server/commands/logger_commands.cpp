#include "backend/args/arena_args.h"
#include "backend/args/battle_args.h"
#include "backend/args/log_args.h"
#include "platform/text/format.h"
#include "services/command_server/command.h"

namespace Vantor {

namespace {

using namespace TarvoShared;

void LogLine(Call& call, const LogArgs& args) {
  call.Backend.WriteLog(Format("{0} {1} {2}: {3}", call.PlayerId.empty() ? "server" : call.PlayerId,
                               View(args.Severity), View(args.Channel), View(args.Message)));
}

void LogMetric(Call& call, const LogMetricArgs& args) {
  call.Backend.WriteLog(Format("{0} METRIC {1} {2}.{3}: {4}", call.PlayerId,
                               View(args.MetricCategory), View(args.MetricType),
                               View(args.MetricName), args.MetricValue));
}

void LogDisconnect(Call& call, const ArenaOpponentArgs& args) {
  call.Backend.WriteLog(Format("{0} lost the connection in battle {1} against {2}", call.PlayerId,
                               View(args.BattleId), View(args.OpponentId)));
}

/// The rewards came with "mission.end".
void LogBattle(Call& call, const BattleRegisterArgs& args) {
  call.Backend.WriteLog(Format("{0} ended a battle of {1} with {2} stars", call.PlayerId,
                               View(args.MissionUid), args.Stars));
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
