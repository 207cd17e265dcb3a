/*
 * Fixes the exact text of a request with three kinds of arguments: a typed record, an untyped
 * object and an empty object. Nulls vanish from the untyped arguments at any depth shown here, but
 * stay in typed records and in the request's own fields.
 */
#include "backend/records/batch_records.h"

#include <gtest/gtest.h>

#include "backend/args/store_args.h"
#include "backend/json/generic_serializer.h"
#include "backend/json/time_utils.h"

namespace Corvane::Tarvo {
namespace {

using namespace Vantor::TarvoShared;

// Leaves token, id and secret at their defaults, which therefore appear in the expected text. The
// time is written as 90, the seconds since the epoch.
JsonCommand MakeCommand(const char* action, SystemObject args) {
  JsonCommand command;
  command.Time = TimeUtils::EPOCH.AddSeconds(90);
  command.Action = action;
  command.Args = std::move(args);
  return command;
}

TEST(JsonRequest, OmitsNullsOnlyFromUntypedArguments) {
  StoreBundleArgs bundle;
  bundle.BundleUid = "starter";
  const AnyRecord args(std::move(bundle));
  JsonRequest request;
  request.Commands = {
      MakeCommand("buy", args),
      MakeCommand("look", GenericDeserializer::Deserialize<JsonObject>(
                              R"({"a":null,"b":{"c":null,"d":1}})")),
      MakeCommand("wait", JsonObject()),
  };
  // This is a `JsonObject` as well, yet its null is written: the omission belongs to `Args`, not
  // to the type.
  request.DeviceInfo.emplace().Add("locale", nullptr);

  // The connection sets the checksum through the base, when the request already has the record.
  args.As<PlayerIdChecksumArgs>()->Checksum = -5;
  // The command's copy of `args` shares the record, so the expected text contains -5, too.
  EXPECT_EQ(args.As<StoreBundleArgs>()->Checksum, -5);
  // Asking for a type that the record does not have gives null.
  EXPECT_EQ(args.As<StoreItemArgs>(), nullptr);

  EXPECT_EQ(GenericSerializer::GetJson(request),
            R"({"authKey":null,"commands":[)"
            R"({"time":90,"token":null,"requestId":0,"action":"buy","secret":null,"args":)"
            R"({"bundleUid":"starter","index":0,"storeUid":null,"isSeen":false,"cs":-5,)"
            R"("playerId":null}},)"
            R"({"time":90,"token":null,"requestId":0,"action":"look","secret":null,"args":)"
            R"({"b":{"d":1}}},)"
            R"({"time":90,"token":null,"requestId":0,"action":"wait","secret":null,"args":{}}],)"
            R"("lastLoginTime":null,"deviceInfo":{"locale":null}})");
}

}  // namespace
}  // namespace Corvane::Tarvo
