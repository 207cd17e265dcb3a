/*
 * Exchanges a signed JSON Web Token for an access token. `RequestToken` signs the assertion,
 * stores the callbacks and starts a fetch from the account's endpoint; its result reaches
 * `OnRequestComplete`, which frees the helper for the next request and then cuts the token out of
 * the answer. `pending_request_` is what limits the helper to one request at a time.
 */
#include "core/crypto/oauth_helper.h"

#include <utility>

#include "core/logging/debug.h"
#include "platform/system/clock.h"
#include "platform/system/crypto.h"

namespace Pellix {

static std::string Encode(std::string_view text) { return Crypto::ToBase64Url(AsBytes(text)); }

void OAuthHelper::RequestToken(std::function<void(const std::string& token)> on_success,
                               std::function<void(const std::string& message)> on_failure) {
  if (pending_request_.IsRunning()) return;
  // Signing can throw, so it comes before anything is stored; a failure then leaves the helper
  // ready for another request.
  std::string assertion = CreateAssertion();
  on_success_ = std::move(on_success);
  on_failure_ = std::move(on_failure);
  pending_request_ = OwnedRoutine(web_manager_->Fetch({
      .Url = account_.Endpoint,
      .Form = {{"grant_type", "assertion"},
               {"assertion_type", "http://oauth.net/grant_type/jwt/1.0/bearer"},
               {"assertion", std::move(assertion)}},
      .Headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
      .OnFetch = [this](const WebAsset& asset, const std::string&,
                        bool) { OnRequestComplete(asset); },
  }));
}

std::string OAuthHelper::CreateAssertion() const {
  const int64_t now = Clock::GetUtcNow().ToUnixSeconds();
  // Doubled braces are literal ones to `Format`. With `now` = 1000 the claim is issued at 1000 and
  // expires at 4600.
  const std::string claims =
      Format(R"({{"iss":"{0}","scope":"{1}","aud":"{2}","iat":{3},"exp":{4}}})", account_.Email,
             account_.Scope, account_.Endpoint, now, now + EXPIRATION);
  // The signature covers the encoded header and claims with their dot, so exactly these characters
  // must be sent.
  const std::string input = Encode(R"({"alg":"RS256","typ":"JWT"})") + "." + Encode(claims);
  const Bytes signature =
      Crypto::SignWithContainer(account_.KeyContainer, account_.KeyPassword, AsBytes(input));
  return input + "." + Crypto::ToBase64Url(signature);
}

void OAuthHelper::OnRequestComplete(const WebAsset& asset) {
  // Reset first, so that either callback may request another token.
  pending_request_ = {};
  // Moved to locals, so that a request made inside a callback can store new callbacks without
  // replacing the one that is running.
  const auto on_success = std::exchange(on_success_, nullptr);
  const auto on_failure = std::exchange(on_failure_, nullptr);
  const auto fail = [&](const char* message) {
    Debug::LogError(message);
    if (on_failure) on_failure(message);
  };
  const auto* bytes = std::get_if<Bytes>(&asset);
  if (!bytes) {
    fail("A token response was not received.");
    return;
  }
  constexpr std::string_view kKey = "\"access_token\": \"";
  const std::string_view text = AsText(*bytes);
  const size_t key = text.find(kKey);
  // A missing key passes its `npos` on to `end`, so the check below covers both a missing key and
  // a missing closing quote.
  const size_t end = key == std::string_view::npos ? key : text.find('"', key + kKey.size());
  if (end == std::string_view::npos) {
    fail("An invalid token response was received.");
    return;
  }
  // If the key starts at 0, its 17 characters put `begin` at 17; the token "abc" then ends at 20.
  const size_t begin = key + kKey.size();
  if (on_success) on_success(std::string(text.substr(begin, end - begin)));
}

}  // namespace Pellix
