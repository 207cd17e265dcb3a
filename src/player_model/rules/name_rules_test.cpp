/*
 * Runs a table of names through the length check and the character check, with limits and
 * forbidden characters set as constants of a test account. The two results are independent: a name
 * can pass one and fail the other.
 */
#include "player_model/rules/name_rules.h"

#include <gtest/gtest.h>

#include "testing/test_account.h"

namespace Vantor::TarvoShared {
namespace {

TEST(AccountNames, AreCheckedByLengthAndCharacters) {
  TestAccount account;
  account.SetConstant("ACCOUNT_NAME_MIN_LENGTH", "3");
  account.SetConstant("ACCOUNT_NAME_MAX_LENGTH", "5");
  account.SetConstant("ACCOUNT_NAME_ILLEGAL_CHARACTERS", "#%");
  // One single character and two ranges. U+2065 lies within the first range, while U+2070 is just
  // past its end and stays allowed.
  account.SetConstant("ACCOUNT_NAME_HIDDEN_ILLEGAL_CHARACTERS", "200B, 2060-206F, E0000-E0FFF");
  const struct {
    const char* name;
    bool has_valid_length;
    bool has_valid_characters;
  } cases[] = {
      {"ab", false, true},
      {"Zoë", true, true},
      {"abcdef", false, true},
      {"a\U0001F98A", true, true},  // The fox takes two UTF-16 units.
      {"a%b", true, false},
      {"a\u200Bb", true, false},
      {"a\u2065b", true, false},
      {"a\u2070b", true, true},
      {"   ", true, false},
      {"a\U000E0061", true, false},
      {"a\u0301\u0302\u0303\u0304", true, false},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(MetadataUtils::IsAccountNameLengthValid(c.name), c.has_valid_length) << c.name;
    EXPECT_EQ(MetadataUtils::IsAccountNameValid(c.name), c.has_valid_characters) << c.name;
  }
}

}  // namespace
}  // namespace Vantor::TarvoShared
