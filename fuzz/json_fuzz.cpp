#include <cstdio>
#include <cstdlib>
#include <iterator>
#include <optional>
#include <string>
#include <string_view>

#include "backend/json/any_record.h"
#include "backend/json/generic_serializer.h"
#include "backend/json_factory.h"
#include "backend/records/batch_records.h"
#include "backend/results/login_results.h"
#include "fuzz.h"
#include "player_model/model/player_model.h"

namespace {

using namespace Corvane::Tarvo;
using Vantor::Tarvo::JsonFactory;
using Vantor::TarvoShared::LoginResult;
using Vantor::TarvoShared::PlayerModel;

/// A value written as JSON; none if the input was refused.
using Written = std::optional<std::string>;

Written Try(auto&& write) {
  try {
    return write();
  } catch (const JsonDeserializationException&) {
    return std::nullopt;
  }
}

void ExpectAlike(const char* what, const Written& first, const Written& second) {
  if (first == second) return;
  std::fprintf(stderr, "%s\nfirst: %s\nsecond: %s\n", what, first.value_or("refused").c_str(),
               second.value_or("refused").c_str());
  std::abort();
}

/// Reads a value, and returns it as JSON. Reading and writing this JSON must not change it.
Written RewriteTwice(std::string_view text, auto&& make_value) {
  const auto rewrite = [&](std::string_view source) {
    auto value = make_value();
    JsonReader reader(source);
    ReadJson(reader, value);
    return GenericSerializer::GetJson(value);
  };
  Written written = Try([&] { return rewrite(text); });
  if (written) ExpectAlike("Written anew", written, Try([&] { return rewrite(*written); }));
  return written;
}

template <class T>
Written RewriteTwice(std::string_view text) {
  return RewriteTwice(text, [] { return T(); });
}

/// The reader of records has short cuts. A reader without them, which builds a tree first, must
/// give the same account.
void CheckPlayerModel(std::string_view text) {
  ExpectAlike(
      "Through a tree", RewriteTwice<PlayerModel>(text), Try([&] {
        const auto tree = GenericDeserializer::Deserialize<JsonObject>(text);
        return GenericSerializer::GetJson(GenericDeserializer::Deserialize<PlayerModel>(tree));
      }));
}

void CheckReply(std::string_view text) {
  if (!RewriteTwice<JsonBatchResponse>(text)) return;
  const auto reply = GenericDeserializer::Deserialize<JsonBatchResponse>(text);
  for (const JsonCommandResponse& response : Vantor::TarvoShared::View(reply.Data)) {
    RewriteTwice<LoginResult>(response.Result.Text);
  }
}

/// The last byte chooses the type of the record; readers ignore what follows the JSON value.
void CheckAnyRecord(std::string_view text) {
  if (text.empty()) return;
  const JsonFactory::MetaModels& models = JsonFactory::GetMetaModels();
  const int choice = static_cast<unsigned char>(text.back()) % static_cast<int>(models.size());
  RewriteTwice(text, [&] { return AnyRecord(*std::next(models.begin(), choice)->second); });
}

}  // namespace

void Pellix::Fuzz(ByteView input) {
  const std::string_view text = AsText(input);
  RewriteTwice<JsonValue>(text);
  RewriteTwice<JsonRequest>(text);
  CheckPlayerModel(text);
  CheckReply(text);
  CheckAnyRecord(text);
}
