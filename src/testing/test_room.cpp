/*
 * Passes packets between members in memory, by a clock that moves only in `Step`. `Send` works out
 * at once when a packet will arrive, or that it is lost, and puts it into the receiver's inbox
 * with that time. `ReceiveTransport` hands it out when the clock has reached it. All random
 * numbers come from one generator with the line's seed, so the same calls in the same order give
 * the same delays and losses.
 */
#include "testing/test_room.h"

#include <algorithm>
#include <map>
#include <utility>

#include "platform/text/format.h"

namespace Vantor {

class TestRoom::Member final : public INetworkTransport {
 public:
  Member(TestRoom* room, int id) : Room(room), id_(id) {}

  bool IsTransportReady() const override { return Room != nullptr; }
  bool IsServer() const override { return id_ == SERVER_ID; }
  int GetServerPlayerId() const override { return SERVER_ID; }
  std::string GetProvenId(int player_id) const override { return Format("player {0}", player_id); }
  int GetPeerCount() const override {
    return Room ? static_cast<int>(Room->members_.size()) - 1 : 0;
  }
  void SendTransport(int player_id, std::span<const uint8_t> bytes, bool is_reliable) override {
    if (Room) Room->Send(id_, player_id, bytes, is_reliable);
  }
  std::optional<ReceivedPacket> ReceiveTransport() override {
    while (!Inbox.empty()) {
      auto next =
          std::min_element(Inbox.begin(), Inbox.end(), [](const Packet& a, const Packet& b) {
            // Packets due at the same time arrive in the order in which they were sent.
            return std::pair(a.Due, a.Number) < std::pair(b.Due, b.Number);
          });
      // If the earliest packet is not due yet, no other is.
      if (!Room || next->Due > Room->now_) return std::nullopt;
      current_ = std::move(*next);
      Inbox.erase(next);
      // Drops an unreliable packet if a newer one has arrived.
      uint64_t& newest = newest_[current_.Sender];
      // Reliable packets neither pass this check nor raise `newest`. After the unreliable packet
      // 7, a late 5 is dropped because 7 > 5.
      if (!current_.IsReliable &&
          std::exchange(newest, std::max(newest, current_.Number)) > current_.Number) {
        continue;
      }
      return ReceivedPacket{current_.Sender, current_.HasLeft, current_.Bytes};
    }
    return std::nullopt;
  }
  void UpdateTransport() override {}
  void DisconnectTransport() override {
    if (Room) Room->Leave(id_);
  }
  int64_t GetTotalBytes() const override { return BytesIn; }

  int GetId() const { return id_; }

  TestRoom* Room;
  std::vector<Packet> Inbox;
  int64_t BytesIn = 0;
  /// When the last reliable packet of each sender arrives. Later reliable packets must not overtake
  /// it.
  std::map<int, double> LastDue;

 private:
  int id_;
  Packet current_{};
  std::map<int, uint64_t> newest_;
};

TestRoom::~TestRoom() {
  // Others may still hold members, which must not use the room after its end.
  for (const auto& member : members_) member->Room = nullptr;
}

std::shared_ptr<INetworkTransport> TestRoom::Join() {
  return members_.emplace_back(std::make_shared<Member>(this, next_id_++));
}

std::shared_ptr<INetworkTransport> TestRoom::GetMember(int player_id) const {
  for (const auto& member : members_) {
    if (member->GetId() == player_id) return member;
  }
  return nullptr;
}

void TestRoom::Leave(int player_id) {
  for (const auto& member : members_) {
    if (member->GetId() == player_id) {
      member->Room = nullptr;
    } else {
      // Marked as reliable so that it is not dropped as outdated.
      member->Inbox.push_back({player_id, true, {}, now_, next_number_++, true});
    }
  }
  std::erase_if(members_, [=](const auto& member) { return member->GetId() == player_id; });
}

void TestRoom::Send(int sender, int receiver, std::span<const uint8_t> bytes, bool is_reliable) {
  double delay = line_.Delay + line_.Jitter * (2 * Draw() - 1);
  const double patience = std::max(2 * (line_.Delay + line_.Jitter), 0.1);
  // Each draw below `Loss` is a failed attempt. With a delay of 0.1 and no jitter, `patience` is
  // 0.2, so a reliable packet that fails twice takes 0.1 + 0.065 + 0.2 = 0.365 seconds. A loss of
  // 1 would never end the loop.
  for (double wait = TestLine::REPEAT_WAIT; Draw() < line_.Loss; wait = patience) {
    if (!is_reliable) return;
    delay += wait;
  }
  for (const auto& member : members_) {
    if (member->GetId() != receiver) continue;
    member->BytesIn += static_cast<int64_t>(bytes.size());
    // Jitter larger than the delay can make it negative, but nothing may arrive before it was
    // sent.
    double due = now_ + std::max(delay, 0.0);
    // If the last reliable packet from this sender is due at 5.3 and this one at 5.2, it also
    // waits until 5.3.
    if (is_reliable) due = member->LastDue[sender] = std::max(due, member->LastDue[sender]);
    member->Inbox.push_back(
        {sender, false, {bytes.begin(), bytes.end()}, due, next_number_++, is_reliable});
  }
}

int64_t TestRoom::GetBytesTo(int player_id) const {
  for (const auto& member : members_) {
    if (member->GetId() == player_id) return member->BytesIn;
  }
  return 0;
}

}  // namespace Vantor
