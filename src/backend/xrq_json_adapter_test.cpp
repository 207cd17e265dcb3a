/*
 * Tests the JSON adapter from a whole batch reply down to single values. They cover the conversion
 * of results and messages into typed records, the errors for values that aren't objects, and the
 * difference in precision between JSON text and a JSON tree.
 */
#include "backend/xrq_json_adapter.h"

#include <gtest/gtest.h>

#include "backend/args/account_args.h"
#include "backend/records/batch_records.h"
#include "backend/records/server_messages.h"
#include "backend/results/login_results.h"
#include "testing/error_of.h"

namespace Vantor::Tarvo {
namespace {

using namespace Corvane::Tarvo;
using namespace TarvoShared;
using Pellix::ErrorOf;

TEST(XRQJsonAdapter, ConvertsTheResultsAndMessagesOfAReplyToRecords) {
  const auto reply = XRQJsonAdapter::DeserializeFromString<JsonBatchResponse>(
      R"({"serverTimestamp":86400,"data":[{"requestId":1,"status":0,"result":)"
      R"({"playerModel":{"timeZoneOffset":5.75},"guildInfo":{"joinDate":86400},)"
      R"("patches":["base",null],"playerId":"ignored"},)"
      R"("messages":{"login":[{"message":{"loginTime":1700000000000}}]}},{"requestId":2}]})");
  // The timestamp counts seconds: 86400 of them are one day after 1 January 1970.
  EXPECT_EQ(reply.ServerTimestamp, Pellix::DateTime(1970, 1, 2));
  const JsonCommandResponse& first = reply.Data->at(0);

  // The result is still unparsed text at this point and takes the `JsonText` overload; the message
  // below is already a parsed tree and takes the `JsonValue` one.
  const auto login = XRQJsonAdapter::FromInternalRep<LoginResult>(first.Result);
  EXPECT_EQ(login.PlayerModel->TimeZoneOffset, 5.75);
  EXPECT_EQ(login.GuildInfo->JoinDate, Pellix::DateTime(1970, 1, 2));
  EXPECT_EQ(login.Patches, (TextList{"base", std::nullopt}));

  const JsonValue& message = std::get<JsonArray>(*first.Messages->Find("login")).at(0);
  EXPECT_EQ(XRQJsonAdapter::FromInternalRep<LoginMessage>(message).Message->LoginTime,
            1'700'000'000'000);
  // The second response has no result at all, which reads as null rather than as an error.
  EXPECT_EQ(reply.Data->at(1).Result.GetKind(), JsonKind::Null);
}

TEST(XRQJsonAdapter, ConvertsOnlyJsonObjectsToRecords) {
  // Each text is paired with the kind that the error must name. The trailing space in `"1.5 "` and
  // the bare `t` show that the kind is told without parsing the whole text strictly.
  const struct {
    const char* text;
    const char* was;
  } cases[] = {
      {"[]", "Array"}, {R"("a")", "Text"}, {"1.5 ", "Number"}, {"t", "Boolean"}, {"null", ""}};
  for (const auto& c : cases) {
    const std::string error = std::string("Unable to deserialize from object, was ") + c.was;
    // Text and tree must fail with the same message, so callers needn't know which form they hold.
    EXPECT_EQ(ErrorOf([&] { XRQJsonAdapter::FromInternalRep<LoginArgs>(JsonText{c.text}); }),
              error);
    EXPECT_EQ(
        ErrorOf([&] { XRQJsonAdapter::FromInternalRep<LoginArgs>(JsonParser::Parse(c.text)); }),
        error);
    EXPECT_EQ(ErrorOf([&] { XRQJsonAdapter::ToDictionary(c.text); }), "An object is expected.");
  }
  // Empty text is the one input without an object that gives no value instead of throwing.
  EXPECT_FALSE(XRQJsonAdapter::ToDictionary(""));
}

TEST(XRQJsonAdapter, RoundsNumbersOnlyInJsonText) {
  LoginArgs args;
  args.TimeZoneOffset = 5.75;
  // The text holds one decimal, so 5.75 is written as 5.8. The tree below keeps the exact number
  // and gives 5.75 back.
  EXPECT_NE(XRQJsonAdapter::SerializeToString(args).find(":5.8,"), std::string::npos);
  const JsonObject tree = XRQJsonAdapter::SerializeToDictionary(args);
  EXPECT_EQ(tree.Find("locale")->GetKind(), JsonKind::Null);
  EXPECT_EQ(XRQJsonAdapter::DeserializeFromDictionary<LoginArgs>(tree).TimeZoneOffset, 5.75);
}

}  // namespace
}  // namespace Vantor::Tarvo
