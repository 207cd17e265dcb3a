#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "backend/args/player_id_args.h"
#include "backend/client/command.h"
#include "game/event_id.h"

namespace Vantor {

class TarvoClient;

namespace TarvoShared {
struct PlayerModel;
}

/// The connection adds the player's id and the checksum.
struct PlayerCommand {
  std::string_view Suffix;
  Corvane::Tarvo::AnyRecord Args = TarvoShared::PlayerIdArgs();
  Corvane::Tarvo::CommandCallback OnReply = {};
  /// The player can do nothing until the reply is there.
  bool IsBlocking = false;
  /// Refusals that `OnReply` deals with; any other ends the connection.
  Corvane::Tarvo::Statuses Expected = {};
  /// Of the family "guild." instead of "player.".
  bool IsAboutGuild = false;
};

/// Sends the player's commands. What cannot be sent is thrown, unless it says otherwise.
namespace PlayerCommandUtils {

using Handler = Corvane::Tarvo::CommandCallback;

/// The social account is another player's; the player has another account of that network.
inline const Corvane::Tarvo::Statuses ASSOCIATE_ERRORS = {768, 769};

/// As the device has stored it.
std::string GetPlayerId();
/// Throws if there is none.
TarvoClient& GetClient();

void Send(PlayerCommand command);

// These two log what is thrown, and give false then.

/// For commands that only the backend can evaluate.
bool Request(PlayerCommand command);
/// Applies `rule` to the local account, sends its events, and lets the backend apply it at the same
/// second. `then` runs once the command was queued.
bool Predict(PlayerCommand command, const std::function<void(TarvoShared::PlayerModel&)>& rule,
             const std::function<void()>& then = {});
/// The same without the guard.
void PredictOrThrow(PlayerCommand command,
                    const std::function<void(TarvoShared::PlayerModel&)>& rule);

/// Sends a client event for the reply, whatever that says.
Handler Announce(EventId id);

void SendGetPlayerPublicCommand(const std::vector<std::string>& player_ids, Handler handler);

// `network`: the code of the device's game services. `account`: what these have said.
void SendGetPlayerIdForSocialAccountCommand(std::string_view network,
                                            const Corvane::Tarvo::JsonObject& account,
                                            Handler handler);
void SendAssociateSocialAccountCommand(std::string_view network,
                                       const Corvane::Tarvo::JsonObject& account, Handler handler);
void SendReassociateSocialAccountCommand(std::string_view network,
                                         const Corvane::Tarvo::JsonObject& account,
                                         std::string_view old_player_id, Handler handler);
void SendDisassociateSocialAccountCommand(std::string_view network, Handler handler);

}  // namespace PlayerCommandUtils
}  // namespace Vantor
