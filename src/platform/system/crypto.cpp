/*
 * Wraps OpenSSL for encryption, hashing, key derivation and signing, and adds a checksum and text
 * encodings. The functions share no state of their own except the providers that signing loads
 * once. Each result of OpenSSL that goes through `Check` turns a failure into a `CryptoError`, and
 * owning pointers free the library's objects when that is thrown. Where the size of a result isn't
 * known beforehand, a buffer is made large enough first and then cut to what was written.
 */
#include "platform/system/crypto.h"

#include <openssl/err.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/kdf.h>
#include <openssl/pkcs12.h>
#include <openssl/provider.h>
#include <openssl/rand.h>
#include <openssl/rsa.h>
#include <openssl/x509.h>

#include <algorithm>
#include <array>
#include <memory>

#include "platform/text/text.h"

namespace Pellix::inline Platform {

namespace {

// Makes a type of a C function that frees an object, so that a `unique_ptr` can call it without
// storing a pointer to it.
template <auto Free>
struct Deleter {
  void operator()(auto* object) const { Free(object); }
};
using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, Deleter<EVP_CIPHER_CTX_free>>;
using DigestContext = std::unique_ptr<EVP_MD_CTX, Deleter<EVP_MD_CTX_free>>;
using Key = std::unique_ptr<EVP_PKEY, Deleter<EVP_PKEY_free>>;
using KeyContext = std::unique_ptr<EVP_PKEY_CTX, Deleter<EVP_PKEY_CTX_free>>;

/// Throws with the library's own reason unless `result` is true.
void Check(bool result, std::string_view action) {
  if (result) return;
  const unsigned long code = ERR_peek_last_error();
  const char* reason = code ? ERR_reason_error_string(code) : nullptr;
  // The library keeps its errors in a queue per thread. If they stayed, a later failure that adds
  // none would be reported with this reason.
  ERR_clear_error();
  throw CryptoError(std::string(action) + " failed" + (reason ? ": " + std::string(reason) : ""));
}

Bytes RunAes(bool encrypt, ByteView key, ByteView initial_vector, ByteView data) {
  const EVP_CIPHER* cipher = key.size() == 16   ? EVP_aes_128_cbc()
                             : key.size() == 24 ? EVP_aes_192_cbc()
                             : key.size() == 32 ? EVP_aes_256_cbc()
                                                : nullptr;
  if (!cipher) throw CryptoError("The key must have 16, 24 or 32 bytes");
  // The library gets bare pointers and reads as many bytes as the cipher needs, so both lengths
  // must be checked before.
  if (initial_vector.size() != 16) throw CryptoError("The initial vector must have 16 bytes");
  const std::string_view action = encrypt ? "Encryption" : "Decryption";
  const CipherContext context(EVP_CIPHER_CTX_new());
  Check(EVP_CipherInit_ex(context.get(), cipher, nullptr, key.data(), initial_vector.data(),
                          encrypt ? 1 : 0) == 1,
        action);
  // Padding adds 1 to 16 bytes, so data that already fills its blocks grows by a whole one: 16
  // bytes become 32.
  Bytes result(data.size() + 16);
  int written = 0;
  int rest = 0;
  Check(EVP_CipherUpdate(context.get(), result.data(), &written, data.data(),
                         static_cast<int>(data.size())) == 1,
        action);
  // Encryption writes the padded last block here. Decryption holds that block back until now, and
  // fails if the data doesn't end with a whole block and valid padding.
  Check(EVP_CipherFinal_ex(context.get(), result.data() + written, &rest) == 1, action);
  // For 20 bytes, encryption writes 16 and then 16. Decrypting these 32 writes 16 and then 4.
  result.resize(written + rest);
  return result;
}

}  // namespace

Bytes Crypto::AesCbcEncrypt(ByteView key, ByteView initial_vector, ByteView data) {
  return RunAes(/*encrypt=*/true, key, initial_vector, data);
}
Bytes Crypto::AesCbcDecrypt(ByteView key, ByteView initial_vector, ByteView data) {
  return RunAes(/*encrypt=*/false, key, initial_vector, data);
}

Bytes Crypto::Sha256(ByteView data) {
  Bytes digest(32);
  Check(EVP_Digest(data.data(), data.size(), digest.data(), nullptr, EVP_sha256(), nullptr) == 1,
        "Hashing");
  return digest;
}

Bytes Crypto::HmacSha256(ByteView key, ByteView data) {
  Bytes digest(32);
  Check(HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), data.data(), data.size(),
             digest.data(), nullptr) != nullptr,
        "Hashing");
  return digest;
}

uint32_t Crypto::Crc32(ByteView data) {
  // Computed at compile time: for each value of a byte, what eight single-bit steps make of it, so
  // that the loop below can take whole bytes.
  static constexpr std::array<uint32_t, 256> kTable = [] {
    std::array<uint32_t, 256> table{};
    for (uint32_t i = 0; i < 256; i++) {
      uint32_t remainder = i;
      for (int bit = 0; bit < 8; bit++) {
        remainder = remainder >> 1 ^ (remainder & 1 ? 0xEDB88320U : 0);
      }
      table[i] = remainder;
    }
    return table;
  }();
  uint32_t crc = ~0U;
  // The shift binds more tightly than `^`. The low byte picks the table entry, since the bits are
  // processed from the lowest up.
  for (const uint8_t byte : data) crc = crc >> 8 ^ kTable[(crc ^ byte) & 0xFF];
  return ~crc;
}

Bytes Crypto::RandomBytes(size_t count) {
  Bytes bytes(count);
  Check(RAND_bytes(bytes.data(), static_cast<int>(count)) == 1, "Drawing random bytes");
  return bytes;
}

Bytes Crypto::DeriveKeyPkcs12(std::string_view password, ByteView salt, int rounds, int bits) {
  // The scheme takes the password as big-endian 16-bit units with a final zero.
  std::u16string units = Text::ToUtf16(password);
  // The zero is part of the secret, so "a" becomes the bytes 00 61 00 00. Without it, the derived
  // key would differ.
  units += u'\0';
  Bytes secret;
  for (const char16_t unit : units) {
    secret.push_back(static_cast<uint8_t>(unit >> 8));
    secret.push_back(static_cast<uint8_t>(unit));
  }
  Bytes key(bits / 8);
  // The library's function takes a pointer to mutable bytes, which a view doesn't give.
  Bytes salt_copy(salt.begin(), salt.end());
  Check(PKCS12_key_gen_uni(secret.data(), static_cast<int>(secret.size()), salt_copy.data(),
                           static_cast<int>(salt_copy.size()), PKCS12_KEY_ID, rounds,
                           static_cast<int>(key.size()), key.data(), EVP_sha1()) == 1,
        "Key derivation");
  return key;
}

Bytes Crypto::DeriveKeySlowly(std::string_view password, ByteView salt, uint64_t cost) {
  constexpr uint64_t kBlocks = 8;
  // The function needs about 1024 bytes times `cost`, which must be a power of two above 1. 16384
  // takes 16 MiB; 524288 is the highest that fits, and more throws.
  constexpr uint64_t kMaxBytes = 1 << 30;
  Bytes key(32);
  Check(EVP_PBE_scrypt(password.data(), password.size(), salt.data(), salt.size(), cost, kBlocks, 1,
                       kMaxBytes, key.data(), key.size()) == 1,
        "Key derivation");
  return key;
}

Bytes Crypto::RsaOaepEncrypt(ByteView public_key, ByteView data) {
  // The library moves this pointer past what it has read.
  const uint8_t* cursor = public_key.data();
  const Key key(d2i_PUBKEY(nullptr, &cursor, static_cast<long>(public_key.size())));
  Check(key != nullptr, "Reading the public key");
  const KeyContext context(EVP_PKEY_CTX_new(key.get(), nullptr));
  // This padding takes up part of the block: with a 2048-bit key, at most 214 bytes of data fit,
  // and more throws. It is random, so equal data gives different results.
  Check(context && EVP_PKEY_encrypt_init(context.get()) == 1 &&
            EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_OAEP_PADDING) == 1,
        "Encryption");
  size_t size = 0;
  // Without an output buffer, the call only reports the largest size that the result can have.
  Check(EVP_PKEY_encrypt(context.get(), nullptr, &size, data.data(), data.size()) == 1,
        "Encryption");
  Bytes result(size);
  Check(EVP_PKEY_encrypt(context.get(), result.data(), &size, data.data(), data.size()) == 1,
        "Encryption");
  result.resize(size);
  return result;
}

Bytes Crypto::SignWithContainer(ByteView pkcs12, const std::string& password, ByteView data) {
  // Containers may use ciphers that are only in the library's legacy provider, and loading one
  // provider disables the default one. So both are loaded, and stay until the process ends.
  using Provider = std::unique_ptr<OSSL_PROVIDER, Deleter<OSSL_PROVIDER_unload>>;
  static const Provider kLegacy(OSSL_PROVIDER_load(nullptr, "legacy"));
  static const Provider kStandard(OSSL_PROVIDER_load(nullptr, "default"));

  const uint8_t* cursor = pkcs12.data();
  const std::unique_ptr<PKCS12, Deleter<PKCS12_free>> container(
      d2i_PKCS12(nullptr, &cursor, static_cast<long>(pkcs12.size())));
  Check(container != nullptr, "Reading the key container");
  EVP_PKEY* opened = nullptr;
  X509* certificate = nullptr;
  Check(PKCS12_parse(container.get(), password.c_str(), &opened, &certificate, nullptr) == 1,
        "Opening the key container");
  // Parsing hands over both objects to the caller, and only the key is needed.
  X509_free(certificate);
  const Key key(opened);
  // Parsing also succeeds for a container that holds only certificates, and then leaves the key
  // null.
  Check(key != nullptr, "Finding a private key in the container");

  const DigestContext context(EVP_MD_CTX_new());
  Check(EVP_DigestSignInit(context.get(), nullptr, EVP_sha256(), nullptr, key.get()) == 1,
        "Signing");
  size_t size = 0;
  Check(EVP_DigestSign(context.get(), nullptr, &size, data.data(), data.size()) == 1, "Signing");
  Bytes signature(size);
  Check(EVP_DigestSign(context.get(), signature.data(), &size, data.data(), data.size()) == 1,
        "Signing");
  // Some kinds of key, such as elliptic curve ones, give signatures shorter than the reported
  // maximum.
  signature.resize(size);
  return signature;
}

std::string Crypto::ToBase64(ByteView data) {
  // Four characters for every three bytes begun: 4 bytes give 6 / 3 * 4 = 8.
  std::string text((data.size() + 2) / 3 * 4, '\0');
  // Writes a final zero, for which a string has room.
  EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()), data.data(),
                  static_cast<int>(data.size()));
  return text;
}

Bytes Crypto::FromBase64(std::string_view text) {
  // If there is nothing but '=', the search returns `npos`, and adding 1 wraps it to 0, so the
  // whole text counts as padding.
  const size_t padding = text.size() - std::min(text.find_last_not_of('=') + 1, text.size());
  const bool sound =
      text.size() % 4 == 0 && padding <= 2 &&
      std::all_of(text.begin(), text.end() - static_cast<long>(padding), [](unsigned char c) {
        // `isalnum` depends on the locale, so bytes beyond ASCII are ruled out first.
        return (c < 0x80 && std::isalnum(c)) || c == '+' || c == '/';
      });
  if (!sound) throw CryptoError("The text is not Base64");
  Bytes data(text.size() / 4 * 3);
  EVP_DecodeBlock(data.data(), AsBytes(text).data(), static_cast<int>(text.size()));
  // The decoder writes three bytes for every four characters and takes '=' as zero bits: "QQ=="
  // gives 3 bytes, of which 1 is kept.
  data.resize(data.size() - padding);
  return data;
}

std::string Crypto::ToBase64Url(ByteView data) {
  std::string text = ToBase64(data);
  std::replace(text.begin(), text.end(), '+', '-');
  std::replace(text.begin(), text.end(), '/', '_');
  // Without padding, `find` returns `npos`, and the minimum makes this erase nothing.
  text.erase(std::min(text.find('='), text.size()));
  return text;
}

std::string Crypto::ToHex(ByteView data) {
  constexpr std::string_view kDigits = "0123456789ABCDEF";
  std::string text;
  text.reserve(data.size() * 2);
  for (const uint8_t byte : data) {
    text += kDigits[byte >> 4];
    text += kDigits[byte & 15];
  }
  return text;
}

std::optional<Bytes> Crypto::FromPem(std::string_view text) {
  const size_t begin = text.find("-----BEGIN ");
  if (begin == std::string_view::npos) return std::nullopt;
  const size_t body = text.find('\n', begin);
  const size_t end = text.find("-----END ", begin);
  // The last condition rejects an end marker on the same line as the first marker, where the
  // length below would wrap.
  if (body == std::string_view::npos || end == std::string_view::npos || end < body) {
    return std::nullopt;
  }
  std::string base64(text.substr(body, end - body));
  // `FromBase64` accepts no white space, but the body is broken into lines.
  std::erase_if(base64, [](unsigned char c) { return std::isspace(c); });
  try {
    return FromBase64(base64);
  } catch (const CryptoError&) {
    return std::nullopt;
  }
}

}  // namespace Pellix::inline Platform
