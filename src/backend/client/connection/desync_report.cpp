/*
 * Explains in text why the account on the backend and the client's copy have diverged.
 * `GetDesyncReport` takes the server's account from the reply's messages and the client's from the
 * command's arguments, and compares their checksums first. Only if these differ does it parse the
 * client's text and let `GetComparisonLog` walk both trees, which recurses through `CompareMaps`
 * and `CompareLists` and extends the path at each level.
 */
#include "backend/client/connection/desync_report.h"

#include <array>

#include "backend/args/player_id_args.h"
#include "platform/text/format.h"
#include "shared_support/hashes.h"

namespace Vantor::Tarvo {

namespace {

using Corvane::Tarvo::JsonArray;
using Corvane::Tarvo::JsonKind;
using Corvane::Tarvo::JsonObject;
using Corvane::Tarvo::JsonValue;
using Pellix::Format;

const char* GetTypeName(const JsonValue& value) {
  // The names must follow the order of the variant's alternatives. The assertion below checks only
  // their number, so swapping two alternatives would compile and give wrong names.
  constexpr std::array kNames = {"null", "boolean", "integer", "float", "string", "list", "map"};
  static_assert(kNames.size() == std::variant_size_v<JsonValue::variant>);
  return kNames[value.index()];
}

// Lists the keys missing on either side first, then descends into the shared ones. For server
// `a:1, b:2` and client `b:3, c:4` at path `p`, the log names `p.a` as absent on client, `p.c` as
// absent on server, and then the two values of `p.b`.
std::string CompareMaps(const JsonObject& server, const JsonObject& client,
                        const std::string& path) {
  std::string log;
  for (const auto& [key, value] : server) {
    if (!client.Find(key)) log += Format("\"{0}.{1}\" is absent on client\r\n", path, key);
  }
  for (const auto& [key, value] : client) {
    if (!server.Find(key)) log += Format("\"{0}.{1}\" is absent on server\r\n", path, key);
  }
  for (const auto& [key, value] : server) {
    if (const JsonValue* own = client.Find(key)) {
      log += GetComparisonLog(value, *own, Format("{0}.{1}", path, key));
    }
  }
  return log;
}

std::string CompareLists(const JsonArray& server, const JsonArray& client,
                         const std::string& path) {
  // With different lengths only the sizes are logged: after one insertion at the front, comparing
  // by index would report nearly every element.
  if (server.size() != client.size()) {
    return Format("'{0}' is a list({1}) on client but list({2}) on server\r\n", path, client.size(),
                  server.size());
  }
  std::string log;
  for (size_t i = 0; i < server.size(); i++) {
    log += GetComparisonLog(server[i], client[i], Format("{0}[{1}]", path, i));
  }
  return log;
}

/// The account as the backend sent it; null if it did not.
const JsonValue* FindServerPlayer(const JsonObject& messages) {
  const auto* list = std::get_if<JsonArray>(messages.Find("desync"));
  const JsonValue* value = list && !list->empty() ? &list->front() : nullptr;
  // Follows `message` and then `serverPlayer` from the first entry of `desync`. `std::get_if`
  // returns null for a null pointer, so a missing step or a wrong type simply carries null through
  // to the end.
  for (const char* key : {"message", "serverPlayer"}) {
    const auto* object = std::get_if<JsonObject>(value);
    value = object ? object->Find(key) : nullptr;
  }
  return std::get_if<JsonObject>(value) ? value : nullptr;
}

}  // namespace

std::string GetComparisonLog(const JsonValue& server, const JsonValue& client,
                             const std::string& path) {
  const bool is_null_on_server = server.GetKind() == JsonKind::Null;
  const bool is_null_on_client = client.GetKind() == JsonKind::Null;
  if (is_null_on_server && is_null_on_client) return "";
  if (is_null_on_server) {
    return Format("'{0}' is null on server but {1} on client \r\n", path, client.ToText());
  }
  if (is_null_on_client) {
    return Format("'{0}' is null on client but {1} on server \r\n", path, server.ToText());
  }

  std::string log;
  if (server.index() != client.index()) {
    log = Format("{0} has {1} type on client, but {2} type on server \r\n", path,
                 GetTypeName(client), GetTypeName(server));
    // A list or map can't be compared with another type, and `std::get` below would throw. Two
    // scalars of different types go on, so their values are logged as well. The test needs `Array`
    // and `Object` to be the last kinds.
    if (server.GetKind() >= JsonKind::Array || client.GetKind() >= JsonKind::Array) return log;
  }
  if (const auto* map = std::get_if<JsonObject>(&client)) {
    return CompareMaps(std::get<JsonObject>(server), *map, path);
  }
  if (const auto* list = std::get_if<JsonArray>(&client)) {
    return CompareLists(std::get<JsonArray>(server), *list, path);
  }
  // For scalars whose types differ but whose texts agree, `log` still holds the line about the
  // types.
  if (client.ToText() == server.ToText()) return log;
  return log + Format("'{0}' is {1} on client but {2} on server\r\n", path, client.ToText(),
                      server.ToText());
}

std::string GetDesyncReport(const Corvane::Tarvo::CommandCallResult& result) {
  using Portway::SharedUtils::PlayerModelHash;
  const std::string head =
      Format("DESYNC!!! - command:{0}, requestId:{1}", result.GetAction(), result.GetRequestId());
  // A failed command has no messages stored, so its report ends at the check below.
  const JsonValue* server = FindServerPlayer(result.GetMessages());
  const auto* args = result.GetArgs<TarvoShared::PlayerIdChecksumArgs>();
  // `args` is also null if the arguments were built with `SetArg`, which stores a plain object
  // rather than a record.
  if (!server || !args || args->PlayerData.empty()) return head + ", no models to compare";

  // The server's text is generated again from the parsed value, while the client's is hashed
  // exactly as the command carried it.
  const std::string server_text = Corvane::Tarvo::JsonGenerator::Generate(*server);
  const int32_t server_checksum = PlayerModelHash(server_text);
  const int32_t client_checksum = PlayerModelHash(args->PlayerData);
  if (server_checksum == client_checksum) {
    return head +
           Format("\r\n, checksum: {0}\r\n player and server models are the same", client_checksum);
  }
  const JsonValue client = Corvane::Tarvo::JsonParser::Parse(args->PlayerData);
  return head + Format("\r\nclient checksum: {0}, server checksum: {1}\r\n{2}\r\n{3}\r\n{4}",
                       client_checksum, server_checksum, GetComparisonLog(*server, client),
                       server_text, args->PlayerData);
}

}  // namespace Vantor::Tarvo
