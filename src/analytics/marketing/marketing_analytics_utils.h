#pragma once

#include <string>
#include <string_view>

#include "platform/system/bytes.h"
#include "platform/system/crypto.h"

namespace Vantor {

/// Hides what tells one device from all others from everybody but the receiver of the analytics. A
/// key of this run encrypts it, and the receiver's public key encrypts that.
class MarketingAnalyticsManagerUtils {
 public:
  /// In PEM form, among the program's own files. Without it nothing can be hidden, nor be told.
  static constexpr const char* PUBLIC_KEY_RESOURCE = "marketinganalyticspublickey.txt";

  /// In Base64: 16 random bytes, which differ each time, and what they and the key make of the
  /// text.
  std::string AESEncrypt(std::string_view text) const;
  /// In Base64. Throws `CryptoError` if that is no public key.
  std::string GetRSAEncryptedKey(std::string_view public_key_pem) const;

 private:
  Pellix::Bytes key_ = Pellix::Crypto::RandomBytes(32);
};

}  // namespace Vantor
