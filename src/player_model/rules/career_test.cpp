/*
 * Plays simulated careers on test accounts and checks that the rules hold up. The first test uses
 * regular content and looks at the outcomes; the others replace content cells, game constants or
 * saved numbers with bad values. Those share one helper, which prepares a rich account, lets a
 * callback spoil it and then plays two days on it. The values to spoil come from the schema, the
 * list of constants and the JSON of a played account, not from lists of columns or fields kept by
 * hand.
 */
#include "testing/career.h"

#include <gtest/gtest.h>

#include <functional>
#include <limits>
#include <map>
#include <set>

#include "backend/json/generic_serializer.h"
#include "content/schema/game_schema.h"
#include "content/schema/sheet_id.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/cheats.h"
#include "testing/sample_files.h"
#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

TEST(Career, KeepsTheAccountValidWhateverPlayersTry) {
  std::map<std::string_view, int> done;
  std::set<std::string> accounts;
  // Seed 1 runs twice on purpose. Five careers must give four distinct accounts: five would mean
  // that equal seeds diverged, three that different seeds coincided.
  for (const uint32_t seed : {1U, 2U, 3U, 4U, 1U}) {
    TestAccount account;
    Career career(account, seed);
    career.PlayDays(100);
    // Adding zero still creates the entry, so a move that never succeeds shows up in the final
    // check. Success in one of the careers is enough. The keys are views that are read after the
    // career is gone, so the names must outlive it.
    for (const auto& [move, outcomes] : career.GetOutcomes()) done[move] += outcomes.Done;
    accounts.insert(account.GetJson());
  }
  // Equal seeds end in equal accounts, different ones in different accounts.
  EXPECT_EQ(accounts.size(), 4U);
  for (const auto& [move, count] : done) EXPECT_GT(count, 0) << move;
}

using Cell = Pellix::SheetSource::Cell;

/// The largest number that a cell can hold outside a list.
constexpr int32_t kHuge = std::numeric_limits<int32_t>::max() - 1;

/// Whether the rules survive two days of a rich player after `spoil` changed account or content.
testing::AssertionResult Endures(const std::function<void(TestAccount&)>& spoil) {
  // Each call starts from a fresh account, so mistakes never pile up from one call to the next.
  TestAccount account;
  Career career(account, 1);
  PlayerCheatsUtils::GrantLotsOfEverything(*account.Player);
  PlayerCheatsUtils::SetInventoryItem(*account.Player, "item_cur_energy", "", 5);
  PlayerCheatsUtils::SetPlayerPower(*account.Player, 1000);
  PlayerCheatsUtils::GrantArenaWins(*account.Player, 40);
  account.Context.EventManager.Flush();
  spoil(account);
  career.DistrustContent();
  // Only a `CareerFault` becomes a failed assertion, after which the caller goes on to its next
  // slip. Another exception leaves this function and ends the whole test.
  try {
    career.PlayDays(2);
  } catch (const CareerFault& fault) {
    return testing::AssertionFailure() << fault.what();
  }
  return testing::AssertionSuccess();
}

/// Plausible mistakes in a cell; none for an empty one.
std::vector<Cell> GetSlips(const Pellix::Row& row, Pellix::Column column,
                           const Pellix::ColumnType& type) {
  using Numbers = std::vector<int32_t>;
  using Texts = std::vector<std::string>;
  using Value = Pellix::ColumnType::Value;
  if (type.Means == Pellix::ColumnType::Meaning::TextId) return {};
  if (type.Holds == Value::Int && type.IsList) {
    const size_t size = row.GetIntArray(column).size();
    // One element too many, then negative and huge numbers at the right length. A cell with 2 and
    // 3 becomes 1, 1, 1, then -5, -5, then twice `kHuge`.
    if (size > 0) return {Numbers(size + 1, 1), Numbers(size, -5), Numbers(size, kHuge)};
  } else if (type.Holds == Value::String && type.IsList) {
    const size_t size = row.GetStringArray(column).size();
    if (size > 0) return {Texts(size + 1, "item_cur_soft"), Texts(size, "missing")};
  } else if (type.Holds == Value::Int) {
    // Zero counts as an empty cell here and gets no slip.
    if (row.GetInt(column) != 0) return {-5, kHuge};
  } else if (type.Holds == Value::String) {
    if (row.GetString(column)) return {std::string("missing")};
  }
  return {};
}

TEST(Career, ContinuesDespiteMistakesInAnyContentColumn) {
  Pellix::ContentDatabase sample(GetGameSchema());
  ApplySamplePatches(sample);
  using enum SheetId;
  for (const SheetId sheet : {AccountLevel,
                              CharacterLevelTable,
                              CharacterRankTable,
                              CharacterUpgradeSlot,
                              CharacterUpgrades,
                              Characters,
                              EventMilestone,
                              EventRewards,
                              Events,
                              InventoryItems,
                              ItemContainers,
                              LootListGroups,
                              LootLists,
                              OperationsDaily,
                              OperationsPersistent,
                              Rewards,
                              StoreBundles,
                              Stores,
                              StoryMissions,
                              UpgradeSlotsTierTable}) {
    const Pellix::SheetSpec& spec = GetGameSchema()[static_cast<size_t>(sheet)];
    for (int32_t position = 1; position < std::ssize(spec.Columns); position++) {
      const Pellix::Column column{sheet, position};
      // Each kind of mistake is tried in all rows at once.
      std::map<size_t, std::map<std::string_view, Cell>> slips;
      for (const Pellix::Row& row : sample.GetRows(sheet)) {
        // Restarts for each row, so that one number stands for the same mistake in the whole
        // column: for a list of integers, 0 lengthens, 1 makes negative and 2 makes huge. Rows
        // with an empty cell add nothing, and a column of empty cells is not played at all.
        size_t kind = 0;
        for (const Cell& slip : GetSlips(row, column, spec.Columns[position].Type)) {
          slips[kind++][row.GetUid()] = slip;
        }
      }
      for (const auto& kind : slips) {
        EXPECT_TRUE(Endures([&](TestAccount& account) {
          for (const auto& [uid, slip] : kind.second) account.SetCell(uid, column, slip);
        })) << spec.Name
            << "." << spec.Columns[position].Name << ", slip " << kind.first;
      }
    }
  }
}

TEST(Career, ContinuesDespiteMistakesInAnyGameConstant) {
  for (const auto& constant : GameConstants::GetAllRules()) {
    const std::string_view key = std::visit([](const auto& typed) { return typed.Key; }, constant);
    const bool is_number = std::holds_alternative<Constant<int32_t>>(constant);
    for (const char* slip : {"x:y", "-2147483648", "2147483647"}) {
      EXPECT_TRUE(Endures([&](TestAccount& account) { account.SetConstant(key, slip); }))
          << key << " = " << slip;
      // The limits of `int32_t` only make sense for numbers; other constants are tried with the
      // first slip alone.
      if (!is_number) break;
    }
  }
}

/// For each key, the positions of its numbers and lists of numbers, last one first.
std::map<std::string, std::vector<size_t>> FindNumbers(const std::string& json) {
  std::map<std::string, std::vector<size_t>> places;
  // Searching backwards gives the order that the replacement of numbers relies on.
  for (size_t end = json.rfind("\":"); end != json.npos; end = json.rfind("\":", end - 1)) {
    const size_t key = json.rfind('"', end - 1) + 1;
    // Skips the quote and the colon, and the bracket of a list. In `{"a":5}` the closing quote is
    // at 3 and the value at 5. For a list, only the place of its first number is kept.
    const size_t value = end + (json[end + 2] == '[' ? 3 : 2);
    if (json.find_first_of("-0123456789", value) != value) continue;
    places[json.substr(key, end - key)].push_back(value);
  }
  return places;
}

// With the sanitizers, this also finds integer overflows.
TEST(Career, SurvivesAccountsWithNumbersAtTheirLimits) {
  std::string played;
  {
    TestAccount account;
    Career(account, 2).PlayDays(3);
    played = account.GetJson();
  }
  const auto numbers = FindNumbers(played);
  // Without this, a search that finds nothing would let the test pass without trying anything.
  ASSERT_TRUE(numbers.contains("quantity"));
  for (const auto& [key, places] : numbers) {
    // Times are tried at the limits of 64 bits, other numbers at those of 32. The shortened suffix
    // matches both spellings of the T.
    const bool is_time = key.ends_with("Time") || key.ends_with("imestamp");
    for (const char* limit : {is_time ? "9223372036854775807" : "2147483647",
                              is_time ? "-9223372036854775808" : "-2147483648"}) {
      if (key == "quantity" && limit[0] == '-') continue;  // Never valid in an inventory.
      std::string text = played;
      for (const size_t place : places) {
        // A limit is often longer than the number it replaces and shifts the text behind it. As
        // places run from last to first, those still to come stay correct.
        text.replace(place, text.find_first_of(",]}", place) - place, limit);
      }
      SCOPED_TRACE(key + " = " + limit);
      // Replaces the whole player model, so the riches granted by `Endures` are gone and the
      // played account is what gets tested.
      EXPECT_TRUE(Endures([&](TestAccount& account) {
        *account.Player = Corvane::Tarvo::GenericDeserializer::Deserialize<PlayerModel>(text);
      }));
    }
  }
}

}  // namespace
}  // namespace Vantor::TarvoShared
