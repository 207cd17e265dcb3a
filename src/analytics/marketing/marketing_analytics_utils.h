#pragma once

#include <string>
#include <string_view>

#include "platform/system/bytes.h"
#include "platform/system/crypto.h"

namespace Vantor {

/// Encrypts device identifiers, so that only the receiver of the analytics can read them. The key
/// is new in each run, and is sent encrypted with the receiver's public key.
class MarketingAnalyticsManagerUtils {
 public:
  /// In PEM form, among the program's own files. Without it identifiers can't be encrypted, and are
  /// not sent.
  static constexpr const char* PUBLIC_KEY_RESOURCE = "marketinganalyticspublickey.txt";

  /// Returns Base64: a random initialisation vector of 16 bytes, then the encrypted text.
  std::string AESEncrypt(std::string_view text) const;
  /// In Base64. Throws `CryptoError` for an invalid public key.
  std::string GetRSAEncryptedKey(std::string_view public_key_pem) const;

 private:
  Pellix::Bytes key_ = Pellix::Crypto::RandomBytes(32);
};

}  // namespace Vantor
