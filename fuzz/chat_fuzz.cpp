#include <cstdlib>

#include "chat/chat_inbox.h"
#include "chat/chat_packet.h"
#include "core/crypto/cipher_utils.h"
#include "fuzz.h"
#include "platform/text/text.h"

// The chat service forwards data that any player may have forged. The input is read as a packet, as
// a message, and as a member's encrypted text.
void Pellix::Fuzz(ByteView input) {
  constexpr const char* kKey = "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA=";
  const std::string text(AsText(input));
  Vantor::ChatPacket::Read(input);
  Vantor::ChatInbox inbox("me", 0);
  const std::string sender = Hash256Utils::GetSHA256Hash("ann");
  if (inbox.Accept(sender, text, kKey, 0)) std::abort();  // A valid cipher text can't be guessed.
  if (text.empty()) return;
  const auto [cipher, vector] = AES256Utils::GetEncryptedTextWithIV(text, kKey);
  const auto message =
      inbox.Accept(sender, R"({"msg":")" + cipher + R"(","iv":")" + vector + "\"}", kKey, 0);
  if (!message) return;
  if (message->PlayerId != "ann" || message->TimeStamp > 60'000 || !Text::IsSound(message->Text) ||
      !Text::IsSound(message->SenderName)) {
    std::abort();
  }
}
