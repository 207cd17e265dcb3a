/*
 * Encrypts and decrypts texts with AES in CBC mode and hashes them with SHA-256, passing binary
 * data in and out as Base64. Both cipher methods check their arguments first and then decode, run
 * the cipher and encode inside one `try`, so a failed check or a `CryptoError` ends as a log entry
 * and an empty result. The vector drawn for an encryption is returned beside the cipher text,
 * since decryption needs the same one.
 */
#include "core/crypto/cipher_utils.h"

#include <algorithm>

#include "core/logging/debug.h"
#include "core/utils/string_utils.h"
#include "platform/system/crypto.h"

namespace Pellix::inline Utils {

namespace {

struct Requirement {
  bool IsMet;
  const char* Message;
};

// Logs only the first requirement that is not met, so the order of the list decides which message
// appears. The conditions are all evaluated while the list is built, so none may depend on an
// earlier one having held.
bool AreMet(std::initializer_list<Requirement> requirements) {
  for (const Requirement& requirement : requirements) {
    if (requirement.IsMet) continue;
    Debug::LogError(requirement.Message);
    return false;
  }
  return true;
}

}  // namespace

AES256Utils::Encrypted AES256Utils::GetEncryptedTextWithIV(const std::string& plain_text,
                                                           const std::string& key) {
  if (!AreMet({
          {!plain_text.empty(), "Failed to encrypt message, Input string is empty"},
          {!key.empty(), "Failed to encrypt message, key is empty"},
          {StringUtils::IsBase64String(key), "Failed to encrypt message, key is not base64."},
      })) {
    return {};
  }
  try {
    // CBC needs a vector as long as one AES block, which is 16 bytes.
    const Bytes initial_vector = Crypto::RandomBytes(16);
    const Bytes cipher =
        Crypto::AesCbcEncrypt(Crypto::FromBase64(key), initial_vector, AsBytes(plain_text));
    return {Crypto::ToBase64(cipher), Crypto::ToBase64(initial_vector)};
  } catch (const CryptoError& e) {
    Debug::LogErrorFormat("Failed to encrypt message: {0}", e.what());
    return {};
  }
}

std::string AES256Utils::DecryptTextWithIV(const std::string& cipher_text,
                                           const std::string& initial_vector,
                                           const std::string& key) {
  // On its way through web forms a "+" may have become a blank.
  std::string cipher = cipher_text;
  // Done before the checks, so that `IsBase64String` sees the restored text: "ab c" becomes
  // "ab+c".
  std::ranges::replace(cipher, ' ', '+');
  if (!AreMet({
          {!cipher.empty(), "Failed to decrypt text, cipherText is empty"},
          {!initial_vector.empty(), "Failed to decrypt text, IV is empty"},
          {!key.empty(), "Failed to decrypt text, key is empty"},
          {StringUtils::IsBase64String(cipher), "Failed to decrypt text, non-base64 cipher text"},
          {StringUtils::IsBase64String(key), "Failed to decrypt text, non-base64 key"},
          {StringUtils::IsBase64String(initial_vector),
           "Failed to decrypt text, non-base64 initial vector"},
      })) {
    return "";
  }
  try {
    const Bytes plain = Crypto::AesCbcDecrypt(
        Crypto::FromBase64(key), Crypto::FromBase64(initial_vector), Crypto::FromBase64(cipher));
    std::string text(AsText(plain));
    // Cuts the zero bytes at the end: in "hi\0\0" the last other character is at 1, so erasing
    // starts at 2. If there is no other character, `npos` + 1 wraps to 0 and the whole text goes.
    text.erase(text.find_last_not_of('\0') + 1);
    return text;
  } catch (const CryptoError& e) {
    Debug::LogWarningFormat("Failed to decrypt {0} iv{1} error: {2}", cipher_text, initial_vector,
                            e.what());
    return "";
  }
}

std::string Hash256Utils::GetSHA256Hash(const std::string& plain_text) {
  return Crypto::ToBase64(Crypto::Sha256(AsBytes(plain_text)));
}

}  // namespace Pellix::inline Utils
