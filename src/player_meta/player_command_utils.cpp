#include "player_meta/player_command_utils.h"

#include "backend/args/account_args.h"
#include "backend/client/connection/tarvo_client.h"
#include "content/configs/pref_constants.h"
#include "core/logging/debug.h"
#include "game/event_observers.h"
#include "platform/system/preferences.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/shared_context.h"

namespace Vantor::PlayerCommandUtils {

std::string GetPlayerId() { return Preferences::GetText(PrefConstants::GetPlayerIdPref()); }

TarvoClient& GetClient() {
  TarvoClient* client = TarvoClient::GetInstance();
  if (!client) throw InvalidOperationException("There is no connection to the backend");
  return *client;
}

void Send(PlayerCommand command) {
  TarvoClient& client = GetClient();
  CommandDescriptor descriptor =
      command.IsAboutGuild ? client.CreateNewGuildCommand(command.Suffix, std::move(command.Args))
                           : client.CreateNewCommand(command.Suffix, std::move(command.Args));
  if (command.OnReply) descriptor.SetCallback(std::move(command.OnReply));
  descriptor.AddExpectedStatus(command.Expected);
  if (command.IsBlocking) {
    client.CallBlockingCommand(std::move(descriptor));
  } else {
    client.CallCommand(descriptor);
  }
}

bool Request(PlayerCommand command) {
  return Debug::Guard([&] {
    PlayerMetaUtils::UpdateTime();
    Send(std::move(command));
  });
}

void PredictOrThrow(PlayerCommand command,
                    const std::function<void(TarvoShared::PlayerModel&)>& rule) {
  PlayerMetaUtils::UpdateTime();
  const TarvoShared::HeldTime second(TarvoShared::ContextLocator::GetContext());
  const auto player = PlayerMetaUtils::GetPlayer();
  rule(*player);
  PlayerMetaUtils::FlushEvents();
  Send(std::move(command));
}

bool Predict(PlayerCommand command, const std::function<void(TarvoShared::PlayerModel&)>& rule,
             const std::function<void()>& then) {
  return Debug::Guard([&] {
    PredictOrThrow(std::move(command), rule);
    if (then) then();
  });
}

Handler Announce(EventId id) {
  return [id](CommandCallResult&) { SendClientEvent(id); };
}

void SendGetPlayerPublicCommand(const std::vector<std::string>& player_ids, Handler handler) {
  TarvoShared::PublicPlayersArgs args;
  args.PublicPlayerIds.emplace(player_ids.begin(), player_ids.end());
  Send({"getPublicPlayers", std::move(args), std::move(handler)});
}

template <class Args = TarvoShared::SocialAccountArgs>
static Args MakeSocialArgs(std::string_view network, const Corvane::Tarvo::JsonObject& account) {
  Args args;
  args.NetworkKey = network;
  args.NetworkCredentials = account;
  return args;
}

void SendGetPlayerIdForSocialAccountCommand(std::string_view network,
                                            const Corvane::Tarvo::JsonObject& account,
                                            Handler handler) {
  Send({"social.network.getPlayerId", MakeSocialArgs(network, account), std::move(handler)});
}

void SendAssociateSocialAccountCommand(std::string_view network,
                                       const Corvane::Tarvo::JsonObject& account, Handler handler) {
  Send({.Suffix = "social.network.associate",
        .Args = MakeSocialArgs(network, account),
        .OnReply = std::move(handler),
        .Expected = ASSOCIATE_ERRORS});
}

void SendReassociateSocialAccountCommand(std::string_view network,
                                         const Corvane::Tarvo::JsonObject& account,
                                         std::string_view old_player_id, Handler handler) {
  auto args = MakeSocialArgs<TarvoShared::ReassociateSocialArgs>(network, account);
  args.OtherPlayerId = old_player_id;
  Send({"social.network.reassociate", std::move(args), std::move(handler)});
}

void SendDisassociateSocialAccountCommand(std::string_view network, Handler handler) {
  TarvoShared::SocialDisasscoiateArgs args;
  args.NetworkKey = network;
  Send({"social.network.disassociate", std::move(args), std::move(handler)});
}

}  // namespace Vantor::PlayerCommandUtils
