#include "constant_checks.h"

#include <algorithm>
#include <cmath>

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
using TarvoShared::Constant;

bool IsTimeOfDay(std::string_view text) {
  const std::string_view hour = Text::TakeUpTo(text, ':');
  int32_t hours = -1;
  int32_t minutes = -1;
  Numbers::ParseInt32(hour, hours);
  Numbers::ParseInt32(text, minutes);
  return hours >= 0 && hours < 24 && minutes >= 0 && minutes < 60;
}

// Each returns what is wrong with a value, or an empty text.

std::string_view FindFault(const Constant<int32_t>&, std::string_view value) {
  int32_t number = 0;
  return Numbers::ParseInt32(value, number) == Numbers::ParseResult::Ok ? "" : "is no whole number";
}
std::string_view FindFault(const Constant<float>&, std::string_view value) {
  float number = 0;
  const bool is_read = Numbers::ParseFloat(value, number) == Numbers::ParseResult::Ok;
  return is_read && std::isfinite(number) ? "" : "is no number";
}
std::string_view FindFault(const Constant<bool>&, std::string_view value) {
  return Text::EqualsIgnoreCase(value, "true") || Text::EqualsIgnoreCase(value, "false")
             ? ""
             : "is neither true nor false";
}
std::string_view FindFault(const Constant<std::string_view>& constant, std::string_view value) {
  using namespace TarvoShared::GameConstants;
  constexpr std::string_view kTimesOfDay[] = {
      ALLIANCE_CRATE_COLLECT_START_TIME.Key, ALLIANCE_CRATE_START_TIME.Key,
      DAILY_CRATE_REWARD_TIMES.Key, LOGIN_ENERGY_REWARD_TIMES.Key,
      REWARD_READINESS_RESET_TIMES.Key};
  if (std::ranges::count(kTimesOfDay, constant.Key) == 0) return "";
  const auto times = Pellix::StringUtils::StringToList(value, ",");
  return std::ranges::all_of(times, IsTimeOfDay) ? "" : "is no time of day like 18:00";
}

/// By its name, such as HEALTH_BAR_UPDATE_DELAY.
bool IsTime(std::string_view key) {
  constexpr std::string_view kWords[] = {"_COOLDOWN", "_DELAY", "_DURATION", "_INTERVAL",
                                         "_SECONDS",  "_SECS",  "_TIME"};
  return std::ranges::any_of(kWords,
                             [&](std::string_view word) { return key.find(word) != key.npos; });
}

}  // namespace

void CheckConstants(const SheetBuilder& patch, Problems& problems) {
  const auto check = [&](const auto& constant) {
    const auto value = patch.Get<std::string>(constant.Key, GameConstantsColumnId::Value);
    if (value.empty()) return;
    std::string_view fault = FindFault(constant, value);
    if (fault.empty() && value.starts_with('-') && IsTime(constant.Key)) fault = "is below 0";
    if (fault.empty()) return;
    patch.NameRow(constant.Key, SheetId::GameConstants)
        .Report(Pellix::Format("\"{0}\" {1}", value, fault), problems);
  };
  for (const auto& constant : TarvoShared::GameConstants::GetAllRules()) {
    std::visit(check, constant);
  }
}

}  // namespace Vantor
