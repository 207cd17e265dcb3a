#include "player_model/rules/swear_filter.h"

#include <gtest/gtest.h>

#include "testing/test_account.h"

namespace Vantor {
namespace {

TEST(Trie, FindsAllPatternsAlsoWithinEachOther) {
  Pellix::Trie<> trie;
  trie.Add({"he", "she", "his", "hers", ""});
  trie.Build();
  const auto find = [&](std::string_view text) {
    std::vector<std::string> found;
    trie.Find(text, [&](const std::string& word) {
      found.push_back(word);
      return false;
    });
    return found;
  };
  EXPECT_EQ(find("ushers"), (std::vector<std::string>{"she", "he", "hers"}));
  EXPECT_EQ(find("SHE"), std::vector<std::string>());
}

TEST(SwearFilter, MasksWordsAndHiddenCharacters) {
  TarvoShared::TestAccount account;
  account.SetConstant("ACCOUNT_NAME_HIDDEN_ILLEGAL_CHARACTERS", "200B, 2060-206F");
  const SwearFilter filter({"bad", "böse", "悪い"}, "**** ", '*');
  for (const auto& [text, expected] : {
           std::pair("this is bad", "this is ****"),
           {"BAD!", "****"},
           {"badge b.a.d good", "**** **** good"},
           {"b-a-d", "b-a-d"},
           {"two  spaces", "two  spaces"},
           {"BÖSE 悪い人 良い", "**** **** 良い"},
           {"zero\u200Bwidth \U0001F98A", "zero*width \U0001F98A"},
           {"", ""},
       }) {
    EXPECT_EQ(filter.Filter(text), expected) << text;
    EXPECT_EQ(filter.FindsIn(text), filter.Filter(text).find("****") != std::string::npos);
  }
}

}  // namespace
}  // namespace Vantor
