#include "chat/relay_chat_wrapper.h"

#include <utility>

#include "content/configs/settings.h"
#include "core/logging/debug.h"
#include "game/game_utils.h"
#include "platform/system/exception.h"
#include "player_model/context/game_constants.h"

namespace Vantor {

RelayChatWrapper::RelayChatWrapper(OnGetMessagesCallback on_messages,
                                   std::function<void()> on_joined)
    : on_messages_(std::move(on_messages)), on_joined_(std::move(on_joined)) {}

void RelayChatWrapper::Connect(const std::string& user_id) {
  user_id_ = user_id;
  stage_ = Stage::Away;
  if (client_) client_->Disconnect();
  reconnect_timer_.Stop();
  const Settings& settings = Settings::GetInstance();
  // Empty if the backend has no chat service.
  if (settings.RelayChatServer.empty()) return;
  try {
    ChatListener& self = *this;
    client_ = std::make_shared<ChatClient>(
        self,
        settings.RelayUseWebsocket != uses_other_protocol_ ? RealtimeProtocol::Tcp
                                                           : RealtimeProtocol::Udp,
        settings.RelayChatServer, settings.RelayChatAppId,
        std::string(GameUtils::GetGameConstantAsString("RELAY_CHAT_WRAPPER_VERSION")), user_id_);
  } catch (const Exception& e) {
    Debug::LogWarningFormat("[Relay Chat] {0}", e.what());
    return OnDisconnected();
  }
  const float tick = GameUtils::GetGameConstantAsFloat("RELAY_CHAT_KEEP_ALIVE_TICK");
  ServiceIn(tick > 0 ? tick : DEFAULT_KEEP_ALIVE_TICK);
}

void RelayChatWrapper::ServiceIn(float seconds) {
  // Not a repeating timer: after the device has slept, that would fire for each missed interval.
  service_timer_.Start(seconds, [this, seconds] {
    const std::shared_ptr<ChatClient> client = client_;
    // Restarts the timer first, since an observer of a message may throw.
    ServiceIn(seconds);
    client->Service();
    if (client_->IsOver()) service_timer_.Stop();
  });
}

void RelayChatWrapper::Reset() {
  // The timer services the client until it has disconnected.
  if (client_) client_->Disconnect();
  stage_ = Stage::Away;
  channel_.clear();
  reconnect_timer_.Stop();
}

void RelayChatWrapper::StartSession(const std::string& channel, const std::string& pass) {
  channel_ = channel;
  pass_ = pass;
  if (stage_ == Stage::Away) return;
  stage_ = Stage::Connected;
  Subscribe();
}

void RelayChatWrapper::Subscribe() {
  const int history =
      TarvoShared::ConstantUtils::Get(TarvoShared::GameConstants::RELAY_CHAT_HISTORY_LENGTH);
  client_->Subscribe(channel_, pass_, history > 0 ? history : DEFAULT_HISTORY_LENGTH);
}

void RelayChatWrapper::PublishMessage(const std::string& text) {
  if (CanPublishMessage()) client_->Publish(channel_, text);
}

void RelayChatWrapper::OnConnected() {
  stage_ = Stage::Connected;
  if (!channel_.empty()) Subscribe();
}

void RelayChatWrapper::OnDisconnected() {
  if (stage_ == Stage::Away) uses_other_protocol_ = !uses_other_protocol_;
  stage_ = Stage::Away;
  // Reconnects by itself, or members who only read would miss messages without noticing.
  reconnect_timer_.Start(RECONNECT_DELAY, [this] { Connect(user_id_); });
}

void RelayChatWrapper::OnSubscribed(const std::string& channel) {
  if (channel != channel_) return;
  stage_ = Stage::Joined;
  on_joined_();
}

void RelayChatWrapper::OnMessages(const std::string& channel,
                                  const std::vector<std::string>& senders,
                                  const std::vector<std::string>& messages) {
  if (channel == channel_) on_messages_(senders, messages);
}

}  // namespace Vantor
