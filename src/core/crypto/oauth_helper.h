#pragma once

#include <functional>
#include <string>

#include "core/web/iweb_manager.h"
#include "platform/system/bytes.h"

namespace Pellix {

/// Gets access tokens for a cloud service account (OAuth 2.0): it signs a claim with the account's
/// key and exchanges that for a token.
class OAuthHelper {
 public:
  /// How long a signed claim is valid, in seconds.
  static constexpr int64_t EXPIRATION = 3600;

  struct Account {
    std::string Email;
    Bytes KeyContainer;  // PKCS #12
    std::string KeyPassword;
    std::string Scope;
    /// The URL from which the provider issues tokens.
    std::string Endpoint;
  };
  /// `web_manager` must outlive this object.
  OAuthHelper(IWebManager* web_manager, Account account)
      : web_manager_(web_manager), account_(std::move(account)) {}

  /// Ignored while a request is pending. Calls exactly one of the callbacks, unless the fetch is
  /// cancelled, as by the destructor. Throws `CryptoError` when the key cannot sign.
  void RequestToken(std::function<void(const std::string& token)> on_success,
                    std::function<void(const std::string& message)> on_failure);

 private:
  std::string CreateAssertion() const;
  void OnRequestComplete(const WebAsset& asset);

  IWebManager* web_manager_;
  Account account_;
  std::function<void(const std::string&)> on_success_;
  std::function<void(const std::string&)> on_failure_;
  OwnedRoutine pending_request_;
};

}  // namespace Pellix
