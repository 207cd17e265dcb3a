/*
 * Translates between chat packets and the events of a realtime connection. The constructor starts
 * connecting, and `Service` does all further work: it greets the server once the connection is
 * open, and reports the greeting's answer as `OnConnected`. Subscribing and publishing make sense
 * from then on, because `Send` drops packets while there is no connection. `host_` lives until the
 * connection has ended, and `is_leaving_` silences the listener before that.
 */
#include "chat/chat_client.h"

#include <utility>

#include "platform/system/clock.h"

namespace Vantor {

using TarvoShared::View;

ChatClient::ChatClient(ChatListener& listener, RealtimeProtocol protocol, const std::string& server,
                       const std::string& app_id, const std::string& app_version,
                       const std::string& user_id)
    : listener_(listener),
      host_(RealtimeHost::Connect(protocol, server,
                                  {.MaxMessageBytes = ChatPacket::MAX_HISTORY_BYTES})) {
  // Prepared here but sent by `Service`, since no connection is open yet.
  hello_.Kind = static_cast<int32_t>(ChatPacketKind::Hello);
  hello_.AppId = app_id;
  hello_.AppVersion = app_version;
  hello_.UserId = user_id;
}

ChatClient::~ChatClient() {
  constexpr int64_t kPatienceMs = 1000;
  const int64_t end = Clock::GetSteadyMilliseconds() + kPatienceMs;
  // Runs only after `Disconnect`. `Service` clears `host_` once the connection has closed, which
  // ends the wait early.
  while (is_leaving_ && host_ && Clock::GetSteadyMilliseconds() < end) {
    RealtimeHost::Wait({host_.get()}, 10);
    Service();
  }
}

void ChatClient::Send(const ChatPacket& packet) {
  if (connection_) connection_->Send(AsBytes(packet.Write()), /*is_reliable=*/true);
}

void ChatClient::Subscribe(const std::string& channel, const std::string& pass,
                           int history_length) {
  Send({.Kind = static_cast<int32_t>(ChatPacketKind::Subscribe),
        .Channel = channel,
        .Pass = pass,
        .HistoryLength = history_length});
}

void ChatClient::Publish(const std::string& channel, const std::string& text) {
  Send({.Kind = static_cast<int32_t>(ChatPacketKind::Publish), .Channel = channel, .Text = text});
}

void ChatClient::Disconnect() {
  is_leaving_ = true;
  // Without an open connection nothing can be on its way, so the client is over at once.
  if (!connection_) return host_.reset();
  connection_->Close();
  host_->Flush();
}

void ChatClient::Service() {
  RealtimeEvent event;
  while (host_ && host_->Poll(event)) {
    switch (event.Kind) {
      case RealtimeEventKind::Opened:
        connection_ = event.Connection;
        Send(hello_);
        break;
      case RealtimeEventKind::Received:
        // Polling goes on while leaving, as the closing event has yet to come.
        if (is_leaving_) break;
        if (const auto packet = ChatPacket::Read(event.Message)) OnPacket(*packet);
        break;
      case RealtimeEventKind::Closed:
      case RealtimeEventKind::Lost:
        // Cleared before the callback, so the listener already finds `IsOver` true.
        connection_ = nullptr;
        host_.reset();
        if (!is_leaving_) listener_.OnDisconnected();
        return;
    }
  }
  // Sends what the callbacks above have queued, without waiting for the next call.
  if (host_) host_->Flush();
}

void ChatClient::OnPacket(const ChatPacket& packet) {
  const std::string channel(View(packet.Channel));
  switch (packet.GetKind()) {
    case ChatPacketKind::Hello:
      return listener_.OnConnected();
    case ChatPacketKind::Subscribed:
      return listener_.OnSubscribed(channel);
    case ChatPacketKind::Messages: {
      const auto to_texts = [](const auto& list) {
        std::vector<std::string> texts;
        for (const auto& text : View(list)) texts.emplace_back(View(text));
        return texts;
      };
      const auto senders = to_texts(packet.Senders);
      const auto messages = to_texts(packet.Texts);
      // Drops the whole batch if the lists differ in length, since receivers look up the sender by
      // the message's index.
      if (senders.size() == messages.size()) listener_.OnMessages(channel, senders, messages);
      return;
    }
    default:
      return;
  }
}

}  // namespace Vantor
