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

/// What the backend is told and asked about a battle, by a device or by a battle server. Outside of
/// the simulations' steps.
namespace BattleCommandUtils {

using Handler = Corvane::Tarvo::CommandCallback;

/// "unused" where nobody is logged in, as on a battle server.
std::string GetPlayerId();

/// For reports: false, with the reason in the log, if the backend has refused it. The game goes on.
bool TryConsume(Corvane::Tarvo::CommandCallResult& result);

/// A `BattleGetAllPlayerSelectionsResult`, for a battle server.
void SendBattleGetAllPlayerSelections(std::string_view room, Handler handler);
/// A `GetPlayerSelectionResult`.
void SendBattleGetSelection(std::string_view player_id, Handler handler);
void SendBattleGetBotInfo(std::string_view player_id, Handler handler);
/// `args` need no player's id.
void SendArenaBattleEndCommand(TarvoShared::BattleEndArgs args, Handler handler);

/// From the reply to `PlayerMetaUtils::GetBattleEndResults`, whose account takes the place of ours.
/// Null if no match has ended.
std::shared_ptr<TarvoShared::ArenaEndResult> TakeArenaResult(
    Corvane::Tarvo::CommandCallResult& reply);

}  // namespace BattleCommandUtils
}  // namespace Vantor
