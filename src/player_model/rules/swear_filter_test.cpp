/*
 * Checks the trie alone, then the filter with a small list whose results can be worked out by
 * hand, and at last the filter with the real English and German lists. That last test guards both
 * sides of a change to the lists: known insults must be found, while ordinary words and the game's
 * own strings must pass.
 */
#include "player_model/rules/swear_filter.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <iterator>

#include "core/utils/string_utils.h"
#include "platform/system/files.h"
#include "platform/text/format.h"
#include "testing/project_folders.h"
#include "testing/test_account.h"

namespace Vantor {
namespace {

// Matches come in the order of their ends, and the longer one first at the same end: in "ushers",
// "she" and "he" both end at the fifth... letter "e", "hers" at the last one. The empty pattern
// yields no match. Case counts, which is why the filter converts words to lower case.
TEST(Trie, FindsOverlappingPatterns) {
  Pellix::Trie<> trie;
  trie.Add({"he", "she", "his", "hers", ""});
  trie.Build();
  const auto find = [&](std::string_view text) {
    std::vector<std::string> found;
    trie.Find(text, [&](const std::string& word) {
      found.push_back(word);
      // False continues the search; true would stop at the first match.
      return false;
    });
    return found;
  };
  EXPECT_EQ(find("ushers"), (std::vector<std::string>{"she", "he", "hers"}));
  EXPECT_EQ(find("SHE"), std::vector<std::string>());
}

TEST(SwearFilter, MasksSwearWordsAndHiddenCharacters) {
  TarvoShared::TestAccount account;
  account.SetConstant("ACCOUNT_NAME_HIDDEN_ILLEGAL_CHARACTERS", "200B, 2060-206F");
  const SwearFilter filter({"bad", "böse", "悪い", "_ass_", "_sly"}, "**** ", '*');
  for (const auto& [text, expected] : {
           // "b.a.d" is masked because dots are dropped, but "b-a-d" stays because the hyphen
           // isn't among the dropped characters. "asslyn" contains neither "_ass_" nor "_sly" once
           // it is marked as "_asslyn_".
           std::pair("this is bad", "this is ****"),
           {"BAD!", "****"},
           {"badge b.a.d good", "**** **** good"},
           {"b-a-d", "b-a-d"},
           {"two  spaces", "two  spaces"},
           {"BÖSE 悪い人 良い", "**** **** 良い"},
           {"ass. passes sly slyly asslyn", "**** passes **** **** asslyn"},
           {"zero\u200Bwidth \U0001F98A", "zero*width \U0001F98A"},
           {"", ""},
       }) {
    EXPECT_EQ(filter.Filter(text), expected) << text;
    EXPECT_EQ(filter.FindsIn(text), filter.Filter(text).find("****") != std::string::npos);
  }
}

TEST(SwearFilter, FindsInsultsButNoOrdinaryWordsNamesOrTextsOfTheGame) {
  const TarvoShared::TestAccount account;
  std::vector<std::string> words;
  for (const char* language : {"en", "de"}) {
    const Pellix::Bytes list = Pellix::Files::ReadAll(Pellix::Format(
        "{0}/resources/censoredWords/bad-words-{1}", Pellix::GetSampleContent(), language));
    std::ranges::copy(Pellix::StringUtils::StringToList(Pellix::AsText(list), "\n"),
                      std::back_inserter(words));
  }
  const SwearFilter filter(words, "", '*');
  // The filter keeps underscores, so those within "xX_Twat_Xx" count as word ends.
  for (const char* insult : {"Motherfucker", "ASSHOLE!", "Hurensohn", "xX_Twat_Xx"}) {
    EXPECT_TRUE(filter.FindsIn(insult)) << insult;
  }
  constexpr std::string_view kOrdinary =
      "Scunthorpe Matsushita saltwater snigger niggardly therapist shiitake shitake Dickens Cassie "
      "assassin Hancock Essex Arsenal trafficker fickle Nazim MongoDB flame-retardant Wankel "
      "schwanken Schlamperei Schurke Marsch Warschau Barsch Uhren Minuten Seeigel prickelnd "
      "Krüppelwalmdach Pfiff Fotograf Wick Tallow Barnaby Nettle Crumb Gander KettleWatch OldSalts "
      "GooseGuard Lamplighters";
  // With an empty replacement a listed word vanishes from the result, so a failure shows which
  // word was hit.
  EXPECT_EQ(filter.Filter(kOrdinary), kOrdinary);
  for (const auto& file : std::filesystem::recursive_directory_iterator(Pellix::GetSourceFolder() +
                                                                        "/content/strings")) {
    // The iterator also returns folders, which have no text to read.
    if (!file.is_regular_file()) continue;
    const Pellix::Bytes texts = Pellix::Files::ReadAll(file.path().string());
    for (const std::string& line : Pellix::StringUtils::StringToList(Pellix::AsText(texts), "\n")) {
      EXPECT_FALSE(filter.FindsIn(line)) << line;
    }
  }
}

}  // namespace
}  // namespace Vantor
