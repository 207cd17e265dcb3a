/*
 * Sends JSON text through `GenericDeserializer` and `GenericSerializer` to pin down what a member
 * list means: spelling and order of keys, defaults, nulls, conversions and error texts. `Rewrite`
 * reads a text into a fresh record and writes that again, so whatever the input lacks shows up as
 * a default in the output. `kPlayer` is shared: one test proves that it survives this unchanged,
 * and the tests for cut and damaged texts derive their input from it.
 */
#include "backend/json/record.h"

#include <gtest/gtest.h>

#include <random>

#include "backend/json/generic_serializer.h"
#include "backend/json/json_text.h"
#include "backend/json/json_value.h"
#include "shared_support/linked_hash_map.h"
#include "testing/error_of.h"

namespace Corvane::Tarvo {
namespace {

using Pellix::DateTime;
using Pellix::ErrorOf;

template <class Value>
using OrderedMap = Portway::LinkedHashMap<std::string, Value>;

// Together these records use every way to declare a member.

struct PlayerArgs {
  OptionalText playerId;

  JSON_RECORD(playerId);
};

struct CheckedArgs : PlayerArgs {
  int64_t checksum = 0;
  std::string PlayerData;

  // `PlayerData` must be listed even though it never travels, or the compile-time count of fields
  // would fail. `checksum` is known by the key `cs` alone.
  JSON_RECORD(Named("cs", checksum), Unsent(PlayerData), MembersOf<PlayerArgs>());
};

struct BuyArgs : CheckedArgs {
  OptionalText itemUid;
  int32_t quantity = 1;

  // Brings in `cs` and, through the list of `CheckedArgs`, `playerId` as well.
  JSON_RECORD(itemUid, quantity, MembersOf<CheckedArgs>());
};

struct Match {
  OptionalText RoomId;
  bool IsBotMatch = false;
  std::optional<int64_t> WaitTime;

  // `RoomId` stands before the mark and becomes `roomId`; the two fields after it keep their
  // capitals.
  JSON_RECORD(RoomId, AsSpelt(), IsBotMatch, WaitTime);
};

struct Empty {
  JSON_RECORD();
};

// The private field makes this no aggregate, so `rating_` may be missing from the list without a
// compile error.
class Arena {
 public:
  // Raises the initial -1 to 0. The 0 in the written text thus shows that the value came from the
  // getter and not from the field.
  int32_t GetRating() const { return std::max(rating_, 0); }
  void SetRating(int32_t rating) { rating_ = rating; }

  float Handicap = 0;

  JSON_RECORD(Property<&Arena::GetRating, &Arena::SetRating>("rating"), Handicap);

 private:
  int32_t rating_ = -1;
};

struct Player {
  OptionalText Name;
  DateTime JoinDate{1970, 1, 1};
  double TimeZoneOffset = 0;
  std::shared_ptr<Arena> CurrentArena;
  // Isn't empty by default, so that a test can tell replacing a list from appending to it.
  std::vector<int32_t> SlotTiers = {1, 1};
  std::optional<std::vector<OptionalText>> Titles;
  std::vector<std::vector<OptionalText>> Rooms;
  std::vector<std::shared_ptr<Match>> Matches;
  OrderedMap<std::shared_ptr<Match>> MatchesByRoom;
  OrderedMap<int32_t> Counters;
  JsonText Result;

  JSON_RECORD(Name, JoinDate, TimeZoneOffset, CurrentArena, SlotTiers, Titles, Rooms, Matches,
              MatchesByRoom, Counters, Result);
};

template <class T>
T Read(std::string_view text) {
  return GenericDeserializer::Deserialize<T>(text);
}
template <class T>
std::string Rewrite(std::string_view text) {
  return GenericSerializer::GetJson(Read<T>(text));
}

TEST(Record, WritesItsMembersInTheOrderOfItsMemberList) {
  EXPECT_EQ(Rewrite<Empty>("{}"), "{}");
  EXPECT_EQ(Rewrite<BuyArgs>("{}"), R"({"itemUid":null,"quantity":1,"cs":0,"playerId":null})");
  EXPECT_EQ(Rewrite<Match>("{}"), R"({"roomId":null,"IsBotMatch":false,"WaitTime":null})");
  EXPECT_EQ(Rewrite<Arena>("{}"), R"({"rating":0,"handicap":0.0})");
  // An unset `optional` or pointer is written as null but an empty list as `[]`. `joinDate` is 0
  // because it counts seconds from the default date.
  EXPECT_EQ(Rewrite<Player>("{}"),
            R"({"name":null,"joinDate":0,"timeZoneOffset":0.0,"currentArena":null,)"
            R"("slotTiers":[1,1],"titles":null,"rooms":[],"matches":[],"matchesByRoom":{},)"
            R"("counters":{},"result":null})");
}

// Compared byte for byte, so it has no spaces and follows the member list. The counters are
// integers in the struct but quoted here, which is how the map's values are written. The keys `z`
// and `a` show that maps keep their order of insertion.
constexpr char kPlayer[] =
    R"({"name":"Zoë \"Z\"","joinDate":90,"timeZoneOffset":-5.5,)"
    R"("currentArena":{"rating":7,"handicap":0.5},"slotTiers":[2,3,4],"titles":["a",null],)"
    R"("rooms":[["a",null],[]],"matches":[{"roomId":"r","IsBotMatch":true,"WaitTime":5}],)"
    R"("matchesByRoom":{"z":{"roomId":"z","IsBotMatch":false,"WaitTime":null},)"
    R"("a":{"roomId":"a","IsBotMatch":false,"WaitTime":null}},"counters":{"b":"5","a":"-6"},)"
    R"("result":{"any":[1.5,"thing"]}})";

TEST(Record, ReadsWhatItWrites) { EXPECT_EQ(Rewrite<Player>(kPlayer), kPlayer); }

TEST(Record, AcceptsKeysInAnyOrderAndIgnoresNullsAndUnknownKeys) {
  // The escaped key spells `itemUid` once decoded. `Cs` differs from `cs` in case, so it is an
  // unknown key and no repetition.
  const auto args = Read<BuyArgs>(
      R"({"playerId":"p", "new":{"x":[1]}, "cs":8, "quantity":null, "\u0069temUid":"i", "Cs":9})");
  EXPECT_EQ(args.playerId, "p");
  EXPECT_EQ(args.checksum, 8);
  EXPECT_EQ(args.quantity, 1);
  EXPECT_EQ(args.itemUid, "i");
}

TEST(Record, AReadListReplacesTheDefaultList) {
  EXPECT_EQ(Read<Player>(R"({"slotTiers":[5]})").SlotTiers, std::vector<int32_t>{5});
}

struct Range {
  void PostProcess() { Max = std::max(Min, Max); }

  int32_t Min = 0;
  int32_t Max = 0;
  std::shared_ptr<Range> Next;

  JSON_RECORD(Min, Max, Next);
};

TEST(Record, CallsPostProcessOfNestedRecordsAfterReadingThem) {
  // Only the nested record is processed: its `Max` rises from 0 to 4, while the outermost one
  // keeps 0 despite a `Min` of 3.
  const auto range = Read<Range>(R"({"min":3,"next":{"min":4}})");
  EXPECT_EQ(range.Max, 0);
  EXPECT_EQ(range.Next->Max, 4);
}

TEST(Record, AcceptsScalarsOfOtherTypesIfTheirTextFits) {
  struct Case {
    const char* text;
    const char* written;
  };
  // The comma that ends each expected text keeps 5 from matching the start of 5.0 or 57. The
  // negative numbers are the lowest of 32 and 64 bits.
  for (const Case& c : {
           Case{R"({"quantity":" 5 "})", R"("quantity":5,)"},
           Case{R"({"quantity":5.0})", R"("quantity":5,)"},
           Case{R"({"quantity":-2147483648})", R"("quantity":-2147483648,)"},
           Case{R"({"cs":"-9223372036854775808"})", R"("cs":-9223372036854775808,)"},
           Case{R"({"itemUid":7})", R"("itemUid":"7",)"},
           Case{R"({"itemUid":true})", R"("itemUid":"True",)"},
           Case{R"({"itemUid":{"a":[1, 2.5]}})", R"("itemUid":"{\"a\":[1,2.5]}",)"},
       }) {
    EXPECT_NE(Rewrite<BuyArgs>(c.text).find(c.written), std::string::npos) << c.text;
  }
  EXPECT_TRUE(Read<Match>(R"({"IsBotMatch":" TRUE"})").IsBotMatch);
  EXPECT_EQ(Read<Match>(R"({"WaitTime":"12"})").WaitTime, 12);
  EXPECT_EQ(Read<Player>(R"({"joinDate":"90"})").JoinDate, DateTime(1970, 1, 1, 0, 1, 30));
  EXPECT_EQ(Read<Player>(R"({"timeZoneOffset":"5.75"})").TimeZoneOffset, 5.75);
}

TEST(Record, ReportsErrorsWithTheirPath) {
  struct Case {
    const char* text;
    const char* error;
  };
  // Paths start at the outermost record and count list items from 0. 2147483648 is one above the
  // 32-bit maximum, and 253402300800 is the first second of the year 10000.
  for (const Case& c : {
           Case{"", "Reached end of the json data unexpectedly."},
           Case{"[]", "An object is expected."},
           Case{R"({"slotTiers":[1,2.5]})", "An integer is expected. (in slotTiers[1])"},
           Case{R"({"slotTiers":[null]})", "An integer is expected. (in slotTiers[0])"},
           Case{R"({"slotTiers":[2147483648]})",
                "An integer of 32 bits is expected. (in slotTiers[0])"},
           Case{R"({"slotTiers":7})", "An array is expected. (in slotTiers)"},
           Case{R"({"titles":["a",7]})", "A text is expected. (in titles[1])"},
           Case{R"({"rooms":[["a"],null]})", "An array is expected. (in rooms[1])"},
           Case{R"({"matches":[null]})", "An object is expected. (in matches[0])"},
           Case{R"({"matches":[{"IsBotMatch":1}]})",
                "True or false is expected. (in matches[0].IsBotMatch)"},
           Case{R"({"counters":{"a":null}})", "An integer is expected. (in counters.a)"},
           Case{R"({"counters":{"a":1,"a":2}})", "The key is there already: a (in counters.a)"},
           Case{R"({"timeZoneOffset":"NaN"})", "A number is expected. (in timeZoneOffset)"},
           Case{R"({"joinDate":90.0})",
                "Don't know how to convert this object to a DateTime (in joinDate)"},
           Case{R"({"joinDate":253402300800})",
                "Unable to convert 253402300800 seconds to DateTime. (in joinDate)"},
           Case{R"({"name":"a","name":"b"})", "The key comes twice. (in name)"},
           Case{R"({"x":1,"x":2})", "The key comes twice: x"},
           Case{R"({"result":{"a":[1,]})", "Reached end of the json data unexpectedly."},
       }) {
    EXPECT_EQ(ErrorOf([&] { Read<Player>(c.text); }), c.error) << c.text;
  }
}

TEST(Record, RefusesATextThatIsCutOffAnywhere) {
  const std::string_view text = kPlayer;
  // Stops one short of the full length, since the whole text is valid.
  for (size_t size = 0; size < text.size(); size++) {
    const std::string cut(text.substr(0, size));
    EXPECT_THROW(Read<Player>(cut), JsonDeserializationException) << cut;
  }
}

TEST(Record, SurvivesDamagedTexts) {
  // The fixed seed, and `%` in place of a distribution, give the same texts on each run and with
  // each standard library.
  std::mt19937 random(1);
  // Mostly characters that mean something in JSON, then a control character and two bytes that
  // break UTF-8 when they stand alone.
  constexpr std::string_view kPieces = "{}[]:,\"/tfn0123456789+-.eE \x01\xC3\xFF";
  int accepted = 0;
  for (int i = 0; i < 20'000; i++) {
    std::string text = kPlayer;
    for (uint32_t changes = random() % 4 + 1; changes > 0; changes--) {
      // Can't divide by zero: four changes erase at most 32 characters, far fewer than `kPlayer`
      // has.
      const size_t place = random() % text.size();
      const char piece = kPieces[random() % kPieces.size()];
      switch (random() % 3) {
        case 0:
          text[place] = piece;
          break;
        case 1:
          text.insert(place, 1, piece);
          break;
        default:
          text.erase(place, random() % 8 + 1);
      }
    }
    std::string written;
    try {
      written = Rewrite<Player>(text);
    } catch (const JsonDeserializationException&) {
      continue;
    }
    accepted++;
    // Compares with the first rewriting, not with the damaged text, whose spaces or quoted numbers
    // may legitimately be written differently.
    EXPECT_EQ(Rewrite<Player>(written), written) << text;
  }
  // Without this, the loop would also pass if every text were refused.
  EXPECT_GT(accepted, 1000);
}

}  // namespace
}  // namespace Corvane::Tarvo
