#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/collections/trie.h"
#include "player_model/rules/name_rules.h"

namespace Vantor {

/// Masks listed words in players' texts, and finds them in names. The list must be in lower case,
/// without punctuation except for `WORD_END`.
class SwearFilter {
 public:
  /// Marks the beginning or end of a word in the list, since many ordinary words contain an insult.
  static constexpr char WORD_END = '_';

  /// `word_replacement` replaces a whole word and the space behind it, `symbol_replacement` an
  /// invisible character.
  SwearFilter(const std::vector<std::string>& words, std::string word_replacement,
              char symbol_replacement);

  /// Masks each word that contains a listed word, even with dots or the like between the letters.
  std::string Filter(std::string_view message) const;
  /// Whether `Filter` would mask a word.
  bool FindsIn(std::string_view message) const;

 private:
  bool IsListed(std::string_view word) const;

  Pellix::Trie<> trie_;
  const std::string word_replacement_;
  const char symbol_replacement_;
  const TarvoShared::MetadataUtils::IllegalSymbols illegal_symbols_;
};

}  // namespace Vantor
