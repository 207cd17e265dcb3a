#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/system/bytes.h"

namespace Pellix {

/// A new RSA key, like that of a service account.
class TestKey {
 public:
  TestKey();
  TestKey(const TestKey&) = delete;
  TestKey& operator=(const TestKey&) = delete;
  ~TestKey();

  /// The key in an encrypted PKCS #12 container.
  Bytes Seal(const std::string& password) const;
  /// Whether the key made this signature (RSASSA-PKCS1-v1_5 over SHA-256).
  bool HasSigned(std::string_view text, ByteView signature) const;

 private:
  struct Key;
  std::unique_ptr<Key> key_;
};

}  // namespace Pellix
