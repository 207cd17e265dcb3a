/*
 * Checks the values that a patch gives to game constants. CheckConstants walks over the constants
 * the program knows, asks FindFault about each value, then adds two rules that depend on the
 * constant's name. It reports at most one fault per constant, at the constant's row.
 */
#include "constant_checks.h"

#include <algorithm>

#include "content/schema/device_sheets.h"
#include "core/utils/string_utils.h"
#include "platform/math/numbers.h"
#include "platform/text/format.h"
#include "platform/text/text.h"
#include "player_model/context/game_constants.h"

namespace Vantor {

namespace {

using Pellix::Numbers;
using Pellix::Text;

bool IsTimeOfDay(std::string_view text) {
  const std::string_view hour = Text::TakeUpTo(text, ':');
  // Both start at -1, outside the accepted ranges, so that a part without a number, as in "noon",
  // is refused.
  int32_t hours = -1;
  int32_t minutes = -1;
  Numbers::ParseInt32(hour, hours);
  Numbers::ParseInt32(text, minutes);
  return hours >= 0 && hours < 24 && minutes >= 0 && minutes < 60;
}

/// Whether this constant holds times of day, separated by commas.
bool HoldsTimesOfDay(std::string_view key) {
  using namespace TarvoShared::GameConstants;
  constexpr std::string_view kTimesOfDay[] = {
      ALLIANCE_CRATE_COLLECT_START_TIME.Key, ALLIANCE_CRATE_START_TIME.Key,
      DAILY_CRATE_REWARD_TIMES.Key, LOGIN_ENERGY_REWARD_TIMES.Key,
      REWARD_READINESS_RESET_TIMES.Key};
  return std::ranges::count(kTimesOfDay, key) > 0;
}

/// Whether the constant is a time, judged by its name, such as HEALTH_BAR_UPDATE_DELAY.
bool IsTime(std::string_view key) {
  constexpr std::string_view kWords[] = {"_COOLDOWN", "_DELAY", "_DURATION", "_INTERVAL",
                                         "_SECONDS",  "_SECS",  "_TIME"};
  // A word may stand anywhere in the name, so "_TIME" also finds names with "_TIMES".
  return std::ranges::any_of(kWords,
                             [&](std::string_view word) { return key.find(word) != key.npos; });
}

}  // namespace

void CheckConstants(const SheetBuilder& patch, Problems& problems) {
  for (const auto& constant : TarvoShared::GameConstants::GetAllRules()) {
    const std::string_view key = std::visit([](const auto& typed) { return typed.Key; }, constant);
    const auto value = patch.Get<std::string>(key, GameConstantsColumnId::Value);
    // A constant without a value in this patch is no fault here.
    if (value.empty()) continue;
    std::string_view fault = TarvoShared::GameConstants::FindFault(constant, value);
    // -0.4 passes for DAMAGE_TEXT_CRIT, whose name holds none of the words.
    if (fault.empty() && value.starts_with('-') && IsTime(key)) fault = "is below 0";
    // Replaces a fault found above. In "8:00, noon" the second entry fails, so the whole value is
    // reported.
    if (HoldsTimesOfDay(key) &&
        !std::ranges::all_of(Pellix::StringUtils::StringToList(value, ","), IsTimeOfDay)) {
      fault = "is no time of day like 18:00";
    }
    if (fault.empty()) continue;
    patch.NameRow(key, SheetId::GameConstants)
        .Report(Pellix::Format("\"{0}\" {1}", value, fault), problems);
  }
}

}  // namespace Vantor
