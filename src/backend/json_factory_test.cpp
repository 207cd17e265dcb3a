/*
 * Checks the C++ records against the list in `expected_records.inc`: their names, keys, key order,
 * types and initial values. The list is parsed into a map, from which the fixture builds JSON
 * texts. Each text is read into a record found through `JsonFactory` and written again, so that
 * the two texts can be compared. The comparison of keys is a test of its own and also the gate in
 * `SetUp`: while a key differs, the fixture's tests are skipped.
 */
#include "backend/json_factory.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <sstream>
#include <vector>

#include "backend/json/any_record.h"
#include "backend/json/generic_serializer.h"
#include "player_model/model/player_model.h"
#include "testing/error_of.h"

namespace Vantor::Tarvo {
namespace {

using namespace Corvane::Tarvo;
using Pellix::ErrorOf;

// One word of the list, `name:type` or `name:type=initial`.
struct ExpectedKey {
  std::string Name;
  std::string Type;
  std::string Initial;  // Empty for the type's default.
};

struct ExpectedRecord {
  std::string FullName;
  std::vector<ExpectedKey> Keys;
};

/// The content of `expected_records.inc`, by the records' short names.
std::map<std::string, ExpectedRecord> ReadExpectedRecords() {
  // The included file is the constructor's argument, so its content must be an expression that
  // yields a string.
  std::istringstream words(
#include "backend/expected_records.inc"
  );
  std::map<std::string, ExpectedRecord> records;
  std::string family;
  std::string name;
  // The colon is looked for first, so that a key such as `rate:float=1.5` is not taken for a
  // family because of its dot. Family and name stay in force until the next one, so the order of
  // the words matters. White space ends a word, so an initial value cannot contain any.
  for (std::string word; words >> word;) {
    if (const size_t colon = word.find(':'); colon != std::string::npos) {
      // `level:int=1` has its colon at 5 and its equals sign at 9, which gives "level", "int" and
      // "1". Without an equals sign `find` returns `npos`; the size takes its place, so the type
      // runs to the end and the initial value is empty.
      const size_t equals = std::min(word.find('='), word.size());
      records[name].Keys.push_back({word.substr(0, colon),
                                    word.substr(colon + 1, equals - colon - 1),
                                    word.substr(std::min(equals + 1, word.size()))});
    } else if (word.find('.') != std::string::npos) {
      family = word;
    } else {
      name = word;
      // This also creates the entry, so a record without keys is still in the map.
      records[name].FullName = family + "." + name;
    }
  }
  return records;
}

/// For each record, describes the first key that is missing, unexpected or out of order.
std::string DescribeWrongKeys() {
  std::string wrong;
  for (const auto& [name, expected] : ReadExpectedRecords()) {
    // `GetMetaModel` would throw here. `AreFoundByNameAndHaveFieldsOfTheBackendsTypes` reports the
    // missing record.
    if (!JsonFactory::HasMetaModel(expected.FullName)) continue;
    const auto& found = JsonFactory::GetMetaModel(expected.FullName).GetProperties();
    // Runs to the end of the longer list, so a surplus key on either side is compared with
    // "nothing".
    for (size_t i = 0; i < std::max(found.size(), expected.Keys.size()); i++) {
      const std::string key(i < found.size() ? found[i].GetJsonName() : "nothing");
      const std::string wanted = i < expected.Keys.size() ? expected.Keys[i].Name : "nothing";
      if (key == wanted) continue;
      wrong +=
          name + " has " + key + " where src/backend/expected_records.inc has " + wanted + "\n";
      // One missing key shifts all later ones, so further differences would tell nothing new.
      break;
    }
  }
  return wrong;
}

TEST(Records, HaveTheKeysThatTheBackendExpects) { EXPECT_EQ(DescribeWrongKeys(), ""); }

class AllRecords : public testing::Test {
 protected:
  /// One wrong record would make each test print every record that contains it.
  void SetUp() override {
    if (!DescribeWrongKeys().empty()) GTEST_SKIP() << "until the keys are right";
  }

  // Goes through the meta model alone, without the record's C++ type. Errors of the reader pass
  // through to the caller, which the test of refused values needs.
  static std::string Rewrite(const ExpectedRecord& expected, std::string_view text) {
    AnyRecord record(JsonFactory::GetMetaModel(expected.FullName));
    JsonReader reader(text);
    ReadJson(reader, record);
    return GenericSerializer::GetJson(record);
  }

  // `make_value` must return finished JSON, since its result is inserted unquoted. It is called in
  // the order of the keys; a record without keys gives `{}`.
  static std::string MakeObject(const ExpectedRecord& record, auto&& make_value) {
    std::string text;
    for (const ExpectedKey& key : record.Keys) {
      text += (text.empty() ? "\"" : ",\"") + key.Name + "\":" + make_value(key);
    }
    return "{" + text + "}";
  }

  // The text of a record that nobody has changed. The initial value "new" stands for a nested
  // record, which is built by recursion; other initial values are copied as JSON. Types that are
  // not in `kZeros`, such as text, lists and `long?`, become null.
  std::string MakeNew(const ExpectedRecord& record) const {
    static const std::map<std::string, std::string> kZeros = {
        {"int", "0"},      {"long", "0"},     {"float", "0.0"},
        {"double", "0.0"}, {"bool", "false"}, {"date", "-62135596800"}};
    return MakeObject(record, [&](const ExpectedKey& key) -> std::string {
      if (key.Initial == "new") return MakeNew(records_.at(key.Type));
      if (!key.Initial.empty()) return key.Initial;
      return kZeros.contains(key.Type) ? kZeros.at(key.Type) : "null";
    });
  }

  /// A value with all its fields set. Most numbers and texts are unique, so that mix-ups show.
  std::string MakeFull(const std::string& type) {
    const std::string number = std::to_string(++count_);
    // Meaningful only for types in brackets: "[int]" gives "int".
    const std::string inner = type.substr(1, type.size() - 2);
    // The text must come back byte for byte, so the writer has to escape the slash and leave the é
    // as it is.
    if (type == "text") return "\"é\\/" + number + "\"";
    if (type == "int") return number;
    // The number is appended as digits: 7 gives -90000000007, which does not fit into 32 bits.
    if (type == "long" || type == "long?") return "-9000000000" + number;
    if (type == "date") return "17000" + number;
    // A half is exact in binary, so small numbers return unchanged from a `float`, too.
    if (type == "float" || type == "double") return number + ".5";
    if (type == "bool") return "true";
    if (type == "any") return R"({"a":[null,)" + number + "]}";
    if (type[0] == '[') return "[" + MakeFull(inner) + "," + MakeFull(inner) + "]";
    // Integers in a map are quoted, unlike those in fields or lists, so this case must precede the
    // general one for maps. The key "z" comes before "a" to show that the order is kept, not
    // sorted.
    if (type == "{int}") return R"({"z":")" + number + R"(","a":"-1"})";
    if (type[0] == '{') return R"({"z":)" + MakeFull(inner) + R"(,"a":)" + MakeFull(inner) + "}";
    return MakeObject(records_.at(type),
                      [&](const ExpectedKey& key) { return MakeFull(key.Type); });
  }

  // "{any}" must be tested before the general case for maps. Names that are not in the list, such
  // as "text" or "date", count as primitive.
  ObjectType GetKind(const std::string& type) const {
    if (type == "any") return ObjectType::SystemObject;
    if (type == "{any}") return ObjectType::UntypedDictionary;
    if (type[0] == '{') return ObjectType::TypedDictionary;
    if (type[0] == '[') return ObjectType::Enumerable;
    return records_.contains(type) ? ObjectType::Object : ObjectType::Primitive;
  }

  const std::map<std::string, ExpectedRecord> records_ = ReadExpectedRecords();
  // GoogleTest creates a new fixture for each test, so the numbers start again at 1.
  int count_ = 0;
};

TEST_F(AllRecords, AreFoundByNameAndHaveFieldsOfTheBackendsTypes) {
  // Finds registered records that the list lacks; the loop finds the opposite.
  EXPECT_EQ(JsonFactory::GetMetaModels().size(), records_.size());
  for (const auto& [name, record] : records_) {
    SCOPED_TRACE(name);
    ASSERT_TRUE(JsonFactory::HasMetaModel(record.FullName));
    const MetaModel& model = JsonFactory::GetMetaModel(record.FullName);
    bool has_raw_data = false;
    for (size_t i = 0; i < record.Keys.size(); i++) {
      // The index is within range because `SetUp` has found the same keys on both sides.
      EXPECT_EQ(model.GetProperties()[i].Kind, GetKind(record.Keys[i].Type)) << record.Keys[i].Name;
      has_raw_data |= record.Keys[i].Type == "{any}";
    }
    EXPECT_EQ(model.HasRawData(), has_raw_data);
  }
  EXPECT_FALSE(JsonFactory::HasMetaModel("PlayerModel"));
  EXPECT_EQ(ErrorOf([] { JsonFactory::GetMetaModel("PlayerModel"); }),
            " MetaModel not found: PlayerModel");
}

TEST_F(AllRecords, IgnoreNullsAndUnknownKeys) {
  for (const auto& [name, record] : records_) {
    const std::string nulls = MakeObject(record, [](const ExpectedKey&) { return "null"; });
    // "PLAYERID" would be taken for "playerId" if the reader ignored case. A null must leave a
    // field's initial value, even one that is not null.
    for (const std::string& text : {std::string(R"({"PLAYERID":"ann"})"), nulls, MakeNew(record)}) {
      EXPECT_EQ(Rewrite(record, text), MakeNew(record)) << name;
    }
  }
}

// The backend's checksum covers the text of the whole account, defaults included.
TEST_F(AllRecords, WriteANewAccountAsTheBackendDoes) {
  using TarvoShared::PlayerModel;
  const std::string text = MakeNew(records_.at("PlayerModel"));
  EXPECT_EQ(GenericSerializer::GetJson(PlayerModel{}), text);
  EXPECT_EQ(GenericSerializer::GetJson(GenericDeserializer::Deserialize<PlayerModel>("{}")), text);
}

TEST_F(AllRecords, WriteTheTextThatTheyWereReadFrom) {
  for (const auto& [name, record] : records_) {
    const std::string text = MakeFull(name);
    EXPECT_EQ(Rewrite(record, text), text) << name;
  }
}

// A field whose type is too wide would pass the other tests.
TEST_F(AllRecords, RefuseValuesThatDoNotFitTheFieldsType) {
  // 2147483648 is 2^31, one more than an `int32_t` holds. 1e39 is too large for a `float` but not
  // for a `double`, so it exposes a field of the wrong width.
  const std::map<std::string, std::string> beyond = {
      {"int", "2147483648"}, {"long", "0.5"}, {"long?", "0.5"},         {"bool", "1"},
      {"float", "1e39"},     {"double", "t"}, {"date", "253402300800"}, {"[int]", "[2147483648]"}};
  for (const auto& [name, record] : records_) {
    for (const ExpectedKey& key : record.Keys) {
      if (key.Type == "text" || key.Type == "any") continue;
      // Lists, maps and nested records that are not in the table get a bare number, which none of
      // them may accept.
      const std::string value = beyond.contains(key.Type) ? beyond.at(key.Type) : "7";
      const std::string text = "{\"" + key.Name + "\":" + value + "}";
      const std::string error = ErrorOf([&, &expected = record] { Rewrite(expected, text); });
      // The bracket is left open in the search because the path may go on after the key, for
      // instance with the index of a list's element.
      EXPECT_NE(error.find("(in " + key.Name), std::string::npos) << name << text << error;
    }
  }
}

}  // namespace
}  // namespace Vantor::Tarvo
