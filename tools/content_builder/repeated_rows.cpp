#include "repeated_rows.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <utility>

#include "platform/system/exception.h"
#include "shared_support/dates.h"

namespace Vantor {

namespace {

using Pellix::DateTime;

constexpr int kFirstYear = 2025;
constexpr int kLastYear = 2045;

std::optional<DateTime> ReadDate(std::string_view cell) {
  // Most cells are not dates, and an exception is slow.
  if (cell.size() != std::string_view("0000-00-00T00:00:00.000").size() || cell[10] != 'T') {
    return std::nullopt;
  }
  try {
    return Portway::SharedUtils::ParseDate(cell);
  } catch (const Pellix::Exception&) {
    return std::nullopt;
  }
}

struct Repetition {
  DateTime Start;
  int Days = 0;
};

/// If the cell is a date with a period, such as " every 28 days", removes the period, and returns
/// both. Otherwise the result is empty.
std::optional<Repetition> TakeRepetition(std::string& cell) {
  constexpr std::string_view kEvery = " every ";
  constexpr std::string_view kDays = " days";
  const size_t every = cell.find(kEvery);
  if (every == std::string::npos || !cell.ends_with(kDays)) return std::nullopt;
  const std::optional<DateTime> start = ReadDate(std::string_view(cell).substr(0, every));
  const char* number = cell.data() + every + kEvery.size();
  const char* number_end = cell.data() + cell.size() - kDays.size();
  int days = 0;
  const auto read = std::from_chars(number, number_end, days);
  if (!start || read.ptr != number_end || days < 1) return std::nullopt;
  cell.resize(every);
  return Repetition{*start, days};
}

/// The days from the date in the source to each repetition; negative for earlier repetitions.
std::vector<int> ListMoves(const Repetition& repetition) {
  std::vector<int> moves;
  const auto add = [&](int step) {
    for (int move = step;; move += step) {
      const int year = repetition.Start.AddDays(move).GetYear();
      if (year < kFirstYear || year > kLastYear) return;
      moves.push_back(move);
    }
  };
  add(-repetition.Days);
  add(repetition.Days);
  return moves;
}

class Repeater {
 public:
  explicit Repeater(Problems& problems) : problems_(problems) {}

  /// Finds the repetitions. Writes the uid into each line, so that lines can be inserted between a
  /// row's lines.
  void Read(SourceTable& table) {
    VisitLines(table, [&](SourceTable::Row& line, const Key& key) {
      for (size_t i = 1; i < line.Cells.size(); i++) {
        const std::optional<Repetition> found = TakeRepetition(line.Cells[i]);
        if (!found) continue;
        const auto [known, is_new] = repetitions_.emplace(key, *found);
        if (!is_new && known->second.Days != found->Days) {
          problems_.Add(line.Place, "it comes again at two intervals");
        }
        if (table.HasEntries) continue;
        for (const int move : ListMoves(*found)) {
          names_.emplace(std::pair(line.Cells[0], move),
                         line.Cells[0] + "_" + found->Start.AddDays(move).Format("yyyyMMdd"));
        }
      }
    });
  }

  void Repeat(SourceTable& table) {
    std::vector<SourceTable::Row> lines;
    VisitLines(table, [&](const SourceTable::Row& line, const Key& key) {
      lines.push_back(line);
      // A row is repeated with all its lists, and a LootListGroup with its loot lists.
      const std::string& uid = line.Cells[0];
      for (const Key& subject : {Key(table.Sheet, uid, kWholeRow), key,
                                 Key("LootListGroups", uid.substr(0, uid.find('-')), kWholeRow)}) {
        const auto found = repetitions_.find(subject);
        if (found == repetitions_.end()) continue;
        for (const int move : ListMoves(found->second)) lines.push_back(Move(line, move));
        return;
      }
    });
    table.Rows = std::move(lines);
  }

 private:
  /// Sheet, row, and index in the row's lists.
  using Key = std::tuple<std::string, std::string, int>;
  static constexpr int kWholeRow = -1;

  void VisitLines(SourceTable& table, auto visit) {
    std::string uid;
    int entry = 0;
    for (SourceTable::Row& line : table.Rows) {
      const bool is_next = !table.HasEntries || !line.Cells[0].empty();
      if (is_next && line.Cells[0] != uid) entry = 0;
      if (is_next) uid = line.Cells[0];
      line.Cells[0] = uid;
      visit(line, Key(table.Sheet, uid, table.HasEntries ? entry++ : kWholeRow));
    }
  }

  SourceTable::Row Move(SourceTable::Row line, int days) const {
    for (std::string& cell : line.Cells) {
      const size_t name_end = std::min(cell.find('-'), cell.size());
      const auto name = names_.find({cell.substr(0, name_end), days});
      if (name != names_.end()) {
        cell.replace(0, name_end, name->second);
      } else if (const std::optional<DateTime> date = ReadDate(cell)) {
        cell = date->AddDays(days).Format("yyyy-MM-ddTHH:mm:ss.fff");
      }
    }
    return line;
  }

  Problems& problems_;
  std::map<Key, Repetition> repetitions_;
  /// The names of the added rows, by the original row's name and the days added to its dates.
  std::map<std::pair<std::string, int>, std::string> names_;
};

}  // namespace

void RepeatRows(std::vector<SourceTable>& tables, Problems& problems) {
  Repeater repeater(problems);
  for (SourceTable& table : tables) repeater.Read(table);
  for (SourceTable& table : tables) repeater.Repeat(table);
}

}  // namespace Vantor
