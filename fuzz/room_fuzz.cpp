/*
 * Lets four connections talk to a `RelayDesk`: the server and ann behave, while the input speaks
 * for bob, who has also entered the room, and for a stranger who has not logged in. The desk asks
 * `Authority` about proofs and answers through `Line`, whose `Send` checks each message on
 * arrival. At the end, the first two lines must still be open.
 */
#include <algorithm>
#include <array>
#include <string>

#include "fuzz.h"
#include "platform/system/crypto.h"
#include "testing/test_authority.h"

// A member of a room, or an untrusted client, sends any messages to the relay. The other members
// must neither be disconnected nor deceived.

namespace {

using namespace Vantor;

// Used both to log in and to judge the login, so the two agree.
std::string GetProof(const std::string& name) { return "I am " + name; }

struct Authority final : TestAuthority {
  /// Compares hashes, since the fuzzer sees what is compared, and would learn the proofs.
  static bool IsProof(std::string_view proof, const std::string& name) {
    return Crypto::Sha256(AsBytes(proof)) == Crypto::Sha256(AsBytes(GetProof(name)));
  }
  bool IsBattleServer(const std::string&, std::string_view proof) const override {
    return IsProof(proof, "server");
  }
  bool IsPlayer(const std::string& player_id, std::string_view token) const override {
    return IsProof(token, player_id);
  }
};

/// A client's connection, which checks what the relay sends.
struct Line final : RealtimeConnection {
  void Send(ByteView message, bool) override {
    // What still arrives after closing isn't checked.
    if (IsClosed) return;
    WireReader reader(message);
    const auto kind = static_cast<RoomMessage>(reader.Read<uint8_t>());
    if (kind == RoomMessage::Event) {
      reader.Read<uint8_t>();
      const auto sender = reader.Read<uint8_t>();
      Expect(reader.IsSound(), "An event without a sender");
      // Actor 1 is the server. A player may get events from senders 0 and 1 only, so an event from
      // actor 3 to ann aborts.
      Expect(IsServer || sender <= 1, "A player hears another");
      reader.ReadTable();
    } else if (kind == RoomMessage::Player) {
      const auto actor = reader.Read<uint8_t>();
      const Properties properties = reader.ReadProperties();
      Expect(reader.IsSound(), "An unreadable player");
      // The property must be true for actor 1 and false for everybody else, whatever they claimed
      // on entry.
      Expect(*GetProperty<bool>(properties, "server") == (actor == 1),
             "Somebody passes for the server");
      Expect(!properties.contains("roomtoken"), "A secret is told");
    }
  }
  // Only notes the fact: `Fuzz` then stops speaking for this line, and tests the flag of the
  // honest ones.
  void Close() override { IsClosed = true; }
  int GetRoundTripMs() const override { return 0; }
  std::string GetAddress() const override { return ""; }

  bool IsServer = false;
  bool IsClosed = false;
};

Bytes GetAuthentication(const std::string& name) {
  Properties parameters = {{"room", "r"}};
  // The server and the players log in with different parameters, which lead to the two methods of
  // `Authority`.
  parameters[name == "server" ? "proof" : "token"] = GetProof(name);
  if (name != "server") parameters["playerId"] = name;
  Bytes message;
  WireWriter writer(message);
  writer.Write(RoomRequest::Authenticate);
  for (const std::string_view text : {"app", "1.0", ""}) writer.Write(text);
  writer.Write(parameters);
  return message;
}

Bytes GetEntry() {
  Bytes message;
  WireWriter writer(message);
  writer.Write(RoomRequest::EnterRoom);
  writer.Write(true);
  writer.Write(std::string_view("r"));
  writer.Write(uint8_t{7});
  writer.Write(uint16_t{3000});
  writer.Write(Properties());
  // Everybody claims to be the server, also ann and bob. `Line::Send` checks that the relay
  // doesn't pass this on.
  writer.Write(Properties{{"server", true}});
  return message;
}

}  // namespace

void Pellix::Fuzz(ByteView input) {
  static constexpr std::array<const char*, 4> kNames = {"server", "ann", "bob", "stranger"};
  // Lines below this index are never driven by the input.
  constexpr size_t kHonest = 2;
  Authority authority;
  RelayDesk desk(RoomClient::Regions{{"us", "here:1"}}, authority);
  std::array<Line, kNames.size()> lines;
  lines[0].IsServer = true;
  int64_t now = 1'000'000;
  const auto say = [&](size_t who, ByteView message) {
    desk.OnEvent(
        {.Kind = RealtimeEventKind::Received, .Connection = &lines[who], .Message = message}, now);
  };
  for (size_t i = 0; i < lines.size(); i++) {
    desk.OnEvent({.Kind = RealtimeEventKind::Opened, .Connection = &lines[i]}, now);
    // The stranger, who is last, stays connected without logging in.
    if (i == lines.size() - 1) break;
    say(i, GetAuthentication(kNames[i]));
    desk.CheckClients(now);
    say(i, GetEntry());
  }
  while (input.size() >= 2) {
    const size_t who = kHonest + input[0] % (lines.size() - kHonest);
    const size_t size = std::min<size_t>(input[1], input.size() - 2);
    if (!lines[who].IsClosed) say(who, input.subspan(2, size));
    // Skips the message even if its line is closed, so the rest of the input is read the same way.
    input = input.subspan(2 + size);
    now += 10;
  }
  // Runs once more, so that a line closed as a result of the last messages counts too.
  desk.CheckClients(now);
  Expect(!lines[0].IsClosed && !lines[1].IsClosed, "Somebody honest was thrown out");
}
