/*
 * Encrypts texts with AES under the object's own key, and exports that key encrypted with RSA. The
 * receiver needs both results from the same object.
 */
#include "analytics/marketing/marketing_analytics_utils.h"

#include "core/vantor.h"

namespace Vantor {

std::string MarketingAnalyticsManagerUtils::AESEncrypt(std::string_view text) const {
  Bytes message = Crypto::RandomBytes(16);
  // `message` holds only the initialisation vector at this point, so the cipher text must be
  // appended afterwards. A new vector in each call makes equal texts look different.
  const Bytes cipher = Crypto::AesCbcEncrypt(key_, message, AsBytes(text));
  message.insert(message.end(), cipher.begin(), cipher.end());
  return Crypto::ToBase64(message);
}

std::string MarketingAnalyticsManagerUtils::GetRSAEncryptedKey(
    std::string_view public_key_pem) const {
  const std::optional<Bytes> public_key = Crypto::FromPem(public_key_pem);
  if (!public_key) throw CryptoError("The receiver's public key has no armour");
  return Crypto::ToBase64(Crypto::RsaOaepEncrypt(*public_key, key_));
}

}  // namespace Vantor
