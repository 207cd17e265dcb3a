#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/system/bytes.h"
#include "platform/system/exception.h"

namespace Pellix::inline Platform {

/// For instance a wrong key or damaged data. The message has no secrets.
class CryptoError : public Exception {
 public:
  using Exception::Exception;
};

/// Standard ciphers, hashes and encodings. Failures throw `CryptoError`, except in `FromPem`.
class Crypto {
 public:
  // CBC with PKCS #7 padding; keys of 16, 24 or 32 bytes, vectors of 16.
  static Bytes AesCbcEncrypt(ByteView key, ByteView initial_vector, ByteView data);
  static Bytes AesCbcDecrypt(ByteView key, ByteView initial_vector, ByteView data);

  static Bytes Sha256(ByteView data);
  static Bytes HmacSha256(ByteView key, ByteView data);
  static uint32_t Crc32(ByteView data);

  /// Unpredictable; the operating system seeds the generator.
  static Bytes RandomBytes(size_t count);

  /// The key derivation of PKCS #12 (RFC 7292, B.2, purpose 1) over SHA-1.
  static Bytes DeriveKeyPkcs12(std::string_view password, ByteView salt, int rounds, int bits);
  /// A key of 32 bytes by scrypt (RFC 7914) with a block size of 8, which makes it slow to guess
  /// passwords. `cost`: the KB of memory to use, a power of two.
  static Bytes DeriveKeySlowly(std::string_view password, ByteView salt, uint64_t cost);
  /// OAEP over SHA-1; `public_key` is a DER SubjectPublicKeyInfo.
  static Bytes RsaOaepEncrypt(ByteView public_key, ByteView data);
  /// RSASSA-PKCS1-v1_5 over SHA-256 with the private key of a PKCS #12 container.
  static Bytes SignWithContainer(ByteView pkcs12, const std::string& password, ByteView data);

  /// With padding and without line breaks.
  static std::string ToBase64(ByteView data);
  static Bytes FromBase64(std::string_view text);
  /// With the URL-safe alphabet and without padding.
  static std::string ToBase64Url(ByteView data);
  /// Upper case.
  static std::string ToHex(ByteView data);
  /// The bytes between the BEGIN and END lines; none if a line is missing or the text isn't Base64.
  static std::optional<Bytes> FromPem(std::string_view text);
};

}  // namespace Pellix::inline Platform
