/*
 * Cuts a message at spaces, reduces a word to lower-case letters between two `WORD_END` marks, and
 * searches it for the entries of a trie that the constructor fills and builds. `Filter` and
 * `FindsIn` share `IsListed`, so they agree on what is masked.
 */
#include "player_model/rules/swear_filter.h"

#include <algorithm>
#include <utility>

#include "platform/text/text.h"

namespace Vantor {

using Pellix::Text;

/// Calls `visit` with each word, which may be empty, until it returns true. Returns whether it did.
static bool VisitWords(std::string_view message, auto&& visit) {
  while (true) {
    const size_t end = message.find(' ');
    if (visit(message.substr(0, end))) return true;
    if (end == std::string_view::npos) return false;
    message.remove_prefix(end + 1);
  }
}

SwearFilter::SwearFilter(const std::vector<std::string>& words, std::string word_replacement,
                         char symbol_replacement)
    : word_replacement_(std::move(word_replacement)), symbol_replacement_(symbol_replacement) {
  trie_.Add(words);
  trie_.Build();
}

bool SwearFilter::IsListed(std::string_view word) const {
  constexpr std::string_view kPunctuation = ".,!\"@#$%^&*?<>/";
  // The marks let entries match whole words or beginnings: "passes" becomes "_passes_", which
  // lacks "_ass_", while "_slyly_" still contains "_sly".
  std::string letters(1, WORD_END);
  std::ranges::remove_copy_if(word, std::back_inserter(letters),
                              [&](char c) { return kPunctuation.find(c) != kPunctuation.npos; });
  return trie_.IsAnyIn(Text::ToLower(letters + WORD_END));
}

bool SwearFilter::FindsIn(std::string_view message) const {
  return VisitWords(message, [&](std::string_view word) { return IsListed(word); });
}

std::string SwearFilter::Filter(std::string_view message) const {
  std::string result;
  VisitWords(message, [&](std::string_view word) {
    if (IsListed(word)) {
      // The replacement must bring its own space, since the last character is cut at the end:
      // "this is bad" gives "this is **** " and then "this is ****".
      result += word_replacement_;
      return false;
    }
    while (!word.empty()) {
      const char32_t symbol = Text::TakeCharacter(word);
      Text::AppendUtf8(result, illegal_symbols_.Has(symbol) ? symbol_replacement_ : symbol);
    }
    result += ' ';
    return false;
  });
  // Each word has added a space, also the last one.
  if (!result.empty()) result.pop_back();
  return result;
}

}  // namespace Vantor
