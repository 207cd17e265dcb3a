/*
 * Runs the token exchange against a local server that records the request and sends back a text
 * the test can change. The first test follows a successful exchange, takes the assertion apart to
 * check header, claims and signature, and then provokes a rejected answer. The second uses a key
 * container that its password doesn't open.
 */
#include "core/crypto/oauth_helper.h"

#include <gtest/gtest.h>

#include "core/host/service.h"
#include "core/utils/string_utils.h"
#include "platform/system/crypto.h"
#include "testing/test_framework.h"
#include "testing/test_key.h"
#include "testing/test_server.h"

namespace Pellix {
namespace {

/// Decodes the variant of Base64 that is used in URLs.
Bytes Decode(std::string text) {
  std::ranges::replace(text, '-', '+');
  std::ranges::replace(text, '_', '/');
  // The URL variant leaves out the padding, so this fills up to a multiple of four: 6 characters
  // give 9 / 4 * 4 = 8, which adds two "=".
  text.resize((text.size() + 3) / 4 * 4, '=');
  return Crypto::FromBase64(text);
}

TEST(OAuthHelper, ExchangesASignedClaimForAToken) {
  TestFramework framework;
  std::string request;
  std::string answer = "{\n \"access_token\": \"abc\",\n}";
  // The handler refers to `request` and `answer`, which are declared before the server and so
  // outlive it.
  TestServer server([&](TestServer::Connection& connection) {
    request = connection.GetRequest();
    connection.Answer(200, answer);
  });
  const TestKey key;
  OAuthHelper helper(Service::GetWebManager(), {.Email = "game@example.com",
                                                .KeyContainer = key.Seal("abcdefghij"),
                                                .KeyPassword = "abcdefghij",
                                                .Scope = "read",
                                                .Endpoint = server.GetAddress()});
  std::vector<std::string> results;
  // Serves as both callbacks, so `results` holds tokens and error messages in order of arrival.
  const auto note = [&](const std::string& result) { results.push_back(result); };
  helper.RequestToken(note, note);
  helper.RequestToken(note, note);
  ASSERT_TRUE(framework.StepUntil([&] { return !results.empty(); }));
  EXPECT_EQ(results, std::vector<std::string>{"abc"}) << "one request at a time";

  // Skips the 10 characters of "assertion=" and takes the rest of the request, which relies on the
  // assertion being the last field of the form.
  const auto parts =
      StringUtils::StringToList(request.substr(request.rfind("assertion=") + 10), ".");
  ASSERT_EQ(parts.size(), 3U);
  EXPECT_EQ(AsText(Decode(parts[0])), R"({"alg":"RS256","typ":"JWT"})");
  EXPECT_TRUE(AsText(Decode(parts[1])).starts_with(R"({"iss":"game@example.com","scope":"read")"));
  // The signature is checked against the parts as they were sent, still encoded.
  EXPECT_TRUE(key.HasSigned(parts[0] + "." + parts[1], Decode(parts[2])));

  // Without a blank after the colon the helper doesn't find its key. That this request is sent at
  // all shows that the first one no longer counts as pending.
  answer = R"({"access_token":"abc"})";
  helper.RequestToken(note, note);
  ASSERT_TRUE(framework.StepUntil([&] { return results.size() == 2; }));
  EXPECT_EQ(results[1], "An invalid token response was received.");
}

TEST(OAuthHelper, ThrowsIfThePasswordOfTheKeyIsWrong) {
  TestFramework framework;
  OAuthHelper helper(Service::GetWebManager(), {.Email = "",
                                                .KeyContainer = TestKey().Seal("right"),
                                                .KeyPassword = "wrong",
                                                .Scope = "",
                                                .Endpoint = ""});
  // The key is used before the fetch starts, so the exception leaves `RequestToken` itself and the
  // null callbacks don't matter.
  EXPECT_THROW(helper.RequestToken(nullptr, nullptr), CryptoError);
}

}  // namespace
}  // namespace Pellix
