/*
 * Pins the numeric codes, log names and success flags of the statuses, which the backend shares.
 */
#include "player_model/game_status.h"

#include <gtest/gtest.h>

namespace Vantor::TarvoShared {
namespace {

using Statuses = Pellix::EnumTable<GameStatus>;

// Unnumbered statuses count up from the one before, so a name inserted in the middle shifts those
// behind it. Checking 1004 or 2012, the ends of their runs, reveals that.
TEST(GameStatus, HasTheBackendsCodesAndNames) {
  const struct {
    int code;
    const char* name;
    bool is_successful;
  } cases[] = {
      {0, "OK", true},
      {1004, "BATTLE_RESULT_NOT_FOUND", false},
      {2008, "FAILED_TO_VALIDATE_RESERVED_WORD", true},
      {2012, "PLAYER_SQUAD_NOT_FOUND", false},
      {3003, "NOT_ENOUGH_OPPONENTS", false},
      {4004, "MISSION_POWER_LEVEL_TOO_LOW", false},
      {5003, "NOT_WITHIN_DURATION", false},
      {6000, "ALREADY_IN_A_GUILD", false},
      {6009, "CANNOT_EJECT_SELF_FROM_GUILD", false},
      {6017, "GUILD_INVALID_DESCRIPTION", false},
      {6666, "BANNED", false},
      {7002, "MATCHMAKING_UNSUPPORTED_REGION", false},
      {8000, "UNSYNCHRONIZED", true},
      {9999, "DEBUG_EXPLOSION", false},
  };
  for (const auto& c : cases) {
    const auto status = static_cast<GameStatus>(c.code);
    EXPECT_EQ(GetBackendName(status), c.name);
    EXPECT_EQ(IsSuccessful(status), c.is_successful) << c.name;
  }
  EXPECT_EQ(Statuses::GetNames().size(), 57U);
  // 6010 is a gap: the list jumps from 6009 to an explicit 6011.
  EXPECT_FALSE(Statuses::IsDefined(static_cast<GameStatus>(6010)));
}

}  // namespace
}  // namespace Vantor::TarvoShared
