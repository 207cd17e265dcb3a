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

/// A command for the backend. The connection adds the player's id and the checksum.
struct PlayerCommand {
  std::string_view Suffix;
  Corvane::Tarvo::AnyRecord Args = TarvoShared::PlayerIdArgs();
  Corvane::Tarvo::CommandCallback OnReply = {};
  /// See `TarvoClient::CallBlockingCommand`.
  bool IsBlocking = false;
  /// Refusals that `OnReply` deals with; any other ends the connection.
  Corvane::Tarvo::Statuses Expected = {};
  /// The command's name begins with "guild." instead of "player.".
  bool IsAboutGuild = false;
};

/// Sends the player's commands. Throws without a connection, unless a comment says otherwise.
namespace PlayerCommandUtils {

using Handler = Corvane::Tarvo::CommandCallback;

/// The social account is another player's (768), or the player has one on that network (769).
inline const Corvane::Tarvo::Statuses ASSOCIATE_ERRORS = {768, 769};

/// The id that is stored on the device.
std::string GetPlayerId();
/// Throws if there is no connection to the backend.
TarvoClient& GetClient();

void Send(PlayerCommand command);

// `Request` and `Predict` log exceptions and then return false.

/// For commands that only the backend can evaluate.
bool Request(PlayerCommand command);
/// Applies `rule` to the local account, sends the resulting events, and queues the command, with
/// which the backend applies the same rule at the same time. Then calls `then`.
bool Predict(PlayerCommand command, const std::function<void(TarvoShared::PlayerModel&)>& rule,
             const std::function<void()>& then = {});
/// Like `Predict`, but passes exceptions on.
void PredictOrThrow(PlayerCommand command,
                    const std::function<void(TarvoShared::PlayerModel&)>& rule);

/// A handler that sends the client event `id` for any reply, even a refusal.
Handler Announce(EventId id);

void SendGetPlayerPublicCommand(const std::vector<std::string>& player_ids, Handler handler);

// `network`: the code of the device's game services. `account`: the credentials that they issued.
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
