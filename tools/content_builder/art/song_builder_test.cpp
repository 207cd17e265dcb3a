#include "art/song_builder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace Vantor {
namespace {

TEST(SongBuilder, PlaysRoundAndRoundWithoutASeam) {
  Problems problems;
  const std::vector<SourceTable> tables = ReadTables(
      "[Songs] | Bars | BarLength\n"
      "round   | 4    | 0.5\n"
      "\n"
      "[Scores: entries] | Instrument | 1 3 | 2 | 4\n"
      "round             | Bass       | -   | % | - - - A2\n",
      "a.table", problems);
  SongBuilder songs;
  songs.AddSong(ArtRow::GetAll(tables[0], &problems).front());
  songs.AddLine(ArtRow::GetAll(tables[1], &problems).front());
  const Pellix::AudioClip clip = songs.Build().at("round");
  EXPECT_EQ(problems.GetTexts(), std::vector<std::string>());
  EXPECT_EQ(clip.GetLength(), 2) << "as long as its bars, whatever is in them";

  const auto get_peak = [&](float second) {
    const auto begin = clip.Samples.begin() + std::lround(second * clip.SamplesPerSecond);
    const auto [lowest, highest] = std::minmax_element(begin, begin + 500);
    return (*highest - *lowest) / 2;
  };
  EXPECT_GT(get_peak(1.9F), 5000);
  EXPECT_GT(get_peak(0), 2000) << "the last note rings on in the first bar";
  EXPECT_LT(get_peak(1), 200);
  EXPECT_LT(std::abs(clip.Samples.front() - clip.Samples.back()), 1500);
}

}  // namespace
}  // namespace Vantor
