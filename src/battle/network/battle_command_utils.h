#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "backend/client/command.h"

namespace Vantor {

namespace TarvoShared {
struct ArenaEndResult;
struct BattleEndArgs;
}

/// The backend's commands about battles, for devices and battle servers.
namespace BattleCommandUtils {

using Handler = Corvane::Tarvo::CommandCallback;

/// The player's id; "unused" without a login, as on a battle server.
std::string GetPlayerId();

/// Reads the reply to a report. If the backend has refused the report, logs the reason and returns
/// false; the game continues.
bool TryConsume(Corvane::Tarvo::CommandCallResult& result);
/// For the reply to a report that the backend has refused: sends the report again after some
/// seconds. The callback then runs again.
void Resend(Corvane::Tarvo::CommandCallResult& result);

/// For a battle server. Answered with a `BattleGetAllPlayerSelectionsResult`.
void SendBattleGetAllPlayerSelections(std::string_view room, Handler handler);
/// Answered with a `GetPlayerSelectionResult`.
void SendBattleGetSelection(std::string_view player_id, Handler handler);
void SendBattleGetBotInfo(std::string_view player_id, Handler handler);
/// Sets `args.PlayerId` before sending.
void SendArenaBattleEndCommand(TarvoShared::BattleEndArgs args, Handler handler);

/// Asks for the result of the player's last match, and replaces the account by the one in the
/// reply. While the backend has no result, asks up to `retries` more times, a second apart, with
/// the input disabled. `on_result` gets null if there is none.
void GetArenaResult(int retries,
                    std::function<void(std::shared_ptr<TarvoShared::ArenaEndResult>)> on_result);

}  // namespace BattleCommandUtils
}  // namespace Vantor
