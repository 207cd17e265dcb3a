#pragma once

#include <string>

namespace Pellix::inline Utils {

/// Encrypts texts with AES in CBC mode. Keys, vectors and cipher texts are Base64; a key of 32
/// bytes gives AES-256. Nothing is thrown: failures are logged, without the plain text, and give
/// empty texts.
class AES256Utils {
 public:
  struct Encrypted {
    std::string Text;
    std::string InitialVector;
  };
  /// Uses a new random vector each time.
  static Encrypted GetEncryptedTextWithIV(const std::string& plain_text, const std::string& key);
  static std::string DecryptTextWithIV(const std::string& cipher_text,
                                       const std::string& initial_vector, const std::string& key);
};

class Hash256Utils {
 public:
  /// The Base64 of the text's SHA-256.
  static std::string GetSHA256Hash(const std::string& plain_text);
};

}  // namespace Pellix::inline Utils
