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

/// The backend's commands about battles, for devices and battle servers. To be called between the
/// simulations' steps.
namespace BattleCommandUtils {

using Handler = Corvane::Tarvo::CommandCallback;

/// "unused" without a login, as on a battle server.
std::string GetPlayerId();

/// For reports: false, with the reason in the log, if the backend has refused it. The game
/// continues.
bool TryConsume(Corvane::Tarvo::CommandCallResult& result);

/// A `BattleGetAllPlayerSelectionsResult`, for a battle server.
void SendBattleGetAllPlayerSelections(std::string_view room, Handler handler);
/// A `GetPlayerSelectionResult`.
void SendBattleGetSelection(std::string_view player_id, Handler handler);
void SendBattleGetBotInfo(std::string_view player_id, Handler handler);
/// `args` need no player's id.
void SendArenaBattleEndCommand(TarvoShared::BattleEndArgs args, Handler handler);

/// Reads the reply to `PlayerMetaUtils::GetBattleEndResults`, and replaces the account by the
/// reply's. Null if no match has ended.
std::shared_ptr<TarvoShared::ArenaEndResult> TakeArenaResult(
    Corvane::Tarvo::CommandCallResult& reply);

}  // namespace BattleCommandUtils
}  // namespace Vantor
