#include "backend/json/json_value.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "backend/json/json_reader.h"
#include "testing/error_of.h"

namespace Corvane::Tarvo {
namespace {

using Pellix::ErrorOf;

std::string Rewrite(std::string_view text) {
  return JsonGenerator::Generate(JsonParser::Parse(text));
}

TEST(JsonParser, ToleratesMissingCommasAndOtherFlaws) {
  struct Case {
    const char* text;
    const char* written;
  };
  for (const Case& c : {
           Case{"", "null"},
           Case{" {\"a\" : [ 1 , true ] }\n", R"({"a":[1,true]})"},
           // Commas are optional, a word may be misspelt after its first letter, and text after the
           // value is ignored.
           Case{R"({,"a":1 "b":[,1 2,,3,],})", R"({"a":1,"b":[1,2,3]})"},
           Case{"[t,fals,nul,trueish]", "[true,false,null,true]"},
           Case{R"({"a":1}{"b")", R"({"a":1})"},
           // Integers stay integers; anything with a point or an exponent gets one decimal.
           Case{"[007,+5,-2147483649,9223372036854775807]",
                "[7,5,-2147483649,9223372036854775807]"},
           Case{"[1.0,1e3,-.5,5.]", "[1.0,1000.0,-0.5,5.0]"},
           Case{R"(["\"\\\/\b\f\n\r\t\u0001\u001f"])", R"(["\"\\\/\b\f\n\r\t\u0001\u001F"])"},
           // Unknown escapes are dropped, and invalid hexadecimal digits count as 0.
           Case{R"(["a\xb","\u00e9é","\u0x41"])", R"(["ab","éé","A"])"},
           Case{R"("\u12")", R"("12")"},
           Case{R"(["\uD83D\ude00","\uD83D.","\uDE00","\uD83D\u0041"])",
                "[\"\U0001F600\",\"\uFFFD.\",\"\uFFFD\",\"\uFFFDA\"]"},
           Case{"[\"a\xFF\xC3\"]", "[\"a\uFFFD\uFFFD\"]"},
       }) {
    EXPECT_EQ(Rewrite(c.text), c.written) << c.text;
  }
}

TEST(JsonParser, ReportsTheErrorAndItsPosition) {
  struct Case {
    const char* text;
    const char* error;
  };
  for (const Case& c : {
           Case{"  ", "Reached end of the json data unexpectedly."},
           Case{"12", "Reached end of the json data unexpectedly."},
           Case{R"(["a\")", "Reached end of the json data unexpectedly. (in [0])"},
           Case{R"(["a)", "Expected quote character to end the string value. (in [0])"},
           Case{R"({"a" 1})", "Expected colon at index: 6 (in a)"},
           Case{R"({"a":{"b":[0,}]}})", "Unrecognized token at index: 14 (in a.b[1])"},
           Case{"[.5]", "value '.5' is not a number. (in [0])"},
           Case{"[1-2]", "value '1-2' is not a number. (in [0])"},
           Case{"[9223372036854775808]", "value '9223372036854775808' is too large. (in [0])"},
           Case{"[1e999]", "value '1e999' is too large. (in [0])"},
           Case{R"({"a":1,"b":2,"a":3})", "The key comes twice: a"},
           Case{R"({"a":1,"\u0061":2})", "The key comes twice: a"},
           Case{"[1,é]", "Unrecognized token at index: 4 (in [1])"},
           Case{"[1,Ж]",
                "Found character in json data that is outside expected range: Ж - 5 - 6 (in [1])"},
       }) {
    EXPECT_EQ(ErrorOf([&] { JsonParser::Parse(c.text); }), c.error) << c.text;
  }
}

TEST(JsonParser, RefusesTextNestedDeeperThan128Levels) {
  const auto nest = [](size_t depth) { return std::string(depth, '[') + std::string(depth, ']'); };
  EXPECT_EQ(Rewrite(nest(JsonReader::MAX_DEPTH)), nest(JsonReader::MAX_DEPTH));
  EXPECT_TRUE(ErrorOf([&] {
                JsonParser::Parse(nest(100'000));
              }).starts_with("Nested deeper than 128 levels."));
}

TEST(JsonGenerator, RoundsToOneDecimalWithHalvesAwayFromZero) {
  struct Case {
    double value;
    const char* written;
  };
  for (const Case& c : {
           Case{0, "0.0"},
           Case{5.25, "5.3"},
           Case{-5.25, "-5.3"},
           Case{0.15, "0.2"},  // Although the double is a little below 0.15.
           Case{-0.04, "0.0"},
           Case{1234.56, "1234.6"},
           Case{1e20, "100000000000000000000.0"},
           Case{std::nan(""), "0.0"},
           Case{std::numeric_limits<double>::infinity(), "0.0"},
       }) {
    EXPECT_EQ(JsonGenerator::Generate(c.value), c.written);
  }
}

TEST(JsonGenerator, WritesTheLargestDoubleSoThatItCanBeReadBack) {
  const std::string text = Rewrite("[1.7976931348623157e308]");
  EXPECT_EQ(Rewrite(text), text);
}

TEST(JsonGenerator, EscapesTextsAndKeysButNoSlashesInKeys) {
  JsonObject object;
  object.Add("a/b", "a/b");
  EXPECT_EQ(JsonGenerator::Generate(object), R"({"a/b":"a\/b"})");
  constexpr char kHostile[] = R"({"a\":1,\"b\\\u0000\n":2})";
  EXPECT_EQ(Rewrite(kHostile), kHostile);
}

TEST(JsonValue, ConvertsAnyValueToText) {
  struct Case {
    JsonValue value;
    const char* text;
  };
  for (const Case& c : {
           Case{"a/b", "a/b"},
           Case{5, "5"},
           Case{5.0, "5"},
           Case{0.25, "0.25"},
           Case{true, "True"},
           Case{nullptr, "null"},
           Case{JsonArray{"a/b"}, R"(["a\/b"])"},
       }) {
    EXPECT_EQ(c.value.ToText(), c.text);
  }
}

}  // namespace
}  // namespace Corvane::Tarvo
