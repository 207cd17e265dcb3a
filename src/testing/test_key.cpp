/*
 * Makes an RSA key pair for one test, exports it with a self-signed certificate and checks
 * signatures made with it. The pair lives as long as the object, and the other OpenSSL objects
 * only within a call.
 */
#include "testing/test_key.h"

#include <openssl/evp.h>
#include <openssl/pkcs12.h>
#include <openssl/rsa.h>
#include <openssl/x509.h>

namespace Pellix {

struct TestKey::Key {
  EVP_PKEY* Pair = EVP_RSA_gen(2048);
};

TestKey::TestKey() : key_(std::make_unique<Key>()) {}
TestKey::~TestKey() { EVP_PKEY_free(key_->Pair); }

Bytes TestKey::Seal(const std::string& password) const {
  X509* certificate = X509_new();
  ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
  X509_gmtime_adj(X509_getm_notBefore(certificate), 0);
  // The certificate is valid for an hour from now.
  X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
  X509_set_pubkey(certificate, key_->Pair);
  X509_sign(certificate, key_->Pair, EVP_sha256());
  PKCS12* container =
      PKCS12_create(password.c_str(), "test", key_->Pair, certificate, nullptr, 0, 0, 0, 0, 0);
  uint8_t* data = nullptr;
  // Given a null pointer, OpenSSL allocates the buffer itself, hence the copy and `OPENSSL_free`.
  const int size = i2d_PKCS12(container, &data);
  Bytes sealed(data, data + size);
  OPENSSL_free(data);
  PKCS12_free(container);
  X509_free(certificate);
  return sealed;
}

bool TestKey::HasSigned(std::string_view text, ByteView signature) const {
  EVP_MD_CTX* context = EVP_MD_CTX_new();
  const bool is_valid =
      EVP_DigestVerifyInit(context, nullptr, EVP_sha256(), nullptr, key_->Pair) == 1 &&
      EVP_DigestVerify(context, signature.data(), signature.size(), AsBytes(text).data(),
                       text.size()) == 1;
  EVP_MD_CTX_free(context);
  return is_valid;
}

}  // namespace Pellix
