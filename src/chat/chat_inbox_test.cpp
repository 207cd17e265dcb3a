/*
 * Tests the inbox with real encryption under a random key and at a fixed time. The fixture
 * encrypts a message, hands it to `Accept` under a chosen sender, and reduces the result to the
 * shown text or "-". Its `Framework` collects the log, so the tests can also check what was
 * written there.
 */
#include "chat/chat_inbox.h"

#include <gtest/gtest.h>

#include "chat/chat_packet.h"
#include "core/crypto/cipher_utils.h"
#include "core/vantor.h"
#include "platform/system/crypto.h"
#include "testing/test_framework.h"

namespace Vantor {
namespace {

constexpr int64_t kNow = 1'782'129'600'000;

struct ChatInboxTest : testing::Test {
  static ChatMsg Say(std::string player, std::string text, int64_t time = kNow) {
    return {player, "Ann <b>", std::move(text), "avatar_rook", time};
  }
  /// The text that is shown; "-" if the message is dropped.
  std::string Receive(std::string_view sender, std::string_view text) {
    const auto msg = Inbox.Accept(GetChatName(sender), text, Key, kNow);
    return msg ? msg->Text : "-";
  }
  // Encrypts anew at each call, so even equal messages count as different ones.
  std::string Receive(const ChatMsg& msg) {
    return Receive(msg.PlayerId, RelayChatMessage::Encrypt(msg, Key));
  }

  TestFramework Framework;
  const std::string Key = Pellix::Crypto::ToBase64(Pellix::Crypto::RandomBytes(32));
  // Logged on 5 seconds before `kNow`: an own message at `kNow` is a repeat, one of the day before
  // is not.
  ChatInbox Inbox{"me", kNow - 5000};
};

TEST_F(ChatInboxTest, ShowsEachMessageOnce) {
  const std::string text = "Grüße / \"世界\" \U0001F98A";
  const std::string sent = RelayChatMessage::Encrypt(Say("ann", text), Key);
  EXPECT_EQ(sent.find("ann"), std::string::npos);
  // Each encryption uses a new initialisation vector, so equal messages can't be recognised by
  // their encrypted text.
  EXPECT_NE(sent, RelayChatMessage::Encrypt(Say("ann", text), Key));
  EXPECT_EQ(Receive("ann", sent), text);
  EXPECT_EQ(Receive("ann", sent), "-") << "again";
  // The last Base64 letter of the initialisation vector has unused bits.
  std::string altered = sent;
  // 16 bytes fill 21 letters and 2 bits of the 22nd, whose other 4 bits are zero. The next letter,
  // such as "R" for "Q", differs only in those, so the text is new but the vector's bytes are the
  // same.
  altered[altered.find("==\"}") - 1]++;
  EXPECT_EQ(Receive("ann", altered), "-") << "again, in other letters";
  // Two players may write in the same second, and a message may arrive late.
  EXPECT_EQ(Receive(Say("bob", "now")), "now");
  EXPECT_EQ(Receive(Say("bob", "earlier", kNow - 9000)), "earlier");
  // Own messages were shown when they were written, except for those of an earlier session.
  EXPECT_EQ(Receive(Say("me", "mine")), "-");
  EXPECT_EQ(Receive(Say("me", "of yesterday", kNow - 86'400'000)), "of yesterday");
  // Dropping repeats is normal after a reconnection, and must not fill the log.
  EXPECT_EQ(Framework.GetErrors(), std::vector<std::string>());
  EXPECT_EQ(Framework.GetWarnings(), std::vector<std::string>());
}

TEST_F(ChatInboxTest, IgnoresForgedMessagesAndLogsNoPrivateText) {
  const std::string sent = RelayChatMessage::Encrypt(Say("ann", "secret"), Key);
  // Builds the outer JSON by hand around any content, properly encrypted, so that the checks
  // behind the decryption are reached.
  const auto encrypt_raw = [&](const std::string& inner) {
    const auto [text, vector] = Pellix::AES256Utils::GetEncryptedTextWithIV(inner, Key);
    return R"({"iv":")" + vector + R"(","more":1,"msg":")" + text + "\"}";
  };
  EXPECT_EQ(Receive("bob", sent), "-") << "under another's name";
  // One second more than the minute that is allowed.
  EXPECT_EQ(Receive(Say("ann", "of tomorrow", kNow + 61'000)), "-");
  const std::string other_key = Pellix::Crypto::ToBase64(Pellix::Crypto::RandomBytes(32));
  // Covers broken or incomplete outer JSON, deep nesting, excessive length, a foreign key, and
  // properly encrypted content that is no JSON, lacks the time or contains a byte that UTF-8 never
  // uses.
  for (const std::string& text :
       {sent.substr(0, sent.size() / 2), std::string(), std::string("null"),
        std::string(R"({"msg":"AAAA"})"), std::string(R"({"text":"secret"})"),
        std::string(20'000, '['),
        RelayChatMessage::Encrypt(Say("ann", std::string(20'000, 'x')), Key),
        RelayChatMessage::Encrypt(Say("ann", "secret"), other_key), encrypt_raw("secret"),
        encrypt_raw(R"({"playerId":"ann","text":"secret"})"),
        encrypt_raw("{\"playerId\":\"ann\",\"text\":\"secret\xff\",\"timestamp\":\"1\"}")}) {
    EXPECT_EQ(Receive("ann", text), "-") << text.substr(0, 100);
  }
  // Shows that `encrypt_raw` can produce a valid message, despite the extra field and another
  // order. The rejections above are therefore due to the content.
  EXPECT_EQ(Receive("ann", encrypt_raw(R"({"timestamp":7,"text":"plain","playerId":"ann"})")),
            "plain");
  // Too long for display, but cut instead of dropped, unlike the 20,000 letters above.
  EXPECT_EQ(Receive(Say("ann", std::string(5000, 'x'))), std::string(250, 'x'));
  EXPECT_EQ(Receive(Say("ann", "up\n\n\ndown")), "up   down");
  // Of five marks piled on one letter, three remain.
  EXPECT_EQ(Receive(Say("ann", "e\u0301\u0302\u0303\u0304\u0305!")), "e\u0301\u0302\u0303!");
  // Bad input may be logged, but never with the decrypted text.
  for (const auto& logged : {Framework.GetErrors(), Framework.GetWarnings()}) {
    for (const std::string& line : logged) EXPECT_EQ(line.find("secret"), std::string::npos);
  }
}

}  // namespace
}  // namespace Vantor
