/*
 * Measures loading content, reading one cell and building the sample content. GetFile makes a
 * single large sheet that the copy, the load and the cell read share, so their figures refer to
 * the same bytes. Loading is both limited in time and set against a plain copy, which shows how
 * much work comes on top of moving the bytes.
 */
#include <string>

#include "compare.h"
#include "content/content_database.h"
#include "content/schema/economy_sheets.h"
#include "content/schema/game_schema.h"
#include "content/sheet_writer.h"
#include "content_builder.h"
#include "testing/project_folders.h"
#include "testing/test_application.h"

namespace Pellix {
namespace {

using Columns = Vantor::StoreBundlesColumnId;
using Value = ColumnType::Value;

/// 4 MB of rows that mix texts, numbers and lists as content does.
const Bytes& GetFile() {
  // Built by the first call and kept until the program ends, so callers may hold the reference.
  // Whoever calls first pays for the building, which therefore has to happen outside a timed loop.
  static const Bytes kFile = [] {
    SheetSource sheet{.Name = "StoreBundles",
                      .Columns = {{"Uid"},
                                  {"SmallAsset"},
                                  {"Description"},
                                  {"DiscountPercent", Value::Int},
                                  {"OfferDurationSeconds", Value::Int},
                                  {"PurchaseLimit", Value::Int},
                                  {"Items", Value::String, true}},
                      .Rows = {}};
    for (int i = 0; i < 28'000; i++) {
      const std::string number = std::to_string(i);
      // The values follow the order of Columns above. Row 5000 gets the Uid "bundle_offer_5000", a
      // discount of 5000 % 100 = 0 and a duration of 5000 % 7 = 2; its purchase limit is left
      // empty.
      sheet.Rows.push_back({"bundle_offer_" + number,
                            "card_bundle_offer_" + number + "_large",
                            "A description of the offer that players read, number " + number,
                            i % 100,
                            i % 7,
                            {},
                            std::vector<std::string>{"currency_soft", "shard_" + number}});
    }
    return WriteSheetFile(std::vector{std::move(sheet)});
  }();
  return kFile;
}

void Load(ContentDatabase& content) {
  // Without the exception, a refused file would be timed as a very fast load.
  if (!content.ApplyPatch(GetFile())) throw Exception("The file was refused");
}

void CopyFile(benchmark::State& state) {
  GetFile();  // Creates the file before the clock runs.
  for ([[maybe_unused]] const auto _ : state) {
    Bytes copy = GetFile();
    // Makes the copy count as used; otherwise the compiler could leave it out.
    benchmark::DoNotOptimize(copy.data());
  }
}

/// Loads a database from the file. This includes copying the file, which the database keeps.
void LoadDatabase(benchmark::State& state) {
  // Asking for the size also creates the file before the clock runs.
  state.SetLabel(std::to_string(GetFile().size()) + " bytes");
  for ([[maybe_unused]] const auto _ : state) {
    // A new database for each run, so its construction and destruction are part of the time.
    ContentDatabase content(Vantor::GetGameSchema());
    Load(content);
  }
}

void ReadCell(benchmark::State& state) {
  ContentDatabase content(Vantor::GetGameSchema());
  Load(content);
  // Looked up once before the loop, so that finding the sheet and the row isn't measured. The
  // reference belongs to `content`, which has to outlive it.
  const Row& row = content.GetRow(Vantor::SheetId::StoreBundles, "bundle_offer_5000");
  for ([[maybe_unused]] const auto _ : state) {
    benchmark::DoNotOptimize(row.GetInt(Columns::DiscountPercent));
  }
}

void ReadArray(benchmark::State& state) {
  const std::vector<int32_t> values(100'000, 1);
  size_t i = 5000;
  for ([[maybe_unused]] const auto _ : state) {
    // The compiler must assume that the index has changed, so it can't settle the bounds check of
    // at() once for all runs.
    benchmark::DoNotOptimize(i);
    benchmark::DoNotOptimize(values.at(i));
  }
}

/// Builds into an empty folder, so that every file is written.
void BuildSampleContent(benchmark::State& state) {
  const TestApplication application({.ShippedFolder = GetSampleContent()});  // For the fonts.
  for ([[maybe_unused]] const auto _ : state) {
    // Created inside the loop: a folder kept between runs would already hold the files of the run
    // before.
    const TemporaryFolder output;
    Vantor::Problems problems;
    Vantor::BuildContent(Pellix::GetSourceFolder() + "/content", output.GetPath(), problems);
    if (!problems.IsEmpty()) state.SkipWithError(problems.GetTexts()[0].c_str());
  }
}

}  // namespace

void RegisterContentBenchmarks() {
  Limit("load 4 MB of content", 12'000, LoadDatabase);
  Compare("load 4 MB of content", LoadDatabase, "copy the file", CopyFile);
  Compare("read a cell of a row", ReadCell, "read a checked array", ReadArray);
  Limit("build the sample content", 2'000'000, BuildSampleContent);
}

}  // namespace Pellix
