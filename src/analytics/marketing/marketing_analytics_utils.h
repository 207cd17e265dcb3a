#pragma once

#include <string>
#include <string_view>

#include "platform/system/bytes.h"
#include "platform/system/crypto.h"

namespace Vantor {

/// Encrypts device identifiers, so that only the receiver of the analytics can read them: with a
/// key that is new in each run, which the receiver's public key encrypts.
class MarketingAnalyticsManagerUtils {
 public:
  /// In PEM form, among the program's own files. Without it identifiers can't be encrypted, and are
  /// not sent.
  static constexpr const char* PUBLIC_KEY_RESOURCE = "marketinganalyticspublickey.txt";

  /// Returns Base64: 16 random bytes, which differ each time, then the text encrypted with them and
  /// the key.
  std::string AESEncrypt(std::string_view text) const;
  /// In Base64. Throws `CryptoError` for an invalid public key.
  std::string GetRSAEncryptedKey(std::string_view public_key_pem) const;

 private:
  Pellix::Bytes key_ = Pellix::Crypto::RandomBytes(32);
};

}  // namespace Vantor
