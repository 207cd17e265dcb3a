/*
 * Runs the chat on its own thread: `Run` waits for network events and handles each under the
 * mutex, `OnEvent` keeps one `Member` per connection, and `OnPacket` acts on what the client sent.
 * A client has to send Hello, then subscribe with a pass, and can only then publish. A published
 * message is stored in the database first and then sent to the connections that have joined its
 * channel. `EndPass`, `DeleteTalk` and `KeepOnly` work on the same database and members from other
 * threads, so they take the same mutex.
 */
#include "services/chat/chat_service.h"

#include <algorithm>
#include <cstdio>
#include <set>

#include "platform/realtime/host_lookup.h"
#include "platform/realtime/strangers.h"
#include "platform/system/clock.h"
#include "services/host/services_folder.h"

namespace Vantor {

using TarvoShared::View;

namespace {

constexpr size_t kMaxConnections = 1000;
constexpr int kHistoryLength = ChatPacket::MAX_HISTORY_LENGTH;

// AUTOINCREMENT never reuses an id, even after deletions, so sorting by id gives the order in
// which messages arrived. The history and the trimming in `Publish` rely on this. The index lets
// both read one channel in that order.
constexpr Database::Sql kSchema = R"(
  CREATE TABLE IF NOT EXISTS messages (
    id INTEGER PRIMARY KEY AUTOINCREMENT, channel TEXT NOT NULL, sender TEXT NOT NULL,
    text TEXT NOT NULL);
  CREATE INDEX IF NOT EXISTS messages_by_channel ON messages (channel, id);
  -- The chat passes of members who have left.
  CREATE TABLE IF NOT EXISTS ended_passes (pass TEXT PRIMARY KEY);
)";

void Send(RealtimeConnection& connection, const ChatPacket& packet) {
  connection.Send(AsBytes(packet.Write()), true);
}

}  // namespace

static RealtimeServer Listen(const std::string& host, int port) {
  // Twice the longest history may wait for a slow client, which leaves room for new messages
  // behind a full history.
  const RealtimeOptions options{.MaxConnections = kMaxConnections,
                                .MaxStrangers = 64,
                                .MaxMessageBytes = ChatPacket::MAX_BYTES,
                                .MaxWaitingBytes = 2 * ChatPacket::MAX_HISTORY_BYTES};
  try {
    return {host, port, options};
  } catch (const NetworkError&) {
    // The port is in use, so the chat listens on any free port instead.
    return {host, 0, options};
  }
}

// The thread is declared last in the class and therefore starts last. `Run` uses the server, the
// mutex, the database and `should_end_` at once, so they must all exist by then.
ChatService::ChatService(const ServicesFolder& folder, const std::string& host, int port)
    : keys_(folder),
      server_(Listen(host, port)),
      database_(folder.GetChats(), kSchema),
      thread_([this] { Run(); }) {
  if (GetPort() == port) return;
  std::fprintf(stderr, "chat: port %d is taken, so it has port %d\n", port, GetPort());
}

// The thread must have ended before the members it uses are destroyed. `Run` checks the flag
// between two calls of `Serve`, so joining takes about one wait of 50 ms plus the events in
// progress.
ChatService::~ChatService() {
  should_end_ = true;
  thread_.join();
}

void ChatService::Run() {
  constexpr int kLongestWaitMs = 50;
  while (!should_end_) {
    server_.Serve(kLongestWaitMs, [this](const RealtimeEvent& event) {
      // The lock is taken for each event and not around `Serve`, so other threads don't have to
      // wait while the server is idle.
      const std::lock_guard lock(mutex_);
      try {
        OnEvent(event);
      } catch (const std::exception& e) {
        // An error, such as a full disk, must not end the chat service.
        std::fprintf(stderr, "chat: %s\n", e.what());
      }
    });
  }
}

// Storing the pass stops later attempts in `TryLetIn`, and the loop ends the membership of
// connections that have already used it. These stay open and keep their other channels. Ending a
// pass twice changes nothing.
void ChatService::EndPass(const std::string& pass) {
  const std::lock_guard lock(mutex_);
  database_.Run("INSERT OR IGNORE INTO ended_passes (pass) VALUES (?)", {pass});
  for (auto& [connection, member] : members_) {
    std::erase_if(member.Channels, [&](const auto& channel) { return channel.second == pass; });
  }
}

void ChatService::DeleteTalk(const std::string& channel, const std::string& user) {
  const std::lock_guard lock(mutex_);
  database_.Run("DELETE FROM messages WHERE channel = ? AND sender = ?", {channel, user});
}

// An empty list deletes the messages of all channels. Connections stay in their channels either
// way, since only stored messages are affected.
void ChatService::KeepOnly(const std::vector<std::string>& channels) {
  const std::lock_guard lock(mutex_);
  const std::set<std::string> kept(channels.begin(), channels.end());
  for (const Database::Row& row : database_.Run("SELECT DISTINCT channel FROM messages")) {
    if (kept.contains(row.GetText("channel"))) continue;
    database_.Run("DELETE FROM messages WHERE channel = ?", {row.GetText("channel")});
  }
}

void ChatService::OnEvent(const RealtimeEvent& event) {
  switch (event.Kind) {
    case RealtimeEventKind::Opened: {
      const std::string address = event.Connection->GetAddress();
      members_[event.Connection].Host = address.substr(0, address.rfind(':'));
      return;
    }
    case RealtimeEventKind::Closed:
    case RealtimeEventKind::Lost:
      members_.erase(event.Connection);
      return;
    case RealtimeEventKind::Received:
      // A client over its limits is disconnected, while a packet that can't be read is merely
      // ignored.
      if (!MaySend(event)) return event.Connection->Close();
      if (const auto packet = ChatPacket::Read(event.Message)) OnPacket(*event.Connection, *packet);
      return;
  }
}

bool ChatService::MaySend(const RealtimeEvent& event) {
  // The maximum message size, in bytes, for clients that haven't joined a channel yet.
  constexpr size_t kMaxStrangerBytes = 1000;
  // The size is checked first, so a message that is too large is refused without using the
  // allowance. `TryLetIn` lifts the size limit by setting `IsTrusted`.
  return (event.Connection->IsTrusted || event.Message.size() <= kMaxStrangerBytes) &&
         members_[event.Connection].Sending.TryUse(1, Clock::GetSteadyMilliseconds());
}

bool ChatService::MaySpeak(const std::string& user_id) {
  // One message per second, but up to 20 at once: when the player leaves the chat, the game sends
  // all queued messages together.
  static constexpr Allowance kShare(1, 20);
  // `try_emplace` leaves an existing allowance as it is, so only a user's first call starts with
  // the full 20.
  return speaking_.try_emplace(user_id, kShare)
      .first->second.TryUse(1, Clock::GetSteadyMilliseconds());
}

void ChatService::OnPacket(Connection& connection, const ChatPacket& packet) {
  constexpr size_t kMaxNameLength = 64;
  Member& member = members_[&connection];
  // Each client must send Hello exactly once, as its first message.
  if (member.UserId.empty() != (packet.GetKind() == ChatPacketKind::Hello)) return;
  const std::string channel(View(packet.Channel).substr(0, kMaxNameLength));
  const std::string_view text = View(packet.Text);
  switch (packet.GetKind()) {
    case ChatPacketKind::Hello:
      // Until `TryLetIn` has checked a pass, this id is only a claim. An empty id leaves the field
      // empty, so the client still has to send a Hello with a real one.
      member.UserId = View(packet.UserId).substr(0, kMaxNameLength);
      return Send(connection, {.Kind = static_cast<int32_t>(ChatPacketKind::Hello)});
    case ChatPacketKind::Subscribe:
      if (TryLetIn(connection, channel, std::string(View(packet.Pass)))) {
        Subscribe(connection, channel, packet.HistoryLength);
      }
      return;
    case ChatPacketKind::Publish:
      // `MaySpeak` comes last because it uses up allowance: a message that is empty, too long or
      // for a channel not joined costs the user nothing. The sender's name is the id from Hello,
      // whatever the packet itself says.
      if (member.Channels.contains(channel) && !text.empty() &&
          text.size() <= ChatPacket::MAX_TEXT_BYTES && MaySpeak(member.UserId)) {
        Publish(member.UserId, channel, std::string(text));
      }
      return;
    default:
      return;
  }
}

// The order of the checks matters. The allowance belongs to the user id, so it is used only after
// the pass has proved that id; otherwise a client could use up the messages of another user just
// by giving that user's name.
bool ChatService::TryLetIn(Connection& connection, const std::string& channel,
                           const std::string& pass) {
  Member& member = members_[&connection];
  // Each pass is only valid for one user id. So it also proves the client's identity.
  if (!keys_.IsChatPass(pass, member.UserId, channel) ||
      database_.GetInt("SELECT count(*) FROM ended_passes WHERE pass = ?", {pass}) > 0 ||
      !MaySpeak(member.UserId)) {
    return false;
  }
  // A user may have several connections, because lost connections are counted until the server
  // notices the loss.
  constexpr int kMaxOfUser = 10;
  // Connections without a channel don't count, since they may have given this user id without
  // having a pass for it.
  const auto is_his = [&](const auto& entry) {
    return entry.second.UserId == member.UserId && !entry.second.Channels.empty();
  };
  if (std::ranges::count_if(members_, is_his) >= kMaxOfUser) {
    connection.Close();
    return false;
  }
  // Subscribing again keeps the old entry and returns false, so the history isn't sent a second
  // time.
  const bool is_new = member.Channels.emplace(channel, pass).second;
  if (!is_new) return false;
  connection.IsTrusted = true;
  // Numbers start at 1, because 0 marks a client that hasn't joined. Further channels don't change
  // the number, so `MakeRoom` is needed only when the count of members has grown.
  if (member.Number == 0) {
    member.Number = ++last_number_;
    MakeRoom();
  }
  return true;
}

void ChatService::MakeRoom() {
  // Half of all connections are left for clients that haven't joined a channel yet.
  constexpr size_t kMaxMembers = kMaxConnections / 2;
  std::vector<std::pair<Connection* const, Member>*> joined;
  for (auto& entry : members_) {
    if (entry.second.Number != 0) joined.push_back(&entry);
  }
  // Each call follows a single new member, so removing one is enough: the 501st brings the count
  // back to 500.
  if (joined.size() <= kMaxMembers) return;
  auto& [connection, member] =
      **FindSurplus(joined, [](auto* entry) -> Member& { return entry->second; });
  // Resetting the entry here takes the client out of the count and out of `Publish` at once, even
  // while `members_` still contains it.
  member.Number = 0;
  member.Channels.clear();
  connection->Close();
}

// The channel is already joined, and the lock is held throughout, so no message falls between the
// history and the live ones. For a length of 5, the newest four messages of each sender rank
// before all older ones, and the newest five in that ranking are sent, oldest first. The clamp
// matters because SQLite takes a negative LIMIT as no limit.
void ChatService::Subscribe(Connection& connection, const std::string& channel,
                            int32_t history_length) {
  Send(connection, {.Kind = static_cast<int32_t>(ChatPacketKind::Subscribed), .Channel = channel});
  // One sender gets more than four fifths of the history only if the others' messages don't fill
  // the rest. Otherwise, a modified client could displace all of them with unreadable ones.
  const auto rows = database_.Run(
      "SELECT sender, text FROM messages WHERE id IN (SELECT id FROM messages WHERE channel = ?1 "
      "ORDER BY row_number() OVER (PARTITION BY sender ORDER BY id DESC) > ?2 * 4 / 5, id DESC "
      "LIMIT ?2) ORDER BY id",
      {channel, std::clamp(history_length, 0, kHistoryLength)});
  if (rows.empty()) return;
  ChatPacket packet{.Kind = static_cast<int32_t>(ChatPacketKind::Messages), .Channel = channel};
  packet.Senders.emplace();
  packet.Texts.emplace();
  for (const Database::Row& row : rows) {
    packet.Senders->emplace_back(row.GetText("sender"));
    packet.Texts->emplace_back(row.GetText("text"));
  }
  Send(connection, packet);
}

// If storing fails, the exception skips the sending, so members don't see a message that is
// missing from the history. The sender receives the message as well, like every other member of
// the channel.
void ChatService::Publish(const std::string& sender, const std::string& channel,
                          const std::string& text) {
  database_.Run("INSERT INTO messages (channel, sender, text) VALUES (?, ?, ?)",
                {channel, sender, text});
  // Keeps more messages than the history shows, since `DeleteTalk` may delete some of them.
  constexpr int64_t kMaxStored = 10 * kHistoryLength;
  // Finds the sender's newest message beyond the history length, and deletes it and the older
  // ones. With a length of 3 and the ids 4, 6, 7 and 9, the offset leads to 4. If there are too
  // few messages, the subquery gives NULL, and nothing is deleted.
  database_.Run(
      "DELETE FROM messages WHERE channel = ?1 AND sender = ?2 AND id <= (SELECT id FROM messages "
      "WHERE channel = ?1 AND sender = ?2 ORDER BY id DESC LIMIT 1 OFFSET ?3)",
      {channel, sender, int64_t{kHistoryLength}});
  // The same for the whole channel, which limits its size when many users write.
  database_.Run(
      "DELETE FROM messages WHERE channel = ?1 AND id <= (SELECT id FROM messages WHERE "
      "channel = ?1 ORDER BY id DESC LIMIT 1 OFFSET ?2)",
      {channel, kMaxStored});
  const ChatPacket packet{.Kind = static_cast<int32_t>(ChatPacketKind::Messages),
                          .Channel = channel,
                          .Senders = TarvoShared::TextList{sender},
                          .Texts = TarvoShared::TextList{text}};
  for (const auto& [connection, member] : members_) {
    if (member.Channels.contains(channel)) Send(*connection, packet);
  }
}

}  // namespace Vantor
