#include "services/relay/relay_room.h"

#include <algorithm>
#include <bitset>
#include <utility>

namespace Vantor {

namespace {

/// The codes for text messages and binary messages between members.
constexpr uint8_t kMessageEvent = 60;
constexpr uint8_t kBytesEvent = 61;
/// The room sends this event to each new member. The member's game waits for it.
constexpr uint8_t kWelcomeEvent = 62;
constexpr uint8_t kWelcomeKey = 28;

// The keys of the properties that each client sends about itself.
constexpr const char* kServerKey = "server";
constexpr const char* kNameKey = "playerName";
constexpr const char* kTokenKey = "roomtoken";

/// Returns the properties that other members may see. Removes the secret token, and corrects false
/// claims, such as being the server.
Properties GetPublicProperties(const RelayMember& member, Properties properties) {
  properties.erase(kTokenKey);
  const bool* claims_server = GetProperty<bool>(properties, kServerKey);
  properties[kServerKey] = member.IsServer && claims_server && *claims_server;
  properties[kNameKey] = member.PlayerId;
  return properties;
}

}  // namespace

int16_t RelayRoom::TryEnter(RelayMember& member, const RoomOptions& options,
                            Properties properties) {
  const auto same = std::find_if(members_.begin(), members_.end(), [&](const auto& entry) {
    return entry.second->PlayerId == member.PlayerId && entry.second->IsServer == member.IsServer;
  });
  if (same == members_.end() && std::ssize(members_) >= options_.MaxPlayers) {
    return RoomReturnCode::GAME_FULL;
  }
  if (same != members_.end()) {
    RelayMember& former = *same->second;
    Leave(former, 0);
    former.Dismiss();
  }

  member.Room = this;
  member.Actor = ChooseActor();
  member.MemberProperties = GetPublicProperties(member, std::move(properties));
  members_.emplace(member.Actor, &member);
  Bytes message;
  if (member.IsServer) {
    // A player's device may have created the room. The battle server's room properties replace the
    // device's.
    options_.RoomProperties = options.RoomProperties;
    options_.MaxPlayers = std::min(options.MaxPlayers, MAX_MEMBERS);
    WireWriter writer(message);
    writer.Write(RoomMessage::RoomProperties);
    writer.Write(options_.RoomProperties);
    SendToOthers(member, message);
  }
  for (const auto& [actor, other] : members_) {
    if (other != &member) SendMember(member, *other);
  }

  WireWriter writer(message);
  writer.Write(RoomMessage::Response);
  writer.Write(RoomRequest::EnterRoom);
  writer.Write(RoomReturnCode::OK);
  writer.Write(std::string_view());
  writer.Write(std::string_view(member.RoomName));
  writer.Write(options_.RoomProperties);
  writer.Write(member.Actor);
  writer.Write(static_cast<uint8_t>(members_.size()));
  for (const auto& [actor, other] : members_) {
    writer.Write(actor);
    writer.Write(other->MemberProperties);
  }
  member.Connection->Send(message, true);

  ContentTable welcome;
  welcome[kWelcomeKey] = std::string("Relay");
  WireWriter event(message);
  event.Write(RoomMessage::Event);
  event.Write(kWelcomeEvent);
  event.Write(uint8_t{0});
  event.Write(welcome);
  member.Connection->Send(message, true);
  return RoomReturnCode::OK;
}

uint8_t RelayRoom::ChooseActor() {
  do {
    last_actor_ = static_cast<uint8_t>(last_actor_ % MAX_ACTOR + 1);
  } while (members_.contains(last_actor_));
  return last_actor_;
}

void RelayRoom::SendMember(const RelayMember& about, const RelayMember& to) const {
  Bytes message;
  WireWriter writer(message);
  writer.Write(RoomMessage::Player);
  writer.Write(about.Actor);
  writer.Write(about.MemberProperties);
  to.Connection->Send(message, true);
}

void RelayRoom::SendToOthers(const RelayMember& member, ByteView message) const {
  for (const auto& [actor, other] : members_) {
    if (other != &member) other->Connection->Send(message, true);
  }
}

void RelayRoom::Leave(RelayMember& member, int64_t now) {
  members_.erase(member.Actor);
  member.Room = nullptr;
  empty_since_ = now;
  Bytes message;
  WireWriter writer(message);
  writer.Write(RoomMessage::PlayerLeft);
  writer.Write(member.Actor);
  SendToOthers(member, message);
}

Allowance& RelayRoom::GetSending(const RelayMember& member) {
  // Devices have a low limit, because their packets can delay the opponent's packets.
  static constexpr Allowance kDevice(32'000, 64'000);
  static constexpr Allowance kServer(512'000, 2'560'000);
  return sending_.try_emplace(member.PlayerId, member.IsServer ? kServer : kDevice).first->second;
}

void RelayRoom::SetProperties(RelayMember& member, Properties properties) {
  member.MemberProperties = GetPublicProperties(member, std::move(properties));
  for (const auto& [actor, other] : members_) {
    if (other != &member) SendMember(member, *other);
  }
}

bool RelayRoom::PassOn(const RelayMember& sender, WireReader& reader, bool is_reliable) const {
  const auto code = reader.Read<uint8_t>();
  // Each receiver gets the message only once, even if it is listed twice.
  std::bitset<256> targets;
  for (int count = reader.Read<uint8_t>(); count > 0; count--) targets.set(reader.Read<uint8_t>());
  if (!reader.IsSound() || (code != kMessageEvent && code != kBytesEvent)) return false;

  Bytes message;
  WireWriter writer(message);
  writer.Write(RoomMessage::Event);
  writer.Write(code);
  writer.Write(sender.Actor);
  writer.WriteRest(reader.GetRest());
  // Receivers that have just left are ignored.
  for (const auto& [actor, target] : members_) {
    if (!targets[actor]) continue;
    if (!sender.IsServer && !target->IsServer) return false;
    target->Connection->Send(message, is_reliable);
  }
  return true;
}

}  // namespace Vantor
