/*
 * Builds a four-bar song from a small table and measures peaks in its stereo samples, to check
 * that notes begun near the end ring on at the beginning without a jump between the two.
 */
#include "art/song_builder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace Vantor {
namespace {

TEST(SongBuilder, MakesSongsThatLoopWithoutASeam) {
  Problems problems;
  // Both notes begin on the last of four steps, at 1.5 + 3 * 0.125 = 1.875 s. The chimes last
  // 0.125 s and ring for 1 s more, so they wrap around and fade out near 1 s.
  const std::vector<SourceTable> tables = ReadTables(
      "[Songs] | Bars | BarLength\n"
      "round   | 4    | 0.5\n"
      "\n"
      "[Scores: entries] | Instrument | 1 3 | 2 | 4\n"
      "round             | Bass       | -   | % | - - - A2\n"
      "                  | Chimes     | -   | - | - - - A4\n",
      "a.table", problems);
  SongBuilder songs;
  songs.AddSong(ArtRow::GetAll(tables[0], &problems).front());
  for (const ArtRow& line : ArtRow::GetAll(tables[1], &problems)) songs.AddLine(line);
  const Pellix::AudioClip clip = songs.Build().at("round");
  EXPECT_EQ(problems.GetTexts(), std::vector<std::string>());
  EXPECT_EQ(clip.GetLength(), 2) << "as long as its bars, whatever is in them";

  const std::vector<int16_t> heard = clip.GetStereo();
  const auto get_peak = [&](float second, size_t ear = 0) {
    // Rounding comes before doubling, so that the index stays on the chosen ear.
    size_t place = std::lround(second * static_cast<float>(clip.SamplesPerSecond)) * 2 + ear;
    int peak = 0;
    for (const size_t end = place + 1000; place < end; place += 2) {
      peak = std::max(peak, std::abs(heard[place]));
    }
    return peak;
  };
  EXPECT_GT(get_peak(1.9F), 5000);
  EXPECT_GT(get_peak(0), 2000) << "the last note rings on in the first bar";
  EXPECT_LT(get_peak(1), 200);
  EXPECT_LT(std::abs(heard[0] - heard.end()[-2]), 1500);
  EXPECT_GT(get_peak(0, 0), get_peak(0, 1) * 1.1) << "the chimes stand at the left";
}

}  // namespace
}  // namespace Vantor
