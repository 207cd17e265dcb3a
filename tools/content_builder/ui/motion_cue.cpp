/*
 * Turns the text of a motion's "When" cell into typed conditions: ReadAll splits it at the commas,
 * and ReadCue tells the forms apart by their number of words.
 */
#include "ui/motion_cue.h"

#include "platform/math/numbers.h"
#include "ui/term.h"

namespace Vantor {

using Pellix::Comparison;
using Pellix::ParameterType;

// An empty piece, as in "Show,,Hide", has no words and gives nothing here, so ReadAll reports it
// like any other bad condition.
static std::optional<MotionCue> ReadCue(const std::vector<std::string>& words) {
  if (words.size() == 1) return MotionCue{words[0]};
  if (words.size() == 2 && words[0] == "if") return MotionCue{words[1], ParameterType::Bool};
  if (words.size() != 3) return {};
  if (words[0] == "if" && words[1] == "not") {
    return MotionCue{words[2], ParameterType::Bool, Comparison::Is, 0};
  }
  int32_t value = 0;
  if (Pellix::Numbers::ParseInt32(words[2], value) != Pellix::Numbers::ParseResult::Ok) return {};
  for (const auto& [text, sign] :
       {std::pair("=", Comparison::Is), {">", Comparison::IsAbove}, {"<", Comparison::IsBelow}}) {
    if (words[1] == text) {
      return MotionCue{words[0], ParameterType::Integer, sign, static_cast<float>(value)};
    }
  }
  return {};
}

std::vector<MotionCue> MotionCue::ReadAll(const LayoutMotion& motion) {
  std::vector<MotionCue> cues;
  for (const std::string& text : SplitOutside(motion.When, ",")) {
    if (const std::optional<MotionCue> cue = ReadCue(SplitWords(text))) {
      cues.push_back(*cue);
    } else {
      motion.Source->Report("\"" + text + "\" is no condition");
    }
  }
  return cues;
}

float MotionCue::GetExample() const {
  // One step past the limit is enough for whole numbers: "stars > 0" gives 1, "stars < 3" gives 2,
  // and "size = 2" gives 2 itself.
  return Sign == Comparison::IsAbove ? Value + 1 : Sign == Comparison::IsBelow ? Value - 1 : Value;
}

}  // namespace Vantor
