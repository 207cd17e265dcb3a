/*
 * Splits the cells of layouts into pieces, words and terms, while commas and blanks inside quotes
 * or parentheses stay untouched.
 */
#include "ui/term.h"

#include "platform/text/text.h"

namespace Vantor {

// "only(a, b), size" gives "only(a, b)" and "size". The text after the last separator is added
// too, so "a," gives "a" and an empty piece.
std::vector<std::string> SplitOutside(std::string_view text, std::string_view separator) {
  std::vector<std::string> pieces;
  if (Pellix::Text::Trim(text).empty()) return pieces;
  size_t start = 0;
  int depth = 0;
  bool is_quoted = false;
  for (size_t i = 0; i < text.size(); i++) {
    is_quoted = is_quoted != (text[i] == '"');
    if (is_quoted) continue;
    depth += text[i] == '(' ? 1 : text[i] == ')' ? -1 : 0;
    // The test against start keeps a separator of several characters from being matched again
    // within itself.
    if (depth > 0 || i < start || !text.substr(i).starts_with(separator)) continue;
    pieces.emplace_back(Pellix::Text::Trim(text.substr(start, i - start)));
    start = i + separator.size();
  }
  pieces.emplace_back(Pellix::Text::Trim(text.substr(start)));
  return pieces;
}

std::vector<std::string> SplitWords(std::string_view text) {
  std::vector<std::string> words = SplitOutside(text, " ");
  // Several blanks in a row leave empty pieces.
  std::erase(words, "");
  return words;
}

std::vector<Term> Term::ReadAll(std::string_view text) {
  std::vector<Term> terms;
  for (const std::string& piece : SplitOutside(text, ",")) {
    if (piece.empty()) continue;
    const size_t name_end =
        piece[0] == '"' ? piece.size() : std::min(piece.find_first_of("( "), piece.size());
    Term& term = terms.emplace_back(Term{piece.substr(0, name_end)});
    std::string_view rest = std::string_view(piece).substr(name_end);
    // Takes the last ")", so "f(a(b), c) d" has the arguments "a(b)" and "c" and the rest "d".
    if (const size_t close = rest.rfind(')'); rest.starts_with('(') && close != std::string::npos) {
      term.Arguments = SplitOutside(rest.substr(1, close - 1), ",");
      rest.remove_prefix(close + 1);
    }
    term.Rest = Pellix::Text::Trim(rest);
  }
  return terms;
}

}  // namespace Vantor
