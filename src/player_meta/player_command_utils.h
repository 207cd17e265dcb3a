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

/// A command for the backend. `TarvoClient` fills in the player's id and the checksum.
struct PlayerCommand {
  std::string_view Suffix;
  Corvane::Tarvo::AnyRecord Args = TarvoShared::PlayerIdArgs();
  Corvane::Tarvo::CommandCallback OnReply = {};
  /// See `TarvoClient::CallBlockingCommand`.
  bool IsBlocking = false;
  /// Refusals that `OnReply` handles, so that they don't end the connection.
  Corvane::Tarvo::Statuses Expected = {};
  /// The command's name begins with "guild." instead of "player.".
  bool IsAboutGuild = false;
};

/// Sends the player's commands. Functions named `Send…` throw without a connection.
namespace PlayerCommandUtils {

using Handler = Corvane::Tarvo::CommandCallback;

/// 768: the social account is another player's. 769: the player has another on that network.
inline const Corvane::Tarvo::Statuses ASSOCIATE_ERRORS = {768, 769};

/// The id that is stored on the device.
std::string GetPlayerId();
/// Throws if there is no connection to the backend.
TarvoClient& GetClient();

void Send(PlayerCommand command);

// `Request` and `Predict` log exceptions and then return false.

/// For commands that only the backend can evaluate.
bool Request(PlayerCommand command);
/// Applies `rule` to the local account, sends the resulting events, queues the command, and calls
/// `then`. The backend applies the same rule later, with the same time. Observers of the events
/// must not send commands at once, since these would reach the backend before this one.
bool Predict(PlayerCommand command, const std::function<void(TarvoShared::PlayerModel&)>& rule,
             const std::function<void()>& then = {});
/// Like `Predict`, but passes exceptions on.
void PredictOrThrow(PlayerCommand command,
                    const std::function<void(TarvoShared::PlayerModel&)>& rule);

/// A handler that sends the client event `id` after the reply, even a refusal.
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
