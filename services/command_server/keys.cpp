/*
 * Derives the backend's secrets from one key file, and creates and checks tokens with them. Most
 * values are an HMAC of a purpose and a subject, so they can be computed again instead of being
 * stored. Tokens carry their readable data next to the HMAC, and the readers recompute it before
 * they accept that data. Changing the key, a purpose or a text format invalidates everything
 * issued before.
 */
#include "services/command_server/keys.h"

#include <openssl/crypto.h>

#include <charconv>

#include "backend/client/auth_helper.h"
#include "backend/records/auth_records.h"
#include "content/configs/secrets.h"
#include "core/vantor.h"
#include "platform/math/numbers.h"
#include "platform/system/crypto.h"
#include "platform/system/files.h"
#include "platform/text/format.h"
#include "services/host/services_folder.h"

namespace Vantor {

Keys::Keys(const ServicesFolder& folder) {
  constexpr size_t kKeyBytes = 32;
  const bool is_new = !Files::Exists(folder.GetKey());
  if (is_new && Files::Exists(folder.GetDatabase())) {
    throw CryptoError(
        Format("{0} is missing. Without it nobody gets at his account in {1}. Put it "
               "back, or remove that too to begin anew.",
               folder.GetKey(), folder.GetDatabase()));
  }
  // `key_` must be set and have its full length before `GetSharedSecret` below derives from it.
  key_ = is_new ? Crypto::RandomBytes(kKeyBytes) : Files::ReadAll(folder.GetKey());
  if (key_.size() != kKeyBytes) throw CryptoError(folder.GetKey() + " is damaged");
  const std::string secrets = Format("{0}={1}\n{2}=local\n", Secrets::RELAY_SHARED_SECRET2,
                                     GetSharedSecret(), Secrets::CLIENT_GAE_AUTH_HEADER);
  // The file may belong to another key, if only the key and the accounts came from a backup.
  if (!Files::Exists(folder.GetSecrets()) ||
      AsText(Files::ReadAll(folder.GetSecrets())) != secrets) {
    Files::WriteAll(folder.GetSecrets(), AsBytes(secrets), Files::Access::OwnerOnly);
  }
  // The new key is stored last. If the process stops before this, the next start creates another
  // key and replaces the secrets file, whose content then differs.
  if (is_new) Files::WriteAll(folder.GetKey(), key_, Files::Access::OwnerOnly);
}

bool Keys::AreEqual(std::string_view a, std::string_view b) {
  // The sizes are compared first, because `CRYPTO_memcmp` reads the same number of bytes from
  // both.
  return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

// The purpose keeps values for the same subject apart: a player's "player" and "battle" secrets
// differ. The result has 64 hex digits.
std::string Keys::Derive(std::string_view purpose, std::string_view subject) const {
  return Crypto::ToHex(Crypto::HmacSha256(key_, AsBytes(Format("{0}:{1}", purpose, subject))));
}

std::string Keys::GetChatKey(std::string_view alliance_id) const {
  return Crypto::ToBase64(Crypto::HmacSha256(key_, AsBytes(Format("chat:{0}", alliance_id))));
}

std::string Keys::CreateChatPass(std::string_view user, std::string_view channel,
                                 int64_t joined) const {
  // The time is readable in front, so that `IsChatPass` can recompute the pass without looking it
  // up.
  return Format("{0}.{1}", joined,
                Derive("chat pass", Format("{0} {1} {2}", user, channel, joined)));
}

bool Keys::IsChatPass(std::string_view pass, std::string_view user,
                      std::string_view channel) const {
  // Takes only the time from the pass, then builds the whole pass anew and compares. A pass
  // without a dot may still parse as a number, but can't equal the new one.
  int64_t joined = 0;
  return Numbers::ParseInt64(pass.substr(0, pass.find('.')), joined) == Numbers::ParseResult::Ok &&
         AreEqual(pass, CreateChatPass(user, channel, joined));
}

std::string Keys::CreateAuthToken(std::string_view player_id, int64_t now) const {
  // If `now` is 1000, the claim is "43201000." and the player's id. The HMAC covers both, so
  // neither can be changed alone.
  const std::string claim = Format("{0}.{1}", now + AUTH_TOKEN_LIFETIME, player_id);
  return Derive("auth", claim) + "." + claim;
}

std::optional<std::string> Keys::ReadAuthToken(std::string_view token, int64_t now) const {
  // The HMAC is in hex, so the first dot always ends it. The next dot ends the time, and any later
  // ones belong to the id.
  const size_t dot = token.find('.');
  if (dot == std::string_view::npos) return std::nullopt;
  const std::string_view claim = token.substr(dot + 1);
  if (!AreEqual(token.substr(0, dot), Derive("auth", claim))) return std::nullopt;
  int64_t end = 0;
  std::from_chars(claim.data(), claim.data() + claim.size(), end);
  // The token is already invalid in the millisecond at which it ends.
  if (now >= end) return std::nullopt;
  return std::string(claim.substr(claim.find('.') + 1));
}

std::optional<int64_t> Keys::ReadRequestToken(std::string_view token,
                                              std::string_view player_id) const {
  // Malformed Base64 or JSON gives an empty result, like a wrong signature, instead of an
  // exception.
  try {
    const Bytes bytes = Crypto::FromBase64(token);
    const std::string_view text = AsText(bytes);
    const size_t dot = text.find('.');
    if (dot == std::string_view::npos) return std::nullopt;
    // Checks the signature of the received text itself. Parsing the token and serializing it again
    // could change the text.
    const std::string_view payload = text.substr(dot + 1);
    if (!AreEqual(text.substr(0, dot),
                  Corvane::Tarvo::AuthUtils::Sign(payload, GetPlayerSecret(player_id)))) {
      return std::nullopt;
    }
    const auto key =
        Tarvo::XRQJsonAdapter::DeserializeFromString<Corvane::Tarvo::RequestTokenKey>(payload);
    // The time is returned without comparing it to any clock.
    return key.UserId == player_id ? std::optional(key.Expires) : std::nullopt;
  } catch (const Exception&) {
    return std::nullopt;
  }
}

// The block size of AES, which is also the size of the CBC vector.
static constexpr size_t kVectorBytes = 16;

std::string Keys::Seal(std::string_view text) const {
  // A new vector for each call makes equal texts look different when sealed. It is needed for
  // decryption, so it is stored in front.
  const Bytes vector = Crypto::RandomBytes(kVectorBytes);
  const Bytes sealed =
      Crypto::AesCbcEncrypt(Crypto::HmacSha256(key_, AsBytes("seal")), vector, AsBytes(text));
  return std::string(AsText(vector)) + std::string(AsText(sealed));
}

std::string Keys::Open(std::string_view sealed) const {
  if (sealed.size() < kVectorBytes) throw CryptoError("This was not sealed");
  return std::string(AsText(Crypto::AesCbcDecrypt(Crypto::HmacSha256(key_, AsBytes("seal")),
                                                  AsBytes(sealed.substr(0, kVectorBytes)),
                                                  AsBytes(sealed.substr(kVectorBytes)))));
}

}  // namespace Vantor
